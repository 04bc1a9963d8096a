import { type PageTable, routesOf, toCome } from '../pages';
import { panelPages, panels } from '../panel/panel.routes';

/** Adding devices: "/device/NAME", always over the whole screen. */
// prettier-ignore
const pages: PageTable = {
  '': toCome,

  type: () => import('./type/type.component'),

  'scan-code': toCome,

  'select-gateway': toCome,

  'type-lock': () => import('./type-lock/type-lock.component'),

  infrared: toCome,

  'infrared/bind': toCome,

  'set-info': toCome,

  'device-config-tip': toCome,

  'device-bind-tip': toCome,

  'device-scan-ap': toCome,

  'device-ap-list': toCome,

  'device-config-ap': toCome,

  'scan-sps': toCome,

  'config-sps': toCome,

  'device-config-tracksocket': toCome,

  'search-oxa-gateway': toCome,

  bind: toCome,

  detail: toCome,

  'lock-video-apply': toCome,
};

/** The panels of infrared remotes have a second name. */
const trials = [
  'air-conditioner-infrared',
  'television',
  'setbox',
  'internet-box',
  'midea-fan',
].map((name) => [`${name}-test`, panels[name]] as const);

export default routesOf({ ...pages, ...panels, ...panelPages, ...Object.fromEntries(trials) });
