import { DEVICE_GROUPS, type DeviceGroup, type DeviceType } from './device-types';

/** Bluetooth devices that a smart socket serves. */
export const SpsDeviceType: readonly DeviceType[] = [
  'nonSwitch_1gang',
  'nonSwitch_2gang',
  'nonSwitch_3gang',
  'auxSwitch_1gang',
  'auxSwitch_2gang',
  'curtainMotor_electrify',
  'curtainMotor_battery',
  'BlemeshSwitch_1gang',
  'BlemeshSwitch_2gang',
  'BlemeshSwitch_3gang',
  'BlemeshFreeLocationSwitch_1gang',
  'BlemeshFreeLocationSwitch_2gang',
];

// The pickers show the lists of each series in this order.

export const VeltaProDeviceType: readonly DeviceType[] = [
  'BlemeshGateway',
  'BlemeshSwitch_1gang',
  'BlemeshSwitch_2gang',
  'BlemeshSwitch_3gang',
  'BlemeshFreeLocationSwitch_1gang',
  'BlemeshFreeLocationSwitch_2gang',
  'VeltaSwitch_1gang',
  'VeltaSwitch_2gang',
  'VeltaSwitch_3gang',
  'VeltaSceneSwitch_2gang',
  'VeltaSceneSwitch_4gang',
  'VeltaSceneSwitch_6gang',
  'VeltaCurtain_1gang',
  'VeltaCurtain_2gang',
  'VeltaSocket_1gang',
  'VeltaSocket_2gang',
  'SwitchGateway',
  'VeltaAirCondition',
  'VeltaFloorHeating',
  'VeltaFreshAir',
  'ThermostatDual',
  'ThermostatMulti',
  'Dimmer_Switch_1gang',
  'Dimmer_Switch_2gang',
  'MODBUS',
];

/** The same series as house templates offer it: without Bluetooth devices, dimmers and breaker. */
export const VeltaProDeviceNoBleType: readonly DeviceType[] = [
  'SwitchGateway',
  'VeltaSwitch_1gang',
  'VeltaSwitch_2gang',
  'VeltaSwitch_3gang',
  'VeltaSceneSwitch_2gang',
  'VeltaSceneSwitch_4gang',
  'VeltaSceneSwitch_6gang',
  'VeltaCurtain_1gang',
  'VeltaCurtain_2gang',
  'VeltaSocket_1gang',
  'VeltaSocket_2gang',
  'VeltaAirCondition',
  'VeltaFloorHeating',
  'VeltaFreshAir',
  'ThermostatDual',
  'ThermostatMulti',
];

export const VeltaProSensorType: readonly DeviceType[] = [
  'TouchPanelGateway',
  'AirQualitySensor',
  'SosSensor',
  'AudibleAndVisualAlarm',
  'WaterDetector',
  'HumanPresenceSensor',
  'InfraredCurtainDetector',
];

export const WiredHADeviceType: readonly DeviceType[] = [
  'HalvoGateway_KQ4',
  'oxa_mulfun_panel',
  'PLC_CurtainMotor',
];

/** What the user picks while adding a device: two types come in a mains and a battery form. */
export type DeviceTypeChoice =
  | DeviceType
  | 'PIRSensorElectrify'
  | 'PIRSensorBattery'
  | 'IRControlElectrify'
  | 'IRControlBattery';

/** The classic series. */
export const DeviceSelectType: readonly DeviceTypeChoice[] = [
  'Gateway_COO',
  'Switch_1gang',
  'Switch_2gang',
  'Switch_3gang',
  'AuxiliarySwitch_1gang',
  'AuxiliarySwitch_2gang',
  'FreshAir',
  'FloorHeating',
  'AirCondition',
  'SceneSwitch_2gang',
  'SceneSwitch_4gang',
  'SceneSwitch_6gang',
  'SceneController',
  'DoorSensor',
  'Socket_1gang',
  'Socket_2gang',
  'Socket_3gang',
  'Curtain_1gang',
  'Curtain_2gang',
  'CurtainMotorAuxSwitch_1gang',
  'CurtainMotorAuxSwitch_2gang',
  'IRControlBattery',
  'IRControlElectrify',
  'PIRSensorBattery',
  'PIRSensorElectrify',
  'nonSwitch_1gang',
  'nonSwitch_2gang',
  'nonSwitch_3gang',
  'auxSwitch_1gang',
  'auxSwitch_2gang',
];

/** Products of no series; the picker puts `Lock` before them. */
export const SingleProductType: readonly DeviceType[] = [
  'CurtainMotor',
  'curtainMotor_electrify',
  'TrackSocket',
  'Light_1gang',
  'ThirdPartyDevice',
];

export const SmartLockType: readonly DeviceType[] = [
  'Lock',
  'Lock_K241',
  'Lock_K591',
  'Lock_K481',
  'Lock_K251H_K251P',
  'Lock_K241N_K251H_K265H',
  'Lock_K241NP_K251P_K265P',
  'Lock_M137',
];

/** Locks with a Tuya module. */
export const TuyaLockType: readonly DeviceType[] = [
  'Lock_K591',
  'Lock_K251H_K251P',
  'Lock_K241N_K251H_K265H',
  'Lock_K241NP_K251P_K265P',
  'Lock_M137',
];

/** Devices with Wi-Fi of their own; all of them are locks. */
export const wifiDeviceList = SmartLockType;

/** Devices with Wi-Fi of their own that aren't locks. */
export const singleDeviceList: readonly DeviceType[] = ['TrackSocket'];

/** Switches that stick to any wall; each is shown as one channel, however many keys it has. */
export const FreeLocationType: readonly DeviceType[] = [
  'BlemeshFreeLocationSwitch_1gang',
  'BlemeshFreeLocationSwitch_2gang',
  'auxSwitch_1gang',
  'auxSwitch_2gang',
];

/** Devices that can't answer when an installer has the devices of a house report one by one. */
export const EngModeNoSupportType: readonly DeviceType[] = [
  'WaterDetector',
  'SceneSwitch_2gang',
  'SceneSwitch_4gang',
  'SceneSwitch_6gang',
  'VeltaSceneSwitch_2gang',
  'VeltaSceneSwitch_4gang',
  'VeltaSceneSwitch_6gang',
  'InfraredCurtainDetector',
];

export const ThirdPartyDeivceType: readonly DeviceType[] = ['ThirdPartyDevice', 'FallDetector'];

/** Devices whose readings a touch panel can show on its home screen. */
export const touchPanelParamDeviceType: readonly DeviceType[] = [
  'AirQualitySensor',
  'VeltaSocket_1gang',
  'VeltaSocket_2gang',
  'BlemeshGateway',
];

export const infraredType: readonly DeviceType[] = [
  'fan',
  'tv',
  'a_c',
  'setbox',
  'internet_box',
  'customize',
];

/** The hub's virtual device that scenes arm and disarm. It is never listed. */
export const SecurityDeviceID = 'VIRTSECURITYNODE';
export const GatewayDeviceType = 'Gateway_COO';
export const SubGatewayDeviceType = 'SubGateway_COO';
export const TouchPanelGatewayDeviceType = 'TouchPanelGateway';
export const SwitchGatewayDeviceType = 'SwitchGateway';

/** A type from outside may be any text, or missing. */
type AnyType = string | null | undefined;

const holds = (list: readonly string[], type: AnyType): boolean => list.includes(type ?? '');

/** The group of the type if one is given, else of the device; empty for the types in no group. */
export function getDeviceType(
  device?: { type?: AnyType } | null,
  deviceType?: AnyType,
): DeviceGroup | '' {
  const type = deviceType || device?.type;
  const groups = Object.keys(DEVICE_GROUPS) as DeviceGroup[];
  return groups.find((group) => holds(DEVICE_GROUPS[group], type)) ?? '';
}

/** The kind of link that carries a device's messages. */
export function getGatewayType(type: AnyType): 'ble' | 'lock' | 'gateway' {
  if (isSpsDevice(type) || type === 'BlemeshGateway') return 'ble';
  return isWifiDevice(type) ? 'lock' : 'gateway';
}

export const isWifiDevice = (type: AnyType) => holds(wifiDeviceList, type);
export const isSingleDevice = (type: AnyType) => holds(singleDeviceList, type);
export const isSpsDevice = (type: AnyType) => holds(SpsDeviceType, type);
export const isFreeLocationDevice = (type: AnyType) => holds(FreeLocationType, type);
export const isWiredHADevices = (type: AnyType) => holds(WiredHADeviceType, type);
export const isVeltaDevice = (type: AnyType) => holds(VeltaProDeviceType, type);
export const isTouchPanelParamSensorDevice = (type: AnyType) =>
  holds(touchPanelParamDeviceType, type);
export const isEngModeNoSupportDevice = (type: AnyType) => holds(EngModeNoSupportType, type);
export const isThirdPartyDevice = (type: AnyType) => holds(ThirdPartyDeivceType, type);
export const isTuyaLock = (type: AnyType) => holds(TuyaLockType, type);
export const isCurtainMotorAuxSwitch = (type: AnyType) =>
  holds(['CurtainMotorAuxSwitch_1gang', 'CurtainMotorAuxSwitch_2gang'], type);

/** True for every text that names no other kind of device, the empty one included. */
export const isZigbeeDevice = (type: AnyType) =>
  !isSingleDevice(type) &&
  !isWifiDevice(type) &&
  !isSpsDevice(type) &&
  !holds(['BlemeshGateway', 'TouchPanelGateway', 'SwitchGateway'], type);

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
