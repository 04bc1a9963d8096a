import { Component } from '@angular/core';
import { tuya } from '../../../platform/tuya';
import { answered } from '../temporary-passwords/add-password-page';
import {
  type NewPassword,
  TYPED_PASSWORD,
  TypedPasswordPage,
} from '../temporary-passwords/typed-password-page';

/** A one and six chosen digits, which the Tuya platform hands to the lock. */
@Component({
  selector: 'app-add-tuya-online-lock-temp-password',
  templateUrl: '../temporary-passwords/typed-password.html',
  styleUrl: '../temporary-passwords/tag.scss',
  imports: [TYPED_PASSWORD],
})
export class AddTuyaOnlineLockTempPasswordComponent extends TypedPasswordPage {
  protected override readonly prefix = '1';

  protected async send(wanted: NewPassword): Promise<void> {
    const { password, passwordName: name, minutes } = wanted;
    const made = await this.make(wanted, () =>
      answered(tuya.createOnlinePassword({ ...this.lock, password, name, minutes })),
    );
    if (made) this.showCreated(made);
  }
}
