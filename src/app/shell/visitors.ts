import { Injectable, inject } from '@angular/core';
import { HomeService } from '../service/home.service';
import { UnlockRequests } from '../service/lock/unlock-requests';
import { NavigatorService } from '../service/navigator/navigator.service';

/** Who has rung, and is being answered on the page of his door. */
@Injectable({ providedIn: 'root' })
export class Visitors {
  private readonly home = inject(HomeService);
  private readonly navigator = inject(NavigatorService);
  private readonly requests = inject(UnlockRequests);

  /** The user is just asked whether to open another door than this one: no finger shall hit the wrong one. */
  isAskedAtOther(lockId: string): boolean {
    return this.home
      .getDevices()
      .some(
        ({ id, iotId }) =>
          id !== lockId &&
          !!iotId &&
          !!this.requests.openUntil(iotId) &&
          this.navigator.leadsTo('/device/lock', { deviceId: id }),
      );
  }
}
