import type { PluginListenerHandle } from '@capacitor/core';
import { phonePlugin } from './phone';

/** A network as a lock's Wi-Fi module sees it. */
export interface ModuleScanItem {
  SSID: string;
  index: number;
  securityType: number;
  /** In dBm. */
  signal: number;
}

/** Talks to a lock's Wi-Fi module while the phone is on the module's hotspot. */
export interface LockModulePlugin {
  onConnectSocket(to: {
    host: string;
    port: number;
    ssid: string;
    password: string;
  }): Promise<void>;
  /** The open socket has broken. */
  addListener(event: 'lost', receiver: () => void): Promise<PluginListenerHandle>;
  scan(): Promise<{ list: ModuleScanItem[] }>;
  /** Sets how the module saves power. */
  sendDPMSet(): Promise<void>;
  /** The module answers, closes its hotspot and only then tries the network. */
  sendSSIDPW(network: {
    ssid: string;
    password: string;
    security: number;
    hidden: number;
    url: string;
    bind: number;
  }): Promise<{ randomNo: string; serialNo: string }>;
  close(): Promise<void>;
}

export const lockModule = phonePlugin<LockModulePlugin>(
  'DialogWifi',
  SIMULATED_PHONE &&
    (() => import('./simulated/lock-module').then((m) => new m.SimulatedLockModule())),
);
