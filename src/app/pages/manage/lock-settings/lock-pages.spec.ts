/*
 * Checks the pages for a lock's passwords, notices, speech and signal against a simulated home,
 * cloud and phone, on a clock that the tests move. A test typically sets the cloud's answers in
 * `at.cloud`, opens a page, acts on it, lets time pass and compares `told`, the ordered record of
 * messages and routes. The order of these steps matters: an answer set before `open` is what the
 * page reads on entering, one set after it is what a later request meets. Locks built on the
 * platform are driven through `tuya` and the simulated phone instead.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NEVER, type Observable, ReplaySubject, of } from 'rxjs';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CustomToastService } from '../../../service/custom-toast.service';
import type { Result } from '../../../service/model/result';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { simulatedPhone } from '../../../platform/simulated/phone';
import { tuya } from '../../../platform/tuya';
import { AddLockTempTenPasswordComponent } from '../../panel/add-lock-temp-ten-password/add-lock-temp-ten-password.component';
import { AddLockTemporaryPasswordComponent } from '../../panel/add-lock-temporary-password/add-lock-temporary-password.component';
import { AddTuyaLockTempPasswordComponent } from '../../panel/add-tuya-lock-temp-password/add-tuya-lock-temp-password.component';
import { LockTemporaryPasswordComponent } from '../../panel/lock-temporary-password/lock-temporary-password.component';
import { LockNetworkComponent } from '../lock-network/lock-network.component';
import { LockNotificationComponent } from '../lock-notification/lock-notification.component';
import { LockSecurityPasswordComponent } from '../lock-security-password/lock-security-password.component';
import { LockSecurityComponent } from '../lock-security/lock-security.component';
import { LockSpeakerComponent } from '../lock-speaker/lock-speaker.component';
import { LockVolumeComponent } from '../lock-volume/lock-volume.component';
import type { LockSettingsPage } from './lock-settings-page';

/**
 * The route opened for a password that was made or is pending. The spy on the navigator records
 * its first argument only, so the route stands in `told` as a plain string, without the data
 * passed along.
 */
const SHOWN = '/device/add-password-success';

let at: TestHome;
/** What the user was told, and where he was led. */
let told: unknown[];

beforeEach(() => {
  // Comes before the home is opened, so that the timers started from there on run on the clock
  // that the tests move.
  vi.useFakeTimers();
  told = [];
  at = new TestHome().open().connect();
  const tell = (what: unknown) => void told.push(what);
  const toast = TestBed.inject(CustomToastService);
  vi.spyOn(toast, 'showErrorToast').mockImplementation(tell);
  vi.spyOn(toast, 'showMessageToast').mockImplementation(tell);
  vi.spyOn(toast, 'showSuccessMessageToast').mockImplementation(tell);
  // Answers each question with yes at once by running the handler of its first button. The
  // question itself leaves no trace in `told`.
  vi.spyOn(toast, 'showAlertDialog').mockImplementation((_, __, ok) => ok?.handler?.());
  const navigator = TestBed.inject(NavigatorService);
  vi.spyOn(navigator, 'open').mockImplementation(tell);
  vi.spyOn(navigator, 'pop').mockImplementation(() => tell('back'));
});

/**
 * Opens a page for the lock of this name. Creating the component does not run Ionic's hook, so it
 * is called by hand; a test may call it again to enter the same page once more.
 */
function open<Page extends LockSettingsPage>(type: Type<Page>, lock: string, params = {}): Page {
  const page = createPage(type, { deviceId: at.idOf(lock), ...params }).componentInstance;
  page.ionViewWillEnter();
  return page;
}

/**
 * Answers synchronously: the reply has arrived before the call that asked for it goes on. Without
 * an argument the body is undefined.
 */
const ok = (body?: unknown) => of<Result>({ code: 200, body });
/**
 * Runs the timers synchronously, so promise callbacks get no turn in between. Tests that depend on
 * promises await `advanceTimersByTimeAsync` instead.
 */
const pass = (seconds: number) => vi.advanceTimersByTime(seconds * 1000);

describe('a six-digit password', () => {
  // A list with one password, whose end lies far enough ahead for it to count as valid.
  const made = (name: string) => [
    { id: '7', alias_temp_pwd: name, end_time: '2999-01-01 00:00:00' },
  ];
  // The name that the add pages propose. Tests that type no name rely on it to find their password
  // in the list.
  const NAME = 'Temporary Password1';

  // prettier-ignore
  it.each<[string, cloud: Observable<Result | null>, answer: [lock: string, error: number] | null, list: unknown, unknown[]]>([
    ['is added when its lock says so', ok(), ['Front door', 0], null, ['add', SHOWN]],
    ['is added by the lock’s word alone', NEVER, ['Front door', 0], null, ['add', SHOWN]],
    ['is refused by a lock that has it', ok(), ['Front door', 259], null, ['temp_psw_has_exist']],
    ['is pending while only another lock answers', ok(), ['Veranda door', 0], null, ['invalid_temp_add', SHOWN]],
    ['is pending when the cloud’s late word shows in the list', NEVER, null, made(NAME), ['invalid_temp_add', SHOWN]],
    ['is refused by a lock whose word was lost, but whose list lacks it', ok(), null, [], [2007]],
    ['may have been made while nobody can tell', NEVER, null, null, ['not_known']],
    ['has failed when it is not in the list', of(null), null, [], [2007]],
  ])('%s', async (_, cloud, answer, list, expected) => {
    // Until the password has been sent, the list answers null. So a name that shows up in it later
    // can only come from this request.
    let isSent = false;
    at.cloud['addTemporaryPassword'] = () => ((isSent = true), cloud);
    const page = open(AddLockTemporaryPasswordComponent, 'Front door');
    // An empty array is truthy: `[]` gives a list that was read and lacks the password, whereas
    // null gives a list that could not be read. The first ends in 2007, the second can leave the
    // outcome unknown.
    at.cloud['getTemporaryPasswordList'] = () => (isSent && list ? ok(list) : of(null));
    page.randomGenerate();
    page.ensure();
    // Must follow `ensure`, as the page has to be waiting when the lock speaks. The serial decides
    // whose word it is: 0 from the veranda door does not confirm a password for the front door.
    if (answer) at.sim.tell({ serial: at.idOf(answer[0]), topic: 'key/app/add/rsp', list: {}, error: answer[1] });
    await vi.advanceTimersByTimeAsync(30_000);
    expect(told).toEqual(expected);
  });

  it('that was typed is not thrown away unasked', () => {
    const page = open(AddLockTemporaryPasswordComponent, 'Front door');
    // The mocked `pop` leaves the page in place, so it can be asked to go back twice. Untouched it
    // goes at once; with two digits typed the question is answered with yes, and saving stops at
    // the length check.
    page.onBack();
    page.password.set('48');
    page.onBack();
    // The user has wanted it saved.
    expect(told).toEqual(['back', 'temp_password_length']);
  });

  it('is not made twice, and is shown with the digits that the lock has', async () => {
    // A null reply leaves open whether the cloud has made the password, so the first try ends in
    // "not_known".
    const upload = (at.cloud['addTemporaryPassword'] = vi.fn(() => of(null)));
    const page = open(AddLockTempTenPasswordComponent, 'Garden gate');
    page.password.set('4829160357');
    page.ensure();
    await vi.advanceTimersByTimeAsync(30_000);
    // From here on the list can be read and holds the name. The digits typed next differ from
    // those sent, which lets the test tell which of the two the page shows.
    at.cloud['getTemporaryPasswordList'] = () => ok(made(NAME));
    page.password.set('1357924680');
    // The second try finds the first password in the list and sends nothing, hence one upload for
    // two calls of `ensure`.
    page.ensure();
    await vi.advanceTimersByTimeAsync(10_000);
    expect([told, upload.mock.calls.length]).toEqual([['not_known', 'add', SHOWN], 1]);
    // `told` holds the route alone, so the digits are checked on the spy: they are the ones sent
    // first, not the ones typed last.
    expect(TestBed.inject(NavigatorService).open).toHaveBeenCalledWith(
      SHOWN,
      expect.objectContaining({ password: '4829160357' }),
    );
  });

  it('is never taken for one that another phone has just given the same name', async () => {
    const upload = (at.cloud['addTemporaryPassword'] = vi.fn(() => of(null)));
    const page = open(AddLockTemporaryPasswordComponent, 'Front door');
    // Set after the page was opened: the proposed name is taken only by the time of `ensure`.
    // Without a check before sending, the other phone's password would pass for this one.
    at.cloud['getTemporaryPasswordList'] = () => ok(made(NAME));
    page.randomGenerate();
    page.ensure();
    await vi.advanceTimersByTimeAsync(30_000);
    expect([told, upload.mock.calls]).toEqual([['temp_password_name_duplicate'], []]);
  });

  // Each row breaks one rule: five digits instead of six, six digits that are refused for what
  // they are, no name, and a name that the list holds already.
  it.each([
    ['48291', 'Guest', 'temp_password_length'],
    ['789012', 'Guest', 'temp_password_invalid'],
    ['482916', '', 'temp_password_name_invalid'],
    ['482916', 'Plumber', 'temp_password_name_duplicate'],
  ])('is not sent as %s named "%s"', (code, name, fault) => {
    at.cloud['getTemporaryPasswordList'] = () =>
      ok([{ id: '1', alias_temp_pwd: 'Plumber', end_time: '2999-01-01 00:00:00' }]);
    // The list page reads the passwords on entering, so "Plumber" has been read before a new
    // password is named.
    open(LockTemporaryPasswordComponent, 'Front door');
    const page = open(AddLockTemporaryPasswordComponent, 'Front door');
    page.password.set(code);
    page.typedName.set(name);
    page.ensure();
    // No time has passed since `ensure`, so the fault comes from a check made at once.
    expect(told).toEqual([fault]);
  });
});

// The cloud says yes in each row; the lock's error and the list decide. An empty list ends in
// 2007, but when the lock is silent and the list can't be read, the password is shown as made.
it.each([
  ['that the lock has already', 259, null, ['temp_psw_has_exist']],
  ['of which the lock has no room', 274, null, ['temp_psw_has_full']],
  ['that is not in the list', null, [], [2007]],
  ['that the lock takes without a word', null, null, ['add', SHOWN]],
])(
  'a ten-digit password %s is shown only if it opens the door',
  async (_, error, list, expected) => {
    at.cloud['addTemporaryPassword'] = () => ok();
    const page = open(AddLockTempTenPasswordComponent, 'Garden gate');
    at.cloud['getTemporaryPasswordList'] = () => (list ? ok(list) : of(null));
    page.randomGenerate();
    page.ensure();
    const serial = at.idOf('Garden gate');
    if (error) at.sim.tell({ serial, topic: 'key/app/add/rsp', list: {}, error });
    await vi.advanceTimersByTimeAsync(10_000);
    expect(told).toEqual(expected);
  },
);

it.each([
  ['is shown after a late yes', false, ['add', SHOWN]],
  ['leads nobody away who has left', true, []],
])('a ten-digit password %s', async (_, hasLeft, expected) => {
  // Keeps its reply for whoever subscribes later, so the answer can't be missed whenever the page
  // subscribes.
  const reply = new ReplaySubject<Result>();
  at.cloud['addTemporaryPassword'] = () => reply;
  const page = open(AddLockTempTenPasswordComponent, 'Garden gate');
  page.randomGenerate();
  page.ensure();
  // The cloud is still silent after 16 seconds. The expected words hold no failure, so the page
  // must not have given up by then.
  await vi.advanceTimersByTimeAsync(16_000);
  // Ends the visit before the reply comes. The late yes may then neither speak to the user nor
  // open a route.
  if (hasLeft) page.ionViewWillLeave();
  reply.next({ code: 200, body: {} });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(told).toEqual(expected);
});

// The fault "full" comes with a reason that has a text of its own; "refusing" gives none, so the
// general 2007 is told. `as const` keeps the faults as literals instead of plain strings.
it.each([
  ['in its own words', 'full', 'temp_password_time_full'],
  ['without a word', 'refusing', 2007],
] as const)('a password that the platform refuses %s is not made', async (_, fault, word) => {
  const iotId = `iot-${at.idOf('Garage door')}`;
  // The platform must be there before the clock is moved.
  await tuya.getTempPasswords({ iotId });
  simulatedPhone().change({ tuyaLocks: { [iotId]: { fault } } });
  open(AddTuyaLockTempPasswordComponent, 'Garage door').ensure();
  await vi.advanceTimersByTimeAsync(10_000);
  // Cleared before the check, so that a failed expectation can't leave the fault set on the
  // simulated phone.
  simulatedPhone().change({ tuyaLocks: {} });
  expect(told).toEqual([word]);
});

describe('the list of passwords', () => {
  const valid = (id: number) => ({
    id: `${id}`,
    alias_temp_pwd: `Guest ${id}`,
    end_time: '2999-01-01 00:00:00',
  });

  // Five valid passwords are the limit, and an offline lock refuses even below it.
  it.each([
    [4, {}, '/device/add-lock-temporary-password'],
    [5, {}, 'temporary_password_length'],
    [4, { alive: 0 }, 'device_offline'],
  ])('with %i that hold and %j answers a wish for one more with %s', (count, news, answer) => {
    // Raises the list to five records in the first row. The wish is granted there all the same,
    // which shows that an expired password does not count.
    const expired = { ...valid(9), end_time: '2020-01-01 00:00:00' };
    at.cloud['getTemporaryPasswordList'] = () =>
      ok([expired, ...Array.from({ length: count }, (_, id) => valid(id))]);
    const page = open(LockTemporaryPasswordComponent, 'Front door');
    at.sim.change(at.idOf('Front door'), news);
    // Gives the lock's news time to reach the page; `change` alone does not suffice.
    pass(1);
    page.addTemporaryPassword();
    expect(told).toEqual([answer]);
  });

  it('keeps a password of which a lock that has just gone offline can’t be told', async () => {
    at.cloud['getTemporaryPasswordList'] = () => ok([valid(1)]);
    const page = open(LockTemporaryPasswordComponent, 'Front door');
    at.sim.change(at.idOf('Front door'), { alive: 0 });
    pass(1);
    page.deleteTemporaryPassword(page.passwords()![0]);
    await vi.advanceTimersByTimeAsync(1000);
    // The password has to stay in the list: the lock was not told, so it must not look deleted.
    expect([told, page.passwords()]).toEqual([['device_offline'], [valid(1)]]);
  });

  it('loses the picked one of two, whose name is free again', async () => {
    // This answer goes on naming both passwords after the deletion. So the page itself must drop
    // the picked one, and the name "Guest 2" must be free although the cloud still lists it.
    at.cloud['getTemporaryPasswordList'] = () => ok([valid(1), valid(2)]);
    at.cloud['addTemporaryPassword'] = () => ok();
    const remove = (at.cloud['deleteTemporaryPassword'] = vi.fn(() => ok()));
    const list = open(LockTemporaryPasswordComponent, 'Front door');
    list.deleteTemporaryPassword(list.passwords()![1]);
    await vi.advanceTimersByTimeAsync(1000);
    expect([remove.mock.calls, list.passwords()]).toEqual([[['2']], [valid(1)]]);
    const page = open(AddLockTemporaryPasswordComponent, 'Front door');
    page.randomGenerate();
    page.typedName.set('Guest 2');
    page.ensure();
    // Checked right after `ensure`: a taken name would have added "temp_password_name_duplicate"
    // by now, while the outcome of the new password is still to come.
    expect(told).toEqual(['delete']);
  });

  it.each(['Garage door', 'Wine cellar'])(
    'loses the picked one of two on the platform of %s',
    async (lock) => {
      const iotId = `iot-${at.idOf(lock)}`;
      // Created straight on the platform and in this order, so that the second entry of the list
      // is Ben's.
      for (const name of ['Anna', 'Ben']) {
        await tuya.createOnlinePassword({ iotId, name, password: '1048291', minutes: '15' });
      }
      const list = open(LockTemporaryPasswordComponent, lock);
      await vi.advanceTimersByTimeAsync(1000);
      const [, ben] = list.passwords()!;
      list.deleteTemporaryPassword(ben);
      await vi.advanceTimersByTimeAsync(1000);
      // The last call that the simulated phone has carried out. Only the start of its name is
      // compared, so the two locks may use different calls, but the lock and the password must be
      // the picked ones.
      const [what, which] = simulatedPhone().done.at(-1)!;
      expect([what, which]).toEqual([
        expect.stringMatching(/^delete/),
        expect.objectContaining({ iotId, id: ben.id }),
      ]);
    },
  );

  it('loses one that the platform has deleted without a word', async () => {
    const iotId = `iot-${at.idOf('Wine cellar')}`;
    await tuya.createOnlinePassword({ iotId, name: 'Anna', password: '1048291', minutes: '15' });
    const list = open(LockTemporaryPasswordComponent, 'Wine cellar');
    await vi.advanceTimersByTimeAsync(1000);
    const [{ id }] = list.passwords()!;
    // The fault stands just long enough for the page's request to go out and stay unanswered. Then
    // the test deletes the password itself, and after 30 seconds the page must have found out from
    // the list that it is gone.
    simulatedPhone().change({ tuyaLocks: { [iotId]: { fault: 'silent' } } });
    list.deleteTemporaryPassword(list.passwords()![0]);
    await vi.advanceTimersByTimeAsync(1);
    simulatedPhone().change({ tuyaLocks: {} });
    await tuya.deleteOnlinePassword({ iotId, id });
    await vi.advanceTimersByTimeAsync(30_000);
    expect([told, list.passwords()?.some((password) => password.id === id)]).toEqual([
      ['delete'],
      false,
    ]);
  });

  it('is read again ten seconds after the lock was asked for an update', () => {
    at.cloud['getTemporaryPasswordList'] = () => ok([valid(1)]);
    const page = open(LockTemporaryPasswordComponent, 'Front door');
    // Replaced after the page has read the first list, so the new password can appear only through
    // a second reading.
    at.cloud['getTemporaryPasswordList'] = () => ok([valid(2)]);
    page.syncKey();
    // One second before the end of the wait the lock has been asked, the button is still disabled
    // and the old list stands.
    pass(9);
    expect(at.sim.received.at(-1)?.topic).toContain('key/app/sync');
    expect([page.updateEnable(), page.passwords()]).toEqual([false, [valid(1)]]);
    pass(1);
    expect([page.updateEnable(), page.passwords(), told]).toEqual([true, [valid(2)], []]);
  });

  it.each([
    ['keeps a password that the cloud has not deleted', [valid(1)], [2013]],
    ['loses one of which only the answer is lost', [], ['delete']],
  ])('%s', async (_, left, words) => {
    at.cloud['getTemporaryPasswordList'] = () => ok([valid(1)]);
    const page = open(LockTemporaryPasswordComponent, 'Front door');
    // What the list says after the request, whose own answer is lost. It alone decides: a password
    // still in it stays and gives 2013, one missing from it counts as deleted.
    at.cloud['getTemporaryPasswordList'] = () => ok(left);
    page.deleteTemporaryPassword(page.passwords()![0]);
    await vi.advanceTimersByTimeAsync(30_000);
    expect([told, page.passwords()]).toEqual([words, left]);
  });
});

describe('the second password', () => {
  it('stays on, and set, when the cloud fails', async () => {
    at.cloud['getSecondPswSetting'] = () => ok({ exist: true, enable: true });
    const page = open(LockSecurityComponent, 'Front door');
    page.askToSwitch(false);
    await vi.advanceTimersByTimeAsync(10_000);
    // Makes the reading on the next entry fail. The setting read earlier must survive both this
    // and the failed switch, so that the page does not offer to set a password that exists.
    delete at.cloud['getSecondPswSetting'];
    page.ionViewWillEnter();
    expect(told).toEqual([2020, 'network_error']);
    expect(page.password()).toEqual({ exist: true, enable: true });
  });

  it('is changed only with the whole, right old one', () => {
    at.cloud['changeSecondPsw'] = () => of({ code: 591, body: undefined });
    const page = open(LockSecurityPasswordComponent, 'Front door', { action: 'password_change' });
    page.password.set('2468');
    page.confirm.set('2468');
    // Two tries give one message: the three-digit one brings no word from the cloud, the
    // four-digit one is answered with 591.
    for (const old of ['135', '1357']) {
      page.oldPassword.set(old);
      page.ensure();
    }
    expect(told).toEqual(['old_security_error']);
  });

  it.each([
    [true, ['edit', 'back']],
    [false, [2009]],
  ])('is changed without an answer when it is in force: %s', (correct, words) => {
    at.cloud['changeSecondPsw'] = () => of(null);
    // With the reply to the change lost, the page asks whether the new password is the right one
    // now. Yes counts as changed and leads back, no as failed.
    at.cloud['checkSecondPsw'] = () => ok({ correct });
    const page = open(LockSecurityPasswordComponent, 'Front door', { action: 'password_change' });
    for (const field of [page.password, page.confirm, page.oldPassword]) field.set('2468');
    page.ensure();
    pass(2);
    expect(told).toEqual(words);
  });
});

describe('the notices of a lock', () => {
  it.each<[string, read: Result | null, written: unknown[], shown: boolean[], unknown]>([
    [
      'keep what another phone has closed',
      { code: 200, body: { notify_door_bell_status: 'closed' } },
      [['open', 'closed', 'closed']],
      [true, false, false],
      'change',
    ],
    ['are not written unread', null, [], [true, true, true], 2009],
    [
      'are not written from a kept reply',
      { code: 200, message: 'offline', body: {} },
      [],
      [true, true, true],
      2009,
    ],
  ])('%s', (_, read, written, shown, word) => {
    const write = (at.cloud['setLockNotify'] = vi.fn<(...words: string[]) => Observable<Result>>(
      () => ok(),
    ));
    // Opens the page with nothing closed, so the three switches start as open. The next line but
    // one changes what a second reading finds.
    at.cloud['getLockNotify'] = () => ok({});
    const { switchList } = open(LockNotificationComponent, 'Front door');
    at.cloud['getLockNotify'] = () => of(read);
    // Writing sends all three states together, so they are read anew first. In the first row the
    // bell closed by another phone is kept and the third is closed here: open, closed, closed.
    switchList[2].open.set(false);
    // Drops the first argument of each call and compares the states that follow it.
    expect(write.mock.calls.map((call) => call.slice(1))).toEqual(written);
    expect([switchList.map((it) => it.open()), told]).toEqual([shown, [word]]);
  });

  it('are not shown before they could be read', () => {
    at.cloud['getLockNotify'] = () => of(null);
    const page = open(LockNotificationComponent, 'Front door');
    const shown = () => page.switchList.map((it) => it.open());
    // Undefined stands for unread, which differs from closed. After a good reading a notice that
    // the reply does not mention counts as open.
    expect(shown()).toEqual([undefined, undefined, undefined]);
    at.cloud['getLockNotify'] = () => ok({ notify_door_bell_status: 'closed' });
    page.ionViewWillEnter();
    expect(shown()).toEqual([true, false, true]);
  });
});

describe('what a lock keeps itself', () => {
  it('is sent, and the page goes once the lock has it', () => {
    open(LockSpeakerComponent, 'Veranda door').language.set(2);
    pass(1);
    const id = at.idOf('Veranda door');
    // `lockCommand` adds `seq`, the page adds `content` and `language`, and the remaining fields
    // come from `lockPayload`.
    expect(at.sim.received.at(-1)?.data).toEqual({
      clientToken: `APP-${id}`,
      id,
      type: 'lock',
      content: 1,
      language: 2,
      seq: 0,
    });
    expect(told).toEqual(['back']);
  });

  it('goes back when only another lock, or another value, is reported', () => {
    const page = open(LockVolumeComponent, 'Front door');
    // Set on the device itself without reporting it. The page still takes the lock for reachable
    // and sends the command, which then stays unconfirmed.
    at.sim.device(at.idOf('Front door'))!.alive = 0;
    page.volume.set(4);
    at.sim.change(at.idOf('Veranda door'), { volume: 4 });
    at.sim.change(at.idOf('Front door'), { volume: 1 });
    // Neither report confirms the wish: 4 comes from another lock, and the right lock says 1. When
    // the wait is over the page tells 2009 and shows the reported 1, not the wished 4.
    pass(21);
    expect([told, page.volume()]).toEqual([[2009], 1]);
  });

  // The same reported 0 means different things: the veranda door has no mute, so 0 is its low
  // level with value 1, while the front door has mute and keeps 0.
  it.each([
    ['Veranda door', 3, 1],
    ['Front door', 4, 0],
  ])('%s has %i volumes, and its 0 is level %i', (lock, count, level) => {
    at.sim.change(at.idOf(lock), { volume: 0 });
    pass(1);
    const page = open(LockVolumeComponent, lock);
    expect([page.levels().length, page.volume()]).toEqual([count, level]);
  });

  it('has its signal asked for', () => {
    // Changed without a report, so the page can learn the weak signal only by asking the lock.
    at.sim.device(at.idOf('Front door'))!['rssi'] = -80;
    const page = open(LockNetworkComponent, 'Front door');
    pass(11);
    expect([told, page.strength()]).toEqual([[], 'weak']);
  });

  it.each([
    [true, [], 'strong'],
    [false, ['timeout'], 'middle'],
  ])(
    'has its signal told by its platform, if that is there: %s',
    async (tuyaPlugin, words, tells) => {
      // Gets the platform ready before the plugin is taken away and the clock is moved.
      await tuya.getTempPasswords({ iotId: `iot-${at.idOf('Garage door')}` });
      simulatedPhone().change({ tuyaPlugin });
      const page = open(LockNetworkComponent, 'Garage door');
      await vi.advanceTimersByTimeAsync(1000);
      // Puts the plugin back before the check, so that a failure here does not leave the phone
      // without it.
      simulatedPhone().change({ tuyaPlugin: true });
      expect([told, page.strength()]).toEqual([words, tells]);
    },
  );
});
