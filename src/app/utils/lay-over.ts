import { isEqual } from './is-equal';
import { isRecord } from './shape';

/** What tells the entries of a list apart. An entry without it makes the list one value, like the days of a week. */
export type KeyOf = (entry: unknown) => string | undefined;

export const ownKey: KeyOf = (entry) => {
  if (typeof entry === 'string') return entry;
  const key = isRecord(entry) ? (entry['id'] ?? entry['type']) : undefined;
  return key === undefined ? undefined : String(key);
};

/**
 * Lays what a user has changed, between `opened` and `now`, over the record as it has become in the meantime:
 * field by field, and entry by entry in lists. Where another has changed the same field, the user's holds.
 */
export function layOver<T>(opened: T, now: T, fresh: T, keyOf = ownKey): T {
  if (isEqual(opened, now)) return fresh;
  if (isEqual(opened, fresh)) return now;
  if (Array.isArray(opened) && Array.isArray(now) && Array.isArray(fresh)) {
    return (layListOver(opened, now, fresh, keyOf) ?? now) as T;
  }
  if (!isRecord(opened) || !isRecord(now) || !isRecord(fresh)) return now;
  const fields = [...new Set([...Object.keys(fresh), ...Object.keys(now)])]
    .map((name) => [name, layOver(opened[name], now[name], fresh[name], keyOf)] as const)
    .filter(([, value]) => value !== undefined);
  return Object.fromEntries(fields) as T;
}

function layListOver(opened: unknown[], now: unknown[], fresh: unknown[], keyOf: KeyOf) {
  const [was, is, told] = [opened, now, fresh].map((list) => byKey(list, keyOf));
  if (!was || !is || !told) return undefined;
  const isLeft = (key: string): boolean => {
    if (!is.has(key)) return !was.has(key);
    // What another has taken away stays away, unless the user has changed it.
    return told.has(key) || !was.has(key) || !isEqual(was.get(key), is.get(key));
  };
  const both = (one: Map<string, unknown>, other: Map<string, unknown>) =>
    [...one.keys()].filter((key) => other.has(key));
  const isSorted = !isEqual(both(was, is), both(is, was));
  const [first, second] = isSorted ? [is, told] : [told, is];
  return joined([...first.keys()], [...second.keys()])
    .filter(isLeft)
    .map((key) =>
      is.has(key) && told.has(key)
        ? layOver(was.get(key), is.get(key), told.get(key), keyOf)
        : (is.get(key) ?? told.get(key)),
    );
}

/** What only the second has keeps its place after its neighbour, and at the end if it stood there. */
function joined(first: readonly string[], second: readonly string[]): string[] {
  const all = [...first];
  const last = second.findLastIndex((key) => first.includes(key));
  let place = 0;
  second.forEach((key, at) => {
    const held = all.indexOf(key);
    if (held >= 0) {
      place = held + 1;
    } else if (at > last) {
      all.push(key);
    } else {
      while (place < all.length && !second.includes(all[place])) place++;
      all.splice(place++, 0, key);
    }
  });
  return all;
}

/** Entries with the same key are told apart by their order. */
function byKey(list: unknown[], keyOf: KeyOf): Map<string, unknown> | undefined {
  const entries = new Map<string, unknown>();
  for (const entry of list) {
    const key = keyOf(entry);
    if (key === undefined) return undefined;
    let number = 0;
    while (entries.has(`${key} ${number}`)) number++;
    entries.set(`${key} ${number}`, entry);
  }
  return entries;
}
