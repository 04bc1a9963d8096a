/*
 * Sends navigation ends through a `Subject` under fake timers and compares which routes the
 * preloading strategy has loaded after the welcome page and after the home page.
 */
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, Router } from '@angular/router';
import { Subject, of } from 'rxjs';
import { PreloadWhenIdle } from './preload-when-idle';

describe('loading pages in the background', () => {
  afterEach(() => vi.useRealTimers());

  it('leaves the time of the welcome page to the home, and then takes the others', async () => {
    vi.useFakeTimers();
    const events = new Subject<NavigationEnd>();
    TestBed.overrideProvider(Router, { useValue: { events } });
    // Must exist before the first arrival: its fields subscribe at once, and a `Subject` repeats
    // nothing.
    const strategy = TestBed.inject(PreloadWhenIdle);
    const loaded: string[] = [];
    const routes = { manage: undefined, myHome: 'first', gallery: 'never', scene: undefined };
    for (const [path, preload] of Object.entries(routes)) {
      strategy.preload({ path, data: { preload } }, () => of(loaded.push(path))).subscribe();
    }
    const arrive = (url: string) => {
      events.next(new NavigationEnd(0, url, url));
      // The async form lets promise callbacks run between the timers.
      return vi.advanceTimersByTimeAsync(10_000);
    };

    await arrive('/welcome');
    expect(loaded).toEqual(['myHome']);
    await arrive('/myHome');
    expect(loaded).toEqual(['myHome', 'manage', 'scene']);
  });
});
