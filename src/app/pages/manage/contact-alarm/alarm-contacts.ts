import { inject, signal } from '@angular/core';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { HomeService } from '../../../service/home.service';
import type { AlarmContact } from '../../../service/model/alarm';
import { TextService } from '../../../service/text.service';
import type { Visit } from '../../../utils/visit';
import { delHeaderText } from '../../share/delete-question';
import { showFailure } from '../../share/show-failure';

const MOST_CONTACTS = 2;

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
      { text: 'confirm', handler: () => this.contactDeleteVerification(contact) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private contactDeleteVerification(contact: AlarmContact): void {
    const visit = this.owner.visit();
    if (visit.closed) return;
    const homeId = this.home.getHomeId() ?? '';
    const answer = this.cloud.deleteSOSEmergencyContact(
      homeId,
      this.owner.deviceId(),
      contact.name,
    );
    visit.add(
      this.toast.waitFor(answer).subscribe((reply) => {
        if (reply?.code !== 200) return showFailure(this.toast, reply);
        const others = this.list().filter((other) => other !== contact);
        this.list.set(others);
        this.toast.showSuccessMessageToast('delete');
        // The cloud deletes by name, so only it knows what has become of a namesake.
        if (others.some(({ name }) => name === contact.name)) this.owner.reload();
      }),
    );
  }
}
