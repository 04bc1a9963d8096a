import { ChangeDetectionStrategy, Component } from '@angular/core';

/** Something is under way. It takes the colour of the text around it, and as much room as a line. */
@Component({
  selector: 'app-spinner',
  template: '',
  styles: `
    :host {
      display: inline-block;
      flex: none;
      width: 22px;
      height: 22px;
      border-width: 2.5px;
      border-color: currentColor color-mix(in srgb, currentColor 28%, transparent)
        color-mix(in srgb, currentColor 28%, transparent);
    }
  `,
  host: { class: 'ring' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SpinnerComponent {}
