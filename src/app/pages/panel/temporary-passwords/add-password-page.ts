import { Directive, computed, signal } from '@angular/core';
import type { TempKeyRecord } from '../../../service/model/temporary-password';
import { defaultName } from './codes';
import { PasswordsPage } from './passwords-page';

/** What the pages that add a password do alike: they name it, and hand it to the page that shows it. */
@Directive()
export abstract class AddPasswordPage extends PasswordsPage {
  private readonly passwords = signal<readonly TempKeyRecord[]>([]);
  private readonly names = computed(() => this.passwords().map((it) => it.alias_temp_pwd));

  /** Nothing until the user has touched the field. */
  readonly typedName = signal<string | undefined>(undefined);
  readonly passwordName = computed(
    () =>
      this.typedName() ??
      defaultName(this.texts.get('device.lock_panel.temporary_password'), this.names()),
  );
  /** It was made, and is about to be shown. */
  readonly isMade = signal(false);

  ensure(): void {
    const fault = this.fault();
    if (fault) this.toast.showErrorToast(fault, undefined, 2500);
    else this.add(this.passwordName());
  }

  protected abstract add(name: string): void;

  protected override onEnter(): void {
    const { visit } = this;
    this.isMade.set(false);
    if (!this.isOnPlatform())
      return this.passwords.set(this.home.getLockTempKeys(this.device().id));
    // Without the list, a password can be made all the same.
    this.passwordsOnPlatform().then(
      (passwords) => visit.closed || this.passwords.set(passwords),
      () => undefined,
    );
  }

  /** What is wrong with the input, as a text of "errors". */
  protected fault(): string | undefined {
    if (!this.passwordName()) return 'temp_password_name_invalid';
    return this.names().includes(this.passwordName()) ? 'temp_password_name_duplicate' : undefined;
  }

  protected showCreated(
    {
      passwordName,
      password,
      expireTime,
    }: Record<'passwordName' | 'password' | 'expireTime', string>,
    notice = 'add',
  ): void {
    this.isMade.set(true);
    this.toast.showSuccessMessageToast(notice);
    const made = { deviceId: this.device().id, passwordName, password, expireTime };
    this.visit.after(1000, () => this.navigator.open('/device/add-password-success', made));
  }
}
