/*
 * Leads through two steps in one page: `code` asks for the old password, `password` for the new
 * one. The first step signs in with the old password, and only a reply of 200 stores that login
 * and opens the second. The second hands its request to `change` of the account form. Both steps
 * share one `fault` and the same check of the text.
 */
import { Component, inject, signal } from '@angular/core';
import { CommonService } from '../../../../service/common.service';
import { PhoneInfoService } from '../../../../service/device/phone-info.service';
import type { LoginRecord } from '../../../../service/model/login';
import type { Result } from '../../../../service/model/result';
import { setInCloud } from '../../../../service/api/set-in-cloud';
import { ShareModule } from '../../../share/share.module';
import { WRONG_LOGIN, sessionReply } from '../../login/shared/replies';
import { AccountForm } from '../shared/account-form';

/** The old password is proved by signing in with it; then a new one is set. */
@Component({
  selector: 'app-change-password',
  templateUrl: './change-password.component.html',
  styleUrl: '../../login/shared/account.scss',
  imports: [ShareModule],
})
export class ChangePasswordComponent extends AccountForm {
  private readonly common = inject(CommonService);
  private readonly phone = inject(PhoneInfoService);

  readonly activeModule = signal<'code' | 'password'>('code');
  readonly oldPassword = signal('');
  readonly password = signal('');
  /** What is wrong with the step's text, until the next key; a key of the "login" texts. */
  readonly fault = signal('');

  onValidatePassword(text: string): boolean {
    // The check gives a text key or nothing; nothing becomes '', which stands for a valid text.
    this.fault.set(this.common.validatePassword(text) ?? '');
    return !this.fault();
  }

  onConfirmPassword(): void {
    if (!this.validatePassword(this.oldPassword())) return;
    const { user } = this;
    // Held until `onConfirmed` frees it, whatever the reply is.
    this.buttonDisable.set(true);
    const login = user.userNameLogin(
      user.getUserName() ?? '',
      this.oldPassword(),
      this.phone.getUUID() ?? user.getClientId() ?? '',
      user.userInfo.getPushToken(),
    );
    // Also when the page is left: the new login may have ended the old one.
    sessionReply(login).subscribe((reply) => this.onConfirmed(reply));
  }

  onChangePassword(): void {
    if (!this.validatePassword(this.password())) return;
    const { user } = this;
    // Read once, so typing that goes on does not alter what the request sends.
    const password = this.password();
    const request = () => user.updatePassword(user.getUserName() ?? '', password);
    this.change(setInCloud(request), {
      success: 'change_password',
      withoutReason: true,
    });
  }

  private validatePassword(text: string): boolean {
    if (!text) this.toast.showErrorToast('pls_enter_password');
    // An empty text stops here with its toast, and `fault` stays as it was; only other texts reach
    // the real check.
    return !!text && this.onValidatePassword(text);
  }

  private onConfirmed(reply: Result<LoginRecord> | null): void {
    this.buttonDisable.set(false);
    // Stands before the test for a closed visit, since a new login must be stored even when the
    // page has been left. Failures after that point are only messages, so a closed visit drops
    // them.
    if (reply?.code === 200) {
      this.user.setUserInfo(reply.body);
      this.activeModule.set('password');
      // The fault was about the old password and must not stand below the new one.
      this.fault.set('');
    } else if (this.visit.closed) {
      return;
    } else if (!reply) {
      this.toast.showModuleErrorToast('common', 'may_not_connect_internet');
    } else if (WRONG_LOGIN.includes(reply.code)) {
      this.toast.showErrorToast('error_password');
    } else {
      this.toast.showErrorToast(reply.code, reply.message);
    }
  }
}
