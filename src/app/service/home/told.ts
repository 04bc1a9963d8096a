import { signal } from '@angular/core';

/** When the cloud itself has told all of something, and of which home. Live. */
export class Told {
  private readonly last = signal<{ homeId: string; at: number } | undefined>(undefined);
  private readonly count = signal(0);

  /** How often, in all. */
  readonly times = this.count.asReadonly();

  note(homeId: string): void {
    this.last.set({ homeId, at: Date.now() });
    this.count.update((count) => count + 1);
  }

  /** What is held now is no more what the cloud has told. */
  forget(): void {
    this.last.set(undefined);
  }

  isOf(homeId: string): boolean {
    return this.last()?.homeId === homeId;
  }

  isNewerThan(ms: number, homeId: string): boolean {
    const last = this.last();
    return last?.homeId === homeId && Date.now() - last.at < ms;
  }
}
