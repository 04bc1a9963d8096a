/*
 * Maps the name in a page's address to a function that imports the page's file. The import runs
 * only when the function is called, so a page's code is loaded when it is first needed. Each
 * function yields the whole module and not a class, so the user of the table has to pick the
 * component out of the exports. A key is an address and need not match the folder: 'fade-in-out'
 * loads light-fade-inout. Parameters such as "switchIndex" are no part of a key, so one entry
 * serves all variants of its page.
 */
import type { PageTable } from '../pages';

/** The settings of devices and gateways: "/manage/NAME", or beside the home page "/myHome/subHome/NAME". */
// prettier-ignore
export const deviceSettings: PageTable = {
  'equip/detail': () => import('./equip-detail/equip-detail.component'),

  'gateway-detail': () => import('./gateway-detail/gateway-detail.component'),

  // The underscore belongs to the address, although the folder is spelled with a hyphen. Renaming
  // the key to match would break the addresses that use the present name. It can stand without
  // quotes because it is a valid identifier; names with a hyphen or a slash need them.
  gateway_manage: () => import('./gateway-manage/gateway-manage.component'),

  'gateway-reset': () => import('./gateway-reset/gateway-reset.component'),

  'rs485-config': () => import('./rs485-config/rs485-config.component'),

  'bind-device': () => import('./bind-device/bind-device.component'),

  'curtain-motor-bind': () => import('./curtain-motor-bind/curtain-motor-bind.component'),

  'curtain-motor-bound': () => import('./curtain-motor-bound/curtain-motor-bound.component'),

  'curtain-motor-voltage': () => import('./curtain-motor-voltage/curtain-motor-voltage.component'),

  'curtain-limit-setting': () => import('./curtain-limit-setting/curtain-limit-setting.component'),

  'led-level': () => import('./led-level/led-level.component'),

  'thermostat-led-level': () => import('./thermostat-led-level/thermostat-led-level.component'),

  'indicator-status': () => import('./indicator-status/indicator-status.component'),

  'power-off': () => import('./power-off/power-off.component'),

  'power-on-behavior': () => import('./power-on-behavior/power-on-behavior.component'),

  'fade-in-out': () => import('./light-fade-inout/light-fade-inout.component'),

  'light-scene-setting': () => import('./light-scene-setting/light-scene-setting.component'),

  'smart-lighting-mode': () => import('./smart-lighting-mode/smart-lighting-mode.component'),

  'light-group-bound': () => import('./light-group-bound/light-group-bound.component'),

  'light-group-bind': () => import('./light-group-bind/light-group-bind.component'),

  'track-socket-notification': () => import('./track-socket-notification/track-socket-notification.component'),

  'alarm-threshold-set': () => import('./alarm-threshold-set/alarm-threshold-set.component'),

  'audible-alarm-duration': () => import('./audible-alarm-duration/audible-alarm-duration.component'),

  'audible-alarm-type': () => import('./audible-alarm-type/audible-alarm-type.component'),

  'sensor-sensitivity': () => import('./sensor-sensitivity/sensor-sensitivity.component'),

  'sensor-light-intensity': () => import('./sensor-light-intensity/sensor-light-intensity.component'),

  'sensor-light-notice': () => import('./sensor-light-notice/sensor-light-notice.component'),

  'fall-detector': () => import('./fall-detector/fall-detector.component'),

  'fall-detector-alert': () => import('./fall-detector-alert/fall-detector-alert.component'),

  'fall-detector-sensitivity': () => import('./fall-detector-sensitivity/fall-detector-sensitivity.component'),

  'lock-security': () => import('./lock-security/lock-security.component'),

  'lock-security-password': () => import('./lock-security-password/lock-security-password.component'),

  'lock-volume': () => import('./lock-volume/lock-volume.component'),

  'lock-speaker': () => import('./lock-speaker/lock-speaker.component'),

  'lock-network': () => import('./lock-network/lock-network.component'),

  'lock-notification': () => import('./lock-notification/lock-notification.component'),

  'lock-hijack': () => import('./lock-hijack/lock-hijack.component'),

  'add-alert-fingerprint': () => import('./add-alert-fingerprint/add-alert-fingerprint.component'),

  'emergency-contact': () => import('./emergency-contact/emergency-contact.component'),

  'hijack-alarm-info': () => import('./hijack-alarm-info/hijack-alarm-info.component'),

  'hibernation-setting': () => import('./hibernation-setting/hibernation-setting.component'),
};
