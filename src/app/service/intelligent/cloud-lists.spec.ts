/*
 * Runs the scene lists against a simulated home whose cloud calls are swapped, to see which answer
 * may fill them. A test replaces a method of `at.cloud` before it loads, and a Subject holds an
 * answer back until the test sends it. Timers are fake, so a wait ends only when the test advances
 * the time.
 */
import { TestHome } from '../../../test-home';
import { TestBed } from '@angular/core/testing';
import { Subject, map, of } from 'rxjs';
import { IntelligentService } from '../intelligent.service';
import type { Result } from '../model/result';

describe('the scenes that the cloud keeps', () => {
  let at: TestHome;
  let scenes: IntelligentService;
  const [onDone, onFail] = [vi.fn(), vi.fn()];
  // Manual scenes first, then automations without the timers; the home starts with 5 and 3.
  const counts = () => [scenes.getSceneList().length, scenes.getAutoList(false).length];

  beforeEach(() => {
    vi.useFakeTimers();
    // The two callbacks are shared by the tests, so the calls of an earlier one must go.
    vi.resetAllMocks();
    at = new TestHome().open();
    scenes = TestBed.inject(IntelligentService);
    scenes.getSceneListFromCloud(at.sim.homeId);
  });

  // No reply at all is reported as 1109, a refusal with its own code; neither empties the lists.
  it.each([
    [null, 1109],
    [{ code: 500, body: null }, 500],
  ])('stay when a reload gets %j', (reply, code) => {
    at.cloud['getSceneList'] = () => of(reply);
    scenes.getSceneListFromCloud(at.sim.homeId, onDone, onFail);
    expect([counts(), onDone.mock.calls, onFail.mock.calls]).toEqual([[5, 3], [], [[code]]]);
  });

  it('are taken from a kept reply only while there are none', () => {
    const [{ getSceneList }, { homeId }] = [at.cloud, at.sim];
    at.sim.addScene({ sceneName: 'Of an earlier day' });
    // The code stays 200 and only the message marks the reply as a kept one, so onDone hears
    // false.
    at.cloud['getSceneList'] = () =>
      getSceneList().pipe(map((reply) => ({ ...reply!, message: 'offline' })));
    scenes.getSceneListFromCloud(homeId, onDone);
    expect([counts(), onDone.mock.calls]).toEqual([[5, 3], [[false]]]);
    // Once the scenes are forgotten the list counts as empty, and the same reply may now bring the
    // sixth.
    scenes.cleanScene(true);
    scenes.getSceneListFromCloud(homeId);
    expect(counts()).toEqual([6, 3]);
  });

  it('are the kept ones until the cloud answers, and only then leave room for suggestions', async () => {
    const { getSceneList } = at.cloud;
    const suggested = () => scenes.getSceneTemplate().length;
    at.sim.scenes.length = 2;
    at.cloud['getKeptScenes'] = getSceneList;
    const slow = new Subject<Result>();
    at.cloud['getSceneList'] = () => slow;
    scenes.cleanScene(true);
    scenes.getSceneListFromCloud(at.sim.homeId);
    expect([counts()[0], suggested()]).toEqual([0, 0]);
    // After 500 ms the kept scenes are asked for. They fill the list but don't count as told by
    // the cloud, so no template is offered until its own answer comes.
    await vi.advanceTimersByTimeAsync(500);
    expect([counts()[0], suggested()]).toEqual([2, 0]);
    at.sim.scenes.length = 0;
    slow.next({ code: 200, body: [] });
    expect([counts()[0], suggested()]).toEqual([0, 2]);
  });

  it('leave room for suggestions in a home that has no devices yet', () => {
    at.sim.scenes.length = 0;
    scenes.getSceneListFromCloud(at.sim.homeId);
    at.cloud['getAllShadow'] = () => of({ code: 200, body: {} });
    at.updates.getThingShadowByHttp();
    expect(scenes.getSceneTemplate()).toHaveLength(2);
  });

  it('are no kept ones once the cloud has answered', async () => {
    scenes.cleanScene(true);
    const kept = new Subject<Result>();
    at.cloud['getKeptScenes'] = () => kept;
    const slow = new Subject<Result>();
    at.cloud['getSceneList'] = () => slow;
    scenes.getSceneListFromCloud(at.sim.homeId);
    await vi.advanceTimersByTimeAsync(500);
    // Even an empty answer counts as filled, so the kept scenes that arrive after it are dropped.
    slow.next({ code: 200, body: [] });
    kept.next({ code: 200, body: at.sim.scenes });
    expect(counts()).toEqual([0, 0]);
  });

  it('are asked for again by themselves, if asked for in vain', () => {
    const { getSceneList } = at.cloud;
    at.cloud['getSceneList'] = () => of(null);
    scenes.getSceneListFromCloud(at.sim.homeId);
    at.sim.addScene({ sceneName: 'New' });
    at.cloud['getSceneList'] = getSceneList;
    // Nothing loads here by hand: the sixth scene can only come from the repeated question.
    vi.advanceTimersByTime(1000);
    expect(counts()).toEqual([6, 3]);
  });

  // The failed answer for the new home brings no records, yet it clears those of the old one.
  it('are never those of the home before', () => {
    at.cloud['getSceneList'] = () => of(null);
    at.home.setHomeInfo({ homeId: 'other' });
    scenes.getSceneListFromCloud('other');
    expect(counts()).toEqual([0, 0]);
  });

  it('are not put back by an answer that was overtaken', () => {
    const slow = new Subject<Result>();
    const { getSceneList } = at.cloud;
    at.cloud['getSceneList'] = () => slow;
    scenes.getSceneListFromCloud(at.sim.homeId);
    at.cloud['getSceneList'] = getSceneList;
    // This question is answered at once, so the empty list that the first one gets afterwards is
    // ignored.
    scenes.getSceneListFromCloud(at.sim.homeId);
    slow.next({ code: 200, body: [] });
    expect(counts()).toEqual([5, 3]);
  });
});
