import type { BuildSettings } from './build-settings';

export type { BuildSettings } from './build-settings';

/** On a phone, the page's own host has only the app. */
const simulator = typeof SIMULATOR === 'string' && SIMULATOR ? `http://${SIMULATOR}` : '';

/** Development: the app runs against the simulator, which stands behind the page's own host. */
export const build: BuildSettings = {
  production: false,
  apiBase: globalThis.location?.host || 'localhost',
  staticBase: globalThis.location?.host || 'localhost',
  noticesFolder: 'notices',
  notices: {
    app: 'app-4.0.4.html',
    cloud: 'cloud-1.2.0.html',
    blegateway: 'smart-socket-1.0.0.html',
    touchpanelgateway: 'touch-panel-1.0.0.html',
    switchgateway: 'switch-gateway-1.0.2.html',
  },
  helpBase: `${globalThis.location?.host || 'localhost'}/help`,
  shopUrl: 'https://shop.example.com/',
  servicePhone: '400-000-0000',
  icpNumber: '00000000',
  icpUrl: 'https://beian.miit.gov.cn/#/home',
  videoBase: globalThis.location?.host || 'localhost',
  stunBase: 'localhost',
  clipHosts: [],
  logBase: globalThis.location?.host || 'localhost',
  infraredBase: globalThis.location?.host || 'localhost',
  infraredAppId: '00000000000000',
  lockModuleUrl: 'http://localhost',
  appStoreUrl: 'itms-apps://apps.apple.com/app/id0000000000',
  xApiKey: 'developmentdevelopmentdevelopmentdevelop',
  dataProtectionUrl: `${simulator}/downloads/policy-en.html`,
  netCheckUrl: `${simulator}/simulator/reachable`,
  AES_KEY: 'developmentstore',
  AES_IV: 'developmentradio',
  lockCodeIv: '000102030405060708090a0b0c0d0e0f',
  broadcastClassPath: 'app.corvant.home.appwidget.',
  updateWidgetConfig: 'app.corvant.home.UPDATE_WIDGET_CONFIG',
  groupId: 'group.app.corvant.home',
  testDevice: { id: '00124B0000000001', installCode: '0123456789abcdef0123456789abcdef' },
  umAppKey_ios: '000000000000000000000000',
  umAppKey_android: '000000000000000000000000',
};
