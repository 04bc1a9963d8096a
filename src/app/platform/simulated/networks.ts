/*
 * Holds the Wi-Fi networks around the simulated phone and the rules for using them. Two views
 * exist side by side: what a device can see and enter, and which network the phone itself is on,
 * which is read from and written to the phone's state.
 */
import { HOME_NETWORK, simulatedPhone } from './phone';

export interface Credentials {
  ssid: string;
  password: string;
}

interface Network extends Credentials {
  frequency: number;
  signal: number;
}

export const LOCK_HOTSPOT = 'Corvant_Lock';

/** The routers near the simulated phone. */
export const NETWORKS: Network[] = [
  { ssid: HOME_NETWORK, password: 'corvant1', frequency: 2437, signal: -48 },
  { ssid: HOME_NETWORK, password: 'corvant1', frequency: 5180, signal: -55 },
  { ssid: 'Maple Street 5G', password: 'corvant1', frequency: 5745, signal: -58 },
  { ssid: 'Garden House', password: 'corvant1', frequency: 2412, signal: -71 },
  { ssid: 'Linden Cafe', password: '', frequency: 2462, signal: -84 },
];

/** Devices know only the 2.4 GHz band. */
export const SEEN_BY_DEVICES = NETWORKS.filter(({ frequency }) => frequency < 3000);

/** Whether a device gets into the network with this. */
export const letsIn = ({ ssid, password }: Credentials): boolean =>
  SEEN_BY_DEVICES.some((network) => network.ssid === ssid && network.password === password);

/**
 * Being on the lock's network isn't enough: with `devicesInReach` off, the lock counts as absent.
 */
export function isOnLockHotspot(): boolean {
  const { connection, ssid, devicesInReach } = simulatedPhone().state;
  return connection === 'wifi' && ssid === LOCK_HOTSPOT && devicesInReach;
}

/** It leads to no internet. */
export const isHotspot = (ssid: string): boolean => ssid.startsWith('Corvant_');

/**
 * Checks no password; callers do that themselves where it matters. `Garden House` brings internet,
 * `Corvant_Lock` takes it away.
 */
export const join = (ssid: string): void =>
  simulatedPhone().change({ connection: 'wifi', ssid, internet: !isHotspot(ssid) });
