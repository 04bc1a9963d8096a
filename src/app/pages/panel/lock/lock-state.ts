import type { TuyaLockInfo } from '../../../platform/tuya';
import { isK251Lock, isK481Lock, isM133Lock, isTuyaLock } from '../../../service/device/type-lists';
import { isClockTime, minutesOf } from '../../../service/intelligent/clock-time';
import type { DeviceRecord } from '../../../service/model/device';
import { numberOf } from '../../../utils/number-of';

type Lock = Readonly<DeviceRecord>;

/** Named like their texts. */
export type Battery = 'low' | 'middle' | 'high';
export type DoorStatus =
  'offline' | 'sleep' | 'unlocked' | 'locked' | 'locked_remote' | 'half_open' | 'door_unknown';

/** The first that a lock belongs to says from which percentage on its battery is called so. */
const FAMILIES = [
  { name: 'K251', has: isK251Lock, middle: 20, high: 75 },
  { name: 'M133', has: isM133Lock, middle: 30, high: 70 },
  { name: 'video', has: isK481Lock, middle: 11, high: 70 },
  { name: 'platform', has: ({ type }: Lock) => isTuyaLock(type), middle: 21, high: 70 },
] as const;

const BATTERY_WORDS = new Map(Object.entries({ high: 80, medium: 50, low: 18, poweroff: 0 }));

export const UNLOCKED = 0;
const LOCKED = 1;
/** The platform has answered, and left the door out. */
const UNTOLD = -1;
const DOOR_STATES: readonly DoorStatus[] = ['unlocked', 'locked', 'half_open'];

/** Their places in the list of lock manuals. */
const MANUALS: Partial<Record<string, number>> = {
  Lock_M137: 3,
  Lock_K251H_K251P: 4,
  Lock_K241N_K251H_K265H: 4,
  Lock_K241NP_K251P_K265P: 4,
  Lock_K591: 5,
};

export const familyOf = (lock: Lock) => FAMILIES.find(({ has }) => has(lock));

export const manualOf = ({ type }: Lock): number => MANUALS[type] ?? 0;

/** It has no camera, and opens from afar only when it has asked itself. */
export const isM137 = ({ type }: Lock): boolean => type === 'Lock_M137';

/** The others don't tell how their door stands. */
export const tellsDoor = (lock: Lock): boolean => !isK251Lock(lock) && !isM137(lock);

/** Has a camera, and opens at a tap. */
export const isRemoteLock = (lock: Lock): boolean =>
  tellsDoor(lock) && ['video', 'platform'].includes(familyOf(lock)?.name ?? '');

export function batteryOf(lock: Lock): Battery | undefined {
  const family = familyOf(lock);
  const level = numberOf(lock.battery);
  if (!family || level === undefined) return undefined;
  return level >= family.high ? 'high' : level >= family.middle ? 'middle' : 'low';
}

export function doorStatusOf(lock: Lock, now: Date): DoorStatus {
  if (lock.alive === 0) return isAsleep(lock, now) ? 'sleep' : 'offline';
  const status = DOOR_STATES[numberOf(lock.doorState) ?? -1] ?? 'door_unknown';
  return status === 'locked' && isRemoteLock(lock) ? 'locked_remote' : status;
}

/** Also while it is offline: it may only be asleep. */
export const canUnlock = (lock: Lock): boolean =>
  isRemoteLock(lock) && [LOCKED, UNTOLD].some((state) => state === numberOf(lock.doorState));

/** What the platform says of a lock, in the words of a record. */
export function toldByPlatform(info: TuyaLockInfo, before: Partial<Lock>): Partial<Lock> {
  const word = String(info.battery);
  const isOpen = info.doorState ?? undefined;
  const doorState = isOpen === undefined ? UNTOLD : isOpen ? UNLOCKED : LOCKED;
  return {
    alive: info.isOnline ? 1 : 0,
    battery: /^\d+$/.test(word) ? Number(word) : (BATTERY_WORDS.get(word) ?? before.battery),
    doorState: info.isOnline ? doorState : before.doorState,
  };
}

/** The hours of sleep are in UTC, and both their ends belong to them. */
function isAsleep({ Sleep, startTime, endTime }: Lock, now: Date): boolean {
  if (!Number(Sleep) || !isClockTime(startTime) || !isClockTime(endTime)) return false;
  const [start, end] = [minutesOf(startTime), minutesOf(endTime)];
  const minute = now.getUTCHours() * 60 + now.getUTCMinutes();
  return start <= end ? start <= minute && minute <= end : minute >= start || minute <= end;
}
