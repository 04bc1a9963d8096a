import { Directive, type Signal } from '@angular/core';
import type { TemperatureRange } from '../../../service/device/temperature-range';
import { numberOf } from '../../../utils/number-of';
import { ThermostatPanel } from './thermostat-panel';

/** A thermostat that keeps its room at a temperature. */
@Directive()
export abstract class TargetPanel extends ThermostatPanel {
  abstract readonly range: Signal<TemperatureRange>;
  /** What the room has now. */
  abstract readonly measured: Signal<number | undefined>;

  readonly energy = this.flag('ThemorstatESM');
  readonly target = this.control({
    told: () => numberOf(this.state().targetTemperature) || undefined,
    send: (degrees) => this.sendField('targetTemperature', degrees.toFixed(2)),
    gatherMs: 500,
  });

  /** One notch of the dial, and one tap. */
  step(): number {
    return 0.5;
  }

  /** False while the temperature plays no part in what the unit does. */
  keepsTarget(): boolean {
    return true;
  }

  onChangeTemperature(direction: 1 | -1): void {
    const { min, max } = this.range();
    const degrees = (this.target() ?? this.start()) + direction * this.step();
    this.target.set(Math.max(min, Math.min(max, degrees)));
  }

  /** Of a thermostat that has told no target: what its room has now. */
  private start(): number {
    const { min, max } = this.range();
    const degrees = this.measured() || (min + max) / 2;
    return Math.round(degrees / this.step()) * this.step();
  }
}
