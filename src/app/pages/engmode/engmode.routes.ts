import { type PageTable, routesOf, toCome } from '../pages';

/** Templates and installations: "/engmode/NAME". */
// prettier-ignore
const pages: PageTable = {
  '': () => import('./main/engmode.page'),

  'create-template': () => import('./create-template/create-template.component'),

  'gateway-management': toCome,

  'view-template': () => import('./view-template/view-template.component'),

  'complete-device-info': () => import('./complete-device-info/complete-device-info.component'),

  'add-scene': () => import('./add-scene/add-scene.component'),

  'associate-scene': () => import('./associate-scene/associate-scene.component'),

  install: toCome,

  complete: toCome,

  'trial-mode': toCome,

  'signal-quality-detection': toCome,

  'upload-progress': toCome,

  'tpl-qrcode': () => import('./tpl-qrcode/tpl-qrcode.component'),

  'curtain-setting': toCome,

  'wait-complete': toCome,

  'sub-signal': toCome,

  'improve-gateway-info': () => import('./improve-gateway-info/improve-gateway-info.component'),

  'gateway-install': toCome,

  'batch-add-device': toCome,

  'connect-device-tip': toCome,

  'bind-confirm-deivce': toCome,

  'distribute-scene': toCome,

  'plc-key-binding': () => import('./plc-key-binding/plc-key-binding.component'),
};

export default routesOf(pages, 'engmode.engmode');
