/*
 * Plays a device's Wi-Fi set-up: `connect` picks the device, `configure` fixes the moment at which
 * it will have joined, and `getStatus` compares that moment with the clock. All but `disconnect`
 * fail unless the device is still in reach.
 */
import type { ProvisioningStatus, WifiProvisioningPlugin } from '../wifi-provisioning';
import { type Credentials, letsIn } from './networks';
import { simulatedPhone } from './phone';
import { type RadioDevice, devicesInReach, idOf } from './radio';

const JOINS_AFTER_MS = 2_000;

/** The devices of `radio.ts` with a serial number. They join the networks of `networks.ts`. */
export class SimulatedProvisioning implements WifiProvisioningPlugin {
  private readonly phone = simulatedPhone();
  private device?: RadioDevice;
  private joinedAt = Infinity;

  async connect({ device: id }: { device: string }): Promise<void> {
    this.device = devicesInReach().find((device) => device.serialPrefix && idOf(device) === id);
    // Infinity means never: a new connection must not inherit the joining of an earlier one.
    this.joinedAt = Infinity;
    this.needDevice();
  }

  async disconnect(): Promise<void> {
    this.device = undefined;
    this.phone.do('provisioning.disconnect');
  }

  async configure(network: Credentials): Promise<void> {
    this.needDevice();
    // A network that refuses raises no error here; the status just stays unconnected.
    this.joinedAt = letsIn(network) ? Date.now() + JOINS_AFTER_MS : Infinity;
  }

  async getStatus(): Promise<{ status: ProvisioningStatus | string }> {
    this.needDevice();
    const status = { connected: Date.now() >= this.joinedAt };
    return { status: this.phone.kind === 'ios' ? JSON.stringify(status) : status };
  }

  /** "B" asks for the serial number (20 letters) and the one-time code (16) to bind the device with. */
  async sendCustomData({ text }: { text: string }): Promise<{ text: string }> {
    const { serialPrefix = '', mac } = this.needDevice();
    this.phone.do('provisioning.send', text);
    if (text !== 'B') return { text: 'S' };
    const { uuid } = this.phone.state;
    // The serial number is prefix, uuid and the last two characters of the MAC address; the code
    // is the uuid backwards.
    return { text: `B${serialPrefix}${uuid}${mac.slice(-2)}${[...uuid].reverse().join('')}` };
  }

  private needDevice(): RadioDevice {
    // The comparison is by identity, so `devicesInReach` has to give the same objects each time.
    if (!this.device || !devicesInReach().includes(this.device)) throw new Error('Not connected');
    return this.device;
  }
}
