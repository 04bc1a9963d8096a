import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IconComponent } from '../icon/icon.component';

/**
 * The gateway, as wide as the style `--size` says: a white disc, a ring of light, and in the middle its
 * button, which shows what the page places inside. The classes "online" and "flash" let it shine.
 */
@Component({
  selector: 'app-hub',
  template: `
    <svg viewBox="0 0 120 120" aria-hidden="true">
      <circle cx="60" cy="60" r="50" />
      @if (lit()) {
        <circle
          class="lit"
          cx="60"
          cy="60"
          r="50"
          pathLength="100"
          [attr.stroke-dasharray]="lit() + ' 100'"
        />
      }
    </svg>
    <div>
      <ng-content><app-icon name="corvant" /></ng-content>
    </div>
  `,
  styleUrl: './hub.component.scss',
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HubComponent {
  /** How much of the ring, in percent. */
  readonly lit = input(0);
}
