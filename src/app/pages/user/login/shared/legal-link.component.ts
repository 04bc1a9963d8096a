/*
 * Shows a link that opens the policy through UserService, at once or after a pause that the parent
 * sets with waitMs. During the pause a waiting toast covers the gap.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '../../../../pipes/translate.pipe';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { UserService } from '../../../../service/user.service';

/** Opens the privacy policy over the app. */
@Component({
  selector: 'app-legal-link',
  template: `
    <button type="button" class="link" (click)="onTermClick()">
      {{ 'login.privacy_policy' | translate }}
    </button>
  `,
  styles: `
    button {
      position: relative;
      min-height: 0;
      font: inherit;
      font-weight: 600;
    }
    /* The line keeps its height, and the thumb gets more. */
    button::after {
      content: '';
      position: absolute;
      inset: min(0px, (100% - var(--touch)) / 2) -4px;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LegalLinkComponent {
  /** Where the addresses of the legal texts may still be on their way: how long to wait for them. */
  readonly waitMs = input(0);

  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);

  protected onTermClick(): void {
    // With the default of 0 there is no toast and no timer. With 2000, the toast stays for two
    // seconds before the policy opens.
    if (!this.waitMs()) {
      void this.user.openTerm('policy');
      return;
    }
    this.toast.showWaitToast();
    // The pause is a fixed time and doesn't watch for the addresses: the policy is opened when it
    // ends, whatever has arrived by then.
    setTimeout(() => {
      this.toast.hideToast();
      void this.user.openTerm('policy');
    }, this.waitMs());
  }
}
