/*
 * Lets the user drive a curtain motor and store or clear one end of its travel. The `status` input
 * picks UPPER or LOWER, and the `field` of that constant serves both for writing the limit and for
 * reading it back, so the two stay in step. Driving goes out through the control service, while a
 * limit goes through a command that waits for the device's state to confirm it.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ControlService } from '../../../service/cmd/control.service';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { type DeviceState, SettingsPage } from '../settings-frame/settings-page';

const UPPER = {
  field: 'UpperLimit',
  label: 'device.upper_limit',
  note: 'device_setting.upper_limit_tip',
  line: 'M64 43H294',
} as const;
const LOWER = {
  field: 'LowerLimit',
  label: 'device.lower_limit',
  note: 'device_setting.lower_limit_tip',
  line: 'M64 176H294',
} as const;

/**
 * The order is that of the buttons, not of the codes: up, stop and down send 0, 2 and 1.
 */
const MOVES = [
  { status: 0, icon: 'up', label: 'device_setting.move_up' },
  { status: 2, icon: 'pause', label: 'device_setting.stop' },
  { status: 1, icon: 'down', label: 'device_setting.move_down' },
] as const;

/** Where a curtain's way ends: the user drives it there, and the motor remembers the place. */
@Component({
  selector: 'app-curtain-limit-setting',
  templateUrl: './curtain-limit-setting.component.html',
  styleUrl: './curtain-limit-setting.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class CurtainLimitSettingComponent extends SettingsPage {
  private readonly controls = inject(ControlService);
  protected readonly MOVES = MOVES;

  /** "upper" or "lower". */
  readonly status = input('upper');

  /**
   * Any value other than "lower" counts as upper.
   */
  protected readonly limit = computed(() => (this.status() === 'lower' ? LOWER : UPPER));
  /** How far it is open, from 0 to 1; half for a motor that doesn't know. */
  protected readonly opening = computed(() => {
    // A missing level becomes -1, which fails the range check below and gives 0.5; a level of 25
    // gives 0.25, and 0 stays 0.
    const level = numberOf(this.device().payload?.Mode?.[1]?.Level) ?? -1;
    return level >= 0 && level <= 100 ? level / 100 : 0.5;
  });
  protected readonly isSet = computed(() => this.read(this.device()) === 1);

  move(status: number): void {
    const { id, type } = this.device();
    if (!this.discover.canDeviceEdit(this.device())) return;
    const send = () => this.api.controlDevicePayload(id, type, { status: { 1: status } });
    this.controls.send({ control: id, send });
  }

  /** 1 takes the curtain's place as the limit, 0 forgets the limit. */
  setLimit(value: 0 | 1): void {
    if (!this.discover.canDeviceEdit(this.device())) return;
    this.commands.confirm(this.visit, {
      // The limit goes out as the string '1' or '0'; `read` turns the report into a number before
      // it is compared.
      send: () => this.configure({ [this.limit().field]: String(value) }),
      effect: this.held(
        (state) => this.read(state) === value,
        (report) => this.read(report) !== undefined,
      ),
      look: this.look,
      done: () => this.toast.showSuccessMessageToast(value ? 'set' : 'delete'),
    });
  }

  private read({ payload }: DeviceState): number | undefined {
    return numberOf(payload?.Mode?.[1]?.[this.limit().field]);
  }
}
