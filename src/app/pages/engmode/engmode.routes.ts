import { type PageTable, routesOf, toCome } from '../pages';

/** Templates and installations: "/engmode/NAME". */
// prettier-ignore
const pages: PageTable = {
  '': toCome,

  'create-template': toCome,

  'gateway-management': toCome,

  'view-template': toCome,

  'complete-device-info': toCome,

  'add-scene': toCome,

  'associate-scene': toCome,

  install: toCome,

  complete: toCome,

  'trial-mode': toCome,

  'signal-quality-detection': toCome,

  'upload-progress': toCome,

  'tpl-qrcode': toCome,

  'curtain-setting': toCome,

  'wait-complete': toCome,

  'sub-signal': toCome,

  'improve-gateway-info': toCome,

  'gateway-install': toCome,

  'batch-add-device': toCome,

  'connect-device-tip': toCome,

  'bind-confirm-deivce': toCome,

  'distribute-scene': toCome,

  'plc-key-binding': toCome,
};

export default routesOf(pages, 'engmode.engmode');
