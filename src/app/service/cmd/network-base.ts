import { makeLive } from '../../utils/live';
import type { EventBusService } from '../event/event-bus.service';
import { CmdCustomEvent, CmdNetEvent } from '../event/cmd-events';
import type { LogService } from '../log.service';
import type { CmdBody, CmdRecord } from '../model/cmd-body';
import { NetStatus, type TransportModel } from '../model/net-status';
import type { ReplyEvent } from '../model/reply-event';
import type { StorageService } from '../storage.service';
import type { Sockets } from './sockets';

/** What every transport needs of the app. */
export interface TransportServices {
  bus: EventBusService;
  storage: StorageService;
  log: LogService;
  sockets: Sockets;
}

const STATUS_EVENTS = {
  [NetStatus.CLOSED]: CmdNetEvent.Closed,
  [NetStatus.CONNECTED]: CmdNetEvent.Connected,
  [NetStatus.CONNECTING]: CmdNetEvent.Connecting,
  [NetStatus.CLOSING]: CmdNetEvent.Closing,
} as const;

const CONNECTED_EVENTS = {
  mqtt: CmdCustomEvent.MqttConnected,
  ws: CmdCustomEvent.WsConnected,
  wss: CmdCustomEvent.WssConnected,
} as const;

/**
 * One connection to a home. It never reconnects by itself: the connectivity manager makes a new
 * transport when a closed one is to be replaced.
 */
export abstract class NetworkBase {
  status: NetStatus = NetStatus.CLOSED;
  /** Its socket closed without ever having opened. */
  wasRefused = false;
  private replaced = false;

  constructor(
    protected readonly services: TransportServices,
    readonly model: TransportModel,
    public serialNo: string | null,
  ) {
    makeLive(this, ['status']);
  }

  abstract connect(): void;
  abstract close(): void;
  /** True when the command was handed over for sending; whether it arrives is another matter. */
  abstract send(command: CmdBody | CmdRecord): boolean;

  /** Only the cloud has something to ask for. */
  sendShadow(serialNo: string): boolean {
    void serialNo;
    return false;
  }

  /** Ends without a word: another transport has taken over, and the two must not be confused. */
  retire(): void {
    this.replaced = true;
    this.close();
  }

  setSerialNo(serialNo: string | null): void {
    this.services.log.log('NetworkBase setSerialNo', serialNo);
    this.serialNo = serialNo;
  }

  isConnected(): boolean {
    return this.status === NetStatus.CONNECTED;
  }

  /** Open to all appearances, though nothing passes any more. */
  isDead(): boolean {
    return false;
  }

  /** The status is in force before anybody hears of it: listeners ask for it. */
  protected setStatus(status: NetStatus): void {
    this.status = status;
    if (!this.replaced) this.services.bus.publish(STATUS_EVENTS[status], { status });
  }

  /** Publishes what the home has sent. */
  protected pulishEvent(topic: string, event: ReplyEvent): void {
    if (this.replaced) return;
    if (!isProtocolTopic(topic)) {
      this.services.log.warn('NetworkBase dropped a message without a topic of the protocol');
      return;
    }
    this.services.bus.publish(topic, event);
  }

  protected onOpen(): void {
    // Closed while it was opening: `onClose` comes next.
    if (this.status !== NetStatus.CONNECTING) return;
    this.services.log.log('NetworkBase onOpen', this.model);
    this.setStatus(NetStatus.CONNECTED);
    if (!this.replaced) this.services.bus.publish(CONNECTED_EVENTS[this.model]);
  }

  protected onError(): void {
    this.services.log.log('NetworkBase onError', this.model);
    if (!this.replaced) this.services.bus.publish(CmdNetEvent.Error);
  }

  protected onClose(code?: number): void {
    this.services.log.log('NetworkBase onClose', this.model, code);
    this.wasRefused ||= this.status === NetStatus.CONNECTING;
    this.setStatus(NetStatus.CLOSED);
  }

  protected getClientId(): string | null {
    return this.services.storage.getLocalStorageItem('clientId') || null;
  }
}

/** Every topic of the protocol holds a "/", and no event of the app does: a gateway can't speak for the app. */
function isProtocolTopic(topic: string): topic is `${string}/${string}` {
  return topic.includes('/');
}
