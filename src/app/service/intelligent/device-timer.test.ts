/*
 * Builds device timers from plain time-and-payload states and checks them in both directions.
 * States become delayed actions and then a form; the form is turned to JSON, read by
 * formatAutomation and brought back to states and weekdays. The last test covers the ordering and
 * the choice of a new state's time.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { DeviceRecord } from '../model/device';
import type { Texts } from '../text.service';
import { daysOf, inOrder, statesOf, timerActions, timerForm, withNewState } from './device-timer';
import { formatAutomation } from './editing-form';
import { Surroundings } from './stored-steps';
import { DAY_PRESETS, ONCE } from './weekdays';

const texts = { get: () => '' } as unknown as Texts;
const heating = { id: 'h', type: 'FloorHeating', name: 'Floor' } as DeviceRecord;
const remote = { id: '7-1', rid: '7', irDeviceId: 'hub', type: 'a_c' } as DeviceRecord;
/**
 * The index becomes the status, so a state that lands in the wrong place also shows by its
 * payload.
 */
const at = (...times: string[]) => times.map((time, status) => ({ time, payload: { status } }));
const timesOf = (states: { time: string }[]) => states.map(({ time }) => time);

describe('the timer of a device', () => {
  afterEach(() => vi.restoreAllMocks());

  it('starts in UTC, and reaches its other states by delays, also past midnight', () => {
    // Minus 480 minutes is UTC+8: 06:30 becomes 22:30 of the day before, so the weekdays move back
    // by one as well.
    vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-480);
    const actions = timerActions(at('06:30', '01:00'), heating);
    const timer = { id: '', name: 'T', start: '06:30', days: DAY_PRESETS.working_day, actions };
    const action = { type: 'device', id: 'h', device: heating };
    expect(timerForm(timer, texts)).toMatchObject({
      trigger: [
        { deviceTimer: 1, payload: { time: '22:30', oneTime: 0, repeat: [1, 1, 1, 1, 0, 0, 1] } },
      ],
      action: [action, { ...action, delay: 18.5 * 3600 }],
    });
  });

  it.each([
    [heating, DAY_PRESETS.non_working_day],
    [remote, ONCE],
  ])('of %j is read as it was written', (device, days) => {
    const states = at('21:00', '01:00');
    // Stands in for the step that gives a remote's actions their codes before the form is made.
    const actions = timerActions(states, device).map((action) => ({
      ...action,
      infraredCode: { state: action.payload, sent: { code: '01' } },
    }));
    const form = timerForm({ id: '', name: 'T', start: '21:00', days, actions }, texts);
    const read = formatAutomation(
      { id: '1', trigger: JSON.stringify(form.trigger), action: JSON.stringify(form.action) },
      new Surroundings([heating, remote], {} as Surroundings['ranges']),
    );
    // The second time comes from the delay: 21:00 plus 240 minutes is 01:00.
    expect([statesOf(read), daysOf(read)]).toEqual([states, days]);
    expect(read.actions[0]).toMatchObject({ id: device.id, device: { type: device.type } });
  });

  it('keeps its start, and has no time twice', () => {
    expect(timesOf(inOrder(at('21:00', '01:00', '22:00')))).toEqual(['21:00', '22:00', '01:00']);
    // An hour after the last, 07:00, is 08:00, which is taken, so 09:00 is added and sorted in
    // before 07:00.
    expect(timesOf(withNewState(at('08:00', '07:00'), heating))).toEqual([
      '08:00',
      '09:00',
      '07:00',
    ]);
  });
});
