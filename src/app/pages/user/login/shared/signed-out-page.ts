import { Directive, Injector, inject, signal } from '@angular/core';
import { CommonService } from '../../../../service/common.service';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { PhoneInfoService } from '../../../../service/device/phone-info.service';
import { LogService } from '../../../../service/log.service';
import { UserService } from '../../../../service/user.service';
import { VisitedPage } from '../../../share/visited-page';
import { OpenSessionService } from './open-session.service';
import { signedOutVisit } from './signed-out-visit';

/** A page that leads from the login page into an account. */
@Directive()
export abstract class SignedOutPage extends VisitedPage {
  protected readonly log = inject(LogService);
  protected readonly phone = inject(PhoneInfoService);
  protected readonly session = inject(OpenSessionService);
  protected readonly toast = inject(CustomToastService);
  protected readonly user = inject(UserService);
  protected readonly common = inject(CommonService);
  private readonly injector = inject(Injector);

  /** What belongs into the password's field, or what is wrong with it; a key of the "login" texts. */
  readonly inputTips = signal('');
  readonly buttonDisable = signal(false);

  /** The visit, for the steps that the page shows. */
  protected readonly stay = signal(this.visit);

  override ionViewWillEnter(): void {
    this.stay.set((this.visit = signedOutVisit(this.injector)));
  }

  protected isSound(password: string): boolean {
    const fault = this.common.validatePassword(password);
    if (fault) this.inputTips.set(fault);
    return !fault;
  }
}
