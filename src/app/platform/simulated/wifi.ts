import type { WifiNetwork, WifiPlugin } from '../wifi';
import { LOCK_HOTSPOT, NETWORKS, join } from './networks';
import { type PhoneState, simulatedPhone } from './phone';

export class SimulatedWifi implements WifiPlugin {
  private readonly phone = simulatedPhone();

  async getRouterAddress(): Promise<{ address: string }> {
    return { address: this.onWifi().router };
  }

  async getConnectedSSID(): Promise<{ ssid: string }> {
    return { ssid: this.onWifi().ssid };
  }

  async scan(): Promise<{ networks: WifiNetwork[] }> {
    await this.startScan();
    return this.getScanResults();
  }

  async startScan(): Promise<void> {
    if (!this.phone.state.location) throw new Error('location is off');
  }

  async getScanResults(): Promise<{ networks: WifiNetwork[] }> {
    return { networks: this.inReach().map(({ ssid, frequency }) => ({ SSID: ssid, frequency })) };
  }

  /** Android asks its user before it leaves a network for an app. */
  async connect({ ssid, password = '' }: { ssid: string; password?: string }): Promise<void> {
    const isThere = this.inReach().some((it) => it.ssid === ssid && it.password === password);
    if (!isThere || this.phone.ask('joinWifi') !== 'yes') throw new Error('could not join');
    join(ssid);
  }

  async isLocationEnabled(): Promise<{ enabled: boolean }> {
    return { enabled: this.phone.state.location };
  }

  private inReach() {
    const hotspot = { ssid: LOCK_HOTSPOT, password: '', frequency: 2412 };
    return this.phone.state.devicesInReach ? [...NETWORKS, hotspot] : NETWORKS;
  }

  private onWifi(): PhoneState {
    const { state } = this.phone;
    if (state.connection !== 'wifi') throw new Error('not connected to a Wi-Fi network');
    return state;
  }
}
