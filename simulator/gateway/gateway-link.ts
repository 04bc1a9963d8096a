import { createServer as createPlainServer, type Server } from 'node:http';
import { createServer as createTlsServer } from 'node:https';
import type { TLSSocket } from 'node:tls';
import { WebSocketServer, type WebSocket } from 'ws';
import { execute } from '../home/commands.ts';
import type { GatewaySetUp } from '../home/gateway-set-up.ts';
import type { Answer } from '../home/messages.ts';
import type { SimHome } from '../home/sim-home.ts';
import { serverIdentity } from './certificates.ts';
import { answerFrame, commandFrame } from './frames.ts';

const PLAIN_PORT = 7681;
const TLS_PORT = 7680;

/** The two ports of one gateway, on a loopback address of its own. */
export class GatewayLink {
  address = '';
  private readonly sockets = new WebSocketServer({ noServer: true });
  private servers: Server[] = [];

  /** @param hotspot with this, it is the link of its hotspot, and ends with that */
  constructor(
    private readonly home: SimHome,
    private readonly serial: string,
    private readonly hotspot?: GatewaySetUp,
  ) {
    this.sockets.on('connection', (socket: WebSocket) => {
      // What a command throws must not leave the connection stuck.
      socket.on('message', (data) => setImmediate(() => this.onFrame(socket, String(data))));
      socket.on('error', () => socket.terminate());
    });
  }

  /** Other gateways and other simulators have their addresses already: the first free one is it, if any. */
  async open(): Promise<this | undefined> {
    const servers = [this.plainServer(), this.tlsServer()];
    for (let last = 1; last < 255; last++) {
      // The first address is the phone's router at home: a hotspot takes it only where there is no other.
      this.address = `127.0.0.${this.hotspot ? 255 - last : last}`;
      try {
        await listen(servers[0], PLAIN_PORT, this.address);
        await listen(servers[1], TLS_PORT, this.address);
        this.servers = servers;
        return this;
      } catch (error) {
        servers.forEach((server) => server.close());
        const { code } = error as NodeJS.ErrnoException;
        if (code !== 'EADDRINUSE' && code !== 'EADDRNOTAVAIL') throw error;
      }
    }
    return undefined;
  }

  /** Every app on the link hears everything; the token tells them whose answer it is. */
  send(frame: object): void {
    this.sockets.clients.forEach((socket) => socket.send(JSON.stringify(frame)));
  }

  cut(): void {
    this.sockets.clients.forEach((socket) => socket.terminate());
  }

  async close(): Promise<void> {
    this.cut();
    await Promise.all(
      this.servers.map((server) => new Promise((resolve) => server.close(resolve))),
    );
  }

  private onFrame(socket: WebSocket, text: string): void {
    const command = commandFrame(text, this.serial);
    if (!command) return;
    const answer = (told: Answer) => this.send(answerFrame(told, command));
    if (this.hotspot) {
      this.home.receive(command);
      this.hotspot.hear(command, answer);
      if (this.hotspot.state !== 'hotspot') void this.close();
    } else if (command.topic === 'gateway/exitAP') {
      socket.close();
    } else {
      execute(this.home, command, answer);
    }
  }

  private plainServer(): Server {
    return this.upgrading(createPlainServer());
  }

  /** Only who holds this gateway's own client certificate gets in. */
  private tlsServer(): Server {
    const server = createTlsServer({ ...serverIdentity(this.serial), requestCert: true });
    return this.upgrading(server, (socket) => {
      return socket.authorized && socket.getPeerCertificate().subject.CN === this.serial;
    });
  }

  private upgrading(server: Server, admits: (socket: TLSSocket) => boolean = () => true): Server {
    return server.on('upgrade', (request, socket, head) => {
      if (!admits(socket as TLSSocket)) return void socket.destroy();
      this.sockets.handleUpgrade(request, socket, head, (webSocket) =>
        this.sockets.emit('connection', webSocket),
      );
    });
  }
}

function listen(server: Server, port: number, address: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const settle = (error?: Error) => {
      server.off('listening', settle).off('error', settle);
      if (error) reject(error);
      else resolve();
    };
    server.on('listening', settle).on('error', settle).listen(port, address);
  });
}
