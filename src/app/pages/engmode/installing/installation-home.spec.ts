/*
 * Checks what entering the home of a freshly bound gateway does to the app: which home becomes the
 * current one, which list of homes is kept, and that the gateway is known afterwards.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { newThing } from '../../../../../simulator/home/new-thing';
import { SimHome } from '../../../../../simulator/home/sim-home';
import { TestHome } from '../../../../test-home';
import { HomeService } from '../../../service/home.service';
import type { SetupGatewayState } from '../../../service/model/installation';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { InstallationHome } from './installation-home';

it("learns of a home that another phone has made, and throws nobody out for a kept list's sake", () => {
  vi.useFakeTimers();
  new TestHome().open();
  const home = TestBed.inject(HomeService);
  const root = vi.spyOn(TestBed.inject(NavigatorService), 'navigateRoot').mockReturnValue();
  const reply = (homeId: string, message?: string) =>
    of({ code: 200, message, body: [{ homeId, homeName: homeId }] });
  const enter = () =>
    TestBed.inject(InstallationHome).enter([{ homeId: 'new' } as SetupGatewayState]);
  // Narrows the spy to the one method used, so that the short replies pass the type check.
  const list = vi.spyOn(home, 'getHomeList') as unknown as {
    mockReturnValue(answer: object): void;
  };

  // This kept list lacks the new home. The home must still be switched to, and its absence from
  // the list must not lead back to the root.
  list.mockReturnValue(reply('old', 'offline'));
  enter();
  vi.runOnlyPendingTimers();
  expect([home.getHomeId(), root.mock.calls]).toEqual(['new', []]);

  // A fresh list is believed and stored.
  list.mockReturnValue(reply('new'));
  enter();
  expect(home.getHomeListFromStorage()).toMatchObject([{ homeId: 'new' }]);
  vi.useRealTimers();
});

it('reads the home once a gateway was bound, so that a device can be added through it', async () => {
  vi.useFakeTimers();
  const { home, sim } = new TestHome(new SimHome(1, 'Site')).open();
  // Added in the simulator only; the app learns of TP7 when enter() makes it read the home.
  sim.addThing('TP7', newThing('TP7', 'TouchPanelGateway'));
  const { homeId } = sim;
  TestBed.inject(InstallationHome).enter([{ homeId, serialNo: 'TP7' } as SetupGatewayState]);
  await vi.advanceTimersByTimeAsync(0);
  expect(home.getGatewayInfo()?.id).toBe('TP7');
  vi.useRealTimers();
});
