import { Component, inject } from '@angular/core';
import { Observable, ignoreElements, merge, tap } from 'rxjs';
import { environment } from '../../../../environments/environment';
import { errorIn } from '../../../service/cmd/confirm-command.service';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import type { ReplyEvent } from '../../../service/model/reply-event';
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
  private readonly bus = inject(EventBusService);

  protected send(made: NewPassword): void {
    const { id } = this.device();
    let isStored = false;
    const stored = this.upload(made, encryptCode(made.password, id, environment.lockCodeIv)).pipe(
      tap(() => (isStored = true)),
      ignoreElements(),
    );
    this.commands.confirm(this.visit, {
      effect: merge(this.answersOf(id), stored),
      ms: SEND_TIMEOUT,
      done: (error) => {
        if (error) return this.toast.showErrorToast(REFUSALS[Number(error)] ?? 2006);
        this.trackAction('addTempPW');
        this.showCreated(made);
      },
      error: (failure) => {
        if (isStored) this.showCreated(made, 'invalid_temp_add');
        else this.toast.showErrorToast(failure === 'refused' ? 2007 : 2006);
      },
    });
  }

  /** The error with which this lock answers a new password, if any. */
  private answersOf(id: string): Observable<unknown> {
    return new Observable((receiver) =>
      this.bus.subscribe(CmdMgrEvent.LockKeyAddRsp, (event: ReplyEvent) => {
        if (event.gateway === id) receiver.next(errorIn(event));
      }),
    );
  }
}
