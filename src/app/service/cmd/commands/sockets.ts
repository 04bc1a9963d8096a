import { CmdMgrEvent } from '../../event/cmd-events';
import type { DeviceRecord } from '../../model/device';
import type { CmdRecord } from '../../model/cmd-body';

/** Commands to smart sockets, to the Bluetooth devices that they serve, and to Wi-Fi products. */

/**
 * `serialNo` may list the sockets that can pass a command on; the first, which the device is bound to, gets it.
 * Without any, there is nobody to send it to.
 */
const toSocket = (
  serialNo: string,
  topic: string,
  payload: object,
  action?: string,
): CmdRecord | undefined =>
  serialNo
    ? {
        topic: `ble/${serialNo.split(',')[0]}/${topic}`,
        type: 'ble',
        serialNo,
        payload: { ...payload },
        action,
      }
    : undefined;

const toProduct = (
  serialNo: string,
  topic: string,
  payload: object,
  action: string,
): CmdRecord => ({
  topic: `things/${serialNo}/${topic}`,
  type: 'wifi',
  serialNo,
  payload: { ...payload },
  action,
});

/** Has the socket look for Bluetooth devices near it. */
export const queryDeviceInSps = (serialNo: string, payload: object) =>
  toSocket(serialNo, CmdMgrEvent.DeviceDiscovery, payload, 'discovery');

/** Has the socket take in a device that it has found. */
export const confirmAddDevice = (serialNo: string, found: object) =>
  toSocket(serialNo, CmdMgrEvent.DeviceConfirm, found, 'confirm');

/** Operates the socket itself. */
export const controlSPSPayload = (serialNo: string, type: DeviceRecord['type'], state: object) =>
  toSocket(serialNo, CmdMgrEvent.SmartSocketCtrl, { id: serialNo, type, serialNo, payload: state });

/** Has the socket measure its power anew. */
export const querySPSPower = (serialNo: string, power: object) =>
  toSocket(serialNo, CmdMgrEvent.SmartSocketQuery, { id: serialNo, power });

/**
 * Operates a Bluetooth device.
 * @param sockets what `multiBlegatewayControl` of the home lists
 */
export const controlSpsDevice = (
  mac: string,
  category: string | undefined,
  state: object,
  sockets: string,
) =>
  toSocket(
    sockets,
    CmdMgrEvent.SmartSocketCtrl,
    { id: mac, lpn: 1, category, payload: state },
    'ctrl',
  );

/** Changes a setting of a Bluetooth device. */
export const configSpsDevice = (
  mac: string,
  category: string | undefined,
  settings: object,
  sockets: string,
) => toSocket(sockets, CmdMgrEvent.DeviceCfg, { id: mac, payload: settings }, 'config');

/** Has a Bluetooth switch report what its keys are bound to. */
export const getBleSwitchBindInfo = (mac: string, sockets: string) =>
  toSocket(sockets, CmdMgrEvent.SmartSocketCtrl, { id: mac }, 'switchBind');

/** Not sent while one of the two is unknown. */
export const getdeviceVersion = (serialNo = '', mac?: string) =>
  mac ? toSocket(serialNo, CmdMgrEvent.VersionGet, { mac, serialNo }) : undefined;

export const configWifiDevice = (serialNo: string, settings: object) =>
  toProduct(serialNo, CmdMgrEvent.DeviceCfg, settings, 'config');

export const setTrackSocketSensitivity = configWifiDevice;

/** Has the track socket measure its power anew. */
export const queryTrackSocketPower = (serialNo: string, power: object) =>
  toProduct(serialNo, CmdMgrEvent.SmartSocketQuery, { id: serialNo, power }, 'query');
