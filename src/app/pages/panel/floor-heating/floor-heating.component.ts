import { Component, computed, signal } from '@angular/core';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { TargetPanel } from '../thermostat/target-panel';
import { ThermostatFrameComponent } from '../thermostat/thermostat-frame.component';
import { flagKey } from '../thermostat/thermostat-panel';

/** A floor heating, or that part of a split thermostat. */
@Component({
  selector: 'app-floor-heating',
  template: `
    <app-thermostat-frame [panel]="this">
      <app-icon picture="FloorHeating" [size]="30" />
    </app-thermostat-frame>
  `,
  imports: [ShareModule, ThermostatFrameComponent],
})
export class FloorHeatingComponent extends TargetPanel {
  protected readonly part = 'FloorHeating';

  readonly kind = signal('glow' as const);
  readonly range = signal({ min: 10, max: 35 });
  /** A part's state has no `temperature`: that of the whole thermostat doesn't count for the floor. */
  readonly measured = computed(() => {
    const { roomTemperature, temperature } = this.state();
    return numberOf(roomTemperature ?? temperature);
  });

  readonly choices = signal([]);
  readonly extras = computed(() =>
    this.roundKeys(flagKey('leaf', 'device_panel.ThemorstatESM', this.energy)),
  );
}
