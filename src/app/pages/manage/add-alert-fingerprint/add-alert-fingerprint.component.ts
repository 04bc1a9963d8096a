/*
 * Offers the lock's fingerprints or passwords, grouped by user, and takes the chosen one on to the
 * page for the emergency contact. The previous page says by "from" which kind is meant and by
 * "totalKeyId" which keys are duress keys already. Those are left out of the list, and they also
 * bar their user from getting a second one of that kind.
 */
import { Component, computed, input, signal } from '@angular/core';
import { KEY_KINDS, NOBODY } from '../../../service/device/lock-key-kinds';
import type { LockKey } from '../../../service/model/lock';
import { UNASSIGNED, isNobodys, keyName } from '../../panel/lock-keys/key-names';
import { LockKeysPage } from '../../panel/lock-keys/lock-keys-page';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { DURESS_KINDS } from '../lock-hijack/duress-kinds';

/** The first step to a duress key: which of the users' fingerprints or passwords it shall be. */
@Component({
  selector: 'app-add-alert-fingerprint',
  templateUrl: './add-alert-fingerprint.component.html',
  styleUrl: './add-alert-fingerprint.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class AddAlertFingerprintComponent extends LockKeysPage {
  protected override readonly trackedAs = 'lockAddHijack';

  readonly from = input('');
  /** The ids of the duress keys that there are, joined by commas. */
  readonly totalKeyId = input('');

  /**
   * Any value but "fingerprint" means passwords.
   */
  protected readonly words = computed(
    () => DURESS_KINDS[this.from() === 'fingerprint' ? 'fingerprint' : 'password'],
  );
  protected readonly picture = computed(() => KEY_KINDS[this.words().kind].picture);
  protected readonly hasLoad = signal(false);
  protected readonly chosen = signal<LockKey | undefined>(undefined);
  /**
   * Users come first, then the keys that belong to nobody. Groups left without keys are dropped,
   * so a user whose keys of this kind are all duress keys doesn't appear.
   */
  protected readonly groups = computed(() => {
    const { kind, ofUser } = this.words();
    const unassigned = this.keysOf(kind).filter(({ lockUserName }) => lockUserName === NOBODY);
    return [
      ...this.users().map((user) => ({ name: user.lockUserName, keys: user[ofUser] })),
      { name: this.texts.get(UNASSIGNED), keys: unassigned },
    ]
      .map(({ name, keys }) => ({ name, keys: keys.filter((key) => !this.isDuressKey(key)) }))
      .filter(({ keys }) => keys.length);
  });

  protected override onEnter(): void {
    this.chosen.set(undefined);
    this.hasLoad.set(false);
    const { access } = this;
    this.ask(
      () => access.readKeys().then(() => access.readUsers()),
      () => this.hasLoad.set(true),
    );
  }

  protected nameOf(key: LockKey): string {
    return keyName(key, this.words().kind, this.texts);
  }

  protected choose(key: LockKey): void {
    // A second tap on the same key takes the choice back.
    this.chosen.update((chosen) => (chosen === key ? undefined : key));
  }

  protected onNext(): void {
    const key = this.chosen();
    if (!key) return;
    // Unassigned keys are listed but go no further than this notice.
    if (isNobodys(key)) return this.toast.showMessageToast('default_user_disable_tip');
    const user = this.users().find(({ lockUserName }) => lockUserName === key.lockUserName);
    // Looks at the user's whole set of keys, not the filtered groups: with key 1 as duress key,
    // key 2 can be chosen but is refused here.
    if (user?.[this.words().ofUser].some((other) => this.isDuressKey(other))) {
      return this.toast.showMessageToast('one_lock_user_alert');
    }
    const { id } = this.device();
    this.navigator.open('/manage/emergency-contact', {
      id,
      key_id: key.id,
      key_name: key.lockUserName,
    });
  }

  private isDuressKey({ id }: LockKey): boolean {
    // Compares whole ids, so "1" isn't found in "12,13". A key without an id never counts as a
    // duress key.
    return !!id && this.totalKeyId().split(',').includes(id);
  }
}
