/*
 * Follows a stored state through its key names to the payload for the hub, with each code's source
 * equal to its key, so the result shows which name was chosen.
 */
import { getPayload, irCodeSet, stateKeys } from './key-payload';

const keys = ['power', 'on', 'off', 'h_s1_24_u1_l0_p0', 'r_s0_16___p0', 'd_s0____p0'];
const codes = irCodeSet({
  zip: 1,
  rc_command: Object.fromEntries(keys.map((key) => [key, { src: key }])),
});
/**
 * "24.00" becomes 24 in the key, and the stored horizontal swing fills the "u" part.
 */
const heating = { workMode: 'h', fanMode: 's1', targetTemperature: '24.00', horizontal: 'u1' };

describe('what a hub sends for a state', () => {
  // Zero degrees fall back to 16. For "w" neither w_s0_16_u0_l0_p0 nor w_s0_16___p0 has a code, so
  // "on" is sent.
  it.each([
    ['tv', { status: 0 }, '01power'],
    ['a_c', { status: 0 }, '01off'],
    ['a_c', { status: 1, ...heating }, '01h_s1_24_u1_l0_p0'],
    ['a_c', { status: 1, targetTemperature: 0 }, '01r_s0_16___p0'],
    ['a_c', { status: 1, workMode: 'd' }, '01d_s0____p0'],
    ['a_c', { status: 1, workMode: 'w' }, '01on'],
  ] as const)('of %s: %j', (type, state, code) => {
    expect(getPayload({ type }, codes, ...stateKeys({ type }, state))).toEqual({ code });
  });

  it('is a learned key rather than the library’s', () => {
    const command = [{ id: '7', name: '', replace_key: 'power' }];
    expect(getPayload({ command }, codes, 'power')).toEqual({ selfcode: '7' });
  });

  it('is the whole state rather than a bare "on"', () => {
    expect(getPayload({}, codes, 'on', 'r_s0_16___p0')).toEqual({ code: '01r_s0_16___p0' });
  });
});
