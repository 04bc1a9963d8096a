/*
 * Runs the editor's rules over tables of cases: how triggers are joined, why a record is refused,
 * which infrared hubs get codes too close together, and how an effective time is worded. The
 * record cases start from a manual scene that passes and override only what is under test.
 */
import { english } from '../../../../test-texts';
import type { EditingScene } from '../../../service/model/scene';
import { crowdedHubs, settledLogic, validTimeWords, verifyScene } from './editor-rules';

const steps = (...types: string[]) => types.map((type) => ({ type }));
const scene = (more: Partial<EditingScene>): EditingScene => ({
  ...{ id: '', name: 'Evening', icon: '', conditions: steps('manual'), actions: steps('device') },
  ...more,
});

describe('the editor', () => {
  // A timer or lock forces "or" even over a stored "and". Otherwise a stored choice stays, and an
  // empty one becomes "and" for exactly two triggers.
  it.each([
    [['timer'], 'or', ''],
    [['sensor', 'device'], '', 'and'],
    [['sensor', 'device'], 'or', 'or'],
    [['sensor', 'lock'], 'and', 'or'],
    [['sensor', 'device', 'device'], '', ''],
  ])('joins %j, so far by "%s", with "%s"', (types, logic, expected) => {
    expect(settledLogic(scene({ conditions: steps(...types), logic }))).toBe(expected);
  });

  // The empty id of the default scene makes it new, so 50 others refuse it; id "7" is exempt.
  it.each<[Partial<EditingScene>, number, string | undefined]>([
    [{ name: '' }, 0, 'no_scene_name'],
    [{ name: 'A/B' }, 0, 'name_special_char'],
    [{ name: '一二三四五六七八九十一' }, 0, 'scene_name_length'],
    [{ conditions: [{ type: 'sensor', isDelete: true }] }, 0, 'no_scene_condition'],
    [{ actions: [{ type: 'device', is_template: true }] }, 0, 'no_scene_action'],
    [{}, 50, 'scene_max_num'],
    [{ id: '7' }, 50, undefined],
    [{ conditions: steps('timer') }, 79, undefined],
    [{ conditions: steps('timer') }, 80, 'automation_max_num'],
  ])('says of %j beside %d others: %s', (more, count, expected) => {
    expect(verifyScene(scene(more), { count, isTaken: false, language: 'en' })).toBe(expected);
  });

  it('gives an infrared hub five seconds between two codes', () => {
    const sends = (id: string, ...delays: number[]) =>
      delays.map((delay) => ({ type: 'device', id, delay, device: { irDeviceId: id } }));
    // Hub a passes because a gap of exactly 5 is enough. For b, 0 and 3 clash, and it is named
    // once.
    expect(crowdedHubs([...sends('a', 0, 5), ...sends('b', 9, 0, 3)])).toEqual(['b']);
  });

  it.each([
    [1, '1111111', '', 'Whole day'],
    [1, '0000011', 'Non-working days', 'Whole day'],
    [0, '1010000', 'Mon、Wed', '08:00-2nd day 08:00'],
  ])('words the effective time %d %s', (wholeDay, flags, days, time) => {
    const period = { wholeDay, start: '08:00', end: '08:00', repeat: [...flags].map(Number) };
    expect(validTimeWords(period, english)).toEqual({ days, time });
  });
});
