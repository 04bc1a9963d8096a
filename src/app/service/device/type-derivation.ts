import { DEVICE_TYPES, type DeviceType, rowOf } from './device-types';
import type { DeviceTypeChoice } from './picker-lists';

// Older labels name their product by a number. Newer ones carry the model id, so these two don't grow.

/** By the two digits in the QR code of a Zigbee device. */
const PRODUCT_TYPES: Readonly<Record<string, DeviceTypeChoice>> = {
  '01': 'Switch_1gang',
  '02': 'Switch_2gang',
  '03': 'Switch_3gang',
  '04': 'SceneSwitch_2gang',
  '05': 'SceneSwitch_4gang',
  '06': 'SceneSwitch_6gang',
  '07': 'Socket_2gang',
  '08': 'Socket_3gang',
  '09': 'Socket_1gang',
  '10': 'PIRSensorElectrify',
  '11': 'DoorSensor',
  '12': 'IRControlElectrify',
  '13': 'Curtain_1gang',
  '14': 'Curtain_2gang',
  '15': 'SceneController',
  '16': 'AirCondition',
  '17': 'FreshAir',
  '18': 'FloorHeating',
  '19': 'PIRSensorBattery',
  '20': 'IRControlBattery',
  '21': 'AuxiliarySwitch_1gang',
  '22': 'AuxiliarySwitch_2gang',
  '23': 'AuxiliarySwitch_3gang',
  '24': 'CurtainMotor',
  '25': 'CurtainMotorAuxSwitch_1gang',
  '26': 'CurtainMotorAuxSwitch_2gang',
};

/** By the seven digits in the QR code of a Bluetooth device. */
const PIDS: Readonly<Record<string, DeviceType>> = {
  '7644871': 'nonSwitch_1gang',
  '7644884': 'nonSwitch_2gang',
  '7075146': 'nonSwitch_2gang',
  '7075144': 'nonSwitch_3gang',
  '7644889': 'nonSwitch_3gang',
  '7645240': 'auxSwitch_1gang',
  '7411691': 'auxSwitch_1gang',
  '7339851': 'auxSwitch_2gang',
  '7645251': 'auxSwitch_2gang',
  '8397877': 'curtainMotor_battery',
  '7675639': 'curtainMotor_electrify',
};

/** Five-pin sockets, which the gateway knows as three-pin ones. */
export const FIVE_PIN_SOCKET = 'ZEL007';
export const VELTA_FIVE_PIN_SOCKET = '_TZ321A_itzfcbxx';
/** The scene controller, which the gateway knows as a scene switch with six keys. */
export const SCENE_CONTROLLER = 'ZEL015';

const TYPES_BY_MODEL = new Map<string | undefined, DeviceType>(
  DEVICE_TYPES.flatMap((type) => rowOf(type)?.models?.map((id) => [id, type] as const) ?? []),
);

/** The text comes from a QR code: "valueOf" is no row of a table. */
const row = <T>(table: Readonly<Record<string, T>>, key: string): T | '' =>
  Object.hasOwn(table, key) ? table[key] : '';

export const getDeviceTypeByPT = (productType: string) => row(PRODUCT_TYPES, productType);

export const getDeviceTypeByPid = (pid: string) => row(PIDS, pid);

export const getDeviceTypeByModelId = (modelId: string | undefined): DeviceType | '' =>
  TYPES_BY_MODEL.get(modelId) ?? '';

export function getDeviceModelIdByType(type: string): string {
  const { models, planned } = rowOf(type) ?? {};
  return planned ?? models?.[0] ?? '';
}

/** A Zigbee module that reports a classic type but is shown under its own. */
export const isNeedTransformDevice = (modelId: string | undefined) =>
  getDeviceTypeByModelId(modelId).startsWith('Velta');

/**
 * Such a module in a wall plate: it must be driven to a scene's state, and seen to reach it, before the
 * scene is saved.
 */
export const isNeedCheckSceneStep2Device = (modelId: string | undefined) =>
  isNeedTransformDevice(modelId) && rowOf(getDeviceTypeByModelId(modelId))?.group !== 'device';
