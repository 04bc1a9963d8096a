/*
 * Shows a lock's keys of one kind and keeps them current while other pages lie on top. The `type`
 * input picks the kind; title and groups are computed from it and from the keys that the base page
 * holds, so a read that brings new keys changes the view by itself. Reads start on entering,
 * through `load` and after a "keyAdded" event, and `addKey` leaves a mark for the next `onEnter`.
 */
import { Component, DestroyRef, computed, inject, input } from '@angular/core';
import { KEY_KINDS } from '../../../service/device/lock-key-kinds';
import { EventBusService } from '../../../service/event/event-bus.service';
import { quietly } from '../../../service/lock/lock-access';
import type { LockKey } from '../../../service/model/lock';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { ShareModule } from '../../share/share.module';
import { UNASSIGNED, asKind, isNobodys, keyName, keyNumber } from '../lock-keys/key-names';
import { LockKeysPage } from '../lock-keys/lock-keys-page';

/** A new key takes its time from the lock to the cloud. */
const LISTED_AFTER_MS = 5000;
const ADMINISTRATORS_FACE = KEY_KINDS.face_id.source[1];

/** A lock's keys of one kind: those of its users, then those of nobody. */
@Component({
  selector: 'app-lock-unlock-mode-list',
  templateUrl: './lock-unlock-mode-list.component.html',
  styleUrl: './lock-unlock-mode-list.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class LockUnlockModeListComponent extends LockKeysPage {
  /**
   * Set when the page for adding opens and cleared at the next entry, so one trip causes at most
   * one quiet read.
   */
  private wasAdding = false;

  readonly type = input('');

  private readonly kind = computed(() => asKind(this.type()));
  protected readonly title = computed(() => KEY_KINDS[this.kind()].name);
  protected readonly groups = computed(() => {
    const keys = this.keysOf(this.kind()).map((key) => ({
      ...key,
      alias: keyName(key, this.kind(), this.texts),
      isDefault: isNobodys(key),
      lockUserName: isNobodys(key) ? this.texts.get(UNASSIGNED) : key.lockUserName,
    }));
    // An empty group goes with its title: three keys of users and none of nobody give a single
    // group without a heading.
    return [
      { title: '', keys: keys.filter(({ isDefault }) => !isDefault) },
      { title: UNASSIGNED, keys: keys.filter(({ isDefault }) => isDefault) },
    ].filter(({ keys }) => keys.length);
  });

  constructor() {
    super();
    // It comes while the enrolment covers this page, and the reads serve the other pages, too.
    const stopListening = inject(EventBusService).subscribe('keyAdded', () =>
      this.readKeys(this.access.reads.afterLearning, LISTED_AFTER_MS).subscribe(),
    );
    // The listener outlives a leave of the page and ends with the component; otherwise it would go
    // on reading for a destroyed page.
    inject(DestroyRef).onDestroy(stopListening);
  }

  /**
   * While no keys are known, `load` fetches them all the same, so a return from adding needs its
   * own read only when a list is already there.
   */
  protected override onEnter(): void {
    if (!this.knowsKeys()) this.load();
    // No word comes of a key that was added on the lock's own keypad.
    else if (this.wasAdding) void quietly(this.access.readKeys());
    this.wasAdding = false;
  }

  protected load(): void {
    this.read(() => this.access.readKeys(), !this.knowsKeys());
  }

  protected getKeyId(key: LockKey): string {
    return keyNumber(key, this.kind(), this.texts);
  }

  protected isAdministrators({ flag_admin, source }: LockKey): boolean {
    // Either mark is enough. The flag is compared as text, so a number 1 would not count.
    return flag_admin === '1' || source === ADMINISTRATORS_FACE;
  }

  protected toDetailPage(key: LockKey): void {
    const deviceId = this.device().id;
    this.navigator.open('/device/lock-unlock-mode-detail', { deviceId, type: this.kind(), key });
  }

  protected addKey(): void {
    this.wasAdding = true;
    this.navigator.open('/device/add-key-guide', { type: this.kind(), deviceId: this.device().id });
  }
}
