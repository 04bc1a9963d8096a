import { givenList, optional, record, text } from '../../../utils/shape';
import { duressAlarm } from '../../model/alarm';
import { temporaryPassword } from '../../model/temporary-password';
import type { Cloud } from './cloud';

export type LockNotice = 'open' | 'closed';

/** Locks: their users, keys, temporary passwords, notices, events and silent alarms. */
export const lock = (cloud: Cloud) => ({
  /** JSON text: the lock's keys, each with its user. */
  getLockUserList: (serialNo: string, homeId: string) =>
    cloud.get('lock-management/lockuser-service', { serialNo, homeId }, text),

  addLockUser: (lockUserName: string, homeId: string, serialNo: string) =>
    cloud.post('lock-management/lockuser-service', { lockUserName, homeId, serialNo }),

  renameLockUser: (user: {
    homeId: string;
    serialNo: string;
    lockUserName: string;
    lockUserName_new: string;
  }) => cloud.put('lock-management/lockuser-service', user),

  deleteLockUser: (lockUserName: string, homeId: string) =>
    cloud.delete('lock-management/lockuser-service', { lockUserName, homeId }),

  /** JSON text: the lock's keys. */
  getLockUnlockModeList: (serialNo: string, homeId: string) =>
    cloud.get('lock-management/lock-user-key-service', { serialNo, homeId }, text),

  editLockKeyAlias: (
    homeId: string,
    serialNo: string,
    addr: string,
    source: string,
    alias: string,
  ) =>
    cloud.post('lock-management/lock-user-key-service', { serialNo, homeId, addr, source, alias }),

  /** Moves a key to another user; "others" is nobody. */
  bindLockKey: (
    homeId: string,
    serialNo: string,
    addr: string,
    source: string,
    source_lockUserName: string,
    dest_lockUserName: string,
  ) =>
    cloud.put('lock-management/lock-user-key-service', {
      serialNo,
      homeId,
      addr,
      source,
      source_lockUserName,
      dest_lockUserName,
    }),

  /** Expired ones, too. */
  getTemporaryPasswordList: (serialNo: string, homeId: string) =>
    cloud.get(
      'lock-management/lock-temporarykey-service',
      { serialNo, homeId, ineffective: true },
      givenList(temporaryPassword),
    ),

  /** `expirationTime` is in minutes, as text; `tempPassword` is encrypted for the lock. */
  addTemporaryPassword: (
    clientToken: string,
    expirationTime: string,
    tempPassword: string,
    aliasTempPassword: string,
    serialNo: string,
    homeId: string,
  ) =>
    cloud.post('lock-management/lock-temporarykey-service', {
      clientToken,
      expirationTime,
      tempPassword,
      aliasTempPassword,
      homeId,
      serialNo,
    }),

  deleteTemporaryPassword: (id: string) =>
    cloud.delete('lock-management/lock-temporarykey-service', { id }),

  getLockNotify: (serialNo: string) =>
    cloud.get(
      'lock-management/notify-setting-service',
      { serialNo },
      record({
        notify_open_door_status: optional(text),
        notify_door_bell_status: optional(text),
        notify_alert_status: optional(text),
      }),
    ),

  setLockNotify: (
    serialNo: string,
    notify_open_door_status: LockNotice,
    notify_door_bell_status: LockNotice,
    notify_alert_status: LockNotice,
  ) =>
    cloud.post('lock-management/notify-setting-service', {
      serialNo,
      notify_open_door_status,
      notify_door_bell_status,
      notify_alert_status,
    }),

  /**
   * JSON text of one page: `payload`, and `lastEvaluatedKey` to ask for the next one with.
   * Times are local, "YYYY-MM-DD HH:mm:ss".
   */
  getLockLogList: (
    serialNo: string,
    homeId: string,
    type: string,
    pageSize: number,
    startTime: string,
    endTime: string,
    lastEvaluatedKey: string,
  ) =>
    cloud.getFresh(
      'lock-management/lock-log-service',
      { serialNo, homeId, type, pageSize, startTime, endTime, lastEvaluatedKey },
      text,
    ),

  /** 1204: alarms are switched off until next month. */
  getCoerceFingerprint: (serialNo: string) =>
    cloud.get('lock-management/duress-alarm-service', { serialNo }, duressAlarm),

  /** Makes a key raise a silent alarm, with the person who is told. */
  addCoerceFingerprint: (
    serialNo: string,
    keyId: string,
    name: string,
    address: string,
    phone: string,
  ) =>
    cloud.post('lock-management/duress-alarm-service', { serialNo, keyId, name, address, phone }),

  /** 1204: alarms are switched off until next month. */
  changeCoerceFingerprintStatus: (serialNo: string, enable: boolean) =>
    cloud.put('lock-management/duress-alarm-service', { serialNo, enable }, duressAlarm),

  deleteCoerceFingerprint: (serialNo: string, keyId: string) =>
    cloud.delete('lock-management/duress-alarm-service', { serialNo, keyId }),

  /** Removes the entries whose keys no longer exist. 1204: alarms are switched off until next month. */
  clearCoerceFingerprint: (serialNo: string) =>
    cloud.patch('lock-management/duress-alarm-service', { serialNo }),

  remoteUnlock: (serialNo: string, homeId: string) =>
    cloud.post('lock-management/lock-ctrl-service', { serialNo, homeId }),

  /** Registers a lock of the lock platform with the home. */
  bindTuyaIPCLock: (
    homeId: string,
    deviceId: string,
    iotId: string,
    openType: string,
    deviceName: string,
    productId: string,
  ) =>
    cloud.post('lock-management/ipc-lock-service', {
      homeId,
      deviceId,
      iotId,
      openType,
      deviceName,
      productId,
    }),

  deleteLock: (homeId: string, serialNo: string) =>
    cloud.delete('lock-management/lockuninstall-service', { homeId, serialNo }),
});
