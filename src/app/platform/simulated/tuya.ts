import type { BlePeripheral } from '../bluetooth';
import type { TuyaLock, TuyaPlugin } from '../tuya';
import { simulatedPhone } from './phone';
import { TUYA_LOCKS, devicesInReach, idOf, sight } from './radio';
import { SimulatedTuyaLocks, reach } from './tuya-locks';

export class SimulatedTuya extends SimulatedTuyaLocks implements TuyaPlugin {
  private stopSighting?: () => void;

  async login({ uid }: { uid: string }): Promise<{ homeId: string }> {
    simulatedPhone().do('tuyaLogin', uid);
    return { homeId: `tuya-${uid}` };
  }

  async logout(): Promise<void> {
    simulatedPhone().do('tuyaLogout');
  }

  async bindPush(how: { token: string }): Promise<void> {
    simulatedPhone().do('bindTuyaPush', how);
  }

  async scanBle(_: object, receiver: (device: BlePeripheral) => void): Promise<string> {
    this.stopSighting?.();
    this.stopSighting = sight(
      () => devicesInReach(TUYA_LOCKS),
      (lock) =>
        receiver({ id: idOf(lock), name: lock.name, advertising: { kCBAdvDataIsConnectable: 1 } }),
    );
    return 'scan';
  }

  async configureNetwork({ password }: { password: string }): Promise<TuyaLock> {
    const [lock] = devicesInReach(TUYA_LOCKS);
    if (!lock || (password && password.length < 8)) throw new Error('Time out');
    const devId = `tuya${simulatedPhone().state.uuid}`;
    return { devId, iotId: `iot-${devId}`, productId: 'k591' };
  }

  async goToAlarm(how: { devId: string }): Promise<void> {
    simulatedPhone().do('goToAlarm', how);
  }

  async getLockVersion(lock: Pick<TuyaLock, 'iotId'>) {
    reach(lock);
    return { wifiVer: '1.6.2', mcuVer: '2.3.0' };
  }

  async removeIPCLock(lock: Pick<TuyaLock, 'iotId'>): Promise<void> {
    reach(lock);
    simulatedPhone().do('removeIPCLock', lock);
  }

  async updateHomeDetail(home: { homeId: string | null }): Promise<void> {
    simulatedPhone().do('updateHomeDetail', home);
  }
}
