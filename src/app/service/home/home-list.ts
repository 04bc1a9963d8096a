import { Injectable, inject } from '@angular/core';
import { Subscription } from 'rxjs';
import { HttpApiService } from '../api/http-api.service';
import { MessageService } from '../helper/message.service';
import { LogService } from '../log.service';
import type { HomeRecord } from '../model/home';
import { type Result, hasNoRight, isFresh } from '../model/result';
import { UserInfoService } from '../user/user-info.service';
import { Asking } from './asking';
import { HOME_MODEL } from './home-model.token';
import { HomeStore } from './home-store';

export type OnHomes = (isRemoved: boolean) => void;

/** The home that was open before, else the user's default one, else the last. */
export function getCurrentHome(
  homeId: string | null | undefined,
  homeList: readonly HomeRecord[],
): HomeRecord | undefined {
  return (
    (homeId && homeList.find((home) => home.homeId === homeId)) ||
    homeList.find((home) => home.default) ||
    homeList.at(-1)
  );
}

/** Loads the user's homes and decides which of them is shown. */
@Injectable({ providedIn: 'root' })
export class HomeList {
  private readonly store = inject(HomeStore);
  private readonly model = inject(HOME_MODEL);
  private readonly api = inject(HttpApiService);
  private readonly userInfo = inject(UserInfoService);
  private readonly messages = inject(MessageService);
  private readonly log = inject(LogService);
  private readonly asking = new Asking(() => this.askWhetherLeft());

  initHomeListFromCache(onDone: () => void, onFail: () => void): void {
    const home = getCurrentHome(this.store.getHomeId(), this.store.getHomeListFromStorage());
    if (home) this.open(home);
    (home ? onDone : onFail)();
  }

  /**
   * @param onDone hears whether the home that was open is none of the user's any more
   * @param waiting has ended when the app goes on with the home that the phone has kept
   */
  initCurrentHome(onDone?: OnHomes, onFail?: () => void, waiting?: Subscription): void {
    const userId = this.userInfo.getUserId();
    // Homes of a user who has left in the meantime must not reach the next one.
    const isHere = () => userId === this.userInfo.getUserId();
    this.api.getHomeList().subscribe((reply) => {
      if (isHere()) this.onGetHomeListResult(reply, onDone, onFail, waiting?.closed);
    });
  }

  /**
   * The cloud has refused to tell of the open home, or says that the user has lost one. If the open one is none
   * of his any more, he hears so.
   */
  askWhetherLeft(): void {
    // While the home is loading, the welcome page has asked.
    if (!this.model.hasThings) return;
    const question = this.asking.begin();
    const onFail = () => {
      if (this.store.getHomeId()) this.asking.fail(question);
      else this.onGetHomeListError(undefined, 'no home');
    };
    this.initCurrentHome(undefined, onFail, Subscription.EMPTY);
  }

  onGetHomeListResult(
    reply: Result<HomeRecord[]> | null,
    onDone?: OnHomes,
    onFail?: () => void,
    isShown = false,
  ): void {
    if (hasNoRight(reply)) {
      this.store.replaceHomes([]);
      this.open(undefined);
    }
    // The stored list knows of homes that were made or left after a kept reply.
    const isOutdated = !isFresh(reply) && this.store.getHomeListFromStorage().length > 0;
    if (reply?.code !== 200 || isOutdated) {
      this.onGetHomeListError(onFail, reply?.code);
      return;
    }
    const before = this.store.getHomeId();
    const home = getCurrentHome(before, reply.body);
    this.store.replaceHomes(reply.body);
    if (isShown && home?.homeId !== before) {
      // Nobody changes the home under the user's hands.
      this.messages.sendMessage({ source: 'app', action: 'things_error' });
      return;
    }
    this.open(home);
    this.log.log('HomeList onGetHomeListResult', before, home?.homeId);
    if (!home || home.homeId !== before) {
      this.messages.sendMessage({ source: 'app', action: 'change_home' });
    }
    onDone?.(!!before && home?.homeId !== before);
  }

  onGetHomeListError(onFail: (() => void) | undefined, error: unknown): void {
    this.log.warn('HomeList onGetHomeListError error', error);
    if (onFail) onFail();
    // With a stored home, the app goes on.
    else if (!this.store.getHomeId() || !this.store.getHomeListFromStorage().length) {
      this.messages.sendMessage({ source: 'app', action: 'home_error' });
    }
  }

  private open(home: HomeRecord | undefined): void {
    this.store.setHomeInfo(home);
    this.model.enter(home?.homeId ?? null);
  }
}
