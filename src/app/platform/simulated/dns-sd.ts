/*
 * Plays the search for services in the local network. Gateways are found when the phone is on
 * Wi-Fi and not on a device's hotspot; otherwise the search ends without a result.
 */
import type { DnsSdPlugin } from '../dns-sd';
import { lookAround } from './around';
import { isHotspot } from './networks';
import { simulatedPhone } from './phone';

interface Gateway {
  SN: string;
  MAC: string;
  wifi_mode: string;
  address: string;
}

/** The simulator's gateways of the home answer. */
export class SimulatedDnsSd implements DnsSdPlugin {
  /**
   * Number of the current search. Both `watch` and `unwatch` raise it, which makes an older search
   * stop.
   */
  private search = 0;

  async watch(
    _service: { type: string },
    receiver: Parameters<DnsSdPlugin['watch']>[1],
  ): Promise<string> {
    const search = ++this.search;
    const { connection, ssid } = simulatedPhone().state;
    const isAtHome = connection === 'wifi' && !isHotspot(ssid);
    const gateways = isAtHome ? await lookAround<Gateway>('gateways') : [];
    for (const { SN, MAC, wifi_mode, address } of gateways) {
      // The search may have been ended during the request or by the receiver itself.
      if (search !== this.search) break;
      const service = {
        name: `Gateway ${SN.slice(-4)}`,
        ipv4Addresses: [address],
        txtRecord: { SN, MAC, wifi_mode },
      };
      // A service is first reported by name alone, then again with its address and TXT record, so
      // receivers must wait for `resolved`.
      receiver({ action: 'added', service: { ...service, ipv4Addresses: [], txtRecord: {} } });
      receiver({ action: 'resolved', service });
    }
    return String(search);
  }

  async unwatch(): Promise<void> {
    this.search++;
  }
}
