/*
 * Lets another phone overwrite a rename right after `DevicePlaces.describe` has written it, and
 * checks that only a restored old name leads to a second write.
 */
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../test-home';
import { DevicePlaces } from './device-places';

it.each([
  ['is written again when another phone has put the old one back with its icon', {}, 'Mine'],
  ['leaves the name that another phone has given it since', { name: 'Theirs' }, 'Theirs'],
])('a new name %s', async (_, theirs, name) => {
  vi.useFakeTimers();
  const at = new TestHome().open();
  const id = at.idOf('Ceiling light');
  const read = { name: 'Ceiling light', icon: 'fan', ...theirs };
  const write = at.cloud['setDeviceIconInRoom'];
  // Puts the undisturbed write back before anything else, so that the other phone interferes once;
  // a repeated rename then meets no second conflict and can last.
  at.cloud['renameDeviceInRoom'] = (...args) => {
    at.cloud['renameDeviceInRoom'] = write;
    write(...args).subscribe();
    return at.reply(() => at.sim.renameDevice(id, read.name, read.icon));
  };
  const failure = TestBed.inject(DevicePlaces).describe(id, () => ({ name: 'Mine' }));
  await vi.runAllTimersAsync();
  expect([await failure, at.home.getDeviceById(id)]).toMatchObject([
    undefined,
    { name, icon: 'fan' },
  ]);
  vi.useRealTimers();
});
