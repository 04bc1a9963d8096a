/*
 * Checks what happens to a request between HttpService and the cloud: which headers it gets, and
 * how an expired login is renewed while requests wait. A test makes calls, refuses them, and
 * answers what comes next, be it the renewal or the same request with another token. A good
 * renewal sends the waiting requests again, one that the cloud turns down signs the user out, and
 * one that merely fails leaves the login alone. On a phone the login shared by the home-screen
 * widgets comes into play as well. Where the user changes halfway, the earlier login's requests
 * must come to nothing.
 */
import { HttpClient } from '@angular/common/http';
import type { TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../../environments/environment';
import { simulatedPhone } from '../../platform/simulated/phone';
import { PhoneInfoService } from '../device/phone-info.service';
import { FileService } from '../file.service';
import { GlobalService } from '../helper/global.service';
import { UserInfoService } from '../user/user-info.service';
import { HttpService } from './http.service';
import { publicFile } from './public-files';
import { TestCloud, pathOf, refuse } from '../../../test-cloud';

const REFRESH = 'user-auth-management/refresh-token-service';
const renewed = {
  code: '200',
  message: '',
  body: { accessToken: 'a2', refreshToken: 'r2', tokenType: 'Bearer' },
};

describe('the way to the cloud', () => {
  let cloud: TestCloud;
  let http: HttpService;
  let userInfo: UserInfoService;

  beforeEach(async () => {
    cloud = new TestCloud();
    await cloud.signIn();
    http = TestBed.inject(HttpService);
    userInfo = TestBed.inject(UserInfoService);
    TestBed.inject(GlobalService).setNetworkAvailable(true);
  });

  const tokenOf = ({ request }: TestRequest) => request.headers.get('Authorization');

  describe('tells who is calling', () => {
    const api = `http://${environment.apiBase}/SH-App/`;
    const key = { 'x-api-key': environment.xApiKey };
    const bearer = { ...key, Authorization: 'Bearer a1' };
    const phone = { 'x-app-version': '1.2.0', 'x-app-platform': '{"model":"\\u624b\\u673a 9"}' };

    // The last two rows expect no header at all: neither a path like the cloud's nor an address
    // without a scheme may draw the key or the token to another host.
    it.each([
      ['the cloud', `${api}room-management/room-service`, bearer],
      ['the own texts', './assets/i18n/en.json', bearer],
      [
        'a change of the name',
        `${api}user-management/user-update-password-service`,
        { ...bearer, ...phone },
      ],
      ['a login', `${api}user-management/user-login-service`, { ...key, ...phone }],
      ['a public file', publicFile('cities', 'zh'), key],
      ['another host', 'https://codes.example.com/SH-App/room-service', {}],
      ['a host in disguise', '//codes.example.com/room-service', {}],
    ])('%s', async (_, url, headers) => {
      TestBed.inject(PhoneInfoService).deviceInfo = { model: '手机 9' };
      TestBed.inject(HttpClient).get(url).subscribe();
      const [{ request }] = await cloud.next();
      // The whole set is compared, so a header too many fails the test as surely as a missing one.
      const sent = request.headers.keys().map((name) => [name, request.headers.get(name)]);
      expect(Object.fromEntries(sent)).toEqual(headers);
    });
  });

  it('renews an expired login once for fifty requests, and answers each of them once', async () => {
    const names = Array.from({ length: 50 }, (_, index) => `call-${index}`);
    const answers = names.map((name) => firstValueFrom(http.post(name)));
    const calls = await cloud.next();
    // The request call-0 is refused first and asks for the renewal, while call-1 to call-48 wait
    // for it. The last, call-49, is held back so that its refusal comes after the login has been
    // renewed.
    const last = calls.pop()!;
    for (const call of calls) refuse(call);

    const [renewal] = await cloud.next();
    expect(pathOf(renewal)).toBe(REFRESH);
    expect(renewal.request.body).toEqual({ refreshToken: 'Bearer r1' });
    renewal.flush(renewed);

    const again = await cloud.next();
    // Whoever waited goes first, the one that asked for the renewal last.
    expect(again.map(pathOf)).toEqual([...names.slice(1, 49), names[0]]);
    expect(new Set(again.map(tokenOf))).toEqual(new Set(['Bearer a2']));
    for (const call of again) call.flush({ code: 200, message: '', body: pathOf(call) });

    // It was on its way with the old token all the time.
    refuse(last, 403);
    // Its token a1 is no longer the current one, so it goes out again with a2 and without a second
    // renewal.
    const [late] = await cloud.next();
    expect([pathOf(late), tokenOf(late)]).toEqual(['call-49', 'Bearer a2']);
    late.flush({ code: 200, message: '', body: 'call-49' });

    expect((await Promise.all(answers)).map((answer) => (answer as { body: string }).body)).toEqual(
      names,
    );
    await cloud.silent();
    expect(userInfo.getUserInfo()).toEqual(renewed.body);
    expect(cloud.navigateRoot).not.toHaveBeenCalled();
  });

  it.each([
    ['refused', { ...renewed, code: 602 }],
    ['a new login without a token', { ...renewed, body: {} }],
    ['ended', { ...renewed, code: 656 }],
  ])('signs out once when the renewal is %s', async (_, reply) => {
    const answers = ['one', 'two', 'three'].map((name) => firstValueFrom(http.get(name)));
    for (const call of await cloud.next()) refuse(call);
    // These replies arrive as HTTP successes; the code, or the missing token, makes them a verdict
    // on the login. All three requests then fail, but HttpService signs out only for the first,
    // since the others find another login than they left with.
    await cloud.answer(reply);

    expect(await Promise.all(answers)).toEqual([null, null, null]);
    expect(cloud.navigateRoot).toHaveBeenCalledExactlyOnceWith('/login');
    expect(userInfo.getAccessToken()).toBeNull();
    await cloud.silent();
  });

  it.each([401, 503])(
    'stays signed in when the renewal fails with %i, and tries again',
    async (status) => {
      // A renewal that fails with an HTTP status is no verdict on the login, so a1 stays. The
      // second round shows that the failure isn't remembered: the next refused request starts a
      // renewal of its own.
      for (const name of ['one', 'two']) {
        const answer = firstValueFrom(http.get(name));
        refuse((await cloud.next())[0]);
        const [renewal] = await cloud.next();
        expect(pathOf(renewal)).toBe(REFRESH);
        refuse(renewal, status);
        expect(await answer).toBeNull();
      }
      expect(userInfo.getAccessToken()).toBe('a1');
    },
  );

  it('gives up on a request that is refused again', async () => {
    const answer = firstValueFrom(http.get('one'));
    refuse((await cloud.next())[0]);
    await cloud.answer(renewed);
    // Refused with the new token as well, the request is not sent a third time, nor is another
    // renewal started.
    refuse((await cloud.next())[0]);
    expect(await answer).toBeNull();
    await cloud.silent();
  });

  it('finishes the renewal for the others when the first request is given up', async () => {
    // This request goes through HttpClient, because unsubscribing from a call of HttpService would
    // not cancel it. It is refused first, so the renewal is its doing and must outlive it.
    const first = TestBed.inject(HttpClient).get('./assets/one.json').subscribe();
    const second = firstValueFrom(http.get('two'));
    for (const call of await cloud.next()) refuse(call);
    first.unsubscribe();
    await cloud.answer(renewed);
    await cloud.answer({ code: 200, message: '', body: 2 });
    expect(await second).toMatchObject({ body: 2 });
  });

  it('takes over the login that the home-screen widgets have renewed', async () => {
    simulatedPhone().kind = 'android';
    // The shared token differs from the a1 that is about to be refused, so it is tried first,
    // without a renewal.
    TestBed.inject(FileService).saveDataToWidget({ token: 'w', refreshToken: 'rw' });
    http.get('one');
    refuse((await cloud.next())[0]);
    const [again] = await cloud.next();
    expect([pathOf(again), tokenOf(again)]).toEqual(['one', 'Bearer w']);
    expect(userInfo.getUserInfo()).toMatchObject({ accessToken: 'w', refreshToken: 'rw' });

    // That was last evening.
    refuse(again);
    // The login taken over is renewed with its own refresh token, rw, and not with the r1 that the
    // app had before.
    const renewal = await cloud.answer(renewed);
    expect(renewal.request.body).toEqual({ refreshToken: 'Bearer rw' });
    expect((await cloud.next()).map(tokenOf)).toEqual(['Bearer a2']);
  });

  describe('signs nobody out for whom the phone holds a good login:', () => {
    const refusal = { ...renewed, code: 656 };
    const end = (call: TestRequest) => call.flush(refusal);
    const share = (token: string, refreshToken: string) =>
      TestBed.inject(FileService).saveDataToWidget({ token, refreshToken });

    beforeEach(() => {
      simulatedPhone().kind = 'android';
      // The widgets start with the same login as the app, so they have nothing better to offer
      // until a test shares something else.
      share('a1', 'r1');
      vi.useFakeTimers();
    });
    afterEach(() => vi.useRealTimers());

    it('a widget has renewed it in the same moment, and writes it down a little later', async () => {
      const answer = firstValueFrom(http.get('one'));
      refuse((await cloud.next())[0]);
      await cloud.answer(refusal);
      // The renewal has been turned down, yet the user isn't signed out at once: what the widgets
      // share is looked at again for a while. A new login appears 3.5 s later, and within 2 s more
      // the request goes out with it.
      await vi.advanceTimersByTimeAsync(3500);
      share('w', 'rw');
      await vi.advanceTimersByTimeAsync(2000);
      const again = await cloud.answer({ code: 200, message: '', body: 1 });
      expect([pathOf(again), tokenOf(again)]).toEqual(['one', 'Bearer w']);
      expect(await answer).toMatchObject({ body: 1 });
    });

    it.each([
      ['the widgets’ is an older one', refuse, renewed, 'Bearer a2', 0],
      ['the widgets’ has been ended', end, renewed, 'Bearer a2', 0],
      ['or not, once each has been refused', refuse, refusal, undefined, 1],
    ])('%s', async (_, refuseTaken, reply, token, ends) => {
      // The widgets' login is tried first and refused, and so is its renewal with r0. Then r1, the
      // app's own, has its turn, which gives two renewals in this order. Only when the second is
      // turned down too does the sign-out follow, and the 6 s below leave time for it.
      share('old', 'r0');
      const answer = firstValueFrom(http.get('one'));
      refuse((await cloud.next())[0]);
      refuseTaken((await cloud.next())[0]);
      const asked = [await cloud.answer(refusal)];
      refuse((await cloud.next())[0]);
      asked.push(await cloud.answer(reply));
      if (token) expect(tokenOf(await cloud.answer({ code: 200, message: '' }))).toBe(token);
      await vi.advanceTimersByTimeAsync(6000);
      await answer;
      expect(asked.map(({ request }) => request.body)).toEqual([
        { refreshToken: 'Bearer r0' },
        { refreshToken: 'Bearer r1' },
      ]);
      expect(cloud.navigateRoot).toHaveBeenCalledTimes(ends);
    });
  });

  it('leaves the account pages alone when nobody is signed in', async () => {
    userInfo.clearLocalStorage();
    const answer = firstValueFrom(http.get('one'));
    const [request] = await cloud.next();
    // Without a login the header still goes out, with the word null in it. The refusal must then
    // start no renewal and send nobody to the login page.
    expect(tokenOf(request)).toBe('Bearer null');
    refuse(request);
    expect(await answer).toBeNull();
    await cloud.silent();
    expect(cloud.navigateRoot).not.toHaveBeenCalled();
  });

  it.each([
    ['the widgets are asked for theirs', false],
    ['the cloud is asked for a new one', true],
  ])('drops the renewal of a login that ends while %s', async (_, isCloudAsked) => {
    let answerWidgets: ((share: '') => void) | undefined;
    // The question to the widgets stays open until the test answers it, so that the login can end
    // right in the middle. In the second row it is answered early, and the later call of
    // `answerWidgets` has no effect, as a promise settles once.
    vi.spyOn(TestBed.inject(FileService), 'loadWidgetSharedData').mockReturnValue(
      new Promise((resolve) => (answerWidgets = resolve)),
    );
    const answer = firstValueFrom(http.post('one'));
    refuse((await cloud.next())[0]);
    if (isCloudAsked) answerWidgets?.('');
    const [renewal] = isCloudAsked ? await cloud.next() : [];
    http.cleanAndLogout();
    await cloud.signIn('ben');
    // `signIn` would leave this user with a1 as well, so he gets tokens of his own: a2 in place of
    // b1 would show that the old renewal had been stored.
    userInfo.setUserInfo({ accessToken: 'b1', refreshToken: 'rb', tokenType: 'Bearer' });
    answerWidgets?.('');
    renewal?.flush(renewed);

    await cloud.silent();
    expect(await answer).toBeNull();
    expect(userInfo.getAccessToken()).toBe('b1');
  });

  it('never lets a request of one user act for the next', async () => {
    const calls = ['one', 'two'].map((name) => firstValueFrom(http.post(name)));
    const [one, two] = await cloud.next();
    refuse(one);
    const [renewal] = await cloud.next();
    http.cleanAndLogout();
    await cloud.signIn('ben');
    // This request of the earlier user is refused only now. It may neither go out again with the
    // new user's token nor start a renewal, so both calls end in null.
    refuse(two);
    renewal.flush(renewed);

    expect(await Promise.all(calls)).toEqual([null, null]);
    await cloud.silent();
    expect(userInfo.getAccessToken()).toBe('a1');
    // The one visit to the login page comes from `cleanAndLogout` above, not from the refusals.
    expect(cloud.navigateRoot).toHaveBeenCalledOnce();
  });
});
