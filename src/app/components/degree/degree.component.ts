import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';

/**
 * A temperature in large figures, as a thermostat on the wall shows it: whole or half degrees.
 * The host's font size is that of the figures.
 */
@Component({
  selector: 'app-degree',
  template: `
    @if (value()) {
      {{ whole() }}<span class="rest"><small>℃</small>{{ whole() === value() ? '.0' : '.5' }}</span>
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

  protected readonly whole = computed(() => Math.trunc(this.value() ?? 0));
}
