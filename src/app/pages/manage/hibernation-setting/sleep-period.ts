import {
  clockTime,
  isClockTime,
  laterBy,
  minutesOf,
} from '../../../service/intelligent/clock-time';
import type { DeviceRecord } from '../../../service/model/device';
import { fromHex, toHex } from '../../../utils/bytes';

// The page shows the period in UTC+8. The video lock keeps it in UTC, a platform lock on the phone's
// clock. `zone` is how many minutes the phone is ahead of UTC.

export const SHOWN_ZONE = 8 * 60;

export interface SleepPeriod {
  on: boolean;
  start: string;
  end: string;
}

/** For a lock that has never been given times. */
const NIGHT = { start: '22:00', end: '06:00' };

type VideoLockSleep = Pick<DeviceRecord, 'Sleep' | 'startTime' | 'endTime'>;

export const ofVideoLock = ({ Sleep, startTime, endTime }: VideoLockSleep): SleepPeriod => ({
  on: Sleep === 1,
  start: isClockTime(startTime) ? laterBy(startTime, SHOWN_ZONE) : NIGHT.start,
  end: isClockTime(endTime) ? laterBy(endTime, SHOWN_ZONE) : NIGHT.end,
});

export const forVideoLock = ({ on, start, end }: SleepPeriod): VideoLockSleep => ({
  Sleep: on ? 1 : 0,
  startTime: laterBy(start, -SHOWN_ZONE),
  endTime: laterBy(end, -SHOWN_ZONE),
});

export function ofPlatform(
  { status, time }: { status?: boolean; time?: string },
  zone: number,
): SleepPeriod {
  const [digits] = /^[\da-f]{8}/i.exec(time ?? '') ?? [];
  if (!digits) return { on: !!status, ...NIGHT };
  const numbers = fromHex(digits);
  const timeAt = (place: number) =>
    clockTime(numbers[place] * 60 + numbers[place + 1] - zone + SHOWN_ZONE);
  return { on: !!status, start: timeAt(0), end: timeAt(2) };
}

export function forPlatform({ start, end }: SleepPeriod, zone: number): string {
  const numbersOf = (time: string) =>
    laterBy(time, zone - SHOWN_ZONE)
      .split(':')
      .map(Number);
  return toHex([...numbersOf(start), ...numbersOf(end), 0]);
}

/** Where it lies on a dial of one day, in degrees from midnight. */
export const onDial = ({ start, end }: SleepPeriod) => ({
  from: minutesOf(start) / 4,
  length: minutesOf(laterBy(end, -minutesOf(start))) / 4,
});
