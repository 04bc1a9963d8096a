/*
 * Ties each path to a function that imports its page, so that the pages can be loaded on demand,
 * and exports the routes that `routesOf` makes of the table. Other pages navigate to these paths
 * by plain strings, so a key can't be renamed here alone.
 */
import { type PageTable, routesOf } from '../pages';
import { deviceSettings } from './device-settings.routes';

/** Homes, rooms, members and gateways: "/manage/NAME", always over the whole screen. */
// prettier-ignore
const pages: PageTable = {
  '': () => import('./main/manage.page'),

  // Both the settings of a home and the page for a user without one navigate here.
  create_home: () => import('./create-home/create-home.component'),

  no_home: () => import('./no-home/no-home.component'),

  'home-location': () => import('./home-location/home-location.component'),

  member: () => import('./member/member.component'),

  // The list of members opens this path for an invitation.
  invite_member: () => import('./invite-member/invite-member.component'),

  transfer: () => import('./transfer/transfer.component'),

  // The settings of a home open this path even without a network.
  room: () => import('./room/room.component'),

  'room/detail': () => import('./room-detail/room-detail.component'),

  room_bg: () => import('./room-bg/room-bg.component'),

  equip: () => import('./equipment/equipment.component'),

  'equip-ota-tip': () => import('./equip-ota-tip/equip-ota-tip.page'),

  'equip-children': () => import('./equip-children/equip-children.component'),

  'device-select': () => import('./device-select/device-select.component'),

  gateway: () => import('./gateway/gateway.component'),

  'gateway-config': () => import('./gateway-config/gateway-config.component'),

  'gateway-get-wlan': () => import('./gateway-get-wlan/gateway-get-wlan.component'),

  'gateway/network-type': () => import('./gateway-network-type/gateway-network-type.component'),

  'gateway/wired': () => import('./gateway-wired/gateway-wired.component'),

  'gateway/wireless': () => import('./gateway-wireless/gateway-wireless.component'),

  'rs485-select': () => import('./rs485-select/rs485-select.component'),

  'rs485-detail': () => import('./rs485-detail/rs485-detail.component'),

  'select-param': () => import('../device/select-param/select-param.component'),

  'first-page-sort': () => import('./first-page-sort/first-page-sort.component'),

  'select-common-device': () => import('./select-common-device/select-common-device.component'),

  'select-home-scene': () => import('./select-home-scene/select-home-scene.component'),

  'lock-scan-code': () => import('./lock-scan-code/lock-scan-code.component'),
};

/**
 * `deviceSettings` is spread last, so for a key that is in both tables its page takes the place of
 * the one above.
 */
export default routesOf({ ...pages, ...deviceSettings });
