import type { RoadTrouble } from '../../service/model/net-status';

/** What is wrong with the way to the home's gateways; the words are in "gateway.toast_<trouble>". */
export type GatewayTrouble = '' | 'offline' | 'lan' | 'ap';

interface Connection {
  /** The home has a hub, a touch panel, a switch gateway or a wired one … */
  hasGateway: boolean;
  /** The one that leads the home: without it, most of the home is out of reach. */
  isGatewayAlive: boolean;
  /** … or smart sockets, which are gateways of their own. */
  hasSocket: boolean;
  isSocketAlive: boolean;
  /** The road on which the gateway is reached: "mqtt", "ws", "wss", or empty when it is lost. */
  model: string;
}

/** Undefined for a home without gateways, of which nothing can be said. */
export function gatewayTrouble(at: Connection): GatewayTrouble | undefined {
  if (!at.hasGateway && !at.hasSocket) return undefined;
  if (!at.hasGateway) return at.isSocketAlive ? '' : 'offline';
  // No smart socket is heard on a local road: what the cloud said of it last may be true no more.
  if (at.model === 'wss') return 'lan';
  if (at.model === 'ws') return 'ap';
  return at.isGatewayAlive ? '' : 'offline';
}

interface PhoneSide {
  /** The phone has no network at all. */
  isPhoneOffline: boolean;
  /** Null before the first check. */
  hasInternet: boolean | null;
  /** As above. */
  model: string;
  road: RoadTrouble;
}

/**
 * The key of the words for what is wrong on the phone's side; empty when nothing is. That comes first:
 * what the home said last of its gateways may no longer be true.
 */
export function phoneTrouble(at: PhoneSide): string {
  if (at.isPhoneOffline) return 'home.banner.no_network';
  const isLocal = at.model === 'ws' || at.model === 'wss';
  if (at.hasInternet === false && !isLocal) return 'common.offline';
  return at.road && `home.banner.${at.road}`;
}
