import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import type { PeerCertificate } from 'node:tls';
import { WebSocket, WebSocketServer } from 'ws';

export const TLS_SOCKETS = '/simulator/tls-socket';

interface Opening {
  url: string;
  serialNo: string;
  password: string;
  /** PKCS#12 in Base64. */
  p12: string;
  /** PEM text. */
  ca: string;
}

/**
 * Opens TLS sockets for simulated phones, since no browser shows a certificate of its own. The first
 * message says where to and with what; from then on all is passed through.
 */
export function openTlsSockets(server: Server): void {
  const bridges = new WebSocketServer({ noServer: true });
  bridges.on('connection', (bridge: WebSocket) =>
    bridge.once('message', (data) => connect(bridge, JSON.parse(String(data)) as Opening)),
  );
  server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    if (request.url !== TLS_SOCKETS) return;
    bridges.handleUpgrade(request, socket, head, (bridge) => bridges.emit('connection', bridge));
  });
}

/** A gateway has no host name to compare, but its serial number. */
const isOther = (certificate: unknown, serialNo: string) =>
  (certificate as PeerCertificate).subject.CN !== serialNo;

function connect(bridge: WebSocket, { url, serialNo, password, p12, ca }: Opening): void {
  // Gateways live on this machine: nobody gets further from here.
  if (!/^wss:\/\/127\.\d+\.\d+\.\d+:\d+\/?$/.test(url)) return bridge.terminate();
  const tell = (event: object) => bridge.send(JSON.stringify(event));
  const gateway = new WebSocket(url, {
    pfx: Buffer.from(p12, 'base64'),
    passphrase: password,
    ca,
    checkServerIdentity: (_, certificate) => isOther(certificate, serialNo),
  });
  gateway.on('open', () => tell({ type: 'open' }));
  gateway.on('message', (data) => tell({ type: 'message', text: String(data) }));
  gateway.on('error', () => tell({ type: 'error' }));
  gateway.on('close', (code) => (code === 1000 ? bridge.close(code) : bridge.terminate()));
  bridge.on('message', (data) => {
    if (gateway.readyState === WebSocket.OPEN) gateway.send(String(data));
  });
  bridge.on('close', () => gateway.close());
}
