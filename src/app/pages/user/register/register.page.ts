import { Component } from '@angular/core';
import { catchError, of, timeout } from 'rxjs';
import type { LoginRecord } from '../../../service/model/login';
import type { Result } from '../../../service/model/result';
import { ShareModule } from '../../share/share.module';
import { sessionReply } from '../login/shared/replies';
import { showFailure } from '../../share/show-failure';
import { SignedOutPage } from '../login/shared/signed-out-page';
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
export class RegisterPage extends SignedOutPage {
  inputContent: 'verificationCode' | 'password' = 'verificationCode';
  verificationCode = '';
  regUserName = '';
  regPassword = '';
  override inputTips = 'create_password';
  usernameInputTips = '';
  showPassword = false;
  termSelected = true;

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
    return this.isSound(this.regPassword);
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
