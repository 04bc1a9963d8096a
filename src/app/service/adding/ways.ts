import { type AnyType, type Road, roadTo, rowOf } from '../device/device-types';
import { isVeltaDevice } from '../device/picker-lists';
import { getDeviceType, isThirdPartyDevice, isZigbeeDevice } from '../device/type-lists';

/** How a type gets into a home, whether it was picked or read from a label. */
export type AddingWay =
  /** It is told the home's Wi-Fi. */
  | 'wifi'
  /** The user picks its model first. */
  | 'lock'
  | 'breaker'
  | 'hub'
  | 'wiredHub'
  /** A touch panel shows a code on its screen. */
  | 'panelCode'
  /** A smart socket finds it. */
  | 'mesh'
  /** A gateway lets it into its network. */
  | 'join';

const OWN_WAYS = new Map<AnyType, AddingWay>([
  ['MODBUS', 'breaker'],
  ['Gateway_COO', 'hub'],
  ['HalvoGateway_KQ4', 'wiredHub'],
  ['TouchPanelGateway', 'panelCode'],
]);

/** All others come in by the way that their commands will take. */
const WAYS: Record<Road, AddingWay> = {
  gateway: 'join',
  mesh: 'mesh',
  smartSocket: 'wifi',
  wifi: 'wifi',
  panel: 'wifi',
  lock: 'lock',
};

export const addingWay = (type: AnyType): AddingWay => OWN_WAYS.get(type) ?? WAYS[roadTo(type)];

/** Whether it bears a label with its id and install code. */
export const hasLabel = (type: AnyType): boolean =>
  addingWay(type) === 'join' && type !== 'ThirdPartyDevice' && type !== 'Light_1gang';

const firstWith = <Kind extends string>(table: Record<Kind, readonly string[]>, type: string) =>
  (Object.keys(table) as Kind[]).find((kind) => table[kind].includes(type));

const LABEL_PLACES = {
  bottom: ['SceneController'],
  inside: [
    'DoorSensor',
    'IRControlBattery',
    'IRControlElectrify',
    'PIRSensorBattery',
    'PIRSensorElectrify',
  ],
};

/** Where the label is: "device_prompt.scan_…" says it. */
export const labelPlace = (type: string) => firstWith(LABEL_PLACES, type) ?? 'normal';

const PAIRINGS = {
  all: ['SceneController'],
  modbus: ['MODBUS'],
  thermostat: ['AirCondition', 'FloorHeating', 'FreshAir'],
  thermostat_vrf: [
    'VeltaAirCondition',
    'VeltaFloorHeating',
    'VeltaFreshAir',
    'ThermostatMulti',
    'ThermostatDual',
  ],
  reride_sensor: ['SosSensor', 'AudibleAndVisualAlarm'],
  Light_1gang: ['Light_1gang'],
};

/** How it is made ready to join: "device_prompt.ap_…" says it. */
export function pairingOf(type: string) {
  const own = firstWith(PAIRINGS, type);
  if (own) return own;
  // The older ones bear no model id.
  if (getDeviceType({ type }) === 'sensor' && rowOf(type)?.models) return 'reride_sensor';
  if (isVeltaDevice(type) && isZigbeeDevice(type)) return 'velta_normal';
  return isThirdPartyDevice(type) ? 'third_party' : 'normal';
}
