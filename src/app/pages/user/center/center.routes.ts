import { type PageTable, routesOf, toCome } from '../../pages';

/** The user centre: "/userCenter/NAME". */
// prettier-ignore
const pages: PageTable = {
  '': () => import('./main/center.page'),

  about: () => import('./about/about.component'),

  buygoods: toCome,

  help: toCome,

  'lock-help': toCome,

  myaccount: toCome,

  setting: toCome,

  default_home: toCome,

  language: toCome,

  change_password: toCome,

  change_phone: toCome,

  change_nickname: toCome,

  location: toCome,

  product_manual: toCome,

  product_manual_list: toCome,

  widgets: toCome,

  widget_detail: toCome,

  widget_scene_detail: toCome,

  product_spec: toCome,

  copyright: toCome,
};

export default routesOf(pages, 'center.account');
