/*
 * Fetches the shadow of the home and copies two things from it into HomeService: the payloads of
 * the sirens and the alive state of the main gateway. renew() notes the fillings and starts to
 * collect reports before it sends the request. When the reply comes, its body goes to take() if
 * nothing overtook it meanwhile and the home is still the same.
 */
import { Injectable, inject } from '@angular/core';
import { type Observable, finalize, map } from 'rxjs';
import { isRecord } from '../../utils/shape';
import { HttpApiService } from '../api/http-api.service';
import { DiscoverHelperService } from '../helper/discover-helper.service';
import { HomeService } from '../home.service';
import { type DevicePayload, serialOf } from '../model/device';
import type { ThingShadow } from '../model/home';
import { isFresh } from '../model/result';
import { NewerReports } from './newer-reports';
import { ThingLoader } from './thing-loader';

const SIREN = 'AudibleAndVisualAlarm';

/** Asks the cloud for what an alarm hangs on, without filling the home anew: for when no report can tell. */
@Injectable({ providedIn: 'root' })
export class WatchReader {
  private readonly api = inject(HttpApiService);
  private readonly connection = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly newer = inject(NewerReports);
  private readonly things = inject(ThingLoader);

  /** Whether sirens sound, and the main gateway is there. False when the cloud can't tell, either. */
  renew(): Observable<boolean> {
    const homeId = this.home.getHomeId() ?? '';
    const { fillings } = this.things;
    const endCollecting = this.newer.collect();
    return this.api.getShadowNow(homeId).pipe(
      finalize(endCollecting),
      map((reply) => {
        // One collected report, or a filling during the request, means that the home may hold
        // something newer than this reply. A fresh reply still gives true then, but nothing is
        // copied from it.
        const isOld = endCollecting().length > 0 || fillings !== this.things.fillings;
        if (!isFresh(reply)) return false;
        if (!isOld && homeId === this.home.getHomeId()) this.take(reply.body);
        return true;
      }),
    );
  }

  private take(told: ThingShadow): void {
    for (const { id, gateway = '' } of this.home.getDevicesOfType(SIREN)) {
      const payload = told[gateway]?.devices?.[id]?.['payload'];
      if (isRecord(payload)) this.home.updateDevice({ payload: payload as DevicePayload }, id);
    }
    const main = this.home.getGatewayInfo();
    const alive = told[serialOf(main) ?? '']?.gateway?.['alive'];
    // An alive that is missing, or neither 0 nor 1, changes nothing, and an unchanged one is not
    // passed on again: 1 to 0 goes through, 1 to 1 stops here.
    if (!main || alive === main.alive || (alive !== 0 && alive !== 1)) return;
    this.home.setGatewayInfo({ ...main, alive });
    this.connection.setGwOnline(alive === 1);
  }
}
