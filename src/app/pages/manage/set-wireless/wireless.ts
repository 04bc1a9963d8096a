/** The home's Wi-Fi, as the user has entered it. */
export interface Wireless {
  ssid: string;
  /** Stays while `hasPassword` is off: what a device gets is `keyOf`. */
  key: string;
  /** "psk2", "psk" or "wep". */
  encryption: string;
  hasPassword: boolean;
}

const SHORTEST_KEY = 8;
const CHINESE = /[\u4e00-\u9fa5]/g;

export const keyOf = ({ key, hasPassword }: Wireless): string =>
  hasPassword ? key.replace(CHINESE, '') : '';

/** The text that tells why no device could join with this. */
export function faultOf(
  network: Wireless,
  withoutKey = 'gateway.please_enter_password',
): string | undefined {
  if (!network.ssid) return 'gateway.please_enter_ssid';
  if (!network.hasPassword) return undefined;
  const { length } = keyOf(network);
  if (!length) return withoutKey;
  return length < SHORTEST_KEY ? 'gateway.key_minimum_length' : undefined;
}
