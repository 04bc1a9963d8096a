import { Injectable, inject } from '@angular/core';
import { type Observable, defer, firstValueFrom } from 'rxjs';
import { Queue } from '../../utils/queue';
import { HttpApiService } from '../api/http-api.service';
import { LogService } from '../log.service';
import type { Result } from '../model/result';
import type { UserSettings } from '../model/user-settings';
import type { SettingsChange } from './settings-changes';
import { SignOut } from './sign-out';
import { UserInfoService } from './user-info.service';

/**
 * Keeps the account's settings the same here and in the cloud, which only knows the document as a whole.
 * Reads and saves therefore wait for each other, and a change is made on what the one before has left.
 */
@Injectable({ providedIn: 'root' })
export class SettingsMirror {
  private readonly api = inject(HttpApiService);
  private readonly userInfo = inject(UserInfoService);
  private readonly signOut = inject(SignOut);
  private readonly log = inject(LogService);
  private readonly queue = new Queue();

  /** Takes over the cloud's document. A refused or failed read calls nobody. */
  read(onDone?: (settings: UserSettings) => void, onError?: (error: unknown) => void): void {
    const login = this.signOut.login;
    this.queue
      .run(() => this.fetch(login))
      .then(
        (settings) => settings && onDone?.(settings),
        (error: unknown) => {
          this.log.warn('UserService initUserInfo', error);
          onError?.(error);
        },
      );
  }

  /** Sends the change when somebody subscribes. It shows here once the cloud has accepted it. */
  save(change: SettingsChange): Observable<Result | null> {
    const login = this.signOut.login;
    return defer(() => this.queue.run(() => this.send(change, login).catch(() => null)));
  }

  private async send(change: SettingsChange, login: number): Promise<Result | null> {
    // Whoever saves without having read would wipe out all that the cloud holds.
    if (!this.userInfo.hasUserSetting() && !(await this.fetch(login))) return null;
    if (login !== this.signOut.login) return null;
    const reply = await firstValueFrom(
      this.api.setRawDataService({ info: change(this.userInfo.getUserSetting()) }),
    );
    if (reply?.code === 200 && login === this.signOut.login) {
      // Once more, since a deleted device may have left the favourites in the meantime.
      this.userInfo.setUserSetting(change(this.userInfo.getUserSetting()));
    }
    return reply;
  }

  private async fetch(login: number): Promise<UserSettings | null> {
    const reply = await firstValueFrom(this.api.getRawDataService());
    if (reply?.code !== 200 || !reply.body || login !== this.signOut.login) return null;
    // An earlier reply may lack what was saved since.
    const outdated = reply.message === 'offline' && this.userInfo.hasUserSetting();
    if (!outdated) this.userInfo.setUserSetting(reply.body.info ?? {});
    return this.userInfo.getUserSetting();
  }
}
