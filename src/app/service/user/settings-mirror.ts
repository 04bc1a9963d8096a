import { Injectable, inject } from '@angular/core';
import { type Observable, defer, firstValueFrom } from 'rxjs';
import { isEqual } from '../../utils/is-equal';
import { HttpApiService } from '../api/http-api.service';
import { LogService } from '../log.service';
import { EventBusService } from '../event/event-bus.service';
import { Told } from '../home/told';
import { type Result, isFresh } from '../model/result';
import type { UserSettings } from '../model/user-settings';
import { LoginQueue } from './login-queue';
import type { SettingsChange } from './settings-changes';
import { UserInfoService } from './user-info.service';

/**
 * Keeps the account's settings the same here and in the cloud, which only knows the document as a whole.
 * Reads and saves therefore wait for each other, and each change is made on what the cloud has just then.
 */
@Injectable({ providedIn: 'root' })
export class SettingsMirror {
  private readonly api = inject(HttpApiService);
  private readonly userInfo = inject(UserInfoService);
  private readonly log = inject(LogService);
  private readonly queue = new LoginQueue();

  readonly told = new Told();

  constructor() {
    inject(EventBusService).subscribe('signed_out', () => this.told.forget());
  }

  /** Takes over the cloud's document. A refused or failed read calls nobody. */
  read(onDone?: (settings: UserSettings) => void, onError?: (error: unknown) => void): void {
    this.queue
      .run(async () => (await this.fetch()) && this.userInfo.getUserSetting())
      .then(
        (settings) => settings && onDone?.(settings),
        (error: unknown) => {
          this.log.warn('SettingsMirror initUserInfo', error);
          onError?.(error);
        },
      );
  }

  /** Whether the cloud has told the document just now. */
  renew(): Promise<boolean> {
    return this.queue.run(async () => isFresh(await this.fetch())).then(Boolean, () => false);
  }

  /**
   * Sends the change when somebody subscribes. It shows here once the cloud has accepted it.
   * @param unread the answer when the document can't be read, and so nothing is sent
   */
  save(change: SettingsChange, unread: Result | null = null): Observable<Result | null> {
    return defer(() => this.queue.run(() => this.send(change, unread)).catch(() => null));
  }

  private async send(change: SettingsChange, unread: Result | null): Promise<Result | null> {
    // Any older document would undo what the user's other phones have saved since.
    if (!isFresh(await this.fetch())) return unread;
    const info = change(this.userInfo.getUserSetting());
    const answer = await firstValueFrom(this.api.setRawDataService({ info }));
    const reply = answer ?? (await this.lookFor(change));
    // Once more, since a deleted device may have left the favourites in the meantime.
    if (reply?.code === 200) this.userInfo.setUserSetting(change(this.userInfo.getUserSetting()));
    return reply;
  }

  /** Only the answer may have been lost: the document then has the change already. */
  private async lookFor(change: SettingsChange): Promise<Result | null> {
    const reply = await this.fetch();
    const settings = this.userInfo.getUserSetting();
    return isFresh(reply) && isEqual(change(settings), settings) ? reply : null;
  }

  /** Null when the cloud has told no document. */
  private async fetch(): Promise<Result | null> {
    const reply = await firstValueFrom(this.api.getRawDataService());
    if (reply?.code !== 200 || !reply.body) return null;
    if (isFresh(reply) || !this.userInfo.hasUserSetting()) {
      this.userInfo.setUserSetting(reply.body.info ?? {});
    }
    if (isFresh(reply)) this.told.note(this.userInfo.getHomeId() ?? '');
    return reply;
  }
}
