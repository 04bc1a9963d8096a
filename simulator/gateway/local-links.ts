import type { World } from '../home/world.ts';

/** What a gateway announces on the local network as "_gw_discovery._tcp.". */
export interface DiscoveryRecord {
  SN: string;
  MAC: string;
  wifi_mode: 'STA' | 'AP';
  /** Loopback address of its links: port 7681 in plain, port 7680 with TLS. */
  address: string;
}

export interface LocalLinks {
  /** The gateways of a home that answer on the local network now. */
  discover(homeId: string): Promise<DiscoveryRecord[]>;
  close(): Promise<void>;
}

/** Gives the gateways of all homes their links on the local network; each opens when first looked for. */
export function openLocalLinks(world: World): LocalLinks {
  void world;
  throw new Error('not there yet');
}
