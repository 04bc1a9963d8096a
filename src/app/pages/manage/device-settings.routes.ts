import { type PageTable, toCome } from '../pages';

/** The settings of devices and gateways: "/manage/NAME", or beside the home page "/myHome/subHome/NAME". */
// prettier-ignore
export const deviceSettings: PageTable = {
  'equip/detail': () => import('./equip-detail/equip-detail.component'),

  'gateway-detail': toCome,

  gateway_manage: toCome,

  'gateway-reset': toCome,

  'rs485-config': toCome,

  'bind-device': toCome,

  'curtain-motor-bind': toCome,

  'curtain-motor-bound': toCome,

  'curtain-motor-voltage': toCome,

  'curtain-limit-setting': toCome,

  'led-level': toCome,

  'thermostat-led-level': toCome,

  'indicator-status': toCome,

  'power-off': () => import('./power-off/power-off.component'),

  'power-on-behavior': toCome,

  'fade-in-out': toCome,

  'light-scene-setting': toCome,

  'smart-lighting-mode': toCome,

  'light-group-bound': toCome,

  'light-group-bind': toCome,

  'track-socket-notification': toCome,

  'alarm-threshold-set': toCome,

  'audible-alarm-duration': toCome,

  'audible-alarm-type': toCome,

  'sensor-sensitivity': toCome,

  'sensor-light-intensity': toCome,

  'sensor-light-notice': toCome,

  'fall-detector': toCome,

  'fall-detector-alert': toCome,

  'fall-detector-sensitivity': toCome,

  'lock-security': toCome,

  'lock-security-password': toCome,

  'lock-volume': toCome,

  'lock-speaker': toCome,

  'lock-network': toCome,

  'lock-notification': toCome,

  'lock-hijack': toCome,

  'add-alert-fingerprint': toCome,

  'emergency-contact': toCome,

  'hijack-alarm-info': toCome,

  'hibernation-setting': toCome,
};
