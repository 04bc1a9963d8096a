/*
 * Offers a sign-in through WeChat and carries a tap on it from the user's consent to an open
 * session. WeChat's consent gives a code, which goes to the cloud together with the phone's id and
 * push token. The reply either opens the session or leads on to the phone verification, with the
 * names to use there. An access token that turns up in the meantime ends the attempt silently, so
 * that a late answer can't replace a session opened another way.
 */
import { Component, type OnInit, inject, input, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { IconComponent } from '../../../../components/icon/icon.component';
import { TranslatePipe } from '../../../../pipes/translate.pipe';
import { isPhone, phoneKind } from '../../../../platform/phone';
import { wechat } from '../../../../platform/wechat';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { PhoneInfoService } from '../../../../service/device/phone-info.service';
import { LogService } from '../../../../service/log.service';
import type { WechatLogin } from '../../../../service/model/login';
import type { Result } from '../../../../service/model/result';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { UserService } from '../../../../service/user.service';
import { OpenSessionService } from '../shared/open-session.service';
import { showFailure } from '../../../share/show-failure';

/** The way in through WeChat, on phones that have it. */
@Component({
  selector: 'app-wechat-login',
  templateUrl: './wechat-login.component.html',
  styleUrl: './wechat-login.component.scss',
  imports: [IconComponent, TranslatePipe],
})
export class WechatLoginComponent implements OnInit {
  readonly termSelected = input.required<boolean>();
  /** Stands in for a name that WeChat's user doesn't have yet. */
  readonly userName = input('');

  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly phone = inject(PhoneInfoService);
  private readonly session = inject(OpenSessionService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);

  /**
   * Stays false until the check begun in ngOnInit has answered, so nothing is offered too early.
   */
  protected readonly showWechatBtn = signal(false);

  ngOnInit(): void {
    void this.showWechatLoginBtn();
  }

  /** Apple wants no button for an app that isn't there; on Android, WeChat can offer its own installation. */
  private async showWechatLoginBtn(): Promise<void> {
    if (!isPhone()) return;
    const offers = ({ installed }: { installed: boolean }) =>
      installed || phoneKind() === 'android';
    // A build without WeChat's package fails here.
    this.showWechatBtn.set(await wechat.isInstalled().then(offers, () => false));
  }

  protected async wechatLogin(): Promise<void> {
    if (!this.termSelected()) {
      this.toast.showMessageToast('select_policy_first');
      return;
    }
    const request = { scope: 'snsapi_userinfo', state: `_${Date.now()}` };
    // A refusal or an error becomes undefined, which ends the attempt below without a toast.
    const answer = await wechat.authorize(request).catch(() => undefined);
    this.log.log('WechatLoginComponent authorize', !!answer);
    // He may allow it long after he has signed in another way.
    if (!answer || this.user.getAccessToken()) return;

    // The toast goes up before the id is asked for, since the phone may take a while to tell it.
    this.toast.showWaitToast();
    const clientId = await firstValueFrom(this.phone.idForLogin());
    const pushToken = this.user.userInfo.getPushToken();
    const reply = this.user.wechatLogin(answer.code, clientId, pushToken);
    // A request that fails, or completes without a value, becomes null and is told to the user as
    // a failure.
    const login = await firstValueFrom(reply).catch(() => null);
    if (!this.user.getAccessToken()) this.wechatLoginSuccess(login);
  }

  private wechatLoginSuccess(reply: Result<WechatLogin> | null): void {
    this.log.log('WechatLoginComponent reply', reply?.code);
    // needPhone is tested first, so apiToken isn't read for a user who still has to verify a
    // number.
    if (reply?.code === 200 && (reply.body.needPhone || reply.body.apiToken.accessToken)) {
      this.wechatLoginCallback(reply.body);
    } else {
      // A success that brings nothing is none.
      showFailure(this.toast, reply?.code === 200 ? null : reply);
    }
  }

  /**
   * Empty names fall back as missing ones do. With none from WeChat and an input of 'anna',
   * userName and nickName both become 'anna'.
   */
  private wechatLoginCallback({ needPhone, userId, apiToken, ...names }: WechatLogin): void {
    const userName = names.userName || this.userName();
    const nickName = names.nickName || userName;
    if (needPhone) {
      // The wait toast is still up from wechatLogin.
      this.toast.hideToast();
      this.navigator.navigateForward('/phone-verification', { userId, userName, nickName });
    } else {
      this.session.store(apiToken, { userName, nickName });
      this.session.enter().subscribe();
    }
  }
}
