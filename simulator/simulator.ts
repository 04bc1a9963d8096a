/*
 * Puts the cloud, broker, local links, video and infrared library around one shared World and one
 * HTTP server. A request gets its CORS headers first, then goes to the first handler whose path
 * fits, with the built app's files as the last resort. The demo accounts and home are in place
 * before the port opens, so the first request already finds them.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { attachBroker } from './broker/broker.ts';
import { addDemoTemplate } from './cloud/areas/template.ts';
import { Cloud } from './cloud/cloud.ts';
import { TROUBLE_NUMBERS } from './cloud/trouble-numbers.ts';
import { Control } from './control/control.ts';
import { openTlsSockets } from './control/tls-sockets.ts';
import { openLocalLinks } from './gateway/local-links.ts';
import { World } from './home/world.ts';
import { CODE_LIBRARY, CodeLibrary } from './infrared/code-library.ts';
import { download } from './static/downloads.ts';
import { notice } from './static/notices.ts';
import { PUBLIC_FILES } from './static/public-files.ts';
import { StaticFiles } from './static/static-files.ts';
import { clip } from './video/clips.ts';
import { VideoSignalling } from './video/video-signalling.ts';

export interface Simulator {
  address: string;
  cloud: Cloud;
  world: World;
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
  const world = new World();
  const server = createServer();
  const broker = attachBroker(server, world);
  const cloud = new Cloud(world, broker);
  const links = openLocalLinks(world);
  const control = new Control(cloud, links);
  const video = new VideoSignalling(world, broker);
  const library = new CodeLibrary();
  openTlsSockets(server);
  const files = new StaticFiles(options.staticRoot ?? 'dist/development/browser');
  // Found from this module's own folder, so the folder that the process is started in doesn't
  // matter.
  const pictures = new StaticFiles(join(import.meta.dirname, 'static'));
  const helpSite = new StaticFiles(join(import.meta.dirname, '../help-site/public'), '/help');
  moveIn(cloud);

  const answer = (request: IncomingMessage, response: ServerResponse): Promise<void> | void => {
    // Without its query, or the exact comparisons below would miss a path such as
    // /television.html?x=1.
    const path = (request.url ?? '').split('?')[0];
    if (path.startsWith('/SH-App/')) return cloud.answer(request, response);
    if (path.startsWith('/simulator/')) return control.answer(request, response);
    if (path.startsWith('/downloads/')) return download(path, response);
    if (path.startsWith('/help/')) return helpSite.answer(request, response);
    if (path.startsWith('/notices/')) return notice(path, response);
    if (path === CODE_LIBRARY) return library.answer(request, response);
    if (path === '/television.html') return pictures.answer(request, response);
    if (path.startsWith('/clips/')) return clip(request, response, cloud.accounts);
    if (video.knows(path)) return video.answer(path, request, response);
    // Each entry is a function of the origin, so links in the reply can lead back to the host name
    // that the client used.
    const publicFile = PUBLIC_FILES[path];
    if (publicFile) {
      response.writeHead(200, { 'Content-Type': 'application/json; charset=utf-8' });
      return void response.end(JSON.stringify(publicFile(`http://${request.headers.host}`)));
    }
    // Just one plain file name fits, without a further slash or dot; the rest falls through to the
    // app's files.
    if (/^\/recommendation\/[\w-]+\.svg$/.test(path)) return pictures.answer(request, response);
    return files.answer(request, response);
  };

  server.on('request', async (request, response) => {
    // An app on a phone, or served from another port, has an origin of its own.
    response.setHeader('Access-Control-Allow-Origin', '*');
    // Authorization is named because the wildcard doesn't cover it.
    response.setHeader('Access-Control-Allow-Headers', '*, Authorization');
    response.setHeader('Access-Control-Allow-Methods', '*');
    // Scripts of another origin can't read the Date header unless it is exposed.
    response.setHeader('Access-Control-Expose-Headers', 'Date');
    // A preflight ends here, before the handlers, which would otherwise take it for a real
    // request.
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();
    try {
      // Awaited, so that a handler's rejected promise lands in the catch as well as a direct
      // throw.
      await answer(request, response);
    } catch (error) {
      console.error(`${request.method} ${request.url}`, error);
      // A handler may fail halfway through its reply. A second writeHead would throw, so then the
      // response is only ended.
      if (!response.headersSent) response.writeHead(500);
      response.end();
    }
  });
  await listen(server, options.port ?? 0);

  // The port is read back from the server, since the one asked for may have been 0.
  return {
    address: `http://localhost:${(server.address() as AddressInfo).port}`,
    cloud,
    world,
    close: async () => {
      await Promise.all([links.close(), broker.close()]);
      world.close();
      // Open connections are cut first, because server.close() calls back only when none is left.
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
    },
  };
}

/** The people whom the README names. */
function moveIn(cloud: Cloud): void {
  const { accounts, households, sms } = cloud;
  const [demo, family] = [
    { telephone: '13800138000', userName: 'demo', nickName: 'Alex', weChat: 'alex' },
    { telephone: '13800138001', userName: 'family', nickName: 'Kim' },
  ].map((person) => {
    sms.fix(person.telephone, '1234');
    return accounts.add({ ...person, password: 'corvant1' });
  });
  // The demo user creates the household, and the second person joins it as a member.
  const { members } = households.create(demo, 'demo', { name: 'Maple Street' });
  members.add(family);
  addDemoTemplate(cloud, demo);

  for (const telephone of TROUBLE_NUMBERS) accounts.add({ telephone, password: 'corvant1' });
}

async function listen(server: Server, port: number): Promise<void> {
  // A taken port shows up as an error event, not as a throw, so it is turned into a rejection that
  // the caller can tell by its code. A port out of range throws inside this callback, which
  // rejects too.
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(port, resolve);
  });
}
