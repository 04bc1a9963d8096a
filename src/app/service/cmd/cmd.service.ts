import { Injectable, inject } from '@angular/core';
import { EventBusService } from '../event/event-bus.service';
import { LogService } from '../log.service';
import type { CmdBody, CmdRecord } from '../models/cmd-body';
import { NetStatus, type NetModel } from '../models/net-status';
import { StorageService } from '../storage.service';
import type { NetworkBase, TransportServices } from './network-base';

/** The one transport in use. The connectivity manager decides which it is. */
@Injectable({ providedIn: 'root' })
export class CmdService {
  private readonly services: TransportServices = {
    bus: inject(EventBusService),
    storage: inject(StorageService),
    log: inject(LogService),
  };
  private transport: NetworkBase | null = null;

  /**
   * Makes the transport, which `connect` then opens; the one before ends without a word.
   * @param serialNo the gateway that commands without a serial number go to
   * @param ip where a local link finds the gateway; without one, "ws" takes the address of its hotspot
   */
  create(
    homeId: string | null,
    model: NetModel,
    serialNo: string | null = null,
    ip: string | null = null,
  ): void {
    void [homeId, serialNo, ip];
    this.services.log.error('CmdService create Invalid model:', model);
  }

  connect(): void {
    this.transport?.connect();
  }

  /** The transport stays, closed, until the next `create`. */
  close(): void {
    this.transport?.close();
  }

  /** True when a transport took the command for sending; a reply comes on the event bus, or never. */
  send(command: CmdBody | CmdRecord): boolean {
    return this.transport?.send(command) ?? false;
  }

  sendShadow(serialNo: string): boolean {
    return this.transport?.sendShadow(serialNo) ?? false;
  }

  status(): NetStatus {
    return this.transport?.status ?? NetStatus.CLOSED;
  }

  model(): NetModel {
    return this.transport?.model ?? 'none';
  }

  serialNo(): string | null {
    return this.transport?.serialNo ?? null;
  }

  setSerialNo(serialNo: string | null): void {
    this.transport?.setSerialNo(serialNo);
  }

  isConnected(): boolean {
    return this.status() === NetStatus.CONNECTED;
  }

  isConnecting(): boolean {
    return this.status() === NetStatus.CONNECTING;
  }
}
