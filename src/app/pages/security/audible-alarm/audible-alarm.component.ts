/*
 * Lets the user tick the sirens of the home and stores the ticked serial numbers on the way out.
 * Entering starts a read, and how that read ended decides whether Back may save.
 */
import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { AlarmPictureComponent } from '../parts/alarm-picture.component';
import { GuardTroubleComponent } from '../parts/guard-trouble.component';
import { TickedDevicesComponent } from '../parts/ticked-devices.component';
import { Ticks } from '../parts/ticks';
import { SecurityScreen } from '../security-screen';

/** The sirens that an alarm sounds. Leaving saves. */
@Component({
  selector: 'app-audible-alarm',
  templateUrl: './audible-alarm.component.html',
  imports: [ShareModule, AlarmPictureComponent, GuardTroubleComponent, TickedDevicesComponent],
})
export class AudibleAlarmComponent extends SecurityScreen {
  /**
   * While the siren alarm is off, the stored choice counts as empty, whatever devices its list
   * still names.
   */
  readonly ticks = new Ticks(
    () => this.uiData.getRoster().filter(({ type }) => type === 'AudibleAndVisualAlarm'),
    () =>
      this.security.getAudibleAlarmOpenStatus() ? this.security.getAudibleAlarmDeviceList() : [],
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.load();
  }

  override onBack(): void {
    // Ticks set against an unread or stale state are dropped, so they can't overwrite what the
    // home really holds.
    if (this.reading() !== 'fresh' || !this.ticks.isChanged()) return super.onBack();
    void this.keysOf(this.ticks).then((serialNoList) =>
      this.saveAndLeave(this.records.sirens, { serialNoList }),
    );
  }
}
