import { type Signal, computed, effect, signal, untracked } from '@angular/core';

/**
 * True for a moment after something else is shown. A finger that comes down then was meant for what stood there
 * before. Needs an injection context.
 * @param shown undefined while nothing is shown
 */
export function justChanged(shown: () => unknown, ms: number): Signal<boolean> {
  const isNew = signal(false);
  const current = computed(shown);
  let before = untracked(current);
  effect((onCleanup) => {
    const now = current();
    if (now === before) return;
    before = now;
    isNew.set(true);
    const settled = setTimeout(() => isNew.set(false), ms);
    onCleanup(() => clearTimeout(settled));
  });
  return isNew.asReadonly();
}
