/*
 * Checks the bounds asked of the cloud and the days offered, in a fixed zone because a chosen day
 * is written in UTC: its midnight becomes 16:00 of the day before.
 */
import { cloudBounds, daysToChoose } from './history-days';

describe('the days of a lock’s history, in China', () => {
  beforeAll(() => vi.stubEnv('TZ', 'Asia/Shanghai'));
  afterAll(() => vi.unstubAllEnvs());

  it.each([
    ['2026-05-20', '2026-05-21T10:00', ['2026-05-19 16:00:00', '2026-05-20 15:59:59']],
    [undefined, '2026-05-30T10:00', ['2026-03-03 10:00:00', '2026-05-31 10:00:00']],
    [undefined, '2027-01-14T23:59', ['2026-10-15 23:59:00', '2027-01-15 23:59:00']],
  ])('asks the cloud for %s at %s', (day, now, bounds) => {
    expect(cloudBounds(day, new Date(now))).toEqual(bounds);
  });

  it('offers three months', () => {
    // Three months before 31 May would be 31 February, which `Date` carries over to 3 March.
    const days = daysToChoose(new Date('2026-05-31T00:30'));
    expect([days[0], days.at(-1)]).toEqual(['2026-05-31', '2026-03-03']);
  });
});
