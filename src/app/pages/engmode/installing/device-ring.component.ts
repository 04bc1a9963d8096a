import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import type { Light } from './progress-lights.component';

const RADIUS = 108;
const LIGHT_RADIUS = 5.5;

/** The gateway, and one light for each device around it. The page says the same in words. */
@Component({
  selector: 'app-device-ring',
  template: `
    <svg viewBox="-119 -119 238 238">
      @for (light of lights(); track $index) {
        <circle
          [class]="light"
          [attr.cy]="-radius"
          [attr.r]="lightRadius()"
          [attr.transform]="'rotate(' + (360 * $index) / $count + ')'"
        />
      }
    </svg>
    <span [class.lit]="isLit()"><app-icon name="corvant" [size]="68" /></span>
  `,
  styleUrl: './device-ring.component.scss',
  imports: [IconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { 'aria-hidden': 'true' },
})
export class DeviceRingComponent {
  readonly lights = input.required<readonly Light[]>();
  /** The house lights up when all is done. */
  readonly isLit = input(false);

  protected readonly radius = RADIUS;
  /** In a large house they shrink, and don't touch. */
  protected readonly lightRadius = computed(() =>
    Math.min(LIGHT_RADIUS, (2.2 * RADIUS) / this.lights().length),
  );
}
