import { Injectable, inject } from '@angular/core';
import { firstValueFrom, from, timeout } from 'rxjs';
import { onConnectionChange } from '../../platform/network';
import { isMissing } from '../../platform/phone';
import { type TuyaPlugin, tuya } from '../../platform/tuya';
import { LogService } from '../log.service';
import { StorageService } from '../storage.service';

type Account = Parameters<TuyaPlugin['login']>[0];

/** The phone could not be signed out. */
const LEFT = 'tuyaLeft';
/** So long the next call waits for an end of the one before. */
const PATIENCE_MS = 5_000;

/**
 * The phone's one login to the Tuya platform. While it lasts, that account's doors ring here and can be opened.
 * One call after the other: a login that ended after the sign-out would outlast it.
 */
@Injectable({ providedIn: 'root' })
export class LockPlatformLogin {
  private readonly log = inject(LogService);
  private readonly storage = inject(StorageService);
  private last: Promise<unknown> = Promise.resolve();
  /** Unknown in a run that has neither signed in nor out yet. */
  private isWanted?: boolean;
  private signOuts = 0;

  /** Ends later, once there is a network, a login that couldn't be ended in its time. */
  listen(): void {
    const isLeft = () => !!this.storage.getLocalStorageItem(LEFT);
    const end = () => void this.inTurn(async () => isLeft() && this.logout());
    onConnectionChange((type) => type !== 'none' && end());
    end();
  }

  /** The platform's id of the home; none when the phone was signed out meanwhile. */
  async signIn(account: Account): Promise<string | undefined> {
    this.isWanted = true;
    const signedIn = await this.inTurn(() => this.login(account));
    return this.isWanted ? signedIn?.homeId : undefined;
  }

  /** Has the notices of the account's locks sent to this phone, if it is signed in. */
  bindPush(token: string): void {
    this.inTurn(async () => this.isWanted && tuya.bindPush({ token })).catch((error: unknown) =>
      this.log.warn('LockPlatformLogin bindPush', error),
    );
  }

  signOut(): void {
    this.isWanted = false;
    void this.inTurn(() => this.logout());
  }

  private async login(account: Account): Promise<{ homeId: string } | undefined> {
    if (!this.isWanted) return undefined;
    const { signOuts } = this;
    const signedIn = await tuya.login(account);
    this.storage.removeLocalStorageItem(LEFT);
    // It took so long that the sign-out has gone past it.
    if (!this.isWanted && signOuts !== this.signOuts) this.signOut();
    return signedIn;
  }

  private async logout(): Promise<void> {
    this.signOuts++;
    try {
      await inTime(tuya.logout());
      this.storage.removeLocalStorageItem(LEFT);
    } catch (error) {
      this.log.warn('LockPlatformLogin logout', error);
      if (!isMissing(error)) this.storage.setLocalStorageItem(LEFT, '1');
    }
  }

  private inTurn<T>(call: () => Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      this.last = this.last.then(() => {
        const answer = call();
        answer.then(resolve, reject);
        return inTime(answer).catch(() => undefined);
      });
    });
  }
}

const inTime = <T>(answer: Promise<T>): Promise<T> =>
  firstValueFrom(from(answer).pipe(timeout(PATIENCE_MS)));
