import type { DevicePayload, KeyBinding } from '../model/device';
import type { DeviceType } from './device-types';

/**
 * The words of a field's values; their texts are under "scene_panel.".
 * Switches have none: there the field's channels have the number that turns them off.
 */
export type StateWords = Readonly<Record<string | number, string | 0>>;
type Fields = Readonly<Record<string, StateWords>>;
type Keys = readonly Readonly<KeyBinding>[];

/** Keys that are bound to nothing yet. */
export function getSceneControllerHandle(num: number): KeyBinding[] {
  return Array.from({ length: num }, () => ({
    bindDstAddr: '',
    bindDstEp: 0,
    bindFunc: 0,
    sceneId: 0,
    mode: 0,
  }));
}

export const SceneControllerHandle = {
  SceneSwitch_6gang: getSceneControllerHandle(6),
  SceneController: getSceneControllerHandle(6),
  SceneSwitch_2gang: getSceneControllerHandle(2),
  SceneSwitch_4gang: getSceneControllerHandle(4),
  VeltaSceneSwitch_6gang: getSceneControllerHandle(6),
  VeltaSceneSwitch_2gang: getSceneControllerHandle(2),
  VeltaSceneSwitch_4gang: getSceneControllerHandle(4),
} satisfies Partial<Record<DeviceType, Keys>>;

const POWER: StateWords = { 0: 'off', 1: 'on' };
/** Motors count from the open curtain. */
const MOTOR: Fields = { status: { 0: 'on', 1: 'off' } };
const REMOTE: Fields = { status: { 0: 'toggle' } };

/** What the values mean that scenes and timers can set, by type and field, in the order of the choices. */
export const DeviceHandle: Readonly<Partial<Record<DeviceType, Fields | Keys>>> = {
  FreshAir: {
    status: POWER,
    systemMode: { 0: 'external_cycle', 1: 'internal_cycle' },
    bypassStatus: POWER,
    fanMode: { 1: 'low', 2: 'high' },
    SleepMode: POWER,
  },
  FloorHeating: { status: POWER, SleepMode: POWER, ThemorstatESM: POWER },
  AirCondition: {
    status: POWER,
    workMode: { 3: 'cooling', 4: 'heating', 7: 'ventilate', 8: 'dehumidify' },
    fanMode: { 1: 'low', 2: 'middle', 3: 'high', 5: 'auto' },
    deflector: { 1: 'swing', 2: '30_angle', 3: '45_angle', 4: '60_angle' },
    SleepMode: POWER,
    ThemorstatESM: POWER,
  },
  VeltaFreshAir: {
    status: POWER,
    fanMode: { 0: 'low', 1: 'middle', 2: 'high' },
    systemMode: { 0: 'external_cycle', 1: 'internal_cycle' },
  },
  VeltaFloorHeating: { status: POWER },
  VeltaAirCondition: {
    status: POWER,
    workMode: { 1: 'auto', 3: 'cooling', 4: 'heating', 7: 'ventilate', 8: 'dehumidify' },
    fanMode: {
      0: 'auto',
      1: 'tier_1',
      2: 'tier_2',
      3: 'tier_3',
      4: 'tier_4',
      5: 'tier_5',
      6: 'tier_6',
      7: 'tier_7',
    },
  },
  a_c: {
    status: POWER,
    workMode: { r: 'cooling', h: 'heating', w: 'ventilate', d: 'dehumidify' },
    fanMode: { s0: 'auto', s1: 'low', s2: 'middle', s3: 'high' },
    horizontal: { u0: 'off', u1: 'sweep' },
    vertical: { l0: 'off', l1: 'sweep' },
  },
  fan: REMOTE,
  tv: REMOTE,
  setbox: REMOTE,
  internet_box: REMOTE,
  Light_1gang: { status: POWER, lightTemp: POWER, lightLevel: POWER },
  CurtainMotor: MOTOR,
  curtainMotor_electrify: MOTOR,
  curtainMotor_battery: MOTOR,
  Switch_1gang: { status: { 1: 0 } },
  Switch_2gang: { status: { 1: 0, 2: 0 } },
  Switch_3gang: { status: { 1: 0, 2: 0, 3: 0 } },
  ...SceneControllerHandle,
};

/** The words of a type's fields; none for types that have no such state. */
export function stateWords(type: string): Fields {
  const fields = Object.hasOwn(DeviceHandle, type) ? DeviceHandle[type as DeviceType] : undefined;
  return fields && !isKeys(fields) ? fields : {};
}

const isKeys = (entry: Fields | Keys): entry is Keys => Array.isArray(entry);

/** What a new action or a new device of a template starts with. Take a copy. */
export const DeviceHandlePayload = {
  TouchPanelGateway: { status: { 1: 0, 2: 0 } },
  FreshAir: { status: 0, systemMode: 0, bypassStatus: 0, fanMode: 0, SleepMode: 0 },
  FloorHeating: { status: 0, SleepMode: 0, ThemorstatESM: 0 },
  AirCondition: {
    status: 0,
    workMode: 3,
    fanMode: 1,
    deflector: 1,
    SleepMode: 0,
    ThemorstatESM: 0,
  },
  a_c: { status: 0, workMode: 'r', fanMode: 's0', horizontal: 'u0', vertical: 'l0' },
  fan: { status: 0 },
  tv: { status: 0 },
  setbox: { status: 0 },
  internet_box: { status: 0 },
  Switch_1gang: { status: 1 },
  Switch_2gang: { status: 1 },
  Switch_3gang: { status: 1 },
  VeltaSwitch_1gang: { status: 1 },
  VeltaSwitch_2gang: { status: 1 },
  VeltaSwitch_3gang: { status: 1 },
  ...SceneControllerHandle,
} satisfies Partial<Record<DeviceType, (DevicePayload & Record<string, unknown>) | Keys>>;

/** A choice for a sensor that sees people: minutes without anyone, 0 for someone, 100 for a fall. */
export interface DelayChoice {
  delay: number;
  description: string;
}

const PRESENCE: readonly DelayChoice[] = [
  { delay: 0, description: 'someone_is_detected' },
  { delay: 1, description: 'no_one_for_one_minute' },
  { delay: 2, description: 'no_one_for_two_minute' },
  { delay: 3, description: 'no_one_for_three_minute' },
  { delay: 10, description: 'no_one_for_ten_minute' },
  { delay: 30, description: 'no_one_for_thirty_minute' },
];

/** What a sensor can trigger on. The texts are under "scene_condition.". */
export const DeviceCondition = {
  pir: PRESENCE,
  fall: [...PRESENCE, { delay: 100, description: 'fall_detected' }] as readonly DelayChoice[],
  // 1 to 4, carbon dioxide and fine dust, are not offered.
  airQuality: [
    { index: 0, description: 'air_quality' },
    { index: 5, description: 'high_temp' },
    { index: 6, description: 'low_temp' },
    { index: 7, description: 'high_humidy' },
    { index: 8, description: 'low_humidy' },
  ],
} as const;

export const DeviceStatus = {
  On: 1,
  Off: 0,
  /** Leave the state as it is. */
  Keep: -1,
} as const;

/** An infrared air conditioner's swings are stored under each other's name: "u1" is up and down. */
const FIELD_WORDS = new Map([
  ['horizontal', 'up_down'],
  ['vertical', 'left_right'],
]);

/** What a field is called; the text is under "scene_panel.". */
export const fieldWord = (field: string): string => FIELD_WORDS.get(field) ?? field;
