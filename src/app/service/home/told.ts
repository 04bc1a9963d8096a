import { signal } from '@angular/core';
import { Subject } from 'rxjs';

/** When the cloud itself has told all of something, and of which home. Live. */
export class Told {
  private readonly last = signal<{ homeId: string; at: number } | undefined>(undefined);

  readonly news = new Subject<true>();

  note(homeId: string): void {
    this.last.set({ homeId, at: Date.now() });
    this.news.next(true);
  }

  /** What is held now is no more what the cloud has told. */
  forget(): void {
    this.last.set(undefined);
  }

  /** 0 for never. */
  at(homeId: string): number {
    const last = this.last();
    if (last?.homeId !== homeId) return 0;
    // The phone's clock was set back: nobody knows how long ago that was.
    return last.at > Date.now() ? 1 : last.at;
  }
}
