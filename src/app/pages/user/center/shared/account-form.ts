import { Directive, inject, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import { CustomToastService } from '../../../../service/custom-toast.service';
import type { Result } from '../../../../service/model/result';
import { UserService } from '../../../../service/user.service';
import { VisitedPage } from '../../../share/visited-page';

const RETURN_MS = 2000;
const FAIL_TO_EDIT = 2009;

interface Change<T> {
  /** A key of the "success" texts. */
  success: string;
  /** Notes on the phone what the cloud has taken. */
  store?: (body: T) => void;
  /** The cloud's reasons are of no use to the user. */
  withoutReason?: boolean;
}

/** A page that changes one thing about the account, and then returns to it. */
@Directive()
export abstract class AccountForm extends VisitedPage {
  protected readonly toast = inject(CustomToastService);
  protected readonly user = inject(UserService);

  readonly buttonDisable = signal(false);

  override onBack(): void {
    this.navigator.navigateBack('/userCenter/myaccount');
  }

  /** Who leaves meanwhile still hears how it ended, but stays where he is. */
  protected change<T>(call: Observable<Result<T> | null>, change: Change<T>): void {
    const { visit } = this;
    this.buttonDisable.set(true);
    this.wayOut.hold(call).subscribe((reply) => {
      if (reply?.code === 200) {
        change.store?.(reply.body);
        this.toast.showSuccessMessageToast(change.success);
        if (!visit.closed) this.leadOn(RETURN_MS);
        return;
      }
      this.buttonDisable.set(false);
      if (reply && !change.withoutReason) this.toast.showErrorToast(reply.code, reply.message);
      else this.toast.showErrorToast(FAIL_TO_EDIT);
    });
  }
}
