import { type PageTable, routesOf, toCome } from '../pages';

/** Arming, alarms and their log: "/security/NAME". */
// prettier-ignore
const pages: PageTable = {
  '': toCome,

  'auto-security': toCome,

  timer: toCome,

  'timer-detail': toCome,

  scene: toCome,

  alarm: toCome,

  'alarm-light': toCome,

  scope: toCome,

  'scope-detail': toCome,

  'alarm-log': toCome,

  'audible-alarm': toCome,

  'mobile-alarm': toCome,

  'mobile-contact': toCome,

  'alarm-info': toCome,
};

export default routesOf(pages, 'security.security');
