import { Component } from '@angular/core';
import { type Result, isFresh } from '../../../../service/model/result';
import { isPhoneNumber, tidyPhoneField } from '../../../../utils/phone-number';
import { ShareModule } from '../../../share/share.module';
import { AccountForm } from '../shared/account-form';

const INVALID = 599;

/** A new phone number: it must be free, and the user must have its phone at hand. */
@Component({
  selector: 'app-change-phone',
  templateUrl: './change-phone.component.html',
  styleUrl: '../../login/shared/account.scss',
  // The boxes stand where the field stood.
  styles: 'verification-code-input { margin-top: 28px; }',
  imports: [ShareModule],
})
export class ChangePhoneComponent extends AccountForm {
  activeModule: 'phone' | 'code' = 'phone';
  phoneNumber = '';

  protected onInput(field: HTMLInputElement): void {
    this.phoneNumber = tidyPhoneField(field);
  }

  onCheckPhone(): void {
    const { phoneNumber } = this;
    if (!isPhoneNumber(phoneNumber)) return this.toast.showErrorToast(INVALID);
    this.buttonDisable = true;
    const check = this.user.checkPhoneNumber(phoneNumber);
    this.visit.add(check.subscribe((reply) => this.onChecked(reply, phoneNumber)));
  }

  verificationCodeComplete(code: string): void {
    const { phoneNumber, user } = this;
    this.change(user.changePhoneNumber(phoneNumber, code), {
      success: 'change_phone',
      store: ({ newPhoneNumber }) => user.setUserPhoneNumber(newPhoneNumber || phoneNumber),
    });
  }

  private onChecked(reply: Result | null, phoneNumber: string): void {
    this.buttonDisable = false;
    if (isFresh(reply)) {
      // The field may have been changed while the cloud was asked.
      this.user.phoneNumber = this.phoneNumber = phoneNumber;
      this.activeModule = 'code';
    } else if (reply && reply.code !== 200) {
      this.toast.showErrorToast(reply.code, reply.message);
    }
  }
}
