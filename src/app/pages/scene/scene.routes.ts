/*
 * Lists the pages of the scene section by path and turns them into routes. Each entry is a
 * function around a dynamic import, so a page's code is loaded only when that function is called.
 */
import { type PageTable, routesOf } from '../pages';

/** Scenes, automations, timers, linkages and light groups: "/scene/NAME". */
// prettier-ignore
const pages: PageTable = {
  '': () => import('./main/scene.page'),

  detail: () => import('./detail/detail.component'),

  add: () => import('./add/add.component'),

  action: () => import('./action/action.component'),

  device: () => import('./device/device.component'),

  action_list: () => import('./action-list/action-list.component'),

  condition: () => import('./condition/condition.component'),

  condition_timer: () => import('./condition-timer/condition-timer.component'),

  list: () => import('./list/list.component'),

  valid_time: () => import('./valid-time/valid-time.component'),

  recommend: () => import('./recommend/recommend.component'),

  // The timer's detail page opens this with the device, its type and the time of the state.
  device_panel: () => import('./device-panel/device-panel.component'),

  panel_timer: () => import('./panel-timer/panel-timer.component'),

  // Expects the current scene to be set before it opens, besides `deviceId` and `type` as
  // parameters.
  panel_timer_detail: () => import('./panel-timer-detail/panel-timer-detail.component'),

  // Takes no parameters: it reads and changes the current scene.
  panel_repeat: () => import('./panel-repeat/panel-repeat.component'),

  security: () => import('./security/security.component'),

  'linkage-detail': () => import('./linkage-detail/linkage-detail.component'),

  'light-group': () => import('./light-group/light-group.component'),
};

export default routesOf(pages);
