/*
 * Checks the computed key positions as words relative to the middle, in the order of the keys.
 */
import { keyPlaces } from './key-places';

/** Where each key lies as seen from the middle: "lower left". */
const seen = (type: string, count: number) =>
  keyPlaces(type, count).map(({ x, y }) => {
    // The sign, -1, 0 or 1, plus 1 picks the word. Rounding comes first because the cosine of 270°
    // isn't exactly 0, and a middle key would count as left.
    const side = (value: number, words: string[]) => words[Math.sign(Math.round(value - 50)) + 1];
    return `${side(y, ['upper', '', 'lower'])} ${side(x, ['left', '', 'right'])}`.trim();
  });

it.each([
  ['SceneSwitch_2gang', 2, ['right', 'left']],
  ['SceneSwitch_4gang', 4, ['upper', 'left', 'lower', 'right']],
  [
    'SceneSwitch_6gang',
    6,
    ['lower left', 'lower', 'lower right', 'upper right', 'upper', 'upper left'],
  ],
  ['Dimmer_Switch_1gang', 2, ['lower', 'upper']],
  ['VeltaSceneSwitch_4gang', 4, ['lower left', 'upper left', 'lower right', 'upper right']],
  [
    'VeltaSceneSwitch_6gang',
    6,
    ['lower left', 'upper left', 'lower', 'upper', 'lower right', 'upper right'],
  ],
])('the keys of a %s lie where they are on the wall', (type, count, places) => {
  expect(seen(type, count)).toEqual(places);
});
