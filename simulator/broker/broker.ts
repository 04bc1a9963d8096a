import { Aedes, type Client } from 'aedes';
import { randomBytes } from 'node:crypto';
import type { IncomingMessage, Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { createWebSocketStream, WebSocketServer } from 'ws';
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
  /** Credentials for an account; `mayReach` tells, at any time, whether a home is one of its own. */
  issueCredentials(mayReach: (homeId: string) => boolean, lifetime?: number): IotCredentials;
  /** What was given out under this id, while it is good. */
  grant(accessKeyId: string): Grant | undefined;
  /** Cuts every connection, as a broken network does. */
  cutConnections(): void;
  close(): Promise<void>;
}

export interface Grant extends IotCredentials {
  mayReach(homeId: string): boolean;
  expires: number;
}

const LIFETIME = 60 * 60 * 1000;
const HOST = 'dev.ats.iot.cn-test-1.localhost';

/** The IoT broker, on the upgrade event of the simulator's own HTTP server. */
export function attachBroker(server: Server, world: World): Broker {
  const grants = new Map<string, Grant>();
  const grantOf = new WeakMap<IncomingMessage, Grant>();
  const sockets = new WebSocketServer({ noServer: true });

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
      if (runs) runScene(runs, text);
      if (asks) passOn(asks, text);
      done();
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
    world.homes.get(homeId)?.runScene(String(recordIn(text)?.id));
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
      !address.isSignedWith(grant.awsSecretAccessKey)
    ) {
      socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n');
      return;
    }
    grantOf.set(request, grant);
    await listening;
    sockets.handleUpgrade(request, socket, head, (webSocket) => {
      const stream = createWebSocketStream(webSocket);
      // A packet is written in pieces; brokers send it as one frame.
      stream._writev = (pieces, done) =>
        webSocket.send(Buffer.concat(pieces.map(({ chunk }) => chunk as Buffer)), done);
      stream.on('error', () => stream.destroy());
      broker.handle(stream, request);
    });
  };
  server.on('upgrade', onUpgrade);

  const cutConnections = () => sockets.clients.forEach((client) => client.terminate());

  return {
    issueCredentials: (mayReach, lifetime = LIFETIME) => {
      const text = (bytes: number) => randomBytes(bytes).toString('base64');
      const credentials = {
        endpoint: `${HOST}:${(server.address() as AddressInfo).port}`,
        awsAccessKeyId: `ASIA${randomBytes(8).toString('hex').toUpperCase()}`,
        awsSecretAccessKey: text(30),
        sessionToken: text(120),
      };
      const expires = Date.now() + lifetime;
      grants.set(credentials.awsAccessKeyId, { ...credentials, mayReach, expires });
      return credentials;
    },
    grant: good,
    cutConnections,
    close: async () => {
      stopListening();
      server.off('upgrade', onUpgrade);
      cutConnections();
      await listening;
      await new Promise<void>((resolve) => broker.close(resolve));
    },
  };
}
