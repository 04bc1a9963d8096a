/*
 * Drives a simulated home by its clock and its sensors, and counts the notifications that its
 * automations leave behind. The automation tests add a record, move time or change a sensor, and
 * then compare the count; those of the clock read the home's state instead. Date and timers are
 * faked, so the weekday is fixed and a week passes at once. Clock times are in UTC and the home is
 * eight hours ahead, so the two can differ in their weekday.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { MINUTE } from './clock.ts';
import type { Payload } from './records.ts';
import type { SimHome } from './sim-home.ts';
import { World } from './world.ts';

let home: SimHome;

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-02T04:00:30Z') }); // Monday noon in the home
  home = new World().createHome('demo', { name: 'Maple Street' });
  home.clock.zone = 8 * 60 * MINUTE;
  // Both start from a stored 0, so the first 1 of a test is a beginning.
  for (const sensor of ['Door contact', 'Motion sensor']) set(sensor, { firstAlarm: 0 });
});
afterEach(() => vi.useRealTimers());

const idOf = (name: string) => home.deviceNamed(name)!.id!;
const set = (name: string, payload: Payload) => home.change(idOf(name), { payload });
const pass = (minutes: number) => home.clock.goTo(home.clock.now + minutes * MINUTE);
const on = (name: string, payload: Payload, delay?: number) => ({ id: idOf(name), payload, delay });
const days = (flags: string) => [...flags].map(Number);
const runs = () => home.notices.length;

/**
 * What `more` holds wins over the defaults; a replaced action must still notify, or `runs` counts
 * nothing.
 */
const automation = (trigger: object[], more: object = {}) =>
  home.addScene({
    ...{ sceneType: 'auto', logic: 'or', action: [{ type: 'notification', payload: 'Run' }] },
    ...{ trigger, ...more },
  });

describe('an automation', () => {
  // Sunrise is 06:00 in the home; less 15 minutes and 8 hours that is 21:45 UTC, just after the
  // first check. The home has Tuesday by then, hence the second flag.
  it.each<[string, Payload, number]>([
    ['every day', { time: '22:30', repeat: days('1111111') }, 7],
    ['on the days of UTC', { time: '22:30', repeat: days('1000001') }, 2],
    ['once', { time: '22:30', oneTime: 1, repeat: Array(7).fill(-1) }, 1],
    ['with the sun', { time: 'sunrise', offsetMinute: -15, repeat: days('0100000') }, 1],
  ])('runs %s', (_, payload, inAWeek) => {
    automation([{ type: 'timer', payload }]);
    home.clock.reach('21:44');
    expect(runs()).toBe(0);
    home.clock.reach('22:30');
    expect(runs()).toBe(1);
    // This ends on the next Monday at 10:30, before an eighth daily run.
    pass(6.5 * 24 * 60);
    expect(runs()).toBe(inAWeek);
  });

  it('fires when a state begins, not while it lasts, and not when it is switched off', () => {
    const record = automation([on('Door contact', { firstAlarm: 1 })]);
    // Only the first and the fourth value follow a 0, which makes two runs.
    for (const firstAlarm of [1, 1, 0, 1, 0]) set('Door contact', { firstAlarm });
    record.enable = 0;
    set('Door contact', { firstAlarm: 1 });
    expect(runs()).toBe(2);
  });

  it('waits until nobody was seen for long enough, and then for its own delay', () => {
    const action = [{ type: 'notification', delay: 90 }];
    automation([on('Motion sensor', { firstAlarm: 0 }, 600)], { action });
    for (const firstAlarm of [1, 0, 1, 0]) {
      set('Motion sensor', { firstAlarm });
      pass(9);
    }
    // The second absence has now lasted 11 minutes: its trigger fired after 10, and 60 of the
    // action's 90 seconds are gone.
    pass(2);
    expect(runs()).toBe(0);
    vi.advanceTimersByTime(30_000);
    expect(runs()).toBe(1);
  });

  it.each([
    ['and', [0, 1]],
    ['or', [1, 2]],
  ])('joins its triggers with "%s"', (logic, expected) => {
    const sensors = ['Door contact', 'Motion sensor'];
    const triggers = sensors.map((name) => on(name, { firstAlarm: 1 }));
    automation(triggers, { logic });
    expect(sensors.map((name) => (set(name, { firstAlarm: 1 }), runs()))).toEqual(expected);
  });

  // It is Monday 04:00:30 in UTC. Seconds are cut off, so a window that ends at 04:00 still
  // counts.
  it.each<[string, object, number]>([
    ['a night from Sunday', { start: '22:00', end: '05:00', repeat: days('0000001') }, 1],
    ['a night from Monday', { start: '22:00', end: '05:00', repeat: days('1000000') }, 0],
    ['the whole of Tuesday', { wholeDay: 1, repeat: days('0100000') }, 0],
    ['the cloud’s window', { scope: { 1: [{ start: '00:00', end: '04:00' }] } }, 1],
  ])('keeps to %s', (_, validTime, expected) => {
    automation([on('Door contact', { firstAlarm: 1 })], { validTime });
    set('Door contact', { firstAlarm: 1 });
    expect(runs()).toBe(expected);
  });
});

describe('the clock', () => {
  it('trips the timer that a gateway keeps for a device', () => {
    set('Air conditioner', { status: 1 });
    home.clock.reach('15:30');
    expect(home.deviceNamed('Air conditioner')?.payload?.status).toBe(0);
  });

  it('arms the home for a night', () => {
    const times = { enableTime: '14:00', disableTime: '01:00', repeat: days('1000000') };
    home.security.timer.push({ timerId: 1, oneTime: 0, rangeId: 2, enable: 1, ...times });
    // The night ends on Tuesday but belongs to Monday's flag; Tuesday at 14:00 has none, so the
    // home stays disarmed.
    const states = ['14:00', '01:00', '14:00'].map((time) => {
      home.clock.reach(time);
      return home.security.enable;
    });
    expect(states).toEqual([1, 0, 0]);
  });
});
