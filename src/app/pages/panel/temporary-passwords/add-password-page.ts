import { Directive, computed, inject, signal } from '@angular/core';
import type { TextCode } from '../../../service/custom-toast.service';
import type { TempKeyRecord } from '../../../service/model/temporary-password';
import type { Records, Sent } from '../../../service/writes/records';
import { type Failure, within } from '../../../service/writes/settle';
import { Writes } from '../../../service/writes/writes';
import { UnsavedWork } from '../../share/unsaved-work';
import { defaultName } from './codes';
import { PasswordsPage } from './passwords-page';

/** A password as its created page shows it. */
export type Code = Record<'passwordName' | 'password' | 'expireTime', string>;

const FAULTS: Partial<Record<Failure, TextCode>> = {
  refused: 2007,
  undone: 2007,
  taken: 'temp_password_name_duplicate',
};

const LOOK_MS = 4000;

interface NamedCode {
  id: string;
  lock: string;
  name: string;
}

/** What the pages that add a password do alike: they name it, and hand it to the page that shows it. */
@Directive()
export abstract class AddPasswordPage extends PasswordsPage {
  private readonly passwords = signal<readonly TempKeyRecord[]>([]);
  private readonly names = computed(() => this.passwords().map((it) => it.alias_temp_pwd));

  /** Nothing until the user has touched the field. */
  readonly typedName = signal<string | undefined>(undefined);
  /** Of the one that is being made: the list that tells of it would propose another. */
  private readonly madeName = signal<string | undefined>(undefined);
  readonly passwordName = computed(
    () =>
      this.typedName() ??
      this.madeName() ??
      defaultName(this.texts.get('device.lock_panel.temporary_password'), this.names()),
  );
  /** It was made, and is about to be shown. */
  readonly isMade = signal(false);
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => this.typed() !== this.used,
    save: () => this.ensure(),
  });
  private readonly writes = inject(Writes);
  /** The input of which a password was made. */
  private used = '';
  /** What has left last: no list tells the digits. */
  private sent?: Code;

  override onBack(): void {
    this.unsaved.leave(() => super.onBack());
  }

  ensure(): void {
    const fault = this.fault();
    if (fault) this.toast.showErrorToast(fault, undefined, 2500);
    else this.add(this.passwordName());
  }

  protected abstract add(name: string): void;

  /**
   * Has the password made, once however often it is tapped.
   * @param done gets what the lock has then, which may be what an earlier tap has sent; it doesn't run once
   * the user has been told why not, unless the password shows after all, nor when he has left
   */
  protected async make<Made extends Code>(
    made: Made,
    request: () => Sent,
    done: (made: Made) => void,
  ): Promise<void> {
    const codes: Records<NamedCode> = {
      kind: 'lock-code',
      list: () => this.passwords().map(({ id, alias_temp_pwd }) => this.named(alias_temp_pwd, id)),
      renew: () => this.readPasswords(),
      // A lost one would else be found in another phone's, whose digits are others.
      hasUniqueNames: true,
      add: () => {
        this.sent = made;
        return request();
      },
    };
    const finish = () => {
      if (this.sent) done(this.sent as Made);
      // Another page has made it, and has shown its digits or lost them.
      else this.toast.showErrorToast('temp_password_name_duplicate');
    };
    this.madeName.set(made.passwordName);
    const stored = await this.writes.add(this.visit, codes, this.named(made.passwordName), {
      draft: this,
      errors: (failure, _, message) => this.refusedAs?.(message) ?? FAULTS[failure],
      late: finish,
    });
    if (stored) finish();
    else this.madeName.set(undefined);
  }

  protected override onEnter(): void {
    this.isMade.set(false);
    this.madeName.set(undefined);
    // Without the list, a password can be made all the same.
    if (this.isOnPlatform()) void this.readPasswords();
    else this.passwords.set(this.home.getLockTempKeys(this.device().id));
  }

  /** A better text than the usual one for a refusal. */
  protected refusedAs?(message?: string): TextCode | undefined;

  /** All that the user has put in by hand. */
  protected typed(): string {
    return this.typedName() ?? '';
  }

  /** What is wrong with the input, as a text of "errors". */
  protected fault(): string | undefined {
    if (!this.passwordName()) return 'temp_password_name_invalid';
    const isOwn = this.writes.isTried(this, this.named(this.passwordName()));
    const isTaken = !isOwn && this.names().includes(this.passwordName());
    return isTaken ? 'temp_password_name_duplicate' : undefined;
  }

  protected showCreated({ passwordName, password, expireTime }: Code, notice = 'add'): void {
    this.isMade.set(true);
    this.used = this.typed();
    this.toast.showSuccessMessageToast(notice);
    const made = { deviceId: this.device().id, passwordName, password, expireTime };
    this.leadOn(1000, () => this.navigator.open('/device/add-password-success', made));
  }

  /** The lock's list, read just now, lacks it. */
  protected async isUnlisted({ passwordName }: Code): Promise<boolean> {
    const isRead = await within(this.readPasswords(), LOOK_MS);
    return !!isRead && !this.names().includes(passwordName);
  }

  private named(name: string, id = ''): NamedCode {
    return { id, lock: this.device().id, name };
  }

  private async readPasswords(): Promise<boolean> {
    const { id } = this.device();
    const passwords = this.isOnPlatform()
      ? await this.passwordsOnPlatform().catch(() => undefined)
      : await new Promise<TempKeyRecord[] | undefined>((tell) =>
          this.home.syncTempLockKeysFromCloud(
            id,
            this.homeId,
            () => tell(this.home.getLockTempKeys(id)),
            () => tell(undefined),
          ),
        );
    if (passwords) this.passwords.set(passwords);
    return !!passwords;
  }
}
