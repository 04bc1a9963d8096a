/*
 * Checks the tables of state words against the English texts, and that scene keys don't share one
 * object.
 */
import en from '../../../assets/i18n/en.json';
import { DeviceCondition, DeviceHandle, DeviceHandlePayload, stateWords } from './state-words';

describe('the words of device states', () => {
  it('all have texts', () => {
    const fields = Object.keys(DeviceHandle).flatMap((type) => Object.values(stateWords(type)));
    // Switch channels hold the number 0 instead of a word, so they have no text to look up.
    const words = fields.flatMap((values) => Object.values(values)).filter((word) => word !== 0);
    // Without this bound, an empty list would pass the next check.
    expect(words.length).toBeGreaterThan(80);
    expect(words.filter((word) => !(word in en.scene_panel))).toEqual([]);
    const choices = Object.values(DeviceCondition).flat();
    expect(choices.filter(({ description }) => !(description in en.scene_condition))).toEqual([]);
  });

  it('give each key of a scene switch a binding of its own', () => {
    // The table is shared, so the test changes a copy; structuredClone would keep keys that were
    // one object as one.
    const keys = structuredClone(DeviceHandlePayload.VeltaSceneSwitch_4gang);
    keys[1].sceneId = 7;

    expect(keys.map(({ sceneId }) => sceneId)).toEqual([0, 7, 0, 0]);
    expect(DeviceHandlePayload.SceneController).toHaveLength(6);
  });
});
