/*
 * Holds the switch for the alarm call and the list of people it calls. The switch lives in a
 * signal until Back compares it with the stored setting, while contacts are read from the cloud
 * after the security state. One read covers both, so the page counts as read when both have
 * succeeded.
 */
import { Component, signal } from '@angular/core';
import { type Observable, map, of, switchMap } from 'rxjs';
import type { Setting } from '../../../components/setting-rows/setting';
import { isFresh } from '../../../service/model/result';
import { AlarmContacts } from '../../manage/contact-alarm/alarm-contacts';
import { ContactRowsComponent } from '../../manage/contact-alarm/contact-rows.component';
import { ShareModule } from '../../share/share.module';
import { AlarmPictureComponent } from '../parts/alarm-picture.component';
import { GuardTroubleComponent } from '../parts/guard-trouble.component';
import { SecurityScreen } from '../security-screen';

/** Whether an alarm calls people, and whom. Contacts change at once; the switch is saved on leaving. */
@Component({
  selector: 'app-mobile-alarm',
  templateUrl: './mobile-alarm.component.html',
  imports: [ShareModule, AlarmPictureComponent, ContactRowsComponent, GuardTroubleComponent],
})
export class MobileAlarmComponent extends SecurityScreen {
  /** It outlasts the pages on which a contact is added. */
  private readonly chosen = signal<boolean | undefined>(undefined);

  /**
   * A function with a set method, as the Setting type asks. The user's choice wins over the stored
   * state, and ?? lets a chosen "off" count as a choice too.
   */
  readonly alertSwitch: Setting<boolean> = Object.assign(
    () => this.chosen() ?? this.security.getMobileAlarmOpenStatus(),
    { set: this.chosen.set },
  );
  readonly contacts = new AlarmContacts({
    deviceId: () => '',
    visit: () => this.visit,
    reload: () => this.load(true),
  });

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.load();
  }

  protected override onReload(): void {
    // After a failure everything is read again; otherwise the contacts alone are fetched.
    if (this.reading() === 'failed') this.load(true);
    else this.visit.add(this.readContacts().subscribe());
  }

  addEmergencyContact(): void {
    if (this.contacts.isFull()) this.toast.showMessageToast('security_contact_no_more_tip');
    else this.navigator.navigateForward('/security/mobile-contact');
  }

  /**
   * Three ways out: an unchanged switch just leaves, switching on with no contacts asks first, and
   * any other change is saved. Switching off needs no contact.
   */
  override onBack(): void {
    const enable = !!this.alertSwitch();
    if (enable === this.security.getMobileAlarmOpenStatus()) super.onBack();
    else if (enable && !this.contacts.list().length) this.presentNoContactAlert();
    else void this.saveAndLeave(this.records.phoneCall, { enable });
  }

  /**
   * The contacts are asked for after the base read has succeeded. If that fails, the result is
   * false without a second request.
   */
  protected override read(): Observable<boolean> {
    return super.read().pipe(switchMap((isRead) => (isRead ? this.readContacts() : of(false))));
  }

  private readContacts(): Observable<boolean> {
    return this.cloud.getSecurityEmergencyContact(this.homeId).pipe(
      map((reply) => {
        // A failed reply leaves the earlier list standing, and the false it returns marks the read
        // as failed.
        if (isFresh(reply)) this.contacts.list.set(reply.body ?? []);
        return isFresh(reply);
      }),
    );
  }

  /**
   * "Back" here pops the page without saving, so the stored setting stays off. "Add" goes through
   * the same check for a full list as the page's own button.
   */
  private presentNoContactAlert(): void {
    this.toast.showAlertDialog(
      'security.mobile_alarm.no_contact_title',
      'security.mobile_alarm.no_contact',
      { text: 'security.mobile_alarm.add', handler: () => this.addEmergencyContact() },
      { text: 'security.mobile_alarm.back', handler: () => this.navigator.pop() },
    );
  }
}
