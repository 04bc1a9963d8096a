/*
 * Checks the temperature limits by make and mode, given as numbers or texts, and without a make.
 */
import { getTPRange } from './temperature-range';

it.each([
  [5, 4, [17, 28]],
  [5, '4', [17, 28]],
  ['5', 3, [18, 30]],
  [5, 8, [18, 30]],
  [5, 7, [18, 30]],
  [11, 4, [16, 30]],
  [undefined, 3, [12, 35]],
])('sets air conditioners of make %s in mode %s to %s °C', (brand, mode, [min, max]) => {
  expect(getTPRange(brand, mode)).toEqual({ min, max });
});
