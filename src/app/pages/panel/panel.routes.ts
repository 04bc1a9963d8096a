import { inject } from '@angular/core';
import type { CanActivateFn, Routes } from '@angular/router';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { PlainPage } from '../plain/plain.page';

// Each page stands here once, and opens in two places: over the whole screen, and beside the home page.
// A page that is there has, in place of `toCome`:
//   { path: 'curtain', loadComponent: () => import('./curtain/curtain.component').then((m) => m.CurtainComponent) }

const toCome = { component: PlainPage, data: { title: 'device.title' } };

/** The control panels: "/device/NAME", or "/myHome/NAME". */
export const panels: Routes = [
  { path: 'switch-1gang', ...toCome },
  {
    path: 'light',
    loadComponent: () => import('./light/light.component').then((m) => m.LightComponent),
  },
  {
    path: 'dimmer-switch',
    loadComponent: () =>
      import('./dimmer-switch/dimmer-switch.component').then((m) => m.DimmerSwitchComponent),
  },
  { path: 'socket', ...toCome },
  {
    path: 'sps',
    loadComponent: () => import('./sps/sps.component').then((m) => m.SPSComponent),
  },
  { path: 'track-socket', ...toCome },
  {
    path: 'circuit-breaker',
    loadComponent: () =>
      import('./circuit-breaker/circuit-breaker.component').then((m) => m.CircuitBreakerComponent),
  },
  {
    path: 'smart-rcbo',
    loadComponent: () =>
      import('./smart-rcbo/smart-rcbo.component').then((m) => m.SmartRcboComponent),
  },
  { path: 'curtain', ...toCome },
  { path: 'air-conditioner', ...toCome },
  { path: 'fresh-air', ...toCome },
  { path: 'floor-heating', ...toCome },
  { path: 'pir-sensor', ...toCome },
  { path: 'air-quality-sensor', ...toCome },
  { path: 'sos-sensor', ...toCome },
  {
    path: 'remote-controller',
    loadComponent: () =>
      import('./remote-controller/remote-controller.component').then(
        (m) => m.RemoteControllerComponent,
      ),
  },
  {
    path: 'auxiliary-switch',
    loadComponent: () =>
      import('./auxiliary-switch/auxiliary-switch.component').then(
        (m) => m.AuxiliarySwitchComponent,
      ),
  },
  {
    path: 'blefree-switch',
    loadComponent: () =>
      import('./bleFree-switch/bleFree-switch.component').then((m) => m.BleFreeSwitchComponent),
  },
  { path: 'gateway-panel', ...toCome },
  { path: 'lock', ...toCome },
  { path: 'ir-controller', ...toCome },
  { path: 'television', ...toCome },
  { path: 'setbox', ...toCome },
  { path: 'internet-box', ...toCome },
  { path: 'midea-fan', ...toCome },
  { path: 'air-conditioner-infrared', ...toCome },
  { path: 'infrared/customize', ...toCome },
];

/** What a panel leads to: "/device/NAME", or "/myHome/subHome/NAME". */
export const panelPages: Routes = [
  {
    path: 'sps-electricity-consumption',
    loadComponent: () =>
      import('./sps-electricity-consumption/sps-electricity-consumption.component').then(
        (m) => m.SPSElectricityConsumptionComponent,
      ),
  },
  { path: 'device-detail-wifi', ...toCome },
  { path: 'infrared/type', ...toCome },
  { path: 'infrared/brand', ...toCome },
  { path: 'infrared/learn', ...toCome },
  { path: 'lock-video', ...toCome },
  { path: 'lock-users', ...toCome },
  { path: 'lock-user-detail', ...toCome },
  { path: 'lock-other-user', ...toCome },
  { path: 'lock-work-mode', ...toCome },
  { path: 'lock-unlock-mode', ...toCome },
  { path: 'lock-unlock-mode-list', ...toCome },
  { path: 'lock-unlock-mode-detail', ...toCome },
  { path: 'add-key-guide', ...toCome },
  { path: 'lock-event-history', ...toCome },
  { path: 'lock-temporary-password', ...toCome },
  { path: 'add-lock-temporary-password', ...toCome },
  { path: 'add-lock-temp-ten-password', ...toCome },
  { path: 'add-tuya-lock-temp-password', ...toCome },
  { path: 'add-tuya-online-lock-temp-password', ...toCome },
  { path: 'add-password-success', ...toCome },
];

/** The settings of devices and gateways: "/manage/NAME", or "/myHome/subHome/NAME". */
export const deviceSettings: Routes = [
  {
    path: 'equip/detail',
    loadComponent: () =>
      import('../manage/equip-detail/equip-detail.component').then((m) => m.EquipDetailComponent),
  },
  { path: 'gateway-detail', ...toCome },
  { path: 'gateway_manage', ...toCome },
  { path: 'gateway-reset', ...toCome },
  { path: 'rs485-config', ...toCome },
  { path: 'bind-device', ...toCome },
  { path: 'curtain-motor-bind', ...toCome },
  { path: 'curtain-motor-bound', ...toCome },
  { path: 'curtain-motor-voltage', ...toCome },
  { path: 'curtain-limit-setting', ...toCome },
  { path: 'led-level', ...toCome },
  { path: 'thermostat-led-level', ...toCome },
  { path: 'indicator-status', ...toCome },
  { path: 'power-off', ...toCome },
  { path: 'power-on-behavior', ...toCome },
  { path: 'fade-in-out', ...toCome },
  { path: 'smart-lighting-mode', ...toCome },
  { path: 'light-group-bound', ...toCome },
  { path: 'light-group-bind', ...toCome },
  { path: 'track-socket-notification', ...toCome },
  { path: 'alarm-threshold-set', ...toCome },
  { path: 'audible-alarm-duration', ...toCome },
  { path: 'audible-alarm-type', ...toCome },
  { path: 'sensor-sensitivity', ...toCome },
  { path: 'sensor-light-intensity', ...toCome },
  { path: 'sensor-light-notice', ...toCome },
  { path: 'fall-detector', ...toCome },
  { path: 'fall-detector-alert', ...toCome },
  { path: 'fall-detector-sensitivity', ...toCome },
  { path: 'lock-security', ...toCome },
  { path: 'lock-security-password', ...toCome },
  { path: 'lock-volume', ...toCome },
  { path: 'lock-speaker', ...toCome },
  { path: 'lock-network', ...toCome },
  { path: 'lock-notification', ...toCome },
  { path: 'lock-hijack', ...toCome },
  { path: 'add-alert-fingerprint', ...toCome },
  { path: 'emergency-contact', ...toCome },
  { path: 'hijack-alarm-info', ...toCome },
  { path: 'hibernation-setting', ...toCome },
];

/** A page that has no place beside the home page covers the screen. */
const coverScreen: CanActivateFn = ({ url, params }) => {
  const navigator = inject(NavigatorService);
  const [first, ...rest] = url.map(({ path }) => path);
  const path =
    first === 'subHome' ? `/manage/${rest.join('/')}` : `/device/${[first, ...rest].join('/')}`;
  // The toolkit forgets the direction of a change that starts while another one is being judged.
  setTimeout(() => navigator.navigateForward(path, params));
  return false;
};

/** All that opens beside the home page, under "/myHome/". */
export const panePages: Routes = [
  ...panels,
  ...[...panelPages, ...deviceSettings, ...panels].map((page) => ({
    ...page,
    path: `subHome/${page.path}`,
  })),
  { path: '**', canActivate: [coverScreen], component: PlainPage },
];
