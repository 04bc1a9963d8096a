/*
 * Serves the device settings as child routes and sends other paths to a plain page. The first
 * match wins, so '**' must stay last.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { deviceSettings } from '../panel/panel.routes';
import { PlainPage } from '../plain/plain.page';

const routes: Routes = [
  ...deviceSettings,
  // The pages that are still to come.
  { path: '**', component: PlainPage, data: { title: 'manage.title' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ManagePageModule {}
