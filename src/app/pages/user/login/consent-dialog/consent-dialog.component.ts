/*
 * Holds back 'app_ready' until the phone has a login tag. The login page calls showFirstLoginAlert
 * on entering: with a tag the event goes out at once, and without one loginTag turns true while
 * the terms are asked for in the background. Agreeing stores the tag and publishes the same event,
 * so a later entering finds the tag and skips the question.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { BaseDialogComponent } from '../../../../components/base-dialog/base-dialog.component';
import { TranslatePipe } from '../../../../pipes/translate.pipe';
import { exitApp } from '../../../../platform/app-life';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { EventBusService } from '../../../../service/event/event-bus.service';
import { StorageService } from '../../../../service/storage.service';
import { UserService } from '../../../../service/user.service';
import { LegalLinkComponent } from '../shared/legal-link.component';

/** On a new phone, nothing of the app's own work starts before the user has agreed to the legal texts. */
@Component({
  selector: 'app-consent-dialog',
  templateUrl: './consent-dialog.component.html',
  styles: 'p + p { margin-top: var(--space-2); }',
  imports: [BaseDialogComponent, LegalLinkComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConsentDialogComponent {
  private readonly bus = inject(EventBusService);
  private readonly storage = inject(StorageService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);

  protected readonly loginTag = signal(false);

  showFirstLoginAlert(): void {
    if (this.user.getLoginTag()) {
      this.appReady();
      return;
    }
    this.loginTag.set(true);
    // Removed before the check, so that a check that brings nothing leaves no older termData
    // behind.
    this.storage.removeLocalStorageItem('termData');
    this.user.checkTermUrls((check) => {
      if (check) this.storage.setLocalStorageItem('termData', JSON.stringify(check.termData));
    });
  }

  protected agreeNewTerm(): void {
    this.user.setLoginTag('1');
    this.loginTag.set(false);
    this.appReady();
  }

  protected exit(): void {
    // A falsy result of exitApp leads to a message instead. The tag stays unset and loginTag true,
    // so the question remains open.
    if (!exitApp()) this.toast.showAlertMessage('disagreed', 'disagreed_tip', 'confirm');
  }

  private appReady(): void {
    this.bus.publish('app_ready');
  }
}
