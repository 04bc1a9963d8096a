import { Injectable, inject } from '@angular/core';
import { parseJson } from '../utils/parse-json';
import type { DeviceRecord, MainGateway } from './model/device';
import type { IotToken } from './model/iot-token';
import { StorageService } from './storage.service';

/** The home that the app is showing. */
@Injectable({ providedIn: 'root' })
export class HomeService {
  private readonly storage = inject(StorageService);
  private gateway: MainGateway | undefined;
  private iotToken: IotToken | undefined;

  getHomeId(): string | null {
    const home = parseJson(this.storage.getLocalStorageItem('home'));
    return (home && (home as { homeId?: string }).homeId) || null;
  }

  /** The home's main gateway, as it was last known. */
  getHomeGateway(): { homeId: string; serialNo: string } | null {
    const stored = this.storage.getLocalStorageItem(`${this.getHomeId()}_homeGateway`);
    return (parseJson(stored) || null) as { homeId: string; serialNo: string } | null;
  }

  getDevices(): DeviceRecord[] {
    return [];
  }

  getDeviceById(id: string): DeviceRecord | undefined {
    return this.getDevices().find((device) => device.id === id);
  }

  getGatewayInfo(): MainGateway | undefined {
    return this.gateway;
  }

  setGatewayInfo(gateway: MainGateway): void {
    if (Object.keys(gateway).length) this.gateway = gateway;
  }

  /** Credentials of the cloud's messages, which the video lock's live view uses, too. */
  setIotToken(token: IotToken): void {
    this.iotToken = token;
  }

  getIotToken(): IotToken | undefined {
    return this.iotToken;
  }
}
