import { Injectable, inject } from '@angular/core';
import { GlobalUpdateService } from '../global-update.service';
import { DiscoverHelperService } from '../helper/discover-helper.service';
import { HomeChoiceService } from '../home-choice.service';
import { HomeService } from '../home.service';
import type { StoredHome } from '../home/home-store';
import { IntelligentService } from '../intelligent.service';

/** The change of home that needs no welcome page: into one that is new, or still being installed. */
@Injectable({ providedIn: 'root' })
export class MovingInService {
  private readonly choice = inject(HomeChoiceService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly intelligent = inject(IntelligentService);
  private readonly updates = inject(GlobalUpdateService);

  /** Leaves nothing of the home before, and opens the road to this one. */
  moveInto(home: StoredHome & { homeId: string }): void {
    this.discover.stop();
    this.choice.change(home);
    this.home.changeHomeClean();
    this.intelligent.cleanScene(true);
    this.home.saveDataToWidget(home.homeId);
    // Its first device may be one of the platform's locks.
    this.home.signInToLockPlatform();
    this.updates.init();
    this.discover.setGwOnline(false);
    this.discover.init(home.homeId);
  }
}
