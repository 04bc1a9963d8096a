import { describe, expect, it } from 'vitest';
import { forPlatform, forVideoLock, ofPlatform, ofVideoLock } from './sleep-period';

describe('the sleep of a lock', () => {
  it('is kept in UTC by the video lock', () => {
    const period = ofVideoLock({ Sleep: 1, startTime: '23:30', endTime: '06:00' });
    expect(period).toEqual({ on: true, start: '07:30', end: '14:00' });
    expect(forVideoLock({ ...period, start: '08:00' })).toEqual({
      Sleep: 1,
      startTime: '00:00',
      endTime: '06:00',
    });
  });

  it.each([
    [480, '22:00', '06:30'],
    [60, '05:00', '13:30'],
    [330, '00:30', '09:00'],
  ])('is kept by the platform on the clock of a phone %i minutes east', (zone, start, end) => {
    expect(ofPlatform({ status: true, time: '1600061E7f' }, zone)).toEqual({
      on: true,
      start,
      end,
    });
    expect(forPlatform({ on: true, start, end }, zone)).toBe('1600061e00');
  });

  it('is a night where a lock has no times', () => {
    for (const period of [ofVideoLock({}), ofPlatform({ time: 'none' }, 60)]) {
      expect(period).toEqual({ on: false, start: '22:00', end: '06:00' });
    }
  });
});
