import { type Shaped, isRecord, list, number, optional, record, text } from '../../utils/shape';
import { getDeviceType } from '../device/type-lists';
import type { EditingScene, SceneStep } from '../model/scene';
import { isClockTime } from './clock-time';
import { ONCE } from './weekdays';

const entry = record({
  type: text,
  /** What the place is for; of a timer, its time. */
  text,
  delay: optional(number),
  /** The types that may fill the place. */
  device: optional(list(text)),
});

const recommendation = record({
  name: text,
  desc: text,
  image: (value) => (/^https?:\/\//i.test(text(value)) ? text(value) : ''),
  logic: optional(text),
  validTime: optional(record({ wholeDay: number, start: text, end: text, repeat: list(number) })),
  /** A manual scene has none. */
  trigger: optional(list(entry)),
  action: list(entry),
});
export type Recommendation = Shaped<typeof recommendation>;

/** The published file; undefined for anything but a list of records. */
export const readRecommendations = (file: unknown): Recommendation[] | undefined =>
  Array.isArray(file) && file.every(isRecord) ? file.map(recommendation) : undefined;

/** The record that the editor opens with: its places are still to be filled with the home's devices. */
export function recommendedScene(advice: Recommendation): Partial<EditingScene> {
  const { name, logic, validTime, trigger, action } = advice;
  const isUsable =
    validTime?.repeat.length === 7 && isClockTime(validTime.start) && isClockTime(validTime.end);
  return {
    name,
    ...(logic && { logic }),
    ...(isUsable && { validTime }),
    conditions: trigger?.map(conditionOf) ?? [{ type: 'manual' }],
    actions: action.map((each) => ({ ...placeFor(each), delay: each.delay })),
    is_template: true,
  };
}

type Entry = Shaped<typeof entry>;

const placeFor = ({ type, text, device }: Entry): SceneStep => ({
  type,
  text,
  is_template: true,
  filterDevices: device,
});

function conditionOf(trigger: Entry): SceneStep & { enable?: number } {
  const { type, text: time, device = [] } = trigger;
  if (type === 'timer') return { type, enable: 1, payload: { oneTime: 1, repeat: ONCE, time } };
  const isSensor = type === 'device' && device.some((type) => getDeviceType({ type }) === 'sensor');
  return { ...placeFor(trigger), type: isSensor ? 'sensor' : type };
}
