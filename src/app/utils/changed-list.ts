import { isRecord } from './shape';

export type ListChange = 'add' | 'update' | 'delete';

/**
 * Lays what a gateway tells of one entry over its list: a new entry comes first, null takes one away.
 * The list itself stays as it was. Null when nothing has changed.
 */
export function changedList<T extends { id: string }>(
  list: readonly T[],
  id: string,
  told: Partial<T> | null,
): { list: T[]; change: ListChange } | null {
  const held = list.find((entry) => entry.id === id);
  if (!told)
    return held ? { list: list.filter((entry) => entry !== held), change: 'delete' } : null;
  if (!held) return { list: [{ ...told, id } as T, ...list], change: 'add' };
  const entry = { ...held, ...told, id };
  return { list: list.map((other) => (other === held ? entry : other)), change: 'update' };
}

/** The entries of what a gateway tells of a list; null for those that are gone. Anything else says nothing. */
export const toldEntries = <T>(told: unknown): [id: string, entry: Partial<T> | null][] =>
  isRecord(told)
    ? (Object.entries(told).filter(([, entry]) => entry === null || isRecord(entry)) as [
        string,
        Partial<T> | null,
      ][])
    : [];

/** What a gateway tells of a whole list. Empty entries are of things that are gone. */
export const toldRecords = <T extends { id: string }>(told: unknown): T[] =>
  toldEntries<T>(told)
    .filter(([, entry]) => entry && Object.keys(entry).length)
    .map(
      ([key, entry]) => ({ ...entry, id: typeof entry!.id === 'string' ? entry!.id : key }) as T,
    );
