import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A small drawing of a kind of trigger, of a linkage or of a light group, for the start of a row. */
@Component({
  selector: 'app-scene-kind-picture',
  templateUrl: './kind-picture.component.html',
  styles: `
    :host {
      display: grid;
      flex: none;
      width: clamp(40px, 14.4vw, 56px);
      border-radius: 16px;
      background: var(--paper);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KindPictureComponent {
  readonly kind = input.required<string>();
}
