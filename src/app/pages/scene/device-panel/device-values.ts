import { recoverDeviceType } from '../../../service/device/show-type';
import { fieldWord, stateWords } from '../../../service/device/state-words';
import { type TemperatureRange, getTPRange } from '../../../service/device/temperature-range';
import { optionsOf, valuesOf } from '../../../service/intelligent/device-states';
import type { AirConditionState, DeviceRecord, PerChannel } from '../../../service/model/device';
import { LEAST_DEGREES, MOST_DEGREES } from '../../../service/infrared/air-conditioner';
import type { StepPayload } from '../../../service/model/scene';

type Device = Pick<DeviceRecord, 'type' | 'modelId' | 'payload'>;

/** What is chosen, as texts, by field. A field that is missing stays on the device as it is. */
export type Values = Readonly<Partial<Record<string, string>>>;

export interface OptionRow {
  field: string;
  /** Like the words, it is under "scene_panel.". */
  name: string;
  options: { value: string; word: string }[];
}

export const TEMPERATURE = 'targetTemperature';
export const LIGHT_FIELDS = ['lightTemp', 'lightLevel'] as const;
const LEAST_REMOTE_DEGREES = '16';

const kindOf = ({ type }: Device) => recoverDeviceType<string>(type);
export const isLight = ({ type }: Device) => type === 'Light_1gang';
/** A remote sends its whole state with every code, so nothing can stay as it is. */
export const isRemote = ({ type }: Device) => type === 'a_c';
export const hasTemperature = (device: Device) =>
  ['AirCondition', 'FloorHeating', 'a_c'].includes(kindOf(device));
export const hasValues = (device: Device) =>
  hasTemperature(device) || isLight(device) || kindOf(device) === 'FreshAir';

const unitOf = ({ payload }: Device) =>
  (payload?.AirCondition ?? payload ?? {}) as AirConditionState;

export function optionRows(device: Device): OptionRow[] {
  if (isLight(device)) return [];
  const gears = Number(unitOf(device).SpeedMode) || 5;
  return Object.entries(optionsOf(device))
    .filter(([field]) => field !== 'status')
    .map(([field, words]) => {
      const options = Object.entries(words).map(([value, word]) => ({ value, word: String(word) }));
      // Only the list of all seven gears depends on the unit; "Auto" stands before them.
      const hasFewer = words[7] === 'tier_7' && gears >= 2;
      const offered = hasFewer ? options.slice(0, gears + 1) : options;
      return { field, name: fieldWord(field), options: offered };
    });
}

export function temperatureOptions(device: Device, { workMode }: Values): number[] {
  const { min, max } = temperatureBounds(device, workMode);
  const step = isRemote(device) || device.modelId === '_TZE200_rpk52nw5' ? 1 : 0.5;
  return Array.from({ length: (max - min) / step + 1 }, (_, place) => min + place * step);
}

function temperatureBounds(device: Device, workMode?: string): TemperatureRange {
  if (device.type === 'VeltaAirCondition') return { min: 16, max: 30 };
  // A remote has codes for these only.
  if (isRemote(device)) return { min: LEAST_DEGREES, max: MOST_DEGREES };
  const { brand } = unitOf(device);
  const hasBrand = device.type === 'AirCondition' && !!brand;
  return hasBrand ? getTPRange(brand, workMode) : { min: 10, max: 35 };
}

/** @param stored the state that is edited; none for a new one */
export function startValues(device: Device, stored: StepPayload | undefined, channel = 1): Values {
  const told = (payload: object | undefined, field: string) => {
    const value = (payload as StepPayload | undefined)?.[field] as PerChannel | string | number;
    return (typeof value === 'object' ? value?.[channel] : value)?.toString();
  };
  const own = valuesOf(stored);
  const values: Record<string, string | undefined> = {};
  for (const [field, words] of Object.entries(stateWords(device.type))) {
    values[field] = told(own, field) ?? (isRemote(device) ? Object.keys(words)[0] : undefined);
  }
  values['status'] ??= '0';
  if (hasTemperature(device))
    values[TEMPERATURE] = (Number(own[TEMPERATURE]) || undefined)?.toString();
  for (const field of isLight(device) ? LIGHT_FIELDS : []) {
    values[field] = String(Math.max(1, Number(values[field] ?? told(device.payload, field)) || 1));
  }
  return isRemote(device) ? withRemoteDegrees(values) : values;
}

const withRemoteDegrees = (values: Values): Values => ({
  ...values,
  [TEMPERATURE]:
    values['workMode'] === 'd' ? undefined : (values[TEMPERATURE] ?? LEAST_REMOTE_DEGREES),
});

/** While a field has this value, others can't be set. */
const LOCKS = [
  { kind: 'AirCondition', field: 'workMode', value: '7', locked: [TEMPERATURE, 'ThemorstatESM'] },
  { kind: 'AirCondition', field: 'workMode', value: '8', locked: ['fanMode'] },
  { kind: 'a_c', field: 'workMode', value: 'd', locked: [TEMPERATURE] },
  { kind: 'FreshAir', field: 'systemMode', value: '1', locked: ['bypassStatus', 'fanMode'] },
];

export const lockedFields = (device: Device, values: Values): string[] =>
  LOCKS.filter(
    ({ kind, field, value }) => kind === kindOf(device) && values[field] === value,
  ).flatMap(({ locked }) => locked);

/** Sleep and energy saving exclude each other, and each a fan speed and a temperature of one's own. */
const PROGRAMMES = ['SleepMode', 'ThemorstatESM'];
const BY_HAND = ['fanMode', TEMPERATURE];

/** The values with one of them changed, and without what doesn't go with it. */
export function withValue(device: Device, before: Values, field: string, value?: string): Values {
  const values: Record<string, string | undefined> = { ...before, [field]: value };
  const drop = (fields: readonly string[]) => fields.forEach((each) => (values[each] = undefined));
  if (isRemote(device)) return withRemoteDegrees(values);
  if (field === 'workMode') drop([TEMPERATURE]);
  if (PROGRAMMES.includes(field) && value === '1') {
    if (hasTemperature(device)) values[PROGRAMMES.find((other) => other !== field)!] = '0';
    drop(BY_HAND);
  }
  if (BY_HAND.includes(field) && value !== undefined) drop(PROGRAMMES);
  drop(lockedFields(device, values));
  return values;
}

/** The state as devices take it. A light's status is still a plain number. */
export function stateOf(device: Device, values: Values, channel = 1): StepPayload {
  if (!Number(values['status'])) return { status: 0 };
  const state: StepPayload = { status: 1 };
  for (const [field, value] of Object.entries(values)) {
    if (value === undefined || field === 'status') continue;
    if (field === TEMPERATURE) state[field] = Number(value).toFixed(2);
    else if (isLight(device)) state[field] = { [channel]: Number(value) };
    else state[field] = isRemote(device) ? value : Number(value);
  }
  return state;
}
