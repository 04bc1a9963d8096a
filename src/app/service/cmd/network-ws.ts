import type { TransportServices } from './network-base';
import { NetworkLocal } from './network-local';

/** The plain link: to a gateway's own hotspot, or to one that the home's Wi-Fi doesn't know. */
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
