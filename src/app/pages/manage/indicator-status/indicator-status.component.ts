/*
 * Shows one switch for one boolean field of the device's payload. The mode from the address picks
 * the field, and with it the label and the note; isOn reads that same field and sends its new
 * value through configure.
 */
import { Component, computed, input } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

const TEXTS = {
  ledStatus: { label: 'device_panel.led_status', note: 'device_setting.indicator_tip' },
  silentMode: { label: 'device.quiet_mode', note: 'device_setting.quiet_tip' },
};

/** Switches a detector's little light, or its quiet mode. */
@Component({
  selector: 'app-indicator-status',
  template: `
    <app-settings-frame [page]="this" [label]="texts().label">
      <section class="group"><app-switch-row [label]="texts().label" [setting]="isOn" /></section>
      <p class="note">{{ texts().note | translate }}</p>
    </app-settings-frame>
  `,
  imports: [ShareModule, SettingsFrameComponent],
})
export class IndicatorStatusComponent extends SettingsPage {
  protected override readonly trackedAs = 'IndicatorStatus';

  /** The field that is switched. */
  readonly mode = input('ledStatus', {
    // Any text but silentMode becomes ledStatus, so the lookup in TEXTS can't miss.
    transform: (mode: string): keyof typeof TEXTS => (mode === 'silentMode' ? mode : 'ledStatus'),
  });

  protected readonly texts = computed(() => TEXTS[this.mode()]);
  readonly isOn = this.flag({
    // The mode is looked up inside the functions, since inputs have no value from outside yet when
    // this field is set up.
    read: ({ payload }) => payload?.[this.mode()],
    send: (value) => this.configure({ [this.mode()]: value }),
  });
}
