import { Directive, inject } from '@angular/core';
import { tuya } from '../../../platform/tuya';
import { EVENT_ID } from '../../../service/analysis.service';
import { type TempKeyRecord, temporaryPassword } from '../../../service/model/temporary-password';
import { TextService } from '../../../service/text.service';
import { list } from '../../../utils/shape';
import { LockSettingsPage } from '../../manage/lock-settings/lock-settings-page';

/** A page about the temporary passwords of a lock. */
@Directive()
export abstract class PasswordsPage extends LockSettingsPage {
  protected readonly texts = inject(TextService);

  protected async passwordsOnPlatform(): Promise<TempKeyRecord[]> {
    return list(temporaryPassword)((await tuya.getTempPasswords(this.lock)).list);
  }

  protected trackAction(action: string, type = 'Lock'): void {
    this.track(EVENT_ID.DEVICE_CONTROL, { type, action });
  }
}
