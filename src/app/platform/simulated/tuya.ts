import type { TuyaPlugin } from '../tuya';
import { simulatedPhone } from './phone';

export class SimulatedTuya implements TuyaPlugin {
  async logout(): Promise<void> {
    simulatedPhone().do('tuyaLogout');
  }

  async bindPush(how: { token: string }): Promise<void> {
    simulatedPhone().do('bindTuyaPush', how);
  }
}
