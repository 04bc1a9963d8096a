/*
 * Applies each change to a settings document and compares the whole result, so that a change which
 * touches another home or the default location fails too. A table holds the cases for home `h`,
 * and a last test covers a missing home id.
 */
import type { HomeSettings, UserSettings } from '../model/user-settings';
import * as changes from './settings-changes';

const star = (deviceId: string, switchIndex = 0) => ({ deviceId, switchIndex });

describe('changes to the settings of a home', () => {
  // Two channels of one device, another device, and an entry with an empty id. Removing a
  // favourite also drops the empty entry, while forgetting a device keeps it. Channel 2 of `a`
  // leaves `a` 1 and `b`; index 0 takes out both channels of `a` and leaves only `b`.
  const stars = { commonDevice: [star('a', 1), star('a', 2), star('b'), star('')] };

  // Each row gives the name, home `h` before, the change, and `h` after. Undefined before means
  // that the document has no such home; undefined after means that the change must not create one.
  it.each<[string, HomeSettings | undefined, changes.SettingsChange, HomeSettings | undefined]>([
    [
      'a first room order',
      undefined,
      changes.byType('h', 'room', [['1F', ['r']]]),
      { roomOrder: [['1F', ['r']]] },
    ],
    [
      'a new scene order',
      { sceneOrder: [1], hiddenRoom: ['r'] },
      changes.byType('h', 'scene', [2, 1]),
      { sceneOrder: [2, 1], hiddenRoom: ['r'] },
    ],
    [
      'the devices of one room',
      { deviceOrder: { r: ['a'] } },
      changes.byType('h', 'device', ['b'], 's'),
      { deviceOrder: { r: ['a'], s: ['b'] } },
    ],
    [
      'a default room',
      {},
      changes.byType('h', 'defaultRoom', undefined, 'r'),
      { defaultRoomId: 'r' },
    ],
    ['no default room', undefined, changes.defaultRoom('h', ''), undefined],
    ['an unknown kind', { sceneOrder: [1] }, changes.byType('h', 'floor', []), { sceneOrder: [1] }],
    [
      'a first favourite',
      undefined,
      changes.addFavourite('h', 'a', 1),
      { commonDevice: [star('a', 1)] },
    ],
    [
      'one channel less',
      stars,
      changes.removeFavourite('h', 'a', 2),
      { commonDevice: [star('a', 1), star('b')] },
    ],
    ['one device less', stars, changes.removeFavourite('h', 'a', 0), { commonDevice: [star('b')] }],
    [
      'a deleted device',
      stars,
      changes.forgetDevice('h', 'a'),
      { commonDevice: [star('b'), star('')] },
    ],
    ['no favourites to remove from', undefined, changes.removeFavourite('h', 'a', 0), undefined],
    [
      'a room that another phone has hidden already',
      { hiddenRoom: ['r'] },
      changes.hideRoom('h', 'r'),
      { hiddenRoom: ['r'] },
    ],
    [
      'a room shown again',
      { hiddenRoom: ['r', 's', 'r'] },
      changes.showRoom('h', 'r'),
      { hiddenRoom: ['s'] },
    ],
  ])('%s', (_, home, change, expected) => {
    const settings: UserSettings = {
      defaultLocation: '1&2',
      other: { hiddenRoom: ['x'] },
      ...(home && { h: home }),
    };
    // A change has to return a new document and leave its input alone: `renumberDevices` in
    // `UserService` applies one to the phone's settings and then hands the same function on to be
    // saved.
    const before = structuredClone(settings);
    // `toEqual` passes over keys that are undefined, so an `h` without a value would count as
    // absent here.
    expect(change(settings)).toEqual({ ...settings, ...(expected && { h: expected }) });
    expect(settings).toEqual(before);
  });

  it('changes nothing without a home', () => {
    expect(changes.hideRoom(null, 'r')({ defaultLocation: '1&2' })).toEqual({
      defaultLocation: '1&2',
    });
  });
});
