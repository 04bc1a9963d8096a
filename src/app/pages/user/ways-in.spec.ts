/*
 * Tests how a signed-out user gets in: by password, by registration and after a forgotten
 * password. setUp replaces the user service and the navigator, while the pages get their other
 * services from the injector as usual. The cloud's answers are Subjects that a test fires by hand,
 * and whatever the pages hand to the user service's setters is gathered in stored, so an empty
 * stored shows that no session was kept. logIn and register already press the button, so with
 * valid input a test begins with a request under way.
 */
import { TestBed } from '@angular/core/testing';
import { Subject, of } from 'rxjs';
import { simulatedPhone } from '../../platform/simulated/phone';
import { CustomToastService } from '../../service/custom-toast.service';
import { PhoneInfoService } from '../../service/device/phone-info.service';
import type { LoginRecord } from '../../service/model/login';
import type { Result } from '../../service/model/result';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { WayOut } from '../../service/navigator/way-out';
import { UserService } from '../../service/user.service';
import { ForgetPasswordPage } from './login/forget-password/forget-password.page';
import { LoginPage } from './login/login.page';
import { UserNameFieldComponent } from './login/shared/user-name-field.component';
import { RegisterPage } from './register/register.page';

const session = { accessToken: 'a1', userId: 'u1', clientId: 'c1', userName: 'anna' };

/** A cloud that answers a login when the test says so, and a phone that keeps what it is told. */
function setUp() {
  // A Subject keeps nothing for late subscribers: an answer fired before the page has subscribed
  // is lost.
  const answer = new Subject<Result<LoginRecord> | null>();
  // Answers a registration and a change of password alike, so one test can run over both pages.
  const registration = new Subject<Result | null>();
  const stored: Record<string, unknown> = {};
  // Keeps truthy values only, so a setter called with null or an empty string leaves no key
  // behind.
  const store = (name: string) => (value: unknown) => value && (stored[name] = value);
  const user = {
    userInfo: { getPushToken: () => null },
    phoneNumber: '13800138000',
    userNameLogin: vi.fn(() => answer),
    register: () => registration,
    setUserInfo: store('session'),
    setUserId: store('userId'),
    setClientId: store('clientId'),
    setUserName: store('userName'),
    setNickName: store('nickName'),
    setUserLanguage: async () => undefined,
    initXGPush: async () => undefined,
    queryUserMessage: () => of(null),
    getUserName: () => 'anna',
    updatePassword: () => registration,
  };
  const navigateRoot = vi.fn();
  vi.spyOn(console, 'log').mockImplementation(() => undefined);
  TestBed.configureTestingModule({
    providers: [
      { provide: UserService, useValue: user },
      { provide: NavigatorService, useValue: { navigateRoot, isChanging: () => false } },
    ],
  });
  // Only watched, not replaced: the toast service still does its work.
  const notice = vi.spyOn(TestBed.inject(CustomToastService), 'showToast');
  // The injection context lets inject() work in a plain constructor call. No template is rendered
  // and Angular calls no lifecycle hooks.
  const create = <T>(page: new () => T): T => TestBed.runInInjectionContext(() => new page());
  return { answer, registration, stored, user, navigateRoot, notice, create };
}

describe('the login by password', () => {
  function logIn() {
    const world = setUp();
    const page = world.create(LoginPage);
    page.inputContent.set('password');
    // The blank at the end has to go before the request: the test of the phone's id expects 'anna'
    // there.
    page.userName.set('anna ');
    page.password.set('secret1');
    page.login();
    return { ...world, page };
  }

  // queryUserMessage gives null in setUp, so the session has to be stored and the app opened
  // without a profile.
  it('opens the app, also when the profile does not come', () => {
    const { answer, stored, navigateRoot } = logIn();
    answer.next({ code: 200, body: session as LoginRecord });
    expect(stored).toEqual({ session, userId: 'u1', clientId: 'c1', userName: 'anna' });
    expect(navigateRoot).toHaveBeenCalledWith('/welcome', { from: 'login' });
  });

  // A fault is told either beside the name field or in a toast. An undefined message means that no
  // toast came up. A 200 with an empty body counts as a failure, just like null.
  it.each([
    [{ code: 652 }, 'user_or_password_err', undefined],
    [{ code: 501 }, 'user_or_password_err', undefined],
    [{ code: 999, message: 'Out of order' }, '', 'Out of order'],
    [{ code: 200, body: {} }, '', 'Network requests failure'],
    [null, '', 'Network requests failure'],
  ])('says what is wrong when the cloud answers %j', (reply, tip, message) => {
    const { answer, stored, page, notice } = logIn();
    answer.next(reply as Result<LoginRecord> | null);
    expect(page.usernameInputTips()).toBe(tip);
    expect(notice.mock.lastCall?.[0].message).toBe(message);
    expect(page.buttonDisable()).toBe(false);
    expect(stored).toEqual({});
  });

  // The second row's promise never settles, so the page must stop waiting by itself within 3
  // seconds and sign in under a made-up id of 36 characters.
  it.each([
    ['its id, once it has told that', async () => ({ uuid: 'phone-1' }), /^phone-1$/],
    ['any, when it tells none', () => new Promise<never>(() => undefined), /^[\da-f-]{36}$/],
  ])('waits until the phone can sign in under %s', async (_, tell, id) => {
    vi.useFakeTimers();
    // The kind is shared with the other tests, so it is set back to 'web' at the end.
    simulatedPhone().kind = 'android';
    const read = vi.spyOn(PhoneInfoService.prototype, 'initDevice');
    // A function rather than an arrow, because deviceInfo has to be set on the service instance
    // that is this.
    read.mockImplementation(async function (this: PhoneInfoService) {
      this.deviceInfo = await tell();
    });
    const { user } = logIn();
    expect(user.userNameLogin).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(3000);
    const signIn = ['anna', 'secret1', expect.stringMatching(id), null];
    // Comparing the whole list of calls also shows that there was just one login.
    expect(user.userNameLogin.mock.calls).toEqual([signIn]);
    simulatedPhone().kind = 'web';
  });

  // Typed key by key, because tidying in between could do harm: after 'anna ' the blank is the
  // last character, and trimming it then would turn the name into 'annab'. The leading blank still
  // has to go.
  it('takes a user name with a blank inside', () => {
    setUp();
    const fixture = TestBed.createComponent(UserNameFieldComponent);
    fixture.componentRef.setInput('prompt', 'username');
    fixture.componentRef.setInput('userName', '');
    fixture.detectChanges();
    const field = (fixture.nativeElement as HTMLElement).querySelector('input')!;
    for (const key of ' anna b') {
      // Adds to what the field holds now, so a change that the component made to the text carries
      // over to the next key.
      field.value += key;
      field.dispatchEvent(new InputEvent('input', { data: key, bubbles: true }));
      fixture.detectChanges();
      field.dispatchEvent(new KeyboardEvent('keyup', { key, bubbles: true }));
      fixture.detectChanges();
    }
    expect(fixture.componentInstance.userName()).toBe('anna b');
  });

  // The limit is tested to the millisecond: at 29,999 the button is still disabled, at 30,000 it
  // is free. The answer after that must find no subscriber that would store a session.
  it('is given up after 30 seconds, and a late answer changes nothing', () => {
    vi.useFakeTimers();
    const { answer, stored, page, notice } = logIn();
    vi.advanceTimersByTime(29_999);
    expect(page.buttonDisable()).toBe(true);
    vi.advanceTimersByTime(1);
    expect(page.buttonDisable()).toBe(false);
    expect(notice.mock.lastCall?.[0].message).toBe('Login timeout');
    answer.next({ code: 200, body: session as LoginRecord });
    expect(stored).toEqual({});
  });
});

describe('the registration', () => {
  function register(userName = 'anna', password = 'secret1') {
    const world = setUp();
    const page = world.create(RegisterPage);
    page.regUserName.set(userName);
    page.regPassword.set(password);
    page.register();
    return { ...world, page };
  }

  // 'create_password' is the tip from the start, so in the last column it means that the password
  // had no fault. 20 letters pass but 11 Chinese characters don't, so the limit is no plain count
  // of characters. NFKC turns 'ｓecret１！' into 'secret1!', but leaves 'é' as it is, and there is no
  // key for that.
  it.each([
    ['a name of 20 letters', 'a'.repeat(20), 'secret1', '', 'create_password'],
    ['one of 21', 'a'.repeat(21), 'secret1', 'user_name_too_long', 'create_password'],
    [
      'one of 11 Chinese characters',
      '小'.repeat(11),
      'secret1',
      'user_name_too_long',
      'create_password',
    ],
    ['only blanks', '  ', 'secret1', 'please_enter_user_name', 'create_password'],
    ['a short password', 'anna', 'abc1', '', 'minimum_length'],
    ['one without a digit', 'anna', 'secret', '', 'password_format_incorrect'],
    ['one that the login has no key for', 'anna', 'sécret1', '', 'password_characters'],
    ['one with a blank', 'anna', 'my secret1', '', 'password_characters'],
    ['wide signs, which the login has as plain ones', 'anna', 'ｓecret１！', '', 'create_password'],
  ])('with %s', (_, userName, password, userNameFault, tip) => {
    const { page } = register(userName, password);
    expect([page.usernameInputTips(), page.inputTips()]).toEqual([userNameFault, tip]);
    // The button is disabled just when a request has gone out, which needs both name and password
    // to be accepted.
    expect(page.buttonDisable()).toBe(!userNameFault && tip === 'create_password');
  });

  // 30,000 ms for the registration and 6,000 for the login that looks whether it worked make
  // 36,000. Only then is the timeout told.
  it('can be tried again when the cloud takes too long', () => {
    vi.useFakeTimers();
    const { page, notice } = register();
    vi.advanceTimersByTime(36_000);
    expect(notice.mock.lastCall?.[0].message).toBe('Network request timeout');
    expect(page.buttonDisable()).toBe(false);
  });

  // The columns are the first reply, the reply to a second tap, the login's answer and the fault
  // shown. A 540 leads to a login only after an unanswered try. In the last row there was none, so
  // nobody listens to the login's answer.
  it.each([
    ['has worked when the new user can sign in', null, null, { code: 200, body: session }, ''],
    ['is found by the second tap', null, { code: 540 }, { code: 200, body: session }, ''],
    ["was late, and the name is another's", null, { code: 540 }, { code: 501 }, 'username_existed'],
    ['is no way into an account with a known name', { code: 540 }, null, null, 'username_existed'],
  ])('without an answer %s', (_, first, second, login, fault) => {
    const { registration, answer, navigateRoot, page } = register();
    registration.next(first as Result | null);
    if (second) {
      // The login after the first silence fails too. That ends the first attempt, but the page
      // remembers that it had no answer.
      answer.next(null);
      page.register();
      registration.next(second as Result);
    }
    answer.next(login as Result<LoginRecord> | null);
    expect([navigateRoot.mock.calls.length > 0, page.usernameInputTips()]).toEqual([!fault, fault]);
  });

  it('asks for another code when the first has ended, and keeps what was typed', () => {
    const { registration, page } = register();
    // With no unanswered try before it, 604 is told at once and no login is attempted.
    registration.next({ code: 604, body: null });
    expect([page.inputContent(), page.regUserName(), page.buttonDisable()]).toEqual([
      'verificationCode',
      'anna',
      false,
    ]);
  });

  // The account exists by then, so the page doesn't stay for another registration.
  it('leads to the login page when the new user can not be signed in', () => {
    const { registration, answer, stored, navigateRoot } = register();
    registration.next({ code: 200, body: null });
    answer.next(null);
    expect(navigateRoot).toHaveBeenCalledWith('/login');
    expect(stored).toEqual({});
  });
});

it.each([
  ['its own id', 'phone-1', 'phone-1'],
  ["the session's, when it does not know its own yet", undefined, 'c1'],
])('a phone whose user has forgotten the password signs in under %s', (_, uuid, clientId) => {
  const { stored, create } = setUp();
  vi.spyOn(TestBed.inject(PhoneInfoService), 'getUUID').mockReturnValue(uuid);
  const page = create(ForgetPasswordPage);
  page.setUserInfo({ ...session, username: 'anna' } as LoginRecord);
  expect(stored['clientId']).toBe(clientId);
  expect(stored['userName']).toBe('anna');
});

it.each([
  ['a registration', RegisterPage, (page: RegisterPage) => page.register()],
  ['a new password', ForgetPasswordPage, (page: ForgetPasswordPage) => page.updatePassword()],
] as const)('%s is heard out before the page can be left', (_, type, save) => {
  const { registration, create } = setUp();
  // The casts let one body serve both pages; the loop below skips a signal that the page doesn't
  // have.
  const page = create<RegisterPage & ForgetPasswordPage>(type as never);
  for (const text of [page.regUserName, page.regPassword, page.password]) text?.set('secret1');
  save(page);
  const go = vi.fn();
  const back = () => TestBed.inject(WayOut).back(go);
  back();
  expect(go).not.toHaveBeenCalled();
  // 542 refuses the password, so the registration isn't followed by a login that would hold the
  // page longer.
  registration.next({ code: 542, body: null });
  registration.complete();
  back();
  // Once, not twice: the first wish to go back was dropped, not kept for later.
  expect(go).toHaveBeenCalledOnce();
});
