/*
 * Lists a lock's users with the number of their keys by kind, and leads to a user's details or to
 * adding another. The rows are computed from the users that the base page holds, and each entry
 * reads those again, so changes made on the other pages show up on return.
 */
import { Component, computed } from '@angular/core';
import { EVENT_ID } from '../../../service/analysis.service';
import { KEY_KINDS } from '../../../service/device/lock-key-kinds';
import type { LockUser } from '../../../service/model/lock';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { ShareModule } from '../../share/share.module';
import { keysByKind } from '../lock-keys/key-names';
import { LockKeysPage } from '../lock-keys/lock-keys-page';

const MOST_USERS = 20;

/** The users of a lock, each with how many keys he has. */
@Component({
  selector: 'app-lock-users',
  templateUrl: './lock-users.component.html',
  styleUrl: './lock-users.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class LockUsersComponent extends LockKeysPage {
  /**
   * Spreading the name splits it by code points, so a leading emoji isn't cut in half as `[0]` on
   * the text would do. Kinds without keys are left out of `held`.
   */
  protected readonly rows = computed(() =>
    this.users().map((user) => ({
      user,
      initial: [...user.lockUserName][0],
      held: keysByKind(user)
        .map(([kind, keys]) => ({ name: KEY_KINDS[kind].name, count: keys.length }))
        .filter(({ count }) => count),
    })),
  );

  protected override onEnter(): void {
    this.track(EVENT_ID.PANEL_VIEW, { type: 'Lock', panel: 'userList' });
    this.load();
  }

  protected load(): void {
    // The second argument is true only while the list is empty and not known either; a known empty
    // list counts as an answer.
    this.read(() => this.access.readUsers(), !this.users().length && !this.knowsUsers());
  }

  protected addOtherUser(): void {
    // With 19 users the page for another one still opens; with 20 the message appears instead.
    if (this.users().length >= MOST_USERS)
      this.toast.showErrorToast('lock_user_length', undefined, 2500);
    else this.navigator.open('/device/lock-other-user', { deviceId: this.device().id });
  }

  protected goToUserDetail({ id: userId, lockUserName: userName }: LockUser): void {
    this.navigator.open('/device/lock-user-detail', {
      deviceId: this.device().id,
      userName,
      userId,
    });
  }
}
