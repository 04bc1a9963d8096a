import { Injectable, inject } from '@angular/core';
import { CustomToastService } from './custom-toast.service';
import { HomeService } from './home.service';
import type { StoredHome } from './home/home-store';
import { LogService } from './log.service';
import type { HomeRecord } from './model/home';
import { isFresh } from './model/result';
import { NavigatorService } from './navigator/navigator.service';
import { WidgetRefreshService } from './widget-refresh.service';

/** On the home page, which has a notice to read. */
export const AT_HOME: Choice = { readingMs: 3000 };

/** How long the user reads what has become of his home, before the welcome page finds him one. */
const PARTING_MS = 2000;

interface Choice {
  /** How long the user can read that he has left the home, before the app goes on. */
  readingMs?: number;
  /** The home is open all the same. */
  onNotDefault?: () => void;
}

/** Leads from one home to another, always by way of the welcome page, which loads all of the new one. */
@Injectable({ providedIn: 'root' })
export class HomeChoiceService {
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private readonly widgets = inject(WidgetRefreshService);

  /** Makes the home the current one; its lock platform then waits for a sign-in, too. */
  change(home: StoredHome): void {
    this.home.setHomeInfo(home);
    this.home.currentRoomId = undefined;
  }

  open(home: StoredHome): void {
    this.change(home);
    this.navigator.navigateRoot('/welcome');
  }

  /** The user has chosen the home in a list that may be old. */
  choose(homeId: string, choice: Choice = {}): void {
    const before = this.home.getHomeId();
    this.home.clearFromQSInfo();
    this.loadHomes((homes) => {
      if (before !== this.home.getHomeId()) return;
      const home = this.find(homeId, homes, choice);
      if (!home) return;
      if (homeId === before) {
        this.home.setHomeInfo(home);
        return;
      }
      this.home.setDefaultHome(homeId).subscribe((reply) => {
        if (reply?.code === 200) return;
        this.log.warn('HomeChoiceService set_default_home_failed', reply?.code);
        if (reply) choice.onNotDefault?.();
      });
      this.open(home);
    });
  }

  /**
   * Whether the user still belongs to the current home, and what he may do in it now.
   * @param homes the list to look in, if the cloud needn't be asked
   */
  check(homeId: string, choice: Choice = {}, homes?: HomeRecord[]): void {
    const take = (list: HomeRecord[]) => {
      // Another home was chosen while the cloud was thinking.
      const home = homeId === this.home.getHomeId() && this.find(homeId, list, choice);
      if (home) this.home.setHomeInfo(home);
    };
    if (homes) take(homes);
    else this.loadHomes(take);
  }

  /** The cloud has just refused him something of this home, since he doesn't belong to it. */
  wasRemoved(homeId: string): void {
    if (homeId !== this.home.getHomeId()) return;
    this.toast.showModuleErrorToast('home_list', 'not_in_home');
    this.welcomeSoon();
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

  private loadHomes(onHomes: (homes: HomeRecord[]) => void): void {
    void this.widgets.refreshWidget();
    this.home.getHomeList().subscribe((reply) => {
      if (reply?.code !== 200) return;
      // A kept reply lacks the homes that were made or joined since.
      onHomes(isFresh(reply) ? reply.body : this.home.getHomeListFromStorage());
    });
  }

  private find(
    homeId: string,
    homes: HomeRecord[],
    { readingMs = 0 }: Choice,
  ): HomeRecord | undefined {
    this.home.setHomeList(homes);
    const home = homes.find((other) => other.homeId === homeId);
    if (!home) {
      this.toast.showModuleErrorToast('home_list', 'not_in_home');
      setTimeout(() => this.leave(homeId, homes), readingMs);
    }
    return home;
  }

  private leave(homeId: string, homes: HomeRecord[]): void {
    if (homeId === this.home.getHomeId()) {
      this.navigator.navigateRoot('/welcome');
    } else if (!homes.length) {
      this.home.setHomeInfo();
      this.navigator.navigateRoot('/myHome/init');
    }
  }
}
