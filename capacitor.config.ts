import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  appId: 'app.corvant.home',
  appName: 'Corvant',
  webDir: 'dist/production/browser',
  // By two fingers.
  zoomEnabled: true,
  server: {
    // An https page may not open the ws:// link of a gateway. To change this loses what phones have stored.
    androidScheme: 'http',
    // Android blocks that plain link otherwise.
    cleartext: true,
    // Instead of a page that doesn't load, and on phones below these versions: it says what to do.
    errorPath: 'assets/update.html',
  },
  android: {
    // Of Chromium.
    minWebViewVersion: 111,
    // Huawei counts its own: 15 is Chromium 114, the one before it 99.
    minHuaweiWebViewVersion: 15,
  },
  plugins: {
    // The first page hides it, once it has something to show.
    SplashScreen: { launchAutoHide: false },
    // MainActivity gives the page its room. The bars' icons stay dark, also on a phone in its dark mode.
    SystemBars: { insetsHandling: 'disable', style: 'LIGHT' },
    // An iPhone comes back to this one from the scanner, and from whatever else has covered the app.
    StatusBar: { style: 'LIGHT' },
  },
};

export default config;
