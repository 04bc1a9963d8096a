import { Injectable, inject } from '@angular/core';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { HomeChoiceService } from '../../../service/home-choice.service';
import { HomeService } from '../../../service/home.service';
import type { SetupGatewayState } from '../../../service/model/installation';
import { MovingInService } from '../../../service/moving-in.service';

/** Commands travel on the current home's road, and an installation may be taken up from any other home. */
@Injectable({ providedIn: 'root' })
export class InstallationHome {
  private readonly choice = inject(HomeChoiceService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly movingIn = inject(MovingInService);

  enter(gateways: readonly SetupGatewayState[]): void {
    const homeId = gateways.find((gateway) => gateway.homeId)?.homeId;
    if (!homeId) return;
    if (homeId !== this.home.getHomeId()) {
      this.movingIn.moveInto({ homeId });
      // Another phone may have made it: the welcome page opens only what the phone's own list holds.
      return this.choice.check(homeId);
    }
    if (this.discover.isMqttConnected()) return;
    this.discover.init(homeId);
    void this.discover.reconnect();
  }
}
