import type { BlePeripheral } from '../bluetooth';
import type { TuyaLock, TuyaPlugin } from '../tuya';
import { simulatedPhone } from './phone';
import { TUYA_LOCKS, devicesInReach, idOf, sight } from './radio';

type Lock = Pick<TuyaLock, 'devId'>;

/** Password, fingerprint, card, face and palm. */
const KEYS = ['61', '63', '64', '65', '66'];

/** Two people open each lock: one in every way, one with a password. */
const members = ({ devId }: Lock) =>
  [
    { lockUserName: 'Emma', opmodes: KEYS },
    { lockUserName: 'Liam', opmodes: KEYS.slice(0, 1) },
  ].map(({ lockUserName, opmodes }, index) => ({
    id: `${devId}-${index + 1}`,
    lockUserName,
    keys: opmodes.map((opmode) => ({ lockUserName, opmode, unlockId: `${opmode}-${index + 1}` })),
  }));

/** The platform answers over the internet, and only for its own locks. */
function reach({ iotId }: Pick<TuyaLock, 'iotId'>): void {
  const { connection, internet } = simulatedPhone().state;
  if (connection === 'none' || !internet) throw new Error('Network error');
  if (!iotId) throw new Error('No such device');
}

export class SimulatedTuya implements TuyaPlugin {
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

  async getLockInfo(lock: Pick<TuyaLock, 'iotId'>) {
    reach(lock);
    return { isOnline: true };
  }

  async removeIPCLock(lock: Pick<TuyaLock, 'iotId'>): Promise<void> {
    reach(lock);
    simulatedPhone().do('removeIPCLock', lock);
  }

  async updateHomeDetail(home: { homeId: string | null }): Promise<void> {
    simulatedPhone().do('updateHomeDetail', home);
  }

  async getLockMemberList(lock: Lock) {
    return { list: members(lock) };
  }

  async getUnlockModes(lock: Lock) {
    return { list: members(lock).flatMap(({ keys }) => keys) };
  }

  async getOnlineUnlockModes(lock: Lock) {
    return this.getUnlockModes(lock);
  }
}
