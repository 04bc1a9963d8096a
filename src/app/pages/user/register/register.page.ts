import { Component, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { catchError, of, switchMap, timeout } from 'rxjs';
import { ALL_KEYS } from '../../../components/secure-keyboard/layouts';
import type { Result } from '../../../service/model/result';
import { ShareModule } from '../../share/share.module';
import { sessionReply } from '../login/shared/replies';
import { showFailure } from '../../share/show-failure';
import { SignedOutPage } from '../login/shared/signed-out-page';
import { SmsCodeStepComponent } from '../login/shared/sms-code-step.component';
import { TermsRowComponent } from '../login/shared/terms-row.component';
import { UserNameFieldComponent } from '../login/shared/user-name-field.component';

const REGISTER_MS = 30_000;
/** So long a login may take that shows whether a registration without an answer has worked. */
const LOOK_MS = 6_000;
const NAME_TAKEN = 540;
const NUMBER_TAKEN = 541;
const PASSWORD_REFUSED = 542;
/** The code is too old, or has been used. */
const CODE_ENDED = 604;
/** What the cloud says of a registration that it has taken before. */
const DONE_BEFORE: unknown[] = [NAME_TAKEN, NUMBER_TAKEN, CODE_ENDED];

/** Makes an account for the phone number that the login page has asked for, and signs its user in. */
@Component({
  selector: 'app-register',
  templateUrl: './register.page.html',
  styleUrl: '../login/shared/account.scss',
  imports: [
    ShareModule,
    FormsModule,
    SmsCodeStepComponent,
    TermsRowComponent,
    UserNameFieldComponent,
  ],
})
export class RegisterPage extends SignedOutPage {
  readonly inputContent = signal<'verificationCode' | 'password'>('verificationCode');
  private verificationCode = '';
  readonly regUserName = signal('');
  readonly regPassword = signal('');
  override readonly inputTips = signal('create_password');
  readonly usernameInputTips = signal('');
  readonly showPassword = signal(false);
  readonly termSelected = signal(true);
  /** A registration had no answer, so it may be this very user who has taken name and number. */
  private isTried = false;

  /** The cloud wants to see the code once more with the registration. */
  readonly verifyCode = (code: string) => {
    this.verificationCode = code;
    return this.user.verifyCode(this.user.phoneNumber ?? '', code);
  };

  onKeyForPasswordInput(): void {
    this.tidyPassword();
    this.inputTips.set('create_password');
  }

  onValidatePassword(): boolean {
    // What was pasted or filled in came without a key.
    this.tidyPassword();
    const isTypable = [...this.regPassword()].every((character) => ALL_KEYS.has(character));
    if (!isTypable) this.inputTips.set('password_characters');
    return isTypable && this.isSound(this.regPassword());
  }

  /** The login has a keyboard of its own, and only plain signs on it. */
  private tidyPassword(): void {
    const plain = (character: string) =>
      ALL_KEYS.has(character) ? character : character.normalize('NFKC');
    this.regPassword.update((password) =>
      Array.from(password, plain)
        .join('')
        .replace(/[\u4e00-\u9fa5]/g, '')
        .trim(),
    );
  }

  register(): void {
    if (!this.validInput()) return;
    this.buttonDisable.set(true);
    const registration = this.user
      .register(
        this.user.phoneNumber ?? '',
        this.verificationCode,
        this.regPassword(),
        this.regUserName(),
      )
      .pipe(
        timeout(REGISTER_MS),
        catchError(() => of('net_timeout' as const)),
      );
    this.visit.add(
      this.wayOut.hold(registration).subscribe((answer) => this.registerSuccess(answer)),
    );
  }

  private validInput(): boolean {
    this.regUserName.set(this.regUserName().trim());
    if (!this.regUserName()) {
      this.usernameInputTips.set('please_enter_user_name');
    } else if (!this.common.nameLengthLegal(this.regUserName(), 'username')) {
      this.usernameInputTips.set('user_name_too_long');
    } else {
      return this.onValidatePassword();
    }
    return false;
  }

  private registerSuccess(answer: Result | null | 'net_timeout'): void {
    const code = answer === 'net_timeout' ? answer : answer?.code;
    this.log.log('RegisterPage register', code);
    if (code === 200) return this.login((reply) => this.leaveLogin(reply));
    const isUnanswered = !answer || answer === 'net_timeout';
    const mayBeDone = isUnanswered || (this.isTried && DONE_BEFORE.includes(code));
    this.isTried ||= isUnanswered;
    if (mayBeDone) this.login(() => this.tellFailure(answer), LOOK_MS);
    else this.tellFailure(answer);
  }

  private tellFailure(answer: Result | null | 'net_timeout'): void {
    this.buttonDisable.set(false);
    if (answer === 'net_timeout') {
      this.toast.showErrorToast(answer);
    } else if (answer?.code === NAME_TAKEN) {
      this.usernameInputTips.set('username_existed');
    } else if (answer?.code === PASSWORD_REFUSED) {
      this.inputTips.set('password_format_incorrect');
    } else {
      showFailure(this.toast, answer);
      // That step sends another one. Name and password stay.
      if (answer?.code === CODE_ENDED) this.inputContent.set('verificationCode');
    }
  }

  private login(onFail: (answer: Result | null) => void, ms = REGISTER_MS): void {
    const pushToken = this.user.userInfo.getPushToken();
    const reply = this.phone
      .idForLogin()
      .pipe(
        switchMap((clientId) =>
          this.user.userNameLogin(this.regUserName(), this.regPassword(), clientId, pushToken),
        ),
      );
    const login = sessionReply(reply).pipe(timeout({ first: ms, with: () => of(null) }));
    this.visit.add(
      this.wayOut.hold(login).subscribe((answer) => {
        this.log.log('RegisterPage login', answer?.code);
        if (answer?.code !== 200) return onFail(answer);
        this.session.store(answer.body, { userName: this.regUserName() });
        this.session.enter().subscribe();
      }),
    );
  }

  /** The account is there: its user can sign in like anybody else. */
  private leaveLogin(answer: Result | null): void {
    showFailure(this.toast, answer);
    this.navigator.navigateRoot('/login');
  }
}
