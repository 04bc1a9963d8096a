/*
 * Draws the holes of a socket as one SVG path, picked by kind from a table whose keys also make up
 * the type of kind. The drawing is hidden from screen readers, so whoever embeds it has to name
 * the socket.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/**
 * In the units of the 24 by 24 viewBox. Each M starts a new hole: 'usb' is two level slots, at
 * heights 9.4 and 14.6.
 */
const HOLES = {
  'three-pin': 'M12 6.6V8.8M8.1 14.1L7.1 15.8M15.9 14.1L16.9 15.8',
  'five-pin': 'M9.4 5.4V7.2M14.6 5.4V7.2M12 11.2V13M8.6 16.2L7.8 17.6M15.4 16.2L16.2 17.6',
  usb: 'M8 9.4H16M8 14.6H16',
};
export type SocketKind = keyof typeof HOLES;

/** The round face of a socket, as big as its host makes it. */
@Component({
  selector: 'app-socket-holes',
  template: '<svg viewBox="0 0 24 24" aria-hidden="true"><path [attr.d]="HOLES[kind()]" /></svg>',
  styles: `
    :host {
      display: grid;
      border-radius: 50%;
      background: var(--paper);
    }
    path {
      stroke: currentColor;
      stroke-width: 1.8;
      stroke-linecap: square;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SocketHolesComponent {
  readonly kind = input<SocketKind>('three-pin');

  protected readonly HOLES = HOLES;
}
