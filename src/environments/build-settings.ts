/** The settings that each build brings itself. */
export interface BuildSettings {
  production: boolean;
  /** Host of the cloud's REST interface, with its port where it is not the usual one. */
  apiBase: string;
  /** Host of the public static files: cities, weather areas, recommended scenes. */
  staticBase: string;
  /** The folder on that host with the open-source notices, and the file of each. */
  noticesFolder: string;
  notices: Record<'app' | 'cloud' | 'blegateway' | 'touchpanelgateway' | 'switchgateway', string>;
  /** Host of the product help site, with its folder where it has one. */
  helpBase: string;
  /** The brand's shop. */
  shopUrl: string;
  /** On the about page: customer service's number, the site-filing number, and where that is looked up. */
  servicePhone: string;
  icpNumber: string;
  icpUrl: string;
  /** Hosts of the service that connects phones with video locks, and of its STUN server, by {region}. */
  videoBase: string;
  stunBase: string;
  /** Hosts beside the cloud's that keep the clips of video locks, and may see the user's login. */
  clipHosts: readonly string[];
  /** Where the app sends diagnostic files. */
  logBase: string;
  /** Host of the library of infrared codes, and the number that its operator has given to the app. */
  infraredBase: string;
  infraredAppId: string;
  /** The web address that a lock's Wi-Fi module is told with the home's network: that of its maker. */
  lockModuleUrl: string;
  /** The app's page in Apple's store, "itms-apps://…". */
  appStoreUrl: string;
  /** The brand's public page on data protection. */
  dataProtectionUrl: string;
  /** Sent as "x-api-key" with every request to the cloud. */
  xApiKey: string;
  /** A public page that answers quickly, asked to find out whether the internet is there. */
  netCheckUrl: string;
  /** The passphrase of every value stored on the phone. Another one makes them all unreadable. */
  AES_KEY: string;
  /** The 16 ASCII characters with which the firmware of Bluetooth devices begins its cipher. */
  AES_IV: string;
  /** The initialisation vector with which the locks decrypt temporary passwords: 32 hexadecimal digits. */
  lockCodeIv: string;
  /** Package of the Android widget classes, ending in ".appwidget.". */
  broadcastClassPath: string;
  /** The broadcast that tells the Android widgets of a new configuration. */
  updateWidgetConfig: string;
  /** The iOS app group in which the app and its widgets share a store, "group.…". */
  groupId: string;
  /** What the page for trying joins by hand starts with. Not for a published app. */
  testDevice?: { id: string; installCode: string };
  /** Keys of the usage analytics. */
  umAppKey_ios: string;
  umAppKey_android: string;
}
