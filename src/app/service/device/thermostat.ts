import type { DeviceRecord, Reading } from '../model/device';
import { stateWords } from './state-words';
import { type TemperatureRange, getTPRange } from './temperature-range';

// What air conditioners and fresh-air units can be set to, and in which order their keys go through it.

type Unit = Pick<DeviceRecord, 'type' | 'modelId'>;

export const WorkMode = { Auto: 1, Cooling: 3, Heating: 4, FanOnly: 7, Dry: 8 } as const;

const WORK_MODES = {
  [WorkMode.Auto]: { icon: 'air-auto', text: 'scene_panel.auto' },
  [WorkMode.Cooling]: { icon: 'air-cool', text: 'device_panel.refrigeration' },
  [WorkMode.Heating]: { icon: 'air-warm', text: 'scene_panel.heating' },
  [WorkMode.FanOnly]: { icon: 'air-ventilation', text: 'scene_panel.ventilate' },
  [WorkMode.Dry]: { icon: 'air-arefaction', text: 'device_panel.dehumidification' },
} as const;
type WorkModeCode = keyof typeof WORK_MODES;

/** A unit that tells no mode cools. */
export const workModeOf = (mode: unknown): (typeof WORK_MODES)[WorkModeCode] | undefined =>
  WORK_MODES[(Number(mode) || WorkMode.Cooling) as WorkModeCode];

/** Of the product line by its type, but it counts as the others do, in whole degrees, and has no louvre. */
export const isWiredController = ({ modelId }: Unit) => modelId === '_TZE200_rpk52nw5';
const isFanCoil = ({ modelId }: Unit) => modelId === '_TZE284_ksubawat_02';
const hasTwoSpeeds = ({ type, modelId }: Unit) =>
  type === 'VeltaFreshAir' && modelId === '_TZE284_ksubawat_05';
const hasGears = (unit: Unit) => unit.type === 'VeltaAirCondition' && !isWiredController(unit);

/** One up, and from the last back to the first. What a device has never told begins there, too. */
const roundThe = (first: number, last: number, value = last) => (value >= last ? first : value + 1);

const textOf = (word: string | 0 | false | undefined) => `scene_panel.${word || 'unknown'}`;

export function nextWorkMode(unit: Unit, mode: number | undefined): number | undefined {
  const { Auto, Cooling, Heating, FanOnly, Dry } = WorkMode;
  const order: number[] = [...(hasGears(unit) ? [Auto] : []), Cooling, Heating, FanOnly, Dry];
  // One that tells no mode is shown as cooling.
  const shown = hasGears(unit) ? mode || Cooling : mode;
  const place = order.indexOf(shown ?? 0);
  return place < 0 && hasGears(unit) ? mode : order[(place + 1) % order.length];
}

/** @param speeds how many a unit of the product line has */
export function nextFanMode(unit: Unit, fan?: number, speeds?: Reading): number {
  if (hasTwoSpeeds(unit)) return { 0: 2, 2: 0 }[fan ?? 2] ?? fan!;
  if (unit.type === 'VeltaFreshAir') return roundThe(0, 2, fan);
  if (unit.type === 'FreshAir') return roundThe(1, 2, fan);
  if (isFanCoil(unit)) return roundThe(1, 3, fan);
  if (hasGears(unit)) return roundThe(0, Number(speeds) || 5, fan);
  return { 3: 5, 5: 1 }[fan ?? 5] ?? fan! + 1;
}

export function fanText(unit: Unit, fan: number | undefined): string {
  if (fan === undefined || (hasTwoSpeeds(unit) && fan === 1)) return textOf(undefined);
  return textOf(stateWords(isWiredController(unit) ? 'AirCondition' : unit.type)['fanMode']?.[fan]);
}

const POSITIONS = 7;

export const nextDeflector = ({ type }: Unit, position?: number): number =>
  type === 'VeltaAirCondition' ? roundThe(0, POSITIONS, position) : roundThe(1, 4, position);

export function deflectorText({ type }: Unit, position = -1): string {
  if (type !== 'VeltaAirCondition') return textOf(stateWords(type)['deflector']?.[position]);
  if (position === 0) return textOf('auto');
  return textOf(position > 0 && position <= POSITIONS && `pos_${position}`);
}

export function airConditionerRange(
  { type }: Unit,
  brand: Reading | undefined,
  mode: number | undefined,
): TemperatureRange {
  return type === 'VeltaAirCondition' ? { min: 16, max: 30 } : getTPRange(brand, mode);
}
