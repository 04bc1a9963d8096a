import { recoverDeviceType } from '../../device/show-type';
import { CmdMgrEvent } from '../../event/cmd-events';
import type { DeviceRecord } from '../../model/device';
import { CmdBody, type CmdRecord } from '../../model/cmd-body';

/** Commands to the devices behind a gateway. */

type Type = DeviceRecord['type'];

/** Switches, dims, moves: what panels and cards do. The new state comes back as the device's report. */
export const controlDevicePayload = (
  id: string,
  type: Type,
  payload: object,
  gatewaySerialNo?: string,
) =>
  new CmdBody(CmdMgrEvent.DeviceCtrl, gatewaySerialNo, {
    id,
    type: recoverDeviceType(type),
    payload,
  });

/** Changes a setting of the device. */
export const configDevicePayload = (id: string, type: Type, payload: object) =>
  new CmdBody(CmdMgrEvent.DeviceCfg, null, { id, type: recoverDeviceType(type), payload });

/** Gateways read the model of a bus device under this misspelt key only. */
export const controlModBusDevice = (id: string, type: Type, model: string, payload: object) =>
  new CmdBody(CmdMgrEvent.DeviceCtrl, null, {
    type: recoverDeviceType(type),
    id,
    mdoel: model,
    payload,
  });

/** Binds curtain motors to a key. */
export const configCurtainMotorAuxSwithPayload = (
  id: string,
  type: Type,
  bindMode: 'Group' | 'Device',
  payload: object,
) =>
  new CmdBody(CmdMgrEvent.DeviceCfg, null, {
    id,
    type: recoverDeviceType(type),
    bindMode,
    payload,
  });

/** Binds a key to a light or a light group; the payload says so itself, too. */
export const configLightGroupPayload = (
  id: string,
  type: Type,
  action: 'Bind' | 'Unbind',
  payload: object,
) => configDevicePayload(id, type, payload);

/** The wired gateway's own settings. */
export const configWiredHAGateway = (
  serialNo: string,
  type: 'HalvoGateway_KQ4',
  payload: object,
): CmdRecord => ({
  topic: `things/${serialNo}/${CmdMgrEvent.DeviceCfg}`,
  serialNo,
  type,
  payload: { ...payload },
});

export const renameDevice = (id: string, name: string) =>
  new CmdBody(CmdMgrEvent.DeviceCfgName, null, { id, name });

/** @param icon an icon's name, or the JSON text that names the channels and their icons */
export const configDeviceIcon = (id: string, type: Type, icon: string) =>
  new CmdBody(CmdMgrEvent.DeviceCfgIcon, null, { id, type: recoverDeviceType(type), icon });

export const delDevice = (id: string) => new CmdBody(CmdMgrEvent.DeviceDel, null, { id });

/** The device also forgets the network. */
export const factoryResetDevice = (id: string) =>
  new CmdBody(CmdMgrEvent.DeviceDel, null, { id, leaveNetwork: 1 });

/** One device's state, or that of all. */
export const queryDevice = (id?: string) =>
  new CmdBody(CmdMgrEvent.DeviceNewQuery, null, id ? { id } : {});

/** Has the gateway report all its devices. */
export const deviceQueryList = () => new CmdBody(CmdMgrEvent.DeviceQuery);

/** Which devices hear each other, and how well. The transport puts in the app's own token. */
export const queryAllDeviceNetworkInfo = (clientToken: string) =>
  new CmdBody(CmdMgrEvent.DeviceNetInfo, null, { clientToken });
