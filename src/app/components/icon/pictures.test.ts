/*
 * Checks that `findPicture` finds the table's entry despite prefixes and suffixes, and that
 * 'constructor', which every plain object inherits, yields the ThirdPartyDevice picture.
 */
import { findPicture, pictures } from './pictures';

it.each([
  ['Switch_1gang', 'Switch_1gang'],
  ['icon-Switch_1gang-std', 'Switch_1gang'],
  ['icon-60 icon-scene_def', 'scene_def'],
  ['icon-scene_at-home_n', 'at-home'],
  ['at-home-n', 'at-home'],
  ['icon-AirCondition-device-def', 'AirCondition-device'],
  ['icon-air-cool-white', 'air-cool'],
  ['constructor', 'ThirdPartyDevice'],
] as const)('finds the picture of %j', (name, expected) => {
  expect(findPicture(name)).toBe(pictures[expected]);
});
