/*
 * Plays the Tuya plug-in without a real lock: sign-in, setting up, firmware upgrades and removal
 * are answered from the simulated phone's state and from a clock. Both ways of setting up end in
 * `configureNetwork`; the QR way first needs `getPairingCode`, which leaves the network for
 * `connectWiFi` to use. An upgrade is no more than its starting time, from which status, progress
 * and version are worked out anew at each question.
 */
import type { BlePeripheral } from '../bluetooth';
import type { TuyaLock, TuyaPlugin } from '../tuya';
import { type Credentials, letsIn } from './networks';
import { simulatedPhone } from './phone';
import { TUYA_LOCKS, devicesInReach, idOf, sight } from './radio';
import { SimulatedTuyaLockSettings } from './tuya-lock-settings';
import { reach } from './tuya-locks';

const NEWEST = '1.7.0';
/**
 * Milliseconds, as are the two below. An upgrade's queueing counts as part of its whole duration,
 * not on top of it.
 */
const QUEUED_FOR = 2000;
const UPGRADE_TAKES = 15_000;
const GIVES_UP_AFTER = 100_000;

export class SimulatedTuya extends SimulatedTuyaLockSettings implements TuyaPlugin {
  private stopSighting?: () => void;
  /** When each lock's upgrade has begun. */
  private readonly upgrades = new Map<string, number>();
  /** What the last QR code tells a lock. */
  private inCode?: Credentials;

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
    // A new scan ends the one before, so that an earlier receiver does not go on hearing of locks.
    this.stopSighting?.();
    this.stopSighting = sight(
      () => devicesInReach(TUYA_LOCKS),
      (lock) =>
        receiver({ id: idOf(lock), name: lock.name, advertising: { kCBAdvDataIsConnectable: 1 } }),
    );
    return 'scan';
  }

  async configureNetwork(network: Credentials): Promise<TuyaLock> {
    const [lock] = devicesInReach(TUYA_LOCKS);
    // With no lock in reach or a network that refuses, the failure comes only after 100 seconds,
    // so callers meet a long wait before the error.
    if (!lock || !letsIn(network)) {
      await new Promise((resolve) => setTimeout(resolve, GIVES_UP_AFTER));
      throw new Error('Time out');
    }
    // The ids derive from the phone's uuid alone: setting up again on the same phone gives the
    // same lock.
    const devId = `tuya${simulatedPhone().state.uuid}`;
    return { devId, iotId: `iot-${devId}`, productId: 'k591' };
  }

  async getPairingCode({ ssid, password }: Credentials): Promise<{ text: string }> {
    this.inCode = { ssid, password };
    return { text: JSON.stringify({ ssid, password, token: simulatedPhone().state.uuid }) };
  }

  async connectWiFi(): Promise<{ deviceId: string; iotId: string }> {
    if (!this.inCode) throw new Error('No code');
    const { devId, iotId } = await this.configureNetwork(this.inCode);
    return { deviceId: devId, iotId };
  }

  async stopConfigNetwork(): Promise<void> {
    simulatedPhone().do('stopConfigNetwork');
  }

  async goToAlarm(how: { devId: string }): Promise<void> {
    simulatedPhone().do('goToAlarm', how);
  }

  async getLockVersion(lock: Pick<TuyaLock, 'iotId'>) {
    const { upgradeStatus } = await this.getFirmwareUpgradingStatus(lock);
    return { wifiVer: upgradeStatus === 3 ? NEWEST : '1.6.2', mcuVer: '2.3.0' };
  }

  async checkFirmwareUpgrade(lock: Pick<TuyaLock, 'iotId'>) {
    // A lock without an upgrade has no status, which here counts as 1, something new. Once the
    // upgrade is done, 3 turns into 0; 13 and 2 pass through unchanged.
    const { upgradeStatus = 1 } = await this.getFirmwareUpgradingStatus(lock);
    return upgradeStatus === 3 ? { upgradeStatus: 0 } : { upgradeStatus, latestVersion: NEWEST };
  }

  async startFirmwareUpgrade(lock: Pick<TuyaLock, 'iotId'>): Promise<void> {
    reach(lock);
    this.upgrades.set(lock.iotId, Date.now());
  }

  async getFirmwareUpgradingStatus(
    lock: Pick<TuyaLock, 'iotId'>,
  ): Promise<{ upgradeStatus?: number; progress?: number }> {
    reach(lock);
    const began = this.upgrades.get(lock.iotId);
    // An empty answer means that no upgrade was started; the callers above rely on the missing
    // status.
    if (began === undefined) return {};
    const age = Date.now() - began;
    // After 1.5 seconds this gives 10 with status 13, after 7.5 seconds 50 with status 2. From 15
    // seconds on it stays at 100 with status 3.
    const progress = Math.min(100, Math.floor((age * 100) / UPGRADE_TAKES));
    return { upgradeStatus: age < QUEUED_FOR ? 13 : progress < 100 ? 2 : 3, progress };
  }

  async removeIPCLock(lock: Pick<TuyaLock, 'iotId'>): Promise<void> {
    reach(lock);
    const phone = simulatedPhone();
    phone.do('removeIPCLock', lock);
    const { tuyaLocks } = phone.state;
    // The lock's entry is replaced, not deleted, so the state still knows the lock as unbound. The
    // other locks' entries are carried over.
    phone.change({ tuyaLocks: { ...tuyaLocks, [lock.iotId]: { fault: 'unbound' } } });
  }

  async updateHomeDetail(home: { homeId: string | null }): Promise<void> {
    simulatedPhone().do('updateHomeDetail', home);
  }
}
