/*
 * Shows and changes the emergency alert of an SOS button on top of the shared contact alarm page.
 * A loaded alarm sets the switch, and the reply to a change takes the same way, with its flag
 * filled in first.
 */
import { Component } from '@angular/core';
import type { ContactAlarm } from '../../../service/model/alarm';
import { ContactAlarmPage } from '../../manage/contact-alarm/contact-alarm-page';
import { ContactAlarmComponent } from '../../manage/contact-alarm/contact-alarm.component';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';

/** Whether the cloud calls anybody when the SOS button is pressed, and whom. */
@Component({
  selector: 'app-sos-sensor',
  template: `
    <app-settings-frame [page]="this" label="sos_sensor_panel.emergency_alert">
      <app-contact-alarm
        [page]="this"
        label="sos_sensor_panel.emergency_alert"
        tips="sos_sensor_panel"
      />
    </app-settings-frame>
  `,
  imports: [SettingsFrameComponent, ContactAlarmComponent],
})
export class SosSensorComponent extends ContactAlarmPage {
  protected override readonly trackedAs = 'sossensor';

  protected saveSwitch(on: boolean) {
    return this.cloud.changeSOSButtonAlertStatus(this.homeId, this.device().id, on);
  }

  protected override onLoaded(alarm: ContactAlarm): void {
    super.onLoaded(alarm);
    // A reply without the flag keeps what is shown; only a switch not yet known falls to off.
    this.isOn.set(alarm.duressAlarmEnable ?? this.isOn() ?? false);
  }

  protected onSwitched(on: boolean, alarm: ContactAlarm): void {
    // Always a plain boolean, or a missing flag would keep the old position after switching off.
    // When switching off, a flag that still says true leaves it on.
    this.onLoaded({ ...alarm, duressAlarmEnable: on || !!alarm.duressAlarmEnable });
  }
}
