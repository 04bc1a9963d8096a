import { Injectable, inject } from '@angular/core';
import { NavigationEnd, type PreloadingStrategy, type Route, Router } from '@angular/router';
import { EMPTY, type Observable, concatMap, defer, filter, firstValueFrom } from 'rxjs';
import { idle, painted } from '../../utils/idle';

/** Settles once the first page is on the screen and the phone has time for other things. */
@Injectable({ providedIn: 'root' })
export class FirstPage {
  readonly painted = pagePainted().then(() => idle());
}

/**
 * Loads the other pages in the background, so that a first visit never waits: one in each idle moment, and
 * none while the welcome page needs the phone for the home. A route's `data.preload` says "first" or "never".
 */
@Injectable({ providedIn: 'root' })
export class PreloadWhenIdle implements PreloadingStrategy {
  private readonly firstPage = pagePainted();
  private lastTurn = pagePainted((url) => !url.startsWith('/welcome'));

  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    const when: unknown = route.data?.['preload'];
    if (when === 'never') return EMPTY;
    return defer(() => {
      if (when === 'first') return this.firstPage;
      return (this.lastTurn = this.lastTurn.then(() => idle()));
    }).pipe(concatMap(load));
  }
}

async function pagePainted(isMeant: (url: string) => boolean = () => true): Promise<void> {
  const arrivals = inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd));
  await firstValueFrom(
    arrivals.pipe(filter(({ urlAfterRedirects }) => isMeant(urlAfterRedirects))),
  );
  await painted();
}
