import { type PageTable, routesOf, toCome } from '../pages';
import { panelPages, panels } from '../panel/panel.routes';

/** Adding devices: "/device/NAME", always over the whole screen. */
// prettier-ignore
const pages: PageTable = {
  '': () => import('./main/device.page'),

  type: () => import('./type/type.component'),

  'scan-code': () => import('./scan-code/scan-code.component'),

  'select-gateway': () => import('./select-gateway/select-gateway.component'),

  'type-lock': () => import('./type-lock/type-lock.component'),

  infrared: () => import('./infrared/infrared-main/infrared-main.component'),

  'set-info': () => import('./set-deviceinfo/set-deviceinfo.component'),

  'device-config-tip': toCome,

  'device-bind-tip': toCome,

  'device-scan-ap': toCome,

  'device-ap-list': toCome,

  'device-config-ap': toCome,

  'scan-sps': toCome,

  'config-sps': toCome,

  'device-config-tracksocket': toCome,

  'search-oxa-gateway': toCome,

  bind: () => import('./bind/bind.component'),

  detail: () => import('./detail/device-detail.component'),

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
