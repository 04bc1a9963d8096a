/*
 * Checks both borders of the scale from either side, and that text or null is weak.
 */
import { expect, it } from 'vitest';
import { strengthOf } from './signal-strength';

it.each([
  [-54, 'strong'],
  [-55, 'middle'],
  [-76, 'middle'],
  [-77, 'weak'],
  ['-40', 'weak'],
  [null, 'weak'],
])('a signal of %j is %s', (rssi, strength) => expect(strengthOf(rssi)).toBe(strength));
