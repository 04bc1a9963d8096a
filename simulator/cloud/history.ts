import { createHash } from 'node:crypto';

const HOUR = 60 * 60 * 1000;

export interface PastEvent {
  /** Milliseconds since the epoch. */
  time: number;
  /** From 0 to 1, always the same for this event: what happened. */
  dice: number;
}

/** A past for a thing that has only just been made: one event in each period, newest first. */
export function pastEvents(id: string, everyHours: number, count: number): PastEvent[] {
  const period = everyHours * HOUR;
  const last = Math.floor(Date.now() / period) - 1;
  return Array.from({ length: count }, (_, index) => {
    const number = last - index;
    return { time: Math.floor((number + chance(id, number)) * period), dice: chance(number, id) };
  });
}

/** From 0 to 1, the same for the same seed. */
export function chance(...seed: unknown[]): number {
  return createHash('md5').update(seed.join(' ')).digest().readUInt32BE() / 2 ** 32;
}

/** One page of a list, and the token that asks for the next one. */
export function page<Item>(
  items: Item[],
  token: string,
  size = 20,
): { result: Item[]; queryToken: string } {
  const start = Number(token) || 0;
  const end = start + size;
  return { result: items.slice(start, end), queryToken: end < items.length ? String(end) : '' };
}
