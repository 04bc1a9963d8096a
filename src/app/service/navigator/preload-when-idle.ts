import { Injectable } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import { type Observable, concatMap, from } from 'rxjs';

/** Loads the other areas once the first page has painted, so that a first visit never waits. */
@Injectable({ providedIn: 'root' })
export class PreloadWhenIdle implements PreloadingStrategy {
  private painted?: Promise<void>;

  /** The router asks for the first time when the first page is being put up. */
  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    this.painted ??= firstPaint();
    return from(this.painted).pipe(concatMap(load));
  }
}

const firstPaint = () =>
  new Promise<void>((resolve) => {
    // Safari has no idle callback.
    const whenIdle = globalThis.requestIdleCallback ?? setTimeout;
    requestAnimationFrame(() => requestAnimationFrame(() => whenIdle(() => resolve())));
  });
