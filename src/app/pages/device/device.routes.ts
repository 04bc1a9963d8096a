/*
 * Maps each path to a function that imports its page, so that the page's code needn't load before
 * somebody goes there. The table is joined with those of the panels and handed to routesOf, whose
 * result is the default export.
 */
import { type PageTable, routesOf } from '../pages';
import { panelPages, panels } from '../panel/panel.routes';

/** Adding devices: "/device/NAME", always over the whole screen. */
// prettier-ignore
const pages: PageTable = {
  '': () => import('./main/device.page'),

  type: () => import('./type/type.component'),

  'scan-code': () => import('./scan-code/scan-code.component'),

  'select-gateway': () => import('./select-gateway/select-gateway.component'),

  'type-lock': () => import('./type-lock/type-lock.component'),

  // This path and "infrared/bind" are two separate entries of a flat table; neither is nested in
  // the other.
  infrared: () => import('./infrared/infrared-main/infrared-main.component'),

  'infrared/bind': () => import('./infrared/infrared-bind/infrared-bind.component'),

  'set-info': () => import('./set-deviceinfo/set-deviceinfo.component'),

  'device-config-tip': () => import('./device-config-tip/device-config-tip.component'),

  'device-bind-tip': () => import('./device-bind-tip/device-bind-tip.component'),

  'device-scan-ap': () => import('./device-scan-ap/device-scan-ap.component'),

  'device-ap-list': () => import('./device-ap-list/device-ap-list.component'),

  'device-config-ap': () => import('./device-config-ap/device-config-ap.component'),

  'scan-sps': () => import('./device-scan-sps/device-scan-sps.component'),

  'config-sps': () => import('./device-config-sps/device-config-sps.component'),

  'device-config-tracksocket': () => import('./device-config-tracksocket/device-config-tracksocket.component'),

  'search-oxa-gateway': () => import('./search-oxa-gateway/search-oxa-gateway.component'),

  bind: () => import('./bind/bind.component'),

  detail: () => import('./detail/device-detail.component'),
};

/**
 * The later spread wins: a path that also stands in panels or panelPages would get its page from
 * there.
 */
export default routesOf({ ...pages, ...panels, ...panelPages });
