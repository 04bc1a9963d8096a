/** How a room sees the land of the default picture. */
export interface RoomLook {
  /** Which colours: 0 to 7. */
  hour: number;
  /** Which stretch of the land, in percent of its length. */
  cut: number;
  /** Where the sun or the moon stands, in percent of the width. */
  sun: number;
}
/** By room id. */
export type RoomLooks = Readonly<Partial<Record<string, RoomLook>>>;

const HOURS = 8;
const CUTS = 7;
const CUT = 16;
const SUNS = [28, 50, 72];
/** A row of the overview: the room above is the third before. */
const NEIGHBOURS = 3;

/**
 * People find a room by its picture, so it keeps the look that it was given. That follows from its id, but is
 * never the hour or the land of the rooms beside it.
 */
export function roomLooks(ids: readonly string[], given: RoomLooks = {}): RoomLooks {
  const looks = new Map<string, RoomLook>();
  ids.forEach((id, place) => {
    const near = ids
      .slice(Math.max(0, place - NEIGHBOURS), place + NEIGHBOURS + 1)
      .flatMap((other) => looks.get(other) ?? given[other] ?? []);
    looks.set(id, given[id] ?? newLook(hashOf(id), near));
  });
  return Object.fromEntries(looks);
}

function newLook(hash: number, near: readonly RoomLook[]): RoomLook {
  const hours = near.map(({ hour }) => hour);
  const cuts = near.map(({ cut }) => cut / CUT);
  return {
    hour: untaken(hours, hash >>> 5, HOURS),
    cut: untaken(cuts, hash >>> 12, CUTS) * CUT,
    sun: SUNS[(hash >>> 16) % SUNS.length],
  };
}

function untaken(taken: readonly number[], wish: number, count: number): number {
  let choice = wish % count;
  while (taken.includes(choice)) choice = (choice + 3) % count;
  return choice;
}

/** FNV-1a */
function hashOf(text: string): number {
  let hash = 0x811c9dc5;
  for (const sign of text) hash = Math.imul(hash ^ sign.charCodeAt(0), 0x01000193) >>> 0;
  return hash;
}
