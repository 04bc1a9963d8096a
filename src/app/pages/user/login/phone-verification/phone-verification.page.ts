/*
 * Confirms a phone number by code for the account in userId, and signs in with the session that
 * comes back. The names come from the page's inputs and not from the session; setUserInfo stores
 * them with it before entering the app.
 */
import { Component, input, signal } from '@angular/core';
import type { LoginRecord } from '../../../../service/model/login';
import { ShareModule } from '../../../share/share.module';
import { PhoneNumberStepComponent } from '../shared/phone-number-step.component';
import { sessionReply } from '../shared/replies';
import { SignedOutPage } from '../shared/signed-out-page';
import { SmsCodeStepComponent } from '../shared/sms-code-step.component';

/** Who comes from WeChat for the first time gives a phone number, and is then signed in. */
@Component({
  selector: 'app-phone-verification',
  templateUrl: './phone-verification.page.html',
  styleUrl: '../shared/account.scss',
  imports: [ShareModule, PhoneNumberStepComponent, SmsCodeStepComponent],
})
export class PhoneVerificationPage extends SignedOutPage {
  /** Of the account that WeChat has signed in to. */
  readonly userId = input('');
  readonly userName = input('');
  readonly nickName = input('');

  readonly inputContent = signal<'phoneNumber' | 'verificationCode'>('phoneNumber');
  readonly phoneNumber = signal('');

  override onBack(): void {
    // Closed before signing out, so that no reply still awaited on this visit can store a session
    // afterwards.
    this.visit.unsubscribe();
    this.user.signOut({ openLogin: false });
    super.onBack();
  }

  readonly verifyCode = (code: string) => {
    const userId = this.userId();
    return sessionReply(this.user.verifyCodeWithWechatLoginPhone(userId, code, this.phoneNumber()));
  };

  setUserInfo(session: LoginRecord): void {
    const names = { userName: this.userName(), nickName: this.nickName() };
    // The phone's own id goes before the one in the session. If it is undefined, the default
    // parameter of store falls back to session.clientId.
    this.session.store(session, names, this.phone.getUUID());
    this.session.enter().subscribe();
  }
}
