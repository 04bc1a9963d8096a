/** How a room sees the land of the default picture. */
export interface RoomLook {
  /** Which colours: 0 to 7. */
  hour: number;
  /** Which stretch of the land, in percent of its length. */
  cut: number;
  /** Where the sun or the moon stands, in percent of the width. */
  sun: number;
}

const HOURS = 8;
const CUTS = 7;
const SUNS = [28, 50, 72];
/** A row of the overview: the room above is the third before. */
const NEIGHBOURS = 3;

/** The look follows from the room's id, but is never the hour or the land of the rooms just before it. */
export function roomLooks(ids: readonly string[]): Map<string, RoomLook> {
  const hours: number[] = [];
  const cuts: number[] = [];
  return new Map(
    ids.map((id) => {
      const hash = hashOf(id);
      const hour = take(hours, hash >>> 5, HOURS);
      const cut = take(cuts, hash >>> 12, CUTS) * 16;
      return [id, { hour, cut, sun: SUNS[(hash >>> 16) % SUNS.length] }];
    }),
  );
}

function take(taken: number[], wish: number, count: number): number {
  let choice = wish % count;
  while (taken.slice(-NEIGHBOURS).includes(choice)) choice = (choice + 3) % count;
  taken.push(choice);
  return choice;
}

/** FNV-1a */
function hashOf(text: string): number {
  let hash = 0x811c9dc5;
  for (const sign of text) hash = Math.imul(hash ^ sign.charCodeAt(0), 0x01000193) >>> 0;
  return hash;
}
