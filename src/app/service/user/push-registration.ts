import { Injectable, inject } from '@angular/core';
import { onConnectionChange } from '../../platform/network';
import { permissions } from '../../platform/permissions';
import { ask, isPhone } from '../../platform/phone';
import { hasPush, pushPlugin } from '../../platform/push';
import { Queue } from '../../utils/queue';
import { LogService } from '../log.service';
import { StorageService } from '../storage.service';

/** The account whose registration could not be ended. */
const LEFT = 'pushLeft';

/**
 * The phone's registration at the push service. One call after the other: the end of one login's registration
 * may take its time, and must not end the next one's.
 */
@Injectable({ providedIn: 'root' })
export class PushRegistration {
  private readonly log = inject(LogService);
  private readonly storage = inject(StorageService);
  private readonly queue = new Queue();

  /** Ends later, once there is a network, what couldn't be ended when its user signed out. */
  listen(): void {
    const end = () => void this.queue.run(() => this.endLeft());
    onConnectionChange((type) => type !== 'none' && end());
    end();
  }

  /** The phone's push token; none when the phone could not be registered. */
  register(): Promise<string | undefined> {
    return this.queue
      .run(async () => {
        await this.endLeft();
        const registration = await pushPlugin.register();
        // From here on it would end this registration.
        this.storage.removeLocalStorageItem(LEFT);
        return registration;
      })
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
    if (isPhone()) void this.queue.run(() => this.end(account));
  }

  /** A phone that was offline when its user signed out would go on getting his messages. */
  private async endLeft(): Promise<void> {
    const account = this.storage.getLocalStorageItem(LEFT);
    if (account) await this.end(account);
  }

  private async end(account: string): Promise<void> {
    const tell = (work: Promise<void>) =>
      work.then(
        () => true,
        (error: unknown) => {
          this.log.warn('PushRegistration unregisterXGPush -> error', error);
          return false;
        },
      );
    const isForgotten = await tell(pushPlugin.deleteAccount({ account }));
    const isEnded = await tell(pushPlugin.unregister({ account }));
    if (isForgotten && isEnded) this.storage.removeLocalStorageItem(LEFT);
    else if (hasPush()) this.storage.setLocalStorageItem(LEFT, account);
  }
}
