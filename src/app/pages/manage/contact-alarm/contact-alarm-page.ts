/*
 * Joins the alarm page, which reads and switches, with the contact list, which deletes. Replies
 * read for the device fill the list's signal, and the page shares that same signal with its
 * template.
 */
import { Directive } from '@angular/core';
import type { AlarmContact, ContactAlarm } from '../../../service/model/alarm';
import { AlarmContacts } from './alarm-contacts';
import { CallingAlarmPage } from './calling-alarm-page';

/**
 * The settings of a device for which the cloud calls people: a switch, and the contacts. The page's
 * template holds `<app-contact-alarm [page]="this">`.
 */
@Directive()
export abstract class ContactAlarmPage extends CallingAlarmPage<ContactAlarm> {
  private readonly people = new AlarmContacts({
    deviceId: () => this.device().id,
    visit: () => this.visit,
    reload: () => this.onReload(),
  });

  readonly contacts = this.people.list;

  addEmergencyContact(): void {
    if (this.people.isFull()) this.toast.showMessageToast('contact_no_more_tip');
    else this.navigator.open('/manage/emergency-contact', { id: this.device().id });
  }

  deleteContact(contact: AlarmContact): void {
    this.people.delete(contact);
  }

  protected readAlarm() {
    return this.cloud.getSOSButtonAlertStatus(this.homeId, this.device().id);
  }

  /**
   * Once the contacts are known, the base page no longer takes a kept reply on entering. A reply
   * without a list leaves the shown contacts alone, while an empty list clears them.
   */
  protected onLoaded({ duressAlarmTargets }: ContactAlarm): void {
    this.areContactsKnown.set(true);
    if (duressAlarmTargets) this.contacts.set(duressAlarmTargets);
  }
}
