/*
 * Offers three behaviours as rows and ties the picked one to the device's `powerOnBehavior` field.
 * The frame gets the page itself, and the rows get the choices with the setting.
 */
import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

/** What a switch does when the power comes back. */
@Component({
  selector: 'app-power-on-behavior',
  template: `
    <app-settings-frame [page]="this" label="device.power_on_behavior">
      <app-choice-rows label="device.power_on_behavior" [choices]="choices" [setting]="behavior" />
      <p class="note">{{ 'device_setting.power_on_tip' | translate }}</p>
    </app-settings-frame>
  `,
  imports: [ShareModule, SettingsFrameComponent],
})
export class PowerOnBehaviorComponent extends SettingsPage {
  protected override readonly trackedAs = 'powerOnBehavior';
  /**
   * The rows work with `value`, not with the position, so the order may change but the numbers may
   * not.
   */
  protected readonly choices = [
    { value: 0, label: 'device_panel.off', icon: 'power' },
    { value: 1, label: 'device_panel.on', icon: 'Light_1gang' },
    { value: 2, label: 'device_setting.as_before', icon: 'refresh' },
  ];

  readonly behavior = this.field('powerOnBehavior');
}
