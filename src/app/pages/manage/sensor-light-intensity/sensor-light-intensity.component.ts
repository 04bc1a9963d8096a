/*
 * Lets the user set a device's light threshold with a slider from 0 to 1000 lx in steps of 10. The
 * page hands itself to the settings frame, which reads the device from it, and the slider works
 * directly on the setting that the base class makes. A button in the title bar opens the page that
 * explains the values.
 */
import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

/** Up to which brightness of the room a presence detector starts its automations. */
@Component({
  selector: 'app-sensor-light-intensity',
  template: `
    <app-settings-frame [page]="this" label="device_panel.light_intensity">
      <button bar type="button" (click)="toNotice()">
        <app-icon name="help" /><span class="sr-only">{{
          'device_setting.about_light' | translate
        }}</span>
      </button>
      <app-slider
        class="sheet"
        label="device_setting.light_threshold"
        unit=" lx"
        start="tracksocket_panel.dark"
        end="tracksocket_panel.bright"
        [min]="0"
        [max]="1000"
        [step]="10"
        [control]="threshold"
      />
      <p class="note">{{ 'device_setting.light_threshold_tip' | translate }}</p>
    </app-settings-frame>
  `,
  imports: [ShareModule, SettingsFrameComponent],
})
export class SensorLightIntensityComponent extends SettingsPage {
  protected override readonly trackedAs = 'SensorLightIntensity';

  /**
   * Public, unlike most of a page's members, and handed to the slider whole, so it carries both
   * the value shown and the change made.
   */
  readonly threshold = this.field('lightThreshold');

  toNotice(): void {
    this.navigator.open('/manage/sensor-light-notice');
  }
}
