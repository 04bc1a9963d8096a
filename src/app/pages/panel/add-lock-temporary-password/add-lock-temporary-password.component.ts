import { Component } from '@angular/core';
import { ignoreElements, merge, tap } from 'rxjs';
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
  protected send(made: NewPassword): void {
    const { id } = this.device();
    let isStored = false;
    const stored = this.upload(made, encryptCode(made.password, id, environment.lockCodeIv)).pipe(
      tap(() => (isStored = true)),
      ignoreElements(),
    );
    this.commands.confirm(this.visit, {
      effect: merge(this.commands.answersOfLock(id, CmdMgrEvent.LockKeyAddRsp), stored),
      ms: SEND_TIMEOUT,
      done: ({ error }) => {
        if (Number(error ?? 0)) return this.toast.showErrorToast(REFUSALS[Number(error)] ?? 2006);
        this.trackAction('addTempPW');
        this.showCreated(made);
      },
      error: (failure) => {
        if (isStored) this.showCreated(made, 'invalid_temp_add');
        else this.toast.showErrorToast(failure === 'refused' ? 2007 : 2006);
      },
    });
  }
}
