/*
 * Ties four sensor settings to fields of the device: two single upper limits, and two ranges whose
 * ends check each other before a change is allowed.
 */
import { Component } from '@angular/core';
import type { Setting } from '../../../components/setting-rows/setting';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { type NumberField, SettingsPage } from '../settings-frame/settings-page';

/** The readings at which an air-quality sensor sounds its alarm. */
@Component({
  selector: 'app-alarm-threshold-set',
  templateUrl: './alarm-threshold-set.component.html',
  styleUrl: './alarm-threshold-set.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class AlarmThresholdSetComponent extends SettingsPage {
  readonly co2 = this.field('CO2MeasuredValueUpper');
  readonly pm25 = this.field('PM25MeasuredValueUpper');
  readonly temperature = this.range('TemperatureLower', 'TemperatureUpper');
  readonly humidity = this.range('HumidityLower', 'HumidityUpper');

  /** A range that is empty would be an alarm without end. */
  private range(lowerField: NumberField, upperField: NumberField) {
    // A limit that is still undefined counts as infinite and so blocks nothing. Equal limits are
    // refused: with an upper one of 30, a lower one of 29 passes and 30 brings the notice.
    const holds = (from = -Infinity, to = Infinity) => {
      if (from >= to) this.toast.showMessageToast('empty_range');
      return from < to;
    };
    // May refer to "upper" before its declaration, as the check runs later, when a value is to be
    // set. The written type is needed because the two refer to each other.
    const lower: Setting<number> = this.field(lowerField, { allows: (it) => holds(it, upper()) });
    const upper: Setting<number> = this.field(upperField, { allows: (it) => holds(lower(), it) });
    return { lower, upper };
  }
}
