/*
 * Checks the rules for timers, the log and stored actions as plain functions, mostly by tables of
 * input and expected output. Timers go to their stored form and back, so an error in one direction
 * shows as a difference from the start. The log is judged by how many records each line joins, and
 * actions by the list that is left.
 */
import { describe, expect, it } from 'vitest';
import { ONCE } from '../intelligent/weekdays';
import { securityHistory, securityTimer } from '../model/security';
import type { Texts } from '../text.service';
import { formatSecurityRecords } from './alarm-log';
import { flashingLamps, withArming, withFlashing } from './bindings';
import { timerValues } from './timer-values';
import {
  type LocalTimer,
  NEW_TIMER,
  hasConflict,
  localTimer,
  storedTimer,
  timerScene,
} from './timers';

const days = (flags: string) => (flags === 'once' ? ONCE : [...flags].map(Number));
const timer = (securityTime: string, withdrawTime: string, flags: string): LocalTimer => ({
  ...NEW_TIMER,
  securityTime,
  withdrawTime,
  days: days(flags),
});

describe('a timer', () => {
  // The days follow the arming time, or the disarming time if there is no other. 07:00 at UTC+8 is
  // 23:00 of the day before, so flag 0 wraps round to flag 6; 22:00 at UTC-5 is 03:00 of the next
  // day, so flag 0 moves to flag 1. In the second row 22:00 stays on its day, and the flags stay
  // too, although 07:00 falls back a day.
  it.each([
    [8, ['07:00', '', '1000000'], ['23:00', '', '0000001']],
    [8, ['22:00', '07:00', '1111100'], ['14:00', '23:00', '1111100']],
    [-5, ['', '22:00', '1000000'], ['', '03:00', '0100000']],
    [5.5, ['00:15', '06:00', '1000000'], ['18:45', '00:30', '0000001']],
    [8, ['07:00', '', 'once'], ['23:00', '', 'once']],
  ])('at UTC %d, %j, is stored as %j and read back', (hours, [arm, disarm, flags], stored) => {
    const local = timer(arm, disarm, flags);
    const [oneTime, repeat, enableTime, disableTime, rangeId, enable] = storedTimer(
      local,
      {} as Texts,
      hours * 60,
    );
    expect([enableTime, disableTime, repeat]).toEqual([stored[0], stored[1], days(stored[2])]);
    const record = securityTimer({ oneTime, repeat, enableTime, disableTime, rangeId, enable })!;
    expect(localTimer(record, hours * 60)).toEqual(local);
    // The disarming time travels as a delay: 22:00 to 07:00 is 540 minutes, kept as 32400 s and
    // added to the arming time again.
    const { conditions = [], actions = [] } = timerScene(local);
    expect(local).toMatchObject(timerValues({ conditions, actions }));
  });

  it.each([
    ['on a shared day', timer('08:00', '', '1000000'), true],
    ['that disarms', timer('', '08:00', '1111111'), true],
    ['on other days', timer('08:00', '', '0010000'), false],
    ['that is off', { ...timer('08:00', '', '1000000'), enable: false }, false],
    ['that runs once', timer('08:00', '', 'once'), false],
  ])('conflicts with one %s: %s', (_, other, expected) => {
    // The list holds a timer that runs once at the same 08:00, which must not count, as it has no
    // days.
    expect(hasConflict([timer('08:00', '', '1100000'), timer('08:00', '', 'once'), other])).toBe(
      expected,
    );
  });
});

describe('the log', () => {
  const door = (timeStamp: number) => ({ timeStamp, alarm: 1, id: 'door' });
  const stop = (timeStamp: number, reason: number) => ({ timeStamp, alarm: 0, reason });

  // Records come newest first, but runs are filled from the oldest: 0 to 510 s fit into ten
  // minutes, 680 s doesn't, hence 1 and 4. A gap of 170 s joins, one of exactly 180 s splits.
  it.each([
    ['ten minutes at most', [680, 510, 340, 170, 0].map(door), [1, 4]],
    ['no pause of three minutes', [180, 0].map(door), [1, 1]],
    ['one sensor', [{ ...door(5), id: 'hall' }, door(0)], [1, 1]],
    ['one reason', [stop(70, 3), stop(60, 3), stop(9, 1), door(0)], [2, 1, 1]],
  ])('has in one line %s', (_, records, numbers) => {
    const runs = formatSecurityRecords(records.map((record) => securityHistory(record)!));
    expect(runs.map(({ number }) => number)).toEqual(numbers);
  });
});

describe('the stored actions', () => {
  const other = { id: 'lamp', type: 'Switch_1gang', classify: 'device', payload: { status: 1 } };
  const old = { id: 'VIRTSECURITYNODE', type: 'security', payload: '{"enable":1,"rangeID":3}' };
  const payload = { enable: 1, rangeID: 5 };
  const full = { ...old, classify: 'security', gateway: 'hub', payload };

  // A replaced arming keeps its place in the list, while a new one goes to the end.
  it.each([
    ['gain an arming', [other], payload, [other, full]],
    ['get another range, in the full form', [old, other], payload, [full, other]],
    ['lose their arming', [old, other], undefined, [other]],
  ])('of a scene %s', (_, before, arming, after) => {
    expect(withArming(JSON.stringify(before), arming, 'hub')).toEqual(after);
  });

  it('of the alarm get one for each channel that flashes', () => {
    const lamps = [1, 3].map((switchIndex) => ({ id: 'hall', switchIndex }));
    // The second call replaces the lamp of the first, so one other action and two channels make 3,
    // not 4.
    const actions = withFlashing(withFlashing([other], [{ id: 'old', switchIndex: 2 }]), lamps);
    expect([actions.length, actions[0]]).toEqual([3, other]);
    expect(flashingLamps(JSON.stringify(actions))).toEqual(lamps);
  });
});
