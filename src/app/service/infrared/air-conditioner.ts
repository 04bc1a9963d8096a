// An air conditioner's remote sends its whole state with every key, so the library names each code by
// a state: "h_s1_24_u1_l0_p0" is mode, fan speed, degrees, vertical swing, horizontal swing and sleep.

export interface ClimateState {
  readonly mode: string;
  readonly fan: string;
  /** Kept, but not sent, in a mode that holds no temperature. */
  readonly degrees: number;
  /** Up and down: "u0" or "u1". */
  readonly u: string;
  /** Left and right: "l0" or "l1". */
  readonly l: string;
  readonly sleep: string;
}

export type Swing = 'u' | 'l';
/** A key of the code set, and one that does nearly the same. */
export type KeyNames = [key: string, substitute?: string];

export const LEAST_DEGREES = 16;
export const MOST_DEGREES = 30;

/** In the order in which the key steps through them, each with what it begins with. */
const MODES: readonly Pick<ClimateState, 'mode' | 'fan'>[] = [
  { mode: 'a', fan: 's0' },
  { mode: 'd', fan: 's1' },
  { mode: 'w', fan: 's1' },
  { mode: 'h', fan: 's0' },
  { mode: 'r', fan: 's0' },
];
const MODE_DEGREES: Partial<Record<string, number>> = { w: 26, h: 28, r: 26 };
const FAN_SPEEDS = ['s0', 's1', 's2', 's3'];
const STILL = { u: 'u0', l: 'l0' };

export const FIRST_STATE: ClimateState = {
  mode: 'w',
  fan: 's1',
  degrees: 26,
  ...STILL,
  sleep: 'p0',
};

export const hasDegrees = ({ mode }: ClimateState): boolean => mode !== 'a' && mode !== 'd';
export const hasFanSpeeds = ({ mode }: ClimateState): boolean => mode !== 'd';

export function keyOf(state: ClimateState): string {
  const { mode, fan, degrees, u, l, sleep } = state;
  return [mode, fan, hasDegrees(state) ? degrees : '', u, l, sleep].join('_');
}

/** Many units take their swing apart from the rest: as a key of its own, and left out of all others. */
export function substituteOf(state: ClimateState, swing?: Swing): string {
  if (swing) return swing === 'u' ? `*_*_*_${state.u}_*_*` : `*_*_*_*_${state.l}_*`;
  return keyOf({ ...state, u: '', l: '' });
}

export function nextMode(state: ClimateState): ClimateState {
  const next = MODES[(MODES.findIndex(({ mode }) => mode === state.mode) + 1) % MODES.length];
  return { ...state, ...next, ...STILL, degrees: MODE_DEGREES[next.mode] ?? state.degrees };
}

/** Nothing where the key does nothing. */
export function nextFanSpeed(state: ClimateState): ClimateState | undefined {
  const fan = FAN_SPEEDS[(FAN_SPEEDS.indexOf(state.fan) + 1) % FAN_SPEEDS.length];
  return hasFanSpeeds(state) ? { ...state, fan } : undefined;
}

/** Nothing where the key does nothing. */
export function warmer(state: ClimateState, by: number): ClimateState | undefined {
  const degrees = state.degrees + by;
  const isPossible = hasDegrees(state) && degrees >= LEAST_DEGREES && degrees <= MOST_DEGREES;
  return isPossible ? { ...state, degrees } : undefined;
}

export const flipSwing = (state: ClimateState, swing: Swing): ClimateState => ({
  ...state,
  [swing]: swing + (state[swing].endsWith('0') ? 1 : 0),
});
