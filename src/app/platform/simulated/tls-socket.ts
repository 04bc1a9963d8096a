/*
 * Carries each connection over a WebSocket to the page's own host. `open` reads both certificate
 * files and sends them, with the target, as the first message; after that, events come in as JSON
 * and text goes out unchanged.
 */
import { FilesystemWeb } from '@capacitor/filesystem/dist/esm/web';
import type { TlsSocketEvent, TlsSocketOptions, TlsSocketPlugin } from '../tls-socket';

/** No browser shows a certificate of its own, so the simulator opens the socket and passes all on. */
export class SimulatedTlsSockets implements TlsSocketPlugin {
  private readonly files = new FilesystemWeb();
  private readonly bridges = new Map<string, WebSocket>();
  private last = 0;

  async open(
    { url, serialNo, password, certificate, authority }: TlsSocketOptions,
    receiver: (event: TlsSocketEvent) => void,
  ): Promise<string> {
    // Counted up before the first `await`, so calls that overlap still get different ids.
    const id = String(++this.last);
    const [p12, ca] = await Promise.all([this.read(certificate), this.read(authority)]);
    const bridge = new WebSocket(`ws://${location.host}/simulator/tls-socket`);
    const opening = JSON.stringify({ url, serialNo, password, p12, ca });
    // A WebSocket can't send before it is open, so the opening message waits for that event.
    bridge.addEventListener('open', () => bridge.send(opening));
    bridge.addEventListener('message', ({ data }) =>
      receiver(JSON.parse(data as string) as TlsSocketEvent),
    );
    // Also runs when the connection fails. After it, `send` and `close` with this id do nothing.
    bridge.addEventListener('close', ({ code }) => {
      this.bridges.delete(id);
      receiver({ type: 'close', code });
    });
    this.bridges.set(id, bridge);
    return id;
  }

  async send({ id, text }: { id: string; text: string }): Promise<void> {
    this.bridges.get(id)?.send(text);
  }

  async close({ id }: { id: string }): Promise<void> {
    this.bridges.get(id)?.close();
  }

  private async read(path: string): Promise<string> {
    return (await this.files.readFile({ path })).data as string;
  }
}
