import {
  formatLocalTimer,
  formatUTCTimer,
  isClockTime,
  minutesAfter,
  transferUTCDate,
} from '../intelligent/clock-time';
import { SecurityDeviceID } from '../device/type-lists';
import { repeatOf } from '../intelligent/device-timer';
import { DAYS, DAY_PRESETS, ONCE } from '../intelligent/weekdays';
import type { EditingScene, SceneStep, Weekdays } from '../model/scene';
import { type SecurityTimer, WHOLE_HOUSE } from '../model/security';
import type { Texts } from '../text.service';
import type { SecurityTimerValues } from './timer-values';

// A timer has one set of days for both of its times: those of the arming, if it arms.
// `zone` is how many minutes the phone is ahead of UTC.

/** A timer on the phone's clock. */
export interface LocalTimer extends SecurityTimerValues {
  timerId: string;
  enable: boolean;
  days: Weekdays;
}

export const NEW_TIMER: LocalTimer = {
  timerId: '',
  enable: true,
  days: DAY_PRESETS.every_day,
  rangeID: WHOLE_HOUSE,
  securityTime: '',
  withdrawTime: '',
};

const moved = (time: string, toLocal: boolean, zone?: number) =>
  isClockTime(time) ? transferUTCDate(time, toLocal, zone) : '';

export function localTimer(stored: SecurityTimer, zone?: number): LocalTimer {
  const { timerId, enable, oneTime, enableTime, disableTime, rangeId } = stored;
  const repeat = DAYS.map((_, day) => Number(stored.repeat[day] > 0));
  const local = formatLocalTimer({ time: enableTime || disableTime, repeat }, zone);
  return {
    timerId,
    enable,
    days: oneTime ? ONCE : local.repeat!,
    rangeID: rangeId || WHOLE_HOUSE,
    securityTime: moved(enableTime, true, zone),
    withdrawTime: moved(disableTime, true, zone),
  };
}

/** The fields of a request, in their order. */
export function storedTimer(timer: Omit<LocalTimer, 'timerId'>, texts: Texts, zone?: number) {
  const { securityTime, withdrawTime, days, rangeID, enable } = timer;
  const local = { ...repeatOf(days), time: securityTime || withdrawTime };
  return [
    local.oneTime,
    [...formatUTCTimer(local, texts, zone).repeat!] as number[],
    moved(securityTime, false, zone),
    moved(withdrawTime, false, zone),
    Number(rangeID),
    Number(enable),
  ] as const;
}

/** The form in which the editor and the page of the days get it; its id is the timer's. */
export function timerScene(timer: LocalTimer): Partial<EditingScene> {
  const { timerId, enable, days, rangeID, securityTime, withdrawTime } = timer;
  const node = { id: SecurityDeviceID, type: 'device' };
  const actions: SceneStep[] = securityTime ? [{ ...node, payload: { enable: 1, rangeID } }] : [];
  if (withdrawTime) {
    const later = securityTime && { delay: minutesAfter(securityTime, withdrawTime) * 60 };
    actions.push({ ...node, payload: { enable: 0 }, ...later });
  }
  const payload = { ...repeatOf(days), time: securityTime || withdrawTime || '12:00' };
  const conditions = [{ type: 'timer', securityTimer: 1, payload }];
  return { id: timerId, enable: Number(enable), conditions, actions };
}

/** Whether two orders fall on the same minute of a day. A timer that runs once has no days. */
export function hasConflict(timers: readonly LocalTimer[]): boolean {
  const moments = timers
    .filter(({ enable }) => enable)
    .flatMap(({ securityTime, withdrawTime, days }) =>
      [securityTime, withdrawTime]
        .filter(Boolean)
        .flatMap((time) => days.flatMap((flag, day) => (flag === 1 ? `${day} ${time}` : []))),
    );
  return new Set(moments).size < moments.length;
}
