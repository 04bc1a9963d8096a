import { toldRecords } from '../../utils/changed-list';
import type { DeviceType } from '../device/device-types';
import { SecurityDeviceID, getDeviceType, isGateway, isTuyaLock } from '../device/type-lists';
import { type DeviceRecord, type MainGateway, serialOf } from '../model/device';
import type { HomeModel } from './home-model';
import { getIRDevices, withRemote } from './infrared';

/** What a thermostat of several functions can be, by the bits of its `support`. */
const THERMOSTAT_PARTS: readonly { bit: number; type: DeviceType }[] = [
  { bit: 1, type: 'VeltaAirCondition' },
  { bit: 2, type: 'VeltaFloorHeating' },
  { bit: 4, type: 'VeltaFreshAir' },
];

/** The hub's own place among its devices. */
export const HUB_ID = '0000000000000000';

/** Air conditioners of the classic series; all others are shown as those of the product line. */
const CLASSIC_AIR_CONDITION = 'ZEL016';

/** The type under which a device is held. */
export const heldType = ({ type, modelId }: Pick<DeviceRecord, 'type' | 'modelId'>) =>
  type === 'AirCondition' && modelId !== CLASSIC_AIR_CONDITION ? 'VeltaAirCondition' : type;

/** Takes a reported device into the home. One that is there keeps its state, and gets what it lacks. */
export function addDevice(model: HomeModel, device: DeviceRecord): void {
  if (model.device(device.id).length) {
    model.changeDevice(device.id, (held, part) => (part ? held : complete(held, device)));
    return;
  }
  const { id, type } = device;
  if (type === 'Gateway_COO') {
    mergeHub(model, device);
  } else if (type === 'SubGateway_COO') {
    const { subGateways } = model;
    model.subGateways = { ...subGateways, [id]: { ...subGateways?.[id], ...device } };
  } else if (isTuyaLock(type)) {
    // The cloud doesn't know whether these locks are online.
    model.addDevice(id, { ...device, alive: 1 });
  } else if (id !== SecurityDeviceID) {
    model.addDevice(id, ...heldParts(device));
  }
}

/** The hub reports itself among its devices. */
export function mergeHub(model: HomeModel, hub: DeviceRecord): void {
  const { mainGateway } = model;
  model.mainGateway = mainGateway ? { ...mainGateway, ...hub, id: mainGateway.id } : { ...hub };
}

/**
 * A hub tells all its sub-gateways at once.
 * @param serialNo the hub; those of the main one bear no mark
 */
export function setSubGateways(model: HomeModel, told: unknown, serialNo?: string): void {
  const main = serialOf(model.mainGateway);
  const hubOf = (gateway?: string) => (gateway === main ? undefined : gateway);
  const gateway = hubOf(serialNo);
  const others = Object.values(model.subGateways ?? {}).filter(
    (it) => hubOf(it.gateway) !== gateway,
  );
  const own = toldRecords<DeviceRecord>(told).map((it) => ({ ...it, ...(gateway && { gateway }) }));
  model.subGateways = Object.fromEntries([...others, ...own].map((it) => [it.id, it]));
}

export function subGatewaysOf({ mainGateway, subGateways }: HomeModel, hubId?: string): string[] {
  const main = serialOf(mainGateway);
  return Object.entries(subGateways ?? {}).flatMap(([id, { gateway = main }]) =>
    gateway === hubId ? id : [],
  );
}

/** The records that a home would hold of a reported device: one for each function of a thermostat. */
export function heldParts(device: DeviceRecord): DeviceRecord[] {
  const { type } = device;
  return type === 'ThermostatMulti' || type === 'ThermostatDual'
    ? thermostatParts(device, type)
    : [{ ...device, type: heldType(device) }];
}

function thermostatParts(device: DeviceRecord, realType: DeviceType): DeviceRecord[] {
  const support = device.payload?.support;
  if (typeof support !== 'number' || support > 7) return [];
  return THERMOSTAT_PARTS.filter(({ bit }) => support & bit).map(({ type }) => ({
    ...device,
    type,
    realType,
  }));
}

/** The record with the fields that it lacks taken from the other one. */
function complete<T extends object>(held: T, other: T): T {
  const missing = (Object.keys(other) as (keyof T)[]).filter((key) => held[key] === undefined);
  return missing.length
    ? { ...held, ...Object.fromEntries(missing.map((key) => [key, other[key]])) }
    : held;
}

export function addGateways(model: HomeModel, gateway: DeviceRecord): void {
  const held = model.changeGateway(gateway.id, (other) => complete(other, gateway));
  if (!held) model.addGateway(gateway);
}

/** Removes the device with all its parts, and the devices that an infrared hub of this id steers. */
export function delDevice(model: HomeModel, id: string | undefined): void {
  if (!id) return;
  const steered = model.devices.filter(({ irDeviceId }) => irDeviceId === id);
  for (const gone of [id, ...steered.map((device) => device.id)]) model.removeDevice(gone);
}

/** A copy of your own; lists hand out the shared records. */
export function getDeviceById(
  model: HomeModel,
  deviceId: string | null | undefined,
): DeviceRecord | undefined {
  const device = deviceId ? model.view.device(deviceId) : undefined;
  return device && structuredClone(device);
}

/** False until a hub or panel has come: a wired gateway only stands in for one. */
export const isLed = ({ mainGateway }: HomeModel): boolean =>
  !!mainGateway && mainGateway.type !== 'HalvoGateway_KQ4';

/** The user can choose between gateways when a device is added. */
export function isHomeGatewayMulti({ subGateways, view }: HomeModel): boolean {
  const gateways = view.roster.filter(({ type }) => isGateway(type)).length;
  return gateways > 1 || Object.keys(subGateways ?? {}).length > 0;
}

export const duplicateDeviceNameInDevices = ({ view }: HomeModel, deviceName: string): boolean =>
  view.roster.some(({ name }) => name === deviceName);

/** Or may have: nobody knows what an unclear one is. */
export const hasSensorDevice = ({ view, unclear }: HomeModel): boolean =>
  unclear.size > 0 || view.roster.some((device) => getDeviceType(device) === 'sensor');

/** The home has it, and it can't be shown: its record has no type, or that of its infrared hub. */
export const isUnclear = ({ unclear, descriptions }: HomeModel, id: string): boolean =>
  unclear.has(id) ||
  [...unclear].some((hubId) =>
    getIRDevices({ icon: descriptions.icons[hubId] }).some((remote) => remote.id === id),
  );

export const hasDevice = (model: HomeModel, id: string): boolean =>
  model.view.has(id) || isUnclear(model, id);

/** The sirens that sound. */
export const getAudibleInAlarm = ({ view }: HomeModel): Readonly<DeviceRecord>[] =>
  view.ofType('AudibleAndVisualAlarm').filter(({ payload }) => payload?.SilentFlag === 0);

/**
 * The smart sockets that can pass on a command to a Bluetooth device, the bound one first, as the
 * commands name them: "first,second".
 */
export function multiBlegatewayControl({ view }: HomeModel, bindGateway: string): string {
  const sockets = view.roster.filter(
    ({ id, type }) => type === 'BlemeshGateway' && id !== bindGateway,
  );
  return [bindGateway, ...sockets.map(({ id }) => id)].filter(Boolean).join(',');
}

/** The icon text of an infrared hub after a change to one of its remotes; empty without such a hub. */
export function getIRControlIcon(
  { view }: HomeModel,
  irControlId: string,
  device?: DeviceRecord,
  isDelete = false,
): string {
  const hub = view.device(irControlId);
  return hub ? withRemote(hub, device, isDelete) : '';
}

export function setGatewayInfo(model: HomeModel, gateway: MainGateway | null | undefined): void {
  if (gateway && Object.keys(gateway).length) model.mainGateway = gateway;
}
