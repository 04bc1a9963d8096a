import type { BlePeripheral } from './bluetooth';
import { codeOf, phonePlugin } from './phone';

/** What the platform calls a lock that was set up. */
export interface TuyaLock {
  devId: string;
  iotId: string;
  productId: string;
}

type OfLock<More = unknown> = Pick<TuyaLock, 'iotId'> & More;

/** The platform may leave out any of it. */
export interface TuyaLockInfo {
  /** In percent, or "high", "medium", "low", "poweroff". */
  battery?: number | string;
  isOnline?: boolean;
  /** True while the door is open. */
  doorState?: boolean;
}

/** Where the clip and the picture of an event lie, and what opens them. */
export interface TuyaMedia {
  mediaUrl: string;
  mediaKey: string;
  fileUrl: string;
  fileKey: string;
}

/** The daily use of a lock. That one has changed comes as the native event "IPCLockDpsDidUpdate". */
export interface TuyaLocks {
  /** Fails with `isUnbound` for a lock that has left the platform. */
  getLockInfo(lock: OfLock): Promise<TuyaLockInfo>;
  /** Opens the lock now, or refuses what it has asked. */
  remoteLock(answer: OfLock<{ allow: boolean }>): Promise<void>;
  /** From now on the lock's requests come as the native event "RemoteUnlockRequestOnReceive". */
  setRemoteUnlockListener(lock: OfLock): Promise<void>;
  /** Opens the platform's own page with the live picture. */
  goToLivePlayer(lock: OfLock): Promise<void>;
  /** All events between two times, in milliseconds since the epoch. */
  getDeviceLogs(span: OfLock<{ start: number; end: number }>): Promise<{ list?: unknown }>;
  /** Opens the platform's own viewer. */
  showMediaInMessage(media: OfLock<TuyaMedia>): Promise<void>;
  /** The users of a lock, each with its keys. */
  getLockMemberList(lock: OfLock): Promise<{ list?: unknown }>;
  addLockNormalUser(user: OfLock<{ name: string }>): Promise<void>;
  updateLockNormalUser(user: OfLock<{ memberId: string; name: string }>): Promise<void>;
  deleteLockUser(user: OfLock<{ memberId: string }>): Promise<void>;
  /** Gives a key to a user. */
  bindLockKey(key: OfLock<{ memberId: string; unlockId: string }>): Promise<void>;
  /** The keys of a lock without a connection of its own. */
  getUnlockModes(lock: OfLock): Promise<{ list?: unknown }>;
  /** The keys of any other lock. */
  getOnlineUnlockModes(lock: OfLock): Promise<{ list?: unknown }>;
}

/** The temporary passwords of a lock, and what it keeps for itself. */
export interface TuyaLockSettings {
  /** In the form of the cloud's records. */
  getTempPasswords(lock: OfLock): Promise<{ list?: unknown }>;
  /** The platform makes the code, which the lock knows without being told. `endTime` is in ISO 8601. */
  createOfflinePassword(
    wish: OfLock<{ name: string; endTime: string }>,
  ): Promise<{ password: string; expireTime: string }>;
  createOnlinePassword(
    wish: OfLock<{ password: string; name: string; minutes: string }>,
  ): Promise<void>;
  /** The password holds until this code is typed on the lock. */
  deleteOfflinePassword(which: OfLock<{ id: string }>): Promise<{ clearCode: string }>;
  deleteOnlinePassword(which: OfLock<{ id: string }>): Promise<void>;
  /** In dBm. */
  getNetworkStatus(lock: OfLock): Promise<{ wifiSignal?: number }>;
  /** `time` is hour and minute of start and end, two hexadecimal digits each. */
  getSleepSetting(lock: OfLock): Promise<{ status?: boolean; time?: string }>;
  setSleepSwitch(sleep: OfLock<{ status: boolean }>): Promise<void>;
  setSleepWindow(sleep: OfLock<{ time: string }>): Promise<void>;
}

/** The Tuya platform, on which some of the smart locks are built. A build may lack it: `isMissing`. */
export interface TuyaPlugin extends TuyaLocks, TuyaLockSettings {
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
  /** The same for a lock with a camera: the text of the QR code that it is to read. */
  getPairingCode(options: {
    homeId: string | null;
    ssid: string;
    password: string;
  }): Promise<{ text: string }>;
  /** Waits for the lock that has read the code. */
  connectWiFi(): Promise<{ deviceId: string; iotId: string }>;
  /** Ends either way of setting up. */
  stopConfigNetwork(): Promise<void>;
  /** Opens the platform's own page with the live picture of a lock that rings. */
  goToAlarm(options: { devId: string }): Promise<void>;
  getLockVersion(lock: Pick<TuyaLock, 'iotId'>): Promise<{ wifiVer: string; mcuVer: string }>;
  /** `upgradeStatus` is 0 nothing new, 1 something new, 13 queued, 2 upgrading, 3 done, 4 failed. */
  checkFirmwareUpgrade(
    lock: Pick<TuyaLock, 'iotId'>,
  ): Promise<{ latestVersion?: string; upgradeStatus?: number }>;
  startFirmwareUpgrade(lock: Pick<TuyaLock, 'iotId'>): Promise<void>;
  getFirmwareUpgradingStatus(
    lock: Pick<TuyaLock, 'iotId'>,
  ): Promise<{ upgradeStatus?: number; progress?: number }>;
  /** Takes the lock out of the platform's home. */
  removeIPCLock(lock: Pick<TuyaLock, 'iotId'>): Promise<void>;
  /** Has the plug-in read the devices of the platform's home anew. */
  updateHomeDetail(home: { homeId: string | null }): Promise<void>;
}

export const tuya = phonePlugin<TuyaPlugin>(
  'Tuya',
  SIMULATED_PHONE && (() => import('./simulated/tuya').then((m) => new m.SimulatedTuya())),
);

export const isUnbound = (failure: unknown): boolean => codeOf(failure) === 'DEVICE_HAS_UNBIND';
