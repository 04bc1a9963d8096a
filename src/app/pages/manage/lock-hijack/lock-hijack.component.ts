/*
 * Lists the duress keys of a lock by kind, and lets the user add or delete them. Loading the alarm
 * and switching it both end in onLoaded, which applies the answer to one list of targets and,
 * unless it should be quiet, asks about keys that have gone from the lock. The lists on the page
 * and the ids handed to the page for adding are derived from those targets. Deleting asks first,
 * and changes the list only after the write has succeeded.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { KEY_KINDS, kindOfKey } from '../../../service/device/lock-key-kinds';
import type { DuressAlarm, DuressKey } from '../../../service/model/alarm';
import { TextService } from '../../../service/text.service';
import { Writes } from '../../../service/writes/writes';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { duressKeysOf } from '../contact-alarm/contact-records';
import { CallingAlarmPage } from '../contact-alarm/calling-alarm-page';
import { delHeaderText } from '../../share/delete-question';
import { DURESS_KINDS, type DuressKind } from './duress-kinds';

/**
 * Counted for each kind by itself: ten fingerprints still leave room for a password.
 */
const MOST_OF_A_KIND = 10;

/** The keys of a lock that open the door and, unseen, have the cloud call for help. */
@Component({
  selector: 'app-lock-hijack',
  templateUrl: './lock-hijack.component.html',
  styleUrl: './lock-hijack.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class LockHijackComponent extends CallingAlarmPage<DuressAlarm> {
  private readonly texts = inject(TextService);
  private readonly writes = inject(Writes);
  protected override readonly trackedAs = 'lockHijack';
  private readonly targets = signal<readonly DuressKey[]>([]);

  /**
   * Each kind gets its list, even an empty one. A key of a kind not in DURESS_KINDS appears in
   * none.
   */
  protected readonly lists = computed(() =>
    Object.entries(DURESS_KINDS).map(([from, { kind, title }]) => ({
      from: from as DuressKind,
      title,
      picture: KEY_KINDS[kind].picture,
      keys: this.targets().filter((key) => kindOfKey(key) === kind),
    })),
  );

  protected readAlarm() {
    return this.cloud.getCoerceFingerprint(this.device().id);
  }

  /**
   * The alarm is applied first, because tellDeleted looks at the switch that apply sets.
   */
  protected onLoaded(alarm: DuressAlarm, isQuiet: boolean): void {
    this.areContactsKnown.set(true);
    this.apply(alarm);
    if (!isQuiet) this.tellDeleted(alarm);
  }

  protected saveSwitch(on: boolean) {
    return this.cloud.changeCoerceFingerprintStatus(this.device().id, on);
  }

  /**
   * The requested state fills in when the answer leaves it out; otherwise the answer wins. Once
   * the page has been left, no question is raised.
   */
  protected onSwitched(on: boolean, answer: DuressAlarm): void {
    this.onLoaded({ duressAlarmEnable: on, ...answer }, this.visit.closed);
  }

  /** "Anna's duress fingerprint"; nothing for a key of another kind. */
  protected nameOf(key: DuressKey): string {
    const words = Object.values(DURESS_KINDS).find(({ kind }) => kind === kindOfKey(key));
    return words ? key.name + this.texts.get(words.suffix) : '';
  }

  protected add(from: DuressKind, present: number): void {
    if (present >= MOST_OF_A_KIND) {
      return this.toast.showErrorToast(DURESS_KINDS[from].tooMany, undefined, 2500);
    }
    // Holds the ids of both kinds, not just of the one being added, joined as in "3,7".
    const totalKeyId = this.targets()
      .map(({ keyId }) => keyId)
      .join(',');
    this.navigator.open('/manage/add-alert-fingerprint', {
      id: this.device().id,
      totalKeyId,
      from,
    });
  }

  protected askToDelete(key: DuressKey): void {
    this.confirm(delHeaderText(this.nameOf(key), this.texts), () => void this.delete(key));
  }

  /**
   * The question may be confirmed after the page was left; nothing is deleted then.
   */
  private async delete({ keyId }: DuressKey): Promise<void> {
    if (this.visit.closed) return;
    const keys = duressKeysOf(this.cloud, this.device().id);
    if (!(await this.writes.delete(this.visit, keys, keyId))) return;
    // Filters the list as it is now, since it may have been replaced while the write was under
    // way.
    this.targets.update((known) => known.filter((key) => key.keyId !== keyId));
    this.toast.showSuccessMessageToast('delete');
  }

  /**
   * An answer without a switch state changes nothing. Off empties the list; on takes the targets
   * that came, or keeps the known ones if none were sent.
   */
  private apply({ duressAlarmEnable, duressAlarmTargets }: DuressAlarm): void {
    if (duressAlarmEnable === undefined) return;
    this.isOn.set(duressAlarmEnable);
    this.targets.update((known) => (duressAlarmEnable ? (duressAlarmTargets ?? known) : []));
  }

  /** Somebody may have taken a duress key off the lock. The cloud tells of it until it is confirmed. */
  private tellDeleted({ duressAlarmInvalidTargets }: DuressAlarm): void {
    // nameOf gives an empty text for a key of another kind, and the filter drops it, so such keys
    // alone raise no question.
    const names = duressAlarmInvalidTargets.map((key) => this.nameOf(key)).filter(Boolean);
    if (!this.isOn() || !names.length) return;
    // Taken before the question is shown, so that the confirmation clears the lock it was asked
    // about.
    const { id } = this.device();
    this.confirm(
      names.join(', ') + this.texts.get('device.lock_panel.fingerprint_delete_alert'),
      () => this.cloud.clearCoerceFingerprint(id).subscribe(),
    );
  }

  private confirm(question: string, handler: () => void): void {
    const cancel = { text: 'cancel', role: 'cancel' };
    this.toast.showAlertDialog(question, undefined, { text: 'confirm', handler }, cancel);
  }
}
