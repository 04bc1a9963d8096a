/*
 * Fills the thermostat frame for air conditioning: the mode, the range, and the keys for fan, mode
 * and deflector. The three codes are read by the computed values and written by the keys, so a
 * press shows up wherever its code is used. A wired controller gets less: no deflector, no energy
 * key, and steps of 1.
 */
import { Component, computed } from '@angular/core';
import {
  WorkMode,
  airConditionerRange,
  deflectorText,
  fanText,
  isWiredController,
  nextDeflector,
  nextFanMode,
  nextWorkMode,
  workModeOf,
} from '../../../service/device/thermostat';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { TargetPanel } from '../thermostat/target-panel';
import { ThermostatFrameComponent } from '../thermostat/thermostat-frame.component';
import { type ThermostatKey, flagKey } from '../thermostat/thermostat-panel';

/** An air conditioner, or that part of a split thermostat. */
@Component({
  selector: 'app-panel-air-conditioner',
  template: `
    <app-thermostat-frame [panel]="this">
      @if (mode(); as mode) {
        <app-icon [name]="mode.icon" [size]="20" />{{ mode.text | translate }}
      }
    </app-thermostat-frame>
  `,
  // A small dial has room for the word alone.
  styles: '@container (max-width: 280px) { app-icon { display: none; } }',
  imports: [ShareModule, ThermostatFrameComponent],
})
export class AirConditionerComponent extends TargetPanel {
  protected readonly part = 'AirCondition';

  private readonly workMode = this.code('workMode');
  private readonly fanMode = this.code('fanMode');
  private readonly deflector = this.code('deflector');

  protected readonly mode = computed(() => workModeOf(this.workMode()));
  /**
   * Anything but heating looks cool, including fan only, dry and a mode that isn't known yet.
   */
  readonly kind = computed(() => (this.workMode() === WorkMode.Heating ? 'glow' : 'cool'));
  readonly measured = computed(() => numberOf(this.device().payload?.temperature));
  /**
   * The limits depend on the mode too, so they are worked out again when it changes.
   */
  readonly range = computed(() =>
    airConditionerRange(this.device(), this.state().brand, this.workMode()),
  );

  readonly choices = computed<ThermostatKey[]>(() => {
    const unit = this.device();
    const fan: ThermostatKey = {
      icon: 'fan',
      label: 'scene_panel.fanMode',
      value: fanText(unit, this.fanMode()),
      disabled: this.workMode() === WorkMode.Dry,
      // The speed is read at the press, so a second tap goes on from what the first one set.
      press: () => this.fanMode.set(nextFanMode(unit, this.fanMode(), this.state().SpeedMode)),
    };
    // Without a known mode the key stays in its place, with a help icon and the text for unknown.
    const mode: ThermostatKey = {
      icon: this.mode()?.icon ?? 'help',
      label: 'device_panel.mode',
      value: this.mode()?.text ?? 'scene_panel.unknown',
      press: () => this.onSwitchMode(),
    };
    const deflector: ThermostatKey = {
      icon: 'air-deflector',
      label: 'scene_panel.deflector',
      value: deflectorText(unit, this.deflector()),
      press: () => this.deflector.set(nextDeflector(unit, this.deflector())),
    };
    return isWiredController(unit) ? [fan, mode] : [fan, mode, deflector];
  });

  readonly extras = computed(() => {
    if (isWiredController(this.device())) return [];
    // Disabled comes after the spread, so it overrides whatever flagKey() says. In fan only there
    // is no target for the energy key to work on.
    const energy = flagKey('leaf', 'device_panel.ThemorstatESM', this.energy);
    return this.roundKeys({ ...energy, disabled: !this.keepsTarget() });
  });

  override step(): number {
    return isWiredController(this.device()) ? 1 : super.step();
  }

  override keepsTarget(): boolean {
    return this.workMode() !== WorkMode.FanOnly;
  }

  private onSwitchMode(): void {
    // Asked first, so that an offline unit doesn't bring up the message about shared units.
    if (this.discover.isDeviceOffline(this.device())) return;
    // Indoor units that share an outdoor one can't heat and cool at once: one panel decides for all.
    if (!Number(this.state().HCSwitchingRight)) {
      // A missing HCSwitchingRight ends here as well: Number() makes it NaN, which counts as false
      // just like 0.
      this.toast.showAlertMessage('child_air_condition');
      return;
    }
    const next = nextWorkMode(this.device(), this.workMode());
    // Compared with undefined, because a mode numbered 0 would fail a plain truth test. Without a
    // next mode nothing is written.
    if (next !== undefined) this.workMode.set(next);
  }
}
