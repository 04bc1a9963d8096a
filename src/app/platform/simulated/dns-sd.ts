import type {
  ZeroConfPlugin,
  ZeroConfWatchCallback,
  ZeroConfWatchRequest,
} from 'capacitor-zeroconf';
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
export class SimulatedDnsSd implements Partial<ZeroConfPlugin> {
  private search = 0;

  async watch(request: ZeroConfWatchRequest, callback?: ZeroConfWatchCallback): Promise<string> {
    const search = ++this.search;
    const { connection, ssid } = simulatedPhone().state;
    const isAtHome = connection === 'wifi' && !isHotspot(ssid);
    const gateways = isAtHome ? await lookAround<Gateway>('gateways') : [];
    for (const { SN, MAC, wifi_mode, address } of gateways) {
      if (search !== this.search) break;
      const service = {
        ...request,
        name: `Gateway ${SN.slice(-4)}`,
        port: 7681,
        hostname: `${SN}.local.`,
        ipv4Addresses: [address],
        ipv6Addresses: [],
        txtRecord: { SN, MAC, wifi_mode },
      };
      callback?.({ action: 'added', service: { ...service, ipv4Addresses: [], txtRecord: {} } });
      callback?.({ action: 'resolved', service });
    }
    return String(search);
  }

  async unwatch(): Promise<void> {
    this.search++;
  }

  async close(): Promise<void> {
    this.search++;
  }
}
