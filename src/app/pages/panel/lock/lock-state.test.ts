/*
 * Checks the pure functions that turn a lock's record, or the platform's answer, into words for
 * battery and door. Each table row is one record with its expected result, and times are passed
 * in, so no clock is involved.
 */
import type { DeviceRecord } from '../../../service/model/device';
import { batteryOf, canUnlock, doorStatusOf, toldByPlatform } from './lock-state';

const LOCKS = {
  K241: { type: 'Lock_K241', model: 'K241' },
  M133: { type: 'Lock', model: 'M133' },
  video: { type: 'Lock_K481', model: 'K481' },
  platform: { type: 'Lock_K591', model: 'K591' },
  unknown: { type: 'Lock' },
} as const;
/**
 * The extra members come last, so a row can override or add to the base record.
 */
const lock = (name: keyof typeof LOCKS, more: object): DeviceRecord => ({
  id: 'L',
  ...LOCKS[name],
  ...more,
});

describe('what a lock says of itself', () => {
  // Rows sit on the edges of each family: 10 is low and 11 middle for video, while the platform
  // still calls 20 low.
  it.each([
    ['K241', 20, 'middle'],
    ['K241', '70', 'middle'],
    ['M133', 29, 'low'],
    ['video', 10, 'low'],
    ['video', 11, 'middle'],
    ['video', 70, 'high'],
    ['platform', 20, 'low'],
    ['video', undefined, undefined],
    ['unknown', 90, undefined],
  ] as const)('the battery of %s at %s is %s', (name, battery, word) => {
    expect(batteryOf(lock(name, { battery }))).toBe(word);
  });

  // A sleep that crosses midnight: 01:00 is minute 60 and still inside, 01:01 is minute 61 and
  // outside.
  const asleep = { alive: 0, doorState: 1, Sleep: 1, startTime: '23:00', endTime: '01:00' };

  it.each([
    ['M133', { doorState: 1 }, '12:00', 'locked'],
    ['video', { doorState: '1' }, '12:00', 'locked_remote'],
    ['video', { doorState: 0 }, '12:00', 'unlocked'],
    ['video', { doorState: 2 }, '12:00', 'half_open'],
    ['video', { doorState: 3 }, '12:00', 'door_unknown'],
    ['M133', {}, '12:00', 'door_unknown'],
    ['video', asleep, '23:00', 'sleep'],
    ['video', asleep, '01:00', 'sleep'],
    ['video', asleep, '01:01', 'offline'],
    ['video', { ...asleep, Sleep: 0 }, '00:30', 'offline'],
    ['video', { ...asleep, endTime: undefined }, '23:30', 'offline'],
  ] as const)('the door of %s with %j at %s is %s', (name, record, time, status) => {
    // The Z matters, since the hours of sleep are compared in UTC.
    expect(doorStatusOf(lock(name, record), new Date(`2026-05-16T${time}Z`))).toBe(status);
  });

  // Offline, the door keeps its earlier state; an unreadable battery word keeps the earlier 33.
  it.each([
    [{ isOnline: true, battery: 'medium', doorState: true }, [1, 50, 0]],
    [{ isOnline: true, battery: '64', doorState: false }, [1, 64, 1]],
    [{ isOnline: false, battery: 'odd', doorState: true }, [0, 33, 1]],
  ])('the platform’s %j', (info, [alive, battery, doorState]) => {
    const told = toldByPlatform(info, { battery: 33, doorState: 1 });
    expect(told).toEqual({ alive, battery, doorState });
  });

  // An unnamed door becomes -1, which has no status but may still be opened.
  it.each([
    [false, 'locked_remote', true],
    [true, 'unlocked', false],
    [undefined, 'door_unknown', true],
  ])('a door of the platform that is open: %s, is %s', (doorState, status, opens) => {
    const told = lock('platform', toldByPlatform({ isOnline: true, doorState }, { doorState: 1 }));
    expect([doorStatusOf(told, new Date()), canUnlock(told)]).toEqual([status, opens]);
  });
});
