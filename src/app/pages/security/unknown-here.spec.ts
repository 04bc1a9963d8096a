/*
 * Runs the pages of the security mode against a simulated household whose state the phone knows
 * only in part: a device was added elsewhere, a type is missing, or the cloud is slow or cut off.
 * Each test prepares the simulated home, opens a page with `open`, lets fake time pass with
 * `wait`, and compares what is shown, told and stored. Toasts, dialogs and the way back are
 * replaced by entries in `told`, so their order can be checked as well.
 */
import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { TestHousehold } from '../../../test-cloud-calls';
import { createPage } from '../../../test-page';
import { CustomToastService } from '../../service/custom-toast.service';
import { getDeviceType } from '../../service/device/type-lists';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { HomeKnowledge } from '../../service/home/home-knowledge';
import type { DeviceRecord } from '../../service/model/device';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { WayOut } from '../../service/navigator/way-out';
import { CurtainComponent } from '../panel/curtain/curtain.component';
import { SecurityComponent as SceneStepComponent } from '../scene/security/security.component';
import { AlarmLightComponent } from './alarm-light/alarm-light.component';
import { AudibleAlarmComponent } from './audible-alarm/audible-alarm.component';
import { SecurityPage } from './main/security.page';
import type { Ticks } from './parts/ticks';
import { SceneComponent } from './scene/scene.component';
import { ScopeDetailComponent } from './scope-detail/scope-detail.component';
import { ScopeComponent } from './scope/scope.component';
import { TimerComponent } from './timer/timer.component';

/**
 * The least that the helpers need of a page: `open` enters it by hand, and some tests leave it.
 */
interface Page {
  ionViewWillEnter(): void;
  onBack(): void;
}

describe('the security mode, where this phone doesn’t know all', () => {
  let at: TestHousehold;
  let fixture: ComponentFixture<Page>;
  let told: unknown[];
  /** A device that another phone has added after this one had read the home. */
  let added: string;

  // Renders before the clock moves, so that effects of the last step can start their timers, and
  // again after it, so that the results are on the screen.
  const wait = async (ms = 1000) => {
    fixture.detectChanges();
    await vi.advanceTimersByTimeAsync(ms);
    fixture.detectChanges();
  };
  // Nothing calls the Ionic hook in a test, so it is called here, after the first rendering.
  // Waiting 0 ms lets promises and due timers run, but no delayed answer arrive.
  const open = async <T extends Page>(page: Type<T>, params = {}) => {
    const opened = createPage(page, params);
    fixture = opened;
    fixture.detectChanges();
    fixture.componentInstance.ionViewWillEnter();
    await wait(0);
    return opened.componentInstance;
  };
  // The label must match the whole trimmed text. A button that isn't there makes the test fail
  // right here.
  const tap = (label: string) =>
    [...(fixture.nativeElement as HTMLElement).querySelectorAll('button')]
      .find(({ textContent }) => textContent.trim() === label)!
      .click();
  const shown = () => (fixture.nativeElement as HTMLElement).textContent;
  const reload = () => TestBed.inject(HomeKnowledge).reload();
  // Searches the whole document and not just the page's own element, so dialogs attached elsewhere
  // are found too.
  const offered = () =>
    [...document.querySelectorAll('[role=dialog] .row-label')].map((it) => it.textContent.trim());

  beforeEach(async () => {
    vi.useFakeTimers();
    at = new TestHousehold();
    // The order matters: the detector is taken out, the phone reads the home for six seconds, and
    // only after `connect` is it put back, straight into the simulated table. So the household has
    // a device which the phone hasn't read.
    added = at.idOf('Smoke detector');
    const devices = at.sim.things[at.sim.mainGateway!].devices!;
    const { [added]: theirs } = devices;
    delete devices[added];
    at.open();
    await vi.advanceTimersByTimeAsync(6000);
    at.connect();
    devices[added] = theirs;
    told = [];
    const toast = TestBed.inject(CustomToastService);
    // Only the first argument is kept, the text code. The replaced dialog never calls its
    // handlers, so a question stays unanswered and whatever depends on a yes doesn't happen.
    for (const way of ['showErrorToast', 'showSuccessMessageToast', 'showAlertDialog'] as const) {
      vi.spyOn(toast, way).mockImplementation((what: unknown) => void told.push(what));
    }
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'canHomeEdit').mockReturnValue(true);
    vi.spyOn(TestBed.inject(NavigatorService), 'pop').mockImplementation(() => told.push('back'));
  });
  afterEach(() => vi.useRealTimers());

  describe.each<[string, Type<Page>]>([
    ['on its page', SecurityPage],
    ['by a scene', SceneStepComponent],
  ])('arming %s', (_, page) => {
    it.each([
      [
        'offers the ranges once they are read',
        { delay: 4000 },
        ['The whole house', 'Ground floor'],
        [],
      ],
      ['does nothing while they can’t be read', { cut: true }, [], ['network_error']],
    ])('%s', async (_, fault, ranges, words) => {
      // A case brings either a delay of 4 s, which fits into the 10 s waited below, or a cut that
      // lasts for all tries. Neither may arm: the first only offers ranges, the second only tells
      // the error.
      at.fail({ operation: 'GET automation-management/security-service', times: 99, ...fault });
      await open(page);
      tap('Arm');
      await wait(10_000);
      expect([offered().slice(0, 2), told, at.sim.security.enable]).toEqual([ranges, words, 0]);
    });
  });

  it.each([
    ['at once', () => undefined, [1, []]],
    ['not before it is read what reports may have been missed', reload, [0, ['network_error']]],
  ])('arms a home without ranges %s', async (_, happen, result) => {
    at.sim.security.range = [];
    await open(SecurityPage);
    await wait(6000);
    // The ranges were read before the cut, so the first case arms from what is known. In the
    // second, `reload` makes that knowledge doubtful, the new reading fails, and nothing is armed.
    at.fail({ operation: 'GET automation-management/security-service', times: 99, cut: true });
    await wait(12_000);
    happen();
    tap('Arm');
    await wait();
    expect([at.sim.security.enable, told]).toEqual(result);
  });

  it('asks before it arms a home whose only sensor may be a lamp, and promises nothing', async () => {
    const lamp = at.idOf('Table light');
    // Takes out each device that counts as a sensor and leaves the lamp without a type, so it
    // can't be ruled out that the lamp is one.
    for (const { devices = {} } of Object.values(at.sim.things)) {
      for (const [id, device] of Object.entries(devices)) {
        if (getDeviceType(device as DeviceRecord) === 'sensor') delete devices[id];
        if (id === lamp) Object.assign(device, { type: null });
      }
    }
    at.sim.security.range = [];
    reload();
    await open(SecurityPage);
    await wait(6000);
    tap('Arm');
    await wait(25_000);
    // One question and nothing armed, as nobody answers it. Then the home is armed from the
    // simulator's side, and the page must admit its doubt instead of showing plain protection.
    expect([at.sim.security.enable, told]).toEqual([0, ['security.scope.ask_unsure']]);
    at.sim.arm(1);
    await wait(25_000);
    expect(shown()).toContain('We can’t tell whether your home has a sensor');
  });

  it.each<[string, Type<Page>, number, unknown[]]>([
    ['arms a home without ranges before the user can leave', SecurityPage, 0, [1, [], []]],
    ['asks first after a sleep', SecurityPage, 60_000, [0, ['The whole house'], []]],
    ['holds nobody who only makes a scene', SceneStepComponent, 0, [0, [], ['back']]],
  ])('%s, on a slow network', async (_, type, slept, result) => {
    at.sim.security.range = [];
    at.fail({ operation: 'GET automation-management/security-service', times: 99, delay: 4000 });
    const page = await open(type);
    tap('Arm');
    await wait();
    // One second after the tap the answer, due after four, is still out. The security page holds
    // the user until it has armed; the scene page lets go at once, and arms nothing.
    TestBed.inject(WayOut).back(() => page.onBack());
    // Moves the date without firing timers, as when a phone sleeps. After a minute of that the tap
    // is too old to arm by itself, and the ranges are offered instead.
    vi.setSystemTime(Date.now() + slept);
    await wait(10_000);
    expect([at.sim.security.enable, offered(), told]).toEqual(result);
  });

  it.each<Type<Page>>([AudibleAlarmComponent, ScopeComponent, TimerComponent])(
    'reads by itself what it could not read before the connection was back: %o',
    async (page) => {
      at.fail({ operation: 'GET automation-management/security-service', times: 99, cut: true });
      await open(page);
      await wait();
      expect(shown()).toContain('Retry');
      at.mend();
      // Nobody taps "Retry" here: the reload alone must make the failed page read again.
      reload();
      await wait(10_000);
      expect(shown()).not.toContain('Retry');
    },
  );

  it.each<Type<Page>>([SecurityPage, SceneStepComponent])(
    'says nothing of missing sensors in a home that is unread: %o',
    async (page) => {
      // Switches to a home of which nothing was read, where an empty roster is no proof that
      // sensors are missing.
      at.home.setHomeInfo({ homeId: 'other' });
      await open(page);
      expect(shown()).not.toContain('no sensor');
    },
  );

  // The action is stored as JSON text, of which only the ids are compared.
  const lampsOf = (stored: unknown) =>
    (JSON.parse(String(stored)) as { id: string }[]).map(({ id }) => id);
  // Each row has the page, how ids get into the simulated store, and how they are read back, since
  // the three lists are kept in different shapes.
  it.each<[string, Type<Page & { ticks: Ticks }>, (ids: string[]) => void, () => string[]]>([
    [
      'the lights that flash',
      AlarmLightComponent,
      (ids) => {
        const action = ids.map((id) => ({ id, type: 'device', payload: { alarm: { 1: 1 } } }));
        at.sim.tellEntry(at.sim.mainGateway!, 'automation', {
          999: Object.assign(at.sim.things[at.sim.mainGateway!].automation![999], {
            action: JSON.stringify(action),
          }),
        });
      },
      () => lampsOf(at.sim.things[at.sim.mainGateway!].automation![999].action),
    ],
    [
      'the sirens',
      AudibleAlarmComponent,
      (serialNoList) => (at.sim.security.action = [{ type: 1, enable: 1, serialNoList }]),
      () => at.sim.security.action.flatMap(({ serialNoList }) => serialNoList ?? []),
    ],
    [
      'the sensors of a range',
      ScopeDetailComponent,
      (ids) => (at.sim.security.range[0].deviceList = ids),
      () => at.sim.security.range[0].deviceList,
    ],
  ])('keeps of %s a new one, and drops one that is gone', async (_, type, store, stored) => {
    // The cloud doesn't say what this is.
    const unclear = at.idOf('Table light');
    Object.assign(at.sim.things[at.sim.mainGateway!].devices![unclear], { type: null });
    // One id is new to the phone, one belongs to no device, and one has no known type. Only the
    // second may be dropped on saving.
    store([added, 'gone', unclear]);
    const page = await open(type, type === ScopeDetailComponent ? { id: 1 } : {});
    await wait();
    // Ticking one more device makes the choice differ from the stored one, so that there is
    // something to save.
    const [first] = page.ticks.listed();
    page.ticks.toggle([first]);
    // The range has a save of its own, while the other two pages save when they are left.
    if (page instanceof ScopeDetailComponent) void page.onSave();
    else page.onBack();
    await wait(25_000);
    // The new and the unclear id are still there, the ticked one has joined them and "gone" is
    // missing. Sorting both sides keeps the order out of it, and "back" comes last because the
    // page closes after the write.
    expect([stored().sort(), told.at(-1)]).toEqual([[added, first.id, unclear].sort(), 'back']);
  });

  it('says neither "None" nor "gone" of a siren of which the cloud doesn’t say what it is', async () => {
    const siren = at.idOf('Siren');
    at.sim.security.action = [{ type: 1, enable: 1, serialNoList: [siren] }];
    Object.assign(at.sim.things[at.sim.mainGateway!].devices![siren], { type: null });
    reload();
    await open(AudibleAlarmComponent);
    await wait(6000);
    // The pattern is tied to the end of the text, so nothing such as "None" may follow the notice.
    expect(shown()).toMatch(/Can’t be shown at the moment $/);
    await open(CurtainComponent, { deviceId: siren });
    expect(shown()).toMatch(/Can’t be shown at the moment/);
  });

  it('asks before a range is deleted that a new scene arms', async () => {
    const [{ rangeId }] = at.sim.security.range;
    const page = await open(ScopeDetailComponent, { id: rangeId });
    await wait();
    const arming = {
      id: 'VIRTSECURITYNODE',
      type: 'security',
      payload: { enable: 1, rangeID: rangeId },
    };
    // The scene is added after the page was opened, so the deletion must look for it anew. The
    // range is still stored at the end because the question gets no answer.
    at.sim.addScene({ sceneName: 'Good night', sceneType: 'scene', action: [arming] });
    void page.onDelete(Number(rangeId));
    await wait(25_000);
    expect([told, at.sim.security.range[0].rangeId]).toEqual([
      ['alert.delete_range_prompt'],
      rangeId,
    ]);
  });

  it('calls no range deleted before the ranges are read', async () => {
    await open(SceneComponent);
    // Looks right after opening, when a range that isn't found may just be unread.
    expect(shown()).not.toMatch(/deleted|None/);
  });
});
