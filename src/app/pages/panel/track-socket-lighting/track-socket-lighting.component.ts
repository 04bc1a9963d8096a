/*
 * Offers a switch for the wave control of a track socket's light and a wheel for how long the
 * light stays on. Each choice is a setting that reads its value from the device state and sends
 * just its own field to the device. One helper words the delay, both for the wheel and for the
 * current value.
 */
import { Component, computed } from '@angular/core';
import { WheelPickerComponent } from '../../../components/wheel-picker/wheel-picker.component';
import { EVENT_ID } from '../../../service/analysis.service';
import { numberOf } from '../../../utils/number-of';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { SettingsPage } from '../../manage/settings-frame/settings-page';
import { ShareModule } from '../../share/share.module';

/**
 * Takes seconds: 300 becomes "5 min", while 0 gives a translation key instead of finished text.
 */
const delayText = (seconds: number) =>
  seconds > 0 ? `${seconds / 60} min` : 'tracksocket_panel.always_on';

/** Whether a wave of the hand switches a track socket's light on, and for how long. */
@Component({
  selector: 'app-track-socket-lighting',
  templateUrl: './track-socket-lighting.component.html',
  imports: [ShareModule, SettingsFrameComponent, WheelPickerComponent],
})
export class TrackSocketLightingComponent extends SettingsPage {
  protected readonly levels = [
    { value: 0, label: 'scene_panel.off' },
    { value: 1, label: 'scene_panel.on' },
  ];
  protected readonly delays = [0, 300, 600, 900, 1200, 1500, 1800].map((value) => ({
    value,
    label: delayText(value),
  }));

  readonly waveEnable = this.setting<number>({
    // An unreported value stays undefined, so it is not mistaken for off. Number() lets "1" and 1
    // both count as on; anything else is 0.
    read: ({ waveEnable }) =>
      waveEnable === undefined ? undefined : Number(waveEnable) === 1 ? 1 : 0,
    otherwise: 0,
    send: (waveEnable) => this.api.configWifiDevice(this.device().id, { waveEnable }),
    success: false,
  });
  /** In seconds. */
  readonly delay = this.setting<number>({
    read: ({ auxLightLatency }) => numberOf(auxLightLatency),
    send: (auxLightLatency) => this.api.configWifiDevice(this.device().id, { auxLightLatency }),
    success: false,
  });
  /**
   * Empty while the delay is unknown, since 0 already has a meaning of its own.
   */
  readonly delayTime = computed(() => {
    const seconds = this.delay();
    return seconds === undefined ? '' : delayText(seconds);
  });

  protected override onEnter(): void {
    this.track(EVENT_ID.SETTING_EDIT, { action: 'change_wave_lighting' });
  }
}
