/*
 * Plays the conversation with a lock over its hotspot. `onConnectSocket` has to come first, as
 * scanning and configuring need the open socket. Once configured, the lock closes its hotspot,
 * which sends the phone back to the home network, and later appears online if the credentials were
 * right.
 */
import { WebPlugin } from '@capacitor/core';
import type { LockModulePlugin, ModuleScanItem } from '../lock-module';
import { setOnline } from './around';
import { type Credentials, SEEN_BY_DEVICES, isOnLockHotspot, join, letsIn } from './networks';
import { HOME_NETWORK, simulatedPhone } from './phone';

const HOTSPOT_CLOSES_AFTER_MS = 1_000;
const JOINS_AFTER_MS = 3_000;
/** The simulated cloud never hears of this code, as of a lock that stays outside the network. */
const UNHEARD = '0000000000000000';

/** A lock that has opened its hotspot. */
export class SimulatedLockModule extends WebPlugin implements LockModulePlugin {
  private readonly phone = simulatedPhone();
  private isOpen = false;

  constructor() {
    super();
    // Leaving the hotspot breaks the socket. Clearing `isOpen` first means that `lost` is told
    // once, and not at all after `close`.
    this.phone.on('change', () => {
      if (!this.isOpen || isOnLockHotspot()) return;
      this.isOpen = false;
      this.notifyListeners('lost', {});
    });
  }

  async onConnectSocket(): Promise<void> {
    // Decided by the network at this moment; off the hotspot the next line throws, and the lock
    // isn't reported as offline.
    this.isOpen = isOnLockHotspot();
    this.needSocket();
    // It has left its network for the hotspot.
    this.report(false);
  }

  async scan(): Promise<{ list: ModuleScanItem[] }> {
    this.needSocket();
    return {
      list: SEEN_BY_DEVICES.map(({ ssid, password, signal }, index) => ({
        SSID: ssid,
        index,
        securityType: password ? 3 : 0,
        signal,
      })),
    };
  }

  async sendDPMSet(): Promise<void> {
    this.needSocket();
  }

  async sendSSIDPW(network: Credentials): Promise<{ randomNo: string; serialNo: string }> {
    this.needSocket();
    this.phone.do('lockModule.configure', network);
    // Happens with wrong credentials too, so the phone's return home says nothing about success.
    setTimeout(() => join(HOME_NETWORK), HOTSPOT_CLOSES_AFTER_MS);
    // At 3 seconds this falls after the phone's return at 1 second, so the lock comes online when
    // the phone is already home.
    if (letsIn(network)) setTimeout(() => this.report(true), JOINS_AFTER_MS);
    const { uuid, lockSerial } = this.phone.state;
    // Wrong credentials don't reject: they show in a `randomNo` that differs from the phone's
    // `uuid`. Without a `lockSerial`, a `uuid` of `12ab` gives the serial number `LK12ab01`.
    return { randomNo: letsIn(network) ? uuid : UNHEARD, serialNo: lockSerial || `LK${uuid}01` };
  }

  async close(): Promise<void> {
    this.isOpen = false;
    this.phone.do('lockModule.close');
  }

  /** Only a home hears of its lock. */
  private report(isOnline: boolean): void {
    const { lockSerial } = this.phone.state;
    // Not awaited, and failure is ignored, so the lock's conversation goes on without a simulator.
    if (lockSerial) setOnline(lockSerial, isOnline).catch(() => undefined);
  }

  private needSocket(): void {
    if (!this.isOpen) throw new Error('No route to host');
  }
}
