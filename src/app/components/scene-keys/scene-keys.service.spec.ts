/*
 * Checks which scene each key of a switch shows, and what binding reports, with the cloud's
 * replies replaced per test. `load` reads the keys once and keeps them in `bound`; `shown` joins
 * them with the scenes known at that moment, so a test can change the scene list and look again
 * without loading the keys anew.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of } from 'rxjs';
import { TestHome } from '../../../test-home';
import { CustomToastService } from '../../service/custom-toast.service';
import type { DeviceType } from '../../service/device/device-types';
import { IntelligentService } from '../../service/intelligent.service';
import { type BoundKey, SceneKeysService } from './scene-keys.service';

describe('the scenes of keys', () => {
  let at: TestHome;
  let ids: Record<string, string>;

  // The list must be read from the cloud before the ids can be collected by name.
  beforeEach(() => {
    vi.useFakeTimers();
    at = new TestHome().open();
    const scenes = TestBed.inject(IntelligentService);
    scenes.getSceneListFromCloud(at.sim.homeId);
    ids = Object.fromEntries(scenes.getSceneList().map(({ name, id }) => [name, id]));
  });

  let bound: readonly BoundKey[];
  const shown = () =>
    TestBed.inject(SceneKeysService)
      .withScenes(bound)
      .map(({ element, scene }) => [element, scene?.name]);
  // Reads the result right after subscribing, so the replaced replies have to arrive
  // synchronously.
  const load = (type: DeviceType) => {
    const service = TestBed.inject(SceneKeysService);
    service.load({ id: 'keys', type }).subscribe((keys) => (bound = keys));
    return shown();
  };

  // Key 3 points to an id that no scene has, and comes out as free as keys 1 and 4, which the
  // cloud doesn't mention.
  it('come from the cloud, less those that were deleted', () => {
    const bound = () => ({ 2: { autoId: ids['Film'] }, 3: { autoId: 'gone' } });
    at.cloud['getSceneSwitchList'] = () => at.reply(bound);
    expect(load('SceneSwitch_4gang')).toEqual([
      [1, undefined],
      [2, 'Film'],
      [3, undefined],
      [4, undefined],
    ]);
  });

  // While the scene list can't be read, an unknown id may belong to a new scene, so the key shows
  // the general word "Scene" instead of looking free.
  it('keep their key when another phone has just made them', async () => {
    vi.advanceTimersByTime(3_600_000);
    const { id: autoId } = at.sim.addScene({ sceneName: 'Reading' });
    at.cloud['getSceneSwitchList'] = () => at.reply(() => ({ 1: { autoId } }));
    const unread = at.cloud['getSceneList'];
    at.cloud['getSceneList'] = () => of(null);
    expect(load('SceneSwitch_2gang')).toEqual([
      [1, 'Scene'],
      [2, undefined],
    ]);
    await vi.advanceTimersByTimeAsync(0);
    expect(shown()[0]).toEqual([1, 'Scene']);
    // With the list readable again, the same loaded keys show the real name.
    at.cloud['getSceneList'] = unread;
    TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);
    expect(shown()[0]).toEqual([1, 'Reading']);
  });

  // The dimmer's keys are elements 2 and 3, so the binding for element 1 is dropped.
  it('have elements of their own on a dimmer', () => {
    const sceneBindConfigs = [1, 3].map((element) => ({ element, sceneId: ids['Film'] }));
    at.cloud['getDimmerSwitchSceneList'] = () => at.reply(() => ({ sceneBindConfigs }));
    expect(load('Dimmer_Switch_1gang')).toEqual([
      [2, undefined],
      [3, 'Film'],
    ]);
  });

  // The binding request answers null, but the key list read back has the scene on key 2, which
  // counts as success.
  it('are bound when only the answer is lost', async () => {
    let autoId = '';
    at.cloud['bindSceneSwitch'] = (_, id: string) => {
      autoId = id;
      return of(null);
    };
    // The reply is a function, so it sees the id recorded by the binding, not the empty one of
    // now.
    at.cloud['getSceneSwitchList'] = () => at.reply(() => ({ 2: { autoId } }));
    const keys = TestBed.inject(SceneKeysService);
    const bound = firstValueFrom(
      keys.bind({ id: 'keys', type: 'SceneSwitch_2gang' }, 2, ids['Film']),
    );
    await vi.advanceTimersByTimeAsync(1000);
    expect([await bound, autoId]).toEqual([true, ids['Film']]);
  });

  // An error code must give no keys at all, since two empty ones would look free to bind; the code
  // goes to the toast.
  it('are not called free when nobody knows', () => {
    const told = vi.spyOn(TestBed.inject(CustomToastService), 'showErrorToast');
    at.cloud['getSceneSwitchList'] = () => of({ code: 1204, body: {} });
    expect(load('SceneSwitch_2gang')).toEqual([]);
    expect(told).toHaveBeenCalledWith(1204);
  });
});
