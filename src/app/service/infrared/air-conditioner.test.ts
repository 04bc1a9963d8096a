/*
 * Checks the state changes by the key name that each result gives, so one string shows mode, fan,
 * degrees, swing and sleep together. Each case starts from the first state with a few fields
 * changed.
 */
import {
  type ClimateState,
  FIRST_STATE,
  flipSwing,
  keyOf,
  nextFanSpeed,
  nextMode,
  substituteOf,
  warmer,
} from './air-conditioner';

const state = (change: Partial<ClimateState> = {}) => ({ ...FIRST_STATE, ...change });

describe('the keys of an air conditioner', () => {
  it('step through the modes, each with its own fan speed and degrees, and the swing at rest', () => {
    let now = state({ fan: 's3', degrees: 19, u: 'u1', l: 'l1' });
    // The assignment inside the call carries each state into the next step, and the degrees are
    // read after it. Five steps from "w" come round to "w"; "a" and "d" send no degrees but keep
    // the 26 of "r".
    const steps = Array.from({ length: 5 }, () => [keyOf((now = nextMode(now))), now.degrees]);
    expect(steps).toEqual([
      ['h_s0_28_u0_l0_p0', 28],
      ['r_s0_26_u0_l0_p0', 26],
      ['a_s0__u0_l0_p0', 26],
      ['d_s1__u0_l0_p0', 26],
      ['w_s1_26_u0_l0_p0', 26],
    ]);
  });

  // A refused change is undefined, which passes through to the comparison without reaching keyOf.
  it.each([
    ['the fan after its highest speed', nextFanSpeed(state({ fan: 's3' })), 'w_s0_26_u0_l0_p0'],
    ['the fan while it dries', nextFanSpeed(state({ mode: 'd' })), undefined],
    ['up to 30', warmer(state({ degrees: 29 }), 1), 'w_s1_30_u0_l0_p0'],
    ['beyond 30', warmer(state({ degrees: 30 }), 1), undefined],
    ['below 16', warmer(state({ degrees: 16 }), -1), undefined],
    ['degrees in a mode without', warmer(state({ mode: 'a' }), 1), undefined],
    ['the swing in such a mode', flipSwing(state({ mode: 'a' }), 'u'), 'a_s1__u1_l0_p0'],
    ['the swing off again', flipSwing(state({ l: 'l1' }), 'l'), 'w_s1_26_u0_l0_p0'],
  ])('%s', (_, next, key) => expect(next && keyOf(next)).toBe(key));

  // Without a swing both swing parts are left empty, even one that is on.
  it.each([
    [state({ u: 'u1' }), undefined, 'w_s1_26___p0'],
    [state({ mode: 'a', fan: 's0' }), undefined, 'a_s0____p0'],
    [state({ u: 'u1' }), 'u', '*_*_*_u1_*_*'],
    [state({ l: 'l1' }), 'l', '*_*_*_*_l1_*'],
  ] as const)('have a substitute: %j %s', (now, swing, key) => {
    expect(substituteOf(now, swing)).toBe(key);
  });
});
