import type { CmdBody, CmdRecord } from '../model/cmd-body';
import { NetStatus } from '../model/net-status';
import type { IotToken } from '../model/iot-token';
import type { BrokerConnection } from './broker-client';
import { readMessage, writeMessage } from './cloud-message';
import type { SocketHandlers } from './local-socket';
import { NetworkBase, type TransportServices } from './network-base';

const RENEWAL_MS = 20 * 60_000;
const HEARTBEAT_MS = 180_000;
/** The client pings every 3 s. It finds a longer silence out by itself, but not while the phone sleeps. */
const SILENCE_MS = 5_000;

export interface CloudAccess {
  /** Credentials for the home's messages; null when the cloud refuses them. */
  fetchCredentials(homeId: string): Promise<IotToken | null>;
  /** The video lock's live view uses the latest ones, too. */
  keepCredentials(credentials: IotToken): void;
  /** The time to sign with. */
  now(): Date;
}

/** The road through the cloud. It lives for one connection. */
export class NetworkMqtt extends NetworkBase {
  private client: BrokerConnection | null = null;
  private clientId: string | null = null;
  private renewal?: ReturnType<typeof setInterval>;
  private heartbeat?: ReturnType<typeof setInterval>;

  constructor(
    services: TransportServices,
    serialNo: string | null,
    private homeId: string | null,
    private readonly cloud: CloudAccess,
  ) {
    super(services, 'mqtt', serialNo);
  }

  connect(): void {
    if (this.status !== NetStatus.CLOSED) {
      this.services.log.log('NetworkMqtt connect -> is not closed.');
      return;
    }
    this.setStatus(NetStatus.CONNECTING);
    this.clientId = this.getClientId();
    if (!this.clientId || !this.homeId) {
      this.services.log.warn('NetworkMqtt connect', this.clientId, this.homeId);
      this.setStatus(NetStatus.CLOSED);
      return;
    }
    void this.openClient(this.clientId, this.homeId);
  }

  close(): void {
    this.homeId = null;
    if (this.status === NetStatus.CLOSED) {
      this.services.log.log('NetworkMqtt close -> is closed.');
    } else if (this.client) {
      this.setStatus(NetStatus.CLOSING);
      this.release();
    } else if (this.status === NetStatus.CONNECTING) {
      this.setStatus(NetStatus.CLOSED);
    }
  }

  send(command: CmdBody | CmdRecord): boolean {
    const { client, homeId, serialNo } = this;
    // A client that still connects would keep the command, and carry it out when nobody expects it any more.
    if (!client || !homeId || !this.isConnected() || this.isDead()) {
      this.services.log.warn('NetworkMqtt send: no connection', command.topic);
      return false;
    }
    const clientToken = `APP-${this.clientId}`;
    const message = writeMessage(command, { homeId, serialNo, clientToken });
    if (!message) {
      this.services.log.warn('NetworkMqtt send: no gateway', command.topic);
      return false;
    }
    this.publish(client, message.topic, message.text);
    this.services.log.log('NetworkMqtt send', command.topic, command.serialNo || serialNo);
    return true;
  }

  override isDead(): boolean {
    return this.isConnected() && !!this.client && this.client.silentFor() > SILENCE_MS;
  }

  /** The heartbeat: has the cloud send the state of the home's things. */
  override sendShadow(): boolean {
    if (!this.client) return false;
    this.publish(this.client, `tarnel/${this.homeId}/req`, '');
    return true;
  }

  private async openClient(clientId: string, homeId: string): Promise<void> {
    try {
      const [credentials, connectBroker] = await Promise.all([
        this.cloud.fetchCredentials(homeId),
        this.services.sockets.loadBrokerClient(),
      ]);
      // Closed meanwhile, or replaced.
      if (this.status !== NetStatus.CONNECTING) return;
      if (!credentials) {
        this.setStatus(NetStatus.CLOSED);
        return;
      }
      this.cloud.keepCredentials(credentials);
      const handlers: SocketHandlers = {
        onOpen: () => this.onConnect(homeId),
        onMessage: (text) => this.onMessage(text),
        onError: () => this.onError(),
        onClose: () => this.onClose(),
      };
      this.client = connectBroker(clientId, credentials, handlers, this.cloud.now());
    } catch (error) {
      this.services.log.error('NetworkMqtt connect', error);
      if (this.status === NetStatus.CONNECTING) this.setStatus(NetStatus.CLOSED);
    }
  }

  private onConnect(homeId: string): void {
    // The home's state is fetched upon "connected". Any sooner, a change could fall between it and the first report.
    this.client?.subscribe(`tarnel/${homeId}/rsp`, () => this.onHearing(homeId));
  }

  private onHearing(homeId: string): void {
    this.onOpen();
    // A listener may have closed it already.
    if (!this.client) return;
    this.renewal = setInterval(() => void this.renewCredentials(homeId), RENEWAL_MS);
    this.heartbeat = setInterval(() => this.sendShadow(), HEARTBEAT_MS);
    this.sendShadow();
  }

  private async renewCredentials(homeId: string): Promise<void> {
    try {
      const credentials = await this.cloud.fetchCredentials(homeId);
      if (credentials && this.isConnected()) this.cloud.keepCredentials(credentials);
      else clearInterval(this.renewal);
    } catch (error) {
      this.services.log.error('NetworkMqtt renewCredentials', error);
    }
  }

  private onMessage(text: string): void {
    const message = readMessage(text);
    if (!message) {
      this.services.log.warn('NetworkMqtt dirty data');
      return;
    }
    const { topic, error } = message.event.data;
    this.services.log.log('NetworkMqtt onMessage', topic, error);
    this.pulishEvent(message.name, message.event);
  }

  private publish(client: BrokerConnection, topic: string, text: string): void {
    client.publish(topic, text).catch((error: unknown) => {
      this.services.log.warn('NetworkMqtt publish', topic, error);
    });
  }

  protected override onClose(): void {
    super.onClose();
    this.release();
  }

  private release(): void {
    clearInterval(this.renewal);
    clearInterval(this.heartbeat);
    this.client?.end();
    this.client = null;
  }
}
