/*
 * Sends a password typed on the shared page to the Tuya platform, with its name and its minutes,
 * and shows it as created once make() has it stored.
 */
import { Component } from '@angular/core';
import { tuya } from '../../../platform/tuya';
import { answered } from '../temporary-passwords/passwords-page';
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

  protected send(made: NewPassword): void {
    // Password, name and minutes follow the lock in the spread below, so they win over fields of
    // the same name.
    const { password, passwordName: name, minutes } = made;
    void this.make(
      made,
      () => answered(tuya.createOnlinePassword({ ...this.lock, password, name, minutes })),
      (stored) => this.showCreated(stored),
    );
  }
}
