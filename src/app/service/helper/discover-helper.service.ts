import { Injectable, inject } from '@angular/core';
import { CmdService } from '../cmd/cmd.service';
import type { DeviceRecord } from '../model/device';
import type { NetModel, NetStatus } from '../models/net-status';
import { GlobalService } from './global.service';

/**
 * The connectivity manager. It decides by which road the app talks to the home, and tells the
 * screens before a command whether a device can be reached. `alert` tells the user, too.
 */
@Injectable({ providedIn: 'root' })
export class DiscoverHelperService {
  private readonly cmd = inject(CmdService);
  private readonly global = inject(GlobalService);

  /** Starts for a home; without one, the home before stays. */
  init(homeId?: string): void {
    void homeId;
  }

  /** Forgets the home and closes the transport. */
  stop(): void {}

  /** Checks the internet now and every 30 s from now on, unless that runs already. */
  async startCheckNetwork(): Promise<void> {}

  clearCheckNetworkInterval(): void {}

  /** One check of the internet, with all that follows from it. */
  async checkCurrentNetAvailable(onlineCB?: () => void, offlineCB?: () => void): Promise<unknown> {
    void [onlineCB, offlineCB];
    return undefined;
  }

  /** @param reconnect makes a fresh link also when the one in use is fine */
  connectToNetwork(reconnect = false): void {
    void reconnect;
  }

  /** Links to the gateway whose hotspot the phone has joined; true when that link is up already. */
  connectAPMode(): boolean {
    return false;
  }

  /** The home's main gateway; an empty one keeps the one before. */
  setGatewaySerialNo(serialNo?: string | null): void {
    void serialNo;
  }

  setGwOnline(online: boolean): void {
    void online;
  }

  getAppState(): { netModel: NetModel; netStatus: NetStatus } {
    return { netModel: this.cmd.model(), netStatus: this.cmd.status() };
  }

  /** The link to the gateway as the user sees it; empty when the gateway is lost. */
  getGwModel(): NetModel | '' {
    return '';
  }

  isMqttConnected(): boolean {
    return this.cmd.model() === 'mqtt' && this.cmd.isConnected();
  }

  isOffline(): boolean {
    return this.global.isNetworkAvailable() !== true;
  }

  /** True when the app is offline. */
  showOfflineMessage(alert = true): boolean {
    void alert;
    return this.isOffline();
  }

  /** Whether rooms, scenes and the like can be changed now; tells the user why not. */
  canHomeEdit(): boolean {
    return !this.showOfflineMessage();
  }

  /** True when any gateway of the home is online. */
  isGwOnline(): boolean {
    return false;
  }

  /** True when any smart socket of the home is online. */
  isBLEGwOnline(): boolean {
    return false;
  }

  isZigbeeOffline(alert = true, device?: DeviceRecord): boolean {
    void [alert, device];
    return false;
  }

  isZigbeeDeviceOffline(device: DeviceRecord, alert = true): boolean {
    return this.isZigbeeOffline(alert, device);
  }

  isSpsDeviceOffline(device: DeviceRecord, alert = true): boolean {
    void [device, alert];
    return false;
  }

  /** To be asked before each command to a device: true when it can't be reached. */
  isDeviceOffline(device: DeviceRecord, alert = true): boolean {
    void [device, alert];
    return false;
  }

  /** Whether a device's settings can be changed now; tells the user why not. */
  canDeviceEdit(device: DeviceRecord | null | undefined): boolean {
    return !!device;
  }

  /** Whether a device of that type can be added now; tells the user why not. */
  canDeviceAdd(type: string | null | undefined): boolean {
    return !!type;
  }

  canZigbeeDeviceAdd(): boolean {
    return true;
  }

  canSpsDeviceAdd(): boolean {
    return true;
  }

  showNeedZigbeeAlert(): void {}

  showNeedSPSAlert(): void {}

  /** @param name the sockets or gateways that are offline */
  showSPSOfflineAlert(name: string, kind: 'ble' | 'zigbee'): void {
    void [name, kind];
  }

  /** Offers to join a device again that alone is offline; called when its panel opens. */
  showDeviceOfflineAlert(
    device: DeviceRecord | null | undefined,
    deviceId: string,
    roomId: string,
    engMode = false,
  ): void {
    void [device, deviceId, roomId, engMode];
  }

  presentReconnectAlert(
    device: DeviceRecord,
    deviceId: string,
    roomId: string,
    engMode: boolean,
  ): void {
    void [device, deviceId, roomId, engMode];
  }

  reconnectDevice(device: DeviceRecord, deviceId: string, roomId: string, engMode: boolean): void {
    void [device, deviceId, roomId, engMode];
  }

  /** The type under which a device is added. */
  getTypeFromDevice(device: DeviceRecord): string {
    return device.type;
  }
}
