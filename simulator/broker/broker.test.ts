/*
 * Tries the broker from outside, with a real MQTT client over a WebSocket on a local HTTP server.
 * Each test gets its own server, world, home and broker, and the teardown closes them again. A
 * test has the broker issue credentials, signs an address with them as an app would, and then
 * looks at what comes back or whether the connection is refused.
 */
import { Sha256 } from '@aws-crypto/sha256-js';
import { SignatureV4 } from '@smithy/signature-v4';
import mqtt, { type MqttClient } from 'mqtt';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import type { SimHome } from '../home/sim-home.ts';
import { World } from '../home/world.ts';
import { attachBroker, type Broker, type IotCredentials } from './broker.ts';

/**
 * The JSON inside an MQTT packet. Its `topic` is the inner one, such as
 * `things/<hub>/device/ctrl/rsp`, while the packet itself travels on `tarnel/<home>/rsp`.
 */
interface Message {
  topic: string;
  payload: Record<string, unknown>;
}

describe('the broker', () => {
  let server: Server;
  let world: World;
  let home: SimHome;
  let broker: Broker;
  let clients: MqttClient[];

  beforeEach(async () => {
    server = createServer();
    // Port 0 lets the system pick a free one. The server must be listening before credentials are
    // issued, because the broker reads the port for their endpoint.
    await new Promise<void>((resolve) => server.listen(0, resolve));
    world = new World();
    home = world.createHome('demo', { name: 'Maple Street' });
    broker = attachBroker(server, world);
    clients = [];
  });

  afterEach(async () => {
    clients.forEach((client) => client.end(true));
    // Before the server's own close, which waits for open connections to end; the broker cuts
    // those that are left.
    await broker.close();
    world.close();
    await new Promise((resolve) => server.close(resolve));
  });

  /** Node can't resolve the broker's name, so it calls the machine and gives the name as `Host`. */
  async function connect(given: IotCredentials, signingDate = new Date()): Promise<MqttClient> {
    const signer = new SignatureV4({
      service: 'iotdevicegateway',
      region: 'cn-test-1',
      sha256: Sha256,
      credentials: {
        accessKeyId: given.awsAccessKeyId,
        secretAccessKey: given.awsSecretAccessKey,
      },
    });
    // The signature covers the host, so the `Host` header sent below must be this same endpoint.
    // The address is good for 60 seconds from `signingDate`.
    const { query } = await signer.presign(
      {
        method: 'GET',
        protocol: 'wss:',
        hostname: given.endpoint,
        path: '/mqtt',
        headers: { host: given.endpoint },
      },
      { signingDate, expiresIn: 60 },
    );
    // Added after signing, so the signature doesn't cover the token; the broker compares it with
    // the one it issued.
    const search = new URLSearchParams({
      ...(query as Record<string, string>),
      'X-Amz-Security-Token': given.sessionToken,
    });
    const { port } = server.address() as AddressInfo;
    // Without reconnecting, a refused client closes once and stays closed.
    const client = mqtt.connect(`ws://127.0.0.1:${port}/mqtt?${search}`, {
      reconnectPeriod: 0,
      wsOptions: { headers: { host: given.endpoint } },
    });
    // Noted before the outcome is known, so that the teardown ends refused clients, too.
    clients.push(client);
    await new Promise<void>((resolve, reject) => {
      client.once('connect', () => resolve()).once('close', () => reject(new Error('refused')));
    });
    return client;
  }

  // Collects from the moment of the call, so call it before publishing. With fewer than `count`
  // messages it never resolves, and the test runs into its time limit.
  function next(client: MqttClient, count: number): Promise<Message[]> {
    const messages: Message[] = [];
    return new Promise((resolve) => {
      client.on('message', (_, payload) => {
        if (messages.push(JSON.parse(payload.toString())) === count) resolve(messages);
      });
    });
  }

  it('takes a command to the device, which answers and reports only what changed', async () => {
    const client = await connect(broker.issueCredentials((id) => id === home.homeId));
    // Awaited, or the answer could come before the subscription stands.
    await client.subscribeAsync(`tarnel/${home.homeId}/rsp`);
    const messages = next(client, 2);
    const hub = home.mainGateway;
    const { id, type } = home.deviceNamed('Kitchen switch')!;
    await client.publishAsync(
      `tarnel/${home.homeId}/req`,
      JSON.stringify({
        topic: `things/${hub}/device/ctrl`,
        type: 'gateway',
        serialNo: hub,
        payload: { id, type, payload: { status: { 2: 1 } } },
      }),
    );

    // The answer comes first, then the report. The report names status 2 alone, though the device
    // holds 1 as well.
    expect(await messages).toEqual([
      expect.objectContaining({
        topic: `things/${hub}/device/ctrl/rsp`,
        payload: { error: 0, id },
      }),
      expect.objectContaining({
        topic: `$aws/things/${hub}/shadow/update/accepted`,
        payload: { state: { reported: { devices: { [id!]: { payload: { status: { 2: 1 } } } } } } },
      }),
    ]);
    expect(home.device(id!)?.payload?.status).toEqual({ 1: 1, 2: 1 });
  });

  // The first three each spoil one field of good credentials. The last leaves them whole, but its
  // address ran out nine minutes ago.
  it.each([
    ['another secret', { awsSecretAccessKey: 'guessed' }, 0],
    ['another session token', { sessionToken: 'guessed' }, 0],
    ['a key that was never handed out', { awsAccessKeyId: 'ASIA0' }, 0],
    ['an address signed ten minutes ago', {}, 10],
  ])('refuses %s', async (_, forged, minutes) => {
    const credentials = { ...broker.issueCredentials(() => true), ...forged };
    const signingDate = new Date(Date.now() - minutes * 60_000);
    await expect(connect(credentials, signingDate)).rejects.toThrow('refused');
  });

  it('judges a signature by its own clock', async () => {
    // An hour ahead: an address signed by the real time is long past its 60 seconds for this
    // broker, while one signed by the broker's time connects.
    const later = () => Date.now() + 3_600_000;
    const credentials = broker.issueCredentials(() => true, undefined, later);
    await expect(connect(credentials)).rejects.toThrow('refused');
    await connect(credentials, new Date(later()));
  });

  it('leaves a dead connection open, and those of other homes alive', async () => {
    const dead = await connect(broker.issueCredentials((id) => id === home.homeId));
    const other = await connect(broker.issueCredentials((id) => id === 'other'));
    broker.deadenConnections(home.homeId);
    let isAnswered = false;
    // Not awaited, since no reply will come. The other client's round trip after it gives the
    // broker time to answer, had it wanted to.
    dead.subscribe(`tarnel/${home.homeId}/rsp`, () => (isAnswered = true));
    await other.subscribeAsync('tarnel/other/rsp');
    await connect(broker.issueCredentials((id) => id === home.homeId));
    expect([dead.connected, isAnswered]).toEqual([true, false]);
  });

  it('refuses credentials that have expired', async () => {
    // A lifetime of 0 expires at once, as the expiry must lie later than the present moment.
    await expect(connect(broker.issueCredentials(() => true, 0))).rejects.toThrow('refused');
  });

  it('sends away who listens to the home of somebody else', async () => {
    // Connecting succeeds, because the home is checked only when a topic is used.
    const client = await connect(broker.issueCredentials((id) => id !== home.homeId));
    // Listens before subscribing, so that the close can't be missed.
    const closed = new Promise((resolve) => client.once('close', () => resolve('closed')));
    client.subscribe(`tarnel/${home.homeId}/rsp`);
    expect(await closed).toBe('closed');
  });
});
