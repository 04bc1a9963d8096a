import type { StepPayload, ValidTimeRecord } from '../model/scene';
import type { Texts } from '../text.service';
import { DAY_PRESETS, movedDays } from './weekdays';

// People choose times on the phone's clock; the cloud and the gateways run on UTC. A time that crosses
// midnight on the way takes its weekdays along. `zone` is how many minutes the phone is ahead of UTC.

const DAY = 24 * 60;

export const ALWAYS: Readonly<ValidTimeRecord> = {
  wholeDay: 1,
  start: '00:00',
  end: '23:59',
  repeat: DAY_PRESETS.every_day,
};

export const phoneZone = () => -new Date().getTimezoneOffset();

export const isClockTime = (time: unknown): time is string =>
  typeof time === 'string' && /^\d\d?:\d\d$/.test(time);

export function minutesOf(time: string): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours * 60 + minutes;
}

/** "HH:mm"; what is beyond a day starts anew. */
export function clockTime(minutes: number): string {
  const ofDay = ((minutes % DAY) + DAY) % DAY;
  return [Math.floor(ofDay / 60), ofDay % 60]
    .map((part) => String(part).padStart(2, '0'))
    .join(':');
}

export const laterBy = (time: string, minutes: number) => clockTime(minutesOf(time) + minutes);

/** A time that is earlier in the day comes on the next one. */
export const minutesAfter = (start: string, time: string) =>
  minutesOf(clockTime(minutesOf(time) - minutesOf(start)));

const daysCrossed = (time: string, minutes: number) =>
  Math.floor((minutesOf(time) + minutes) / DAY);

export const transferUTCDate = (time: string, toLocal: boolean, zone = phoneZone()): string =>
  laterBy(time, toLocal ? zone : -zone);

/** Whether a period that starts and ends at these times ends on the next day. */
export const compareTime = (start: string, end: string): boolean =>
  minutesOf(start) >= minutesOf(end);

// Effective times.

const movedPeriod = (period: ValidTimeRecord, minutes: number): ValidTimeRecord => ({
  ...period,
  start: laterBy(period.start, minutes),
  end: laterBy(period.end, minutes),
  repeat: movedDays(period.repeat, daysCrossed(period.start, minutes)),
});

/** Whole days are stored as they are. */
export const formatUTCValidTime = (local: ValidTimeRecord, zone = phoneZone()): ValidTimeRecord =>
  local.wholeDay === 1 ? local : movedPeriod(local, -zone);

export const formatLocalValidTime = (stored: ValidTimeRecord, zone = phoneZone()) =>
  formatUTCValidTime(stored, -zone);

/** The stored form with the windows of each UTC day, which the cloud wants besides. */
export function getValidTimeScope(stored: ValidTimeRecord, zone = phoneZone()): ValidTimeRecord {
  const { start, end, repeat } = stored.wholeDay === 1 ? movedPeriod(stored, -zone) : stored;
  const windows = repeat.map((): { start: string; end: string }[] => []);
  // In the order of the phone's week, which may start on another UTC day.
  const first = -daysCrossed(start, zone);
  for (let count = 0; count < 7; count++) {
    const day = (first + count + 7) % 7;
    if (repeat[day] !== 1) continue;
    const isSplit = compareTime(start, end);
    windows[day].push({ start, end: isSplit ? '23:59' : end });
    if (isSplit) windows[(day + 1) % 7].push({ start: '00:00', end });
  }
  return { ...stored, scope: Object.fromEntries(windows.map((list, day) => [day + 1, list])) };
}

// Timers, by their payload. The sun needs no converting.

function movedTimer(timer: StepPayload, minutes: number): StepPayload {
  const { time, repeat } = timer;
  if (!isClockTime(time)) return timer;
  return {
    ...timer,
    time: laterBy(time, minutes),
    ...(Array.isArray(repeat) && { repeat: movedDays(repeat, daysCrossed(time, minutes)) }),
  };
}

export const formatUTCTimer = (local: StepPayload, texts: Texts, zone = phoneZone()) => ({
  ...movedTimer(local, -zone),
  displayTime: timeText(local, texts),
});

export const formatLocalTimer = (stored: StepPayload, zone = phoneZone()): StepPayload =>
  movedTimer(stored, zone);

/** "07:30", "At sunset", "15 minutes before sunrise". */
export function timeText({ time = '12:00', offsetMinute = 0 }: StepPayload, texts: Texts): string {
  if (isClockTime(time)) return time;
  const key = `scene_condition.${time}`;
  const offset = `${offsetMinute < 0 ? 'before' : 'after'}${Math.abs(offsetMinute)}`;
  return texts.find(`${key}_${offset}`) ?? texts.find(key) ?? '';
}
