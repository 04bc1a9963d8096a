import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Cloud } from './cloud/cloud.ts';
import { StaticFiles } from './static/static-files.ts';

export interface Simulator {
  address: string;
  cloud: Cloud;
  server: Server;
  close(): Promise<void>;
}

export interface SimulatorOptions {
  /** 0 takes a free one. */
  port?: number;
  /** Folder of the built app. */
  staticRoot?: string;
}

/** Starts the outside world of the app on one port. */
export async function startSimulator(options: SimulatorOptions = {}): Promise<Simulator> {
  const cloud = new Cloud();
  cloud.accounts.add({ telephone: '13800138000', userName: 'demo', password: 'corvant1' });
  const files = new StaticFiles(options.staticRoot ?? 'dist/development/browser');

  const answer = (request: IncomingMessage, response: ServerResponse): Promise<void> | void => {
    const path = request.url ?? '';
    if (path.startsWith('/SH-App/')) return cloud.answer(request, response);
    if (path.startsWith('/simulator/reachable')) return void response.end('ok');
    return files.answer(request, response);
  };

  const server = createServer(async (request, response) => {
    // An app on a phone, or served from another port, has an origin of its own.
    response.setHeader('Access-Control-Allow-Origin', '*');
    response.setHeader('Access-Control-Allow-Headers', '*, Authorization');
    response.setHeader('Access-Control-Allow-Methods', '*');
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();
    try {
      await answer(request, response);
    } catch (error) {
      console.error(`${request.method} ${request.url}`, error);
      response.writeHead(500).end();
    }
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(options.port ?? 0, resolve);
  });

  return {
    address: `http://localhost:${(server.address() as AddressInfo).port}`,
    cloud,
    server,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
