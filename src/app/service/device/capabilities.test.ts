/*
 * Pins down from which versions on two features are offered. Each needs two versions to be new
 * enough, one of them the gateway's, and a missing version means no.
 */
import type { DeviceType } from './device-types';
import { supportGateWayReplace, supportSceneBind } from './capabilities';

describe('what the firmware supports', () => {
  // The limits are 1.5.6 and 10203. A suffix such as "-rc2" and leading zeros do no harm, but the
  // gateway's version needs exactly three parts and no "v".
  it.each([
    ['1.5.6', '10203', true],
    ['1.5.6-rc2', '10203', true],
    ['1.05.006', '10203', true],
    ['2.0.0', '10203', true],
    ['1.5.5', '10203', false],
    ['1.5.6', '10202', false],
    ['1.5.6', undefined, false],
    ['1.5', '10203', false],
    ['1.5.6.1', '10203', false],
    ['v1.5.6', '10203', false],
    [undefined, '10203', false],
  ])('scenes on keys with gateway %s and switch %s: %s', (gateway, DateCode, expected) => {
    const device = { id: '1', type: 'AuxiliarySwitch_1gang' as DeviceType, version: { DateCode } };
    expect(supportSceneBind(device, gateway)).toBe(expected);
    // The type decides too: a plain switch is refused even with versions that suffice.
    expect(supportSceneBind({ ...device, type: 'Switch_1gang' }, gateway)).toBe(false);
  });

  it('no scenes on keys of a switch that reports null as its version', () => {
    // Parsed from JSON because the result is untyped, so null gets past the compiler.
    const device = JSON.parse('{ "id": "1", "type": "AuxiliarySwitch_1gang", "version": null }');
    expect(supportSceneBind(device, '2.0.0')).toBe(false);
  });

  // Parts count as numbers in order: 1.6.999 is still below 1.7.0. The coordinator's version may
  // be text or number.
  it.each([
    ['1.7.0', '41104', true],
    ['1.7.0', 41104, true],
    ['1.6.999', '50000', false],
    ['2.0.0', '41103', false],
    [undefined, '41104', false],
    ['1.7.0', undefined, false],
  ])('replacing gateway %s with coordinator %s: %s', (gateway, coordinator, expected) => {
    expect(supportGateWayReplace(gateway, coordinator)).toBe(expected);
  });
});
