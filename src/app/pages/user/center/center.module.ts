/*
 * Sends every path below its own to `PlainPage`, with `center.account` as the title in the route's
 * data.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { PlainPage } from '../../plain/plain.page';

const routes: Routes = [{ path: '**', component: PlainPage, data: { title: 'center.account' } }];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class CenterPageModule {}
