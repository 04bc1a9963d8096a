/*
 * Runs the security pages against a simulated home, whose gateway and cloud answer the calls,
 * under a fake clock. Before each test, spies on the toasts and the navigator begin to fill one
 * shared list with what the user is told, and the replaced cloud calls fill another with what is
 * written. A typical test sets up the home, opens a page, acts on it, moves the clock until the
 * waits have ended, and compares these lists in order. A cloud call has to be replaced before the
 * action that uses it, and the clock moved before the outcome is read.
 */
import { type Type, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { type Observable, of } from 'rxjs';
import { TestHome } from '../../../test-home';
import { createPage } from '../../../test-page';
import { CustomToastService } from '../../service/custom-toast.service';
import { CmdService } from '../../service/cmd/cmd.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { IntelligentService } from '../../service/intelligent.service';
import type { Result } from '../../service/model/result';
import { securityConfig } from '../../service/model/security';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { HomeGuard } from '../../service/security/home-guard';
import { SecurityService } from '../../service/security.service';
import { AlarmLogComponent } from './alarm-log/alarm-log.component';
import { AlarmLightComponent } from './alarm-light/alarm-light.component';
import { AlarmComponent } from './alarm/alarm.component';
import { AudibleAlarmComponent } from './audible-alarm/audible-alarm.component';
import { SecurityPage } from './main/security.page';
import { MobileAlarmComponent } from './mobile-alarm/mobile-alarm.component';
import { SceneComponent } from './scene/scene.component';
import { ScopeDetailComponent } from './scope-detail/scope-detail.component';
import { ScopeDialogComponent } from './scope-dialog/scope-dialog.component';
import type { SecurityScreen } from './security-screen';
import { TimerDetailComponent } from './timer-detail/timer-detail.component';

let at: TestHome;
/** What the user was told, and "back" when the page went. */
let told: unknown[];
/** What was written to the cloud, without the home's id. */
let written: unknown[][];

/**
 * It changes nothing in the simulated home by itself: a test in which the cloud obeys has to make
 * the change, too.
 */
const YES = { code: 200, body: undefined };

beforeEach(() => {
  vi.useFakeTimers();
  [told, written] = [[], []];
  at = new TestHome().open().connect();
  // The config is built anew at each call, so a test can change at.sim.security at any time and
  // the next read shows it.
  at.cloud['getSecurityAlarmAction'] = () => at.reply(() => securityConfig(at.sim.security));
  // Only the first argument is kept: the code or the text key. The buttons of an alert dialog
  // never run, so an action that asks first stops at its question.
  const tell = (what: unknown) => void told.push(what);
  const toast = TestBed.inject(CustomToastService);
  for (const way of [
    'showErrorToast',
    'showSuccessMessageToast',
    'showAlertMessage',
    'showAlertDialog',
  ] as const) {
    vi.spyOn(toast, way).mockImplementation(tell);
  }
  vi.spyOn(TestBed.inject(DiscoverHelperService), 'canHomeEdit').mockReturnValue(true);
  vi.spyOn(TestBed.inject(NavigatorService), 'pop').mockImplementation(() => tell('back'));
});

/**
 * In the app, Ionic calls ionViewWillEnter; here it is called by hand. Without it
 * ScopeDetailComponent, for one, would neither load nor hear a refusal.
 */
function open<Page extends SecurityScreen>(type: Type<Page>, params = {}): Page {
  const fixture = createPage(type, params);
  fixture.componentInstance.ionViewWillEnter();
  fixture.detectChanges();
  return fixture.componentInstance;
}

/**
 * The first argument, the home's id, is dropped: a call with the home, 1 and 999 is noted as [1,
 * 999].
 */
function answer(call: string, reply: Observable<Result | null> = of(YES)): void {
  at.cloud[call] = (...[, ...fields]: unknown[]) => {
    written.push(fields);
    return reply;
  };
}

/**
 * It replaces the read for the rest of the test, so it has to come after any read that should
 * succeed.
 */
const readFails = (reply: Result | null) => (at.cloud['getSecurityAlarmAction'] = () => of(reply));
/**
 * The code is 200 and the body is whole, so only the message tells that this is no fresh answer.
 */
const kept = () => ({ code: 200, message: 'offline', body: securityConfig(at.sim.security) });

it('takes nothing of the security mode into another home', () => {
  const security = TestBed.inject(SecurityService);
  // The alarm and the read give the service something to lose when the home's id changes.
  at.sim.raiseAlarm(at.idOf('Door contact'));
  security.getSecurityConfig();
  at.home.setHomeInfo({ homeId: 'other' });
  expect([security.securityStatus, security.audibleAlarmOpenStatus]).toEqual([0, false]);
  expect([security.securityRanges, security.getSecurityRange()]).toEqual([[], []]);
});

it('names the range and the sensor of now when the home is read anew', () => {
  const security = TestBed.inject(SecurityService);
  // Range 1 and the door contact are heard as they happen. Range 2 and the smoke detector come
  // after tellEntry is muted, so only the read at the end can bring them.
  at.sim.arm(1, 1);
  at.sim.raiseAlarm(at.idOf('Door contact'));
  // In the background, nothing is heard.
  vi.spyOn(at.sim, 'tellEntry').mockImplementation(() => undefined);
  at.sim.arm(1, 2);
  at.sim.raiseAlarm(at.idOf('Smoke detector'));
  at.updates.getThingShadowByHttp();
  expect(security.getCurrentSecurityRangeId()).toBe(2);
  expect(security.getAlarmDeviceId()).toBe(at.idOf('Smoke detector'));
});

describe('arming', () => {
  it.each([
    ['a refusal', { code: 590, body: null }, 590],
    ['a yes after which the home stays as it was', YES, 'gw_unstable_connect'],
    ['no reply', null, 'gw_unstable_connect'],
  ])('tells of %s', async (_, reply, word) => {
    // With no range to choose from, the scope dialog picks the whole house without a question, so
    // one tap leads to the call.
    at.sim.security.range = [];
    answer('enableSecurity', of(reply));
    open(SecurityPage).onSetSecurity();
    await vi.advanceTimersByTimeAsync(12_000);
    // A refusal is told by its own code, 590, while a yes without effect and a lost reply end in
    // the same word. The call is made once in all three cases.
    expect([written, told]).toEqual([[[1, 999]], [word]]);
  });

  it('asks the cloud before it tells of a failure: the answer and the report may be lost', async () => {
    at.sim.security.range = [];
    vi.spyOn(TestBed.inject(CmdService), 'isConnected').mockReturnValue(true);
    const page = open(SecurityPage);
    // The home is disarmed, and the page has taken that in, before tellEntry is muted. From then
    // on only a read of the cloud can turn the status to 1.
    at.sim.arm(0);
    TestBed.tick();
    vi.spyOn(at.sim, 'tellEntry').mockReturnValue();
    // The home does arm, but the reply is null and no report follows, so a page that went by the
    // answer alone would tell of a failure.
    at.cloud['enableSecurity'] = () => {
      at.sim.arm(1);
      return of(null);
    };
    page.onSetSecurity();
    await vi.advanceTimersByTimeAsync(20_000);
    expect([told, TestBed.inject(SecurityService).securityStatus]).toEqual([[], 1]);
  });
});

it('asks for a range by the names that people gave, also those that are keys of the texts', () => {
  const ranges = [{ rangeId: 1, name: 'none', deviceList: [] }] as never;
  // One range is enough to make the dialog ask; with none it would pick the whole house and show
  // nothing.
  vi.spyOn(TestBed.inject(SecurityService), 'getSecurityRangeFromCloud').mockReturnValue(ranges);
  const fixture = createPage(ScopeDialogComponent);
  fixture.detectChanges();
  fixture.componentInstance.show(() => undefined, { sceneName: 'more' });
  fixture.detectChanges();
  const dialog = document.querySelector('[role=dialog]');
  const texts = [...dialog!.querySelectorAll('h2, .row-label')].map((it) => it.textContent.trim());
  // The scene's and the range's names come out as they were given, though "more" and "none" are
  // keys, while the label of the whole house is translated.
  expect(texts).toEqual(['more', 'The whole house', 'none']);
});

describe('the sirens', () => {
  // The columns are the stored switch, the sirens that are still there, and the switch that is to
  // be written. When none is left, the alarm is written as off, although it was on.
  it.each([
    [1, ['Siren'], true],
    [0, ['Siren'], false],
    [1, [], false],
  ])('that are gone leave the list (on: %i, left: %j)', async (enable, names, isOn) => {
    const left = names.map((name) => at.idOf(name));
    at.sim.security.action = [{ type: 1, enable, serialNoList: ['gone', ...left] }];
    TestBed.inject(SecurityService).getSecurityConfig();
    answer('addSecurityAlarmAction');
    open(AlarmComponent);
    await vi.advanceTimersByTimeAsync(6000);
    expect(written).toEqual([[1, isOn, left]]);

    // The stored list still names the siren that is gone, since the replaced write changes
    // nothing. Opened again on a kept reply, the page must not write a second time.
    readFails(kept());
    await vi.advanceTimersByTimeAsync(6000);
    open(AlarmComponent);
    await vi.advanceTimersByTimeAsync(6000);
    expect(written).toHaveLength(1);
  });

  it('stay in the list when the cloud doesn’t say what they are', async () => {
    const siren = at.idOf('Siren');
    at.sim.security.action = [{ type: 1, enable: 1, serialNoList: [siren] }];
    // Without a type the siren is no longer among the devices, as the expectation below shows, yet
    // the gateway still has its entry. Unknown must not be taken for gone, or the list would be
    // written without it.
    Object.assign(at.sim.things[at.sim.mainGateway!].devices![siren], { type: null });
    at.updates.getThingShadowByHttp();
    TestBed.inject(SecurityService).getSecurityConfig();
    answer('addSecurityAlarmAction');
    open(AlarmComponent);
    await vi.advanceTimersByTimeAsync(6000);
    expect([at.device('Siren'), written]).toEqual([undefined, []]);
  });

  it.each([
    ['no reply', () => null],
    ['a refusal', () => ({ code: 500, body: null })],
    ['a kept reply', kept],
  ])('are not written after %s', (_, reply) => {
    readFails(reply());
    answer('addSecurityAlarmAction');
    const page = open(AudibleAlarmComponent);
    // After a good read this same toggle is saved on leaving, as the next test shows. Here it is
    // dropped, and the page goes back without a word of failure.
    page.ticks.toggle(page.ticks.listed());
    page.onBack();
    expect([written, told]).toEqual([[], ['back']]);
  });

  it.each([
    [YES, 'back'],
    [null, 'security.alarm_light.save_failed'],
  ])('are saved on leaving, with the reply %j', async (reply, word) => {
    answer('addSecurityAlarmAction', of(reply));
    const page = open(AudibleAlarmComponent);
    page.ticks.toggle(page.ticks.listed());
    page.onBack();
    await vi.advanceTimersByTimeAsync(25_000);
    // All the sirens were ticked, so the toggle unticks them, and the alarm is saved as off with
    // an empty list. After a lost reply the failure is told and the page stays.
    expect([written, told]).toEqual([[[1, false, []]], [word]]);
  });
});

describe('the lights that flash', () => {
  it.each([
    [{}, 'back'],
    [{ refusesSecurity: true }, 'security.alarm_light.save_failed'],
    [{ silent: true }, 'back'],
  ])('with a gateway that is %j end in %s', async (faults, word) => {
    at.sim.faults = faults;
    const page = open(AlarmLightComponent);
    page.ticks.toggle(page.ticks.listed().slice(0, 2));
    page.onBack();
    await vi.advanceTimersByTimeAsync(25_000);
    expect(told).toEqual([word]);
    // A page opened anew has no touched ticks, so it shows what is stored: two lights after a
    // success, none after a refusal. The silent gateway has made the change, although it gave no
    // answer.
    expect(open(AlarmLightComponent).ticks.chosen()).toHaveLength(word === 'back' ? 2 : 0);
  });

  it('keep those that another phone has chosen meanwhile', async () => {
    const [page, other] = [open(AlarmLightComponent), open(AlarmLightComponent)];
    const [first, second] = page.ticks.listed();
    page.ticks.toggle([first]);
    const automation = at.sim.things[at.sim.mainGateway!].automation![999];
    // The second light is put straight into the stored automation, while the page has only the
    // first one ticked.
    const theirs = [
      { id: second.id, type: 'device', payload: { alarm: { [second.switchIndex!]: 1 } } },
    ];
    // This phone hears nothing of it.
    Object.assign(automation, { action: JSON.stringify(theirs) });
    page.onBack();
    await vi.advanceTimersByTimeAsync(25_000);
    // Nothing is touched on the other page, so its ticks are the stored ones. Had the page written
    // just its own choice, the second light would be lost.
    expect([told, other.ticks.chosen()]).toEqual([['back'], [first, second]]);
  });
});

it('switches no telephone alarm on that would call nobody', () => {
  at.cloud['getSecurityEmergencyContact'] = () => at.reply(() => []);
  answer('addSecurityAlarmAction');
  const page = open(MobileAlarmComponent);
  page.alertSwitch.set(true);
  page.onBack();
  // Nothing is written and there is no "back": the page stays, so that the user can add a contact.
  expect([written, told]).toEqual([[], ['security.mobile_alarm.no_contact_title']]);
});

it.each([
  ['is on, though the answer was lost', true, ['back']],
  ['is not on, and says so', false, ['security.alarm_light.save_failed']],
])('the telephone alarm %s', async (_, isDone, words) => {
  at.cloud['getSecurityEmergencyContact'] = () => at.reply(() => [{ name: 'Ann', phone: '1' }]);
  at.cloud['addSecurityAlarmAction'] = (...[, type, enable]: unknown[]) => {
    // The answer is null in both cases, so only another read of the config can tell a switch that
    // was made from one that was not.
    if (isDone) at.sim.security.action = [{ type, enable } as never];
    return of(null);
  };
  at.sim.security.action = [];
  const page = open(MobileAlarmComponent);
  page.alertSwitch.set(true);
  page.onBack();
  await vi.advanceTimersByTimeAsync(25_000);
  expect(told).toEqual(words);
});

describe('a range', () => {
  /** The cloud writes what it is told, as it does for another phone, too. */
  const write = (change: () => void, reply: Result | null = YES) => {
    // The change is made before the reply is given, so with a null reply the cloud may have obeyed
    // all the same.
    const take = (...[, ...fields]: unknown[]) => {
      written.push(fields);
      change();
      return of(reply);
    };
    return take as (typeof at.cloud)[string];
  };
  const ranges = () => at.sim.security.range;
  // Long enough for the waits to run out, so that a write without an answer has ended in a word,
  // too.
  const settle = () => vi.advanceTimersByTimeAsync(25_000);

  it('that is armed can only be renamed', async () => {
    at.sim.arm(1, 1);
    at.cloud['editSecurityRange'] = write(() => (ranges()[0].name = 'Downstairs'));
    const page = open(ScopeDetailComponent, { id: 1 });
    page.onCheck(page.ticks.listed());
    // Nothing here is awaited, and the order in told still holds: for an armed range, onDelete
    // finds the use before its first await, and onSave finds the repeated name before its own.
    page.onDelete(1);
    // Another range already has this name; the next one is free, and with the sensors untouched it
    // is saved although the range is armed.
    page.name.set('Night');
    page.onSave();
    page.name.set('Downstairs');
    page.onSave();
    await settle();
    expect(told).toEqual([
      'using_range_prompt',
      'using_range_prompt',
      'range_name_repeat',
      'edit',
      'back',
    ]);
  });

  it.each([
    ['is refused', { code: 590, body: null }, false, [590]],
    ['is made, though the answer was lost', null, true, ['add', 'back']],
    ['is not made, and nobody has answered', null, false, [2015]],
  ])('%s', async (_, reply, isMade, words) => {
    // Two ranges are there, so the default name of the new one ends in 3. The name has to match
    // what the page writes, for the made range to be found after a lost answer.
    const made = { rangeId: 9, name: 'Custom range 3', deviceList: [at.idOf('Smoke detector')] };
    at.cloud['addSecurityRange'] = write(() => isMade && ranges().push(made), reply);
    const page = open(ScopeDetailComponent);
    // An id will do, because ticks go by lampKey, which for a whole device is its id.
    page.onCheck([{ id: at.idOf('Smoke detector') } as never]);
    page.onSave();
    await settle();
    expect([written[0][0], told]).toEqual(['Custom range 3', words]);
  });

  it('goes alone when it is deleted', async () => {
    at.cloud['deleteSecurityRange'] = write(() => ranges().pop());
    // No scene, automation or timer arms range 2. Otherwise the page would ask first, and told
    // would hold the question in place of "delete".
    open(ScopeDetailComponent, { id: 2 }).onDelete(2);
    await settle();
    expect([written, told]).toEqual([[[2]], ['delete', 'back']]);
  });

  it('keeps the sensor that another phone has put into it meanwhile', async () => {
    at.cloud['editSecurityRange'] = write(() => undefined);
    const page = open(ScopeDetailComponent, { id: 1 });
    const own = ranges()[0].deviceList.map(String);
    page.onCheck([{ id: at.idOf('Smoke detector') } as never]);
    // These changes go straight into the simulated cloud after the page was opened and a sensor
    // ticked, and no report tells the phone of them.
    ranges()[0].deviceList = [...own, 'theirs'];
    ranges()[0].name = 'By them';
    page.onSave();
    await settle();
    // The user has not touched the name here, so theirs is written. The list joins both additions,
    // and is sorted because its order doesn't matter.
    expect(written[0][0]).toBe('By them');
    expect([...(written[0][1] as string[])].sort()).toEqual(
      [...own, 'theirs', at.idOf('Smoke detector')].sort(),
    );
  });
});

it('deletes the arming timer on the screen, and no other', async () => {
  const timer = { oneTime: 0, repeat: [], enableTime: '20:00', disableTime: '', rangeId: 999 };
  at.sim.security.timer = [1, 2].map((timerId) => ({ ...timer, timerId, enable: 1 }));
  TestBed.inject(SecurityService).getSecurityConfig();
  // The timer on the screen is given by the current scene, not by a parameter of the page, so the
  // id "2" picks the second of the two.
  TestBed.inject(IntelligentService).setCurrentScene({ id: '2' });
  // This is the simulated home's own array. It is cut in place, so that the next read no longer
  // lists the deleted timer.
  const { timer: timers } = at.sim.security;
  at.cloud['deleteTimerSecurity'] = (...[, id]: unknown[]) => {
    timers.splice(
      timers.findIndex(({ timerId }) => String(timerId) === id),
      1,
    );
    return of(YES);
  };
  open(TimerDetailComponent).onDelete();
  await vi.advanceTimersByTimeAsync(25_000);
  expect([timers.map(({ timerId }) => timerId), told]).toEqual([[1], ['delete', 'back']]);
});

it('binds a scene as another phone has left it', async () => {
  TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);
  const page = open(SceneComponent);
  // A scene without arming, so that the binding has to add one and not just change it.
  const row = page.sceneUsableList().findLast(({ arming }) => !arming)!;
  const theirs = { id: 'lamp', type: 'Switch_1gang', classify: 'device' };
  // The other phone's edit comes after the page has built its rows, so the row knows nothing of
  // the lamp.
  at.sim.editScene(String(row.reportId), { action: [theirs] });
  answer('editSecurityScene');
  // Not awaited, because its waits end only when the fake clock is moved on the next line.
  void page.bind(row, 2);
  await vi.advanceTimersByTimeAsync(25_000);
  const arming = {
    classify: 'security',
    gateway: at.sim.mainGateway,
    payload: { enable: 1, rangeID: 2 },
  };
  // The fifth field holds the actions: their lamp stays, and the arming comes after it. The match
  // is loose within an entry, but the list must have just these two.
  expect(written[0][4]).toMatchObject([theirs, arming]);
});

it('offers once to ask again for the alarms that it could not read, and then tells their days', () => {
  const trouble = signal('home.banner.no_network');
  // The signal is put in before the page is created, so the page finds the trouble from its first
  // rendering on.
  Object.assign(TestBed.inject(HomeGuard), { trouble });
  const fixture = createPage(AlarmLogComponent);
  fixture.componentInstance.ionViewWillEnter();
  fixture.detectChanges();
  const offers = (fixture.nativeElement as HTMLElement).querySelectorAll('ion-content button');
  // The home is in trouble and the alarms are unread, yet there must be one button, not one for
  // each.
  expect([...offers].map(({ textContent }) => textContent.trim())).toEqual(['Retry']);

  const now = new Date();
  // The time stamp is in seconds, while getTime gives milliseconds.
  const alarm = { timeStamp: now.getTime() / 1000, alarm: 1 };
  at.cloud['geSecurityHistory'] = () => at.reply(() => ({ result: [alarm] }));
  (offers[0] as HTMLElement).click();
  fixture.detectChanges();
  // getMonth counts from 0, hence the 1 added. Nothing is padded: 5 March ends in 3/5.
  const today = [now.getFullYear(), now.getMonth() + 1, now.getDate()].join('/');
  expect(fixture.nativeElement.querySelector('time').textContent).toContain(today);
});
