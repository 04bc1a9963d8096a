import { Injectable, inject } from '@angular/core';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { HomeChoiceService } from '../../../service/home-choice.service';
import { HomeService } from '../../../service/home.service';
import type { SetupGatewayState } from '../../../service/model/installation';
import { isFresh } from '../../../service/model/result';
import { MovingInService } from '../../../service/navigator/moving-in.service';

/** Commands travel on the current home's road, and an installation may be taken up from any other home. */
@Injectable({ providedIn: 'root' })
export class InstallationHome {
  private readonly choice = inject(HomeChoiceService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly movingIn = inject(MovingInService);
  private readonly updates = inject(GlobalUpdateService);

  enter(gateways: readonly SetupGatewayState[]): void {
    const homeId = gateways.find((gateway) => gateway.homeId)?.homeId;
    if (!homeId) return;
    const listed = this.home.getHomeListFromStorage().find((home) => home.homeId === homeId);
    if (homeId !== this.home.getHomeId()) {
      this.movingIn.moveInto(listed ?? { homeId });
    } else if (!this.discover.isMqttConnected()) {
      this.discover.init(homeId);
      void this.discover.reconnect();
    }
    if (!listed) this.list(homeId);
    // Nobody tells of a gateway that was bound a moment ago, and a device is added through it.
    const held = this.home.getGateways().map(({ id }) => id);
    if (!gateways.every(({ serialNo }) => !serialNo || held.includes(serialNo))) {
      void this.updates.readThings();
    }
  }

  /** Another phone has made it, and the welcome page opens only what this phone's own list holds. */
  private list(homeId: string): void {
    this.home.getHomeList().subscribe((reply) => {
      // A kept list lacks it, too, which doesn't mean that the installer was removed from it.
      if (isFresh(reply)) this.choice.check(homeId, {}, reply.body);
    });
  }
}
