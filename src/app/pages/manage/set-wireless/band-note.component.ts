import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '../../../pipes/translate.pipe';

/** Which networks no device can join; it stands over every choice of one. */
@Component({
  selector: 'app-band-note',
  template: `
    <p>{{ 'gateway.does_not_support_5g' | translate }}</p>
    <p>{{ 'gateway.and_require_auth' | translate }}</p>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--space-1) var(--space-1) var(--space-4);
      font: var(--text-small);
      color: var(--ink-soft);
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BandNoteComponent {}
