import { Component, Injector, inject } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { CommonService } from '../../../../service/common.service';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { PhoneInfoService } from '../../../../service/device/phone-info.service';
import { LogService } from '../../../../service/log.service';
import type { LoginRecord } from '../../../../service/model/login';
import type { Result } from '../../../../service/model/result';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { UserService } from '../../../../service/user.service';
import { Visit } from '../../../../utils/visit';
import { ShareModule } from '../../../share/share.module';
import { OpenSessionService } from '../shared/open-session.service';
import { PhoneNumberStepComponent } from '../shared/phone-number-step.component';
import { sessionReply } from '../shared/replies';
import { showFailure } from '../../../share/show-failure';
import { signedOutVisit } from '../shared/signed-out-visit';
import { SmsCodeStepComponent } from '../shared/sms-code-step.component';
import { TermsRowComponent } from '../shared/terms-row.component';

/** Who has forgotten the password shows by a code that the phone is theirs, and sets a new one. */
@Component({
  selector: 'app-forget-password',
  templateUrl: './forget-password.page.html',
  styleUrl: '../shared/account.scss',
  imports: [ShareModule, PhoneNumberStepComponent, SmsCodeStepComponent, TermsRowComponent],
})
export class ForgetPasswordPage implements ViewWillEnter, ViewWillLeave {
  private readonly common = inject(CommonService);
  private readonly injector = inject(Injector);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly phone = inject(PhoneInfoService);
  private readonly session = inject(OpenSessionService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);
  protected visit = new Visit();

  inputContent: 'phoneNumber' | 'verificationCode' | 'password' = 'phoneNumber';
  phoneNumber = '';
  password = '';
  inputTips = 'your_new_password';
  buttonDisable = false;
  termSelected = false;

  ionViewWillEnter(): void {
    this.visit = signedOutVisit(this.injector);
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  /** The code has signed the user in already; whoever leaves before the end is signed out again. */
  onBack(): void {
    this.visit.unsubscribe();
    this.user.signOut({ openLogin: false });
    this.navigator.pop();
  }

  readonly verifyCode = (code: string) =>
    sessionReply(this.user.verifyCodeWithToken(this.phoneNumber, code));

  /** The new password is set within the session that the code has brought. */
  setUserInfo(session: LoginRecord): void {
    // A phone on which nobody has signed in yet may not know its own id.
    const clientId = this.phone.getUUID() ?? session.clientId;
    this.session.store(session, { userName: session.username }, clientId);
    this.inputContent = 'password';
  }

  onValidatePassword(): boolean {
    const fault = this.common.validatePassword(this.password);
    if (fault) this.inputTips = fault;
    return !fault;
  }

  updatePassword(): void {
    if (!this.onValidatePassword()) return;
    this.buttonDisable = true;
    const update = this.user.updatePassword(this.user.getUserName() ?? '', this.password);
    this.visit.add(update.subscribe((answer) => this.updatePasswordSuccess(answer)));
  }

  private updatePasswordSuccess(answer: Result | null): void {
    this.log.log('ForgetPasswordPage updatePassword', answer?.code);
    if (answer?.code === 200) {
      this.visit.add(this.session.enter().subscribe());
    } else {
      this.buttonDisable = false;
      showFailure(this.toast, answer);
    }
  }
}
