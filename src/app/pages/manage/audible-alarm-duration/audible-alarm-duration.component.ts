/*
 * Offers five sounding times, 30 to 600 seconds, as rows to choose from. The class supplies the
 * choices and the field they belong to, the template hands both to the rows, and everything else
 * comes from the base page.
 */
import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

/** How long a siren sounds when nobody silences it. */
@Component({
  selector: 'app-audible-alarm-duration',
  template: `
    <app-settings-frame [page]="this" label="device_panel.audio_alarm_time">
      <app-choice-rows
        label="device_panel.audio_alarm_time"
        [choices]="choices"
        [setting]="duration"
      />
      <p class="note">{{ 'device_setting.duration_tip' | translate }}</p>
    </app-settings-frame>
  `,
  imports: [ShareModule, SettingsFrameComponent],
})
export class AudibleAlarmDurationComponent extends SettingsPage {
  protected override readonly trackedAs = 'audibleAlarmDuration';
  /**
   * Each number also ends its text key: 180 becomes device_setting.for_180, so another duration
   * needs a text too.
   */
  protected readonly choices = [30, 60, 180, 300, 600].map((seconds) => ({
    value: seconds,
    label: `device_setting.for_${seconds}`,
  }));

  readonly duration = this.field('maxDuration');
}
