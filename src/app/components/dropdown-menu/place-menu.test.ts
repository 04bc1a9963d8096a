/*
 * Checks `placeMenu` with a table of cases, each giving the trigger, the edge, the usable screen
 * and the exact CSS strings expected.
 */
import { placeMenu } from './place-menu';

describe('the place of a menu', () => {
  const screen = { top: 24, left: 0, right: 390, bottom: 844 };
  const button = (left: number, top: number) => ({ left, top, right: left + 44, bottom: top + 44 });

  // The menu is always 200 by 300. Near the bottom, 844 - 8 - 744 - 6 leaves 86px below but 662px
  // above, so it opens upwards. With the screen ending at 320, 202px below still beats 22px above.
  it.each([
    ['under its button', button(100, 60), 'left', screen, '110px auto auto 100px', '400px'],
    ['aligned to the right', button(330, 60), 'right', screen, '110px auto auto 174px', '400px'],
    ['within the left edge', button(4, 60), 'right', screen, '110px auto auto 8px', '400px'],
    ['within the right edge', button(330, 60), 'left', screen, '110px auto auto 182px', '400px'],
    [
      'over a button near the bottom',
      button(100, 700),
      'left',
      screen,
      'auto auto calc(100% - 694px) 100px',
      '400px',
    ],
    [
      'where there is more room, when there is little',
      button(100, 60),
      'left',
      { ...screen, bottom: 320 },
      '110px auto auto 100px',
      '202px',
    ],
  ] as const)('is %s', (_, trigger, edge, visible, inset, maxHeight) => {
    expect(placeMenu(trigger, { width: 200, height: 300 }, edge, visible)).toEqual({
      inset,
      maxHeight,
    });
  });
});
