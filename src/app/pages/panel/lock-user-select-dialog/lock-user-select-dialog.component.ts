/*
 * Lets the user mark one user of a lock, or nobody, in a dialog at the bottom of the screen. The
 * owner opens it with `show`, which sets the list and the mark anew, and hears of each change
 * through `selectedUser`. Closing only hides the dialog, since the last tap has already told the
 * choice.
 */
import { ChangeDetectionStrategy, Component, output, signal } from '@angular/core';
import type { NamedUser } from '../../../service/lock/lock-access';
import { ShareModule } from '../../share/share.module';

/** The users of a lock, of whom one or none is marked. It stays open until it is closed. */
@Component({
  selector: 'app-lock-user-select-dialog',
  template: `
    <base-dialog position="bottom" [(visible)]="visible">
      <h2 class="dialog-header">{{ 'device.lock_panel.door_lock_users' | translate }}</h2>
      <div class="users">
        @for (user of users(); track $index) {
          <label class="row">
            <span class="row-label">{{ user.lockUserName }}</span>
            <input type="checkbox" [checked]="user === marked()" (change)="onCheckUser(user)" />
          </label>
        }
      </div>
      <div class="dialog-footer footer-single">
        <button type="button" (click)="hide()">{{ 'confirm' | translate }}</button>
      </div>
    </base-dialog>
  `,
  styles: `
    .users {
      min-height: 56px;
      max-height: 450px;
      overflow-y: auto;
    }
    .row {
      padding-inline: var(--space-6);
      font-size: calc(17 * var(--pt));
    }
    .dialog-footer {
      margin: 0;
    }
  `,
  imports: [ShareModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LockUserSelectDialogComponent {
  /** After each tap: who is marked now, if anybody. */
  readonly selectedUser = output<NamedUser | undefined>();

  protected readonly visible = signal(false);
  protected readonly users = signal<readonly NamedUser[]>([]);
  /**
   * Holds one of the objects in `users`, not a copy, because the template compares by identity to
   * tick a box.
   */
  protected readonly marked = signal<NamedUser | undefined>(undefined);

  show(users: readonly NamedUser[], markedName?: string): void {
    this.users.set(users);
    // The first user of that name is marked; an unknown or absent name leaves nobody marked.
    this.marked.set(users.find(({ lockUserName }) => lockUserName === markedName));
    this.visible.set(true);
  }

  hide(): void {
    this.visible.set(false);
  }

  protected onCheckUser(user: NamedUser): void {
    // The boxes act as a single choice that can be undone: with Ann marked, a tap on Ben moves the
    // mark to Ben, and a second tap on Ben emits undefined.
    this.marked.update((marked) => (marked === user ? undefined : user));
    this.selectedUser.emit(this.marked());
  }
}
