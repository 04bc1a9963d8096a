import { Component } from '@angular/core';
import { ReplaySubject, filter, map, merge } from 'rxjs';
import { environment } from '../../../../environments/environment';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { encryptCode } from '../temporary-passwords/codes';
import {
  type NewPassword,
  SEND_TIMEOUT,
  TYPED_PASSWORD,
  TypedPasswordPage,
} from '../temporary-passwords/typed-password-page';

const REFUSALS: Partial<Record<number, string>> = {
  259: 'temp_psw_has_exist',
  274: 'temp_psw_has_full',
};

/** Six digits, which the cloud hands to the lock: at once, or when that wakes up. */
@Component({
  selector: 'app-add-lock-temporary-password',
  templateUrl: '../temporary-passwords/typed-password.html',
  styleUrl: '../temporary-passwords/tag.scss',
  imports: [TYPED_PASSWORD],
})
export class AddLockTemporaryPasswordComponent extends TypedPasswordPage {
  private sentAt = 0;
  private answers = new ReplaySubject<Record<string, unknown>>(1);

  protected send(made: NewPassword): void {
    void this.make(
      made,
      () => this.store(made),
      (stored) => this.awaitLock(stored),
    );
  }

  private awaitLock(made: NewPassword): void {
    this.commands.confirm(this.visit, {
      effect: this.answers,
      ms: Math.max(0, this.sentAt + SEND_TIMEOUT - Date.now()),
      done: ({ error }) => {
        if (Number(error ?? 0)) return this.toast.showErrorToast(REFUSALS[Number(error)] ?? 2006);
        this.trackAction('addTempPW');
        this.showCreated(made);
      },
      error: () => this.showCreated(made, 'invalid_temp_add'),
    });
  }

  /** The lock may be quicker than the cloud's own reply, and its yes is enough. */
  private store(made: NewPassword) {
    const { id } = this.device();
    this.sentAt = Date.now();
    this.answers = new ReplaySubject(1);
    this.visit.add(
      this.commands.answersOfLock(id, CmdMgrEvent.LockKeyAddRsp).subscribe(this.answers),
    );
    const taken = this.answers.pipe(
      filter(({ error }) => !Number(error ?? 0)),
      map(() => ({ code: 200, body: undefined })),
    );
    return merge(taken, this.upload(made, encryptCode(made.password, id, environment.lockCodeIv)));
  }
}
