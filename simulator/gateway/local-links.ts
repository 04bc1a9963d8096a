import { createHash } from 'node:crypto';
import type { GatewaySetUp } from '../home/gateway-set-up.ts';
import type { World } from '../home/world.ts';
import { reportFrame } from './frames.ts';
import { GatewayLink } from './gateway-link.ts';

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
  /** The open hotspots in a home, each with the address of its router, which is the gateway. */
  hotspots(homeId: string): Promise<{ ssid: string; address: string }[]>;
  /** A phone has left a hotspot of that home, and so has its link. */
  leaveHotspots(homeId: string): Promise<void>;
  /** Ends every open link, as a phone does that leaves the Wi-Fi. */
  cutConnections(): Promise<void>;
  close(): Promise<void>;
}

const ANNOUNCED = ['Gateway', 'TouchPanelGateway', 'SwitchGateway', 'HalvoGateway_KQ4'];

/** Gives the gateways of all homes their links; each opens when first looked for. */
export function openLocalLinks(world: World): LocalLinks {
  const links = new Map<string, Promise<GatewayLink | undefined>>();
  const hotspots = new Map<GatewaySetUp, Promise<GatewayLink | undefined>>();
  const opened = () => Promise.all([...links.values(), ...hotspots.values()]);

  const stopListening = world.listen(async (home, report) => {
    const frame = reportFrame(report);
    if (!frame) return;
    const own = [...links].filter(([serial]) => home.things[serial]);
    for (const [, link] of own) (await link)?.send(frame);
  });

  return {
    discover: async (homeId) => {
      const home = world.homes.get(homeId);
      if (!home) return [];
      const serials = Object.keys(home.things).filter((serial) => {
        const { gateway } = home.things[serial];
        return gateway?.alive && ANNOUNCED.includes(gateway.type ?? '');
      });
      // A machine with a single loopback address has room for one gateway: the main one comes first.
      serials.sort((serial) => (serial === home.mainGateway ? -1 : 1));
      const records = [...serials, ...home.unbound].map(async (serial) => {
        const link = links.get(serial) ?? new GatewayLink(home, serial).open();
        links.set(serial, link);
        const address = (await link)?.address;
        return address
          ? [{ SN: serial, MAC: macOf(serial), wifi_mode: home.wifiMode, address }]
          : [];
      });
      return (await Promise.all(records)).flat();
    },
    hotspots: async (homeId) => {
      const home = world.homes.get(homeId);
      if (!home) return [];
      const open = [...home.setUps.values()].filter(({ state }) => state === 'hotspot');
      const records = open.map(async (setUp) => {
        const link = hotspots.get(setUp) ?? new GatewayLink(home, setUp.serial, setUp).open();
        hotspots.set(setUp, link);
        const address = (await link)?.address;
        return address ? [{ ssid: setUp.ssid, address }] : [];
      });
      return (await Promise.all(records)).flat();
    },
    leaveHotspots: async (homeId) => {
      for (const setUp of world.homes.get(homeId)?.setUps.values() ?? []) {
        (await hotspots.get(setUp))?.cut();
      }
    },
    cutConnections: async () => (await opened()).forEach((link) => link?.cut()),
    close: async () => {
      stopListening();
      await Promise.all((await opened()).map((link) => link?.close()));
    },
  };
}

function macOf(serial: string): string {
  const digits = createHash('md5').update(serial).digest('hex').slice(0, 6).match(/../g)!;
  return ['18', 'FE', '34', ...digits].join(':').toUpperCase();
}
