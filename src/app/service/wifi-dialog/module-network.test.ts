/*
 * Pins the thresholds as exclusive, the sign as ignored and non-numbers as 0.
 */
import { getLevel } from './module-network';

it.each([
  [-89, 0],
  [-88.5, 1],
  [-67, 2],
  [-56, 3],
  [-55, 4],
  [60, 3],
  ['-60', 0],
  [undefined, 0],
])('a signal of %j has the level %i', (signal, level) => expect(getLevel(signal)).toBe(level));
