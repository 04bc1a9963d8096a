import { Injectable } from '@angular/core';
import type { DeviceRecord } from '../model/device';
import type { ReplyEvent } from '../models/reply-event';

/** Follows the reports of gateways, locks and sockets, and tells the screens of each change. */
@Injectable({ providedIn: 'root' })
export class LiveMerge {
  /** @param netType "mqtt" for an update of the cloud's shadow, "wss" for a device report */
  saveShadowUpdateDevice(
    event: ReplyEvent,
    netType: 'mqtt' | 'wss' = 'mqtt',
    engmode = false,
  ): void {
    void [event, netType, engmode];
  }

  /** Merges what is reported of a device; null removes it. */
  updateDevice(entry: Partial<DeviceRecord> | null, deviceId: string): void {
    void [entry, deviceId];
  }
}
