import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { DeviceRecord } from '../../../service/model/device';
import { RollCall, controlOf } from './roll-call';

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
    const sent: object[] = [];
    const call = new RollCall({ type, payload } as DeviceRecord, (each, left) => {
      sent.push(each);
      left?.();
    });
    for (let tap = 0; tap < 2; tap++) {
      if (controlOf(type) === 'switch') call.toggle();
      else call.locate();
      vi.runAllTimers();
    }
    expect(sent).toEqual(expected);
  });

  it('draws no state whose command did not leave', () => {
    const device = { type: 'Switch_1gang', payload: { status: { 1: 0 } } } as unknown;
    const call = new RollCall(device as DeviceRecord, () => undefined);
    call.toggle();
    expect(call.lastStatus()).toBe(0);
  });
});
