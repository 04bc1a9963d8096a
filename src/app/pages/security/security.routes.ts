/*
 * Maps each path of the security mode to a function that imports its page, and exports the table
 * as routes. As the entries are functions, a page's code is asked for only when its function is
 * called. Two of the paths lead to pages that are kept in the "manage" folder, beside this one.
 */
import { type PageTable, routesOf } from '../pages';

/** Arming, alarms and their log: "/security/NAME". */
// prettier-ignore
const pages: PageTable = {
  '': () => import('./main/security.page'),

  'auto-security': () => import('./auto-security/auto-security.component'),

  timer: () => import('./timer/timer.component'),

  'timer-detail': () => import('./timer-detail/timer-detail.component'),

  scene: () => import('./scene/scene.component'),

  alarm: () => import('./alarm/alarm.component'),

  'alarm-light': () => import('./alarm-light/alarm-light.component'),

  scope: () => import('./scope/scope.component'),

  'scope-detail': () => import('./scope-detail/scope-detail.component'),

  'alarm-log': () => import('./alarm-log/alarm-log.component'),

  'audible-alarm': () => import('./audible-alarm/audible-alarm.component'),

  'mobile-alarm': () => import('./mobile-alarm/mobile-alarm.component'),

  'mobile-contact': () => import('../manage/emergency-contact/emergency-contact.component'),

  'alarm-info': () => import('../manage/hijack-alarm-info/hijack-alarm-info.component'),
};

export default routesOf(pages);
