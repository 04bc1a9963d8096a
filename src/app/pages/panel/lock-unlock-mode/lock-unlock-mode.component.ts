/*
 * Counts a lock's keys by kind, leads to the list of a kind, and lets the user have the lock
 * report its keys anew. The counts are computed from the keys that the base page holds, and both
 * `onEnter` and `syncKey` end in `syncLockUnlockModeList`, which refreshes them. `syncKey` can
 * only send the command and wait a fixed time before it reads, with its button disabled meanwhile.
 */
import { Component, computed, signal } from '@angular/core';
import { share } from 'rxjs';
import { KeyTagComponent } from '../../../components/key-tag/key-tag.component';
import { EVENT_ID } from '../../../service/analysis.service';
import type { RoadError } from '../../../service/cmd/confirm-command.service';
import { KEY_KINDS } from '../../../service/device/lock-key-kinds';
import type { LockKeyKind } from '../../../service/model/lock';
import { lockPayload } from '../../../service/lock/lock-payload';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { ShareModule } from '../../share/share.module';
import { LockKeysPage } from '../lock-keys/lock-keys-page';

/** The time that a lock gets to tell the cloud its keys. */
const UPDATE_MS = 10_000;

const EVERY_LOCK: readonly LockKeyKind[] = ['finger_print', 'password', 'room_card'];
/** What some types read besides. */
const FURTHER_KINDS: Partial<Record<string, readonly LockKeyKind[]>> = {
  Lock_K241: ['face_id'],
  Lock_K481: ['face_id'],
  Lock_K591: ['face_id', 'hand'],
  Lock_K241N_K251H_K265H: ['face_id'],
  Lock_K241NP_K251P_K265P: ['face_id'],
};

/** How many keys of each kind a lock has. */
@Component({
  selector: 'app-lock-unlock-mode',
  templateUrl: './lock-unlock-mode.component.html',
  styleUrl: './lock-unlock-mode.component.scss',
  imports: [ShareModule, SettingsFrameComponent, KeyTagComponent],
})
export class LockUnlockModeComponent extends LockKeysPage {
  private isFirstVisit = true;

  protected readonly updateEnable = signal(true);
  /**
   * The common kinds come first, then those of the lock's type; a type without an entry gets the
   * three common ones. A dash stands for a count until the keys are known, since 0 would claim
   * that there are none.
   */
  protected readonly kinds = computed(() =>
    [...EVERY_LOCK, ...(FURTHER_KINDS[this.device().type] ?? [])].map((type) => ({
      ...KEY_KINDS[type],
      type,
      count: this.knowsKeys() ? this.keysOf(type).length : '–',
    })),
  );

  protected override onEnter(): void {
    if (this.isFirstVisit) this.track(EVENT_ID.PANEL_VIEW, { type: 'Lock', panel: 'keyList' });
    // The flag is read here once more, so it may be cleared only afterwards: the first entry reads
    // with a notice, later ones without.
    this.syncLockUnlockModeList(this.isFirstVisit);
    this.isFirstVisit = false;
    // Enabled on entering, whatever state an earlier `syncKey` left the button in.
    this.updateEnable.set(true);
  }

  protected toPage(type: LockKeyKind): void {
    this.navigator.open('/device/lock-unlock-mode-list', { deviceId: this.device().id, type });
  }

  /** The lock doesn't answer: it tells the cloud by a way of its own. */
  protected syncKey(): void {
    if (this.discover.isDeviceOffline(this.device())) return;
    const { id } = this.device();
    this.updateEnable.set(false);
    // Success means only that the command was sent. The button comes back after 10 seconds
    // together with a new read; after an error it comes back at once, without a read.
    const next = () =>
      this.visit.after(UPDATE_MS, () => {
        this.updateEnable.set(true);
        this.syncLockUnlockModeList();
      });
    const error = (road: RoadError) => {
      this.updateEnable.set(true);
      this.toast.showErrorToast(road);
    };
    const send = () => this.api.syncKey(id, lockPayload(id, { seq: 0 }));
    this.visit.add(this.commands.leave(send).subscribe({ next, error }));
  }

  /** Later reads go on behind the list of a kind, which shows what they bring. */
  private syncLockUnlockModeList(withNotice = false): void {
    // Without `resetOnRefCountZero: false`, the end of the last subscription would cancel the
    // reads, and leaving the page would cut them off.
    const reads = this.readKeys(this.access.reads.onVisit).pipe(
      share({ resetOnRefCountZero: false }),
    );
    const heard = withNotice ? this.toast.waitFor(reads, { canLeave: true }) : reads;
    // A failure arrives here as an emitted value and not as an error of the stream; an empty value
    // means there is nothing to tell.
    this.visit.add(heard.subscribe((failure) => failure && this.tell(failure)));
  }
}
