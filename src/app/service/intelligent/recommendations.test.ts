/*
 * Checks how published recommendations are read and turned into a record for the editor, from
 * files that must be refused to the finished scene.
 */
import { describe, expect, it } from 'vitest';
import { readRecommendations, recommendedScene } from './recommendations';

/**
 * Goes through the reader first, so the scene is built from shaped fields, not from raw input.
 */
const tried = (advice: object) => recommendedScene(readRecommendations([advice])![0]);
const light = { type: 'device', text: 'Light on', device: ['Light_1gang'] };

describe('recommendations', () => {
  // The outer brackets are the argument list: the last case is one file whose second entry is no
  // record, which refuses the whole file.
  it.each([['<html>'], [{ code: 500 }], [null], [[{ name: 'Film' }, 'Dinner']]])(
    'are not read from %j',
    (file) => expect(readRecommendations(file)).toBeUndefined(),
  );

  it.each([
    ['https://files.example.com/a.png', 'https://files.example.com/a.png'],
    ['javascript:alert(1)', ''],
    ['file:///data/secret.png', ''],
    [{}, ''],
  ])('take the picture %j as %j', (image, shown) => {
    expect(readRecommendations([{ image }])![0].image).toBe(shown);
  });

  // A missing list and an empty one differ: only the missing one falls back to manual.
  it('are a manual scene without triggers, but not with an empty list of them', () => {
    expect(tried({ action: [light] }).conditions).toEqual([{ type: 'manual' }]);
    expect(tried({ trigger: [], action: [light] }).conditions).toEqual([]);
  });

  it('leave places for devices, and have their timers ready', () => {
    // One sensor among the types is enough to make the place a 'sensor'.
    const sensors = ['Switch_1gang', 'PIRSensor'];
    const place = { type: 'device', text: 'Light on', is_template: true };
    // The `validTime` with the start 'soon' is dropped, so the result has none.
    expect(
      tried({
        name: 'Home',
        logic: 'or',
        validTime: { start: 'soon' },
        trigger: [{ ...light, device: sensors }, light, { type: 'timer', text: '19:00' }],
        action: [{ ...light, delay: 300 }],
      }),
    ).toEqual({
      name: 'Home',
      logic: 'or',
      is_template: true,
      conditions: [
        { ...place, type: 'sensor', filterDevices: sensors },
        { ...place, filterDevices: ['Light_1gang'] },
        {
          type: 'timer',
          enable: 1,
          payload: { oneTime: 1, repeat: Array(7).fill(-1), time: '19:00' },
        },
      ],
      actions: [{ ...place, delay: 300, filterDevices: ['Light_1gang'] }],
    });
  });
});
