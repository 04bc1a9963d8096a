/*
 * Checks airScore() at and around its limits, and that a missing reading keeps the score below
 * 100.
 */
import { expect, it } from 'vitest';
import { airScore } from './air-score';

it.each([
  [800, 74, 100],
  [801, 0, 80],
  [1000, 74, 55],
  [500, 75, 55],
  [1999, 149, 45],
  [2000, 149, 30],
  [500, 150, 30],
  [2000, 150, 15],
  [500, undefined, 80],
  [undefined, 75, 55],
])('scores air of %s ppm CO2 and %s µg/m³ of dust as %i', (co2, dust, score) => {
  expect(airScore(co2, dust)).toBe(score);
});
