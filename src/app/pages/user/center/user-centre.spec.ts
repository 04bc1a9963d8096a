/*
 * Exercises the pages of the user centre against a simulated home, where each test replaces the
 * cloud calls it needs through `at.cloud`. The shared setup swaps toasts and the ways back for
 * spies that write into `told`, so one list shows both what was said and in which order the page
 * went. Answers come either at once through `of(...)` or by hand through `reply`, and fake time
 * decides what happens before and after them. The widget tests at the end add a stored card and a
 * record of what is written, and check that edits are made on what the cloud holds at the time of
 * saving.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject, of } from 'rxjs';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EngmodeService } from '../../../service/engmode.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { thingShadow } from '../../../service/model/home';
import { EMPTY_REPLY, type Result } from '../../../service/model/result';
import type { WidgetConfigs } from '../../../service/model/widgets';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { StorageService } from '../../../service/storage.service';
import { UserService } from '../../../service/user.service';
import type { VisitedPage } from '../../share/visited-page';
import { ChangeNicknameComponent } from './change-nickname/change-nickname.component';
import { ChangePasswordComponent } from './change-password/change-password.component';
import { ChangePhoneComponent } from './change-phone/change-phone.component';
import { LocationComponent } from './location/location.component';
import { CenterPage } from './main/center.page';
import { MyaccountComponent } from './myaccount/myaccount.component';
import { SettingComponent } from './setting/setting.component';
import { DetailComponent } from './widgets/detail/detail.component';
import { SceneDetailComponent } from './widgets/scene-detail/scene-detail.component';

let at: TestHome;
/** What the user was told, and "back" when the page went. */
let told: unknown[];
/** The cloud's answer to what the page writes. */
let reply: Subject<Result | null>;

/**
 * The plain success; other answers are spread from it with another code or message.
 */
const YES = { code: 200, body: undefined };

beforeEach(() => {
  // Comes before the home is opened, so that timers started from here on move only when a test
  // advances them.
  vi.useFakeTimers();
  told = [];
  reply = new Subject();
  at = new TestHome().open();
  const toast = TestBed.inject(CustomToastService);
  for (const way of ['showErrorToast', 'showSuccessMessageToast'] as const) {
    // The message is recorded instead of shown; `void` drops the length that `push` returns.
    vi.spyOn(toast, way).mockImplementation((what: unknown) => void told.push(what));
  }
  // Both ways of leaving are recorded as the same word, so the tests do not depend on which one a
  // page takes.
  for (const way of ['pop', 'navigateBack'] as const) {
    vi.spyOn(TestBed.inject(NavigatorService), way).mockImplementation(
      () => void told.push('back'),
    );
  }
  // With true, a page such as the widget picker would stop before it writes anything.
  vi.spyOn(TestBed.inject(DiscoverHelperService), 'showOfflineMessage').mockReturnValue(false);
});
afterEach(() => vi.useRealTimers());

/**
 * Calls the Ionic hook by hand, because a page that is only created has not been entered yet; the
 * tests that use `createPage` alone rely on that difference.
 */
function open<Page extends VisitedPage>(type: Type<Page>, params = {}): Page {
  const page = createPage(type, params).componentInstance;
  page.ionViewWillEnter();
  return page;
}

// Each row gives the answer, whether the page is left before it, what is told, and the nickname
// that is stored in the end.
describe('a new nickname', () => {
  it.each([
    ['is stored, and the page returns', YES, false, ['change_nick_name', 'back'], 'Kim'],
    ['takes nobody back who has moved on', YES, true, ['change_nick_name'], 'Kim'],
    ['can be refused', { ...YES, code: 547 }, false, [547], 'Alex'],
    ['can stay unanswered', null, false, [2009], 'Alex'],
  ])('%s', (_, answer, leaves, expected, stored) => {
    const user = TestBed.inject(UserService);
    user.setNickName('Alex');
    at.cloud['updateNickName'] = () => reply;
    const page = open(ChangeNicknameComponent);
    page.nickName.set('Kim');
    page.nextStep();
    // Leaving before the answer must stop only the way back: the row with true still expects "Kim"
    // to be stored and the success to be told.
    if (leaves) page.ionViewWillLeave();
    reply.next(answer);
    // A call without an answer is made once more.
    reply.next(answer);
    // Long enough for the return that follows the success message; without it "back" would be
    // missing from `told`.
    vi.advanceTimersByTime(2000);
    expect([told, user.getNickName(), page.buttonDisable()]).toEqual([
      expected,
      stored,
      stored === 'Kim',
    ]);
  });
});

// An empty field has nothing to lose, so going back asks no question; "Kim" asks exactly one.
it.each([
  ['', 0],
  ['Kim', 1],
])('asks for a typed name before it is thrown away: "%s"', (typed, questions) => {
  const ask = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog').mockReturnValue();
  const page = open(ChangeNicknameComponent);
  page.nickName.set(typed);
  page.onBack();
  expect(ask).toHaveBeenCalledTimes(questions);
});

// The step becomes "code" only for the first row. In the second the code is 200 as well, but the
// message "offline" keeps the page on "phone" without a word; in the third the number itself is
// turned down with 599.
it.each([
  ['a free one', '13900000001', YES, 'code', []],
  ['one that was free once', '13900000001', { ...YES, message: 'offline' }, 'phone', []],
  ['no mobile number', '12900000001', YES, 'phone', [599]],
])('checks a phone number: %s', (_, number, answer, step, expected) => {
  at.cloud['checkPhoneNumber'] = () => of(answer);
  const page = open(ChangePhoneComponent);
  page.phoneNumber.set(number);
  page.onCheckPhone();
  expect([page.activeModule(), told]).toEqual([step, expected]);
});

// Only code 652 is told as a wrong password. Another code is told as it is, no answer as a missing
// connection, and in each row the page stays on "code".
it.each([
  [{ ...YES, code: 652 }, ['error_password']],
  [{ ...YES, code: 500 }, [500]],
  [null, ['may_not_connect_internet']],
])('blames the old password only when the cloud does: %j', (answer, expected) => {
  vi.spyOn(TestBed.inject(CustomToastService), 'showModuleErrorToast').mockImplementation(
    (_, code) => void told.push(code),
  );
  at.cloud['userNameLogin'] = () => of(answer);
  const page = open(ChangePasswordComponent);
  page.oldPassword.set('corvant1');
  page.onConfirmPassword();
  expect([told, page.activeModule()]).toEqual([expected, 'code']);
});

// Only the user name is known at first, so the nickname is null until entering the page fetches
// the profile.
it('learns who the user is when the phone was never told', () => {
  const profile = { userName: 'kim7', nickName: 'Kim', telephone: '13900000001' };
  TestBed.inject(UserService).setUserName('kim7');
  at.cloud['getUserMessage'] = () => of({ ...YES, body: profile });
  const page = createPage(CenterPage).componentInstance;
  expect(page.nickName()).toBeNull();
  page.ionViewWillEnter();
  expect(page.nickName()).toBe('Kim');
  // The account page is only created here, not entered, and must have the phone number already.
  expect(createPage(MyaccountComponent).componentInstance.userPhone()).toBe('13900000001');
});

it.each([
  ['', false],
  [', also when the cloud has ended his login meanwhile', true],
])("deletes an installer's draft with his account%s", async (_, ended) => {
  const storage = TestBed.inject(StorageService);
  storage.setLocalStorageItem('userId', 'ann');
  // The key ends in the user id. It is read straight from the storage, so the check still works
  // once the login has ended.
  const stored = () => storage.getLocalStorageItem('engmode_tmp_ann');
  const engmode = TestBed.inject(EngmodeService);
  engmode.saveTmpData('add-room');
  engmode.setNewTemplateName('Villa');
  engmode.closeTemplate();
  // Makes sure that there is a draft at all; otherwise the last check would pass without anything
  // having been deleted.
  expect(stored()).toContain('Villa');
  at.cloud['deleteUser'] = () => {
    // Signing out inside the call puts the end of the login between the request and its answer,
    // when the page can no longer count on the user being known.
    if (ended) TestBed.inject(UserService).signOut({ openLogin: false });
    return of(YES);
  };
  at.cloud['getUserMessage'] = () => of(null);
  await createPage(MyaccountComponent).componentInstance.onDeleteUser();
  expect(stored()).toBeFalsy();
});

/**
 * What the cloud says about the number of the deleted account: 200 when it is free, 541 when an
 * account still has it.
 */
const FREE = of(YES);
const TAKEN = of({ ...YES, code: 541 });

// When the deletion itself gets no answer, the phone number decides: free means done, taken means
// failed with 2013, and no answer there either leaves it open. Only a finished deletion clears the
// user's number from the phone.
it.each([
  ['is done when its phone number is free again', FREE, false, ['delete'], false],
  ['is done when the cloud has ended its login meanwhile', FREE, true, ['delete'], false],
  ['has failed when the number still belongs to it', TAKEN, false, [2013], true],
  ['is not known while nobody can be asked', of(null), false, ['not_known'], true],
])('the deletion of an account without an answer %s', async (_, number, ended, expected, stays) => {
  const user = TestBed.inject(UserService);
  user.setUserMessage({ telephone: '13800138000' });
  at.cloud['deleteUser'] = () => reply;
  at.cloud['checkPhoneNumber'] = () => number;
  // Not awaited yet, since the promise can settle only after `reply` has answered and the time has
  // moved on.
  const deletion = createPage(MyaccountComponent).componentInstance.onDeleteUser();
  if (ended) user.signOut({ openLogin: false });
  reply.next(null);
  // The async form also lets promises run between the timers, which the chain of deletion and
  // later questions needs.
  await vi.advanceTimersByTimeAsync(20_000);
  await deletion;
  expect([told, !!user.getUserPhoneNumber()]).toEqual([expected, stays]);
});

// The profile has the last word. If it already shows the new number 13900000001, the change counts
// as done, even after null or 541; if it still shows 13800138000, the answer's own code is told,
// or 2009 where there was none.
it.each([
  ['13900000001', null, ['change_phone', 'back']],
  // The second tap: the first has taken the number.
  ['13900000001', { ...YES, code: 541 }, ['change_phone', 'back']],
  ['13800138000', { ...YES, code: 604 }, [604]],
  ['13800138000', null, [2009]],
])('looks for a new phone number in the profile %s after %j', (telephone, answer, expected) => {
  at.cloud['changePhoneNumber'] = () => of(answer);
  at.cloud['getUserMessage'] = () => of({ code: 200, body: { telephone } });
  const page = open(ChangePhoneComponent);
  page.phoneNumber.set('13900000001');
  // Completing the four digits is what sends the change; no further button is pressed.
  page.verificationCodeComplete('1234');
  vi.advanceTimersByTime(2000);
  expect(told).toEqual(expected);
});

it('stores a city by its place, and goes back list by list', () => {
  const save = vi.spyOn(TestBed.inject(UserService), 'setDefaultLocation').mockReturnValue(of(YES));
  const page = createPage(LocationComponent).componentInstance;
  // Gives A with the city a, and B with the city b.
  page.citiesData.set(['A', 'B'].map((name) => ({ name, child: [{ name: name.toLowerCase() }] })));
  page.onSelectProvince(0);
  page.onBack();
  expect(page.activityMode()).toBe('provinces');
  // Province 1 and city 0 are saved as "1&0" and shown as "B·b". The single "back" in `told`
  // proves that the first `onBack` only returned from the cities to the provinces.
  page.onSelectProvince(1);
  page.onSelectCity(0);
  page.onBack();
  expect([save.mock.calls, page.userLocation(), told]).toEqual([[['1&0']], 'B·b', ['set', 'back']]);
});

// The null answer means that city "a" was not saved, so the page must end on the label it had
// before the choice.
it('shows the stored city again when another could not be saved', () => {
  vi.spyOn(TestBed.inject(UserService), 'setDefaultLocation').mockReturnValue(of(null));
  const page = createPage(LocationComponent).componentInstance;
  page.citiesData.set([{ name: 'A', child: [{ name: 'a' }] }]);
  page.userLocation.set('B·b');
  page.onSelectCity(0);
  expect(page.userLocation()).toBe('B·b');
});

it.each([
  ['opens for a gateway that another phone has just added', true, '/userCenter/widgets'],
  ['need a gateway', false, 'home_no_gateway'],
])('the widgets: %s', async (_, isThere, expected) => {
  // Takes only the first argument, so a route is recorded without its parameters and a toast
  // without its options.
  const tell = (what: unknown) => void told.push(what);
  vi.spyOn(TestBed.inject(NavigatorService), 'navigateForward').mockImplementation(tell);
  vi.spyOn(TestBed.inject(CustomToastService), 'showMessageToast').mockImplementation(tell);
  // The phone forgets its home data and gateway, so the page can know of a gateway only by asking
  // the cloud.
  at.home.clearData();
  at.home.cleanHomeGateway();
  // An empty shadow is a home without a gateway; in the other row the simulated home answers as
  // usual and has one.
  if (!isThere) at.cloud['getAllShadow'] = () => at.reply(() => thingShadow({}));
  await createPage(SettingComponent).componentInstance.onWidgetsSetting();
  expect(told).toEqual([expected]);
});

it('offers a widget the remotes of the home, each in its room', () => {
  const page = open(DetailComponent, { type: 'android_device_2' });
  // Goes through the rooms one by one and collects the ids of the remotes offered in each. A
  // remote offered in two rooms would appear twice and make the lists differ.
  const offered = at.home.getRooms().flatMap((_, place) => {
    page.activeIndex.set(place);
    return page.equipments().flatMap(({ item }) => (item.irDeviceId ? item.id : []));
  });
  const remotes = at.home.getDevices().flatMap(({ id, irDeviceId }) => (irDeviceId ? id : []));
  // Guards against comparing two empty lists, which would pass without testing anything.
  expect(remotes).not.toEqual([]);
  expect(offered.sort()).toEqual(remotes.sort());
});

describe('saving a widget', () => {
  // Success with the empty body. The scene picker accepts only this one as stored, while the
  // device picker is content with code 200.
  const STORED = { ...YES, message: EMPTY_REPLY };
  // The card in the cloud refers to this very array, so a test that pushes into it before saving
  // changes what the cloud holds.
  let items: { id: string; name: string }[];
  let written: WidgetConfigs[];

  // Runs after the outer setup, which has to have made `at` and `reply` by then.
  beforeEach(() => {
    written = [];
    items = [{ id: 'unseen', name: 'Lamp' }];
    const { homeId } = at.sim;
    const android_os = { cards: [{ type: 'android_device_1', items }] };
    at.cloud['getWidgetDataService'] = () => of({ [homeId]: { homeId, android_os } } as never);
    // Keeps each written configuration and leaves the answer to the test, which sends it through
    // `reply`.
    at.cloud['setWidgetDataService'] = (configs: WidgetConfigs) => {
      written.push(configs);
      return reply;
    };
  });

  // Functions rather than pages, because a page can be created only inside a test, after the setup
  // has run.
  const pickers = {
    device: () => open(DetailComponent, { type: 'android_device_1' }),
    scene: () => open(SceneDetailComponent, { type: 'android_scene_1' }),
  };

  // The delay of 10000 ms equals the picker's patience: "net_timeout" is told first, and the late
  // answer still counts and brings "change" and "back". The last row has code 200 but not the
  // empty body, so the scene picker says nothing and stays.
  it.each([
    ['device', STORED, 0, ['change', 'back']],
    ['device', YES, 0, ['change', 'back']],
    ['device', { ...YES, code: 500 }, 0, [2009]],
    ['device', null, 0, [2009]],
    ['device', STORED, 10_000, ['net_timeout', 'change', 'back']],
    ['scene', STORED, 0, ['change', 'back']],
    ['scene', YES, 0, []],
  ] as const)('of %ss, answered with %o after %d ms', async (kind, answer, late, expected) => {
    pickers[kind]().onComplete();
    // Even with 0 ms this lets pending promises run. A `Subject` keeps nothing for later
    // subscribers, so an answer sent before the write is waiting for it would be lost.
    await vi.advanceTimersByTimeAsync(late);
    reply.next(answer);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(told).toEqual(expected);
  });

  // Null leaves open whether the write arrived, and reading the cloud again settles it. Since
  // "change" is told, the reply made from that reading must carry the empty body that the scene
  // picker asks for.
  it('of scenes, without an answer, tells what the cloud has', async () => {
    // A copy through JSON shares no objects with what was written and has lost the undefined
    // fields, as after a real transfer.
    at.cloud['getWidgetDataService'] = () =>
      of(JSON.parse(JSON.stringify(written.at(-1) ?? {})) as never);
    pickers.scene().onComplete();
    await vi.advanceTimersByTimeAsync(0);
    reply.next(null);
    await vi.advanceTimersByTimeAsync(5000);
    expect(told).toEqual(['change', 'back']);
  });

  it('takes nobody back who has left', async () => {
    const page = pickers.device();
    page.onComplete();
    await vi.advanceTimersByTimeAsync(0);
    reply.next(STORED);
    // The success message is out, but the return comes 1500 ms after it. Leaving at 1000 ms must
    // cancel it, and the second 1000 ms pass that point.
    await vi.advanceTimersByTimeAsync(1000);
    page.ionViewWillLeave();
    await vi.advanceTimersByTimeAsync(1000);
    expect(told).toEqual(['change']);
  });

  it('adds to a card that has not come yet, and to what another phone has put there', async () => {
    const page = pickers.device();
    const [offer] = page.equipments();
    page.add(offer);
    // Only the new item is counted, because the stored "unseen" is not known to the page yet.
    // Saving repeats the addition on the stored card, which gives "unseen" first and the new item
    // after it.
    expect(page.items()).toHaveLength(1);
    page.onComplete();
    await vi.advanceTimersByTimeAsync(0);
    const [card] = written[0][at.sim.homeId].android_os.cards;
    expect(card.items.map(({ id }) => id)).toEqual(['unseen', offer.item.id]);
  });

  it('says that the card was full, where that only shows now', async () => {
    // With "Lamp" the stored card now has four items, the whole capacity of `android_device_1`.
    // The page does not know this yet and lets a fifth be added.
    items.push(...['two', 'three', 'four'].map((id) => ({ id, name: id })));
    const page = pickers.device();
    page.add(page.equipments()[0]);
    page.onComplete();
    await vi.advanceTimersByTimeAsync(0);
    reply.next(STORED);
    await vi.advanceTimersByTimeAsync(5000);
    // On the full card the repeated addition changes nothing, so the chosen item is missing after
    // the save. That is told instead of a success, and the page stays.
    expect(told).toEqual(['widget_full']);
    expect(page.items()).toHaveLength(4);
  });

  // The cloud returns what was last written, so the second press repeats both additions and the
  // swap on a card that already has them. The items are there, and the second already lies before
  // the first, so nothing moves.
  it('leaves the saved order alone when "Done" is pressed twice', async () => {
    at.cloud['getWidgetDataService'] = () => of((written.at(-1) ?? {}) as never);
    const page = pickers.device();
    const [first, second] = page.equipments();
    page.add(first);
    page.add(second);
    page.swap(0);
    for (let press = 1; press <= 2; press++) {
      page.onComplete();
      await vi.advanceTimersByTimeAsync(0);
      reply.next(STORED);
      // Short of the 1500 ms until the return, so the page still stands for the second press.
      await vi.advanceTimersByTimeAsync(100);
      expect(page.items().map(({ id }) => id)).toEqual([second.item.id, first.item.id]);
    }
  });

  it('does not empty a card that could not be shown', async () => {
    pickers.device().onComplete();
    await vi.advanceTimersByTimeAsync(0);
    // `toEqual` ignores undefined fields, such as the type and channel that the picker adds to an
    // item without them.
    expect(written[0][at.sim.homeId].android_os.cards).toEqual([
      { type: 'android_device_1', items },
    ]);
  });
});
