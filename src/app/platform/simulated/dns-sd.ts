import type {
  ZeroConfPlugin,
  ZeroConfWatchCallback,
  ZeroConfWatchRequest,
} from 'capacitor-zeroconf';
import { environment } from '../../../environments/environment';
import { decryptText } from '../../utils/salted-text';
import { simulatedPhone } from './phone';

interface Gateway {
  SN: string;
  MAC: string;
  wifi_mode: string;
  address: string;
}

/** The phone stands in the home that the app shows, so the simulator's gateways of that home answer. */
export class SimulatedDnsSd implements Partial<ZeroConfPlugin> {
  private search = 0;

  async watch(request: ZeroConfWatchRequest, callback?: ZeroConfWatchCallback): Promise<string> {
    const search = ++this.search;
    const gateways = simulatedPhone().state.connection === 'wifi' ? await this.gateways() : [];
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

  private async gateways(): Promise<Gateway[]> {
    const stored = decryptText(localStorage.getItem('home') ?? '', environment.AES_KEY);
    const { homeId } = JSON.parse(stored || '{}') as { homeId?: string };
    const reply = await fetch(`/simulator/homes/${homeId}/gateways`);
    return reply.ok ? ((await reply.json()) as Gateway[]) : [];
  }
}
