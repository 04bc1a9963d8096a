import { Directive, inject, signal } from '@angular/core';
import { CommonService } from '../../../service/common.service';
import { NOBODY } from '../../../service/device/lock-key-kinds';
import { LockKeysPage } from './lock-keys-page';

/** A page on which a user of a lock gets his name. */
@Directive()
export abstract class UserNamePage extends LockKeysPage {
  private readonly common = inject(CommonService);

  protected readonly showNameError = signal(false);

  protected isTextLegal(text: string): boolean {
    this.showNameError.set(!this.common.inputLegal(text));
    return !this.showNameError();
  }

  /**
   * The name in the field, trimmed, if it is new and may be given; else the user has been told why not.
   * @param own the name that the user has now
   */
  protected newNameIn(field: HTMLInputElement, own?: string): string | undefined {
    const name = (field.value = field.value.trim());
    if (!this.isTextLegal(name) || name === own) return undefined;
    const fault = this.faultOf(name);
    if (!fault) return name;
    this.toast.showErrorToast(fault);
    return undefined;
  }

  private faultOf(name: string): string | undefined {
    if (!name) return 'user_name_invalid';
    if (!this.common.nameLengthLegal(name, 'username')) return 'user_name_length';
    if (name.toLowerCase() === NOBODY) return 'default_user_name';
    const isTaken = this.users().some(({ lockUserName }) => lockUserName === name);
    return isTaken ? 'lock_user_name_repeat' : undefined;
  }
}
