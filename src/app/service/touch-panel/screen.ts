import { parseJson } from '../../utils/parse-json';
import { isRecord, text } from '../../utils/shape';
import {
  SecurityDeviceID,
  getDeviceType,
  isCurtainMotorAuxSwitch,
  isDetector,
  isZigbeeDevice,
  seesPeople,
} from '../device/type-lists';
import type { DevicePayload, Equipment } from '../model/device';

// What a touch panel shows on its own screen: three lists, which the cloud keeps in its payload.

export type ScreenPart = 'param' | 'scene' | 'device';

export interface MainParam {
  id: string;
  type: string;
  modelId?: string;
  gatewayId?: string;
  payloadKey: string;
}

export interface SortSceneItem {
  sceneId: string | number;
}

export interface SortDeviceItem {
  deviceId: string;
  gatewayId?: string;
  keyPosition: number;
}

export type ScreenItem = MainParam | SortSceneItem | SortDeviceItem;

/** Where each part is kept, how many places it has, and the fields by which its items differ. */
export const SCREEN_PARTS = {
  param: { field: 'mainParams', places: 4, identity: ['id', 'payloadKey'] },
  scene: { field: 'sortScene', places: 6, identity: ['sceneId'] },
  device: { field: 'sortDevice', places: 8, identity: ['deviceId', 'keyPosition'] },
} as const satisfies Record<ScreenPart, { field: keyof DevicePayload; [more: string]: unknown }>;

/** The same for two items that mean the same reading, scene or channel. */
export const keyOf = (part: ScreenPart, item: object): string =>
  SCREEN_PARTS[part].identity.map((field) => text(Reflect.get(item, field))).join(' ');

/** The items of a list or of its JSON text, by their `sort`; those without one come last, as they stand. */
export function storedItems(stored: unknown): Record<string, unknown>[] {
  const list = Array.isArray(stored) ? stored : parseJson(stored);
  const place = ({ sort }: Record<string, unknown>) => (typeof sort === 'number' ? sort : Infinity);
  return Array.isArray(list) ? list.filter(isRecord).sort((a, b) => place(a) - place(b) || 0) : [];
}

export const storedKeys = (part: ScreenPart, stored: unknown): string[] => [
  ...new Set(storedItems(stored).map((item) => keyOf(part, item))),
];

/** What a finger can't switch, or the panel can't show: besides these types, whole families. */
const NEVER_FAVOURITE: readonly string[] = [
  'Gateway_COO',
  'SubGateway_COO',
  'IRControl',
  'SceneSwitch',
  'DoorSensor',
  'SosSensor',
  'AudibleAndVisualAlarm',
];
const NEVER_FAVOURITE_GROUPS: readonly string[] = ['scene', 'auxiliary', 'infrared'];

const isNeverFavourite = (type: string): boolean =>
  NEVER_FAVOURITE.includes(type) ||
  NEVER_FAVOURITE_GROUPS.includes(getDeviceType({ type })) ||
  isCurtainMotorAuxSwitch(type) ||
  seesPeople(type) ||
  isDetector(type);

export const canBeFavourite = ({ id, type, name }: Equipment): boolean =>
  isZigbeeDevice(type) && id !== SecurityDeviceID && !!name && !isNeverFavourite(type);

const THERMOSTAT_PARTS: readonly string[] = [
  'VeltaAirCondition',
  'VeltaFloorHeating',
  'VeltaFreshAir',
];

export function sortDeviceItem(entry: Equipment): SortDeviceItem {
  const { id, gateway, type, realType, switchIndex } = entry;
  const isSplit = realType === 'ThermostatMulti' || realType === 'ThermostatDual';
  const keyPosition = (isSplit && THERMOSTAT_PARTS.indexOf(type) + 1) || switchIndex || 1;
  return { deviceId: id, gatewayId: gateway, keyPosition };
}
