import { Injectable, inject } from '@angular/core';
import { Visit } from '../../utils/visit';
import type { TextCode } from '../custom-toast.service';
import { GlobalUpdateService } from '../global-update.service';
import { HomeService } from '../home.service';
import { serialOf } from '../model/device';
import type { Sent } from '../writes/records';
import { Writes } from '../writes/writes';

/** Has the cloud take a gateway or device out of the home. */
@Injectable({ providedIn: 'root' })
export class CloudRemoval {
  private readonly home = inject(HomeService);
  private readonly updates = inject(GlobalUpdateService);
  private readonly writes = inject(Writes);

  /** Goes on when the page is left. `say` hears why it isn't gone. */
  remove(id: string, request: Sent, say: (code: TextCode) => void): Promise<boolean> {
    const isThere = () => this.home.hasDevice(id) || serialOf(this.home.getGatewayInfo()) === id;
    const homeId = this.home.getHomeId();
    // It is in no other home, which proves nothing.
    const isGone = async () =>
      homeId === this.home.getHomeId() && (await this.updates.readThings())
        ? !isThere()
        : undefined;
    return this.writes.send(new Visit(), 'delete', request, isGone, {
      notice: false,
      errors: (failure) => (failure === 'undone' ? 2004 : undefined),
      say,
    });
  }
}
