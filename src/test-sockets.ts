import type { IotToken } from './app/service/model/iot-token';
import type { LocalSocket, SocketHandlers } from './app/service/cmd/local-socket';
import type { Sockets } from './app/service/cmd/sockets';

/** What a transport has opened, seen from the other end. */
export class FakeRoad {
  state: 'opening' | 'open' | 'closing' | 'closed' = 'opening';
  /** When it died without closing. */
  silentSince?: number;
  readonly sent: { topic?: string; text: string }[] = [];

  constructor(
    readonly address: string,
    private readonly handlers: SocketHandlers,
  ) {}

  /** The other end answers. */
  open(): void {
    this.state = 'open';
    this.handlers.onOpen();
  }

  receive(message: object | string): void {
    this.handlers.onMessage(typeof message === 'string' ? message : JSON.stringify(message));
  }

  /** The connection breaks. */
  drop(): void {
    this.state = 'closed';
    this.handlers.onClose(1006);
  }

  /** The app closes it; as in a browser, it hears of the end a little later. */
  close(): void {
    if (this.state === 'closed' || this.state === 'closing') return;
    this.state = 'closing';
    setTimeout(() => this.drop(), 20);
  }
}

/** Stands in for everything that the transports open, for tests without a network. */
export class FakeSockets implements Sockets {
  readonly roads: FakeRoad[] = [];

  /** The roads that the app holds now. There must never be two. */
  get held(): FakeRoad[] {
    return this.roads.filter(({ state }) => state === 'opening' || state === 'open');
  }

  get last(): FakeRoad {
    return this.roads[this.roads.length - 1];
  }

  openSocket = (url: string, handlers: SocketHandlers): LocalSocket => {
    const road = new FakeRoad(url, handlers);
    this.roads.push(road);
    return {
      send: async (text) => void road.sent.push({ text }),
      close: async () => road.close(),
    };
  };

  openTlsSocket = ({ url }: { url: string }, handlers: SocketHandlers): LocalSocket =>
    this.openSocket(url, handlers);

  /** How the broker answers a subscription. */
  agree = (onHearing: () => void) => onHearing();

  loadBrokerClient =
    async () =>
    (clientId: string, { endpoint }: IotToken, handlers: SocketHandlers) => {
      const road = new FakeRoad(`${clientId}@${endpoint}`, handlers);
      this.roads.push(road);
      return {
        subscribe: (topic: string, onHearing: () => void) => {
          road.sent.push({ topic, text: 'subscribe' });
          this.agree(onHearing);
        },
        publish: async (topic: string, text: string) => void road.sent.push({ topic, text }),
        silentFor: () => Date.now() - (road.silentSince ?? Date.now()),
        end: () => road.close(),
      };
    };
}
