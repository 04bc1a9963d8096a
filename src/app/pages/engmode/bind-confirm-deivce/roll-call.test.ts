/*
 * Checks what a `RollCall` sends when a row is tapped, and which changed reports it takes for a
 * key pressed on the wall. `setUp` records the payloads in `sent` and hands out the live device,
 * whose `payload` a test replaces to play a new report. The clock is faked, because both the turns
 * of a thermostat's functions and the wait for an answer depend on it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { DeviceRecord } from '../../../service/model/device';
import { RollCall, controlOf, reportedStatus } from './roll-call';

describe('a roll call', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it.each([
    ['Switch_2gang', { status: { 1: 2 } }, [{ status: { 1: 0 } }, { status: { 1: 1 } }]],
    ['SmokeDetector', {}, [{ selfTest: 1 }, { selfTest: 1 }]],
    ['SosSensor', {}, [{ identifyDuration: 10 }, { identifyDuration: 10 }]],
    ['FreshAir', { status: 1 }, [{ status: 0 }, { status: 1 }]],
    ['FreshAir', { status: 0 }, [{ status: 1 }, { status: 0 }]],
    ['WaterDetector', {}, []],
    ['ThermostatDual', {}, [0, 0, 1, 1].map((status) => ({ status }))],
    [
      'ThermostatMulti',
      { support: 7 },
      [0, 1].flatMap((status) =>
        ['AirCondition', 'FloorHeating', 'FreshAir'].map((name) => ({ [name]: { status } })),
      ),
    ],
  ])('tells a %s that reported %j, on two taps', (type, payload, expected) => {
    const { call, sent } = setUp(type, payload);
    for (let tap = 0; tap < 2; tap++) {
      if (controlOf(type) === 'switch') call.toggle();
      else call.locate();
      // A thermostat's functions go out a second apart, so they must all have left before the next
      // tap can reverse them.
      vi.runAllTimers();
    }
    expect(sent).toEqual(expected);
  });

  it('knows a key that was pressed on the wall from the answer to a tap', () => {
    const { call, device } = setUp('Switch_2gang', { status: { 1: 0, 2: 0 } });
    call.toggle();
    device.payload = { status: { 1: 1, 2: 0 } };
    // Six seconds after the tap, key 1's change still counts as its answer. That look also
    // remembers the new state, so at twelve seconds only key 2 differs.
    vi.advanceTimersByTime(6000);
    expect(call.wasPressed()).toBe(false);
    vi.advanceTimersByTime(6000);
    device.payload = { status: { 1: 1, 2: 1 } };
    expect([call.wasPressed(), call.wasPressed(), call.isOn(2)]).toEqual([true, false, true]);
  });

  it('takes the first report of a new device for no key', () => {
    const { call, device } = setUp('Switch_2gang', {});
    // Key 2 is new in the second report and changes from 1 to 0 in the third. Key 1 is absent
    // there, which is no change.
    for (const [status, expected] of [
      [{ 1: 0 }, false],
      [{ 1: 0, 2: 1 }, false],
      [{ 2: 0 }, true],
    ] as const) {
      device.payload = { status };
      expect(call.wasPressed()).toBe(expected);
    }
  });
});

function setUp(type: string, payload: object) {
  const sent: object[] = [];
  const device = { type, payload } as DeviceRecord;
  let status = reportedStatus(device);
  const set = (value: number) => {
    status = value;
    return !!sent.push({ status: controlOf(type) === 'switch' ? { 1: value } : value });
  };
  // `left` runs at once, as if the command had gone out. Without it the function's state would
  // stay unknown and a second tap would send 0 again.
  const send = (each: object, left?: () => void) => {
    sent.push(each);
    left?.();
  };
  const control = Object.assign(() => status, { set });
  return { call: new RollCall(device, () => device, control, send), sent, device };
}
