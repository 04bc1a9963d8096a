import { Directive, inject } from '@angular/core';
import { CommonService } from '../../../service/common.service';
import { NOBODY } from '../../../service/device/lock-key-kinds';
import { LockKeysPage } from './lock-keys-page';

export const ILLEGAL = 'input_error';

/** A page on which a user of a lock gets his name. */
@Directive()
export abstract class UserNamePage extends LockKeysPage {
  private readonly common = inject(CommonService);

  /** What is wrong with a trimmed new name, as a text of "errors". */
  protected faultOf(name: string): string | undefined {
    if (!this.common.inputLegal(name)) return ILLEGAL;
    if (!name) return 'user_name_invalid';
    if (!this.common.nameLengthLegal(name, 'username')) return 'user_name_length';
    if (name.toLowerCase() === NOBODY) return 'default_user_name';
    const isTaken = this.users().some(({ lockUserName }) => lockUserName === name);
    return isTaken ? 'lock_user_name_repeat' : undefined;
  }
}
