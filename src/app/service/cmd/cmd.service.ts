import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '../../../environments/environment';
import { Changes } from '../../utils/live';
import { CloudClock } from '../api/cloud-clock';
import { HttpApiService } from '../api/http-api.service';
import { EventBusService } from '../event/event-bus.service';
import { CertificateHelperService } from '../helper/certificate-helper.service';
import { HomeService } from '../home.service';
import { LogService } from '../log.service';
import type { CmdBody, CmdRecord } from '../model/cmd-body';
import { NetStatus, type NetModel, type TransportModel } from '../model/net-status';
import { StorageService } from '../storage.service';
import type { NetworkBase, TransportServices } from './network-base';
import { type CloudAccess, NetworkMqtt } from './network-mqtt';
import { NetworkWs } from './network-ws';
import { NetworkWss } from './network-wss';
import { SOCKETS } from './sockets';

/** The one transport in use. The connectivity manager decides which it is. */
@Injectable({ providedIn: 'root' })
export class CmdService {
  private readonly api = inject(HttpApiService);
  private readonly certificates = inject(CertificateHelperService);
  private readonly home = inject(HomeService);
  private readonly clock = inject(CloudClock);
  private readonly services: TransportServices = {
    bus: inject(EventBusService),
    storage: inject(StorageService),
    log: inject(LogService),
    sockets: inject(SOCKETS),
  };
  /** What these services need themselves leads back here. */
  private readonly cloud: CloudAccess = {
    fetchCredentials: async (homeId) => {
      const reply = await firstValueFrom(this.api.getAWSCredential(homeId));
      return reply?.code === 200 ? reply.body : null;
    },
    keepCredentials: (credentials) => this.home.setIotToken(credentials),
    now: () => this.clock.now(),
  };
  private isGivenUp = false;
  private transport: NetworkBase | null = null;
  private readonly transports = new Changes();

  /**
   * Makes the transport, which `connect` then opens; the one before ends without a word.
   * @param serialNo the gateway that commands without a serial number go to
   * @param ip where a local link finds the gateway; without one, "ws" takes the address of its hotspot
   */
  create(
    homeId: string | null,
    model: TransportModel,
    serialNo: string | null = null,
    ip: string | null = null,
  ): void {
    this.transport?.retire();
    this.isGivenUp = false;
    this.transport = this.make(homeId, model, serialNo, ip);
    this.transports.tell();
  }

  connect(): void {
    this.transport?.connect();
  }

  /** The transport stays, closed, until the next `create`. */
  close(): void {
    this.isGivenUp = true;
    this.transport?.close();
  }

  /** True when a transport took the command for sending; a reply comes on the event bus, or never. */
  send(command: CmdBody | CmdRecord): boolean {
    if (this.transport?.send(command)) return true;
    if (!this.isConnected() || this.isDead()) {
      this.services.bus.publish('no_road', this.isConnecting());
    }
    return false;
  }

  sendShadow(serialNo: string): boolean {
    return this.transport?.sendShadow(serialNo) ?? false;
  }

  status(): NetStatus {
    this.transports.track();
    return this.transport?.status ?? NetStatus.CLOSED;
  }

  model(): NetModel {
    this.transports.track();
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

  /** Open to all appearances, though nothing passes any more. */
  isDead(): boolean {
    return this.transport?.isDead() ?? false;
  }

  /** Closed, though nobody asked for that. */
  isLost(): boolean {
    return this.transport?.status === NetStatus.CLOSED && !this.isGivenUp;
  }

  /** The cloud gave credentials, and the broker didn't let them in. */
  wasRefusedByBroker(): boolean {
    return this.transport?.model === 'mqtt' && this.transport.wasRefused;
  }

  private make(
    homeId: string | null,
    model: TransportModel,
    serialNo: string | null,
    ip: string | null,
  ): NetworkBase {
    switch (model) {
      case 'mqtt':
        return new NetworkMqtt(this.services, serialNo, homeId, this.cloud);
      case 'ws':
        return new NetworkWs(this.services, serialNo, ip ? `ws://${ip}:7681` : environment.ws);
      case 'wss':
        return new NetworkWss(this.services, serialNo, ip, (serial) =>
          this.certificates.certificateFiles(serial),
        );
    }
  }
}
