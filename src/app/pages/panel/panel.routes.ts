/*
 * Two tables that map the last part of an address to a function that imports its page. Nothing but
 * a type is imported at the top, so a page's code loads when its function is called and not along
 * with the tables. Both tables serve "/device/NAME", so a name must not stand in both: that is why
 * a remote that appears twice has a second name ending in "-test". The offline test compares the
 * keys of `panels` with its own lists, so a panel added or renamed here must be entered there too.
 */
import type { PageTable } from '../pages';

/** The control panels: "/device/NAME", or beside the home page "/myHome/NAME". */
// prettier-ignore
export const panels: PageTable = {
  'switch-1gang': () => import('./switch-one-gang/switch-one-gang.component'),

  // The key is what an address spells, and the import path is only where the code lies. Moving a
  // component changes the path alone, while a new key breaks whatever still leads to the old one.
  light: () => import('./light/light.component'),

  'dimmer-switch': () => import('./dimmer-switch/dimmer-switch.component'),

  // Key and folder differ here, as they do for "switch-1gang" and "internet-box", so search for
  // the key when following an address.
  socket: () => import('./socket-usb/socket-usb.component'),

  // Its pages for consumption and overloads stand in `panelPages`, since they are reached from a
  // panel and open one level deeper beside the home page.
  sps: () => import('./sps/sps.component'),

  'track-socket': () => import('./track-socket/track-socket.component'),

  'circuit-breaker': () => import('./circuit-breaker/circuit-breaker.component'),

  'smart-rcbo': () => import('./smart-rcbo/smart-rcbo.component'),

  // The offline test takes the first value that a loaded module exports as the panel's class, so a
  // second export beside the component could be opened in its place.
  curtain: () => import('./curtain/curtain.component'),

  'air-conditioner': () => import('./air-conditioner/air-conditioner.component'),

  'fresh-air': () => import('./fresh-air/fresh-air.component'),

  'floor-heating': () => import('./floor-heating/floor-heating.component'),

  'pir-sensor': () => import('./pir-sensor/pir-sensor.component'),

  'air-quality-sensor': () => import('./air-quality-sensor/air-quality-sensor.component'),

  'remote-controller': () => import('./remote-controller/remote-controller.component'),

  'auxiliary-switch': () => import('./auxiliary-switch/auxiliary-switch.component'),

  'blefree-switch': () => import('./bleFree-switch/bleFree-switch.component'),

  'gateway-panel': () => import('./gateway-panel/gateway-panel.component'),

  // The pages behind this panel, such as "lock-users" and "lock-event-history", are entries of
  // their own in `panelPages`, each loaded separately.
  lock: () => import('./lock/lock.component'),

  'ir-controller': () => import('./ir-controller/ir-controller.component'),

  // "television-test" below loads this same component. A change to it therefore reaches both the
  // panel of a remote in use and that of one still being found.
  television: () => import('./television/television.component'),

  // Not to be mixed up with "internet-box", whose component lies in the folder network-setbox: the
  // two keys load different panels.
  setbox: () => import('./setbox/setbox.component'),

  'internet-box': () => import('./network-setbox/network-setbox.component'),

  'midea-fan': () => import('./midea-fan/midea-fan.component'),

  'air-conditioner-infrared': () => import('./air-conditioner-infrared/air-conditioner-infrared.component'),

  'infrared/customize': () => import('../device/infrared/infrared-customize/infrared-customize.component'),
};

/** What a panel leads to: "/device/NAME", or beside the home page "/myHome/subHome/NAME". */
// prettier-ignore
export const panelPages: PageTable = {
  'sps-electricity-consumption': () => import('./sps-electricity-consumption/sps-electricity-consumption.component'),

  'sps-overload-history': () => import('./sps-overload-history/sps-overload-history.component'),

  'track-socket-lighting': () => import('./track-socket-lighting/track-socket-lighting.component'),

  'track-socket-colormixing': () => import('./track-socket-colormixing/track-socket-colormixing.component'),

  'sos-sensor': () => import('./sos-sensor/sos-sensor.component'),

  'device-detail-wifi': () => import('../device/device-detail-wifi/device-detail-wifi.component'),

  'infrared/type': () => import('../device/infrared/infrared-type/infrared-type.component'),

  'infrared/brand': () => import('../device/infrared/infrared-brand/infrared-brand.component'),

  'infrared/learn': () => import('../device/infrared/infrared-learn/infrared-learn.component'),

  // Under its second name, the panel of a remote that is being found stands over its brands.
  'television-test': () => import('./television/television.component'),

  'setbox-test': () => import('./setbox/setbox.component'),

  'internet-box-test': () => import('./network-setbox/network-setbox.component'),

  'midea-fan-test': () => import('./midea-fan/midea-fan.component'),

  'air-conditioner-infrared-test': () => import('./air-conditioner-infrared/air-conditioner-infrared.component'),

  'lock-video': () => import('./lock-video/lock-video.component'),

  'lock-video-apply': () => import('./lock-video-apply/lock-video-apply.component'),

  'lock-users': () => import('./lock-users/lock-users.component'),

  'lock-user-detail': () => import('./lock-user-detail/lock-user-detail.component'),

  'lock-other-user': () => import('./lock-other-user/lock-other-user.component'),

  'lock-work-mode': () => import('./lock-work-mode/lock-work-mode.component'),

  'lock-unlock-mode': () => import('./lock-unlock-mode/lock-unlock-mode.component'),

  'lock-unlock-mode-list': () => import('./lock-unlock-mode-list/lock-unlock-mode-list.component'),

  'lock-unlock-mode-detail': () => import('./lock-unlock-mode-detail/lock-unlock-mode-detail.component'),

  'add-key-guide': () => import('./add-key-guide/add-key-guide.component'),

  'lock-event-history': () => import('./lock-event-history/lock-event-history.component'),

  'lock-temporary-password': () => import('./lock-temporary-password/lock-temporary-password.component'),

  'add-lock-temporary-password': () => import('./add-lock-temporary-password/add-lock-temporary-password.component'),

  'add-lock-temp-ten-password': () => import('./add-lock-temp-ten-password/add-lock-temp-ten-password.component'),

  'add-tuya-lock-temp-password': () => import('./add-tuya-lock-temp-password/add-tuya-lock-temp-password.component'),

  'add-tuya-online-lock-temp-password': () => import('./add-tuya-online-lock-temp-password/add-tuya-online-lock-temp-password.component'),

  'add-password-success': () => import('./add-password-success/add-password-success.component'),
};
