import { Component } from '@angular/core';
import { timer } from 'rxjs';
import { Visit } from '../../../utils/visit';
import {
  type NewPassword,
  SEND_TIMEOUT,
  TYPED_PASSWORD,
  TypedPasswordPage,
} from '../temporary-passwords/typed-password-page';

/** What the cloud needs to hand a password on to the lock. */
const HAND_OVER_MS = 2000;

/** Ten digits for the video lock, of which the cloud's word is enough. */
@Component({
  selector: 'app-add-lock-temp-ten-password',
  templateUrl: '../temporary-passwords/typed-password.html',
  styleUrl: '../temporary-passwords/tag.scss',
  imports: [TYPED_PASSWORD],
})
export class AddLockTempTenPasswordComponent extends TypedPasswordPage {
  protected override readonly digits = 10;
  private attempt = new Visit();

  protected send(made: NewPassword): void {
    this.attempt.unsubscribe();
    const attempt = (this.attempt = new Visit());
    this.visit.add(attempt);
    const effect = this.upload(made, made.password);
    this.commands.confirm(attempt, {
      effect,
      ms: SEND_TIMEOUT,
      done: () => this.onStored(made),
      error: (failure) => {
        if (failure === 'refused') return this.toast.showErrorToast(2007);
        this.toast.showErrorToast(2006);
        // A late yes has made the password all the same, and this is the only time to see it.
        this.commands.wait(attempt, { effect }, (late) => late.failure || this.onStored(made));
      },
    });
  }

  private onStored(made: NewPassword): void {
    this.commands.confirm(this.visit, {
      effect: timer(HAND_OVER_MS),
      done: () => {
        this.trackAction('addTempPW');
        this.showCreated(made);
      },
    });
  }
}
