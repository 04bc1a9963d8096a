import { DEFAULT_ROOM_IMAGE, type RoomRecord } from '../../../service/model/home';
import type { HomeSettings } from '../../../service/model/user-settings';

/** What the dashboard can show: a room, or one of the entries below. */
export interface RoomEntry extends Readonly<RoomRecord> {
  /** 0 when the home page leaves it out. */
  active: 0 | 1;
}

export const ALL_DEVICES = '-1';

export const FAVOURITES: RoomEntry = {
  id: '-2',
  name: 'common_device',
  devlists: [],
  image: DEFAULT_ROOM_IMAGE,
  active: 1,
};

type Room = Readonly<RoomRecord>;

interface Shown {
  rooms: readonly Room[];
  /** The devices that are in no room, if there are any. */
  noRoom?: Room;
  order: NonNullable<HomeSettings['roomOrder']>;
  hidden: readonly string[];
}

/** The rooms in the user's order, those that he hasn't ordered last. */
export function roomEntries({ rooms, noRoom, order, hidden }: Shown): RoomEntry[] {
  const byId = new Map(rooms.map((room) => [room.id, room]));
  const ordered = new Set([
    ...order.flatMap(([, ids]) => ids).flatMap((id) => byId.get(id) ?? []),
    ...rooms,
  ]);
  return [...(noRoom ? [noRoom] : []), ...ordered].map((room) => ({
    ...room,
    active: hidden.includes(room.id) ? 0 : 1,
  }));
}

/** What the home page offers: everything first, then the entry that the user starts with. */
export function homeEntries(shown: Shown & { all: Room; first: string }): RoomEntry[] {
  const entries = roomEntries(shown).filter(({ active }) => active);
  const isFirst = ({ id }: RoomEntry) => id === shown.first;
  return [
    { ...shown.all, active: 1 },
    ...entries.filter(isFirst),
    ...entries.filter((entry) => !isFirst(entry)),
  ];
}
