/*
 * Draws a socket face as one large switch with a line of status text below. It keeps no state of
 * its own: on and offline come in from the host, and a click only emits press, so the picture
 * changes once the host passes a new value.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { SocketHolesComponent, type SocketKind } from './socket-holes.component';

/** A socket that is its own switch, and glows while it gives power. */
@Component({
  selector: 'app-outlet-button',
  template: `
    <button
      type="button"
      role="switch"
      [attr.aria-checked]="on() && !offline()"
      [attr.aria-label]="label()"
      [class.on]="on() && !offline()"
      (click)="press.emit()"
    >
      <app-socket-holes [kind]="kind()" />
    </button>
    <p aria-live="polite">
      {{
        (offline() ? 'device.offline' : on() ? 'device_panel.on' : 'device_panel.off') | translate
      }}
    </p>
  `,
  styleUrl: './outlet-button.component.scss',
  host: { class: 'centrepiece' },
  imports: [SocketHolesComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OutletButtonComponent {
  readonly on = input(false);
  /**
   * Wins over on: a socket last known as on loses its glow and reads as not checked. The button
   * still emits press, so the host decides what a click does then.
   */
  readonly offline = input(false);
  /** What it switches, for those who don't see it. */
  readonly label = input.required<string>();
  readonly kind = input<SocketKind>('three-pin');

  readonly press = output();
}
