import type { RoomRecord } from '../model/home';

/** What a list has of one room. */
export interface RoomGroup<Entry> {
  id: string;
  title: string;
  entries: Entry[];
}

type Room = Pick<RoomRecord, 'id' | 'name' | 'devlists'>;

/**
 * Devices, channels or parts by room, both in the home's order. Rooms without any are left out, and so is
 * what lies in no room.
 * @param titleOf takes a room's stored name
 */
export function groupByRoom<Entry extends { id: string }>(
  entries: readonly Entry[],
  rooms: readonly Room[],
  titleOf: (name: string) => string,
): RoomGroup<Entry>[] {
  const byId = new Map<string, Entry[]>();
  for (const entry of entries) byId.set(entry.id, [...(byId.get(entry.id) ?? []), entry]);
  return rooms
    .map(({ id, name, devlists }) => ({
      id,
      title: titleOf(name),
      entries: [...new Set(devlists)].flatMap((device) => byId.get(device) ?? []),
    }))
    .filter((room) => room.entries.length);
}

/** The same, and after the rooms what lies in none of them, as room "0". */
export function groupAllByRoom<Entry extends { id: string }>(
  entries: readonly Entry[],
  rooms: readonly Room[],
  titleOf: (name: string) => string,
  titleOfRest: string,
): RoomGroup<Entry>[] {
  const placed = new Set(rooms.flatMap(({ devlists }) => devlists));
  const rest = entries.filter(({ id }) => !placed.has(id));
  return [
    ...groupByRoom(entries, rooms, titleOf),
    ...(rest.length ? [{ id: '0', title: titleOfRest, entries: rest }] : []),
  ];
}
