import type { DeviceType } from './device-types';
import type { DeviceTypeChoice } from './type-lists';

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

type ModelIds = Readonly<Partial<Record<DeviceType, readonly string[]>>>;

/** The model ids that devices of a type report. The first one stands for the type. */
const MODEL_IDS: ModelIds = {
  TrackSocket: ['WIFI001'],
  BlemeshGateway: ['VELTAPRO001'],
  BlemeshSwitch_1gang: ['VELTAPRO002'],
  BlemeshSwitch_2gang: ['VELTAPRO003'],
  BlemeshSwitch_3gang: ['VELTAPRO004'],
  BlemeshFreeLocationSwitch_1gang: ['VELTAPRO005'],
  BlemeshFreeLocationSwitch_2gang: ['VELTAPRO006'],
  AirQualitySensor: ['HS8AQ-EF1-3.0'],
  SosSensor: ['HS8EB-86-EF1-3.0'],
  AudibleAndVisualAlarm: ['WarningDevice-EF-3.0'],
  WaterDetector: ['WaterSensor2-EF-3.0'],
  SmokeDetector: ['HS8SA-EF1-3C'],
  CombustibleGasDetector: ['JT-HS8CG-EF1-3.0'],
  HumanPresenceSensor: ['HS8OS-EF1-3.0'],
  InfraredCurtainDetector: ['HS8MIS-EF1-3.0'],
  VeltaSwitch_1gang: ['_TZ321A_ilwia3d9'],
  VeltaSwitch_2gang: ['_TZ321A_769npyyz'],
  VeltaSwitch_3gang: ['_TZ321A_lf4e9dfm'],
  VeltaSocket_1gang: ['_TZ321A_fynappgg'],
  VeltaSocket_2gang: ['_TZ321A_itzfcbxx'],
  VeltaCurtain_1gang: ['_TZ321A_uv3euwe1'],
  VeltaCurtain_2gang: ['_TZ321A_gj8ogglh'],
  VeltaSceneSwitch_2gang: ['_TZ321A_evnbadad'],
  VeltaSceneSwitch_4gang: ['_TZ321A_ospq5sia'],
  VeltaSceneSwitch_6gang: ['_TZ321A_ganqadvi'],
  VeltaFloorHeating: ['_TZE284_ksubawat_00'],
  VeltaAirCondition: ['_TZE284_ksubawat_01', '_TZE284_ksubawat_02', '_TZE200_rpk52nw5'],
  VeltaFreshAir: ['_TZE284_ksubawat_03'],
  ThermostatDual: ['_TZE284_ksubawat_04'],
  ThermostatMulti: ['_TZE284_ksubawat_05', '_TZE284_ksubawat'],
};

/** Reported model ids that don't stand for their type. */
const REPORTED_MODEL_IDS: ModelIds = {
  SwitchGateway: ['VELTAPRO007'],
  Lock_K241N_K251H_K265H: ['0zsnwnu2lkttar8x'],
  Lock_K241NP_K251P_K265P: ['churwskafvevmgxi'],
  Lock_M137: ['khg7wgq6cfxpn3rx', 'nbkioyayigucqsjq'],
  Dimmer_Switch_1gang: ['_TZ321A_zxw8cpc9'],
  Dimmer_Switch_2gang: ['_TZ321A_f3z0jukr'],
};

/** The classic series reports its types; its model ids are only asked for by type. */
const CLASSIC_MODEL_IDS: ModelIds = {
  Switch_1gang: ['ZEL001'],
  Switch_2gang: ['ZEL002'],
  Switch_3gang: ['ZEL003'],
  SceneSwitch_2gang: ['ZEL004'],
  SceneSwitch_4gang: ['ZEL005'],
  SceneSwitch_6gang: ['ZEL006'],
  Socket_1gang: ['ZEL007'],
  Socket_3gang: ['ZEL008'],
  Socket_2gang: ['ZEL009'],
  Curtain_1gang: ['ZEL013'],
  Curtain_2gang: ['ZEL014'],
};

/** Five-pin sockets, which the gateway knows as three-pin ones. */
export const FIVE_PIN_SOCKET = 'ZEL007';
export const VELTA_FIVE_PIN_SOCKET = '_TZ321A_itzfcbxx';
/** The scene controller, which the gateway knows as a scene switch with six keys. */
export const SCENE_CONTROLLER = 'ZEL015';

/**
 * Zigbee modules that must be driven to a scene's state, and seen to reach it, before the scene is saved.
 */
export const NeedCheckSceneStep2DeviceModelIds: readonly string[] = [
  '_TZ321A_ilwia3d9',
  '_TZ321A_769npyyz',
  '_TZ321A_lf4e9dfm',
  '_TZ321A_fynappgg',
  '_TZ321A_itzfcbxx',
  '_TZ321A_uv3euwe1',
  '_TZ321A_gj8ogglh',
  '_TZ321A_evnbadad',
  '_TZ321A_ospq5sia',
  '_TZ321A_ganqadvi',
];

/** Zigbee modules that report a classic type but are shown under their own. */
export const NeedTransformDeviceModelIds: readonly string[] = [
  ...NeedCheckSceneStep2DeviceModelIds,
  '_TZE284_ksubawat_00',
  '_TZE284_ksubawat_01',
  '_TZE284_ksubawat_02',
  '_TZE284_ksubawat_03',
  '_TZE200_rpk52nw5',
];

/** The text comes from a QR code: "valueOf" is no row of a table. */
const row = <T>(table: Readonly<Record<string, T>>, key: string): T | '' =>
  Object.hasOwn(table, key) ? table[key] : '';

export const getDeviceTypeByPT = (productType: string) => row(PRODUCT_TYPES, productType);

export const getDeviceTypeByPid = (pid: string) => row(PIDS, pid);

export function getDeviceTypeByModelId(modelId: string): DeviceType | '' {
  for (const table of [MODEL_IDS, REPORTED_MODEL_IDS]) {
    const found = Object.entries(table).find(([, modelIds]) => modelIds.includes(modelId));
    if (found) return found[0] as DeviceType;
  }
  return '';
}

export function getDeviceModelIdByType(type: string): string {
  const [modelId] = row(MODEL_IDS, type) || row(CLASSIC_MODEL_IDS, type) || [''];
  return modelId;
}

export const isNeedTransformDevice = (modelId: string | undefined) =>
  NeedTransformDeviceModelIds.includes(modelId ?? '');

export const isNeedCheckSceneStep2Device = (modelId: string | undefined) =>
  NeedCheckSceneStep2DeviceModelIds.includes(modelId ?? '');
