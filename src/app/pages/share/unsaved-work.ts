import { DestroyRef, inject } from '@angular/core';
import { WayOut, type Work } from '../../service/navigator/way-out';

/**
 * What an editor's user has changed and not saved: every way out asks for it. `onBack` of the page is then
 * `this.unsaved.leave(() => super.onBack())`.
 */
export class UnsavedWork {
  private readonly wayOut = inject(WayOut);

  constructor(private readonly work: Work) {
    inject(DestroyRef).onDestroy(this.wayOut.watch(work));
  }

  isChanged(): boolean {
    return this.work.isChanged();
  }

  leave(go: () => void): void {
    if (this.work.isChanged()) this.wayOut.ask(this.work, go);
    else go();
  }
}
