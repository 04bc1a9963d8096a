/*
 * Checks how the keys step a unit's mode, fan and louvre, and which word names the value reached.
 * A row is a chain: in [3, 4, 1] the inputs 3 and 4 must give 4 and 1, and the last value is only
 * a result. UNITS supplies the type and model id by which the functions choose their order.
 */
import { describe, expect, it } from 'vitest';
import { deflectorText, fanText, nextDeflector, nextFanMode, nextWorkMode } from './thermostat';

const UNITS = {
  generic: { type: 'AirCondition' },
  own: { type: 'VeltaAirCondition' },
  wired: { type: 'VeltaAirCondition', modelId: '_TZE200_rpk52nw5' },
  fanCoil: { type: 'VeltaAirCondition', modelId: '_TZE284_ksubawat_02' },
  genericAir: { type: 'FreshAir' },
  ownAir: { type: 'VeltaFreshAir' },
  airPart: { type: 'VeltaFreshAir', modelId: '_TZE284_ksubawat_05' },
} as const;

/** What each value of a row of taps leads to is the next one. */
const expectRow = (row: readonly number[], next: (value: number) => number | undefined) =>
  expect(row.slice(0, -1).map((value) => next(value))).toEqual(row.slice(1));

describe('the keys of a thermostat', () => {
  // A mode outside the order is handled in two ways: 1 on the generic unit leads to the first
  // entry, 3, while 5 on the own unit stays 5.
  it.each([
    ['generic', [1, 3, 4, 7, 8, 3]],
    ['wired', [8, 3]],
    ['own', [1, 3, 4, 7, 8, 1]],
    ['own', [5, 5]],
  ] as const)('take the mode of a %s unit through %j', (unit, row) =>
    expectRow(row, (mode) => nextWorkMode(UNITS[unit], mode)),
  );

  // The word belongs to the last value of the row. For airPart, 1 is outside the 0 and 2 it
  // switches between, so it stays and reads as unknown.
  it.each([
    ['generic', [0, 1, 2, 3, 5, 1], 'low'],
    ['wired', [3, 5], 'auto'],
    ['own', [4, 5, 0, 1], 'tier_1'],
    ['fanCoil', [0, 1, 2, 3, 1], 'tier_1'],
    ['genericAir', [0, 1, 2, 1], 'low'],
    ['ownAir', [1, 2, 0, 1], 'middle'],
    ['airPart', [0, 2, 0], 'low'],
    ['airPart', [1, 1], 'unknown'],
  ] as const)('take the fan of a %s unit through %j, to "%s"', (unit, row, word) => {
    expectRow(row, (fan) => nextFanMode(UNITS[unit], fan));
    expect(fanText(UNITS[unit], row.at(-1))).toBe(`scene_panel.${word}`);
  });

  // With no mode told, the own unit counts as cooling, 3, and moves on to 4; the other two start
  // their order at 3.
  it.each([
    ['generic', [3, 1, 1]],
    ['wired', [3, 1, 0]],
    ['own', [4, 0, 0]],
  ] as const)('work on a %s unit that has told nothing yet', (unit, expected) => {
    const first = [nextWorkMode, nextFanMode, nextDeflector].map((next) =>
      next(UNITS[unit], undefined),
    );
    expect(first).toEqual(expected);
  });

  // The count comes as text: with '3', speed 3 wraps to 0, where the default of 5 would give 4.
  it('know how many speeds a unit has', () =>
    expectRow([2, 3, 0], (fan) => nextFanMode(UNITS.own, fan, '3')));

  it.each([
    ['generic', [3, 4, 1], 'swing'],
    ['own', [6, 7, 0], 'auto'],
    ['own', [4, 5], 'pos_5'],
  ] as const)('take the louvre of a %s unit through %j, to "%s"', (unit, row, word) => {
    expectRow(row, (position) => nextDeflector(UNITS[unit], position));
    expect(deflectorText(UNITS[unit], row.at(-1))).toBe(`scene_panel.${word}`);
  });
});
