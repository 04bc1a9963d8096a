import { NetStatus } from '../model/net-status';
import type { TransportServices } from './network-base';
import { NetworkLocal } from './network-local';

/** Where a gateway's certificate files lie on the phone, once they are there. */
export type LoadCertificate = (
  serialNo: string,
) => Promise<{ certificate: string; authority: string } | null>;

/** The link on which app and gateway show each other their certificates. */
export class NetworkWss extends NetworkLocal {
  constructor(
    services: TransportServices,
    serialNo: string | null,
    private readonly ip: string | null,
    private readonly loadCertificate: LoadCertificate,
  ) {
    super(services, 'wss', serialNo);
  }

  protected async prepare(): Promise<void> {
    const { serialNo, ip } = this;
    const files = serialNo && (await this.loadCertificate(serialNo).catch(() => null));
    // Closed meanwhile, or replaced.
    if (this.status !== NetStatus.CONNECTING) return;
    if (!serialNo || !files || !ip) {
      this.services.log.warn('NetworkWss connect --> no certificate or address', serialNo, ip);
      this.setStatus(NetStatus.CLOSED);
      return;
    }
    // The password that the files are issued with.
    const password = serialNo.slice(-6);
    const url = `wss://${ip}:7680`;
    this.services.log.log('NetworkWss connect', url, files.certificate);
    const options = { url, serialNo, password, ...files };
    this.open((handlers) => this.services.sockets.openTlsSocket(options, handlers));
  }
}
