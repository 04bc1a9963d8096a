import { Component } from '@angular/core';
import { environment } from '../../../../environments/environment';
import { encryptCode } from '../temporary-passwords/codes';
import {
  type NewPassword,
  TYPED_PASSWORD,
  TypedPasswordPage,
} from '../temporary-passwords/typed-password-page';

/** How long the cloud and the lock have for a new password. */
const SEND_TIMEOUT = 15_000;

/** Six digits, which the cloud hands to the lock: at once, or when that wakes up. */
@Component({
  selector: 'app-add-lock-temporary-password',
  templateUrl: '../temporary-passwords/typed-password.html',
  styleUrl: '../temporary-passwords/tag.scss',
  imports: [TYPED_PASSWORD],
})
export class AddLockTemporaryPasswordComponent extends TypedPasswordPage {
  private sentAt = 0;

  protected send(made: NewPassword): void {
    const code = encryptCode(made.password, this.device().id, environment.lockCodeIv);
    const upload = () => {
      this.sentAt = Date.now();
      return this.upload(made, code);
    };
    void this.make(made, upload, (stored) => {
      const left = this.sentAt + SEND_TIMEOUT - Date.now();
      this.awaitLock(stored, left, () => this.showCreated(stored, 'invalid_temp_add'));
    });
  }
}
