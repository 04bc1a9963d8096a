import type { BlePeripheral } from './bluetooth';
import { phonePlugin } from './phone';

/** What the platform calls a lock that was set up. */
export interface TuyaLock {
  devId: string;
  iotId: string;
  productId: string;
}

/** The Tuya platform, on which some of the smart locks are built. */
export interface TuyaPlugin {
  /** Signs in to the account of one home, and tells the platform's id of that home. */
  login(account: {
    countryCode: string;
    uid: string;
    password: string;
  }): Promise<{ homeId: string }>;
  /** Signs out of the platform's account. */
  logout(): Promise<void>;
  /** Has the notices of the account's locks sent to this phone. */
  bindPush(options: { token: string }): Promise<void>;
  /** Reports the platform's locks nearby that wait to be set up; the receiver's second argument is a failure. */
  scanBle(
    options: object,
    receiver: (device: BlePeripheral | null, error?: unknown) => void,
  ): Promise<string>;
  /** Puts the lock that waits to be set up on the Wi-Fi network, and into the platform's home. */
  configureNetwork(options: {
    homeId: string | null;
    ssid: string;
    password: string;
  }): Promise<TuyaLock>;
  /** Opens the platform's own page with the live picture of a lock that rings. */
  goToAlarm(options: { devId: string }): Promise<void>;
  getLockVersion(lock: Pick<TuyaLock, 'iotId'>): Promise<{ wifiVer: string; mcuVer: string }>;
  getLockInfo(lock: Pick<TuyaLock, 'iotId'>): Promise<{ isOnline?: boolean }>;
  /** Takes the lock out of the platform's home. */
  removeIPCLock(lock: Pick<TuyaLock, 'iotId'>): Promise<void>;
  /** Has the plug-in read the devices of the platform's home anew. */
  updateHomeDetail(home: { homeId: string | null }): Promise<void>;
  /** The users of a lock, each with its keys. */
  getLockMemberList(lock: Pick<TuyaLock, 'devId'>): Promise<{ list?: unknown }>;
  /** The keys of a lock without a connection of its own. */
  getUnlockModes(lock: Pick<TuyaLock, 'devId'>): Promise<{ list?: unknown }>;
  /** The keys of any other lock. */
  getOnlineUnlockModes(lock: Pick<TuyaLock, 'devId'>): Promise<{ list?: unknown }>;
}

export const tuya = phonePlugin<TuyaPlugin>(
  'Tuya',
  SIMULATED_PHONE && (() => import('./simulated/tuya').then((m) => new m.SimulatedTuya())),
);
