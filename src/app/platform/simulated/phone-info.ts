/*
 * Answers the app's questions about its device: the identifier comes from the simulated phone's
 * state, maker, model and system version from a fixed table.
 */
import type { DeviceId, DeviceInfo, DevicePlugin } from '@capacitor/device';
import { simulatedPhone } from './phone';

const PHONES = {
  ios: { manufacturer: 'Apple', model: 'iPhone15,2', osVersion: '18.5' },
  android: { manufacturer: 'Google', model: 'Pixel 9', osVersion: '15' },
};

export class SimulatedDevice implements Partial<DevicePlugin> {
  private readonly phone = simulatedPhone();

  async getId(): Promise<DeviceId> {
    return { identifier: this.phone.state.uuid };
  }

  async getInfo(): Promise<DeviceInfo> {
    // A kind of "web" counts as Android too, so the table has a row for each kind.
    const platform = this.phone.kind === 'ios' ? 'ios' : 'android';
    return {
      ...PHONES[platform],
      platform,
      operatingSystem: platform,
      isVirtual: true,
      webViewVersion: '',
    };
  }
}
