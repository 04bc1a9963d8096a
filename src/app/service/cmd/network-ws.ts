import type { TransportServices } from './network-base';
import { NetworkLocal } from './network-local';

/** The plain link, for a gateway's own hotspot only: neither side proves who it is. */
export class NetworkWs extends NetworkLocal {
  constructor(
    services: TransportServices,
    serialNo: string | null,
    private readonly url: string,
  ) {
    super(services, 'ws', serialNo);
  }

  protected prepare(): void {
    this.open((handlers) => this.services.sockets.openSocket(this.url, handlers));
  }
}
