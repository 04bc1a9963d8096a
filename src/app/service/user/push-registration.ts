import { Injectable, inject } from '@angular/core';
import { permissions } from '../../platform/permissions';
import { ask, isPhone } from '../../platform/phone';
import { pushPlugin } from '../../platform/push';
import { Queue } from '../../utils/queue';
import { LogService } from '../log.service';

/**
 * The phone's registration at the push service. One call after the other: the end of one login's registration
 * may take its time, and must not end the next one's.
 */
@Injectable({ providedIn: 'root' })
export class PushRegistration {
  private readonly log = inject(LogService);
  private readonly queue = new Queue();

  /** The phone's push token; none when the phone could not be registered. */
  register(): Promise<string | undefined> {
    return this.queue
      .run(() => pushPlugin.register())
      .then(
        ({ token }) => {
          // From Android 13 on, a phone shows no notification of an app that hasn't asked.
          ask(() => permissions.request({ permissions: ['notifications'] }));
          return String(token);
        },
        (error: unknown) => {
          this.log.warn('PushRegistration getXGToken -> err', error);
          return undefined;
        },
      );
  }

  /** True when messages for the account come to this phone. */
  bindAccount(account: string): Promise<boolean> {
    return this.queue
      .run(() => pushPlugin.bindAccount({ account }))
      .then(
        () => true,
        (error: unknown) => {
          this.log.warn('PushRegistration bindAccount error', error);
          return false;
        },
      );
  }

  unregister(account: string): void {
    if (!isPhone()) return;
    const tell = (work: Promise<void>) =>
      work.then(
        () => this.log.log('PushRegistration unregisterXGPush -> success'),
        (error: unknown) => this.log.warn('PushRegistration unregisterXGPush -> error', error),
      );
    void tell(this.queue.run(() => pushPlugin.deleteAccount({ account })));
    void tell(this.queue.run(() => pushPlugin.unregister({ account })));
  }
}
