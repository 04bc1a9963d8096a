/*
 * Shows a user of a lock with his keys, renames him and deletes him. The inputs name the user,
 * `currUser` finds him in the list of users, and the rows of keys follow from that, so reading the
 * users again refreshes the page. A rename compares its outcome with a fresh list instead of
 * relying on the command's answer alone. Deleting waits for a running rename, reads the users
 * again, and is refused while he has keys at a lock.
 */
import { Component, computed, input, signal, viewChild } from '@angular/core';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { KeyTagComponent } from '../../../components/key-tag/key-tag.component';
import type { TextCode } from '../../../service/custom-toast.service';
import { KEY_KINDS } from '../../../service/device/lock-key-kinds';
import { joinWords } from '../../../utils/languages';
import { delHeaderText } from '../../share/delete-question';
import { KeptName } from '../../share/name-saving';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { ShareModule } from '../../share/share.module';
import { keyName, keysByKind } from '../lock-keys/key-names';
import { RETURN_MS } from '../lock-keys/lock-keys-page';
import { UserNamePage } from '../lock-keys/user-name-page';

/** One user of a lock with his keys. His name is saved when its field is left. */
@Component({
  selector: 'app-lock-user-detail',
  templateUrl: './lock-user-detail.component.html',
  styleUrl: '../lock-keys/user-tag.scss',
  imports: [ShareModule, SettingsFrameComponent, ChoiceSheetComponent, KeyTagComponent],
})
export class LockUserDetailComponent extends UserNamePage {
  readonly userName = input('');
  readonly userId = input('');

  /**
   * The latest rename, kept so that `keysLeftAt` can wait for it; undefined until a name is first
   * saved.
   */
  private renaming?: Promise<unknown>;
  private readonly sheet = viewChild.required(ChoiceSheetComponent);
  /**
   * The field's rules and the saving come from this page as functions, so `visit` is looked up at
   * the time of use and not when the page is built.
   */
  protected readonly name = new KeptName({
    saved: this.userName,
    fault: (name) => this.faultOf(name),
    save: (name, before) => (this.renaming = this.rename(name, before)),
    visit: () => this.visit,
  });
  /** The name that the lock knows, whatever stands in the field. */
  private readonly savedName = this.name.saved;
  /** By his id first: after a new name, the list has the old one for a moment. */
  private readonly currUser = computed(
    () =>
      this.users().find(({ id }) => id && id === this.userId()) ??
      this.users().find(({ lockUserName }) => lockUserName === this.savedName()),
  );

  protected readonly isDeleted = signal(false);
  /**
   * One row for each key: two keys of one kind and one of another give three rows. Without a
   * matching user there are none.
   */
  protected readonly keys = computed(() => {
    const { texts } = this;
    const user = this.currUser();
    return (user ? keysByKind(user) : []).flatMap(([kind, keys]) => {
      const { name, picture } = KEY_KINDS[kind];
      const use = joinWords(texts, texts.get('device.lock_panel.unlock'), texts.get(name));
      return keys.map((key) => ({ name: keyName(key, kind, texts), use, picture }));
    });
  });

  /** Whatever the answer was, a fresh list says whether he is called so, or was deleted on another phone. */
  private async rename(name: string, before: string): Promise<TextCode | undefined> {
    // Resolves to undefined when there is nothing to tell, otherwise to the code of a text. If the
    // list can't be read, the command's own result has to do. If the user is listed under the new
    // name, the rename counts as done even when the command failed. If neither he nor the new name
    // is found, the result is "gone".
    const { access } = this;
    const renamed = access.renameUser({ id: this.userId(), lockUserName: before }, name);
    const failure = await this.failureOf(renamed);
    if (await this.failureOf(access.readUsers())) return failure;
    const byName = (one: string) => this.users().find(({ lockUserName }) => lockUserName === one);
    const own = this.users().find(({ id }) => id === this.userId()) ?? byName(before);
    if (own) return own.lockUserName === name ? undefined : failure;
    return byName(name) ? failure : 'gone';
  }

  protected onShowAction(): void {
    const choices = [{ value: 'delete', label: this.naming('device.lock_panel.delete_lock_user') }];
    this.sheet().show(
      { title: 'device.lock_panel.door_lock_users', choices, hasCancel: true },
      () => this.deleteUser(),
    );
  }

  private deleteUser(): void {
    this.toast.showAlertDialog(
      delHeaderText(this.savedName(), this.texts),
      undefined,
      {
        text: 'confirm',
        // Asked only after the confirmation, so the check for keys uses a list as fresh as
        // possible. Its result decides in `onDeleteUser` between a refusal and the deletion.
        handler: () =>
          this.ask(
            () => this.keysLeftAt(),
            (lock) => this.onDeleteUser(lock),
          ),
      },
      { text: 'cancel', role: 'cancel' },
    );
  }

  /** Somebody may have given him keys since, and a new name may still be on its way. */
  private async keysLeftAt(): Promise<string | undefined> {
    // The order matters: once the rename has ended, the list that is read next can hold the new
    // name, and `savedName` is settled for the search in `currUser`.
    await this.renaming;
    await this.access.readUsers();
    const user = this.currUser();
    // Undefined for a user who is no longer listed, which `onDeleteUser` treats like a user
    // without keys.
    return user && this.access.keysLeftAt(user);
  }

  /**
   * The argument is the id of a lock at which he still has keys. This lock and another one get
   * different words.
   */
  private onDeleteUser(keysLeftAt?: string): void {
    if (keysLeftAt) {
      const isHere = keysLeftAt === this.deviceId();
      const words = `device.lock_panel.${isHere ? 'cant_delete_msg' : 'keys_at_other_lock'}`;
      const lock = this.home.getDeviceById(keysLeftAt)?.name ?? '';
      // Splitting and joining replaces each "$" and takes the lock's name literally: "at $" with a
      // lock called "Attic" becomes "at Attic". An unknown lock leaves the place empty.
      return this.toast.showAlertDialog(
        this.naming('room_detail.cant_delete'),
        this.texts.get(words).split('$').join(lock),
        { text: 'room_detail.confirm' },
      );
    }
    const onDeleted = () => {
      this.isDeleted.set(true);
      this.toast.showSuccessMessageToast('delete');
      this.leadOn(RETURN_MS);
    };
    // The second function reads the users again, and the third judges by that list: without a
    // `currUser` he is gone, whatever the command answered.
    this.ask(
      () =>
        this.unlessDone(
          this.access.deleteUser({ id: this.userId(), lockUserName: this.savedName() }),
          () => this.access.readUsers(),
          () => !this.currUser(),
        ),
      onDeleted,
      'delete',
    );
  }

  /**
   * Puts the saved name in quotation marks beside the words, so half-typed text in the field
   * doesn't get into questions and titles.
   */
  private naming(words: string): string {
    return joinWords(this.texts, this.texts.get(words), `“${this.savedName()}”`);
  }
}
