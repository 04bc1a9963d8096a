/*
 * Drives the scene dialog against a simulated home on a fake clock and reads the outcome from the
 * rendered page. A test starts a scene, pushes the cloud's answer into `reply`, then lets time
 * pass with `after`, which also renders. The order matters: `reply` is made anew when a run sends
 * its request, so an answer pushed earlier would miss it. Where the cloud stays silent or is cut
 * off, the simulated home or the guard state is changed instead, to see what the dialog concludes.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { TestHome } from '../../../test-home';
import { HttpService } from '../../service/api/http.service';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { EventBusService } from '../../service/event/event-bus.service';
import { GlobalService } from '../../service/helper/global.service';
import { IntelligentService } from '../../service/intelligent.service';
import type { Result } from '../../service/model/result';
import { GuardState } from '../../service/security/guard-state';
import { SceneDialogComponent } from './scene-dialog.component';

describe('running a scene', () => {
  let fixture: ComponentFixture<SceneDialogComponent>;
  let reply: Subject<Result | null>;
  let closed: number;
  let at: TestHome;

  // The scene must be in the list already loaded. The promise isn't awaited, as it resolves only
  // when the dialog is closed or another scene takes its place; `closed` counts that.
  const run = (name: string) => {
    const scenes = TestBed.inject(IntelligentService).getSceneList();
    const closing = fixture.componentInstance.run(scenes.find((scene) => scene.name === name)!);
    void closing.then(() => closed++);
  };
  // The async advance lets promises settle between timers. The dialog is looked up in the whole
  // document, and without one the fields are undefined.
  const after = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    fixture.detectChanges();
    const dialog = document.querySelector('[role=dialog]');
    return {
      status: dialog?.querySelector('[role=status]')?.textContent,
      lines: dialog?.querySelectorAll('li:not(.hidden)').length,
      failed: dialog?.querySelectorAll('li.failed').length,
    };
  };

  // The fake clock comes first, so that timers started by the home or the component run on it. The
  // scene list has to be loaded before `run` can find anything by name.
  beforeEach(() => {
    vi.useFakeTimers();
    at = new TestHome().open();
    at.cloud['executeScene'] = () => (reply = new Subject());
    TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);
    fixture = TestBed.createComponent(SceneDialogComponent);
    closed = 0;
  });
  // Destroying closes the dialog's visit while the fake clock, on which its timers were started,
  // is still in place.
  afterEach(() => {
    fixture.destroy();
    vi.useRealTimers();
  });

  // Lines wait for an answer, then appear every 200 ms: one after the first 200 ms, and after 5000
  // ms still two, since the count stops at the number of lines.
  it('shows what it does, line by line, once the cloud has taken it', async () => {
    run('Dinner');
    expect(await after(1000)).toMatchObject({ status: 'Executing', lines: 0 });
    reply.next({ code: 200, body: null });
    expect(await after(200)).toMatchObject({ status: 'Done', lines: 1 });
    expect(await after(5000)).toEqual({ status: 'Done', lines: 2, failed: 0 });
  });

  // Reach is noted when the scene starts, so the device must go offline before `run`. The cloud's
  // 200 still makes the whole "Done"; only that device's line is marked.
  it('ticks off nothing that could not be reached', async () => {
    const [first] = TestBed.inject(IntelligentService)
      .getSceneList()
      .find(({ name }) => name === 'Dinner')!.actions;
    at.sim.change(first.id!, { alive: 0 });
    await after(1000);
    run('Dinner');
    reply.next({ code: 200, body: null });
    expect(await after(5000)).toEqual({ status: 'Done', lines: 2, failed: 1 });
    expect(document.querySelector('li.failed')?.textContent).toContain('Device Offline');
  });

  const unknown = 'We can’t tell yet whether this was done.';
  // Looked up at each call, because tests edit the scene in between.
  const dinner = () => at.sim.scenes.find(({ sceneName }) => sceneName === 'Dinner')!;
  // Switches the simulated home directly, without any answer to the dialog.
  const obey = () => at.sim.runScene(dinner().id);

  // Columns: the answer, the wait before the dialog has one, the status, and the lines marked as
  // failed. Silence turns into "lost" after 30,000 ms; the 400 ms added below are two steps of 200
  // ms, enough for both lines.
  it.each([
    ['refuses', () => reply.next({ code: 500, body: null }), 0, 'Failed', 2],
    ['can’t be heard', () => reply.next(null), 0, unknown, 0],
    ['doesn’t answer', () => undefined, 30_000, unknown, 0],
    ['can’t be heard, but the lamps obey', () => (obey(), reply.next(null)), 0, 'Done', 0],
  ])('tells the truth when the cloud %s', async (_, answer, ms, status, failed) => {
    // The test of the internet may still run, or have been too slow: the request leaves all the same.
    TestBed.inject(GlobalService).setNetworkAvailable(false);
    run('Dinner');
    answer();
    expect(await after(ms + 400)).toEqual({ status, lines: 2, failed });
  });

  // A lost answer becomes "Done" only if something was still open at the start and all of it has
  // since come about.
  it('believes what the home shows, once all is as the scene wants it and wasn’t so before', async () => {
    const film = at.sim.scenes.find(({ sceneName }) => sceneName === 'Film')!;
    run('Film');
    at.sim.runScene(film.id);
    reply.next(null);
    expect(await after(1000)).toMatchObject({ status: unknown });
    // The curtains take their time.
    expect(await after(10_000)).toMatchObject({ status: 'Done' });
    // Switching a lamp afterwards opens a difference again, but what was once seen as done stays
    // done.
    at.sim.operate(at.idOf('Ceiling light'), { status: { 1: 1 } });
    expect(await after(1000)).toMatchObject({ status: 'Done' });

    // Brings everything back to what the scene wants before it is run again. With nothing open at
    // the start, the home can prove nothing, so the status stays unknown.
    at.sim.runScene(film.id);
    await after(1000);
    run('Film');
    reply.next(null);
    expect(await after(1000)).toMatchObject({ status: unknown });
  });

  // Arming counts among the things to wait for, so obeying lamps alone don't settle a lost answer.
  it('takes no home for armed because its lamps obey', async () => {
    const arm = { type: 'security', payload: { enable: 1, rangeID: 999 } };
    const lamps = JSON.parse(dinner().action) as object[];
    at.sim.editScene(dinner().id, { action: [...lamps, arm] });
    TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);
    run('Dinner');
    // The dialog took its list of effects from the scene as it was started. Taking the arming out
    // now lets `obey` switch the lamps without arming.
    at.sim.editScene(dinner().id, { action: lamps });
    obey();
    reply.next(null);
    expect(await after(1000)).toMatchObject({ status: unknown });
    // Armed, but for range 1 instead of 999, which still differs from what the scene wants.
    TestBed.inject(GuardState).tell({ status: 1, rangeId: 1 });
    expect(await after(0)).toMatchObject({ status: unknown });
    TestBed.inject(GuardState).tell({ status: 1, rangeId: 999 });
    expect(await after(0)).toMatchObject({ status: 'Done' });
  });

  // `run` gets the scene with two actions, but the renewed list has one of the same id with a
  // single action, and the dialog prefers that.
  it('tells what the scene does now, when another phone has changed it', async () => {
    await after(6000);
    at.sim.editScene(dinner().id, { action: (JSON.parse(dinner().action) as object[]).slice(1) });
    run('Dinner');
    reply.next({ code: 200, body: null });
    expect(await after(1000)).toEqual({ status: 'Done', lines: 1, failed: 0 });
  });

  // The phone still lists the scene when it starts. Once the renewed list lacks it, being gone
  // outranks the reason derived from code 400.
  it('says that the scene is gone, and lists it no more', async () => {
    await after(6000);
    at.sim.deleteScene(dinner().id);
    run('Dinner');
    reply.next({ code: 400, body: null });
    await after(1000);
    expect(document.querySelector('[role=dialog] [role=alert]')?.textContent).toContain(
      'This has been deleted in the meantime',
    );
    expect(TestBed.inject(IntelligentService).getSceneList()).toHaveLength(4);
  });

  // With no network, a null reply is a failure; with a network but no internet it is "lost", yet
  // gives the same reason. A reply with a code is explained by that code.
  it.each([
    [
      'the phone has no network',
      true,
      null,
      'Scenes need the internet, and there is none just now.',
    ],
    ['there is no internet behind the network', false, null, 'Scenes need the internet'],
    ['the gateway is away', false, { code: 590, body: null }, 'The gateway is offline or'],
  ])('says that %s', async (_, isOffline, answer, words) => {
    TestBed.inject(GlobalService).setNetworkAvailable(false);
    // Must be set before `run`, which reads it once, ahead of the request.
    vi.spyOn(TestBed.inject(HttpService), 'isOffline').mockReturnValue(isOffline);
    run('Dinner');
    reply.next(answer);
    await after(0);
    expect(document.querySelector('[role=dialog] [role=alert]')?.textContent).toContain(words);
  });

  // Once the dialog is hidden, the answer goes to a toast instead, with the scene's name in front.
  // A success would stay silent.
  it.each([
    [{ code: 500, body: null }, 'Dinner: Server internal error'],
    [null, `Dinner: ${unknown}`],
  ])('tells of the answer %j also when the dialog was closed before', (answer, words) => {
    const tell = vi.spyOn(TestBed.inject(CustomToastService), 'showFailToast');
    run('Dinner');
    fixture.componentInstance.hide();
    reply.next(answer);
    expect(tell).toHaveBeenCalledExactlyOnceWith(words);
  });

  // The error code may lie at the top of the data or one level deeper; 0 means success.
  it.each([
    [{ error: 0 }, 'Done'],
    [{ data: { error: 3 } }, 'Failed'],
  ])('hears the gateway answer %j', async (data, status) => {
    vi.spyOn(TestBed.inject(CmdApiService), 'executeScene').mockReturnValue(true);
    const [scene] = TestBed.inject(IntelligentService).getSceneList();
    void fixture.componentInstance.runOnGateway(scene);
    expect(await after(1000)).toMatchObject({ status: 'Executing' });
    TestBed.inject(EventBusService).publish('scene/execute/rsp', { data });
    // Runs past the 30-second limit, which must not turn an answer already heard into "lost".
    expect(await after(31_000)).toMatchObject({ status });
  });

  // The limit gives "lost" first, and the late 200 corrects it without starting the lines over.
  it('believes an answer that comes late, but not that of a scene run before', async () => {
    run('Dinner');
    // Kept because the next run replaces `reply`.
    const first = reply;
    await after(31_000);
    first.next({ code: 200, body: null });
    expect(await after(0)).toEqual({ status: 'Done', lines: 2, failed: 0 });

    // Starting another scene closes the first showing, so its answer no longer touches the dialog.
    // Its promise resolves, while that of the second is still pending: hence one.
    run('Film');
    first.next({ code: 200, body: null });
    expect(await after(1000)).toMatchObject({ status: 'Executing', lines: 0 });
    expect(closed).toBe(1);
  });
});
