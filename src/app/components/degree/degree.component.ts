import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';

/**
 * A temperature in large figures, as a thermostat on the wall shows it, to a tenth of a degree.
 * The host's font size is that of the figures.
 */
@Component({
  selector: 'app-degree',
  template: `
    @if (value()) {
      {{ figures()[0] }}<span class="rest"><small>℃</small>.{{ figures()[1] }}</span>
    } @else {
      <span class="unknown">{{ unknown() | translate }}</span>
    }
  `,
  styleUrl: './degree.component.scss',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DegreeComponent {
  /** Devices report 0 for what they don't know. */
  readonly value = input<number>();
  /** What stands there instead. */
  readonly unknown = input('scene_panel.unknown');

  protected readonly figures = computed(() => (this.value() ?? 0).toFixed(1).split('.'));
}
