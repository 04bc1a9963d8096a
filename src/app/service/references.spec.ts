/*
 * Replaces a gateway in a simulated home and checks that the user's stars and places move from the
 * old id to the new one, but only once the new gateway has taken the old one's place, and not
 * after a refusal. The faked cloud reads and overwrites one shared variable, which the tests
 * compare with the expected settings.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, of } from 'rxjs';
import { newThing } from '../../../simulator/home/new-thing';
import { TestHome } from '../../test-home';
import { CustomToastService } from './custom-toast.service';
import { GatewayService } from './gateway.service';
import type { Result } from './model/result';
import type { UserSettings } from './model/user-settings';
import { References } from './references';
import { TouchPanelLink } from './touch-panel-link';

let at: TestHome;
/** The gateway, which has lights of its own. */
let before: string;
let saved: UserSettings;

/**
 * A star and a place for one device. The entry 'x' is never renumbered, and must stay where it is.
 */
const ofLight = (deviceId: string): UserSettings => ({
  [at.sim.homeId]: {
    commonDevice: [{ deviceId, switchIndex: 2 }],
    deviceOrder: { 1: ['x', deviceId] },
  },
});

/**
 * Changes the simulated home only; the replace helper then has the app read the things anew.
 */
function putInPlace(): void {
  at.sim.addThing('new', newThing('new', 'SwitchGateway'));
  at.sim.replaceThing(before, 'new');
}

async function replace(): Promise<void> {
  putInPlace();
  at.updates.getThingShadowByHttp();
  await vi.runAllTimersAsync();
}

beforeEach(() => {
  // Comes before the home is opened, so that timers started there are fake as well.
  vi.useFakeTimers();
  at = new TestHome();
  before = at.idOf('Garage gateway');
  saved = ofLight(before);
  at.cloud['getWidgetDataService'] = () => of({}) as unknown as Observable<Result>;
  at.cloud['getRawDataService'] = () => at.reply(() => ({ info: saved }));
  at.cloud['setRawDataService'] = ({ info }: { info: UserSettings }) =>
    at.reply(() => (saved = info));
  at.open();
});
afterEach(() => vi.useRealTimers());

it('the lights of a replaced gateway keep their stars and their places', async () => {
  // Said before the new gateway is there, since it notes which gateways are known at that moment.
  TestBed.inject(References).gatewayLeaves(before);

  // The cloud has accepted it, but the old one is still there.
  at.updates.getThingShadowByHttp();
  // This update still lists the old gateway, so no successor is found and the waiting goes on.
  await vi.runAllTimersAsync();
  expect(saved).toEqual(ofLight(before));

  await replace();
  expect(saved).toEqual(ofLight('new'));
});

it('a gateway that comes after a refused replacement takes nothing over', async () => {
  at.cloud['replaceTouchPanelGatewayWithQRCode'] = () => of({ code: 802, body: undefined });
  TestBed.inject(GatewayService).oldSerialNo = before;
  await TestBed.inject(TouchPanelLink).replace('UI:1');
  const follow = vi.spyOn(TestBed.inject(References), 'devicesRenumbered');
  await replace();
  // The refusal must have ended the waiting, or the new gateway would pass for the successor.
  expect(follow).not.toHaveBeenCalled();
});

it('a replaced panel stays on its page while that tells so', async () => {
  at.cloud['replaceTouchPanelGatewayWithQRCode'] = () => at.reply(putInPlace);
  TestBed.inject(GatewayService).oldSerialNo = before;
  await TestBed.inject(TouchPanelLink).replace('UI:1');
  // Not all timers are run: the old panel must still be in the home at this moment, though the
  // simulator has already replaced it.
  await vi.advanceTimersByTimeAsync(2_000);
  expect(at.home.getDeviceById(before)).toBeDefined();
});

// One failure is made good by a second try, without a notice. After two, the old id stays and the
// user is told once.
it.each([
  [1, 'new', 0],
  [2, 'old', 1],
])('after %i failures, the star is that of the %s id', async (failures, id, notices) => {
  saved = ofLight('old');
  const save = at.cloud['setRawDataService'];
  at.cloud['setRawDataService'] = (...args) =>
    failures-- > 0 ? of({ code: 500, body: undefined }) : save(...args);
  const tell = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog').mockReturnValue();
  // Not awaited, because its waits end only when the fake timers are run.
  void TestBed.inject(References).devicesRenumbered(new Map([['old', 'new']]));
  await vi.runAllTimersAsync();
  expect([saved, tell.mock.calls.length]).toEqual([ofLight(id), notices]);
});
