import { Directive, type OnDestroy, inject } from '@angular/core';
import { from } from 'rxjs';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EngmodeService } from '../../../service/engmode.service';
import { type Result, isFresh } from '../../../service/model/result';
import { VisitedPage } from '../../share/visited-page';

/** The error of a command that found no road. */
export const NOT_SENT = 2014;

/** A kept answer is none: the house may have changed since, and other phones work on it, too. */
export const heard = <T>(reply: Result<T> | null): Result<T> | null =>
  reply?.code === 200 && !isFresh(reply) ? null : reply;

/** A step of an installation. An answer that comes after it was left does nothing. */
@Directive()
export abstract class InstallPage extends VisitedPage implements OnDestroy {
  protected readonly engmode = inject(EngmodeService);
  protected readonly toast = inject(CustomToastService);

  ngOnDestroy(): void {
    this.visit.unsubscribe();
  }

  /** Has a waiting notice up until the answer is there, whatever it is. Who saves something can't leave. */
  protected waitFor<T>(answer: Promise<T>, then?: (answer: T) => void, canLeave = true): void {
    this.visit.add(this.toast.waitFor(from(answer), { canLeave }).subscribe(then));
  }

  protected whenAnswered<T>(answer: Promise<T>, then: (answer: T) => void): void {
    this.visit.add(from(answer).subscribe(then));
  }

  /** The cloud's own words, or that it said nothing. */
  protected tellFailure(reply: Result | null): void {
    if (reply?.message && reply.code !== 200) this.toast.showFailToast(reply.message);
    else this.toast.showErrorToast(reply && reply.code !== 200 ? reply.code : 549);
  }

  /** Ends the installation on this phone; the cloud knows how far it has got. */
  protected leave(): void {
    this.visit.unsubscribe();
    this.engmode.exitUnfinishedTpl();
    this.navigator.navigateBack('/engmode');
  }
}
