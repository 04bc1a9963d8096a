/*
 * Plays the phone's Wi-Fi: networks come from a fixed list and from the gateway hotspots that a
 * simulator reports, and joining changes the phone's shared state. Asking for the router on a
 * gateway's hotspot also starts a watch, which looks again every half second and returns the phone
 * to its home network when the hotspot is gone.
 */
import type { WifiNetwork, WifiPlugin } from '../wifi';
import { leaveHotspots, lookAround } from './around';
import { LOCK_HOTSPOT, NETWORKS, isHotspot, join } from './networks';
import { HOME_NETWORK, type PhoneState, simulatedPhone } from './phone';

const NOTICES_LOSS_MS = 500;

/** Without a simulator, no gateway is near. */
const gatewayHotspots = () =>
  lookAround<{ ssid: string; address: string }>('hotspots').catch(() => []);

export class SimulatedWifi implements WifiPlugin {
  private readonly phone = simulatedPhone();
  private watch?: ReturnType<typeof setTimeout>;
  private hasJoined = false;

  async getRouterAddress(): Promise<{ address: string }> {
    const { ssid, router } = this.onWifi();
    // The lock's hotspot is not among those the simulator reports, so it is answered like an
    // ordinary network and not watched.
    if (!isHotspot(ssid) || ssid === LOCK_HOTSPOT) return { address: router };
    const address = await this.stayOn(ssid);
    if (!address) throw new Error('not connected to a Wi-Fi network');
    return { address };
  }

  async getConnectedSSID(): Promise<{ ssid: string }> {
    const { kind, state } = this.phone;
    if (kind === 'ios' && !state.permissions.includes('location')) throw new Error('not permitted');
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
    const networks = await this.inReach();
    return { networks: networks.map(({ ssid, frequency }) => ({ SSID: ssid, frequency })) };
  }

  /** Android asks its user before it leaves a network for an app. */
  async connect({ ssid, password = '' }: { ssid: string; password?: string }): Promise<void> {
    const networks = ssid === LOCK_HOTSPOT ? this.alwaysThere() : await this.inReach();
    const isThere = networks.some((it) => it.ssid === ssid && it.password === password);
    // The user is asked only if name and password both match. A network without a password has an
    // empty one here, which is also the default.
    if (!isThere || this.phone.ask('joinWifi') !== 'yes') throw new Error('could not join');
    join(ssid);
    this.hasJoined = true;
  }

  async leave(): Promise<void> {
    // Only a hotspot that `connect` has joined is left. An ordinary network stays, and so does a
    // hotspot that the phone was on without it.
    const isThere = this.hasJoined && isHotspot(this.phone.state.ssid);
    this.hasJoined = false;
    if (!isThere) return;
    join(HOME_NETWORK);
    // By now the phone is back on its network, so a failure here is of no account.
    await leaveHotspots().catch(() => undefined);
  }

  async isLocationEnabled(): Promise<{ enabled: boolean }> {
    return { enabled: this.phone.state.location };
  }

  /** Tells the router of a gateway's hotspot. When that closes, the phone falls back to its usual network. */
  private async stayOn(ssid: string): Promise<string | undefined> {
    const address = (await gatewayHotspots()).find((it) => it.ssid === ssid)?.address;
    // The phone may have changed networks during the lookup. Without this check, the lines below
    // could pull it off its new network; returning here also ends the watch.
    if (this.phone.state.ssid !== ssid) return undefined;
    // Each call for the router comes through here, too: without this, several watches would run
    // side by side.
    clearTimeout(this.watch);
    if (address) this.watch = setTimeout(() => void this.stayOn(ssid), NOTICES_LOSS_MS);
    else join(HOME_NETWORK);
    return address;
  }

  private async inReach() {
    const gateways = await gatewayHotspots();
    const open = gateways.map(({ ssid }) => ({ ssid, password: '', frequency: 2412 }));
    return [...this.alwaysThere(), ...open];
  }

  private alwaysThere() {
    const hotspot = { ssid: LOCK_HOTSPOT, password: '', frequency: 2412 };
    // The lock's hotspot is there only while devices are in reach; the list of networks is copied,
    // not added to.
    return this.phone.state.devicesInReach ? [...NETWORKS, hotspot] : NETWORKS;
  }

  private onWifi(): PhoneState {
    const { state } = this.phone;
    if (state.connection !== 'wifi') throw new Error('not connected to a Wi-Fi network');
    return state;
  }
}
