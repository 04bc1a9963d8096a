/*
 * Checks how long `AddingService` remembers a wished device while something else has to be added
 * first. Each case remembers a wish, lets one thing happen, and returns to the home page; the
 * table says how often the picker must then open. The variables stand for the home's state, and
 * the mocks read them at each call, so a case changes the world by assigning them.
 */
import { TestBed } from '@angular/core/testing';
import { EventBusService } from '../event/event-bus.service';
import { HomeService } from '../home.service';
import { NavigatorService } from '../navigator/navigator.service';
import { AddingService } from './adding.service';

describe('a device for which something else must come first', () => {
  let hasFirst: boolean;
  let homeId: string;
  let page: string;

  it.each<[string, () => void, number]>([
    ['is gone on with', () => (hasFirst = true), 1],
    ['is given up with that', () => undefined, 0],
    [
      'is forgotten at the end of the login',
      () => {
        hasFirst = true;
        TestBed.inject(EventBusService).publish('signed_out');
      },
      0,
    ],
    [
      'is forgotten in another home',
      () => {
        hasFirst = true;
        homeId = 'other';
      },
      0,
    ],
    [
      'is given up by who leaves while the page slides in',
      () => {
        hasFirst = true;
        page = '/device/curtain';
      },
      0,
    ],
  ])('%s', (_, happens, times) => {
    // These come before `remember`, which copies the home's id into the wish.
    hasFirst = false;
    homeId = 'home';
    page = '/myHome';
    TestBed.inject(HomeService).getHomeId = () => homeId;
    const navigator = TestBed.inject(NavigatorService);
    vi.spyOn(navigator, 'leadsTo').mockImplementation((url) => url === page);
    // Moves the page as a real navigation would, so that `takeWish` later finds itself on the
    // picker.
    const open = vi.spyOn(navigator, 'navigateForward').mockImplementation((url) => (page = url));
    const adding = TestBed.inject(AddingService);
    adding.remember({ type: 'Switch_1gang', roomId: 'hall' }, () => hasFirst);
    happens();
    adding.goOn('/myHome');
    expect(open.mock.calls).toEqual(Array(times).fill(['/device/type', { roomId: 'hall' }]));
    // Everything is made favourable again: a wish that was merely held back would now show up, so
    // getting none proves that it was dropped.
    hasFirst = true;
    homeId = 'home';
    page = '/device/type';
    // The second call must give nothing even in the good case, since taking a wish uses it up.
    expect([adding.takeWish()?.type, adding.takeWish()]).toEqual([
      times ? 'Switch_1gang' : undefined,
      undefined,
    ]);
  });
});
