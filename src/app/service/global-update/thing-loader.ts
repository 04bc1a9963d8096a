import { Injectable, inject } from '@angular/core';
import { type Observable, map, of, switchMap } from 'rxjs';
import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import { HttpApiService } from '../api/http-api.service';
import { MessageService } from '../helper/message.service';
import { Asking } from '../home/asking';
import { hasDevice } from '../home/devices';
import { HomeKnowledge } from '../home/home-knowledge';
import { HOME_MODEL } from '../home/home-model.token';
import { HomeNews } from '../home/home-news';
import { HomeStore } from '../home/home-store';
import { LogService } from '../log.service';
import { type ThingShadow, thingShadow } from '../model/home';
import { type Result, hasNoRight, isFresh } from '../model/result';
import type { UserSettings } from '../model/user-settings';
import { StorageService } from '../storage.service';
import { copyKey } from '../storage/home-copies';
import { UserService } from '../user.service';
import { forgetDevice, listOf, settingsOf } from '../user/settings-changes';
import { checkedThings } from './checked-things';
import { HomeRebuild } from './home-rebuild';
import { isLeaderUnclear } from './main-gateway';
import { NewerReports } from './newer-reports';

type Callback = () => void;
export type OnThings = (isFresh: boolean) => void;

/**
 * Loads what the cloud, or the phone, knows of everything in the home. Nothing older takes the place of
 * something newer: what was kept fills an empty home only, and a report wins over the answer that it overtook.
 */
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
  private readonly knowledge = inject(HomeKnowledge);
  private readonly newer = inject(NewerReports);
  private readonly news = inject(HomeNews);
  private readonly asking = new Asking(() => this.model.hasThings && this.getThingShadowByHttp());

  /** How often the home was filled: an answer to an earlier question is old then. */
  fillings = 0;

  constructor() {
    this.knowledge.readThings = () => this.read();
  }

  getThingShadowByHttp(onDone?: OnThings, onFail?: Callback, hideToast?: Callback): void {
    const homeId = this.home.getHomeId();
    if (!homeId) {
      hideToast?.();
      return;
    }
    this.model.enter(homeId);
    const question = this.asking.begin();
    // Another phone may add a device and its star while the cloud answers.
    const starred = this.favouritesIn(this.user.userInfo.getUserSetting(), homeId);
    const endCollecting = this.newer.collect();
    const caughtUp = this.news.ask();
    const told = this.api
      .getAllShadow(homeId)
      .pipe(switchMap((reply) => this.withLeader(homeId, reply)));
    this.news.during(told).subscribe((reply) => {
      const reports = endCollecting();
      hideToast?.();
      if (homeId !== this.home.getHomeId()) return;
      if (this.asking.isOvertaken(question)) {
        onDone?.(true);
      } else if (isFresh(reply)) {
        this.asking.succeed(question);
        this.fill(reply.body, reports, homeId);
        caughtUp();
        onDone?.(true);
        this.followUp(homeId, reply, starred);
      } else if (reply?.code === 200 && !this.model.hasThings) {
        this.asking.fail(question);
        this.fill(reply.body, reports);
        onDone?.(false);
        this.readSettings(homeId, []);
      } else {
        this.fail(homeId, question, reply, onFail);
      }
    });
  }

  /** Whether the cloud has told the whole state just now. */
  read(): Promise<boolean> {
    return new Promise((tell) => {
      const fail = () => tell(false);
      this.getThingShadowByHttp(tell, fail, () => queueMicrotask(fail));
    });
  }

  getShadowFromCache(onDone?: Callback, onFail?: Callback): void {
    const homeId = this.home.getHomeId();
    this.model.enter(homeId);
    if (!this.model.hasThings) {
      const kept = parseJson(this.storage.getLocalStorageItem(copyKey(homeId, 'shadow')));
      if (isRecord(kept) && isRecord(kept['body'])) this.fill(thingShadow(kept['body']));
    }
    (this.model.hasThings ? onDone : onFail)?.();
  }

  /** The reply, once the cloud has said which of several hubs leads the home, if this phone can't know. */
  private withLeader(
    homeId: string,
    reply: Result<ThingShadow> | null,
  ): Observable<Result<ThingShadow> | null> {
    const known = this.home.getHomeGateway()?.serialNo;
    if (!isFresh(reply) || !isLeaderUnclear(reply.body, known)) return of(reply);
    return this.api.getGatewayList(homeId).pipe(
      map((leader) => {
        const isMeant = isFresh(leader) && homeId === this.home.getHomeId();
        if (isMeant && leader.body) this.home.setHomeGateway(homeId, leader.body);
        return reply;
      }),
    );
  }

  /** What can wait until the home is shown. */
  private followUp(homeId: string, reply: Result<ThingShadow>, starred: readonly string[]): void {
    // Encrypting a large home takes longer than showing it.
    setTimeout(() => {
      if (homeId !== this.home.getHomeId()) return;
      this.storage.renewLocalStorageItem(copyKey(homeId, 'shadow'), JSON.stringify(reply));
    });
    this.knowledge.catchUp();
    this.readSettings(homeId, starred);
  }

  private readSettings(homeId: string, starred: readonly string[]): void {
    this.user.initUserInfo((settings) => void this.syncCollection(homeId, settings, starred));
  }

  private fail(homeId: string, question: number, reply: Result | null, onFail?: Callback): void {
    this.log.warn('ThingLoader get gateway error', homeId, reply?.code, reply?.message);
    const isGone = hasNoRight(reply);
    const isShown = this.model.hasThings && !isGone;
    if (isShown) this.asking.fail(question);
    if (isGone) this.home.delHomeFromHomeList(homeId);
    onFail?.();
    // The message leads to the welcome page, which would start over with what is stored.
    if (isGone || !(isShown || onFail)) {
      this.messages.sendMessage({ source: 'app', action: 'things_error' });
    }
  }

  /** @param toldOf the home whose things these are, when the cloud has told them just now */
  private fill(told: ThingShadow, reports: Callback[] = [], toldOf?: string): void {
    this.fillings++;
    const odd: string[] = [];
    const { things, unclear } = checkedThings(told, (where) => odd.push(where));
    if (odd.length) this.log.warn('ThingLoader passes over', odd);
    this.rebuild.updateHomeInfo(things, !!toldOf);
    this.model.unclear = new Set(unclear);
    this.messages.silently(() => reports.forEach((replay) => replay()));
    this.model.hasThings = true;
    if (toldOf) this.model.toldThings.note(toldOf);
    this.messages.sendMessage({ source: 'app', action: 'things_update' });
  }

  private favouritesIn(settings: UserSettings, homeId: string): string[] {
    return listOf(settingsOf(settings, homeId).commonDevice).map(({ deviceId }) => deviceId);
  }

  /**
   * Takes the devices that are gone out of the user's favourites.
   * @param starred those that were there before the cloud told the things
   */
  private async syncCollection(
    homeId: string,
    settings: UserSettings,
    starred: readonly string[],
  ): Promise<void> {
    const favourites = this.favouritesIn(settings, homeId).filter((id) => starred.includes(id));
    const missing = () => favourites.filter((id) => !hasDevice(this.model, id));
    // Remotes and locks come with the rooms only.
    if (!missing().length || !(await this.knowledge.reread('rooms'))) return;
    const gone = missing();
    if (!gone.length || homeId !== this.home.getHomeId()) return;
    this.user
      .setRawDataService(forgetDevice(homeId, ...gone))
      .subscribe((reply) => this.log.log('ThingLoader syncCollection', gone, reply?.code));
  }
}
