/*
 * Pins how end times cross between UTC, the phone's clock and UTC+8. The phone's zone is set
 * through TZ before any date is read, and put back after each test.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { east8Text, getExpiryDate, latestEnd, partsOf } from './end-times';

const WORDS: Record<string, string> = { expire_date_to: 'Until', year: '-', month: '-', day: '' };
const texts = { get: (key: string) => WORDS[key.replace('device.lock_panel.', '')] };

afterEach(() => vi.unstubAllEnvs());

describe('the end of a temporary password', () => {
  // The valid rows all pass midnight, so the date must move along with the hour. Without seconds
  // the sixth number is undefined and the date invalid, which gives an empty line.
  it.each([
    ['Asia/Shanghai', '2025-12-31 20:05:00', 'Until 2026-01-01 04:05'],
    ['Europe/Berlin', '2024/02/28 23:30:00', 'Until 2024-02-29 00:30'],
    ['Asia/Kolkata', '2025-02-28 18:45:00', 'Until 2025-03-01 00:15'],
    ['Asia/Shanghai', '2025-02-28 18:45', ''],
    ['Asia/Shanghai', '', ''],
  ])('in %s, "%s" reads "%s"', (zone, end, line) => {
    vi.stubEnv('TZ', zone);
    expect(getExpiryDate(end, texts)).toBe(line);
  });

  // Berlin is at UTC+1 on this day: 23:00 there is 22:00 UTC, and 06:00 of the next day at UTC+8.
  it.each([
    ['Asia/Shanghai', '2024-03-05T23:00:00+08:00'],
    ['Europe/Berlin', '2024-03-06T06:00:00+08:00'],
    ['Asia/Kolkata', '2024-03-06T01:30:00+08:00'],
  ])('at 23:00 in %s is %s for the platform', (zone, text) => {
    vi.stubEnv('TZ', zone);
    expect(east8Text(new Date(2024, 2, 5, 23))).toBe(text);
  });

  it('lies on 1 March at the latest, seen from 29 February', () => {
    expect(partsOf(latestEnd(new Date(2024, 1, 29, 10))).slice(0, 3)).toEqual(['2025', '03', '01']);
  });
});
