import { Component, Injector, inject } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { catchError, of, timeout } from 'rxjs';
import { CommonService } from '../../../service/common.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { PhoneInfoService } from '../../../service/device/phone-info.service';
import { LogService } from '../../../service/log.service';
import type { LoginRecord } from '../../../service/model/login';
import type { Result } from '../../../service/model/result';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { UserService } from '../../../service/user.service';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { OpenSessionService } from '../login/shared/open-session.service';
import { sessionReply } from '../login/shared/replies';
import { showFailure } from '../../share/show-failure';
import { signedOutVisit } from '../login/shared/signed-out-visit';
import { SmsCodeStepComponent } from '../login/shared/sms-code-step.component';
import { TermsRowComponent } from '../login/shared/terms-row.component';
import { UserNameFieldComponent } from '../login/shared/user-name-field.component';

const REGISTER_MS = 30_000;
const NAME_TAKEN = 540;
const PASSWORD_REFUSED = 542;

/** Makes an account for the phone number that the login page has asked for, and signs its user in. */
@Component({
  selector: 'app-register',
  templateUrl: './register.page.html',
  styleUrl: '../login/shared/account.scss',
  imports: [ShareModule, SmsCodeStepComponent, TermsRowComponent, UserNameFieldComponent],
})
export class RegisterPage implements ViewWillEnter, ViewWillLeave {
  private readonly common = inject(CommonService);
  private readonly injector = inject(Injector);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly phone = inject(PhoneInfoService);
  private readonly session = inject(OpenSessionService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);
  protected visit = new Visit();

  inputContent: 'verificationCode' | 'password' = 'verificationCode';
  verificationCode = '';
  regUserName = '';
  regPassword = '';
  inputTips = 'create_password';
  usernameInputTips = '';
  showPassword = false;
  buttonDisable = false;
  termSelected = true;

  ionViewWillEnter(): void {
    this.visit = signedOutVisit(this.injector);
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  /** The title bar's back icon, and the phone's back button. */
  onBack(): void {
    this.navigator.pop();
  }

  /** The cloud wants to see the code once more with the registration. */
  readonly verifyCode = (code: string) => {
    this.verificationCode = code;
    return this.user.verifyCode(this.user.phoneNumber ?? '', code);
  };

  onKeyForPasswordInput(): void {
    this.regPassword = this.regPassword.trim().replace(/[\u4e00-\u9fa5]/g, '');
    this.inputTips = 'create_password';
  }

  onValidatePassword(): boolean {
    const fault = this.common.validatePassword(this.regPassword);
    if (fault) this.inputTips = fault;
    return !fault;
  }

  register(): void {
    if (!this.validInput()) return;
    this.buttonDisable = true;
    const { verificationCode, regPassword, regUserName } = this;
    const registration = this.user
      .register(this.user.phoneNumber ?? '', verificationCode, regPassword, regUserName)
      .pipe(
        timeout(REGISTER_MS),
        catchError(() => of('net_timeout' as const)),
      );
    this.visit.add(registration.subscribe((answer) => this.registerSuccess(answer)));
  }

  private validInput(): boolean {
    this.regUserName = this.regUserName.trim();
    if (!this.regUserName) {
      this.usernameInputTips = 'please_enter_user_name';
    } else if (!this.common.nameLengthLegal(this.regUserName, 'username')) {
      this.usernameInputTips = 'user_name_too_long';
    } else {
      return this.onValidatePassword();
    }
    return false;
  }

  private registerSuccess(answer: Result | null | 'net_timeout'): void {
    const code = answer === 'net_timeout' ? answer : answer?.code;
    this.log.log('RegisterPage register', code);
    if (code === 200) {
      this.login();
      return;
    }
    this.buttonDisable = false;
    if (code === NAME_TAKEN) {
      this.usernameInputTips = 'username_existed';
    } else if (code === PASSWORD_REFUSED) {
      this.inputTips = 'password_format_incorrect';
    } else if (answer === 'net_timeout') {
      this.toast.showErrorToast(answer);
    } else {
      showFailure(this.toast, answer);
    }
  }

  private login(): void {
    const clientId = this.phone.getUUID() ?? '';
    const pushToken = this.user.userInfo.getPushToken();
    const login = this.user.userNameLogin(this.regUserName, this.regPassword, clientId, pushToken);
    this.visit.add(sessionReply(login).subscribe((answer) => this.loginSuccess(answer)));
  }

  private loginSuccess(answer: Result<LoginRecord> | null): void {
    this.log.log('RegisterPage login', answer?.code);
    if (answer?.code === 200) {
      this.session.store(answer.body, { userName: this.regUserName });
      this.session.enter().subscribe();
    } else {
      // The account is there: its user can sign in like anybody else.
      showFailure(this.toast, answer);
      this.navigator.navigateRoot('/login');
    }
  }
}
