/*
 * Records which settings page the app asked for, by the phone's kind ("web" takes the Android
 * option), and reports success.
 */
import type { NativeSettingsPlugin, PlatformOptions } from 'capacitor-native-settings';
import { simulatedPhone } from './phone';

export class SimulatedSettings implements Partial<NativeSettingsPlugin> {
  async open(options: PlatformOptions): Promise<{ status: boolean }> {
    const phone = simulatedPhone();
    phone.do('openSettings', phone.kind === 'ios' ? options.optionIOS : options.optionAndroid);
    return { status: true };
  }
}
