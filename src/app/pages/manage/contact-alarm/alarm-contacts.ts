/*
 * Keeps the contacts of one alarm as a signal and deletes them on the user's word. The page behind
 * it supplies the device, the visit and a way to reload, and fills the list itself. A deletion
 * goes from the question through the cloud to the list, which changes only after success.
 */
import { inject, signal } from '@angular/core';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { HomeService } from '../../../service/home.service';
import type { AlarmContact } from '../../../service/model/alarm';
import { TextService } from '../../../service/text.service';
import { Writes } from '../../../service/writes/writes';
import type { Visit } from '../../../utils/visit';
import { delHeaderText } from '../../share/delete-question';
import { contactsOf } from './contact-records';

const MOST_CONTACTS = 2;

/**
 * Functions rather than values, so the device and the visit are looked up when they are needed,
 * not when the object is built.
 */
interface Owner {
  /** Empty for the alarm of the armed home. */
  deviceId(): string;
  visit(): Visit;
  reload(): void;
}

/** The people whom the cloud calls for one alarm. Needs an injection context. */
export class AlarmContacts {
  private readonly cloud = inject(HttpApiService);
  private readonly home = inject(HomeService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly writes = inject(Writes);

  readonly list = signal<readonly AlarmContact[]>([]);

  constructor(private readonly owner: Owner) {}

  isFull(): boolean {
    return this.list().length >= MOST_CONTACTS;
  }

  /** Asks first. */
  delete(contact: AlarmContact): void {
    this.toast.showAlertDialog(
      delHeaderText(contact.name, this.texts),
      undefined,
      { text: 'confirm', handler: () => void this.contactDeleteVerification(contact) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private async contactDeleteVerification({ name }: AlarmContact): Promise<void> {
    const visit = this.owner.visit();
    // The question may be answered after the page was left; nothing is deleted then.
    if (visit.closed) return;
    const records = contactsOf(this.cloud, this.home.getHomeId() ?? '', this.owner.deviceId());
    if (!(await this.writes.delete(visit, records, name))) return;
    // Takes out everyone of that name. From Ann, Ann and Bob only Bob remains, and 1 < 3 - 1 shows
    // a namesake, so the list is read again; from Ann and Bob, 1 < 1 is false.
    const others = this.list().filter((other) => other.name !== name);
    // The cloud deletes by name, so only it knows what has become of a namesake.
    const hasNamesake = others.length < this.list().length - 1;
    this.list.set(others);
    this.toast.showSuccessMessageToast('delete');
    if (hasNamesake) this.owner.reload();
  }
}
