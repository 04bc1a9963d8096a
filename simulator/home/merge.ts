import type { Payload } from './records.ts';

export function isRecord(value: unknown): value is Payload {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** Lays a change over a record, key by key at every depth; null takes a key away. */
export function merge(target: Payload, change: Payload): void {
  for (const [key, value] of Object.entries(change)) {
    const held = target[key];
    if (value === null) delete target[key];
    else if (isRecord(value) && isRecord(held)) merge(held, value);
    else target[key] = structuredClone(value);
  }
}
