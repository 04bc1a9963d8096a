import type { SplashScreenPlugin } from '@capacitor/splash-screen';
import { ask, phonePlugin } from './phone';

const splashScreen = phonePlugin<SplashScreenPlugin>(
  'SplashScreen',
  SIMULATED_PHONE &&
    (() => import('./simulated/splash-screen').then((m) => new m.SimulatedSplashScreen())),
);

/** It stays until then, over whatever the app draws. */
export const hideSplashScreen = (): void => ask(() => splashScreen.hide());
