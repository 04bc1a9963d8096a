import { Directive, inject } from '@angular/core';
import { catchError, from, map, of } from 'rxjs';
import { codeOf } from '../../../platform/phone';
import { tuya } from '../../../platform/tuya';
import { EVENT_ID } from '../../../service/analysis.service';
import { type TempKeyRecord, temporaryPassword } from '../../../service/model/temporary-password';
import { TextService } from '../../../service/text.service';
import type { Sent } from '../../../service/writes/records';
import { givenList } from '../../../utils/shape';
import { LockSettingsPage } from '../../manage/lock-settings/lock-settings-page';

/** The platform's word as the cloud's would be, its name for a refusal as `message`. Without the internet there is none. */
export const answered = (call: Promise<unknown>): Sent =>
  from(call).pipe(
    map(() => ({ code: 200, body: undefined })),
    catchError((failure: unknown) => {
      const message = String(codeOf(failure));
      return of(message === 'network_error' ? null : { code: 0, message, body: undefined });
    }),
  );

/** A page about the temporary passwords of a lock. */
@Directive()
export abstract class PasswordsPage extends LockSettingsPage {
  protected readonly texts = inject(TextService);

  protected async passwordsOnPlatform(): Promise<TempKeyRecord[]> {
    const { list } = await tuya.getTempPasswords(this.lock);
    const passwords = givenList(temporaryPassword)(list);
    // To tell none is not to say that none opens the door.
    if (!passwords) throw new Error('The platform has told no list');
    return passwords;
  }

  /** The text of "errors" for what the platform calls its refusal, if there is one. */
  protected platformError(message?: string): string | undefined {
    return this.texts.find(`errors.${message}`) && message;
  }

  protected trackAction(action: string, type = 'Lock'): void {
    this.track(EVENT_ID.DEVICE_CONTROL, { type, action });
  }
}
