/*
 * Routes the panels and their pages, and everything else to PlainPage. The wildcard stands last
 * because the router takes the first match.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { panelPages, panels } from '../panel/panel.routes';
import { PlainPage } from '../plain/plain.page';

const routes: Routes = [
  ...panels,
  ...panelPages,
  // The pages that are still to come.
  { path: '**', component: PlainPage, data: { title: 'device.title' } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class DevicePageModule {}
