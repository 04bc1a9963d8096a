/*
 * Only records that the app hid its splash screen; the page doesn't change.
 */
import type { SplashScreenPlugin } from '@capacitor/splash-screen';
import { simulatedPhone } from './phone';

export class SimulatedSplashScreen implements Partial<SplashScreenPlugin> {
  async hide(): Promise<void> {
    simulatedPhone().do('hideSplashScreen');
  }
}
