export interface KeyPlace {
  x: number;
  y: number;
}

/** The direction of the first key on a round face, in degrees from the right; the others follow counter-clockwise. */
const FIRST_KEY: Partial<Record<number, number>> = { 2: 0, 4: 90, 6: 210 };
/** How far the keys lie from the middle of a round face. */
const RADIUS = 32;

export const isRound = (type: string): boolean => type.startsWith('Scene');

/** The middle of each key, in percent of the device's face from its upper left corner. */
export function keyPlaces(type: string, count: number): KeyPlace[] {
  return Array.from({ length: count }, (_, index) => {
    if (isRound(type)) {
      const angle = (((FIRST_KEY[count] ?? 90) + (360 / count) * index) * Math.PI) / 180;
      return { x: 50 + RADIUS * Math.cos(angle), y: 50 - RADIUS * Math.sin(angle) };
    }
    // Column by column from the left, the lower key first.
    const column = Math.floor(index / 2);
    return { x: ((column + 0.5) * 100) / Math.ceil(count / 2), y: index % 2 ? 25 : 75 };
  });
}
