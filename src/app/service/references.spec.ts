import { TestBed } from '@angular/core/testing';
import { newThing } from '../../../simulator/home/new-thing';
import { TestHome } from '../../test-home';
import type { UserSettings } from './model/user-settings';
import { References } from './references';

it('the lights of a replaced gateway keep their stars and their places', async () => {
  vi.useFakeTimers();
  const at = new TestHome();
  const { homeId } = at.sim;
  const before = at.idOf('Garage gateway');
  const ofLight = (deviceId: string): UserSettings => ({
    [homeId]: { commonDevice: [{ deviceId, switchIndex: 2 }], deviceOrder: { 1: ['x', deviceId] } },
  });
  let saved = ofLight(before);
  at.cloud['getRawDataService'] = () => at.reply(() => ({ info: saved }));
  at.cloud['setRawDataService'] = ({ info }: { info: UserSettings }) =>
    at.reply(() => (saved = info));
  at.open();
  TestBed.inject(References).gatewayLeaves(before);

  // The cloud has accepted it, but the old one is still there.
  at.updates.getThingShadowByHttp();
  await vi.runAllTimersAsync();
  expect(saved).toEqual(ofLight(before));

  at.sim.addThing('new', newThing('new', 'SwitchGateway'));
  at.sim.replaceThing(before, 'new');
  at.updates.getThingShadowByHttp();
  await vi.runAllTimersAsync();
  expect(saved).toEqual(ofLight('new'));
  vi.useRealTimers();
});
