import { recoverDeviceType } from '../../device/show-type';
import { CmdMgrEvent } from '../../event/cmd-events';
import type { DeviceRecord } from '../../model/device';
import { CmdBody, type CmdRecord } from '../../model/cmd-body';

/** Commands that a lock or a touch panel carries out itself. */

const toLock = (serialNo: string, topic: string, payload: object, action?: string): CmdRecord => ({
  topic: `lock/${serialNo}/${topic}`,
  type: 'lock',
  serialNo,
  payload: { ...payload },
  action,
});

/** Changes a setting; with "remoteAddKey" the lock learns a key. */
export const deviceConfig = (serialNo: string, payload: object, action = 'update') =>
  toLock(serialNo, 'setting/sys/cfg', payload, action);

/** Has the lock report its settings, such as how well it hears the Wi-Fi. */
export const deviceQuery = (serialNo: string, payload: object) =>
  toLock(serialNo, 'setting/sys/query', payload, 'update');

export const deleteKey = (serialNo: string, payload: object) =>
  toLock(serialNo, CmdMgrEvent.LockKeyDelete, payload, 'update');

/** Has the lock tell the cloud which keys it knows. */
export const syncKey = (serialNo: string, payload: object) =>
  toLock(serialNo, 'key/app/sync', payload, 'update');

/** A message of the video lock's live view, which has no line of its own to the lock. */
export const webRtcSendMessage = (serialNo: string, message: object) =>
  toLock(serialNo, CmdMgrEvent.LockWebRTC, message);

/** The video lock's hours of sleep, which it takes like a gateway. */
export const lockConfigDevicePayload = (
  serialNo: string,
  type: DeviceRecord['type'],
  payload: object,
) =>
  new CmdBody(CmdMgrEvent.DeviceCfg, serialNo, {
    id: serialNo,
    type: recoverDeviceType(type),
    payload,
  });

/** Has a touch panel look for devices of other makers. */
export const touchpanelScanThirdPartyDevice = (serialNo: string) =>
  new CmdBody(CmdMgrEvent.TouchPanelAdd3Party, serialNo, {});
