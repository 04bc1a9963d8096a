import { Component, inject, signal } from '@angular/core';
import { setInCloud } from '../../../../service/api/set-in-cloud';
import { LaunchTarget } from '../../../../service/home/launch-target';
import type { LoginRecord } from '../../../../service/model/login';
import type { Result } from '../../../../service/model/result';
import { ShareModule } from '../../../share/share.module';
import { PhoneNumberStepComponent } from '../shared/phone-number-step.component';
import { sessionReply } from '../shared/replies';
import { showFailure } from '../../../share/show-failure';
import { SignedOutPage } from '../shared/signed-out-page';
import { SmsCodeStepComponent } from '../shared/sms-code-step.component';
import { TermsRowComponent } from '../shared/terms-row.component';

/** Who has forgotten the password shows by a code that the phone is theirs, and sets a new one. */
@Component({
  selector: 'app-forget-password',
  templateUrl: './forget-password.page.html',
  styleUrl: '../shared/account.scss',
  imports: [ShareModule, PhoneNumberStepComponent, SmsCodeStepComponent, TermsRowComponent],
})
export class ForgetPasswordPage extends SignedOutPage {
  private readonly launch = inject(LaunchTarget);

  readonly inputContent = signal<'phoneNumber' | 'verificationCode' | 'password'>('phoneNumber');
  readonly phoneNumber = signal('');
  readonly password = signal('');
  override readonly inputTips = signal('your_new_password');
  readonly termSelected = signal(false);

  /** The code has signed the user in already; whoever leaves before the end is signed out again. */
  override onBack(): void {
    this.visit.unsubscribe();
    this.user.signOut({ openLogin: false });
    super.onBack();
  }

  readonly verifyCode = (code: string) =>
    sessionReply(this.user.verifyCodeWithToken(this.phoneNumber(), code));

  /** The new password is set within the session that the code has brought. */
  setUserInfo(session: LoginRecord): void {
    // A phone on which nobody has signed in yet may not know its own id.
    const clientId = this.phone.getUUID() ?? session.clientId;
    this.session.store(session, { userName: session.username }, clientId);
    // A link or a notice would lead in with the old password: they wait for the welcome page.
    this.visit.add(this.launch.asked.subscribe());
    this.inputContent.set('password');
  }

  onValidatePassword(): boolean {
    return this.isSound(this.password());
  }

  updatePassword(): void {
    if (!this.onValidatePassword()) return;
    this.buttonDisable.set(true);
    const { user } = this;
    const password = this.password();
    const update = () => user.updatePassword(user.getUserName() ?? '', password);
    const request = this.wayOut.hold(setInCloud(update));
    this.visit.add(request.subscribe((answer) => this.updatePasswordSuccess(answer)));
  }

  private updatePasswordSuccess(answer: Result | null): void {
    this.log.log('ForgetPasswordPage updatePassword', answer?.code);
    if (answer?.code === 200) {
      this.visit.add(this.wayOut.hold(this.session.enter()).subscribe());
    } else {
      this.buttonDisable.set(false);
      showFailure(this.toast, answer);
    }
  }
}
