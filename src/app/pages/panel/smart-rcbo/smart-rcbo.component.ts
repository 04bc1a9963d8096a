import { Component, computed } from '@angular/core';
import { number } from '../../../utils/shape';
import { ShareModule } from '../../share/share.module';
import { BreakerPanel, readingText } from '../circuit-breaker/breaker-panel';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';

const MEASURED = [
  { name: 'voltage_rms', unit: 'smartrcbo_panel.volt' },
  { name: 'current_rms', unit: 'smartrcbo_panel.ampere' },
  { name: 'freq_average', unit: 'smartrcbo_panel.hertz' },
  { name: 'active_power_ave', unit: 'smartrcbo_panel.watts' },
  { name: 'reactive_power_ave', unit: 'smartrcbo_panel.watts' },
  { name: 'max_voltage_ever', unit: 'smartrcbo_panel.volt' },
  { name: 'max_current_ever', unit: 'smartrcbo_panel.ampere' },
  { name: 'max_active_power_ever', unit: 'smartrcbo_panel.watts' },
  { name: 'max_reactive_power_ever', unit: 'smartrcbo_panel.watts' },
] as const;

/** What a residual-current breaker measures. The app can't switch it. */
@Component({
  selector: 'app-smart-rcbo',
  templateUrl: './smart-rcbo.component.html',
  imports: [ShareModule, PanelFrameComponent],
})
export class SmartRcboComponent extends BreakerPanel {
  readonly readings = computed(() => {
    const device = this.device();
    const measured = MEASURED.map(({ name, unit }) => ({
      label: `smartrcbo_panel.${name}`,
      value: readingText(device[name]),
      unit,
      isBad: false,
    }));
    const isTripped = number(device.trip_status) !== 0;
    const trip = {
      label: 'smartrcbo_panel.trip_status',
      value: isTripped ? 'smartrcbo_panel.trip_on' : 'smartrcbo_panel.trip_off',
      unit: '',
      isBad: isTripped,
    };
    return [...measured.slice(0, 3), trip, ...measured.slice(3)];
  });
}
