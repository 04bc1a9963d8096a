/*
 * Checks the rules of device-values without a page: which payload comes out after a row of taps,
 * and which fan speeds, swings and temperatures are offered. `saved` sends the taps through
 * `startValues`, `withValue` and `stateOf`, in the order in which the page calls them. The taps in
 * a text run from left to right, and their order matters, since a later one can drop what an
 * earlier one set.
 */
import { describe, expect, it } from 'vitest';
import type { DeviceRecord } from '../../../service/model/device';
import type { StepPayload } from '../../../service/model/scene';
import { optionRows, startValues, stateOf, temperatureOptions, withValue } from './device-values';

/**
 * The cast lets a test give just the fields that the rules read.
 */
const device = (type: string, more: object = {}) => ({ type, ...more }) as DeviceRecord;

/** @param taps "workMode=3 fanMode=", after "Power On" */
function saved(of: DeviceRecord, taps: string, stored?: StepPayload): StepPayload {
  // "fanMode=" splits into a field and an empty text, which becomes undefined, the same as
  // choosing "unchanged". Without the trim, empty taps would leave a blank at the end and so one
  // more tap without a field.
  const values = `status=1 ${taps}`
    .trim()
    .split(' ')
    .map((tap) => tap.split('='))
    .reduce(
      (all, [field, value]) => withValue(of, all, field, value || undefined),
      startValues(of, stored),
    );
  return stateOf(of, values);
}

describe('the state that is saved', () => {
  // What a remote sends while these rows are untouched: the first option of each, kept as text and
  // not made a number.
  const remote = { fanMode: 's0', horizontal: 'u0', vertical: 'l0' };

  // prettier-ignore
  it.each([
    ['AirCondition', '', {}],
    ['AirCondition', 'workMode=3 fanMode=5 targetTemperature=26', { workMode: 3, fanMode: 5, targetTemperature: '26.00' }],
    ['AirCondition', 'targetTemperature=26 workMode=4', { workMode: 4 }],
    ['AirCondition', 'ThemorstatESM=1 workMode=7', { workMode: 7, SleepMode: 0 }],
    ['AirCondition', 'fanMode=2 workMode=8', { workMode: 8 }],
    ['AirCondition', 'fanMode=2 targetTemperature=20 SleepMode=1', { SleepMode: 1, ThemorstatESM: 0 }],
    ['AirCondition', 'SleepMode=1 fanMode=1', { fanMode: 1 }],
    ['AirCondition', 'fanMode=1 fanMode=', {}],
    ['FloorHeating', 'ThemorstatESM=1 targetTemperature=21.5', { targetTemperature: '21.50' }],
    ['FreshAir', 'SleepMode=1', { SleepMode: 1 }],
    ['FreshAir', 'fanMode=2 bypassStatus=1 systemMode=1', { systemMode: 1 }],
    ['VeltaFreshAir', 'fanMode=0', { fanMode: 0 }],
    ['a_c', '', { ...remote, workMode: 'r', targetTemperature: '16.00' }],
    ['a_c', 'targetTemperature=24 fanMode=s0 workMode=h', { ...remote, workMode: 'h', targetTemperature: '24.00' }],
    ['a_c', 'workMode=d', { ...remote, workMode: 'd' }],
    ['a_c', 'targetTemperature=24 workMode=d workMode=r', { ...remote, workMode: 'r', targetTemperature: '16.00' }],
  ])('%s after "%s"', (type, taps, values) => {
    // The whole payload is compared, so a field that should have been dropped fails the row.
    // "ThemorstatESM=1 workMode=7" shows it: the first tap sets SleepMode to 0, then mode 7 locks
    // ThemorstatESM and drops it, and SleepMode 0 remains.
    expect(saved(device(type), taps)).toEqual({ status: 1, ...values });
  });

  it('is only "off", whatever the hidden rows hold', () => {
    expect(saved(device('AirCondition'), 'workMode=3 status=0')).toEqual({ status: 0 });
  });

  it('keeps what a part of a thermostat had', () => {
    // Stored under the name of the part, but saved flat. The fan speed 0 must survive as a value,
    // and "22.50" passes through 22.5 and back to two decimals.
    const AirCondition = { status: 1, workMode: 4, fanMode: 0, targetTemperature: '22.50' };
    expect(saved(device('VeltaAirCondition'), '', { AirCondition })).toEqual(AirCondition);
  });

  it('starts a light from its action, else from how it is, and never at 0', () => {
    const light = device('Light_1gang', {
      payload: { lightTemp: { 1: 35 }, lightLevel: { 1: 0 } },
    });
    // The stored 40 and 80 win over the light's own 35 and 0. Without them, 35 is taken over and 0
    // is raised to 1.
    const set = { lightTemp: { 1: 40 }, lightLevel: { 1: 80 } };
    expect(saved(light, '', { status: { 1: 1 }, ...set })).toEqual({ status: 1, ...set });
    expect(saved(light, '')).toEqual({ status: 1, lightTemp: { 1: 35 }, lightLevel: { 1: 1 } });
  });
});

describe('what is offered', () => {
  it.each([
    [{}, '012345'],
    [{ payload: { SpeedMode: 3 } }, '0123'],
    [{ payload: { support: 3, AirCondition: { SpeedMode: 2 } } }, '012'],
    [{ payload: { SpeedMode: 1 } }, '01234567'],
    [{ payload: { SpeedMode: 9 } }, '01234567'],
    [{ modelId: '_TZE284_ksubawat_02', payload: { SpeedMode: 2 } }, '123'],
    [{ modelId: '_TZE200_rpk52nw5' }, '1235'],
  ])('the fan speeds of %j', (unit, speeds) => {
    // The speeds are cut to "Auto" and as many gears as SpeedMode says: 3 gives "0123", and none
    // counts as 5. Below 2 or above 7 the full list stays. A nested AirCondition is read before
    // the payload around it.
    const fan = optionRows(device('VeltaAirCondition', unit)).find(
      ({ field }) => field === 'fanMode',
    );
    expect(fan?.options.map(({ value }) => value).join('')).toBe(speeds);
  });

  it('the swings of a remote, by what their keys do', () => {
    // Relies on the swings being the last two rows. The field `horizontal` holds the "u" codes and
    // is therefore named up_down.
    const swings = optionRows(device('a_c')).slice(-2);
    expect(swings.map(({ name, options }) => [name, options[1].value])).toEqual([
      ['up_down', 'u1'],
      ['left_right', 'l1'],
    ]);
  });

  it.each([
    [device('FloorHeating'), [10, 10.5, 35]],
    [device('a_c'), [16, 17, 30]],
    [device('AirCondition', { payload: { brand: 5 } }), [17, 17.5, 28]],
    [device('VeltaAirCondition', { modelId: '_TZE200_rpk52nw5' }), [16, 17, 30]],
  ])('the temperatures for heating with %j', (unit, expected) => {
    // The first two numbers show the lower bound and the step, the last one the upper bound. From
    // 10 to 35 in halves makes 51 entries, and one too few would end at 34.5.
    const all = temperatureOptions(unit, { workMode: '4' });
    expect([all[0], all[1], all.at(-1)]).toEqual(expected);
  });
});
