import { ChangeDetectionStrategy, Component, inject, input, model } from '@angular/core';
import { TranslatePipe } from '../../../../pipes/translate.pipe';
import { PhoneInfoService } from '../../../../service/device/phone-info.service';
import { LegalLinkComponent } from './legal-link.component';

/** "I have read and agree", without which nobody signs in. */
@Component({
  selector: 'app-terms-row',
  template: `
    <label>
      <input type="checkbox" [checked]="termSelected()" (change)="termSelect()" />
      {{ 'login.terms_read' | translate }}
    </label>
    <app-legal-link [waitMs]="waitMs()" />
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      column-gap: var(--space-1);
      color: var(--ink-soft);
      font: var(--text-small);
      font-size: calc(14 * var(--pt));
    }
    label {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-height: var(--touch);
      padding-inline-start: var(--space-1);
    }
  `,
  imports: [LegalLinkComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TermsRowComponent {
  readonly termSelected = model(false);
  /** Of the link to the privacy policy. */
  readonly waitMs = input(0);

  private readonly phone = inject(PhoneInfoService);

  /** With the user's consent the app may know which phone it runs on, and signs in under its id. */
  protected termSelect(): void {
    this.termSelected.update((selected) => !selected);
    if (this.termSelected()) void this.phone.initDevice();
  }
}
