/*
 * Plays the cloud for HttpService and checks what is sent, how long an answer may take, and what
 * the caller gets when there is none. Usually a call leaves, its request is taken from `TestCloud`
 * and answered or refused, and then the call is read. A first good reply often fills the cache
 * that a later failure falls back on. Before each test somebody is signed in, since replies are
 * kept for a known user only, and the internet counts as there, so that no test of it starts.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, firstValueFrom } from 'rxjs';
import { connectionType } from '../../platform/network';
import { simulatedPhone } from '../../platform/simulated/phone';
import { EventBusService } from '../event/event-bus.service';
import { GlobalService } from '../helper/global.service';
import { UserInfoService } from '../user/user-info.service';
import { SignOut } from '../user/sign-out';
import { HttpService } from './http.service';
import { TestCloud, pathOf, refuse } from '../../../test-cloud';

const ROOMS = 'room-management/room-service';
const PASSWORD = 'user-management/security-password-service';
const ok = { code: '200', message: 'ok', body: [1] };

describe('a call to the cloud', () => {
  let cloud: TestCloud;
  let http: HttpService;
  let network: GlobalService;

  beforeEach(async () => {
    cloud = new TestCloud();
    await cloud.signIn();
    http = TestBed.inject(HttpService);
    network = TestBed.inject(GlobalService);
    network.setNetworkAvailable(true);
  });

  /** What the caller gets when the cloud answers so, or doesn't answer at all. */
  async function outcome(call: Observable<unknown>, reply: object | null): Promise<unknown> {
    // The call has already left when it is passed in, so its request is waiting here. Reading the
    // result afterwards loses nothing, because the service holds the reply in a promise.
    const [request] = await cloud.next();
    if (reply) request.flush(reply);
    else refuse(request, 503);
    return firstValueFrom(call);
  }

  it.each([
    ['get', 'GET', 'a/b-service?serialNo=1%202&page=0', null],
    ['delete', 'DELETE', 'a/b-service?serialNo=1%202&page=0', null],
    ['post', 'POST', 'a/b-service', { serialNo: '1 2', page: 0, token: null }],
    ['put', 'PUT', 'a/b-service', { serialNo: '1 2', page: 0, token: null }],
    ['patch', 'PATCH', 'a/b-service', { serialNo: '1 2', page: 0, token: null }],
  ] as const)('%s carries its data in the right place', async (verb, method, path, body) => {
    // In an address null and undefined are both left out, and 0 stays as "0". In a body null
    // stays, and undefined vanishes when the body is turned into JSON.
    http[verb]('a/b-service', { serialNo: '1 2', page: 0, token: null, date: undefined });
    const [call] = await cloud.next();
    expect([call.request.method, pathOf(call)]).toEqual([method, path]);
    expect(call.request.body && JSON.parse(JSON.stringify(call.request.body))).toEqual(body);
  });

  it('leaves without a subscriber, once, and tells each the same', async () => {
    const call = http.get(ROOMS);
    await cloud.answer(ok);
    expect(await Promise.all([firstValueFrom(call), firstValueFrom(call)])).toEqual([ok, ok]);
    await cloud.silent();
  });

  it.each([
    ['a GET shows the last good reply', 'get', ROOMS, { ...ok, message: 'offline' }],
    ['a DELETE does not pretend to have worked', 'delete', ROOMS, null],
    ['a POST does not pretend to have worked', 'post', ROOMS, null],
    ['a sign-in by code is good once', 'get', 'user-management/user-login-service', null],
    ['a checked code is good once', 'get', 'user-management/verify-message-service', null],
    ['a key is not kept', 'get', 'gateway-management/certificate-service', null],
    ['credentials are never old', 'get', 'iot-token-management/generate-iot-token-service', null],
  ] as const)('after a failure, %s', async (_, verb, endpoint, expected) => {
    // The good reply is kept under a key made of endpoint and data. The one with code 500 must not
    // take its place, so the third call, refused with 503, still finds the first. Another `homeId`
    // has a key of its own, with nothing under it.
    await outcome(http.get(endpoint, { homeId: 'h1' }), ok);
    await outcome(http.get(endpoint, { homeId: 'h1' }), { code: 500, message: 'busy', body: null });
    expect(await outcome(http[verb](endpoint, { homeId: 'h1' }), null)).toEqual(expected);
    expect(await outcome(http[verb](endpoint, { homeId: 'h2' }), null)).toBeNull();
  });

  it.each([
    [ROOMS, 20_000],
    ['user-management/user-login-service', 31_000],
  ])('gives %s up after %i ms of silence', async (endpoint, limit) => {
    // The clock must be faked before the call, whose time limit starts as it leaves.
    // `onTestFinished` brings the real one back even when an expectation fails.
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const heard = vi.fn();
    http.post(endpoint).subscribe(heard);
    await vi.advanceTimersByTimeAsync(limit - 1);
    expect(heard).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(heard).toHaveBeenCalledExactlyOnceWith(null);
  });

  it('gives an outside address 30 s', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const error = vi.fn();
    // An outside call hands its failure to the subscriber as an error, where the calls to the
    // cloud above deliver null.
    http.post('codes', {}, null, {}, 'https://codes.example').subscribe({ error });
    await vi.advanceTimersByTimeAsync(29_999);
    expect(error).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(error).toHaveBeenCalledOnce();
  });

  it('shows one user nothing of another', async () => {
    await outcome(http.get(ROOMS), ok);
    const late = http.get(ROOMS);
    const [request] = await cloud.next();
    // The logout changes the login that the service noted when `late` left, so the reply that
    // comes afterwards is dropped.
    http.cleanAndLogout();
    request.flush(ok);
    expect(await firstValueFrom(late)).toBeNull();
    // Without a user id the cache isn't consulted at all, so the last line needs a new user to
    // show that the earlier reply is not his to see.
    TestBed.inject(UserInfoService).setUserId('ben');
    expect(await outcome(http.get(ROOMS), null)).toBeNull();
  });

  it('tests the internet once for all that leaves together at the start', async () => {
    // Here null means that the internet has not been tested yet. The second call finds the first
    // one's test still running and shares its promise.
    vi.spyOn(network, 'isNetworkAvailable').mockReturnValue(null);
    const test = vi.spyOn(http, 'getCurrentNetworkStatus');
    http.get(ROOMS);
    http.get('other-service');
    expect(await cloud.next()).toHaveLength(2);
    expect(test).toHaveBeenCalledOnce();
  });

  it('leaves before the internet is tested, and has the last reply when it isn’t there', async () => {
    await outcome(http.get(ROOMS), ok);
    vi.spyOn(network, 'isNetworkAvailable').mockReturnValue(null);
    let tell!: (status: 0) => void;
    // The test of the internet is held open until `tell` is called, which proves that the request
    // leaves before. With 0 the kept reply is delivered although the request is still unanswered.
    vi.spyOn(http, 'getCurrentNetworkStatus').mockReturnValue(new Promise((end) => (tell = end)));
    const call = http.get(ROOMS);
    expect(await cloud.next()).toHaveLength(1);
    tell(0);
    expect(await firstValueFrom(call)).toEqual({ ...ok, message: 'offline' });
  });

  it('asks how the home is guarded, whatever the test of the internet says', async () => {
    const GUARD = 'automation-management/security-service';
    await outcome(http.get(GUARD), ok);
    // For other endpoints false means that a kept reply is taken without asking. This one is sent
    // all the same, with 5 s instead of 20, and the kept reply serves only once the request has
    // failed.
    network.setNetworkAvailable(false);
    expect(await outcome(http.get(GUARD), ok)).toEqual(ok);
    expect(await outcome(http.get(GUARD), null)).toEqual({ ...ok, message: 'offline' });
  });

  it('sends nothing from a phone without a connection', async () => {
    await outcome(http.get(ROOMS), ok);
    // The service looks at the connection only on a phone. The change takes a moment to arrive,
    // hence the wait below.
    simulatedPhone().kind = 'android';
    simulatedPhone().change({ connection: 'none' });
    await vi.waitFor(() => expect(connectionType()).toBe('none'));

    expect(await firstValueFrom(http.get(ROOMS))).toEqual({ ...ok, message: 'offline' });
    expect(await firstValueFrom(http.post(ROOMS))).toBeNull();
    await cloud.silent();
    simulatedPhone().change({ connection: 'wifi' });
  });

  it('prefers the last reply while the internet is away, and else tries its luck', async () => {
    await outcome(http.get(ROOMS), ok);
    network.setNetworkAvailable(false);
    expect(await firstValueFrom(http.get(ROOMS))).toEqual({ ...ok, message: 'offline' });
    await cloud.silent();
    expect(await outcome(http.get('other-service'), ok)).toEqual(ok);
    await expect(outcome(http.post(ROOMS), null)).rejects.toMatchObject({ status: 503 });
  });

  it('keeps no answer about the second password', async () => {
    const check = () => http.get(PASSWORD, { securityPassword: '1234' });
    await outcome(check(), ok);
    expect(await outcome(check(), null)).toBeNull();
  });

  it('publishes the reply when asked', async () => {
    const heard = vi.fn();
    TestBed.inject(EventBusService).subscribe('USER_LOGIN', heard);
    // A refusal is published as well: the event tells that a reply has come, whatever its code.
    const refusal = { code: 652, message: '', body: null };
    await outcome(http.post('user-management/user-login-service', {}, 'USER_LOGIN'), refusal);
    expect(heard).toHaveBeenCalledExactlyOnceWith(refusal);
  });

  it('logs no address of a failed call: it can hold a code', async () => {
    // A GET carries its data in the address, and Angular's error names that address in its
    // message. So the service logs the bare endpoint and the status, 503 here.
    await outcome(http.get('user-management/user-login-service', { verifyCode: '778899' }), null);
    expect(JSON.stringify(cloud.log.warn.mock.calls)).toContain('user-login-service');
    expect(JSON.stringify(cloud.log.warn.mock.calls)).not.toContain('778899');
  });

  it.each([656, '656'])('ends the login for all calls at once on code %s', async (code) => {
    const calls = [http.get(ROOMS), http.get(PASSWORD), http.get('late-service')];
    const [first, second, late] = await cloud.next();
    const expired = { code, message: 'Signed in elsewhere', body: null };
    // This reply ends the login. The second then finds another login than it left with and
    // triggers no second logout, but its caller still gets the reply with 656, where one with
    // another code would turn into null.
    first.flush(expired);
    second.flush(expired);

    expect(await firstValueFrom(calls[1])).toEqual(expired);
    expect(cloud.navigateRoot).toHaveBeenCalledExactlyOnceWith('/login');
    expect(TestBed.inject(UserInfoService).getAccessToken()).toBeNull();
    expect(TestBed.inject(SignOut).byCloud()).toEqual({ code: 656 });

    // The late reply belongs to the login that has ended, so it must not sign out the user who has
    // come since; `a1` is the token that `signIn` gives him.
    await cloud.signIn('ben');
    late.flush(expired);
    expect(await firstValueFrom(calls[2])).toEqual(expired);
    expect(TestBed.inject(UserInfoService).getAccessToken()).toBe('a1');
  });

  it('keeps the app away from outside addresses, and their replies for the next time', async () => {
    const url = 'https://codes.example.com/chip/m2.php';
    const ask = () =>
      http.post('infrareden', new FormData(), null, { headers: { client: 'x' } }, url, true, {
        c: 't',
      });
    const call = ask();
    const request = await cloud.answer({ rs: [] });
    // A foreign host gets the headers that the caller gave, and none of the app's own.
    expect(request.request.headers.keys()).toEqual(['client']);
    expect(await firstValueFrom(call)).toEqual({ rs: [] });
    // The second call finds the reply under the endpoint, `storeKeyBody` and the address together;
    // no request is answered this time.
    expect(await firstValueFrom(ask())).toEqual({ rs: [] });
  });
});
