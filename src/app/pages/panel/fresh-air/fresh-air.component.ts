/*
 * Shows a ventilation unit with three keys: fan mode, circulation and bypass. Each key reads its
 * value from a control named after a payload field and writes through the `set` of the same
 * control. The circulation flag rules the other two, which are disabled while it is set.
 */
import { Component, computed, signal } from '@angular/core';
import { DegreeComponent } from '../../../components/degree/degree.component';
import { fanText, nextFanMode } from '../../../service/device/thermostat';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { ThermostatFrameComponent } from '../thermostat/thermostat-frame.component';
import { type ThermostatKey, ThermostatPanel } from '../thermostat/thermostat-panel';

/** A ventilation unit, or that part of a split thermostat. */
@Component({
  selector: 'app-fresh-air',
  templateUrl: './fresh-air.component.html',
  styleUrl: './fresh-air.component.scss',
  imports: [ShareModule, DegreeComponent, ThermostatFrameComponent],
})
export class FreshAirComponent extends ThermostatPanel {
  protected readonly part = 'FreshAir';

  /** The air goes round inside the house; fan and bypass can't be set then. */
  protected readonly isInner = this.flag('systemMode');
  private readonly bypass = this.flag('bypassStatus');
  private readonly fanMode = this.code('fanMode');

  readonly kind = signal('cool' as const);
  /**
   * Comes from the payload of the device itself, whereas the floor heating reads its temperature
   * from `state()`.
   */
  protected readonly measured = computed(() => numberOf(this.device().payload?.temperature));
  protected readonly mode = computed(() =>
    this.isInner() ? 'device_panel.internal_circulation' : 'device_panel.external_circulation',
  );

  readonly choices = computed<ThermostatKey[]>(() => [
    {
      icon: 'fan',
      label: 'scene_panel.fanMode',
      value: fanText(this.device(), this.fanMode()),
      disabled: this.isInner(),
      // Device and mode are read when the key is pressed, not when the list was built, so the step
      // starts from the mode of that moment.
      press: () => this.fanMode.set(nextFanMode(this.device(), this.fanMode())),
    },
    {
      icon: this.isInner() ? 'air-inner' : 'air-outer',
      label: 'device_panel.mode',
      value: this.mode(),
      // Has no `disabled`: the other keys are locked while the flag is set, and this one leads out
      // of that.
      press: () => this.isInner.set(!this.isInner()),
    },
    {
      icon: 'air-bypass',
      label: 'scene_panel.bypassStatus',
      value: this.bypass() ? 'scene_panel.single_on' : 'scene_panel.single_off',
      disabled: this.isInner(),
      press: () => this.bypass.set(!this.bypass()),
    },
  ]);
  readonly extras = computed(() => this.roundKeys());
}
