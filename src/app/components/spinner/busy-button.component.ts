import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { SpinnerComponent } from './spinner.component';

/** `<button class="button" [busy]="saving">`: says that it is at work, while its words stay where they are. */
@Component({
  selector: 'button[busy]',
  template: `
    <ng-content />
    @if (busy()) {
      <app-spinner />
    }
  `,
  styles: `
    :host {
      position: relative;
    }
    :host(.busy) {
      opacity: 1;
    }
    app-spinner {
      position: absolute;
      inset-inline-end: var(--space-4);
    }
  `,
  imports: [SpinnerComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class.busy]': 'busy()' },
})
export class BusyButtonComponent {
  readonly busy = input.required<boolean>();
}
