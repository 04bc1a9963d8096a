/*
 * Shows three sockets on a rail and hands the light's tone and brightness to the stylesheet as
 * shares of 1. Tone is divided by 100 and brilliance by 10; a missing value counts as 1, the
 * lowest step, which gives 0.01 and 0.1.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { SocketHolesComponent } from './socket-holes.component';

/** A track socket in its ambient light. */
@Component({
  selector: 'app-socket-rail',
  template: `
    <div
      [class.dark]="dark()"
      [style.--temp]="(tone() ?? 1) / 100"
      [style.--level]="(brilliance() ?? 1) / 10"
    >
      <span><app-socket-holes /></span>
      <span><app-socket-holes /></span>
      <span><app-socket-holes /></span>
    </div>
  `,
  styleUrl: './socket-rail.component.scss',
  host: { class: 'centrepiece' },
  imports: [SocketHolesComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SocketRailComponent {
  /** From 1, warm, to 100. */
  readonly tone = input<number | null>();
  /** From 1 to 10. */
  readonly brilliance = input<number | null>();
  readonly dark = input(false);
}
