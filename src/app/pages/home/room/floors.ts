import type { Floor } from '../../../service/model/home';
import type { HomeSettings } from '../../../service/model/user-settings';

export type RoomTile = Omit<Floor['rooms'][number], 'active'> & {
  /** 0 when the home page leaves the room out. */
  active: 0 | 1;
};

export interface RoomFloor {
  name: string;
  rooms: readonly RoomTile[];
}

/**
 * The rooms of each floor in the user's order, hidden ones last. A floor that he hasn't ordered stays as
 * it is; so do all after a change of language, since orders are kept under the floor's name.
 */
export function arrangeFloors(
  floors: readonly Floor[],
  order: NonNullable<HomeSettings['roomOrder']>,
  hidden: readonly string[],
): RoomFloor[] {
  return floors.map(({ name, rooms }) => {
    const tiles = rooms.map((room): RoomTile => ({
      ...room,
      active: hidden.includes(room.id) ? 0 : 1,
    }));
    const ids = order.find(([floor]) => floor === name)?.[1] ?? [];
    const rank = ({ id }: RoomTile) => (ids.includes(id) ? ids.indexOf(id) : ids.length);
    if (ids.length) tiles.sort((a, b) => b.active - a.active || rank(a) - rank(b));
    return { name, rooms: tiles };
  });
}
