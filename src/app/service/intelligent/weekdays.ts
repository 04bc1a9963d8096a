import { isEqual } from '../../utils/is-equal';
import type { Weekdays } from '../model/scene';
import type { Texts } from '../text.service';

/** Also the keys of their texts, under "scene_condition.". */
export const DAYS = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const;

/** The sets of days that have a name, under "common." and "scene_condition.". */
export const DAY_PRESETS = {
  every_day: [1, 1, 1, 1, 1, 1, 1],
  working_day: [1, 1, 1, 1, 1, 0, 0],
  non_working_day: [0, 0, 0, 0, 0, 1, 1],
} as const satisfies Record<string, Weekdays>;
export type DayPreset = keyof typeof DAY_PRESETS;

/** The days of a timer that runs once. */
export const ONCE: Weekdays = [-1, -1, -1, -1, -1, -1, -1];

export const presetOf = (days: Weekdays): DayPreset | undefined =>
  (Object.keys(DAY_PRESETS) as DayPreset[]).find((name) => isEqual(DAY_PRESETS[name], days));

/** Each flag so many days later; Sunday is followed by Monday. */
export const movedDays = (days: Weekdays, by: number): Weekdays =>
  days.map((_, day) => days[(day - by + days.length) % days.length]);

/** @param form "_abb" for the names that follow "every" or "except" */
export const dayNames = (days: Weekdays, texts: Texts, form: '' | '_abb' = ''): string =>
  DAYS.filter((_, day) => days[day])
    .map((day) => texts.get(`scene_condition.${day}${form}`))
    .join('、');

/** The days of a timer in few words: "Working days", "Except Fri、Sat". */
export function getRepeatTimeText(
  { oneTime, repeat = DAY_PRESETS.every_day }: { oneTime?: number | string; repeat?: Weekdays },
  texts: Texts,
): string {
  const word = (key: string) => texts.get(`scene_condition.${key}`);
  const named = Number(oneTime) ? 'once' : presetOf(repeat);
  if (named) return word(named);
  if (repeat.filter(Boolean).length <= 3) {
    return word('every_week') + dayNames(repeat, texts, '_abb');
  }
  const others = repeat.map((flag) => Number(!flag));
  return word('except_week') + dayNames(others, texts, '_abb') + word('except');
}
