/*
 * Drives the account service against a test cloud that holds each request until the test answers
 * it, a simulated phone, and the browser's own local storage. A test therefore starts a call,
 * takes and answers its requests in the order they are sent, and only then awaits the result;
 * awaiting it sooner would hang. The cases cover what a sign-out removes, how settings and widgets
 * are merged into the cloud's copy, the check for newer legal texts, language, and push messages.
 * What they expect is both the requests sent and the state left on the phone.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { fileNames, keyNames, writeText } from '../platform/files';
import { simulatedPhone } from '../platform/simulated/phone';
import { TestCloud, pathOf, refuse } from '../../test-cloud';
import { CustomToastService } from './custom-toast.service';
import { EngmodeService } from './engmode.service';
import { EventBusService } from './event/event-bus.service';
import { FileService } from './file.service';
import { GlobalService } from './helper/global.service';
import type { UserSettings } from './model/user-settings';
import type { WidgetConfig } from './model/widgets';
import { StorageService } from './storage.service';
import { UserService } from './user.service';
import { LockPlatformLogin } from './user/lock-platform-login';
import { PushRegistration } from './user/push-registration';

/**
 * The code is text here, yet the replies that callers get are expected to carry the number 200.
 */
const ok = (body?: unknown) => ({ code: '200', message: '', body });

describe('the account', () => {
  let cloud: TestCloud;
  let user: UserService;
  let store: StorageService;

  // The sign-in comes before the service is injected, and the home "h" is the one that later
  // settings are filed under.
  beforeEach(async () => {
    cloud = new TestCloud();
    await cloud.signIn();
    user = TestBed.inject(UserService);
    store = TestBed.inject(StorageService);
    store.setLocalStorageItem('home', '{"homeId":"h"}');
    TestBed.inject(GlobalService).setNetworkAvailable(true);
  });

  describe('when its login ends', () => {
    // These belong to the person and must be gone after the sign-out, whichever way it came about.
    const account = [
      'userId',
      'nickName',
      'templates',
      'inprogress_tpl',
      'tuyaUid',
      'tuyaPwd',
      'tuyaHome',
    ];
    // Covers the keys of the open home "h" and those of another one, since both must go.
    const homes = ['mine_homeList', 'h_shadow', 'h_rooms', 'other_homeGateway'];
    // These stay with the phone. The list is compared with sorted keys, so a new entry has to go
    // in its sorted place, capitals before small letters.
    const phone = ['XGPushToken', 'lang', 'loginTag', 'roomBgList', 'termData'];

    it("ends the installer's modes, and keeps his draft for him alone", () => {
      const engmode = TestBed.inject(EngmodeService);
      const userId = user.getUserId();
      engmode.setInEngmode();
      engmode.setIsTrial(true);
      engmode.saveTmpData('add-room');
      engmode.setNewTemplateName('Villa');

      user.signOut();
      // Lets pending effects run, so that the sign-out has taken hold before the next user
      // appears.
      TestBed.tick();
      // Only the stored userId changes from here on; that alone has to decide whose draft is
      // found.
      store.setLocalStorageItem('userId', 'the next');
      expect([engmode.checkIfInEngMode(), engmode.getIsTrial()]).toEqual([false, false]);
      expect([engmode.newTemplateName, engmode.getTmpData()]).toEqual(['', undefined]);
      // The next user keeps a draft of his own, which must not replace the first one's. Going back
      // to the first userId has to bring up "Villa", not "Loft".
      engmode.saveTmpData('add-room');
      engmode.setNewTemplateName('Loft');
      engmode.closeTemplate();

      store.setLocalStorageItem('userId', userId);
      expect(engmode.getTmpData()?.newTemplateName).toBe('Villa');
    });

    // Each row has a way to end the login and the cloud's reply to the request that follows. In
    // the last one the reply itself is the cause: its code 656 ends the login.
    it.each([
      ['by a push message', () => user.loginOut(), null],
      ['by the user', () => user.loginOutInPage().subscribe(() => user.signOut()), ok()],
      ['by the cloud', () => user.queryUserMessage(), { ...ok(), code: 656 }],
    ])('%s, leaves nothing to the next user', async (_, end, reply) => {
      simulatedPhone().kind = 'android';
      // Empties the log in place, so that the calls found at the end stem from this test.
      simulatedPhone().done.length = 0;
      const files = TestBed.inject(FileService);
      for (const key of [...account, ...phone]) store.setLocalStorageItem(key, 'mine');
      for (const key of homes) store.setLocalStorageItem(key, 'mine');
      store.noteOpenHome('h');
      await store.setItem('anna_reply', ok());
      await store.setItem('wifi_cache_key', [{ ssid: 'Home', password: 'mine' }]);
      // The two G1 files must go with the login, while room_1 stays, as roomBgList does among the
      // keys.
      for (const file of ['G1.p12', 'G1.crt', 'room_1']) await writeText(file, 'mine');
      user.setUserMessage({ userName: 'anna', telephone: '123' });
      user.setUserSetting({ h: { hiddenRoom: ['r'] } });
      files.saveDataToWidget({ homeId: 'h', gwSerialNo: 's', clientToken: 'c' });
      const order: string[] = [];
      TestBed.inject(EventBusService).subscribe('signed_out', () => order.push('signed out'));
      // Notes the token at the very moment the login page opens. This shows that the token is gone
      // by then, and that "signed_out" was told before.
      cloud.navigateRoot.mockImplementation(() =>
        order.push(`login page: ${user.getAccessToken()}`),
      );

      end();
      // The token has to outlast the call itself: it is still there until the cloud has answered.
      expect(user.getAccessToken()).toBe('a1');
      await cloud.answer(reply);

      // Compares the whole list, so a second notice or a second move to the login page would fail
      // here too.
      await vi.waitFor(() => expect(order).toEqual(['signed out', 'login page: null']));
      expect(Object.keys(localStorage).sort()).toEqual(phone);
      expect(await store.getItem('anna_reply')).toBeNull();
      expect(await store.getItem('wifi_cache_key')).toBeNull();
      await vi.waitFor(async () => expect(await keyNames()).toEqual([]));
      expect(await fileNames()).toEqual(['room_1']);
      const share = await files.loadWidgetSharedData();
      // The widgets' shared data is blanked field by field, the tokens included, so a widget can't
      // go on with the old login.
      expect(share).toEqual({
        homeId: '',
        gwSerialNo: '',
        clientToken: '',
        token: '',
        refreshToken: '',
        tokenType: '',
      });
      // Other calls may be in the log as well; just these two have to be among them.
      await vi.waitFor(() =>
        expect(simulatedPhone().done.map(([what]) => what)).toEqual(
          expect.arrayContaining(['tuyaLogout', 'refreshWidgets']),
        ),
      );
    });
  });

  describe('keeps the settings of its homes in the cloud', () => {
    // Answers a read of the settings with the given document, and returns the method so that a
    // test can tell a read from a save.
    const info = async (document: UserSettings) =>
      (await cloud.answer(ok({ info: document }))).request.method;
    // Answers the next request, by default with success, and returns the body that it carried.
    const sent = async (reply: object | null = ok()) => (await cloud.answer(reply)).request.body;

    it('and makes each change on what the cloud has just then', async () => {
      user.setUserSetting({ h: { hiddenRoom: ['old'] } });
      // Three changes are asked for before any is answered. They have to run one after another,
      // each with a read and then a save, or the later ones would overwrite the earlier.
      const saves = [user.setCommonDevice('a'), user.setCommonDevice('b'), user.setUnHideRoom('r')];
      // Subscribing is what starts a change, so all three begin here, while "h" is still the
      // stored home.
      const replies = saves.map((save) => firstValueFrom(save));
      // Whatever is the current home later on, these changes were made in this one.
      store.setLocalStorageItem('home', '{"homeId":"other"}');

      const [a, b, c] = ['a', 'b', 'c'].map((deviceId) => ({ deviceId, switchIndex: 0 }));
      // The cloud has "r" where the copy here has "old". The save must build on "r", and must send
      // the other home's part back untouched.
      expect(await info({ h: { hiddenRoom: ['r'] }, other: { sceneOrder: [1] } })).toBe('GET');
      expect(await sent()).toEqual({
        info: { h: { hiddenRoom: ['r'], commonDevice: [a] }, other: { sceneOrder: [1] } },
      });
      // Another phone has been at work.
      await info({ h: { hiddenRoom: ['r'], commonDevice: [a, c] } });
      // Device c, added by another phone, has to survive beside b. The code 500 then refuses this
      // save, and the next change must still get its turn.
      expect(await sent({ ...ok(), code: 500 })).toEqual({
        info: { h: { hiddenRoom: ['r'], commonDevice: [a, c, b] } },
      });
      await info({ h: { hiddenRoom: ['r'], commonDevice: [a, c] } });
      expect(await sent()).toEqual({ info: { h: { hiddenRoom: [], commonDevice: [a, c] } } });
      expect((await Promise.all(replies)).map((reply) => reply?.code)).toEqual([200, 500, 200]);
      // The copy here follows the last save that was accepted, so the refused b isn't in it.
      expect(user.getUserSetting()).toEqual({ h: { hiddenRoom: [], commonDevice: [a, c] } });
    });

    // The read succeeds and the save gets a 503, which leaves open whether it arrived. A second
    // read decides: with "r" in the cloud's list the change counts as done, with an empty list it
    // doesn't.
    it.each([
      ['is done when only its answer was lost', ['r'], 200],
      ['has failed when the cloud never got it', [], undefined],
    ])('and a change %s', async (_, hiddenRoom, code) => {
      const saved = firstValueFrom(user.setHiddenRoom('r'));
      await info({ h: {} });
      refuse((await cloud.next())[0], 503);
      await info({ h: { hiddenRoom } });
      expect((await saved)?.code).toBe(code);
      // Either way the copy here ends up as the second read told it.
      expect(user.getUserSetting()).toEqual({ h: { hiddenRoom } });
    });

    // Neither call is subscribed to, so neither may send anything. The hidden room leaves no
    // trace, but the deleted device is taken out of the copy here at the call itself.
    it('and sends nothing that nobody subscribes to, yet forgets a deleted device here', async () => {
      user.setUserSetting({ h: { commonDevice: [{ deviceId: 'a', switchIndex: 1 }] } });
      user.setHiddenRoom('r');
      user.deleteDeviceCollection('a');
      await cloud.silent();
      expect(user.getUserSetting()).toEqual({ h: { commonDevice: [] } });
    });

    // Here it is the read before the save that fails. Without the cloud's present document a save
    // could wipe out what other phones have stored, so the change has to end with null, even where
    // an earlier reply is at hand.
    it.each([
      ['were never read', false],
      ['are answered with a kept reply', true],
    ])('and changes nothing there when they %s', async (_, wasRead) => {
      if (wasRead) {
        user.initUserInfo();
        await info({ h: { commonDevice: [{ deviceId: 'a', switchIndex: 0 }] } });
      }
      const saved = firstValueFrom(user.deleteDeviceCollection('a'));
      const [request] = await cloud.next();
      expect(request.request.method).toBe('GET');
      refuse(request, 503);
      expect(await saved).toBeNull();
      await cloud.silent();
      // A failed read must not pass for settings that were read, nor make those read before
      // disappear.
      expect(user.userInfo.hasUserSetting()).toBe(wasRead);
    });

    it('and does nothing for the next user that the one before has asked for', async () => {
      user.initUserInfo();
      const saved = firstValueFrom(user.setHiddenRoom('r'));
      // This request is still open when the users change. Its answer comes under ben's login and
      // must not lead to a save in his account.
      const [request] = await cloud.next();
      user.signOut();
      await cloud.signIn('ben');
      request.flush(ok({ info: {} }));
      await cloud.silent();
      expect(await saved).toBeNull();
    });

    // The first reply is empty and the default location is set after it. When the second read
    // fails, falling back on that first reply would lose "1&2", so the copy here has to be what
    // the callback gets.
    it('and trusts the copy here more than an earlier reply', async () => {
      const read = () => new Promise<UserSettings>((resolve) => user.initUserInfo(resolve));
      const first = read();
      await info({});
      await first;
      // The promise is left alone on purpose; it serves just to subscribe, and the two answers
      // below carry the change through.
      firstValueFrom(user.setDefaultLocation('1&2'));
      await info({});
      await sent();

      const second = read();
      refuse((await cloud.next())[0], 503);
      expect(await second).toEqual({ defaultLocation: '1&2' });
    });

    // The answer arrives after the sign-out and must not fill the settings that were just emptied.
    it('and drops what comes for a user who has left', async () => {
      user.initUserInfo();
      const [request] = await cloud.next();
      user.signOut();
      request.flush(ok({ info: { h: { hiddenRoom: ['r'] } } }));
      await cloud.silent();
      expect(user.getUserSetting()).toEqual({});
    });
  });

  describe('keeps the home-screen widgets in the cloud', () => {
    // The item's id marks which configuration a card came from. The homeId is set apart from the
    // key it is stored under, so a test can make the two disagree.
    const config = (homeId: string, id: string) =>
      ({
        homeId,
        ios: { cards: [] },
        android_os: { cards: [{ type: 'android_device_1', items: [{ id, name: '', icon: '' }] }] },
        sensor: [],
      }) as WidgetConfig;

    it('and calls back at once, then with the cards of the home', async () => {
      const heard: unknown[] = [];
      user.getWidgetData('h', (cards) => heard.push(cards));
      // The callback has already run when the call returns, with an empty list, since no answer
      // has come yet.
      expect(heard).toEqual([[]]);
      await cloud.answer({ h: config('h', 'a'), other: config('h', 'b') });
      await vi.waitFor(() => expect(heard[1]).toEqual(config('h', 'a').android_os.cards));

      user.getWidgetData('other', (cards) => heard.push(cards));
      // This entry stands under "other" but says that it is of home "h". It mustn't be taken for
      // the other home's, so the callback hears two empty lists and the current data stays that of
      // "h".
      await cloud.answer({ other: config('h', 'b') });
      await vi.waitFor(() => expect(heard.slice(2)).toEqual([[], []]));
      expect(user.currentWidgetsData?.homeId).toBe('h');
    });

    it('and saves them with those of the other homes', async () => {
      // Both saves start at once but have to take turns, each reading all homes before it writes.
      const saves = ['a', 'b'].map((id) =>
        firstValueFrom(user.setWidgetData(() => config('h', id), 'h')),
      );
      // The other home's entry differs in each round, so a save that reused the earlier reply
      // would send "a" where "b" is due.
      for (const id of ['a', 'b']) {
        await cloud.answer({ other: config('other', id), h: config('h', 'old') });
        // An empty answer to the save counts as success: both callers get the code 200.
        const { request } = await cloud.answer(null);
        expect(request.body).toEqual({ other: config('other', id), h: config('h', id) });
      }
      expect((await Promise.all(saves)).map((reply) => reply?.code)).toEqual([200, 200]);
    });

    // After a lost answer the cloud is asked again. Finding "new" under the home proves that the
    // save arrived; finding "old" means that it didn't, and the caller gets no code.
    it.each([
      ['has them when only its answer was lost', 'new', 200],
      ['never got them', 'old', undefined],
    ])('and looks whether the cloud %s', async (_, id, code) => {
      const saved = firstValueFrom(user.setWidgetData(() => config('h', 'new'), 'h'));
      await cloud.answer({ h: config('h', 'old') });
      refuse((await cloud.next())[0], 503);
      await cloud.answer({ h: config('h', id) });
      expect((await saved)?.code).toBe(code);
    });

    // A save sends the homes all together, so going on without a valid answer would delete the
    // others. The earlier reply with "kept" is no substitute for it either.
    it.each([
      ['refused', { code: 500, message: '', body: null }],
      ['lost', null],
    ])('and saves nothing when the question for the other homes is %s', async (_, reply) => {
      user.getWidgetData('h', () => undefined);
      await cloud.answer({ other: config('other', 'kept') });
      const saved = firstValueFrom(user.setWidgetData(() => config('h', 'a'), 'h'));
      const [request] = await cloud.next();
      if (reply) request.flush(reply);
      else refuse(request, 503);
      expect(await saved).toBeNull();
      await cloud.silent();
    });
  });

  describe('asks for newer legal texts', () => {
    // The version "LATEST" stands for an answer with nothing newer, as the first row below shows.
    const latest = ok([{ version: 'LATEST', os: 'en', url: '' }]);
    const text = (version: string) => ({ version, url: { en: 'e', zh: 'z' } });
    const newer = ok([
      { version: '2.0.0', os: 'zh', url: 'z' },
      { version: '2.0.0', os: 'en', url: 'e' },
    ]);
    const accepted = { agreement: text('1.0.0'), policy: text('1.1.0') };

    // The check gives three kinds of result. A refusal counts as nothing newer, even when the
    // other text has a new version. A lost answer, or a version without an address for both
    // languages, gives undefined. If just one text is newer, termData keeps the accepted version
    // of the other.
    it.each([
      ['none is newer', latest, latest, { needUpdate: false, termData: null }],
      [
        'one is newer',
        latest,
        newer,
        { needUpdate: true, termData: { ...accepted, policy: text('2.0.0') } },
      ],
      ['one is refused', { ...newer, code: 500 }, newer, { needUpdate: false, termData: null }],
      ['one lacks a language', newer, ok([{ version: '2.0.0', os: 'en', url: 'e' }]), undefined],
      ['one is lost', newer, undefined, undefined],
    ])('%s', async (_, agreement, policy, expected) => {
      store.setLocalStorageItem('termData', JSON.stringify(accepted));
      const check = new Promise((resolve) => user.checkTermUrls(resolve));
      const [first, second] = await cloud.next();
      // Each question carries the version that was accepted, and the agreement comes first; the
      // answers below rely on that order.
      expect([first, second].map(({ request }) => request.body)).toEqual([
        { type: 'AGREEMENT', os: 'zh,en', version: '1.0.0' },
        { type: 'POLICY', os: 'zh,en', version: '1.1.0' },
      ]);
      first.flush(agreement);
      if (policy) second.flush(policy);
      else refuse(second, 503);
      expect(await check).toEqual(expected);
    });

    it('in a language that the app did not have when they were accepted, which needs no new consent', async () => {
      const old = { version: '2.0.0', url: { en: 'e' } };
      store.setLocalStorageItem('termData', JSON.stringify({ agreement: old, policy: old }));
      const check = new Promise((resolve) => user.checkTermUrls(resolve));
      for (const request of await cloud.next()) {
        // The stored texts lack "zh", so the question names 0.0.0 instead of the accepted 2.0.0
        // and the cloud sends its addresses again.
        expect(request.request.body).toMatchObject({ version: '0.0.0' });
        request.flush(newer);
      }
      const whole = text('2.0.0');
      const termData = { agreement: whole, policy: whole };
      // The version is still the accepted 2.0.0, so no consent is due, yet termData now has both
      // languages.
      expect(await check).toEqual({ needUpdate: false, termData });
    });
  });

  it('ends the messages to a phone that was offline at the sign-out, once it is back', async () => {
    const phone = simulatedPhone();
    phone.kind = 'android';
    phone.done.length = 0;
    // Has to listen before the connection changes, as it is the return of the network that sets
    // off the clean-up.
    TestBed.inject(PushRegistration).listen();
    user.setPushToken('p1');
    phone.change({ connection: 'none' });
    user.signOut();
    // Offline, the token can't be signed off, so it is kept under "pushLeft", which must itself
    // outlast the sign-out.
    await vi.waitFor(() => expect(store.getLocalStorageItem('pushLeft')).toBe('p1'));
    phone.change({ connection: 'wifi' });
    // The note goes only once the work is done, which is why the log can be checked right after
    // without waiting.
    await vi.waitFor(() => expect(store.getLocalStorageItem('pushLeft')).toBeNull());
    expect(phone.done).toContainEqual(['deleteAccount', { account: 'p1' }]);
  });

  it('shows a legal text also on a phone that was offline when it was to learn its place', async () => {
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    const notice = vi.spyOn(TestBed.inject(CustomToastService), 'showMessageToast');
    const places = ok(['zh', 'en'].map((os) => ({ version: '1.0.0', os, url: `/${os}` })));
    // Without an answer every request fails with 503. The call is awaited last, because it can't
    // finish before its requests are answered.
    const ask = async (answer?: object) => {
      const opened = user.openTerm('policy');
      for (const request of await cloud.next()) {
        if (answer) request.flush(answer);
        else refuse(request, 503);
      }
      await opened;
    };
    await ask();
    expect(notice).toHaveBeenCalledWith('network_error');
    // The second try must ask again and not stay with the failure; it then opens the address for
    // the current language.
    await ask(places);
    await vi.waitFor(() => expect(open.mock.lastCall?.[0]).toBe(`/${user.getCurrentLang()}`));
  });

  // A choice of "zh" wins over the phone's language. With "default" or no choice the phone
  // decides: zh-Hans-CN gives "zh", and a language the app doesn't have, such as fr-FR, gives
  // "en".
  it.each([
    ['zh', 'en-US', 'zh'],
    ['default', 'zh-Hans-CN', 'zh'],
    [null, 'en-GB', 'en'],
    ['default', 'fr-FR', 'en'],
  ])('with the choice %s on a phone in %s speaks %s', (choice, language, expected) => {
    if (choice) store.setLocalStorageItem('lang', choice);
    simulatedPhone().state.language = language;
    expect(user.getCurrentLang()).toBe(expected);
  });

  // The app's "zh" is the cloud's "zh_cn". When the cloud already has that, no second request may
  // follow.
  it.each([
    ['en', true],
    ['zh_cn', false],
  ])('tells the cloud its language when it writes in %s', async (lang, told) => {
    store.setLocalStorageItem('lang', 'zh');
    void user.setUserLanguage();
    await cloud.answer(ok({ lang }));
    if (told) expect((await cloud.next())[0].request.body).toEqual({ lang: 'zh_cn' });
    await cloud.silent();
  });

  it.each(['android', 'ios'] as const)('has push messages come to an %s phone', async (kind) => {
    simulatedPhone().kind = kind;
    // On a new phone, the locks' platform may be signed in to before there is a token.
    void TestBed.inject(LockPlatformLogin).signIn({ countryCode: '86', uid: 'u', password: 'p' });
    void user.initXGPush();
    const [request] = await cloud.next();
    const token = user.userInfo.getPushToken();
    // The sign-in above ran before there was a token, so the binding has to be made up for once
    // the token is known.
    await vi.waitFor(() =>
      expect(simulatedPhone().done).toContainEqual(['bindTuyaPush', { token }]),
    );
    expect(pathOf(request)).toBe('push-management/push-token-service');
    expect(request.request.body).toMatchObject({ pushToken: token });
    expect(simulatedPhone().done.some(([what]) => what === 'bindAccount')).toBe(kind === 'ios');
    // A lost registration must be sent again, or the cloud would not know where to send this
    // phone's messages.
    request.error(new ProgressEvent('lost'));
    expect(pathOf((await cloud.next())[0])).toBe('push-management/push-token-service');
  });
});
