import { isRecord } from '../../utils/shape';
import { type OnOdd, checkedDevice } from '../home/checked-device';
import type { ThingEntry, ThingShadow } from '../model/home';

type Told = Record<string, unknown>;

/**
 * The things of a home with each device checked; one that has no type is passed over.
 * `isComplete` is false then: the home has more than the app can show.
 */
export function checkedThings(
  told: ThingShadow,
  onOdd: OnOdd,
): { things: ThingShadow; isComplete: boolean } {
  let isComplete = true;

  const check = (id: string, record: Told): Told =>
    checkedDevice(record, (member) => onOdd(`${id} ${member}`));

  const typed = (id: string, record: Told): Told | undefined => {
    const device = check(id, record);
    if (device['type']) return device;
    // An empty entry is that of a device that is gone.
    if (Object.keys(record).length) {
      isComplete = false;
      onOdd(id);
    }
    return undefined;
  };

  const listed = (id: string, entry: Told): Told | undefined => {
    if (!isRecord(entry['reported'])) return typed(id, entry);
    const reported = typed(id, entry['reported']);
    return reported && { reported };
  };

  const thing = (id: string, entry: ThingEntry): ThingEntry => ({
    ...entry,
    gateway: entry.gateway && typed(id, entry.gateway),
    socket: entry.socket && typed(id, entry.socket),
    lock: entry.lock && check(id, entry.lock),
    devices: entry.devices && each(entry.devices, listed),
    subgateway: entry.subgateway && each(entry.subgateway, check),
  });

  return { things: each(told, thing), isComplete };
}

function each<T>(
  entries: Record<string, T>,
  read: (id: string, entry: T) => T | undefined,
): Record<string, T> {
  const checked = Object.entries(entries).map(([id, entry]) => [id, read(id, entry)]);
  return Object.fromEntries(checked.filter(([, entry]) => entry));
}
