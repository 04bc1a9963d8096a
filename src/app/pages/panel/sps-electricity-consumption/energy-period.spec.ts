/*
 * Checks the table of periods on fixed dates, then what becomes of the cloud's text of figures as
 * a list of bars.
 */
import { ENERGY_PERIODS, energyBars } from './energy-period';

/**
 * Relies on the order of the table.
 */
const [week, month, year] = ENERGY_PERIODS;

describe('the periods of the energy chart', () => {
  it.each([
    ['a week across New Year', week, '2026-01-02', 7, '12.27', '01.02'],
    ['a month across the end of winter', month, '2026-03-10', 30, '02.09', '03.10'],
    ['a year on the last day of a long month', year, '2026-03-31', 12, '2025.04', '2026.03'],
  ])('names each step of %s', (_, period, today, count, first, last) => {
    // A time without a zone is read as local, so the expected days hold wherever the tests run.
    const labels = period.labels(new Date(`${today}T21:40`));
    // A month named twice would make the set smaller: one month back from 31 March is 31 February,
    // which `Date` turns into a day of March.
    expect(new Set(labels).size).toBe(count);
    expect([labels[0], labels.at(-1)]).toEqual([first, last]);
  });

  it('asks by the phone’s own calendar, whatever the hour', () => {
    const justAfterMidnight = new Date('2026-03-07T00:10');
    expect(ENERGY_PERIODS.map(({ query }) => query(justAfterMidnight))).toEqual([
      { startDate: '2026-03-01', endDate: '2026-03-07' },
      { date: '2026-03' },
      { date: '2026' },
    ]);
  });
});

it.each([
  ['watt-hours as kilowatt-hours', '[1500, 0, 149]', [1.5, 0, 0.149]],
  ['nothing for a reading below zero', '[-1, 1000]', [0, 1]],
  ['no bars without figures', '[-1]', []],
  ['further figures without a name', '[1000, 1000, 1000, 1000]', [1, 1, 1, 1]],
  ['nothing that is no list', '{"0": 1500}', undefined],
  ['nothing for an empty text', '', undefined],
])('reads %s', (_, figures, energy) => {
  // Where there are four figures, the last finds no name here, but keeps its energy.
  const bars = energyBars(figures, ['03.05', '03.06', '03.07']);
  expect(bars?.map((bar) => bar.energy)).toEqual(energy);
});
