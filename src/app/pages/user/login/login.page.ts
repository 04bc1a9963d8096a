/*
 * Runs the signed-out entry to the app, with inputContent naming the step in view. Both the login
 * by code and the one by password go through answer, which adds the phone's id and push token,
 * limits the wait and turns errors into a reply. A password login that succeeds goes on to
 * loginCallback, where the session is stored before the app is entered. Work of one stay hangs on
 * visit, which is renewed on entering and closed on leaving.
 */
import { Component, Injector, computed, inject, signal, viewChild } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { type Subscription, catchError, of, switchMap, tap, timeout } from 'rxjs';
import { hideSplashScreen } from '../../../platform/splash-screen';
import { CommonService } from '../../../service/common.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { PhoneInfoService } from '../../../service/device/phone-info.service';
import { LaunchTarget } from '../../../service/home/launch-target';
import { LogService } from '../../../service/log.service';
import type { LoginRecord } from '../../../service/model/login';
import type { Result } from '../../../service/model/result';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { PhoneKeyboardService } from '../../../service/phone-keyboard.service';
import { UserService } from '../../../service/user.service';
import { SignOut } from '../../../service/user/sign-out';
import { WidgetRefreshService } from '../../../service/widget-refresh.service';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { ConsentDialogComponent } from './consent-dialog/consent-dialog.component';
import { OpenSessionService } from './shared/open-session.service';
import { PhoneNumberStepComponent } from './shared/phone-number-step.component';
import { type Reply, WRONG_LOGIN, sessionReply } from './shared/replies';
import { showFailure } from '../../share/show-failure';
import { signedOutVisit } from './shared/signed-out-visit';
import { SmsCodeStepComponent } from './shared/sms-code-step.component';
import { TermsRowComponent } from './shared/terms-row.component';
import { UserNameFieldComponent } from './shared/user-name-field.component';
import { WechatLoginComponent } from './wechat-login/wechat-login.component';

const SPLASH_MS = 1000;
const LOGIN_MS = 30_000;
/** What the app says itself when a login takes too long. */
const LOGIN_TIMEOUT = { code: 655 } as Result<LoginRecord>;

/** Signs a user in: by a code sent to the phone, by user name and password, or by WeChat. */
@Component({
  selector: 'app-login',
  templateUrl: './login.page.html',
  styleUrls: ['./shared/account.scss', './login.page.scss'],
  imports: [
    ShareModule,
    ConsentDialogComponent,
    PhoneNumberStepComponent,
    SmsCodeStepComponent,
    TermsRowComponent,
    UserNameFieldComponent,
    WechatLoginComponent,
  ],
})
export class LoginPage implements ViewWillEnter, ViewWillLeave {
  private readonly common = inject(CommonService);
  private readonly injector = inject(Injector);
  private readonly launch = inject(LaunchTarget);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly phone = inject(PhoneInfoService);
  private readonly session = inject(OpenSessionService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);
  private readonly widgets = inject(WidgetRefreshService);
  /**
   * A required view query throws when read before the view exists, so it is read in
   * ionViewWillEnter and not in the constructor.
   */
  private readonly consent = viewChild.required(ConsentDialogComponent);
  protected readonly keyboardVisible = inject(PhoneKeyboardService).visible;
  protected readonly endedByCloud = inject(SignOut).byCloud;
  protected readonly visit = signal(new Visit());
  /**
   * The password login under way, kept beside the visit so that cancel can end it while the page
   * stays open.
   */
  private request?: Subscription;

  readonly inputContent = signal<'phoneNumber' | 'verificationCode' | 'password'>('phoneNumber');
  readonly phoneNumber = signal('');
  readonly userName = signal('');
  readonly password = signal('');
  readonly inputTips = signal('your_password');
  readonly usernameInputTips = signal('');
  readonly buttonDisable = signal(false);
  readonly termSelected = signal(false);
  /**
   * Includes buttonDisable, so that a login under way rules out a second one.
   */
  protected readonly canLogin = computed(
    () => !!this.userName() && !!this.password() && !this.buttonDisable() && this.termSelected(),
  );

  ionViewWillEnter(): void {
    // Ionic can enter the same page instance again after ionViewWillLeave has closed its visit, so
    // each entering needs a new one. The true also starts the network check, once the helper has
    // been loaded and stopped.
    this.visit.set(signedOutVisit(this.injector, true));
    this.launch.dataExist = true;
    // Besides old input, this clears the disabled button that a successful login leaves behind.
    this.reEnterNumber();
    setTimeout(hideSplashScreen, SPLASH_MS);
    this.consent().showFirstLoginAlert();
  }

  ionViewWillLeave(): void {
    this.visit().unsubscribe();
    // The signal belongs to the SignOut service and outlives this page, so without the reset its
    // value would show up again on the next stay.
    this.endedByCloud.set(undefined);
  }

  reEnterNumber(): void {
    this.inputContent.set('phoneNumber');
    this.phoneNumber.set('');
    this.userName.set('');
    this.password.set('');
    this.cancel();
  }

  switchLoginMode(): void {
    // Both steps of the phone login lead to 'password', and 'password' leads back to
    // 'phoneNumber', never straight to the code. What was typed is kept, unlike in reEnterNumber.
    this.inputContent.set(this.inputContent() === 'password' ? 'phoneNumber' : 'password');
    this.inputTips.set('your_password');
    this.usernameInputTips.set('');
    this.cancel();
  }

  onPhoneNumberChecked(account: 'registered' | 'unregistered'): void {
    // The number step has put the number into UserService before it emits, so it need not travel
    // with the navigation.
    if (account === 'registered') this.inputContent.set('verificationCode');
    else this.navigator.navigateForward('/register');
  }

  /**
   * An arrow function in a field keeps its "this" when it is handed on as a value. The phone
   * number is read only when the client id has arrived.
   */
  readonly verificationCodeLogin = (code: string): Reply<LoginRecord> =>
    this.answer((...phone) => this.user.phoneNumberLogin(this.phoneNumber(), code, ...phone));

  /** What was wrong with the last one says nothing of this. */
  protected onPassword(): void {
    this.inputTips.set('your_password');
    this.usernameInputTips.set('');
  }

  onValidatePassword(): boolean {
    // A truthy result is the key of the text that says what is wrong. For a sound password the tip
    // stays as it is.
    const fault = this.common.validatePassword(this.password());
    if (fault) this.inputTips.set(fault);
    return !fault;
  }

  login(): void {
    // UserNameFieldComponent trims only the start, so "alex " becomes "alex" here. It is written
    // back because loginCallback may store this name.
    this.userName.set(this.userName().trim());
    this.usernameInputTips.set('');
    if (!this.onValidatePassword()) return;
    this.buttonDisable.set(true);
    // Copied now, because the login is sent only after the client id has come, and the fields
    // could change until then.
    const [userName, password] = [this.userName(), this.password()];
    this.request = this.answer((...phone) =>
      this.user.userNameLogin(userName, password, ...phone),
    ).subscribe((reply) => this.loginSuccess(reply));
    this.visit().add(this.request);
  }

  loginCallback(session: LoginRecord): void {
    // An empty userName in the session counts as missing too, and the typed one takes its place.
    // Storing has to come first, as enter asks for the profile of the user who is now signed in.
    this.session.store(session, { userName: session.userName || this.userName() });
    this.session.enter().subscribe();
  }

  goToForgetPassword(): void {
    this.navigator.navigateForward('/forget-password');
  }

  private loginSuccess(reply: Result<LoginRecord> | null): void {
    this.log.log('LoginPage login', reply?.code);
    if (reply?.code === 200) {
      this.loginCallback(reply.body);
      return;
    }
    this.buttonDisable.set(false);
    // Codes 501 and 652 put the fault at the user name. All else, such as the 655 of a timeout or
    // a null, becomes a notice.
    if (reply && WRONG_LOGIN.includes(reply.code))
      this.usernameInputTips.set('user_or_password_err');
    else showFailure(this.toast, reply);
  }

  private answer(
    login: (clientId: string, pushToken: string | null) => Reply<LoginRecord>,
  ): Reply<LoginRecord> {
    // The id is fetched first, and switchMap then starts the login with it. The 30 seconds of
    // LOGIN_MS therefore cover both steps. An error from either one ends as LOGIN_TIMEOUT as well,
    // so subscribers get a reply with a code and can free the button. The widget is refreshed
    // after a failed login too.
    const reply = this.phone
      .idForLogin()
      .pipe(switchMap((clientId) => login(clientId, this.user.userInfo.getPushToken())));
    return sessionReply(reply).pipe(
      timeout(LOGIN_MS),
      catchError(() => of(LOGIN_TIMEOUT)),
      tap(() => void this.widgets.refreshWidget()),
    );
  }

  /** Who turns to something else no longer waits for the login. */
  private cancel(): void {
    // Covers the password login only. A login by code is held by SmsCodeStepComponent, which ends
    // it when it is destroyed.
    this.request?.unsubscribe();
    this.buttonDisable.set(false);
  }
}
