import { type WritableSignal, signal } from '@angular/core';

/**
 * Makes state live that isn't held in a signal: its readers `track`, its writers `tell`, and a `computed`
 * or a template that has asked one of the readers follows.
 */
export class Changes {
  private readonly count = signal(0);

  track(): void {
    this.count();
  }

  tell(): void {
    this.count.update((count) => count + 1);
  }
}

/** The same for many things of a kind: who has asked for one doesn't hear of the others. */
export class ChangesByKey {
  private readonly changes = new Map<string, Changes>();

  track(key: string): void {
    let changes = this.changes.get(key);
    if (!changes) this.changes.set(key, (changes = new Changes()));
    changes.track();
  }

  tell(key: string): void {
    this.changes.get(key)?.tell();
  }
}

/** Puts a signal behind each of these fields. They are read and assigned as before, but never changed in place. */
export function makeLive<T extends object>(owner: T, fields: readonly (keyof T)[]): void {
  for (const field of fields) {
    const value: WritableSignal<unknown> = signal(owner[field]);
    Object.defineProperty(owner, field, { get: () => value(), set: value.set, enumerable: true });
  }
}
