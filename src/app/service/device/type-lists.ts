import {
  type AnyType,
  type DeviceGroup,
  type DeviceType,
  hasTrait,
  roadTo,
  rowOf,
  typesOfGroup,
} from './device-types';

// What can be asked of a type. The answers stand in its row.

export const infraredType: readonly DeviceType[] = typesOfGroup('infrared');

/** The hub's virtual device that scenes arm and disarm. It is never listed. */
export const SecurityDeviceID = 'VIRTSECURITYNODE';
export const GatewayDeviceType = 'Gateway_COO';
export const SubGatewayDeviceType = 'SubGateway_COO';
export const TouchPanelGatewayDeviceType = 'TouchPanelGateway';
export const SwitchGatewayDeviceType = 'SwitchGateway';

/** The group of the type if one is given, else of the device; empty for the types in no group. */
export const getDeviceType = (
  device?: { type?: AnyType } | null,
  deviceType?: AnyType,
): DeviceGroup | '' => rowOf(deviceType || device?.type)?.group ?? '';

/** The kind of link that carries a device's messages. */
export function getGatewayType(type: AnyType): 'ble' | 'lock' | 'gateway' {
  if (isSpsDevice(type) || isSmartSocket(type)) return 'ble';
  return isWifiDevice(type) ? 'lock' : 'gateway';
}

/** Reached through the gateway: so is every text that names no other kind, the empty one included. */
export const isZigbeeDevice = (type: AnyType) => roadTo(type) === 'gateway';
/** A lock; all of them have Wi-Fi of their own. */
export const isWifiDevice = (type: AnyType) => roadTo(type) === 'lock';
/** Has Wi-Fi of its own, and is neither lock nor gateway. */
export const isSingleDevice = (type: AnyType) => roadTo(type) === 'wifi';
/** A Bluetooth device that a smart socket serves. */
export const isSpsDevice = (type: AnyType) => roadTo(type) === 'mesh';
export const isSmartSocket = (type: AnyType) => roadTo(type) === 'smartSocket';
/** A touch panel or a switch gateway: a gateway on the wall, with two lights of its own. */
export const isPanelGateway = (type: AnyType) => roadTo(type) === 'panel';
/** A gateway on the wall, or the record of its lights: each is the master or depends on it. */
export const isPanelOrItsLights = (type: AnyType) =>
  isPanelGateway(type) || type === 'VeltaSwitch_2gang';

export const isGateway = (type: AnyType) => rowOf(type)?.group === 'gateway';
/** A remote that an infrared hub holds. */
export const isInfraredRemote = (type: AnyType) => rowOf(type)?.group === 'infrared';

export const isFreeLocationDevice = (type: AnyType) => hasTrait(type, 'freeLocation');
export const isCurtainMotor = (type: AnyType) => hasTrait(type, 'motor');
export const isCurtainMotorAuxSwitch = (type: AnyType) => hasTrait(type, 'motorSwitch');
export const seesPeople = (type: AnyType) => hasTrait(type, 'seesPeople');
export const isDetector = (type: AnyType) => hasTrait(type, 'detector');
export const isTuyaLock = (type: AnyType) => hasTrait(type, 'tuya');
export const isThirdPartyDevice = (type: AnyType) => hasTrait(type, 'thirdParty');
export const isTouchPanelParamSensorDevice = (type: AnyType) => hasTrait(type, 'readings');
export const isEngModeNoSupportDevice = (type: AnyType) => hasTrait(type, 'noRollCall');

interface Described {
  type?: AnyType;
  /** Locks: the name of the model, as the cloud reports it. */
  model?: string | null;
  payload?: { support?: number } | null;
}

const isModel = (device: Described | null | undefined, ...models: string[]) =>
  models.some((model) => device?.model?.includes(model));

export const isTuyaLockByDevice = (device?: Described | null) => isTuyaLock(device?.type);
/** One part of a split thermostat. */
export const isThermostatMultiDevice = (device?: Described | null) => !!device?.payload?.support;
export const isK251Lock = (device?: Described | null) => isModel(device, 'K241', 'K251');
export const isM133Lock = (device?: Described | null) => isModel(device, 'M153', 'M133');
/** The video lock. */
export const isK481Lock = (device?: Described | null) => isModel(device, 'K481');
