/*
 * Offers one switch, built on `SettingsPage`, that reads and writes entry 1 of the device's
 * `noDisturbMode`.
 */
import { Component } from '@angular/core';
import { mdiFlash, mdiFlashOff } from '@mdi/js';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

/** Whether a light stays off when the power comes back after a cut. */
@Component({
  selector: 'app-power-off',
  templateUrl: './power-off.component.html',
  styleUrl: './power-off.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class PowerOffComponent extends SettingsPage {
  protected readonly FLASH = mdiFlash;
  protected readonly FLASH_OFF = mdiFlashOff;

  readonly noDisturbModeEnabled = this.setting<boolean>({
    // Without a payload or a mode the result is undefined, not false, so "unknown" differs from
    // "off".
    read: ({ payload }) => payload?.noDisturbMode && payload.noDisturbMode[1] === 1,
    // Writes the same entry that `read` looks at: on sends `{ 1: 1 }`, off sends `{ 1: 0 }`.
    send: (on) => this.configure({ noDisturbMode: { 1: on ? 1 : 0 } }),
    error: 2014,
  });
}
