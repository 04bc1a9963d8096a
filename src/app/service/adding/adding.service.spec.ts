import { TestBed } from '@angular/core/testing';
import { EventBusService } from '../event/event-bus.service';
import { HomeService } from '../home.service';
import { NavigatorService } from '../navigator/navigator.service';
import { AddingService } from './adding.service';

describe('a device for which something else must come first', () => {
  let hasFirst: boolean;
  let homeId: string;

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
  ])('%s', (_, happens, times) => {
    hasFirst = false;
    homeId = 'home';
    TestBed.inject(HomeService).getHomeId = () => homeId;
    const open = vi.spyOn(TestBed.inject(NavigatorService), 'navigateForward').mockReturnValue();
    const adding = TestBed.inject(AddingService);
    adding.remember({ type: 'Switch_1gang', roomId: 'hall' }, () => hasFirst);
    happens();
    adding.goOn('/myHome');
    expect(open.mock.calls).toEqual(Array(times).fill(['/device/type', { roomId: 'hall' }]));
    hasFirst = true;
    homeId = 'home';
    expect([adding.takeWish()?.type, adding.takeWish()]).toEqual([
      times ? 'Switch_1gang' : undefined,
      undefined,
    ]);
  });
});
