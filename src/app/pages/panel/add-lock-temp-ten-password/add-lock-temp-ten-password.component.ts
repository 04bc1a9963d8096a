import { Component } from '@angular/core';
import {
  type NewPassword,
  TYPED_PASSWORD,
  TypedPasswordPage,
} from '../temporary-passwords/typed-password-page';

/** What the cloud needs to hand a password on to the lock. */
const HAND_OVER_MS = 2000;

/** Ten digits for the video lock. It needn't answer: the cloud's word is enough. */
@Component({
  selector: 'app-add-lock-temp-ten-password',
  templateUrl: '../temporary-passwords/typed-password.html',
  styleUrl: '../temporary-passwords/tag.scss',
  imports: [TYPED_PASSWORD],
})
export class AddLockTempTenPasswordComponent extends TypedPasswordPage {
  protected override readonly digits = 10;

  protected send(made: NewPassword): void {
    void this.make(
      made,
      () => this.upload(made, made.password),
      (stored) => this.awaitLock(stored, HAND_OVER_MS),
    );
  }
}
