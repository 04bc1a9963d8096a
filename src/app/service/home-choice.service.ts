import { Injectable, inject, signal } from '@angular/core';
import { type Observable, map, of, tap, timeout } from 'rxjs';
import { Visit } from '../utils/visit';
import { CustomToastService } from './custom-toast.service';
import { HomeService } from './home.service';
import type { StoredHome } from './home/home-store';
import { LogService } from './log.service';
import type { HomeRecord } from './model/home';
import { type Result, isFresh } from './model/result';
import { HOME } from './navigator/address';
import { NavigatorService } from './navigator/navigator.service';
import { WidgetRefreshService } from './widget-refresh.service';

/** On the home page, which has a notice to read. */
export const AT_HOME: Choice = { readingMs: 3000 };

/** How long the user reads what has become of his home, before the welcome page finds him one. */
const PARTING_MS = 2000;
/** After that the phone's own list has to do: the welcome page looks again. */
const PATIENCE_MS = 5000;
/** Nobody goes on looking at a door that is his no more. */
const DOORS = ['/device/lock', '/device/lock-video'];

interface Choice {
  /** How long the user can read that he has left the home, before the app goes on. */
  readingMs?: number;
  /** The home is open all the same. */
  onNotDefault?: () => void;
}

/**
 * Leads from one home to another, always by way of the welcome page, which loads all of the new one.
 * Only who is still on the page where it began is led on.
 */
@Injectable({ providedIn: 'root' })
export class HomeChoiceService {
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private readonly widgets = inject(WidgetRefreshService);
  private readonly chosenId = signal<string | undefined>(undefined);
  private asking = new Visit();

  /** The home that the user has just chosen, while the cloud is asked about it. */
  readonly chosen = this.chosenId.asReadonly();

  /** Makes the home the current one; its lock platform then waits for a sign-in, too. */
  change(home: StoredHome): void {
    this.home.setHomeInfo(home);
    this.home.currentRoomId = undefined;
  }

  open(home: StoredHome): void {
    this.change(home);
    this.navigator.navigateRoot('/welcome');
  }

  /** The current home is none of the user's any more. He reads so while this one opens. */
  replaceBy(home: StoredHome): void {
    if (this.home.getHomeId()) this.tellRemoval();
    this.open(home);
  }

  /** The user has chosen the home in a list that may be old. His next choice ends this one. */
  choose(homeId: string, choice: Choice = {}): void {
    const before = this.home.getHomeId();
    this.home.clearFromQSInfo();
    this.asking.unsubscribe();
    const asking = (this.asking = new Visit(() => this.chosenId.set(undefined)));
    this.navigator.here.add(asking);
    this.chosenId.set(homeId);
    let refusal: number | undefined;
    const answer = this.askForHomes().pipe(
      tap((reply) => (refusal = reply?.code)),
      map((reply) => this.homesIn(reply)),
      timeout({ first: PATIENCE_MS, with: () => of(this.home.getHomeListFromStorage()) }),
    );
    asking.add(
      answer.subscribe((homes) => {
        asking.unsubscribe();
        if (before !== this.home.getHomeId()) return;
        if (homes) this.take(homeId, homes, choice);
        else this.toast.showErrorToast(refusal ?? 'network_error');
      }),
    );
  }

  /**
   * Whether the user still belongs to the current home, and what he may do in it now.
   * @param homes the list to look in, if the cloud needn't be asked
   */
  check(homeId: string, choice: Choice = {}, homes?: HomeRecord[]): void {
    const { here } = this.navigator;
    const look = (list?: HomeRecord[]) => {
      // Another home was chosen while the cloud was thinking.
      if (!list || homeId !== this.home.getHomeId()) return;
      const home = this.find(homeId, list, choice, here);
      if (home) this.home.setHomeInfo(home);
    };
    if (homes) {
      look(homes);
      void this.widgets.refreshWidget();
    } else {
      this.askForHomes().subscribe((reply) => look(this.homesIn(reply)));
    }
  }

  /** The cloud has just refused him something of this home, since he doesn't belong to it. */
  wasRemoved(homeId: string, { readingMs = PARTING_MS }: Choice = {}): void {
    if (homeId !== this.home.getHomeId()) return;
    this.home.delHomeFromHomeList(homeId);
    this.tellRemoval();
    this.navigator.here.after(readingMs, () => this.leave(homeId));
  }

  /** What the app holds of the home is true no more. */
  renew(): void {
    const homeId = this.home.getHomeId();
    const isAtDoor = DOORS.some((page) => this.navigator.isShown(page));
    if (!homeId || this.home.isOwnHome(homeId)) {
      this.navigator.navigateRoot('/welcome', { allow: 1 });
    } else if (isAtDoor || this.navigator.getCurrentUrl().startsWith(HOME)) {
      this.wasRemoved(homeId, AT_HOME);
    } else {
      // The home page leads on, once he has finished here.
      this.tellRemoval();
    }
  }

  /** The cloud has just let him leave this home, or has deleted it. */
  hasLeft(homeId: string): void {
    this.toast.showSuccessMessageToast('quit');
    this.home.delHomeFromHomeList(homeId);
    if (homeId !== this.home.getHomeId()) return;
    this.change({});
    this.welcomeSoon();
  }

  /** Not if he has gone on to another home by then. */
  welcomeSoon(): void {
    const homeId = this.home.getHomeId();
    setTimeout(() => {
      if (homeId === this.home.getHomeId()) this.navigator.navigateRoot('/welcome');
    }, PARTING_MS);
  }

  tellRemoval(): void {
    const hasOther = this.home.getHomeListFromStorage().length > 0;
    this.toast.showModuleErrorToast('home_list', hasOther ? 'not_in_home' : 'in_no_home');
  }

  private askForHomes(): Observable<Result<HomeRecord[]> | null> {
    void this.widgets.refreshWidget();
    return this.home.getHomeList();
  }

  /**
   * Nothing when the cloud refuses, or can't be reached and never was. A kept reply lacks the homes that
   * were made or joined since.
   */
  private homesIn(reply: Result<HomeRecord[]> | null): HomeRecord[] | undefined {
    if (reply?.code !== 200) return undefined;
    return isFresh(reply) ? reply.body : this.home.getHomeListFromStorage();
  }

  private take(homeId: string, homes: HomeRecord[], choice: Choice): void {
    const home = this.find(homeId, homes, choice);
    if (!home) return;
    if (homeId === this.home.getHomeId()) {
      this.home.setHomeInfo(home);
      return;
    }
    this.home.setDefaultHome(homeId).subscribe((reply) => {
      if (reply?.code === 200) return;
      this.log.warn('HomeChoiceService set_default_home_failed', reply?.code);
      if (reply) choice.onNotDefault?.();
    });
    this.open(home);
  }

  private find(
    homeId: string,
    homes: HomeRecord[],
    { readingMs = 0 }: Choice,
    here = this.navigator.here,
  ): HomeRecord | undefined {
    this.home.setHomeList(homes);
    const home = homes.find((other) => other.homeId === homeId);
    // Elsewhere, the home page tells him when he comes back.
    if (!home && !here.closed) {
      this.tellRemoval();
      here.after(readingMs, () => this.leave(homeId));
    }
    return home;
  }

  private leave(homeId: string): void {
    if (homeId === this.home.getHomeId()) {
      this.navigator.navigateRoot('/welcome');
    } else if (!this.home.getHomeListFromStorage().length) {
      this.home.setHomeInfo();
      this.navigator.navigateRoot('/myHome/init');
    }
  }
}
