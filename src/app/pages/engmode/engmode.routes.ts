/*
 * Maps the names under "/engmode" to functions that import their page, and turns that table into
 * the default export through `routesOf`. An import starts when its function is called, not when
 * the table is built. The keys are the last part of the addresses that pages pass to the
 * navigator, such as "/engmode/trial-mode", so a key and those addresses must change together, odd
 * spellings included.
 */
import { type PageTable, routesOf } from '../pages';

/** Templates and installations: "/engmode/NAME". */
// prettier-ignore
const pages: PageTable = {
  '': () => import('./main/engmode.page'),

  'create-template': () => import('./create-template/create-template.component'),

  'gateway-management': () => import('./gateway-management/gateway-management.component'),

  'view-template': () => import('./view-template/view-template.component'),

  'complete-device-info': () => import('./complete-device-info/complete-device-info.component'),

  'add-scene': () => import('./add-scene/add-scene.component'),

  'associate-scene': () => import('./associate-scene/associate-scene.component'),

  // Left without `from`, its button leads to "/manage/gateway-get-wlan". Opened with `from:
  // 'gateway'`, it sends the scanned devices and goes on to "wait-complete".
  install: () => import('./install/install.component'),

  // "wait-complete" comes here once the scanned devices have been reported.
  complete: () => import('./complete/complete.component'),

  'trial-mode': () => import('./trial-mode/trial-mode.component'),

  'signal-quality-detection': () => import('./signal-quality-detection/signal-quality-detection.component'),

  'upload-progress': () => import('./upload-progress/upload-progress.component'),

  'tpl-qrcode': () => import('./tpl-qrcode/tpl-qrcode.component'),

  'curtain-setting': () => import('./curtain-setting/curtain-setting.component'),

  'wait-complete': () => import('./wait-complete/wait-complete.component'),

  'sub-signal': () => import('./sub-signal/sub-signal.component'),

  'improve-gateway-info': () => import('./improve-gateway-info/improve-gateway-info.component'),

  'gateway-install': () => import('./gateway-install/gateway-install.component'),

  'batch-add-device': () => import('./batch-add-device/batch-add-device.component'),

  'connect-device-tip': () => import('./connect-device-tip/connect-device-tip.component'),

  'bind-confirm-deivce': () => import('./bind-confirm-deivce/bind-confirm-deivce.component'),

  'distribute-scene': () => import('./distribute-scene/distribute-scene.component'),

  'plc-key-binding': () => import('./plc-key-binding/plc-key-binding.component'),
};

export default routesOf(pages);
