/*
 * Shows a switch for each key of the device and sends one channel's work mode when its switch is
 * flipped. The settings for channels 1 to 3 exist from the start, while the rows are computed from
 * the device and joined to them by channel number.
 */
import { Component, computed, input, numberAttribute } from '@angular/core';
import { keysOf } from '../../../service/device/channels';
import type { PerChannel } from '../../../service/model/device';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

/** Which keys of a switch keep the power on for a smart light, and tell it what to do. */
@Component({
  selector: 'app-smart-lighting-mode',
  template: `
    <app-settings-frame [page]="this" label="device.smart_lighting_mode">
      <section class="group">
        @for (key of keys(); track $index) {
          <app-switch-row [name]="key.name" [setting]="key.mode" />
        }
      </section>
      <p class="note">{{ 'device_setting.smart_lighting_tip' | translate }}</p>
    </app-settings-frame>
  `,
  imports: [ShareModule, SettingsFrameComponent],
})
export class SmartLightingModeComponent extends SettingsPage {
  /** Without one, all keys. */
  readonly switchIndex = input(0, { transform: numberAttribute });

  /**
   * Made once, outside `keys`: each `flag` registers another undo with the page, and these would
   * pile up if it ran at every recomputation.
   */
  private readonly modes = [1, 2, 3].map((channel) =>
    this.flag({
      read: ({ payload }) => (payload?.workMode as PerChannel | undefined)?.[channel],
      // Names only the flipped channel: turning on channel 2 sends `{ workMode: { 2: 1 } }`.
      send: (mode) => this.configure({ workMode: { [channel]: mode } }),
    }),
  );
  protected readonly keys = computed(() =>
    keysOf(this.device(), this.switchIndex()).flatMap(({ channel, name }) => {
      // Channels count from 1, the array from 0, so channel 2 takes `modes[1]`. A channel above 3
      // finds no setting and gets no row.
      const mode = this.modes.at(channel - 1);
      return mode ? [{ name, mode }] : [];
    }),
  );
}
