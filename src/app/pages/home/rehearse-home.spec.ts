/*
 * Runs rehearseHome against a test home and checks both halves of its contract: the cards are in
 * the document when layout is forced, and afterwards page, room choice and outlet are as before.
 */
import { EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ChildrenOutletContexts, provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { TestHome } from '../../../test-home';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { rehearseHome } from './rehearse-home';

describe('the rehearsal of the home page', () => {
  afterEach(() => vi.unstubAllGlobals());

  it('lays out the cards, and leaves no trace', () => {
    vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: false }));
    vi.stubGlobal(
      'ResizeObserver',
      class {
        observe = vi.fn();
        disconnect = vi.fn();
      },
    );
    TestBed.configureTestingModule({ providers: [provideRouter([]), provideIonicAngular()] });
    const at = new TestHome().open();
    const offerPane = vi.spyOn(TestBed.inject(NavigatorService), 'offerPane');
    let laidOut = 0;
    // The page is gone once rehearseHome returns, so the cards are counted at the moment it
    // measures the element.
    vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(() => {
      laidOut = document.querySelectorAll('equip-card').length;
      return new DOMRect();
    });

    rehearseHome(TestBed.inject(EnvironmentInjector));

    expect(laidOut).toBeGreaterThan(0);
    expect(document.querySelector('app-home')).toBeNull();
    expect(at.home.currentRoomId).toBeUndefined();
    expect(offerPane).not.toHaveBeenCalled();
    // The pane's outlet registers with the contexts that rehearseHome provides for its page; an
    // entry here would mean that it had reached the app's own.
    expect(TestBed.inject(ChildrenOutletContexts).getContext('primary')).toBeNull();
  });
});
