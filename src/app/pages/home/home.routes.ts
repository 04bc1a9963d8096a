import type { Routes } from '@angular/router';
import { type PageTable, routesOf } from '../pages';
import { CommonDeviceComponent } from './common-device/common-device.component';
import { HomePage } from './home.page';
import { panePages } from './pane.routes';

/** What takes the place of the home page: "/myHome/NAME". */
// prettier-ignore
const pages: PageTable = {
  init: () => import('./initial-page/initial-page.component'),

  scene_sort: () => import('./scene-sort/scene-sort.component'),

  room_detail: () => import('./room-detail/room-detail.component'),
};

export default [
  ...routesOf(pages),
  {
    path: '',
    component: HomePage,
    children: [{ path: '', pathMatch: 'full', component: CommonDeviceComponent }, ...panePages],
  },
] satisfies Routes;
