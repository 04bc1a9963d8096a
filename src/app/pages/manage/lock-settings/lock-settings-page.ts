import { Directive, computed, inject } from '@angular/core';
import { from, tap } from 'rxjs';
import { codeOf } from '../../../platform/phone';
import { HttpApiService } from '../../../service/api/http-api.service';
import type { ConfirmedCommand } from '../../../service/cmd/confirm-command.service';
import { isTuyaLock } from '../../../service/device/type-lists';
import { lockPayload } from '../../../service/lock/lock-payload';
import { SettingsPage } from '../settings-frame/settings-page';

interface PlatformCall<T> extends Pick<ConfirmedCommand<T>, 'ms' | 'ifLeft'> {
  done(answer: T): void;
  /** Tells the user. The code is the platform's own, or "timeout". */
  failed(code: string): void;
}

/** A page of one lock, which is reached through the cloud, or through the platform that it is built on. */
@Directive()
export abstract class LockSettingsPage extends SettingsPage {
  protected readonly cloud = inject(HttpApiService);
  protected readonly isOnPlatform = computed(() => isTuyaLock(this.device().type));

  /** How its platform names the lock. */
  protected get lock(): { iotId: string } {
    return { iotId: this.device().iotId ?? '' };
  }

  /** What the lock wants in each command, around these fields. */
  protected lockCommand(fields: object = {}): object {
    const { id } = this.device();
    return lockPayload(id, { ...fields, seq: 0 });
  }

  /** Waits for the platform as for a device: under the notice, for a limited time, while the page is shown. */
  protected askPlatform<T>(answer: Promise<T>, { failed, ...call }: PlatformCall<T>): void {
    let code = 'timeout';
    const keepCode = (failure: unknown) => (code = String(codeOf(failure) ?? 'network_error'));
    this.commands.confirm(this.visit, {
      ...call,
      effect: from(answer).pipe(tap({ error: keepCode })),
      error: () => failed(code),
    });
  }
}
