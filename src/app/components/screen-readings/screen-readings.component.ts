/*
 * Lays out a list of readings as a definition list, each translated key above its value and unit,
 * and puts a translated notice in place of the list when it is empty.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import type { ScreenReading } from '../../service/touch-panel/readings';

/** A touch panel's readings side by side, below the row that changes them. */
@Component({
  selector: 'app-screen-readings',
  template: `
    @if (readings().length) {
      <dl>
        @for (reading of readings(); track $index) {
          <div>
            <dt>{{ reading.key | translate }}</dt>
            <dd>
              {{ reading.value }}<small>{{ reading.unit }}</small>
            </dd>
          </div>
        }
      </dl>
    } @else {
      <p>{{ 'gateway_manage.no_home_param' | translate }}</p>
    }
  `,
  styleUrl: './screen-readings.component.scss',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ScreenReadingsComponent {
  /**
   * Rows are tracked by index, so a reordered list refills the same rows.
   */
  readonly readings = input.required<readonly ScreenReading[]>();
}
