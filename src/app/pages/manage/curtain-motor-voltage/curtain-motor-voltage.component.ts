/*
 * Shows the switch modes of one motor input as a list of choices and sends the one picked. The
 * `type` input selects LOW or HIGH, which supplies the label, the choices and the payload field
 * that is both read and written.
 */
import { Component, computed, input } from '@angular/core';
import {
  type SwitchModeChoice,
  getCurtainMotorHighSelections,
  getCurtainMotorLowSelections,
} from '../../../service/device/capabilities';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { CAREFUL, SettingsPage } from '../settings-frame/settings-page';

/**
 * Modes count from 1, so a choice's place in its list decides what is sent: the fourth row sends
 * '4'.
 */
const numbered = (modes: SwitchModeChoice[]) =>
  modes.map(({ title, content }, index) => ({ value: index + 1, label: title, desc: content }));

const LOW = {
  field: 'WeakSwitchMode',
  label: 'device.low_voltage_swith_mode',
  choices: numbered(getCurtainMotorLowSelections()),
} as const;
const HIGH = {
  field: 'StrongSwitchMode',
  label: 'device.high_voltage_swith_mode',
  choices: numbered(getCurtainMotorHighSelections()),
} as const;

/** Which kind of wall switch is wired to a curtain motor. */
@Component({
  selector: 'app-curtain-motor-voltage',
  template: `
    <app-settings-frame [page]="this" [label]="wiring().label">
      <app-choice-rows [label]="wiring().label" [choices]="wiring().choices" [setting]="mode" />
    </app-settings-frame>
  `,
  imports: [ShareModule, SettingsFrameComponent],
})
export class CurtainMotorVoltageComponent extends SettingsPage {
  /** "low" or "high": which of the motor's two inputs. */
  readonly type = input('low');

  protected readonly wiring = computed(() => (this.type() === 'high' ? HIGH : LOW));
  /**
   * Both callbacks call wiring() when they run, because `type` has no value from outside yet while
   * the fields are set up.
   */
  readonly mode = this.setting<number>({
    read: ({ payload }) => numberOf(payload?.Mode?.[1]?.[this.wiring().field]),
    send: (mode) => this.configure({ [this.wiring().field]: String(mode) }),
    ...CAREFUL,
  });
}
