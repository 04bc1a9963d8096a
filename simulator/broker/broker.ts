import { Aedes, type Client } from 'aedes';
import { randomBytes } from 'node:crypto';
import type { IncomingMessage, Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import { execute } from '../home/commands.ts';
import type { World } from '../home/world.ts';
import { answerMessage, commandIn, recordIn, reportMessage } from './cloud-messages.ts';
import { SignedAddress } from './signed-address.ts';

/** What the cloud's generate-iot-token-service answers. */
export interface IotCredentials {
  endpoint: string;
  awsAccessKeyId: string;
  awsSecretAccessKey: string;
  sessionToken: string;
}

export interface Broker {
  /**
   * Credentials for an account; `mayReach` tells, at any time, whether a home is one of its own.
   * @param now the time by which the broker judges what is signed with them
   */
  issueCredentials(
    mayReach: (homeId: string) => boolean,
    lifetime?: number,
    now?: () => number,
  ): IotCredentials;
  /** What was given out under this id, while it is good. */
  grant(accessKeyId: string): Grant | undefined;
  /** Cuts the connections of a home's people, or all, as a broken network does. */
  cutConnections(homeId?: string): void;
  /** They stay open and carry nothing more, as after a phone's sleep. New ones work. */
  deadenConnections(homeId: string): void;
  /** The homes whose people the broker turns away. */
  readonly closedTo: Set<string>;
  close(): Promise<void>;
}

export interface Grant extends IotCredentials {
  mayReach(homeId: string): boolean;
  expires: number;
  now(): number;
}

const LIFETIME = 60 * 60 * 1000;
const HOST = 'dev.ats.iot.cn-test-1.localhost';

/** The IoT broker, on the upgrade event of the simulator's own HTTP server. */
export function attachBroker(server: Server, world: World): Broker {
  const grants = new Map<string, Grant>();
  const grantOf = new WeakMap<IncomingMessage, Grant>();
  const sockets = new WebSocketServer({ noServer: true });
  const connections = new Map<WebSocket, { grant: Grant; isDead: boolean }>();
  const closedTo = new Set<string>();

  /** The home of a topic that the client may use; a client that tries any other is sent away. */
  const allowed = (client: Client | null, topic: string, form: RegExp): string | undefined => {
    const homeId = form.exec(topic)?.[1];
    const grant = client?.req && grantOf.get(client.req);
    return homeId && grant?.mayReach(homeId) ? homeId : undefined;
  };
  const good = (accessKeyId: string): Grant | undefined => {
    const grant = grants.get(accessKeyId);
    return grant && grant.expires > Date.now() ? grant : undefined;
  };
  const refusal = () => new Error('not authorized');

  const broker = new Aedes({
    authorizeSubscribe: (client, subscription, done) =>
      allowed(client, subscription.topic, /^tarnel\/([^/+#]+)\/rsp$/)
        ? done(null, subscription)
        : done(refusal()),
    authorizePublish: (client, packet, done) => {
      const text = packet.payload.toString();
      const runs = allowed(
        client,
        packet.topic,
        /^\$aws\/rules\/RunAutoAction\/things\/([^/]+)\/auto\/execute$/,
      );
      const asks = allowed(client, packet.topic, /^tarnel\/([^/]+)\/req$/);
      if (!runs && !asks) return done(refusal());
      done();
      // What it throws must not leave the connection stuck.
      setImmediate(() => (runs ? runScene(runs, text) : passOn(asks!, text)));
    },
  });
  const listening = broker.listen();

  const publish = (homeId: string, message: object) =>
    broker.publish(
      {
        cmd: 'publish',
        topic: `tarnel/${homeId}/rsp`,
        payload: JSON.stringify(message),
        qos: 0,
        dup: false,
        retain: false,
      },
      () => undefined,
    );

  const passOn = (homeId: string, text: string) => {
    const home = world.homes.get(homeId);
    const command = commandIn(text);
    if (!home || !command) return;
    execute(home, command, (answer) => publish(homeId, answerMessage(home, answer)));
  };

  const runScene = (homeId: string, text: string) => {
    const home = world.homes.get(homeId);
    if (!home) return;
    const payload = { error: home.runScene(String(recordIn(text)?.id)) ? 0 : 1 };
    const answer = { serial: home.mainGateway ?? '', topic: 'scene/execute/rsp', payload };
    home.reply(() => publish(homeId, answerMessage(home, answer)));
  };

  const stopListening = world.listen((home, report) =>
    publish(home.homeId, reportMessage(home, report)),
  );

  const onUpgrade = async (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    if (!request.url?.startsWith('/mqtt')) return;
    const address = new SignedAddress(request);
    const grant = good(address.accessKeyId);
    if (
      !grant ||
      grant.sessionToken !== address.sessionToken ||
      !address.isSignedWith(grant.awsSecretAccessKey, grant.endpoint, grant.now()) ||
      [...closedTo].some(grant.mayReach)
    ) {
      socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n');
      return;
    }
    grantOf.set(request, grant);
    await listening;
    sockets.handleUpgrade(request, socket, head, (webSocket) => {
      const connection = { grant, isDead: false };
      connections.set(webSocket, connection);
      webSocket.on('close', () => connections.delete(webSocket));
      broker.handle(
        streamOf(webSocket, () => connection.isDead),
        request,
      );
    });
  };
  server.on('upgrade', onUpgrade);

  const connectionsOf = (homeId?: string) =>
    [...connections].filter(([, { grant }]) => !homeId || grant.mayReach(homeId));
  const cutConnections = (homeId?: string) =>
    connectionsOf(homeId).forEach(([webSocket]) => webSocket.terminate());

  return {
    issueCredentials: (mayReach, lifetime = LIFETIME, now = Date.now) => {
      const text = (bytes: number) => randomBytes(bytes).toString('base64');
      const credentials = {
        endpoint: `${HOST}:${(server.address() as AddressInfo).port}`,
        awsAccessKeyId: `ASIA${randomBytes(8).toString('hex').toUpperCase()}`,
        awsSecretAccessKey: text(30),
        sessionToken: text(120),
      };
      const expires = Date.now() + lifetime;
      grants.set(credentials.awsAccessKeyId, { ...credentials, mayReach, expires, now });
      return credentials;
    },
    grant: good,
    cutConnections,
    deadenConnections: (homeId) => {
      for (const [webSocket, connection] of connectionsOf(homeId)) {
        connection.isDead = true;
        // Not even the phone's goodbye is answered.
        webSocket.pause();
      }
    },
    closedTo,
    close: async () => {
      stopListening();
      server.off('upgrade', onUpgrade);
      cutConnections();
      await listening;
      await new Promise<void>((resolve) => broker.close(resolve));
    },
  };
}

/** The broker's end of a socket. Of a dead one the phone hears nothing, not even that the broker has given up. */
function streamOf(webSocket: WebSocket, isDead: () => boolean): Duplex {
  const stream = new Duplex({
    read: () => undefined,
    // A packet is written in pieces; brokers send it as one frame.
    writev: (pieces, done) => {
      if (isDead()) return done();
      webSocket.send(Buffer.concat(pieces.map(({ chunk }) => chunk as Buffer)), done);
    },
    destroy: (_, done) => {
      if (!isDead()) webSocket.terminate();
      done();
    },
  });
  // The broker reads once for all that has come, and newer versions of Node.js would give it one piece.
  const read = stream.read.bind(stream);
  stream.read = (size) => read(size ?? (stream.readableLength || undefined));
  webSocket.on('message', (data) => isDead() || stream.push(data));
  webSocket.on('close', () => stream.destroy());
  webSocket.on('error', () => stream.destroy());
  return stream;
}
