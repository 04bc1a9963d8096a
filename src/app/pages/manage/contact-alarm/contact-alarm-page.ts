import { Directive, inject, signal } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Setting } from '../../../components/setting-rows/setting';
import { HttpApiService } from '../../../service/api/http-api.service';
import type { AlarmContact, ContactAlarm } from '../../../service/model/alarm';
import { type Result, isFresh } from '../../../service/model/result';
import { showFailure } from '../../share/show-failure';
import { SettingsPage } from '../settings-frame/settings-page';
import { AlarmContacts } from './alarm-contacts';

/** Too many alarms were raised: the cloud calls nobody until next month. */
export const LOCKED = 1204;

/**
 * The settings of a device for which the cloud calls people: a switch, and the contacts. The page's
 * template holds `<app-contact-alarm [page]="this">`.
 */
@Directive()
export abstract class ContactAlarmPage extends SettingsPage {
  protected readonly cloud = inject(HttpApiService);
  private readonly people = new AlarmContacts({
    deviceId: () => this.device().id,
    visit: () => this.visit,
    reload: () => this.reload(),
  });
  /** Nothing until the cloud has told. */
  protected readonly isOn = signal<boolean | undefined>(undefined);

  readonly loading = signal(true);
  /** A read of this visit has failed: what is shown is old, or missing. */
  readonly isUnread = signal(false);
  readonly areContactsKnown = signal(false);
  readonly duressAlarmDisable = signal(false);
  readonly contacts = this.people.list;
  /** It moves only on the cloud's word: nobody must rely on an alarm that isn't there. */
  readonly alertSwitch: Setting<boolean> = Object.assign(() => this.isOn(), {
    set: (on: boolean) => this.onChange(on),
  });

  onRetry(): void {
    this.onEnter();
  }

  addEmergencyContact(): void {
    if (this.people.isFull()) this.toast.showMessageToast('contact_no_more_tip');
    else this.navigator.open('/manage/emergency-contact', { id: this.device().id });
  }

  deleteContact(contact: AlarmContact): void {
    this.people.delete(contact);
  }

  protected abstract saveSwitch(on: boolean): Observable<Result<ContactAlarm> | null>;

  protected abstract onSwitched(on: boolean, answer: ContactAlarm): void;

  protected override onEnter(): void {
    this.isUnread.set(false);
    const answer = this.cloud.getSOSButtonAlertStatus(this.homeId, this.device().id);
    this.visit.add(
      this.toast.waitFor(answer).subscribe((reply) => {
        const isFirst = !this.areContactsKnown();
        if (isFresh(reply) || (reply?.code === 200 && isFirst)) this.onLoaded(reply.body);
        if (!isFresh(reply)) this.onFailure(reply);
        if (!isFresh(reply) && reply?.code !== LOCKED) this.isUnread.set(true);
        this.loading.set(false);
      }),
    );
  }

  protected onLoaded({ duressAlarmTargets }: ContactAlarm): void {
    this.areContactsKnown.set(true);
    if (duressAlarmTargets) this.contacts.set(duressAlarmTargets);
  }

  private onFailure(reply: Result | null): void {
    if (reply?.code === LOCKED) this.duressAlarmDisable.set(true);
    // A reply that was kept stands for a cloud that didn't answer.
    else showFailure(this.toast, reply?.code === 200 ? null : reply);
  }

  private onChange(on: boolean): void {
    if (this.duressAlarmDisable()) return;
    this.visit.add(
      this.saveSwitch(on).subscribe((reply) => {
        if (reply?.code === 200) this.onSwitched(on, reply.body);
        else this.onFailure(reply);
      }),
    );
  }

  private reload(): void {
    const answer = this.cloud.getSOSButtonAlertStatus(this.homeId, this.device().id);
    this.visit.add(answer.subscribe((reply) => isFresh(reply) && this.onLoaded(reply.body)));
  }
}
