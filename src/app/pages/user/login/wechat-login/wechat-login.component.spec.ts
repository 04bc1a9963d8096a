import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import type { PhoneKind } from '../../../../platform/phone';
import { simulatedPhone } from '../../../../platform/simulated/phone';
import { SimulatedWechat } from '../../../../platform/simulated/wechat';
import { CustomToastService } from '../../../../service/custom-toast.service';
import type { WechatLogin } from '../../../../service/model/login';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { UserService } from '../../../../service/user.service';
import { OpenSessionService } from '../shared/open-session.service';
import { WechatLoginComponent } from './wechat-login.component';

describe('the way in through WeChat', () => {
  const phone = simulatedPhone();
  // The phone is shared by all tests here, so a changed user or answer would otherwise reach the
  // next one.
  afterEach(() => phone.change({ wechatUser: '', answers: {} }));

  async function show(kind: PhoneKind, reply: unknown = null, termSelected = true) {
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    phone.kind = kind;
    const wechatLogin = vi.fn(() => of(reply));
    // Null stands for a phone without a session; a test can change it after show, as the mock is
    // returned too.
    const getAccessToken = vi.fn((): string | null => null);
    const navigateForward = vi.fn();
    const session = { store: vi.fn(), enter: () => of(undefined) };
    TestBed.configureTestingModule({
      providers: [
        {
          provide: UserService,
          useValue: { userInfo: { getPushToken: () => 'p1' }, wechatLogin, getAccessToken },
        },
        { provide: NavigatorService, useValue: { navigateForward } },
        { provide: OpenSessionService, useValue: session },
      ],
    });
    const notices: unknown[] = [];
    const toast = TestBed.inject(CustomToastService);
    // A waiting toast is noted by its type, as its text doesn't matter here; the others are noted
    // by the text shown.
    vi.spyOn(toast, 'showToast').mockImplementation(({ type, message }) => {
      notices.push(type === 'wait' ? 'wait' : message);
    });
    vi.spyOn(toast, 'hideToast').mockImplementation(() => void notices.push('hide'));
    const fixture = TestBed.createComponent(WechatLoginComponent);
    fixture.componentRef.setInput('termSelected', termSelected);
    fixture.autoDetectChanges();
    // Code loaded by a dynamic import is not part of what whenStable surely waits for, so the
    // imports are settled first, here and after each press.
    await vi.dynamicImportSettled();
    await fixture.whenStable();
    const button = (fixture.nativeElement as HTMLElement).querySelector('button');
    const press = async () => {
      button!.click();
      await vi.dynamicImportSettled();
      await fixture.whenStable();
    };
    return { button, press, notices, wechatLogin, getAccessToken, navigateForward, session };
  }

  // On ios the simulated user decides: a string shows the button, null hides it. Android shows it
  // even with null, and web hides it even with a string.
  it.each<[PhoneKind, string | null, boolean]>([
    ['ios', '', true],
    ['ios', null, false],
    ['android', null, true],
    ['web', '', false],
  ])('on %s with WeChat user %j is there: %s', async (kind, wechatUser, there) => {
    phone.change({ wechatUser });
    const { button } = await show(kind);
    expect(!!button).toBe(there);
  });

  it('is not there in a build that lacks it', async () => {
    // Android shows the button whoever the user is, as the table above has it, so its absence here
    // comes from the rejected call alone.
    vi.spyOn(SimulatedWechat.prototype, 'isInstalled').mockRejectedValue({ code: 'UNIMPLEMENTED' });
    expect((await show('android')).button).toBeNull();
  });

  it('asks for the consent first, and takes a refusal silently', async () => {
    const early = await show('android', null, false);
    await early.press();
    expect(early.notices).toEqual(['Please read and agree to the Privacy Policy.']);

    // TestBed can't be configured again once it has created something, so a second show within one
    // test needs this reset.
    TestBed.resetTestingModule();
    phone.change({ answers: { wechat: 'no' } });
    const refused = await show('android');
    await refused.press();
    // Not even 'wait' is noted, so the waiting toast may appear only after WeChat has given its
    // answer.
    expect(refused.notices).toEqual([]);
    expect(refused.wechatLogin).not.toHaveBeenCalled();
  });

  const apiToken = { accessToken: 'a1', userId: 'u1' };
  // A reply without an access token and without the wish for a phone number. The tests below
  // override only what they need.
  const nobody = { needPhone: false, userId: '', userName: '', nickName: '', apiToken: {} };

  it('signs in whom the cloud knows, and sends others to give their phone number', async () => {
    const alex = { ...nobody, userName: 'alex', apiToken } as WechatLogin;
    const known = await show('android', { code: 200, body: alex });
    await known.press();
    // The reply has a user name but an empty nickname, and 'alex' is expected to fill both.
    expect(known.session.store).toHaveBeenCalledWith(apiToken, {
      userName: 'alex',
      nickName: 'alex',
    });

    TestBed.resetTestingModule();
    const body = { ...nobody, needPhone: true, userId: 'u2' };
    const newcomer = await show('android', { code: 200, body });
    await newcomer.press();
    // A newcomer stays signed out, so the waiting toast has to be hidden before the next page
    // opens.
    expect(newcomer.notices).toEqual(['wait', 'hide']);
    expect(newcomer.navigateForward).toHaveBeenCalledWith('/phone-verification', {
      userId: 'u2',
      userName: '',
      nickName: '',
    });
  });

  it('leaves the login alone that was made before WeChat was allowed one', async () => {
    const { press, notices, wechatLogin, getAccessToken } = await show('android');
    // Set after the component was built, so the token must be looked up during the press; one read
    // at creation would still be null.
    getAccessToken.mockReturnValue('a0');
    await press();
    expect([notices, wechatLogin.mock.calls]).toEqual([[], []]);
  });

  // A 200 without a token is treated like no reply at all, while a 999 shows the message it
  // carries. No 'hide' is expected, since the new notice takes the place of the waiting one.
  it.each([
    [{ code: 200, body: nobody }, 'Network requests failure'],
    [null, 'Network requests failure'],
    [{ code: 999, message: 'Out of order' }, 'Out of order'],
  ])('puts a notice in place of the waiting one when the cloud answers %j', async (reply, text) => {
    const { press, notices, session } = await show('android', reply);
    await press();
    expect(notices).toEqual(['wait', text]);
    expect(session.store).not.toHaveBeenCalled();
  });
});
