import type { Routes } from '@angular/router';
import { deviceSettings } from '../manage/device-settings.routes';
import { type PageTable, routesOf } from '../pages';
import { panelPages, panels } from '../panel/panel.routes';
import { CommonDeviceComponent } from './common-device/common-device.component';
import { HomePage } from './home.page';

/** What takes the place of the home page: "/myHome/NAME". */
// prettier-ignore
const pages: PageTable = {
  init: () => import('./initial-page/initial-page.component'),

  scene_sort: () => import('./scene-sort/scene-sort.component'),

  room_detail: () => import('./room-detail/room-detail.component'),
};

const subPages = routesOf({ ...panelPages, ...deviceSettings });

/** What stands beside it. `NavigatorService.open` finds these by their addresses over the screen. */
const pane: Routes = [
  { path: '', pathMatch: 'full', component: CommonDeviceComponent },
  ...routesOf(panels),
  ...subPages.map((page) => ({ ...page, path: `subHome/${page.path}` })),
];

export default [
  ...routesOf(pages),
  { path: '', component: HomePage, children: pane },
] satisfies Routes;
