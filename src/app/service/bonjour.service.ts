import { Injectable } from '@angular/core';

/** What the phone's DNS-SD browser tells of a gateway on the local network. */
export interface GatewayAnnouncement {
  /** Only a "resolved" one has all there is to know. */
  action: string;
  service: {
    name?: string;
    txtRecord?: { SN?: string; MAC?: string; wifi_mode?: string };
    ipv4Addresses?: string[];
  };
}

/** Finds gateways that announce themselves on the local network; only phones can. */
@Injectable({ providedIn: 'root' })
export class BonjourService {
  /** The callback hears each announcement until `unwatch` or `close`, and null when the search failed. */
  watch(callback: (result: GatewayAnnouncement | null) => void): void {
    void callback;
  }

  unwatch(): void {}

  /** The callback is called only when the browser has closed. */
  close(callback?: () => void): void {
    void callback;
  }

  isNotSupport(): boolean {
    return true;
  }
}
