import { type AnyType, DEVICE_TYPES, type DeviceType, roadTo } from './device-types';

// What the pickers offer of each series while a device is added, in the order in which they show it.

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

export const SmartLockType: readonly DeviceType[] = DEVICE_TYPES.filter(
  (type) => roadTo(type) === 'lock',
);

export const isWiredHADevices = (type: AnyType) => WiredHADeviceType.some((one) => one === type);
export const isVeltaDevice = (type: AnyType) => VeltaProDeviceType.some((one) => one === type);
