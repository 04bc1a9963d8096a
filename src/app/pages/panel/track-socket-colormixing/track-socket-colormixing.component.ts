/*
 * Shows a settings page for the two light values of a track socket and sends both with each
 * change. The two fields are settings from one builder, which reads a single value out of the
 * device state but puts the pair into the request. Entering the page reports a tracking event.
 */
import { Component } from '@angular/core';
import type { Setting } from '../../../components/setting-rows/setting';
import { EVENT_ID } from '../../../service/analysis.service';
import { numberOf } from '../../../utils/number-of';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { CAREFUL, SettingsPage } from '../../manage/settings-frame/settings-page';
import { ShareModule } from '../../share/share.module';
import { SocketRailComponent } from '../socket-parts/socket-rail.component';

/** The tone and the brightness of a track socket's ambient light. */
@Component({
  selector: 'app-track-socket-colormixing',
  templateUrl: './track-socket-colormixing.component.html',
  imports: [ShareModule, SettingsFrameComponent, SocketRailComponent],
})
export class TrackSocketColormixingComponent extends SettingsPage {
  readonly colorTemperature = this.mixed('colorTemperature');
  readonly brilliance = this.mixed('brilliance');

  protected override onEnter(): void {
    this.track(EVENT_ID.SETTING_EDIT, { action: 'change_colormixing' });
  }

  /** The socket takes the two only together. */
  private mixed(field: 'colorTemperature' | 'brilliance'): Setting<number> {
    return this.setting<number>({
      ...CAREFUL,
      read: (state) => numberOf(state[field]),
      // Both fields are read at sending time, when they surely exist. The computed key comes last
      // and so wins: with brilliance 40 and colorTemperature 70, sending 55 as brilliance gives 55
      // and 70. A value that is unknown or 0 goes out as 1.
      send: (value) =>
        this.api.configWifiDevice(this.device().id, {
          brilliance: this.brilliance() || 1,
          colorTemperature: this.colorTemperature() || 1,
          [field]: value,
        }),
      success: 'change',
    });
  }
}
