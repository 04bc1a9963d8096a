import type { BuildSettings } from './build-settings';

export type { BuildSettings } from './build-settings';

/**
 * The settings of the published app. Copy this file to build.production.ts, which is not committed,
 * and fill in the values of your deployment.
 */
export const build = {
  production: true,
  apiBase: 'api.example.com',
  staticBase: 'static.example.com',
  noticesFolder: 'notices',
  notices: {
    app: 'app-4.0.4.html',
    cloud: 'cloud-1.2.0.html',
    blegateway: 'smart-socket-1.0.0.html',
    touchpanelgateway: 'touch-panel-1.0.0.html',
    switchgateway: 'switch-gateway-1.0.2.html',
  },
  helpBase: 'help.example.com',
  shopUrl: 'https://shop.example.com/',
  servicePhone: '400-000-0000',
  icpNumber: '00000000',
  icpUrl: 'https://beian.miit.gov.cn/#/home',
  videoBase: 'kinesisvideo.{region}.amazonaws.com',
  stunBase: 'stun.kinesisvideo.{region}.amazonaws.com',
  clipHosts: [],
  logBase: 'log.example.com',
  infraredBase: 'infrared.example.com',
  infraredAppId: '',
  lockModuleUrl: 'https://module.example.com',
  appStoreUrl: 'itms-apps://apps.apple.com/app/id0000000000',
  xApiKey: '',
  dataProtectionUrl: 'https://www.example.com/data-protection',
  netCheckUrl: 'https://www.example.com/',
  AES_KEY: '',
  AES_IV: '',
  lockCodeIv: '00000000000000000000000000000000',
  broadcastClassPath: 'app.corvant.home.appwidget.',
  updateWidgetConfig: 'app.corvant.home.UPDATE_WIDGET_CONFIG',
  groupId: 'group.app.corvant.home',
  umAppKey_ios: '',
  umAppKey_android: '',
} as const satisfies BuildSettings;
