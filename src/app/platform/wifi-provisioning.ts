import { phonePlugin } from './phone';

/** Puts a device that has a Wi-Fi module on the home's network, over a Bluetooth connection of its own. */
export interface WifiProvisioningPlugin {
  connect(options: { device: string }): Promise<void>;
  disconnect(): Promise<void>;
  /** Mode 1: the device joins the network. */
  configure(options: { mode: 1; ssid: string; password: string }): Promise<void>;
  /** On iOS the state is JSON text. */
  getStatus(): Promise<{ status: ProvisioningStatus | string }>;
  /** Gives the device's answer. */
  sendCustomData(options: { text: string }): Promise<{ text: string }>;
}

export interface ProvisioningStatus {
  /** The device has joined the network. */
  connected?: boolean;
}

export const wifiProvisioning = phonePlugin<WifiProvisioningPlugin>(
  'WifiProvisioning',
  SIMULATED_PHONE &&
    (() => import('./simulated/wifi-provisioning').then((m) => new m.SimulatedProvisioning())),
);
