import type { ProvisioningStatus, WifiProvisioningPlugin } from '../wifi-provisioning';
import { simulatedPhone } from './phone';
import { type RadioDevice, devicesInReach, idOf } from './radio';

const JOINS_AFTER_MS = 2_000;

/** The devices of `radio.ts` with a serial number. They join any network whose password can be one. */
export class SimulatedProvisioning implements WifiProvisioningPlugin {
  private readonly phone = simulatedPhone();
  private device?: RadioDevice;
  private joinedAt = Infinity;

  async connect({ device: id }: { device: string }): Promise<void> {
    this.device = devicesInReach().find((device) => device.serialPrefix && idOf(device) === id);
    this.joinedAt = Infinity;
    this.needDevice();
  }

  async disconnect(): Promise<void> {
    this.device = undefined;
  }

  async configure({ password }: { ssid: string; password: string }): Promise<void> {
    this.needDevice();
    const canJoin = !password || password.length >= 8;
    this.joinedAt = canJoin ? Date.now() + JOINS_AFTER_MS : Infinity;
  }

  async getStatus(): Promise<{ status: ProvisioningStatus | string }> {
    this.needDevice();
    const status = { connected: Date.now() >= this.joinedAt };
    return { status: this.phone.kind === 'ios' ? JSON.stringify(status) : status };
  }

  /** "B" asks for the serial number (20 letters) and the one-time code (16) to bind the device with. */
  async sendCustomData({ text }: { text: string }): Promise<{ text: string }> {
    const { serialPrefix = '', mac } = this.needDevice();
    if (text !== 'B') return { text: 'S' };
    const { uuid } = this.phone.state;
    return { text: `B${serialPrefix}${uuid}${mac.slice(-2)}${[...uuid].reverse().join('')}` };
  }

  private needDevice(): RadioDevice {
    if (!this.device || !devicesInReach().includes(this.device)) throw new Error('Not connected');
    return this.device;
  }
}
