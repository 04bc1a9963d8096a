import { Component, computed, input, signal, viewChild } from '@angular/core';
import { KeyTagComponent } from '../../../components/key-tag/key-tag.component';
import { EVENT_ID } from '../../../service/analysis.service';
import { KEY_KINDS, NOBODY } from '../../../service/device/lock-key-kinds';
import type { NamedUser } from '../../../service/lock/lock-access';
import { lockKey } from '../../../service/model/lock';
import { parseJson } from '../../../utils/parse-json';
import { flag, record } from '../../../utils/shape';
import { joinWords } from '../../../utils/languages';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { KeptName } from '../../share/name-saving';
import { ShareModule } from '../../share/share.module';
import { UNASSIGNED, asKind, isNobodys, keyNumber } from '../lock-keys/key-names';
import { LockKeysPage, RETURN_MS } from '../lock-keys/lock-keys-page';
import { LockUserSelectDialogComponent } from '../lock-user-select-dialog/lock-user-select-dialog.component';

/** A key without a user comes with the word for that in place of a name. */
const shownKey = record({ isDefault: flag });

/** One key: its name is saved when the field is left, its user with "Save". */
@Component({
  selector: 'app-lock-unlock-mode-detail',
  templateUrl: './lock-unlock-mode-detail.component.html',
  styleUrl: './lock-unlock-mode-detail.component.scss',
  imports: [ShareModule, SettingsFrameComponent, KeyTagComponent, LockUserSelectDialogComponent],
})
export class LockUnlockModeDetailComponent extends LockKeysPage {
  readonly type = input('');
  /** The key's record, as the list or the history shows it. */
  readonly key = input('');

  private readonly dialog = viewChild.required(LockUserSelectDialogComponent);
  protected readonly kind = computed(() => asKind(this.type()));
  protected readonly entry = computed(() => lockKey(parseJson(this.key())));
  private readonly owner = computed(() =>
    shownKey(this.entry()).isDefault || isNobodys(this.entry())
      ? undefined
      : this.entry().lockUserName,
  );
  /** Missing until a user is tapped in the dialog. */
  private readonly pick = signal<{ user?: NamedUser } | undefined>(undefined);
  private readonly chosenName = computed(() =>
    this.pick() ? this.pick()?.user?.lockUserName : this.owner(),
  );
  private readonly isSaved = signal(false);

  protected readonly picture = computed(() => KEY_KINDS[this.kind()].picture);
  protected readonly label = computed(() =>
    joinWords(
      this.texts,
      this.texts.get(KEY_KINDS[this.kind()].name),
      this.texts.get('common.alias'),
    ),
  );
  protected readonly alias = new KeptName({
    saved: () => this.entry().alias ?? '',
    fault: (alias) => {
      const isTaken = alias && this.keysOf(this.kind()).some((key) => key.alias === alias);
      return isTaken ? this.duplicateText(alias) : undefined;
    },
    save: (alias) => this.failureOf(this.nameKey(alias)),
    visit: () => this.visit,
  });
  protected readonly number = computed(() => keyNumber(this.entry(), this.kind(), this.texts));
  protected readonly canName = computed(() => !!this.access.nameKey && !!this.entry().addr);
  protected readonly userName = computed(() => this.chosenName() ?? this.texts.get(UNASSIGNED));
  protected readonly canSave = computed(
    () => !this.isSaved() && this.chosenName() !== this.owner(),
  );

  protected onEditUser(): void {
    if (this.chosenName() && !this.access.movesKeys) {
      return this.toast.showErrorToast('bind_another_not_support');
    }
    this.ask(
      () => this.access.readUsers(),
      () => this.dialog().show(this.users(), this.chosenName()),
    );
  }

  protected onSelectUser(user: NamedUser | undefined): void {
    this.pick.set({ user });
  }

  protected nextStep(): void {
    this.track(EVENT_ID.DEVICE_CONTROL, { type: 'Lock', action: 'keyUser' });
    this.ask(
      () => this.locks.isDuressKey(this.device().id, this.entry()),
      (isDuressKey) => (isDuressKey ? this.presentBindKeyConfirm() : this.bindLockKey()),
    );
  }

  private presentBindKeyConfirm(): void {
    this.toast.showAlertDialog(
      'device.lock_panel.bind_duress_alert',
      undefined,
      { text: 'confirm', handler: () => this.bindLockKey() },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private bindLockKey(): void {
    const user = this.pick()?.user;
    this.ask(
      () =>
        this.unlessDone(
          this.access.giveKey(this.entry(), this.owner() ?? NOBODY, user),
          () => this.access.readKeys(),
          () => this.ownerNow() === user?.lockUserName,
        ),
      () => {
        this.isSaved.set(true);
        this.toast.showSuccessMessageToast(user ? 'bind' : 'unbind');
        this.leadOn(this.access.listsLate ? RETURN_MS : 0);
      },
    );
  }

  /** By the lock's list; another's key is none of his. */
  private ownerNow(): string | undefined {
    const { addr } = this.entry();
    const key = this.keysOf(this.kind()).find((other) => other.addr === addr);
    return !key || isNobodys(key) ? undefined : key.lockUserName;
  }

  private async nameKey(alias: string): Promise<void> {
    await this.access.nameKey?.(this.entry(), alias);
  }

  private duplicateText(alias: string): string {
    return this.texts
      .get('device.alias_duplicate')
      .replaceAll('#typename#', this.label())
      .replace('$alias$', () => alias);
  }
}
