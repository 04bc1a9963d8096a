import { Injectable, inject } from '@angular/core';
import { type Announcement, browse, stopBrowsing } from '../platform/dns-sd';
import { isPhone } from '../platform/phone';
import { LogService } from './log.service';

/**
 * What the phone tells of a gateway on the local network. Only an `action` of "resolved" brings all of it;
 * `txtRecord` then has the gateway's `SN` and `MAC`, and its `wifi_mode`: "STA" for a station of the home's Wi-Fi.
 */
export type GatewayAnnouncement = Announcement;

const GATEWAYS = { type: '_gw_discovery._tcp.' };

/** Finds the gateways that announce themselves on the local network; only phones can. */
@Injectable({ providedIn: 'root' })
export class BonjourService {
  private readonly log = inject(LogService);
  private search: object | null = null;

  /** The callback hears each announcement until `unwatch` or `close`, and null when the search fails. */
  watch(callback: (result: GatewayAnnouncement | null) => void): void {
    if (this.isNotSupport()) return;
    const search = (this.search = {});
    const tell = (result: GatewayAnnouncement | null) => search === this.search && callback(result);
    const fail = (error: unknown) => {
      this.log.error('BonjourService watch', error);
      tell(null);
    };
    browse(GATEWAYS, tell, fail).catch(fail);
  }

  unwatch(): void {
    if (this.isNotSupport()) return;
    this.search = null;
    stopBrowsing().catch((error: unknown) => {
      this.log.error('BonjourService unwatch', error);
    });
  }

  /** The callback is called only when the browser has closed. */
  close(callback?: () => void): void {
    if (this.isNotSupport()) return;
    this.search = null;
    stopBrowsing().then(callback, (error: unknown) => {
      this.log.error('BonjourService close', error);
    });
  }

  isNotSupport(): boolean {
    return !isPhone();
  }
}
