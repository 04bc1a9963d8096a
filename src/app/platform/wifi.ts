import { phonePlugin } from './phone';

export interface WifiPlugin {
  /** The router of the network that the phone is on; fails without a Wi-Fi connection. */
  getRouterAddress(): Promise<{ address: string }>;
}

export const wifi = phonePlugin<WifiPlugin>(
  'Wifi',
  SIMULATED_PHONE && (() => import('./simulated/wifi').then((m) => new m.SimulatedWifi())),
);
