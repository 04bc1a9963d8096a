import { Component, signal } from '@angular/core';
import { map, of, switchMap } from 'rxjs';
import { type Result, isFresh } from '../../../../service/model/result';
import { isPhoneNumber, tidyPhoneField } from '../../../../utils/phone-number';
import { ShareModule } from '../../../share/share.module';
import { AccountForm } from '../shared/account-form';

const INVALID = 599;

interface NewNumber {
  newPhoneNumber: string;
}

/** A new phone number: it must be free, and the user must have its phone at hand. */
@Component({
  selector: 'app-change-phone',
  templateUrl: './change-phone.component.html',
  styleUrl: '../../login/shared/account.scss',
  // The boxes stand where the field stood.
  styles: `
    verification-code-input {
      margin-top: 28px;
    }
    app-spinner {
      display: block;
      margin: var(--space-4) auto;
      color: var(--link);
    }
  `,
  imports: [ShareModule],
})
export class ChangePhoneComponent extends AccountForm {
  readonly activeModule = signal<'phone' | 'code'>('phone');
  readonly phoneNumber = signal('');

  protected onInput(field: HTMLInputElement): void {
    this.phoneNumber.set(tidyPhoneField(field));
  }

  onCheckPhone(): void {
    const phoneNumber = this.phoneNumber();
    if (!isPhoneNumber(phoneNumber)) return this.toast.showErrorToast(INVALID);
    this.buttonDisable.set(true);
    const check = this.user.checkPhoneNumber(phoneNumber);
    this.visit.add(check.subscribe((reply) => this.onChecked(reply, phoneNumber)));
  }

  verificationCodeComplete(code: string): void {
    const { user } = this;
    const phoneNumber = this.phoneNumber();
    const request = user.changePhoneNumber(phoneNumber, code).pipe(
      // Its answer may be lost, now or the last time. Then the code is used up, and the number taken.
      switchMap((reply) => (reply?.code === 200 ? of(reply) : this.unlessDone(reply, phoneNumber))),
    );
    this.change(request, {
      success: 'change_phone',
      store: ({ newPhoneNumber }) => user.setUserPhoneNumber(newPhoneNumber || phoneNumber),
    });
  }

  private unlessDone(reply: Result<NewNumber> | null, newPhoneNumber: string) {
    return this.user
      .queryUserMessage()
      .pipe(
        map((profile) =>
          isFresh(profile) && profile.body.telephone === newPhoneNumber
            ? { code: 200, body: { newPhoneNumber } }
            : reply,
        ),
      );
  }

  private onChecked(reply: Result | null, phoneNumber: string): void {
    this.buttonDisable.set(false);
    if (isFresh(reply)) {
      // The field may have been changed while the cloud was asked.
      this.phoneNumber.set(phoneNumber);
      this.user.phoneNumber = phoneNumber;
      this.activeModule.set('code');
    } else if (reply && reply.code !== 200) {
      this.toast.showErrorToast(reply.code, reply.message);
    }
  }
}
