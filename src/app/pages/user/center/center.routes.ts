import { type PageTable, routesOf } from '../../pages';

/** The user centre: "/userCenter/NAME". */
// prettier-ignore
const pages: PageTable = {
  '': () => import('./main/center.page'),

  about: () => import('./about/about.component'),

  buygoods: () => import('./buygoods/buygoods.component'),

  help: () => import('./help/help.component'),

  'lock-help': () => import('./lock-help/lock-help.component'),

  myaccount: () => import('./myaccount/myaccount.component'),

  setting: () => import('./setting/setting.component'),

  default_home: () => import('./default-home/default-home.component'),

  language: () => import('./language/language.component'),

  change_password: () => import('./change-password/change-password.component'),

  change_phone: () => import('./change-phone/change-phone.component'),

  change_nickname: () => import('./change-nickname/change-nickname.component'),

  location: () => import('./location/location.component'),

  product_manual: () => import('./product-manual/product-manual.component'),

  product_manual_list: () => import('./product-manual-list/product-manual-list.component'),

  widgets: () => import('./widgets/widgets.component'),

  widget_detail: () => import('./widgets/detail/detail.component'),

  widget_scene_detail: () => import('./widgets/scene-detail/scene-detail.component'),

  product_spec: () => import('./product-spec/product-spec.component'),

  copyright: () => import('./copyright/copyright.component'),
};

export default routesOf(pages);
