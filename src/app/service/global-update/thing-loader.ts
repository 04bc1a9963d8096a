import { Injectable, inject } from '@angular/core';
import { isEqual } from '../../utils/is-equal';
import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import { HttpApiService } from '../api/http-api.service';
import { MessageService } from '../helper/message.service';
import { HOME_MODEL } from '../home/home-model.token';
import { HomeStore } from '../home/home-store';
import { LogService } from '../log.service';
import { type ThingShadow, thingShadow } from '../model/home';
import type { Result } from '../model/result';
import type { UserSettings } from '../model/user-settings';
import { StorageService } from '../storage.service';
import { UserService } from '../user.service';
import { forgetDevice, listOf, settingsOf } from '../user/settings-changes';
import { HomeRebuild } from './home-rebuild';

type Callback = () => void;

const keptUnder = (homeId: string | null) => `${homeId}_shadow`;

/** Loads what the cloud, or the phone, knows of everything in the home. */
@Injectable({ providedIn: 'root' })
export class ThingLoader {
  private readonly api = inject(HttpApiService);
  private readonly home = inject(HomeStore);
  private readonly model = inject(HOME_MODEL);
  private readonly rebuild = inject(HomeRebuild);
  private readonly messages = inject(MessageService);
  private readonly storage = inject(StorageService);
  private readonly user = inject(UserService);
  private readonly log = inject(LogService);

  getThingShadowByHttp(onDone?: Callback, onFail?: Callback, hideToast?: Callback): void {
    const homeId = this.home.getHomeId();
    if (!homeId) {
      hideToast?.();
      return;
    }
    const take = (reply: Result<ThingShadow> | null) => {
      hideToast?.();
      if (homeId !== this.home.getHomeId()) return;
      if (reply?.code === 200) this.take(homeId, reply, onDone);
      else this.fail(homeId, reply?.code, onFail);
    };
    this.api.getAllShadow(homeId).subscribe(take);
  }

  getShadowFromCache(onDone?: Callback, onFail?: Callback): void {
    const kept = parseJson(this.storage.getLocalStorageItem(keptUnder(this.home.getHomeId())));
    if (isRecord(kept) && isRecord(kept['body'])) {
      this.fill(thingShadow(kept['body']));
      onDone?.();
    } else {
      onFail?.();
    }
  }

  private take(homeId: string, reply: Result<ThingShadow>, onDone?: Callback): void {
    // An earlier reply may lack what the home has got since.
    this.fill(reply.body, reply.message === 'offline' ? undefined : homeId);
    onDone?.();
    // Encrypting a large home takes longer than showing it.
    setTimeout(() => this.keep(homeId, reply));
    const known = this.user.getUserSetting();
    this.user.initUserInfo((settings) => {
      // The user has put the home in order on another phone.
      if (!isEqual(known, settings))
        this.messages.sendMessage({ source: 'home', action: 'update' });
      this.syncCollection(homeId, settings);
    });
  }

  private fail(homeId: string, code: number | undefined, onFail?: Callback): void {
    this.log.warn('ThingLoader get gateway error', homeId, code);
    this.storage.removeLocalStorageItem(keptUnder(homeId));
    if (onFail) onFail();
    else this.messages.sendMessage({ source: 'app', action: 'things_error' });
  }

  private fill(things: ThingShadow, toldOf?: string): void {
    this.rebuild.updateHomeInfo(things);
    if (toldOf) this.model.confirm('things', toldOf);
    this.messages.sendMessage({ source: 'app', action: 'things_update' });
  }

  /** The phone may have no room for it; the home is shown all the same. */
  private keep(homeId: string, reply: Result<ThingShadow>): void {
    try {
      this.storage.setLocalStorageItem(keptUnder(homeId), JSON.stringify(reply));
    } catch (error) {
      this.log.warn('ThingLoader keeps no things', homeId, error);
    }
  }

  /** Takes the devices that are gone out of the user's favourites. */
  private syncCollection(homeId: string, settings: UserSettings): void {
    if (!this.model.isWhole(homeId)) return;
    const gone = listOf(settingsOf(settings, homeId).commonDevice)
      .map(({ deviceId }) => deviceId)
      .filter((id) => !this.model.view.device(id));
    if (!gone.length) return;
    this.user
      .setRawDataService(forgetDevice(homeId, ...gone))
      .subscribe((reply) => this.log.log('ThingLoader syncCollection', gone, reply?.code));
  }
}
