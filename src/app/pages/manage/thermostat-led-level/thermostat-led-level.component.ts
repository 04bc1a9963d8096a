/*
 * Offers one number of the device's payload, `standbyLevel`, as a setting that the template can
 * show and change.
 */
import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

/** How bright a thermostat's screen stays while nobody touches it. */
@Component({
  selector: 'app-thermostat-led-level',
  templateUrl: './thermostat-led-level.component.html',
  styleUrl: './thermostat-led-level.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class ThermostatLedLevelComponent extends SettingsPage {
  /**
   * With the defaults of `field`, choosing the known level again sends nothing, and a failed
   * change returns to it.
   */
  readonly level = this.field('standbyLevel');
}
