/*
 * Checks the title of a two-channel switch in a test home: floor and room first, then both
 * channels' names.
 */
import { TestHome } from '../../../test-home';
import type { ForcedUpgradeItem } from '../../service/upgrade-ota.service';
import { firmwareEntries } from './firmware-entries';

it('calls a device with several channels by the names of all of them', () => {
  vi.useFakeTimers();
  const at = new TestHome().open();
  const item = { id: at.idOf('Play lights'), type: 'BlemeshSwitch_2gang', info: ['Better'] };
  // A device that isn't alive would give no entry here.
  const [entry] = firmwareEntries([item as ForcedUpgradeItem], at.home);
  expect(entry.title).toBe('2FChildren - Play light Star light');
});
