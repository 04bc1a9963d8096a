/*
 * Turns the breaker's record into a tripped flag and a table of readings with the keys of their
 * labels and units. Both are computed from the device, so they follow its reports, and nothing
 * here sends a command.
 */
import { Component, computed } from '@angular/core';
import { number } from '../../../utils/shape';
import { ShareModule } from '../../share/share.module';
import { BreakerPanel, readingText } from '../circuit-breaker/breaker-panel';
import { BreakerPictureComponent } from '../circuit-breaker/breaker-picture/breaker-picture.component';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';

/** What is measured now, and the most that ever was. */
const QUANTITIES = [
  { names: ['voltage_rms', 'max_voltage_ever'], unit: 'volt' },
  { names: ['current_rms', 'max_current_ever'], unit: 'ampere' },
  { names: ['freq_average'], unit: 'hertz' },
  { names: ['active_power_ave', 'max_active_power_ever'], unit: 'watts' },
  { names: ['reactive_power_ave', 'max_reactive_power_ever'], unit: 'watts' },
] as const;

/** What a residual-current breaker measures. The app can't switch it. */
@Component({
  selector: 'app-smart-rcbo',
  templateUrl: './smart-rcbo.component.html',
  styleUrl: './smart-rcbo.component.scss',
  imports: [ShareModule, PanelFrameComponent, BreakerPictureComponent],
})
export class SmartRcboComponent extends BreakerPanel {
  /**
   * Not only 1 but whatever number() does not turn into exactly 0 counts as tripped.
   */
  readonly isTripped = computed(() => number(this.device().trip_status) !== 0);
  /**
   * The place in names decides the way: the first goes through the panel's own reading, the
   * second, a maximum, straight to readingText. The frequency has one name, so its row has one
   * reading.
   */
  readonly quantities = computed(() =>
    QUANTITIES.map(({ names, unit }) => ({
      unit: `smartrcbo_panel.${unit}`,
      readings: names.map((name, place) => ({
        label: `smartrcbo_panel.${name}`,
        value: place ? readingText(this.device()[name]) : this.reading(this.device()[name]),
      })),
    })),
  );
}
