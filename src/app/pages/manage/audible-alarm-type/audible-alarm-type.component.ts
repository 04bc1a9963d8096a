/*
 * Lets the user pick one of three siren sounds, shown as rows with an icon and a label. The
 * template passes the choices and the field from the base page to the rows, so no saving is done
 * here.
 */
import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

/** Which sound a siren makes. */
@Component({
  selector: 'app-audible-alarm-type',
  template: `
    <app-settings-frame [page]="this" label="device_panel.audio_alarm_type">
      <app-choice-rows
        label="device_panel.audio_alarm_type"
        [choices]="choices"
        [setting]="sound"
      />
    </app-settings-frame>
  `,
  imports: [ShareModule, SettingsFrameComponent],
})
export class AudibleAlarmTypeComponent extends SettingsPage {
  protected override readonly trackedAs = 'audibleAlarmType';
  /**
   * Label and icon belong to the number, not to the place in the list: rows may be reordered, but
   * another number means another sound.
   */
  protected readonly choices = [
    { value: 1, label: 'device_setting.burglar_sound', icon: 'DoorSensor' },
    { value: 2, label: 'device_setting.fire_sound', icon: 'SmokeDetector' },
    { value: 3, label: 'device_setting.emergency_sound', icon: 'AudibleAndVisualAlarm' },
  ];

  readonly sound = this.field('warningMode');
}
