import { type Signal, computed, effect, linkedSignal } from '@angular/core';

/** So many rows with a picture and a name, a slow phone draws within a frame. */
const ROWS = 10;

/**
 * The entries of a long list that are drawn so far: some more in each frame, so that none waits. They only
 * grow in number, so a list that is made anew stays where it was scrolled to. Needs an injection context.
 * @param which starts it anew, for another list in the same place
 */
export function frameByFrame<Entry>(
  list: () => readonly Entry[],
  perFrame = ROWS,
  which?: () => unknown,
): Signal<readonly Entry[]> {
  const all = computed(list);
  const limit = limitByFrame(() => all().length, perFrame, which);
  return computed(() => all().slice(0, limit()));
}

/** The same for a list in groups. */
export function groupsByFrame<Group extends { entries: readonly unknown[] }>(
  groups: () => readonly Group[],
  perFrame: number,
): Signal<Group[]> {
  const all = computed(groups);
  const limit = limitByFrame(
    () => all().reduce((sum, { entries }) => sum + entries.length, 0),
    perFrame,
  );
  return computed(() => {
    let left = limit();
    return all().flatMap((group) => {
      const entries = group.entries.slice(0, left);
      left -= entries.length;
      return entries.length ? [{ ...group, entries }] : [];
    });
  });
}

/** It goes one ahead, so that a new entry pushes no other out for a frame. */
function limitByFrame(
  length: () => number,
  perFrame: number,
  which: () => unknown = () => undefined,
): Signal<number> {
  const limit = linkedSignal({ source: which, computation: () => perFrame });
  effect((onCleanup) => {
    if (limit() > length()) return;
    const frame = requestAnimationFrame(() => limit.update((count) => count + perFrame));
    onCleanup(() => cancelAnimationFrame(frame));
  });
  return limit;
}
