/*
 * Opens pages through the real navigator in a toolkit outlet and checks which page objects are
 * made and what their inputs receive. A page enters `pages` when it is constructed, so the list
 * keeps the order of making, and a return to a kept page adds nothing to it.
 */
import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { RouteReuseStrategy, provideRouter } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { KeptPagesDirective } from './kept-pages.directive';
import { NavigatorService } from './navigator.service';
import { PagePerAddress } from './page-per-address';

let pages: Page[];

@Component({ selector: 'app-page', template: '' })
class Page {
  readonly id = input('none');
  readonly password = input('');

  constructor() {
    pages.push(this);
  }
}

@Component({ template: '<ion-router-outlet />', imports: [IonRouterOutlet, KeptPagesDirective] })
class Root {}

describe('the pages of an outlet', () => {
  let navigator: NavigatorService;
  const changed = () => new Promise((resolve) => setTimeout(resolve));
  const told = () => pages.map((page) => `${page.id()} ${page.password()}`.trim());

  beforeEach(() => {
    pages = [];
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    // Angular's default reuse strategy keeps the component while the route's config stays the
    // same, so going from "/a" to "/a" would make no second page.
    TestBed.configureTestingModule({
      providers: [
        provideRouter(['a', 'b'].map((path) => ({ path, component: Page }))),
        { provide: RouteReuseStrategy, useClass: PagePerAddress },
      ],
    });
    TestBed.createComponent(Root).detectChanges();
    navigator = TestBed.inject(NavigatorService);
  });

  // Six steps make five pages: `pop` returns to the kept page 2. The undefined id is left out of
  // the parameters, so that page keeps its default "none".
  it('are kept on the way back, and made anew for other parameters', async () => {
    for (const step of [
      () => navigator.navigateRoot('/a', { id: 1 }),
      () => navigator.navigateForward('/a', { id: 2 }),
      () => navigator.navigateForward('/b', { id: undefined }),
      () => navigator.pop(),
      () => navigator.navigateForward('/b', { id: 3 }),
      () => navigator.navigateBack('/a', { id: 4 }),
    ]) {
      step();
      await changed();
    }
    expect(told()).toEqual(['1', '2', 'none', '3', '4']);
  });

  // Both visits have id 1 and differ only in the password, yet the second must not show the first
  // page.
  it('get a secret that stands in no address and no log, each its own', async () => {
    for (const password of ['482913', '771204']) {
      navigator.navigateForward('/a', { id: 1, password });
      await changed();
      expect(navigator.getCurrentUrl()).not.toContain(password);
      expect(JSON.stringify(vi.mocked(console.log).mock.calls)).not.toContain(password);
    }
    expect(told()).toEqual(['1 482913', '1 771204']);
  });
});
