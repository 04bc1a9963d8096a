import { type Injector, effect, untracked } from '@angular/core';

/** Does the work now, or as soon as the live condition holds. */
export function once(injector: Injector, isSo: () => boolean, work: () => void): void {
  if (untracked(isSo)) return work();
  const waiting = effect(
    () => {
      if (!isSo()) return;
      waiting.destroy();
      untracked(work);
    },
    { injector },
  );
}
