/*
 * Leads to the pages for the phone call and the sirens, and tidies the stored siren list on entry.
 * The tidying compares that list with the devices of the home and, if some are gone, sends the
 * shortened list to the cloud. It shows nothing of this to the user; the reply code goes to the
 * log.
 */
import { Component, inject } from '@angular/core';
import { DEVICES } from '../../../service/home/home-knowledge';
import { LogService } from '../../../service/log.service';
import { SIRENS } from '../../../service/model/security';
import { ShareModule } from '../../share/share.module';
import { AlarmPictureComponent } from '../parts/alarm-picture.component';
import { GuardTroubleComponent } from '../parts/guard-trouble.component';
import { SecurityScreen } from '../security-screen';

/** What an alarm does. */
@Component({
  selector: 'app-alarm',
  templateUrl: './alarm.component.html',
  styleUrl: '../_screen.scss',
  imports: [ShareModule, AlarmPictureComponent, GuardTroubleComponent],
})
export class AlarmComponent extends SecurityScreen {
  private readonly log = inject(LogService);

  protected readonly actions = [
    { label: 'security.alarm_setting.mobile', icon: 'call', path: '/security/mobile-alarm' },
    {
      label: 'security.alarm_setting.audible_alarm',
      icon: 'AudibleAndVisualAlarm',
      path: '/security/audible-alarm',
    },
  ];

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    void this.dropGoneSirens();
  }

  /** A list that names a deleted device makes later settings fail on the gateway. */
  private async dropGoneSirens(): Promise<void> {
    const { visit } = this;
    // The local look comes first, so nothing is renewed when no siren is missing. A siren may seem
    // gone just because the local copy is old, so the list is worked out again after the renewal.
    if (!this.remainingSirens() || !(await this.knowledge.renew('security', ...DEVICES))) return;
    const sirens = this.remainingSirens();
    // An empty array is truthy and passes: when all sirens are gone, the empty list is still sent.
    if (!sirens || visit.closed) return;
    // With no siren left the alarm is switched off; otherwise it keeps its present setting.
    const enable = sirens.length > 0 && this.security.getAudibleAlarmOpenStatus();
    // Not added to the visit, so leaving the page doesn't cancel the order.
    this.cloud
      .addSecurityAlarmAction(this.homeId, SIRENS, enable, sirens)
      .subscribe((reply) => this.log.log('AlarmComponent dropGoneSirens', reply?.code));
  }

  /** Nothing when all of them are there. */
  private remainingSirens(): string[] | undefined {
    const held = this.security.getAudibleAlarmDeviceList();
    const left = held.filter(this.home.hasDevice);
    // Three held and one gone gives the two that remain; three held and three present gives
    // undefined.
    return left.length < held.length ? left : undefined;
  }
}
