/*
 * Sets out the routes of the home area: three pages whose code is loaded when they are first
 * opened, and the home page with the child routes that open inside it.
 */
import { NgModule } from '@angular/core';
import { RouterModule, type Routes } from '@angular/router';
import { panePages } from '../panel/panel.routes';
import { CommonDeviceComponent } from './common-device/common-device.component';
import { HomePage } from './home.page';

/**
 * An empty path without `pathMatch: 'full'` fits the start of whatever address is left, so the
 * home page stands last and the named pages are tried before it.
 */
const routes: Routes = [
  {
    path: 'init',
    loadComponent: () =>
      import('./initial-page/initial-page.component').then((m) => m.InitialPageComponent),
  },
  {
    path: 'scene_sort',
    loadComponent: () =>
      import('./scene-sort/scene-sort.component').then((m) => m.SceneSortComponent),
  },
  {
    path: 'room_detail',
    loadComponent: () =>
      import('./room-detail/room-detail.component').then((m) => m.RoomDetailComponent),
  },
  {
    path: '',
    component: HomePage,
    children: [{ path: '', pathMatch: 'full', component: CommonDeviceComponent }, ...panePages],
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class HomePageModule {}
