import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { type Observable, Subject, of } from 'rxjs';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { simulatedPhone } from '../../../platform/simulated/phone';
import { tuya } from '../../../platform/tuya';
import { CmdService } from '../../../service/cmd/cmd.service';
import { type AlertButton, CustomToastService } from '../../../service/custom-toast.service';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { HomeService } from '../../../service/home.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import { LockAccessService } from '../../../service/lock/lock-access.service';
import { duressAlarm } from '../../../service/model/alarm';
import type { Result } from '../../../service/model/result';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { AddAlertFingerprintComponent } from '../../manage/add-alert-fingerprint/add-alert-fingerprint.component';
import { LockHijackComponent } from '../../manage/lock-hijack/lock-hijack.component';
import type { SettingsPage } from '../../manage/settings-frame/settings-page';
import { AddKeyGuideComponent } from '../add-key-guide/add-key-guide.component';
import { LockOtherUserComponent } from '../lock-other-user/lock-other-user.component';
import { LockUnlockModeDetailComponent } from '../lock-unlock-mode-detail/lock-unlock-mode-detail.component';
import { LockUnlockModeListComponent } from '../lock-unlock-mode-list/lock-unlock-mode-list.component';
import { LockUnlockModeComponent } from '../lock-unlock-mode/lock-unlock-mode.component';
import { LockUserDetailComponent } from '../lock-user-detail/lock-user-detail.component';
import { LockUsersComponent } from '../lock-users/lock-users.component';

/**
 * Three locks of the test home, by name. The first two get their keys from the cloud, the third
 * from the Tuya platform.
 */
const [VIDEO, KEYPAD, PLATFORM] = ['Garden gate', 'Veranda door', 'Garage door'];
/**
 * A record as the cloud lists it, with the id doubling as the address. What is in `more` wins over
 * the fields before it.
 */
const key = (id: string, lockUserName: string, source: string, more = {}) => ({
  id,
  addr: id,
  lockUserName,
  source,
  ...more,
});
const THUMB = key('1', 'Anna', '8', { alias: 'Thumb' });

let at: TestHome;
let fixture: ComponentFixture<SettingsPage>;
/** What the user was told, the pages that opened, and "back". */
let told: unknown[];
/**
 * True from the waiting toast until it is hidden or another notice takes its place.
 */
let isWaiting: boolean;
/**
 * Presses the confirming button of the alert that was opened last.
 */
let sayYes: () => void;
/**
 * What the cloud lists as keys and as users. A test may change or replace it at any time, for it
 * is read anew with each request.
 */
let keys: object[];

/**
 * Replaces one call of the cloud and returns the spy, so that a test can look at its arguments. A
 * null reply is a cloud that gives no answer; an observable is handed out as it is, which lets a
 * test answer late.
 */
const says = (call: string, reply: Result | null | Observable<Result>) =>
  (at.cloud[call] = vi.fn(() => (reply && 'subscribe' in reply ? reply : of(reply))));
const ok = (body: unknown = null) => ({ code: 200, body });
/**
 * Runs the body through the model's own reader, so that a test has to name only the fields it
 * cares about.
 */
const alarm = (body: object) => ok(duressAlarm(body));
const target = (keyId: string, source = '8') => ({ keyId, source, name: 'Anna', phone: '1' });

beforeEach(async () => {
  simulatedPhone().change({ tuyaPlugin: true, tuyaLocks: {} });
  // The plug-in's simulated side loads with its first call.
  await tuya.getLockInfo({ iotId: 'any' });
  // Comes after the plug-in has been loaded, which therefore still happens in real time.
  vi.useFakeTimers();
  told = [];
  isWaiting = false;
  at = new TestHome().open().connect();
  const tell = (code: unknown) => void told.push(code);
  // A notice replaces the waiting toast, so it ends the waiting before it is noted.
  const notice = (code: unknown) => ((isWaiting = false), tell(code));
  // Changes the one instance that the injector hands out, so the pages opened later use these
  // methods.
  Object.assign(TestBed.inject(CustomToastService), {
    showToast: () => (isWaiting = true),
    hideToast: () => (isWaiting = false),
    showErrorToast: notice,
    showMessageToast: notice,
    showSuccessMessageToast: notice,
    // Nothing is confirmed by itself: the handler is kept until the test calls `sayYes`.
    showAlertDialog: (header: string, _: string, yes: AlertButton) => {
      tell(header);
      sayYes = yes.handler!;
    },
  });
  Object.assign(TestBed.inject(NavigatorService), { pop: () => tell('back'), open: tell });
  vi.spyOn(TestBed.inject(DiscoverHelperService), 'isDeviceOffline').mockReturnValue(false);
  // Records without a source stand for the users themselves: Anna and Ben. Anna owns the
  // fingerprints 1 and 2, Ben owns nothing, and 'others' marks a key that is nobody's. The last
  // one has the source of a temporary password and is counted under no kind.
  keys = [
    key('a', 'Anna', ''),
    THUMB,
    key('2', 'Anna', '33'),
    key('b', 'Ben', ''),
    key('3', 'others', '8'),
    key('4', 'others', '3'),
  ];
  // Both calls share one list and build the reply when asked, so a later change of `keys` shows in
  // the next read.
  at.cloud['getLockUnlockModeList'] = at.cloud['getLockUserList'] = () =>
    of(ok(JSON.stringify(keys)));
  says('getCoerceFingerprint', alarm({ duressAlarmEnable: false }));
});

// The simulated phone is shared by the tests, so a fault set in one of them must not reach the
// next.
afterEach(() => simulatedPhone().change({ tuyaPlugin: true, tuyaLocks: {} }));

/**
 * Renders before the clock moves and again after it. Even with 0 ms the asynchronous advance lets
 * pending promises settle.
 */
async function pass(ms = 0): Promise<void> {
  fixture.detectChanges();
  await vi.advanceTimersByTimeAsync(ms);
  fixture.detectChanges();
}
/**
 * `params` comes last and may replace the `deviceId`. The hook for entering is called by hand, as
 * no router does it here.
 */
async function open(page: Type<SettingsPage>, lock: string, params = {}): Promise<void> {
  fixture = createPage(page, { deviceId: at.idOf(lock), ...params });
  fixture.detectChanges();
  fixture.componentInstance.ionViewWillEnter();
  await pass();
}
/** As the pages before have done. */
async function readAll(lock: string): Promise<void> {
  const access = TestBed.inject(LockAccessService).of(at.device(lock)!);
  await Promise.all([access.readKeys(), access.readUsers()]);
}
const wordsOf = (element: Element) => element.textContent.replace(/\s+/g, ' ').trim();
/**
 * Searches the whole document and not just the page, so that dialogs drawn outside of it are found
 * too.
 */
const all = <T extends HTMLElement>(selector: string) => [
  ...document.querySelectorAll<T>(selector),
];
const shown = (selector: string) => all(selector).map(wordsOf);
/**
 * Goes by the `aria-label` if there is one, otherwise by the visible words, and takes the first
 * element that contains them. If none does, the test fails here.
 */
async function tap(words: string): Promise<void> {
  all('button, label.row')
    .find((it) => (it.getAttribute('aria-label') ?? wordsOf(it)).includes(words))!
    .click();
  await pass();
}
/**
 * The `input` event carries the value and `blur` ends the editing; pages that save a name without
 * a button need both.
 */
async function write(text: string, place = 0): Promise<void> {
  const field = all<HTMLInputElement>('input')[place];
  field.value = text;
  for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event));
  await pass();
}

describe('the enrolment of a key', () => {
  // The key commands that have reached the simulated lock, in the order sent.
  const sent = () => at.sim.received.map(({ data }) => data['keyInfo']);
  // Speaks in the lock's place. The topic carries the lock's id, by which a page tells its own
  // lock from the others.
  const answer = (lock: string, data: object) =>
    TestBed.inject(EventBusService).publish('setting/sys/cfg/rsp', {
      gatewayType: 'lock',
      data: { ...data, topic: `lock/${at.idOf(lock)}/setting/sys/cfg/rsp` },
    });

  // The page would return by itself shortly after the success. Going back by hand in between must
  // leave a single 'back', and no command to stop may follow an enrolment that is finished.
  it('follows the presses, and goes back once', async () => {
    await open(AddKeyGuideComponent, VIDEO, { type: 'finger_print' });
    await pass(2500);
    expect(shown('.say')[0]).toContain('registered 4 times');
    expect(all('.press.lit')).toHaveLength(4);
    await pass(3000);
    fixture.componentInstance.onBack();
    await pass(100_000);
    expect([told, sent()]).toEqual([['add', 'back'], [{ source: '8', active: 1 }]]);
  });

  // `commands` cuts the expected list: left at 100 ms, only the start has been sent; left at 700
  // ms, the stop with `active: 0` follows it.
  it.each([
    ['before the first press', 100, 1],
    ['after it', 700, 2],
  ])('left %s', async (_, ms, commands) => {
    await open(AddKeyGuideComponent, VIDEO, { type: 'finger_print' });
    await pass(ms);
    fixture.componentInstance.ionViewWillLeave();
    expect(sent()).toEqual(
      [
        { source: '8', active: 1 },
        { source: '8', active: 0 },
      ].slice(0, commands),
    );
  });

  // 92 s is long enough for the slowest case, the silent lock. However it ends, the error comes
  // once, the page goes back, and no stop is sent.
  it.each([
    ['the lock times out', { enrolmentEnds: 0 }, 'enrollment_timeout'],
    ['it fails', { enrolmentEnds: 2 }, 'enrollment_failed'],
    ['it says nothing', { silent: true }, 'enrollment_timeout'],
  ])('ends when %s', async (_, faults, error) => {
    at.sim.faults = faults;
    await open(AddKeyGuideComponent, VIDEO, { type: 'room_card' });
    await pass(92_000);
    expect([told, sent()]).toEqual([[error, 'back'], [{ source: '5', active: 1 }]]);
  });

  // With `publish` silenced the lock's success never arrives, though the key is already in the
  // cloud's list. The page has to find it there, either when the connection returns or just before
  // its own time runs out.
  it.each([
    ['once the road is back', 8000, true],
    ['before it is called a failure', 91_000, false],
  ])('looks into the list for the key whose word was lost, %s', async (_, ms, isBack) => {
    await open(AddKeyGuideComponent, VIDEO, { type: 'finger_print' });
    const gateway = vi.spyOn(TestBed.inject(EventBusService), 'publish').mockReturnValue();
    at.cloud['getLockUnlockModeList'] = () =>
      of(ok(JSON.stringify([...keys, key('9', 'others', '8')])));
    await pass(ms);
    // Has to come before the next line, or the news of the connection would be swallowed as well.
    gateway.mockRestore();
    if (isBack) TestBed.inject(EventBusService).publish('CmdNetConnected', { status: 1 });
    await pass(1500);
    expect(told).toEqual(['add', 'back']);
  });

  // `send` returning false means that no command went out, so the page must not sit through the
  // long wait for an answer.
  it('says that the command has not left', async () => {
    TestBed.inject(CmdService).send = () => false;
    await open(AddKeyGuideComponent, VIDEO, { type: 'face_id' });
    await pass(1000);
    expect(told).toEqual([2014, 'back']);
  });

  // Somebody has to walk to the keypad first, so 200 s pass without a timeout. The success of the
  // other lock is ignored, and the step is understood as text as well as a number.
  it('leaves time at the keypad, and hears its own lock only', async () => {
    await open(AddKeyGuideComponent, KEYPAD, { type: 'finger_print' });
    expect(shown('.say p')[0]).toMatch(/^Press the # key .* the Fingerprint addition/);
    answer(VIDEO, { step: 255, source: '8', result: 0 });
    await pass(200_000);
    expect(told).toEqual([]);
    answer(KEYPAD, { step: '255', source: '8', result: 0 });
    expect(told).toEqual(['add']);
  });

  // Source '5' is a room card while this page enrols a fingerprint, so neither the failure nor the
  // success belongs to it.
  it('is not ended by what somebody else enrols at that lock', async () => {
    at.sim.faults = { silent: true };
    await open(AddKeyGuideComponent, VIDEO, { type: 'finger_print' });
    for (const step of [253, 255]) answer(VIDEO, { step, source: '5', result: 0 });
    await pass(2000);
    expect(told).toEqual([]);
  });

  // Without a source the answer can't be told apart by kind, and the page takes it as its own.
  it.each([
    [{ step: 253, result: 2 }, 'enrollment_failed'],
    [{ step: 255, result: 0 }, 'add'],
  ])('is ended by %j, which names no kind', async (data, word) => {
    at.sim.faults = { silent: true };
    await open(AddKeyGuideComponent, VIDEO, { type: 'finger_print' });
    answer(VIDEO, data);
    expect(told).toEqual([word]);
  });

  it('sends a password that was typed twice, and waits 20 s', async () => {
    at.sim.faults = { silent: true };
    await open(AddKeyGuideComponent, VIDEO, { type: 'password' });
    // Nothing has been sent yet, so this success can't be meant for the page.
    answer(VIDEO, { step: 255, source: '1', result: 0 });
    expect(told).toEqual([]);
    await write('135790');
    await write('135791', 1);
    await tap('Confirm');
    // Two different entries are stopped on the page, before any command leaves.
    expect([shown('.wrong'), sent()]).toEqual([['Not same!'], []]);
    await write('135790', 1);
    await tap('Confirm');
    expect([isWaiting, sent()]).toEqual([true, [{ source: '1', active: 1, content: '135790' }]]);
    // 25 s is past the limit of 20 s. The timeout is told without a 'back', so the password can be
    // tried again.
    await pass(25_000);
    expect([isWaiting, told]).toEqual([false, ['enrollment_timeout']]);
  });
});

// The keypad shows three kinds, the video lock four and the lock of the platform five. The first
// count of 3 is made of the sources '8', '33' and '8'.
describe('the keys of a lock', () => {
  it.each([
    [KEYPAD, ['3', '0', '0']],
    [VIDEO, ['3', '0', '0', '0']],
    [PLATFORM, ['2', '2', '1', '1', '1']],
  ])('are counted for %s', async (lock, counts) => {
    await open(LockUnlockModeComponent, lock);
    expect([shown('.kinds b'), isWaiting]).toEqual([counts, false]);
  });

  // Both roads are cut, the cloud's by null and the platform's by the missing plug-in, since each
  // lock uses only one of them. A dash instead of 0 keeps "unknown" apart from "none".
  it.each([
    [KEYPAD, ['network_error']],
    [PLATFORM, []],
  ])('are not said to be none when %s could not be read', async (lock, errors) => {
    says('getLockUnlockModeList', null);
    simulatedPhone().change({ tuyaPlugin: false });
    await open(LockUnlockModeComponent, lock);
    expect([shown('.kinds b')[0], told, isWaiting]).toEqual(['–', errors, false]);
  });

  // A page that has nothing to show says so in its own alert and raises no toast as well, hence
  // the empty `told`.
  it.each([
    ['keys', LockUnlockModeListComponent, { type: 'finger_print' }],
    ['users', LockUsersComponent, {}],
  ])('are asked for again by who saw that the %s could not be read', async (_, page, params) => {
    const [keysOf, usersOf] = ['getLockUnlockModeList', 'getLockUserList'];
    // Kept before they are replaced, so that "Retry" can meet a cloud that answers again.
    const { [keysOf]: readKeys, [usersOf]: readUsers } = at.cloud;
    for (const call of [keysOf, usersOf]) says(call, null);
    await open(page, KEYPAD, params);
    expect([shown('[role=alert]').length, told]).toEqual([1, []]);
    Object.assign(at.cloud, { [keysOf]: readKeys, [usersOf]: readUsers });
    await tap('Retry');
    expect([shown('.row').join(), shown('[role=alert]')]).toEqual([
      expect.stringContaining('Anna'),
      [],
    ]);
  });

  // The second tap falls within the ten seconds and sends no further command. The card added
  // meanwhile shows up in the third count once that time is over.
  it('are asked for once in ten seconds, and read after that', async () => {
    await open(LockUnlockModeComponent, KEYPAD);
    await tap('Update');
    await tap('Update');
    keys.push(key('5', 'others', '5'));
    await pass(10_001);
    expect(at.sim.received.map(({ topic }) => topic)).toEqual(['key/app/sync']);
    expect(shown('.kinds b')).toEqual(['3', '0', '1']);
  });

  // The alias stands in for "Fingerprint 1". After leaving, the page still follows the news of an
  // added key, so that its list is right on return.
  it('are listed with those of nobody last, and read again after a new one', async () => {
    await open(LockUnlockModeListComponent, VIDEO, { type: 'finger_print' });
    expect(shown('.row b, .whose').join()).toBe(
      'Thumb,Anna,Fingerprint 2,Anna,Fingerprint 3,Unassigned',
    );
    fixture.componentInstance.ionViewWillLeave();
    keys.push(key('5', '', '8'));
    TestBed.inject(EventBusService).publish('keyAdded');
    await pass(5000);
    expect(shown('.row b').at(-1)).toBe('Fingerprint 5');
  });
});

describe('a key', () => {
  // The lists are read beforehand, as they are when a user comes from the page with the list.
  const openKey = async (lock: string, given: object) => {
    await readAll(lock);
    await open(LockUnlockModeDetailComponent, lock, { type: 'finger_print', key: given });
  };
  // Picks the user by the exact name and saves. The last millisecond lets the answers arrive but
  // is too short for the page to go back.
  const give = async (name: string) => {
    await tap('Assign user');
    all('.users label')
      .find((row) => wordsOf(row) === name)!
      .click();
    await tap('OK');
    await tap('Save');
    await pass(1);
  };

  // 'Thumb' is the alias of key 1. The second 'Index' changes nothing any more, so a single call
  // is expected.
  it('gets no name that another has', async () => {
    const edit = says('editLockKeyAlias', ok());
    await openKey(VIDEO, key('2', 'Anna', '33'));
    await write('Thumb');
    expect(shown('.field-error')).toEqual([
      "'Thumb' can not be the same as other Fingerprint aliass",
    ]);
    await write('Index');
    await write('Index');
    expect(edit.mock.calls).toEqual([[at.sim.homeId, at.idOf(VIDEO), '2', '33', 'Index']]);
    expect(told).toEqual(['edit']);
  });

  // The columns after the key are the user tapped, the old and the new owner in the call, and the
  // word told. Tapping the present owner takes the key away, which the cloud is told as a move to
  // 'others'. The further tap on "Save" must not bind a second time.
  it.each([
    [
      'is given',
      { ...THUMB, isDefault: true, lockUserName: 'Unassigned' },
      'Ben',
      'others',
      'Ben',
      'bind',
    ],
    ['is moved', THUMB, 'Ben', 'Anna', 'Ben', 'bind'],
    ['is taken away', THUMB, 'Anna', 'Anna', 'others', 'unbind'],
  ])('%s', async (_, given, tapped, from, to, word) => {
    const bind = says('bindLockKey', ok());
    await openKey(VIDEO, given);
    await give(tapped);
    await tap('Save');
    await pass(1000);
    expect(bind.mock.calls).toEqual([[at.sim.homeId, at.idOf(VIDEO), '1', '8', from, to]]);
    expect(told).toEqual([word, 'back']);
  });

  // The alarm's target is key 1, the same key as `THUMB`.
  const duress = { duressAlarmEnable: true, duressAlarmTargets: [target('1')] };
  // A key that raises the alarm may not change hands. It is moved only if the cloud has said that
  // the alarm is off or locked; no answer, or an old one marked 'offline', leaves that open and
  // stops the move.
  it.each([
    ['raises the alarm', alarm(duress), 'device.lock_panel.bind_duress_alert'],
    ['would, were it on', alarm({ ...duress, duressAlarmEnable: false }), 'bind'],
    ['has an alarm that is locked', { code: 1204, body: null }, 'bind'],
    ['may, for the cloud is silent', null, 'network_error'],
    ['did not, the last time', { ...alarm({}), message: 'offline' }, 'network_error'],
  ])('that %s is moved with care', async (_, reply, word) => {
    const bind = says('bindLockKey', ok());
    says('getCoerceFingerprint', reply);
    await openKey(VIDEO, THUMB);
    await give('Ben');
    // Where the word is 'bind' one call is expected, and otherwise none: a refusal has to come
    // before the request.
    expect([told, bind.mock.calls.length, isWaiting]).toEqual([
      [word],
      Number(word === 'bind'),
      false,
    ]);
  });

  // Emma owns the key already, so tapping her means taking it away, which is refused as
  // unsupported. The other two are real moves that fail in the platform.
  it.each([
    ['taken away', 'Emma', undefined, 'unbind_591_not_support'],
    ['moved when the platform refuses', 'Liam', 'refusing', 'bind_failed'],
    ['moved when it is silent', 'Liam', 'silent', 'bind_failed'],
  ] as const)('of the platform is not %s', async (_, tapped, fault, error) => {
    simulatedPhone().change({ tuyaLocks: { [at.device(PLATFORM)!.iotId!]: { fault } } });
    await openKey(PLATFORM, { addr: '1', unlockId: '63-1', lockUserName: 'Emma' });
    await give(tapped);
    // Gives the silent platform time to run into the page's limit.
    await pass(20_000);
    expect([told, isWaiting]).toEqual([[error], false]);
  });

  it('stays with its user on the M137', async () => {
    const { id } = at.home.getDevices().find(({ type }) => type === 'Lock_M137')!;
    // The `deviceId` in the params replaces that of the named lock.
    await open(LockUnlockModeDetailComponent, PLATFORM, { deviceId: id, key: THUMB });
    await tap('Assign user');
    expect(told).toEqual(['bind_another_not_support']);
  });
});

describe('the users of a lock', () => {
  // With 19 users there is room for one more, with 20 there is not. The key of 'others' adds no
  // user to the count.
  it.each([
    [19, '/device/lock-other-user'],
    [20, 'lock_user_length'],
  ])('may be more than %i or not', async (length, result) => {
    keys = [...Array.from({ length }, (_, n) => key(`${n}`, `U${n}`, '')), key('x', 'others', '8')];
    await open(LockUsersComponent, VIDEO);
    await tap('Add');
    expect(told).toEqual([result]);
  });

  // 'OTHERS' is reserved in capitals too, but 'others2' is free. A success without an id is told
  // but doesn't lead back. A code from the cloud is told as it is, and silence as 2007.
  it.each<[string, Result | null, unknown[]]>([
    ['  ', null, ['user_name_invalid']],
    ['a b', null, []],
    ['一二三四五六七八九十一二', null, ['user_name_length']],
    ['OTHERS', null, ['default_user_name']],
    ['Anna', null, ['lock_user_name_repeat']],
    [' anna_2 ', ok({ id: 1 }), ['add', 'back']],
    ['others2', ok({}), ['add']],
    ['Lily', { code: 1311, body: null }, [1311]],
    ['Lily', null, [2007]],
  ])('get "%s" as a new one: %j', async (name, reply, words) => {
    says('addLockUser', reply);
    await readAll(VIDEO);
    await open(LockOtherUserComponent, VIDEO);
    await write(name);
    await tap('Save');
    await pass(1000);
    // 'a b' is the one name refused beside the field; the others are told by a toast or accepted.
    expect([told, !!shown('.field-error')[0]]).toEqual([words, name === 'a b']);
  });

  // Anna still owns two fingerprints, so no request may go out for her. Renaming to 'Unsaved'
  // fails, and both the question and the request must go on using the saved name.
  it.each([
    ['Anna', 'a', ["Can't delete “Anna”"]],
    ['Ben', 'b', ['delete', 'back']],
  ])(
    'lose %s only without keys, and by the name that was saved',
    async (userName, userId, words) => {
      const remove = says('deleteLockUser', ok());
      await readAll(VIDEO);
      await open(LockUserDetailComponent, VIDEO, { userName, userId });
      await write('Unsaved');
      await tap('More');
      await tap('Delete user');
      sayYes();
      await pass(1000);
      expect(shown('.field-error')).toEqual(['Fail to edit']);
      expect(told).toEqual([`Confirm to delete “${userName}”？`, ...words]);
      expect(remove.mock.calls).toEqual(userName === 'Ben' ? [['Ben', at.sim.homeId]] : []);
    },
  );

  async function deleteBen(): Promise<void> {
    await tap('More');
    await tap('Delete user');
    sayYes();
    await pass(1000);
  }

  // Ben has no key at this lock but one at the keypad, and the home learns of the keypad only
  // through `renew`. Deleting has to renew the home first and then ask the other locks as well.
  it('lose nobody whose keys open another lock of the home, also one that another phone has just added', async () => {
    const remove = says('deleteLockUser', ok());
    const home = TestBed.inject(HomeService);
    const devices = home.getDevices();
    home.getDevices = () => devices.filter(({ id }) => id !== at.idOf(KEYPAD));
    TestBed.inject(HomeKnowledge).renew = async () => {
      home.getDevices = () => devices;
      return true;
    };
    const atOther = [key('9', 'Ben', '8')];
    // Each lock gets its own list here, unlike in the common setup.
    at.cloud['getLockUserList'] = (lock) =>
      of(ok(JSON.stringify(lock === at.idOf(KEYPAD) ? atOther : keys)));
    await readAll(VIDEO);
    await open(LockUserDetailComponent, VIDEO, { userName: 'Ben', userId: 'b' });
    await deleteBen();
    expect([told.at(-1), remove.mock.calls]).toEqual(["Can't delete “Ben”", []]);
  });

  // The rename hangs until `late` answers. Deleting 'Ben' in that time would name a user who is
  // about to be called otherwise, so the request has to wait and then say 'Bob'.
  it('are deleted under a new name that is still on its way', async () => {
    const remove = says('deleteLockUser', ok());
    const late = new Subject<Result>();
    says('renameLockUser', late);
    await readAll(VIDEO);
    await open(LockUserDetailComponent, VIDEO, { userName: 'Ben', userId: 'b' });
    await write('Bob');
    await deleteBen();
    expect(remove).not.toHaveBeenCalled();
    // The cloud's list has the new name before the answer arrives, as after a real rename.
    keys = [...keys.slice(0, 3), key('b', 'Bob', '')];
    late.next(ok());
    late.complete();
    await pass(1000);
    expect(remove.mock.calls).toEqual([['Bob', at.sim.homeId]]);
  });

  // `meanwhile` plays the other phone after the page has been opened. Even code 200 is no proof of
  // a rename when Ben is missing from the list, and a taken name has an error of its own. Both
  // appear beside the field and not as a toast.
  it.each([
    ['was deleted', 200, () => (keys = [THUMB]), 'This has been deleted in the meantime'],
    ['was deleted', 400, () => (keys = [THUMB]), 'This has been deleted in the meantime'],
    ['lost the race for his name', 1311, () => keys.push(key('z', 'Bob', '')), /already exists/],
  ])('hear that Ben %s on another phone, after the code %i', async (_, code, meanwhile, words) => {
    says('renameLockUser', { code, body: null });
    await readAll(VIDEO);
    await open(LockUserDetailComponent, VIDEO, { userName: 'Ben', userId: 'b' });
    meanwhile();
    await write('Bob');
    await pass(1000);
    expect(shown('.field-error')).toEqual([expect.stringMatching(words)]);
    expect(told).toEqual([]);
  });

  // The request has worked and only its answer is missing. The page finds Lily in a fresh list and
  // reports success without asking twice.
  it('are added once, though the answer is lost', async () => {
    const add = says('addLockUser', null);
    await open(LockOtherUserComponent, VIDEO);
    keys.push(key('c', 'Lily', ''));
    await write('Lily');
    await tap('Save');
    await pass(1000);
    expect([told, add.mock.calls.length]).toEqual([['add', 'back'], 1]);
  });

  // Going back with a typed name raises a question first; confirming it saves the name and then
  // returns.
  it('are asked for when only their name was typed', async () => {
    says('addLockUser', ok({ id: 1 }));
    await open(LockOtherUserComponent, VIDEO);
    await write('Lily');
    fixture.componentInstance.onBack();
    expect(told).toEqual(['alert.unsave_change']);
    sayYes();
    await pass(1000);
    expect(told.slice(1)).toEqual(['add', 'back']);
  });

  // The answer arrives after the page was left. It must neither be told nor lead back, and the
  // waiting notice must not stay behind.
  it('say nothing on a page that was left', async () => {
    const late = new Subject<Result>();
    says('addLockUser', late);
    await open(LockOtherUserComponent, VIDEO);
    await write('Lily');
    await tap('Save');
    fixture.componentInstance.ionViewWillLeave();
    late.next(ok({ id: 1 }));
    await pass(1000);
    expect([told, isWaiting]).toEqual([[], false]);
  });
});

describe('the duress alarm', () => {
  // Whether the switch is on, and how many keys the page lists for the alarm.
  const state = () => [all<HTMLInputElement>('.switch')[0].checked, all('.person').length];
  const on = (more = {}) =>
    alarm({ duressAlarmEnable: true, duressAlarmTargets: [target('1')], ...more });

  // Entering the page again reads the alarm again. A fresh answer replaces what is shown, while
  // silence or an old reply leaves it as it was and is told as a network error.
  it.each([
    ['goes off with another phone', alarm({ duressAlarmEnable: false }), [false, 0], []],
    ['stays when the cloud is silent', null, [true, 1], ['network_error']],
    [
      'takes no old reply',
      { ...alarm({ duressAlarmEnable: false }), message: 'offline' },
      [true, 1],
      ['network_error'],
    ],
  ])('%s', async (_, reply, after, words) => {
    says('getCoerceFingerprint', on());
    await open(LockHijackComponent, VIDEO);
    says('getCoerceFingerprint', reply);
    fixture.componentInstance.ionViewWillEnter();
    await pass();
    expect([state(), told]).toEqual([after, words]);
  });

  // Code 1204 is not told as an error, and after it a second tap sends nothing. Code 500 may pass,
  // so each tap tries again and each failure is told.
  it.each([
    [1204, [], 1],
    [500, [500, 500], 2],
  ])('stays off after the code %i', async (code, words, calls) => {
    const change = says('changeCoerceFingerprintStatus', { code, body: null });
    await open(LockHijackComponent, VIDEO);
    await tap('Alert settings');
    await tap('Alert settings');
    expect([state(), told, change.mock.calls.length]).toEqual([[false, 0], words, calls]);
  });

  // The second person in the list belongs to the key '2'. That one alone is removed, and the other
  // stays on the page.
  it('loses the picked one of two keys', async () => {
    const remove = says('deleteCoerceFingerprint', ok());
    says('getCoerceFingerprint', on({ duressAlarmTargets: [target('1'), target('2')] }));
    await open(LockHijackComponent, VIDEO);
    all('.person')[1].click();
    sayYes();
    await pass();
    expect(remove.mock.calls).toEqual([[at.idOf(VIDEO), '2']]);
    expect(all('.person')).toHaveLength(1);
  });

  // Ten targets with source '8' fill the fingerprints, while the passwords still have room. Of the
  // three that went, source '33' is told as a fingerprint and '2' as a password; '5' is not
  // mentioned.
  it('has ten keys of each kind, and tells of those that went', async () => {
    const clear = says('clearCoerceFingerprint', ok());
    says(
      'getCoerceFingerprint',
      on({
        duressAlarmTargets: Array.from({ length: 10 }, (_, n) => target(`${n}`)),
        duressAlarmInvalidTargets: [target('x', '33'), target('y', '2'), target('z', '5')],
      }),
    );
    await open(LockHijackComponent, VIDEO);
    // Confirms the notice about the deleted keys, which is what clears them in the cloud.
    sayYes();
    await tap('duress Fingerprint');
    await tap('Duress passwords');
    expect(told).toEqual([
      expect.stringMatching(
        /^Anna's duress fingerprint, Anna's duress passwords' has been deleted/,
      ),
      'hijack_fingerprint_length',
      '/manage/add-alert-fingerprint',
    ]);
    expect(clear).toHaveBeenCalledOnce();
  });

  // `totalKeyId` lists the keys that the alarm has already, parted by commas. With '9,1' the key 1
  // is no longer offered, and Anna's other fingerprint is refused because she has one there.
  // Fingerprint 3 is nobody's and can't be taken.
  it.each([
    ['', 'Thumb', '/manage/emergency-contact'],
    ['9,1', 'Fingerprint 2', 'one_lock_user_alert'],
    ['', 'Fingerprint 3', 'default_user_disable_tip'],
  ])('with the keys "%s" takes %s or not', async (totalKeyId, name, result) => {
    await open(AddAlertFingerprintComponent, VIDEO, { from: 'fingerprint', totalKeyId });
    expect(shown('label.row').includes('Thumb')).toBe(!totalKeyId);
    await tap(name);
    await tap('Next');
    expect(told).toEqual([result]);
  });
});
