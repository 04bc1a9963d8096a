/*
 * Drives the editor page through its lifecycle hooks and its buttons against a simulated home, and
 * compares what the user is told, where the app goes and what is written to the cloud. The stubbed
 * cloud calls stay open until a test answers them, so it can leave the page, change the record
 * elsewhere or type on while a save is pending. Time is faked, and moves as the tests let it pass.
 * Changes from other phones are made straight in the simulator. The last groups deal with steps
 * whose device this phone doesn't know, with an installer's trial and with templates.
 */
import { TestHome } from '../../../../test-home';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { Subject, map, of, timer } from 'rxjs';
import { execute } from '../../../../../simulator/home/commands';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CmdService } from '../../../service/cmd/cmd.service';
import { type AlertButton, CustomToastService } from '../../../service/custom-toast.service';
import { EngmodeService } from '../../../service/engmode.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { InfraredService } from '../../../service/infrared.service';
import { IntelligentService } from '../../../service/intelligent.service';
import { ALWAYS } from '../../../service/intelligent/clock-time';
import { CloudLists } from '../../../service/intelligent/cloud-lists';
import type { CmdBody } from '../../../service/model/cmd-body';
import type { Result } from '../../../service/model/result';
import type { EditingScene, SceneAction, SceneStep } from '../../../service/model/scene';
import { type SecurityRange, securityConfig } from '../../../service/model/security';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { SecurityService } from '../../../service/security.service';
import { DetailComponent } from './detail.component';

/**
 * It has neither id nor name: the editor names it, and its first save is a createScene. As an
 * automation it also skips the device check that a manual scene goes through.
 */
const NEW_AUTOMATION = {
  conditions: [{ type: 'timer', payload: { time: 'sunset', oneTime: 1 } }],
  actions: [{ type: 'notification' }],
};

describe('the editor of scenes and automations', () => {
  let at: TestHome;
  let scenes: IntelligentService;
  let fixture: ComponentFixture<DetailComponent>;
  /** What the user was told, and where the app went. */
  let seen: string[];
  // One entry for each stubbed write, with the call's name first, which moves the arguments up by
  // one. In an edit, enable is at 1, the icon at 2, the home at 3, the id at 4, the name at 5, the
  // actions at 6, the valid time at 8 and the triggers at 10. A create has no id before the name,
  // so there the name is at 4 and the actions at 5.
  let written: unknown[][];
  // Shared by the three stubbed calls. A call stays pending until answer() emits, which is what
  // lets a test act in between.
  let cloud: Subject<Result>;
  // The buttons of the latest question, which is never drawn: a test answers it by calling a
  // handler.
  let question: { yes?: AlertButton; no?: AlertButton };

  beforeEach(() => {
    vi.useFakeTimers();
    [seen, written, cloud, question] = [[], [], new Subject(), {}];
    at = new TestHome().open();
    for (const call of ['createScene', 'editScene', 'deleteScene']) {
      at.cloud[call] = (...args: unknown[]) => (written.push([call, ...args]), cloud);
    }
    scenes = TestBed.inject(IntelligentService);
    scenes.getSceneListFromCloud(at.sim.homeId);
    const toast = TestBed.inject(CustomToastService);
    vi.spyOn(toast, 'showToast').mockImplementation(({ type, message }) => {
      // Notices of waiting are left out, so that an empty list means the user has been told no
      // outcome yet.
      if (type !== 'wait') seen.push(message!);
    });
    vi.spyOn(toast, 'showAlertDialog').mockImplementation((_, __, yes, no) => {
      question = { yes, no };
    });
    const navigator = TestBed.inject(NavigatorService);
    vi.spyOn(navigator, 'navigateBack').mockImplementation((url) => {
      seen.push(url);
    });
    // Stands for where the app is heading. The page reloads its record only while
    // leadsTo('/scene/detail') holds, so this starts there, and changes once a tapped step leads
    // to another page.
    let next = '/scene/detail';
    vi.spyOn(navigator, 'navigateForward').mockImplementation((url) => (next = url));
    vi.spyOn(navigator, 'leadsTo').mockImplementation((url) => url === next);
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'canHomeEdit').mockReturnValue(true);
    vi.spyOn(TestBed.inject(CmdService), 'send').mockImplementation((command) => {
      const { topic, data } = command as CmdBody;
      // Commands act on the simulated home at once instead of going over a connection. The data is
      // copied, so the simulator doesn't share the caller's object.
      execute(at.sim, { serial: at.sim.mainGateway!, topic, data: { ...data } }, () => undefined);
      return true;
    });
  });

  function open(scene: Partial<EditingScene>): void {
    // This comes before the component is made, because its fields read the current scene and its
    // turn as they are initialised.
    scenes.setCurrentScene(scene);
    fixture = TestBed.createComponent(DetailComponent);
    enter();
  }
  function enter(): void {
    // TestBed knows nothing of Ionic's page hooks, so they are called by hand. ionViewDidEnter
    // isn't among them here; the test that needs it calls it itself.
    fixture.componentInstance.ionViewWillEnter();
    fixture.detectChanges();
  }
  /** As another page of the editor does it. */
  function changeElsewhere(change: Partial<EditingScene>): void {
    // The order is that of real navigation: the visit ends, the shared scene changes, and the next
    // visit picks the change up in initScene.
    fixture.componentInstance.ionViewWillLeave();
    scenes.changeCurrentScene(change);
    enter();
  }
  async function pass(ms: number): Promise<void> {
    // The async form also lets promises settle between timers. Even pass(0) is of use: it brings
    // the page up to date after a tap or an answer.
    await vi.advanceTimersByTimeAsync(ms);
    fixture.detectChanges();
  }
  // Looks through the whole document, so it also finds buttons that are drawn outside the page's
  // own element. The text must match entirely, and undefined means that there is no such button.
  const button = (text: string) =>
    [...document.querySelectorAll('button')].find((it) => it.textContent.trim() === text);
  async function tap(text: string): Promise<void> {
    button(text)!.click();
    await pass(0);
  }
  async function answer(code: number): Promise<void> {
    // The subject isn't completed, so it can answer later calls too. Calls that have not
    // subscribed by now don't get this answer.
    cloud.next({ code, body: null });
    await pass(0);
  }
  async function rename(name: string): Promise<HTMLInputElement> {
    const field = fixture.nativeElement.querySelector('[appSecurity], input') as HTMLInputElement;
    field.dispatchEvent(new Event('focus'));
    field.value = name;
    // A stored record's name is saved when the field is left, so the blur starts a write. Its
    // answer is still open when this returns.
    for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event));
    await pass(0);
    return field;
  }
  // Looks the automation up afresh on each call, so that it gives the record as the lists have it
  // now.
  const stored = (name: string) => scenes.getAutoList().find((it) => it.name === name)!;
  const switching = (name: string, status: object): SceneStep => {
    const device = { ...at.device(name)!, name };
    return { type: 'device', id: device.id, name, device, payload: { status: { ...status } } };
  };

  it('names a new record, keeps it when the cloud refuses, and leaves once it is taken', async () => {
    // This name is taken before the editor opens, so the new record becomes 'Automation 2'. The
    // second try has to keep that name and not count on to 3.
    at.sim.addScene({ sceneName: 'Automation 1', action: [] });
    scenes.getSceneListFromCloud(at.sim.homeId);
    open(NEW_AUTOMATION);
    await tap('Save');
    at.sim.arm(1);
    await pass(1000);
    await answer(1109);
    await tap('Save');
    await answer(200);
    // The page leaves LEAVE_MS after the success, so '/scene' is seen only once time has passed.
    await pass(2000);
    expect(written.map((call) => call[4])).toEqual(['Automation 2', 'Automation 2']);
    expect(seen).toEqual(['Network request failure', 'Success to add', '/scene']);
  });

  it('reads the names of all others before it gives one of them to a new record', async () => {
    // An automation has this name, while the new record is a manual scene: names are compared
    // across both kinds.
    const name = 'Garden at dusk';
    // With the lists forgotten, knowsOthers() is false and onSave has to load them first. Without
    // that step the name would look free and the record would be written.
    TestBed.inject(CloudLists).clear();
    open({ name, conditions: [{ type: 'manual' }], actions: [{ type: 'security', payload: {} }] });
    await tap('Save');
    expect([seen, written]).toEqual([['Name already exists'], []]);
  });

  it('makes one record of two taps when the answer is lost, and leaves with it', async () => {
    open(NEW_AUTOMATION);
    const { getSceneList } = at.cloud;
    // The create gets no answer, and the list can't be read either, so there is no way to find out
    // whether the record was made.
    at.cloud['getSceneList'] = () => of(null);
    await tap('Save');
    await pass(20_000);
    expect(seen).toEqual([expect.stringContaining('can’t tell')]);

    at.cloud['getSceneList'] = getSceneList;
    // The create turns out to have arrived. The second save finds this record under the name it
    // had sent, and edits it. That name isn't held against the new record, since isNameTaken()
    // leaves out a name that the page has tried itself.
    at.sim.addScene({ sceneName: 'Automation 1', sceneType: 'auto', trigger: [], action: [] });
    scenes.getSceneListFromCloud(at.sim.homeId);
    await tap('Save');
    await answer(200);
    await pass(2000);
    expect(written.map(([call]) => call)).toEqual(['createScene', 'editScene']);
    // The user is still told of an addition, though the last call was an edit: the page's own
    // scene had no id when it was saved. The slice skips the message of the lost answer.
    expect(seen.slice(1)).toEqual(['Success to add', '/scene']);
  });

  it('makes one record when links lead away while it is saved, and before it has left', async () => {
    open(NEW_AUTOMATION);
    await tap('Save');
    // The visit ends while the create is pending, so its success isn't shown. The record exists
    // all the same, and the next save must edit it.
    fixture.componentInstance.ionViewWillLeave();
    at.sim.addScene({ sceneName: 'Automation 1', sceneType: 'auto', trigger: [], action: [] });
    await answer(200);
    enter();
    await tap('Save');
    await answer(200);
    // The page is left between the success and the delayed way out, which belongs to this visit
    // and doesn't happen.
    fixture.componentInstance.ionViewWillLeave();
    await pass(2000);
    enter();
    // The state is still 'over', which ionViewWillEnter leaves as it is, so the page goes away as
    // soon as it is shown again.
    fixture.componentInstance.ionViewDidEnter();
    expect(written.map(([call]) => call)).toEqual(['createScene', 'editScene']);
    expect(seen).toEqual(['Success to add', '/scene']);
  });

  it('keeps what another phone has changed in the meantime', async () => {
    const { id, name } = stored('Garden at dusk');
    open(stored(name));
    changeElsewhere({ icon: 'custom-1' });
    const other = at.sim.scene(id)!;
    // Changed in the simulator without asking for the lists again, so the page still holds the old
    // name and triggers when it saves. The two versions have to be brought together during the
    // save.
    other.sceneName = 'Garden at night';
    const device = { type: 'DoorSensor' };
    const alarm = {
      type: 'device',
      id: at.idOf('Door contact'),
      payload: { firstAlarm: 1 },
      device,
    };
    Object.assign(other, {
      logic: 'and',
      trigger: JSON.stringify([...JSON.parse(other.trigger!), alarm]),
    });
    await tap('Save');
    await answer(200);
    // One call carries both the icon chosen here and the name given elsewhere. A save of the
    // page's own copy alone would undo the other phone's work.
    expect(written.map((call) => call.slice(2, 6))).toEqual([
      ['custom-1', at.sim.homeId, id, other.sceneName],
    ]);
    const [logic, triggers] = written[0].slice(-2);
    expect([logic, triggers]).toMatchObject(['or', [{ type: 'timer' }, { id: alarm.id }]]);
  });

  it.each(['scene', 'automation'])('deletes the %s on the screen, and no other', async (kind) => {
    // Takes the second record of the list, so that a deletion that always hit the first one would
    // be noticed.
    const [, record] = kind === 'scene' ? scenes.getSceneList() : scenes.getAutoList();
    open(record);
    await tap('More');
    await tap('Delete');
    // The stub deletes nothing by itself. The record has to be gone from the simulator before the
    // answer, in case the lists are read again.
    at.sim.deleteScene(record.id);
    await answer(200);
    expect(written).toEqual([['deleteScene', at.sim.homeId, record.id]]);
    // No time passes after the answer, so the page hasn't left yet and '/scene' is missing here.
    expect(seen).toEqual(['Success to delete']);
  });

  it('asks before changes are lost, until they are stored', async () => {
    open(stored('Garden at dusk'));
    // Coming back without a change must not look like one, though initScene settles the name, the
    // logic and the actions anew on each entry.
    changeElsewhere({});
    expect(button('Save')).toBeUndefined();
    changeElsewhere({ actions: [{ type: 'notification' }] });
    fixture.componentInstance.onBack();
    expect(seen).toEqual([]);
    // The "yes" of the question saves. The second onBack() then finds nothing unsaved and leaves
    // without asking.
    question.yes!.handler!();
    await pass(0);
    await answer(200);
    fixture.componentInstance.onBack();
    expect(seen).toEqual(['Success to edit', '/scene']);
  });

  it('asks before a new record is thrown away, but not before anything was changed', async () => {
    const lamp = switching('Kitchen switch', { 1: 1 });
    const place = { type: 'device', is_template: true, text: 'a light' };
    const conditions = [{ type: 'manual' }];
    // A recommended scene is its own starting point in begunAs(), so nothing counts as unsaved
    // yet, and leaving goes back with pop() to the page it came from.
    open({ conditions, actions: [place], is_template: true });
    const pop = vi.spyOn(TestBed.inject(NavigatorService), 'pop').mockReturnValue();
    fixture.componentInstance.onBack();
    expect(pop).toHaveBeenCalledOnce();
    changeElsewhere({ actions: [lamp] });
    fixture.componentInstance.onBack();
    // Without is_template the starting point keeps the manual condition and drops the actions. The
    // scene thus has 2 steps against 1, and the lamp counts as a change although nothing was
    // touched on the page.
    open({ conditions, actions: [lamp] });
    fixture.componentInstance.onBack();
    expect(pop).toHaveBeenCalledOnce();
    // The "no" throws the record away. As this one isn't recommended, the way out is '/scene' and
    // not pop(), whose count stays at one.
    question.no!.handler!();
    expect([seen, written]).toEqual([['/scene'], []]);
  });

  it('saves a name while the user goes on, and asks no device about it', async () => {
    const [scene] = scenes.getSceneList();
    open(scene);
    const field = await rename('Movie');
    await answer(500);
    const words = fixture.nativeElement.querySelector('.field-error').textContent;
    // After the refusal the field has the stored name again, with some words below it. Which words
    // they are doesn't matter here.
    expect([words.trim(), field.value]).toEqual([expect.stringMatching(/./), scene.name]);

    await rename('Cinema');
    // A name on its way doesn't count as unsaved, so the page leaves without a question, and
    // '/scene' is seen before the success.
    fixture.componentInstance.onBack();
    await answer(200);
    expect(written.map((call) => call[5])).toEqual(['Movie', 'Cinema']);
    // Nothing has reached the devices: a name goes through saveLook(), past the device check that
    // onSave() runs for a manual scene.
    expect([seen, at.sim.received]).toEqual([['/scene', 'Success to edit'], []]);
  });

  it.each([
    ['', false],
    [', also beside an unsaved step', true],
  ])('shows a new name on a page that was opened before it was stored%s', async (_, isChanged) => {
    const [scene] = scenes.getSceneList();
    open(scene);
    await rename('Cinema');
    fixture.componentInstance.ionViewWillLeave();
    // This is the record from before the new name, so the second page begins with the old one
    // while the first page's write is still open.
    open(scene);
    if (isChanged) changeElsewhere({ actions: scene.actions.slice(1) });
    // The stubbed edit leaves the simulator alone, so the name is put there by hand before the
    // answer makes the page read it.
    at.sim.scene(scene.id)!.sceneName = 'Cinema';
    await answer(200);
    expect(fixture.nativeElement.querySelector('input').value).toBe('Cinema');
    // Beside an unsaved step, reload() takes over the look alone, and "Save" stays. Without one it
    // takes the whole record, and nothing is left to save.
    expect(!!button('Save')).toBe(isChanged);
  });

  it('hands the next page the step that was tapped while a new name was on its way', async () => {
    const { id } = stored('Nobody in bed');
    open(stored('Nobody in bed'));
    await rename('Empty bed');
    // The tap hands the action to the next page and navigates, so leadsTo() turns false for the
    // editor. A reload at this moment would run initScene(), whose setAction() without a step
    // would take that action away again.
    await tap('Turn off Bedside lamp');
    at.sim.scene(id)!.sceneName = 'Empty bed';
    await answer(200);
    expect([seen, scenes.getAction().type]).toEqual([['Success to edit'], 'device']);
  });

  it('tells a tap on "Save" what became of the new name that it has sent off', async () => {
    open(stored('Garden at dusk'));
    await rename('Refused');
    // The name is still being sent, so onSave() waits for its answer in hasMore() before it
    // decides whether anything is left to write.
    fixture.componentInstance['onSave']();
    await pass(1000);
    expect(seen).toEqual([]);
    // The refusal puts the old name back. hasMore() sees that the look has changed while it
    // waited, and shows the name's error as a toast.
    await answer(1109);
    fixture.componentInstance['onPickIcon']('custom-1');
    await pass(0);
    await answer(200);
    await rename('Taken');
    fixture.componentInstance['onSave']();
    await answer(200);
    // Of the three successes, one is the icon's and two belong to 'Taken': one for the write
    // itself, and one for the tap on "Save" that waited for it.
    expect(seen).toEqual(['Network request failure', ...Array(3).fill('Success to edit')]);
    // The stub never stores 'custom-1', so the simulator's record still has 'nighttime', and the
    // last call carries that icon again.
    expect(written.map((call) => [call[5], call[2]])).toEqual([
      ['Refused', 'nighttime'],
      ['Garden at dusk', 'custom-1'],
      ['Taken', 'nighttime'],
    ]);
  });

  // Each row has the names in the order of typing with the code that answers each, then the name
  // that must remain and the words expected below the field.
  it.each<[string, [string, number][], string, string]>([
    [
      'the old one again',
      [
        ['Bed', 200],
        ['Nobody in bed', 200],
      ],
      'Nobody in bed',
      '',
    ],
    [
      'the last, though the first is refused',
      [
        ['Bed', 1109],
        ['Free', 200],
      ],
      'Free',
      '',
    ],
    [
      'the second, when the first is refused again',
      [
        ['Bed', 200],
        ['Free', 200],
        ['Bed', 1109],
      ],
      'Free',
      'Network request failure',
    ],
  ])('keeps of quick names %s, and what another phone has added', async (_, tries, name, fault) => {
    const { id } = stored('Nobody in bed');
    const record = at.sim.scene(id)!;
    const codes = tries.map(([, code]) => code);
    at.cloud['editScene'] = (...[, icon, , , sceneName, action]: unknown[]) => {
      // The code is taken when the call is made, but the edit happens with the answer 1500 ms
      // later. Until then a reader still finds the old record.
      const code = codes.shift()!;
      const edit = () => code === 200 && at.sim.editScene(id, { icon, sceneName, action });
      return timer(1500).pipe(map(() => ({ code, body: edit() })));
    };
    open(stored('Nobody in bed'));
    const { action } = at.sim.scenes.find((other) => other.action.includes(at.idOf('Siren')))!;
    // Another phone adds the siren's action to the record after the page has opened. The saves of
    // the name must carry it along and not send the older list of actions.
    record.action = JSON.stringify([record.action, action].flatMap((list) => JSON.parse(list)));
    // rename() lets no time pass, so all names are typed before the first answer at 1500 ms.
    for (const [text] of tries) await rename(text);
    // Enough for three writes one after another, which take 3 × 1500 = 4500 ms.
    await pass(10_000);
    const page = fixture.nativeElement as HTMLElement;
    const shown = [
      page.querySelector('input')!.value,
      page.querySelector('.field-error')?.textContent.trim() ?? '',
    ];
    // The record, the field and the words below it must agree, and with no "Save" button nothing
    // is left unsaved.
    expect([record.sceneName, ...shown, button('Save')]).toEqual([name, name, fault, undefined]);
    expect(page.textContent).toContain('Siren');
  });

  it('switches nothing on by a new name, tells it to the family, and leaves the days as another zone has set them', async () => {
    // One whole day as another time zone has stored it: 8 hours under 7 and the other 16 under 1.
    // Working it out anew from repeat could give other pieces.
    const scope = { 7: [{ start: '16:00', end: '23:59' }], 1: [{ start: '00:00', end: '15:59' }] };
    at.sim.addScene({
      ...{ sceneName: 'Away', sceneType: 'auto', enable: 0, logic: 'or' },
      trigger: JSON.stringify([{ type: 'timer', payload: { time: '07:00', oneTime: 1 } }]),
      action: JSON.stringify([{ type: 'notification', payload: 'Away run.' }]),
      validTime: JSON.stringify({ ...ALWAYS, repeat: [1, 0, 0, 0, 0, 0, 0], scope }),
    });
    scenes.getSceneListFromCloud(at.sim.homeId);
    open(stored('Away'));
    await rename('Gone');
    await answer(200);
    const [, enable, , , , name, actions, , validTime] = written[0];
    // The automation was off and stays off, and the notification's own text follows the new name.
    expect([enable, name, actions]).toMatchObject([0, 'Gone', [{ payload: 'Gone run.' }]]);
    expect(validTime).toMatchObject({ scope });
    expect(button('Save')).toBeUndefined();

    changeElsewhere({ actions: [{ type: 'notification', delay: 60 }] });
    // The new delay is still unsaved. Saving the name must neither send it along nor drop it from
    // the page.
    await rename('Left');
    await answer(200);
    await tap('Save');
    await answer(200);
    // Pairs of enable and the first action's delay. Both names go out with 0 and without the
    // delay; the full save sends the 60 and switches the automation on.
    const sent = written.map((call) => [call[1], (call[6] as SceneAction[])[0].delay]);
    expect(sent).toEqual([
      [0, undefined],
      [0, undefined],
      [1, 60],
    ]);
  });

  it('moves no time that the user has left alone when the phone has gone to another time zone', async () => {
    const [time, period] = ['07:00', { ...ALWAYS, wholeDay: 0, start: '06:00', end: '09:00' }];
    at.sim.addScene({
      ...{ sceneName: 'Away', sceneType: 'auto', logic: 'or', action: '[]' },
      trigger: JSON.stringify([{ type: 'timer', payload: { time, oneTime: 1 } }]),
      validTime: JSON.stringify(period),
    });
    scenes.getSceneListFromCloud(at.sim.homeId);
    open(stored('Away'));
    // The offset counts minutes behind UTC, so -540 means nine hours ahead. It changes after the
    // page has opened, so the times are read in one zone and saved in another.
    vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-9 * 60);
    await rename('Gone');
    await answer(200);
    expect(button('Save')).toBeUndefined();
    changeElsewhere({ actions: [{ type: 'notification' }] });
    await tap('Save');
    for (const call of written) {
      expect([call[8], call[10]]).toMatchObject([period, [{ payload: { time } }]]);
    }
    // One write for the name and one for the whole record. Without this count the loop above would
    // also pass with no call at all.
    expect(written).toHaveLength(2);
  });

  it('shows when a recommended automation may fire, also before it is stored', () => {
    // The end comes from ALWAYS. Without an id, the period is shown only because the valid time
    // has words for its days.
    open({ ...NEW_AUTOMATION, validTime: { ...ALWAYS, wholeDay: 0, start: '18:00' } });
    expect(fixture.nativeElement.textContent).toContain('18:00-23:59');
  });

  it('comes back to its own record from pages on which something else was edited', async () => {
    const { id } = stored('Garden at dusk');
    open(stored('Garden at dusk'));
    changeElsewhere({ actions: [{ type: 'notification' }] });
    fixture.componentInstance.ionViewWillLeave();
    // Another record becomes the current one, as happens when a link leads to its editor. On
    // return the turn no longer matches, and the page puts its own copy back as the current scene,
    // unsaved action included.
    scenes.setCurrentScene(stored('Nobody in bed'));
    scenes.cleanScene();
    enter();
    await tap('Save');
    expect(written.map((call) => call.slice(4, 7))).toMatchObject([
      [id, 'Garden at dusk', [{ type: 'notification' }]],
    ]);
  });

  it('counts the removal of a trigger whose device is gone as a change', () => {
    const automation = stored('Garden at dusk');
    const { conditions } = automation;
    // A step whose device is gone is left out of an automation's save form, so the forms before
    // and after are equal. What gives the change away is stepCount(), which falls by one.
    open({ ...automation, conditions: [...conditions, { type: 'sensor', isDelete: true }] });
    changeElsewhere({ conditions });
    expect(button('Save')).toBeDefined();
  });

  it('stores a scene only once its switches have done what it says', async () => {
    // Two steps for one switch, with different keys in their status. Each is checked by itself,
    // which is why two failures are listed below.
    const actions = [switching('Kitchen switch', { 1: 0 }), switching('Kitchen switch', { 2: 1 })];
    open({ conditions: [{ type: 'manual' }], actions });
    at.sim.faults = { silent: true };
    await tap('Save');
    await pass(10_000);
    expect(document.querySelectorAll('li.failed')).toHaveLength(2);
    // Closing the check with failures reports that it hasn't passed. The page returns to
    // 'editing', which is what allows the second "Save".
    await tap('OK');
    expect(written).toEqual([]);

    await tap('Save');
    await pass(10_000);
    // The switch answers again, so the retry can succeed, and the same "OK" now lets the scene be
    // written.
    at.sim.faults = {};
    await tap('Retry');
    await pass(200);
    await tap('OK');
    expect(written).toHaveLength(1);
  });

  it('stores no key of a remote without its code', async () => {
    const device = at.home.getDevicesOfType('tv')[0];
    const actions = [{ type: 'device', id: device.id, device, payload: { status: 0 } }];
    const library = vi.spyOn(TestBed.inject(InfraredService), 'getCodeList');
    open({ ...NEW_AUTOMATION, actions });
    // Without a code list the save is given up before anything is written, and the page stays
    // ready for another try.
    library.mockResolvedValue(undefined);
    await tap('Save');
    library.mockResolvedValue([{ rid: '', zip: '1', rc_command: { power: { src: 'AB' } } }]);
    await tap('Save');
    // The code is put together from the zip '1' and the src 'AB'. The single entry also shows that
    // the first tap wrote nothing.
    expect(written.map((call) => call[5])).toMatchObject([[{ payload: { code: '01AB' } }]]);
  });

  describe('with a step about something that isn’t in the lists of this phone', () => {
    // The cloud calls whose answers the tests below change, to decide what this phone can know of
    // remotes, devices and security ranges.
    const CALLS = ['getAllShadow', 'getRooms', 'getSecurityAlarmAction'];
    const LEAK = 'Leak in the kitchen';
    const NIGHT = 7777;

    /** The thing has been added elsewhere since this phone has asked last. */
    function addElsewhere(id: string | number, isGone: boolean): void {
      const isIt = (value: unknown) => value === id || (value as SecurityRange).rangeId === id;
      // A replacer for JSON.stringify. It takes the thing out of arrays, and empties values that
      // are kept under its id or are texts containing it, so that no trace of it is left in the
      // reply.
      const lacking = (key: string, value: unknown) => {
        if (Array.isArray(value)) return value.filter((each) => !isIt(each));
        return key === id || (typeof value === 'string' && value.includes(String(id))) ? '' : value;
      };
      const answers = CALLS.map((call) => at.cloud[call]);
      CALLS.forEach((call, place) => {
        // Writing the reply out and reading it back gives a changed copy and leaves the
        // simulator's own objects alone.
        const before = (reply: unknown) => JSON.parse(JSON.stringify(reply, lacking)) as Result;
        at.cloud[call] = () => answers[place]().pipe(map(before));
      });
      // The order matters: the home and the security settings are read while the answers lack the
      // thing, and the full answers come back only afterwards.
      at.open();
      TestBed.inject(SecurityService).getSecurityConfig();
      // Moves the clock without running timers, so that the lists were last asked for 6 seconds
      // ago.
      vi.setSystemTime(Date.now() + 6000);
      if (!isGone) CALLS.forEach((call, place) => (at.cloud[call] = answers[place]));
    }

    beforeEach(() => {
      at.cloud['getSecurityAlarmAction'] = () => at.reply(() => securityConfig(at.sim.security));
      at.sim.security.range[1].rangeId = NIGHT;
      const [remote] = at.home.getDevicesOfType('tv');
      // A remote's action as a record keeps it: under the infrared id and the type IRControl, not
      // under the id of the device that the lists show.
      const action = {
        ...{ type: 'IRControl', classify: 'device', id: remote.irDeviceId, gateway: 'G', delay: 0 },
        payload: { code: '01AB' },
        device: { ...remote, type: 'IRControl', payload: { status: 0 } },
      };
      const arming = { id: 'VIRTSECURITYNODE', type: 'security', classify: 'security' };
      const payload = { enable: 1, rangeID: NIGHT };
      at.sim.addScene({ sceneName: 'TV off', sceneType: 'auto', trigger: [], action: [action] });
      at.sim.addScene({ sceneName: 'Night', action: [{ ...arming, payload }] });
      scenes.getSceneListFromCloud(at.sim.homeId);
    });

    // The ids are functions because the home is built anew before each test and doesn't exist yet
    // when this table is read.
    const THINGS = [
      ['remote', 'TV off', () => at.home.getDevicesOfType('tv')[0].id],
      ['sensor', LEAK, () => at.idOf('Sink leak detector')],
      ['siren', LEAK, () => at.idOf('Siren')],
      ['range', 'Night', () => NIGHT],
    ] as const;
    /** What the cloud tells when it is asked, what is shown then, and whether a new name's save has the step. */
    const ANSWERS = [
      ['nothing', '', true],
      ['that it is there', '', true],
      ['that it is gone', 'deleted', false],
    ] as const;

    describe.each(THINGS)('a %s', (kind, name, idOf) => {
      it.each(ANSWERS)('of which the cloud tells %s', async (answered, shown, isKept) => {
        const record = at.sim.scenes.find(({ sceneName }) => sceneName === name)!;
        // The steps as the record stores them, actions and triggers together. A manual scene has
        // no triggers, hence the empty list.
        const steps = [record.action, record.trigger ?? '[]'].flatMap((text) => JSON.parse(text));
        const id = idOf();
        const isAbout = (step: unknown) => JSON.stringify(step).includes(`${id}`);
        addElsewhere(id, answered === 'that it is gone');
        // Null from all three calls leaves the question open: the thing may be there or not.
        if (answered === 'nothing') for (const call of CALLS) at.cloud[call] = () => of(null);

        const all = [...scenes.getSceneList(), ...scenes.getAutoList()];
        open(all.find((each) => each.id === record.id)!);
        const says = () => /deleted/.exec(fixture.nativeElement.textContent)?.[0] ?? '';
        // Right after opening, the cloud hasn't been heard yet, so nothing may be called deleted
        // even if it turns out to be.
        expect(says()).toBe('');
        await pass(0);
        expect(says()).toBe(shown);
        await rename('New');
        await answer(200);
        // Takes the actions and triggers out of the first write. A manual scene sends no triggers,
        // so they default to none.
        const [[, , , , , , actions, , , , triggers = []]] = written as SceneAction[][][];
        const saved = [...actions, ...triggers].filter(isAbout);
        // A manual scene keeps all that it has had.
        expect(saved).toHaveLength(Number(isKept || kind === 'range'));
        // While nobody knows whether the thing exists, its step must go back as it was stored, not
        // shortened to what this phone understands.
        if (answered === 'nothing') expect(saved).toMatchObject(steps.filter(isAbout));
      });
    });
  });

  describe('while an installer tries the home out', () => {
    beforeEach(() => TestBed.inject(EngmodeService).setIsTrial(true));

    it('waits for the gateway’s report of this very automation', async () => {
      open(NEW_AUTOMATION);
      // Something else happens in the home while the automation is being saved, and must not be
      // taken for its success.
      at.sim.arm(1);
      at.sim.faults = { lateBy: 3000 };
      await tap('Save');
      await pass(1000);
      expect(seen).toEqual([]);
      await pass(4500);
      // The save went to the gateway, so none of the cloud's writes was called.
      expect([seen, written]).toEqual([['Success to add'], []]);
    });

    it('shows a step that is stored also while the gateway tells of it no more than before', async () => {
      at.connect();
      const ask = () => TestBed.inject(CmdApiService).queryScene();
      ask();
      await vi.advanceTimersByTimeAsync(1000);
      at.sim.faults = { lateBy: 3000 };
      // This query is answered 3 seconds late, after the save has been stored, and must not take
      // the page back to an earlier state.
      ask();
      const [scene] = TestBed.inject(EngmodeService).getScenes();
      at.cloud['editScene'] = (...[, icon, , id, sceneName, action]: string[]) => {
        const answer = () => ({
          code: 200,
          body: at.sim.editScene(id, { icon, sceneName, action }),
        });
        return timer(1000).pipe(map(answer));
      };
      open(scene);
      changeElsewhere({
        actions: [...scene.actions, { type: 'security', payload: { enable: 0 } }],
      });
      at.sim.scene(scene.id)!.sceneName = 'Cinema';
      await tap('Save');
      const shown: unknown[] = [];
      // Looks at the page after 2, 3.5 and 5 seconds, so before and after the late answer is due.
      // The name from elsewhere and the new step must be there each time.
      for (const ms of [2000, 1500, 1500]) {
        await pass(ms);
        const { value } = fixture.nativeElement.querySelector('input') as HTMLInputElement;
        shown.push([value, fixture.nativeElement.textContent.includes('Disarm')]);
      }
      expect(seen).toEqual(['Success to edit']);
      expect(shown).toEqual(Array(3).fill(['Cinema', true]));

      // The gateway's next answer has the name, and the one after that the icon.
      await rename('Film');
      await pass(1500);
      fixture.componentInstance['onPickIcon']('custom-1');
      const icons = new Set<string>();
      for (let second = 0; second < 8; second++) {
        await pass(1000);
        // Collects the icon of every second. A single value at the end means that it never jumped
        // back in between, which a look at the last state would miss.
        icons.add(fixture.componentInstance['scene']().icon);
      }
      expect([...icons]).toEqual(['custom-1']);
    });

    it('tells the cloud its own id of a scene', async () => {
      const [scene] = scenes.getSceneList();
      at.cloud['editScene'] = (...args: unknown[]) => (written.push(args), of(null));
      // On trial the scene goes by the gateway's number, which is put in as its id here. The cloud
      // knows it by another one.
      open({ ...scene, id: String(scene.reportId) });
      changeElsewhere({ actions: [{ type: 'security', payload: { enable: 0 } }] });
      await tap('Save');
      // These arguments are recorded without the call's name in front, so the id is at 3 and not
      // at 4.
      expect(written.map((call) => call[3])).toEqual([scene.id]);
    });

    it('asks the gateway for a new name once the cloud has it, and not before', async () => {
      const [scene] = scenes.getSceneList();
      open({ ...scene, id: String(scene.reportId) });
      await rename('Cinema');
      fixture.componentInstance.onBack();
      // The visit is over before the answer comes, and the gateway must be asked all the same: the
      // query can't depend on the page still being open.
      fixture.componentInstance.ionViewWillLeave();
      const asked = () => at.sim.received.map(({ topic }) => topic);
      expect(asked()).toEqual([]);
      await answer(200);
      expect(asked()).toEqual(['scene/query']);
    });
  });

  it('puts a record into the template that an installer builds', async () => {
    const engmode = TestBed.inject(EngmodeService);
    engmode.setInEngmode();
    // The scene already has the id 2, and the automation is given 3: both kinds count on in one
    // row.
    engmode.setToInstallScenes([{ id: '2', name: 'Sleep', lists: [], actionNum: 0 }]);
    // A step that is shown as deleted but not saved: of the two actions, actionNum counts one.
    const gone = { type: 'device', id: '9', stored: { type: 'device', id: '9' }, isDelete: true };
    open({ ...NEW_AUTOMATION, actions: [...NEW_AUTOMATION.actions, gone] });
    expect(fixture.nativeElement.textContent).toContain('Device deleted');
    await tap('Save');
    expect(engmode.getToInstallAutoList()).toMatchObject([
      { id: '3', actionNum: 1, action: expect.stringContaining('notification') },
    ]);
    // Saving into a template leaves at once for the installer's page, with no message and no call
    // to the cloud.
    expect([seen, written]).toEqual([['/engmode/add-scene'], []]);
  });
});
