import type { WifiPlugin } from '../wifi';
import { simulatedPhone } from './phone';

export class SimulatedWifi implements WifiPlugin {
  async getRouterAddress(): Promise<{ address: string }> {
    const { connection, router } = simulatedPhone().state;
    if (connection !== 'wifi') throw new Error('not connected to a Wi-Fi network');
    return { address: router };
  }
}
