import { type Signal, computed, effect, linkedSignal } from '@angular/core';

/**
 * How many entries of a long list to draw: some more in each frame, so that none waits. It only grows, so a
 * list that is made anew stays where it was scrolled to. Needs an injection context.
 * @param which starts it anew, for another list in the same place
 */
export function frameByFrame(
  length: () => number,
  perFrame: number,
  which: () => unknown = () => undefined,
): Signal<number> {
  const limit = linkedSignal({ source: which, computation: () => perFrame });
  effect((onCleanup) => {
    if (limit() >= length()) return;
    const frame = requestAnimationFrame(() => limit.update((count) => count + perFrame));
    onCleanup(() => cancelAnimationFrame(frame));
  });
  return limit;
}

/** The same for a list in groups: those of their entries that are drawn so far. */
export function groupsByFrame<Group extends { entries: readonly unknown[] }>(
  groups: () => readonly Group[],
  perFrame: number,
): Signal<Group[]> {
  const limit = frameByFrame(
    () => groups().reduce((sum, { entries }) => sum + entries.length, 0),
    perFrame,
  );
  return computed(() => {
    let left = limit();
    return groups().flatMap((group) => {
      const entries = group.entries.slice(0, left);
      left -= entries.length;
      return entries.length ? [{ ...group, entries }] : [];
    });
  });
}
