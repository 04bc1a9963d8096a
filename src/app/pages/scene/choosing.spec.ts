/*
 * Runs the pages on which scenes and devices are shown and picked against a simulated home. The
 * setup opens and connects a fresh home for each test; a test then bends the cloud, the gateway or
 * the record, opens a page and reads the text of the document. Time is faked, so nothing appears
 * until `shown` moves the clock and renders. Many steps depend on their order, above all what
 * happens before and after a page is opened.
 */
import { TestHome } from '../../../test-home';
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import type { ViewWillEnter } from '@ionic/angular/common';
import { Subject, of } from 'rxjs';
import { createPage } from '../../../test-page';
import { CustomToastService } from '../../service/custom-toast.service';
import { EngmodeService } from '../../service/engmode.service';
import { IntelligentService } from '../../service/intelligent.service';
import type { Result } from '../../service/model/result';
import { NavigatorService, type PageParams } from '../../service/navigator/navigator.service';
import { DeviceComponent } from './device/device.component';
import { ListComponent } from './list/list.component';
import { ScenePage } from './main/scene.page';

let at: TestHome;
/**
 * Assigned by `open` and destroyed after each test, so each test has to open a page.
 */
let fixture: ComponentFixture<ViewWillEnter>;

beforeEach(() => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  at = new TestHome().open().connect();
});
afterEach(() => {
  // Destroyed while the clock is still faked, so the page's timers end under the clock that
  // started them.
  fixture.destroy();
  vi.useRealTimers();
});

async function open(page: Type<ViewWillEnter>, params?: PageParams): Promise<void> {
  fixture = createPage(page, params);
  // The test calls the hook itself, as the pages load on entering.
  fixture.componentInstance.ionViewWillEnter();
  await shown();
}
async function shown(): Promise<string> {
  // Lets waiting promises and timers of up to 100 ms run before the page is rendered.
  await vi.advanceTimersByTimeAsync(100);
  fixture.detectChanges();
  // Reads the whole body, so text outside the page's own element counts too.
  return document.body.textContent;
}
/**
 * Needs the exact text, apart from spaces around it. A button that isn't there makes the call
 * throw and the test fail.
 */
const tap = (text: string) =>
  [...document.querySelectorAll('button')].find((it) => it.textContent.trim() === text)!.click();

describe('the scenes page', () => {
  it('doesn’t say that there are no scenes before the cloud has told them', async () => {
    // Kept so that the real reply can be put back before the retry.
    const { getSceneList } = at.cloud;
    const reply = new Subject<Result | null>();
    TestBed.inject(IntelligentService).cleanScene(true);
    at.cloud['getSceneList'] = () => reply;
    await open(ScenePage);
    expect(await shown()).toContain('Loading');
    // Null stands for a failed request: the loading ends, but that is no proof of an empty home,
    // so the invitation must not show.
    reply.next(null);
    expect(await shown()).not.toMatch(/Loading|Create your first/);
    at.cloud['getSceneList'] = getSceneList;
    tap('Retry');
    await shown();
    expect(await shown()).toContain('Good night');
  });

  it('takes what the phone has kept of an empty home for no word of the cloud', async () => {
    TestBed.inject(IntelligentService).cleanScene(true);
    // Differs from the later reply by its message alone; that is what marks the list as kept by
    // the phone.
    at.cloud['getSceneList'] = () => of({ code: 200, message: 'offline', body: [] });
    await open(ScenePage);
    expect(await shown()).toContain('Retry');
    expect(await shown()).not.toContain('Create your first');
    // The cloud is asked again by itself.
    at.cloud['getSceneList'] = () => of({ code: 200, body: [] });
    // No button is tapped here: the page has to ask again within these two seconds.
    await vi.advanceTimersByTimeAsync(2000);
    expect(await shown()).toContain('Create your first');
  });

  it('shows an installer what the gateway holds, and switches it there', async () => {
    const engmode = TestBed.inject(EngmodeService);
    const back = vi.spyOn(TestBed.inject(NavigatorService), 'navigateBack').mockReturnValue();
    engmode.setIsTrial(true);
    // Emptied first, so "Tried" is the one scene that the gateway holds.
    at.sim.scenes = [];
    at.sim.addScene({ sceneName: 'Tried', action: [] });
    engmode.updateAutomations({ 5: { name: 'At dawn', enable: 1, trigger: '[]', action: '[]' } });
    await open(ScenePage);
    expect(await shown()).toContain('Tried');
    expect(await shown()).not.toMatch(/Good night|Recommend/);
    // Fails if an HTTP request is still open, so the page must have shown all this without asking
    // the cloud that way.
    TestBed.inject(HttpTestingController).verify();

    tap('Auto');
    await shown();
    document.querySelector<HTMLElement>('[role=switch]')!.click();
    // The array must match in length and order: one query, then the switch that takes automation 5
    // from `enable` 1 to 0, and nothing else.
    expect(at.sim.received).toMatchObject([
      { topic: 'scene/query' },
      { topic: 'automation/cfg', data: { id: 5, enable: 0 } },
    ]);
    (fixture.componentInstance as ScenePage).onBack();
    expect(back.mock.calls).toEqual([['/engmode/trial-mode', { from: 'gateway-management' }]]);
  });
});

it('marks the scenes that are on a key', async () => {
  const scenes = TestBed.inject(IntelligentService);
  scenes.getSceneListFromCloud(at.sim.homeId);
  const sceneId = scenes.getSceneList().find(({ name }) => name === 'Dinner')!.reportId;
  // The key refers to the scene by its `reportId`, so that is the number the mark has to be found
  // by.
  at.sim.change(at.idOf('Cinema keys'), { payload: { 1: { sceneId } } });
  await open(ListComponent);
  await shown();
  const marked = [...document.querySelectorAll('.linked')].map((it) => it.closest('button')!);
  // Comparing the whole list also proves that no other scene is marked.
  expect(marked.map((row) => row.textContent.trim())).toEqual(['Dinner']);
});

it('adds what is chosen to its own record, after a link has led to the editor of another', async () => {
  const scenes = TestBed.inject(IntelligentService);
  vi.spyOn(TestBed.inject(NavigatorService), 'navigateBack').mockReturnValue();
  scenes.getSceneListFromCloud(at.sim.homeId);
  // The page is opened while this record is being edited, and so has to remember it.
  scenes.setCurrentScene({ id: 'ours' });
  scenes.setMotion({ target: 'action', type: 'add' });
  scenes.setAction({ type: 'scene' });
  await open(ListComponent);
  // Stands for the link: the service now holds another record, with another motion, while the page
  // still exists.
  scenes.cleanScene();
  scenes.setCurrentScene({ id: 'another' });
  scenes.setMotion({ target: 'action', type: 'edit', index: 3 });
  fixture.componentInstance.ionViewWillEnter();
  tap('Dinner');
  // The tap has to bring back "ours" and add to it, rather than replace action 3 of "another".
  expect(scenes.getCurrentScene()).toMatchObject({
    id: 'ours',
    actions: [{ type: 'scene', name: 'Dinner' }],
  });
});

it.each<[string, Type<ViewWillEnter>, PageParams, () => void, string, string]>([
  [
    'scene',
    ListComponent,
    {},
    () => TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId),
    'You have not added any scene',
    'Dinner',
  ],
  [
    'device',
    DeviceComponent,
    { type: 'switch' },
    () => at.home.updateRoomsFromCloud(at.sim.homeId),
    'No device',
    'Reading lamp',
  ],
])('offers each %s once it is told, and doesn’t say before that there is none', async (...row) => {
  const [, page, params, read, none, one] = row;
  // The home is emptied before the page opens, so it starts with nothing told.
  at.home.changeHomeClean();
  at.updates.getThingShadowByHttp();
  await open(page, params);
  // Checked before `read` runs: an empty list alone must not be worded as "none".
  expect(await shown()).not.toContain(none);
  read();
  await shown();
  expect(await shown()).toContain(one);
});

it('takes no device whose gateway is offline, and says so', async () => {
  const told = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertErrorToast');
  at.sim.setOnline(at.idOf('Home hub'), false);
  // The shadows are read again after the hub has gone offline, so that the app knows of it before
  // the page opens.
  at.updates.getThingShadowByHttp();
  await open(DeviceComponent, { type: 'switch' });
  await shown();
  tap('Reading lamp');
  expect(await shown()).not.toContain('When power on');
  // Exactly one message, so the refused tap is neither silent nor told twice.
  expect(told.mock.calls).toEqual([[2014]]);
});
