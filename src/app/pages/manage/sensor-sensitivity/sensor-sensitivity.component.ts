/*
 * Offers the sensitivity levels as rows of choices, for two kinds of device behind one page. Both
 * settings are made with the page, and a computed signal hands the template the one that fits the
 * device's type.
 */
import { Component, computed } from '@angular/core';
import { SENSITIVITY_LEVELS } from '../../../service/device/capabilities';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { CAREFUL, SettingsPage } from '../settings-frame/settings-page';

/** How readily a presence detector notices somebody, or a track socket a waving hand. */
@Component({
  selector: 'app-sensor-sensitivity',
  template: `
    <app-settings-frame [page]="this" label="device_panel.sensitivity">
      <app-choice-rows label="device_panel.sensitivity" [choices]="choices" [setting]="level()" />
      <p class="note">{{ 'device_setting.sensitivity_tip' | translate }}</p>
    </app-settings-frame>
  `,
  imports: [ShareModule, SettingsFrameComponent],
})
export class SensorSensitivityComponent extends SettingsPage {
  protected override readonly trackedAs = 'SensorSensitivity';
  protected readonly choices = SENSITIVITY_LEVELS;

  private readonly ofSensor = this.field('sensitivity');
  /**
   * A track socket keeps its value under `waveSensitivity` and has a command of its own, so the
   * plain `sensitivity` field cannot serve it.
   */
  private readonly ofSocket = this.setting<number>({
    read: ({ waveSensitivity }) => numberOf(waveSensitivity),
    send: (waveSensitivity) =>
      this.api.setTrackSocketSensitivity(this.device().id, { waveSensitivity }),
    ...CAREFUL,
  });
  /**
   * Decided whenever the device changes, not once at construction; every type but "TrackSocket"
   * gets the plain field.
   */
  readonly level = computed(() =>
    this.device().type === 'TrackSocket' ? this.ofSocket : this.ofSensor,
  );
}
