/*
 * Drives EditingState through the calls that the editor's pages make, and reads the outcome from
 * getCurrentScene. The motion, set beforehand, decides whether a step is appended, replaces
 * another or starts a record. The drafts' timestamps decide whether a step is already in the list.
 */
import type { SceneStep } from '../model/scene';
import { EditingState, type PickedDevice } from './editing-state';

/**
 * The icon differs from the type to show that the record takes the type instead.
 */
const picked = (id: string): PickedDevice => ({ id, device: { type: 'PIRSensor', icon: 'own' } });
const ids = (steps: SceneStep[]) => steps.map(({ type, id = '' }) => `${type} ${id}`.trim());

describe('what the pages of the editor hand on', () => {
  let state: EditingState;

  beforeEach(() => {
    state = new EditingState();
    // With the clock held still, only the state's own counting keeps stamps apart: 1000, then
    // 1001.
    vi.spyOn(Date, 'now').mockReturnValue(1000);
  });

  it('starts a record with one trigger and one action, however often they are chosen', () => {
    state.setCondition({ type: 'sensor' });
    state.saveDevice(picked('hall'));
    state.saveDevice(picked('porch'));
    // Once the action draft has a type, picked devices go to the actions and the trigger stays.
    state.setAction({ type: 'device' });
    state.saveDevice(picked('lamp'));
    state.saveDevice(picked('fan'));
    const { conditions, actions, validTime } = state.getCurrentScene();
    expect([ids(conditions), ids(actions)]).toEqual([['sensor porch'], ['device fan']]);
    expect([conditions[0].device?.icon, validTime.wholeDay]).toEqual(['PIRSensor', 1]);
  });

  it('adds each step once, also two in the same millisecond', () => {
    state.setMotion({ target: 'action', type: 'add' });
    for (const type of ['scene', 'notification']) {
      state.setAction({ type });
      state.updateCurrentScene();
      state.updateCurrentScene();
    }
    expect(ids(state.getCurrentScene().actions)).toEqual(['scene', 'notification']);
  });

  it('replaces and deletes the step that is edited', () => {
    state.setCurrentScene({
      conditions: [{ type: 'lock' }, { type: 'timer' }, { type: 'sensor' }],
    });
    state.setMotion({ target: 'condition', type: 'edit', index: 1 });
    state.setCondition({ type: 'timer', payload: { time: '07:00' } });
    // A timer draft turns into a device step, as a picked device can't be a time.
    state.saveDevice(picked('wall'));
    expect(ids(state.getCurrentScene().conditions)).toEqual(['lock', 'device wall', 'sensor']);
    // The motion still points to index 1, where the replacement now stands.
    state.deleteCurrentCondition();
    expect(ids(state.getCurrentScene().conditions)).toEqual(['lock', 'sensor']);
  });

  it('keeps the delay of an action that gets another device', () => {
    state.setMotion({ target: 'action', type: 'add' });
    // Only a draft so far, so the picked device becomes the first action.
    state.setAction({ type: 'scene', delay: 5, isDelete: true });
    state.saveDevice(picked('lamp'));
    const [action] = state.getCurrentScene().actions;
    expect([action.type, action.delay, action.isDelete]).toEqual(['device', 5, undefined]);
  });
});
