import { recoverDeviceType } from '../../device/show-type';
import { CmdMassiveEvent, CmdMgrEvent } from '../../event/cmd-events';
import type { DeviceRecord } from '../../model/device';
import { CmdBody } from '../../model/cmd-body';

/** Commands that let new devices into the gateway's network, one by one or many at once. */

/** Through which gateway a device joins; a route parameter brings it as text. */
type JoinBy = number | string;
/** The home's main gateway. */
const MAIN = 1;
/** The user wasn't asked. */
const ANY = 3;

/** A device whose code tells its id and install code. */
export function addDevice(
  installcode: string,
  id: string,
  name: string,
  joinBy: JoinBy,
  subGatewayId?: string,
) {
  const gateway = Number(joinBy);
  const way = gateway === ANY ? {} : { gateway, subgatewayid: subGatewayId || undefined };
  return new CmdBody(CmdMgrEvent.DeviceAdd, null, { installcode, id, name, ...way });
}

/** Any device that comes by while the gateway's network is open. */
export const addDeviceFor3Party = (
  name: string,
  joinBy: JoinBy,
  subGatewayId?: string,
  gatewaySerialNo?: string,
) =>
  new CmdBody(CmdMgrEvent.DeviceAdd3Party, gatewaySerialNo, {
    name,
    ...wayBy(joinBy, ANY, subGatewayId),
  });

/**
 * The devices of a whole home.
 * @param enginstall 1 keeps the network open for `eitimeout` seconds
 */
export const batchAddDevice = (
  name: string,
  joinBy: JoinBy,
  gatewaySerialNo: string,
  subGatewayId?: string,
  enginstall?: number,
  eitimeout?: string,
) =>
  new CmdBody(CmdMgrEvent.DeviceAdd3Party, gatewaySerialNo, {
    name,
    ...wayBy(joinBy, MAIN, subGatewayId),
    ...(enginstall === 1 && { enginstall, eitimeout }),
  });

/** By the sub-gateway, when one is named and `joinBy` isn't the value that makes it meaningless. */
const wayBy = (joinBy: JoinBy, notBySub: number, subgatewayid?: string) =>
  Number(joinBy) !== notBySub && subgatewayid
    ? { gateway: Number(joinBy), subgatewayid }
    : { gateway: MAIN };

/** A device on the gateway's serial bus. */
export const addModBusDevice = (
  type: DeviceRecord['type'],
  gatewayId: string,
  name: string,
  model: string,
  config: { addr: number; reg: readonly number[] },
) =>
  new CmdBody(CmdMgrEvent.DeviceAdd, null, { type: recoverDeviceType(type), name, model, config });

/** Closes the gateway's network again. */
export const cancelAddDevice = (gatewaySerialNo?: string) =>
  new CmdBody(CmdMgrEvent.DeviceCancelAdd, gatewaySerialNo, { enable: '0' });

export const patchInstall = (lists: readonly { id: string; name: string }[]) =>
  new CmdBody(CmdMassiveEvent.DeviceInstall, null, { lists });

export const massiveStatus = () => new CmdBody(CmdMassiveEvent.DeviceInstallStatus);

export const exitPatchInstall = () => new CmdBody(CmdMassiveEvent.DeviceExitInstall);

export const deviceMassiveList = () => new CmdBody(CmdMassiveEvent.DeviceList);
