import { phonePlugin } from './phone';

/** A network in reach, on one band: the same name may be listed twice. */
export interface WifiNetwork {
  SSID: string;
  /** In MHz. */
  frequency: number;
}

export interface WifiPlugin {
  /** The router of the network that the phone is on; fails without a Wi-Fi connection. */
  getRouterAddress(): Promise<{ address: string }>;
  /** The name of that network, without quotation marks; fails likewise. */
  getConnectedSSID(): Promise<{ ssid: string }>;

  // Only Android allows the rest.

  /** Looks around, and tells what it has seen. */
  scan(): Promise<{ networks: WifiNetwork[] }>;
  startScan(): Promise<void>;
  getScanResults(): Promise<{ networks: WifiNetwork[] }>;
  /** With `bindAll`, the app's traffic goes through this network even if it has no internet. */
  connect(network: {
    ssid: string;
    bindAll: boolean;
    password?: string;
    algorithm?: string;
    hidden: boolean;
  }): Promise<void>;
  /** Ends what `connect` has begun: the app is back on the phone's usual network. */
  leave(): Promise<void>;
  isLocationEnabled(): Promise<{ enabled: boolean }>;
}

export const wifi = phonePlugin<WifiPlugin>(
  'Wifi',
  SIMULATED_PHONE && (() => import('./simulated/wifi').then((m) => new m.SimulatedWifi())),
);
