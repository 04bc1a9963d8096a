import { Injectable, inject } from '@angular/core';
import { NavigationEnd, type PreloadingStrategy, type Route, Router } from '@angular/router';
import { type Observable, concatMap, filter, firstValueFrom, from } from 'rxjs';
import { idle } from '../../utils/idle';

/** Settles once the first page is on the screen and the phone has time for other things. */
@Injectable({ providedIn: 'root' })
export class FirstPage {
  readonly painted = firstValueFrom(
    inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd)),
  )
    .then(paint)
    .then(idle);
}

/** Loads the other areas after the first page, so that a first visit never waits. */
@Injectable({ providedIn: 'root' })
export class PreloadWhenIdle implements PreloadingStrategy {
  private readonly firstPage = inject(FirstPage);

  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    return from(this.firstPage.painted).pipe(concatMap(load));
  }
}

const paint = () =>
  new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
