/*
 * Talks to a simulated gateway over real loopback sockets: a command must bring its answer and
 * then the report of the change, and the TLS port must turn away phones without this gateway's own
 * certificate. Each test has a fresh world and fresh links, and `connect` goes through `discover`,
 * because that is what opens the ports.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { WebSocket, type ClientOptions } from 'ws';
import type { SimHome } from '../home/sim-home.ts';
import { World } from '../home/world.ts';
import { gatewayCertificate } from './certificates.ts';
import { openLocalLinks, type LocalLinks } from './local-links.ts';

describe('the links of a gateway on the local network', () => {
  let world: World;
  let home: SimHome;
  let links: LocalLinks;

  beforeEach(() => {
    world = new World();
    home = world.createHome('demo', { name: 'Maple Street' });
    links = openLocalLinks(world);
  });

  afterEach(async () => {
    // Awaited, since the port numbers are fixed and the next test needs them free again.
    await links.close();
    world.close();
  });

  async function connect(scheme: 'ws' | 'wss', certificateOf?: string): Promise<WebSocket> {
    const records = await links.discover(home.homeId);
    const { address } = records.find(({ SN }) => SN === home.mainGateway)!;
    const options: ClientOptions = {};
    if (certificateOf) {
      const { CA, p12 } = gatewayCertificate(certificateOf);
      options.ca = CA;
      options.pfx = Buffer.from(p12, 'base64');
      // `gatewayCertificate` locks the file with the last six characters of the serial, so
      // GW99990001 opens with 990001.
      options.passphrase = certificateOf.slice(-6);
      // The gateway has no name that its address could be compared with; `undefined` is a yes.
      options.checkServerIdentity = () => undefined as unknown as boolean;
    } else {
      // With the client's own check off, a refusal can only come from the gateway.
      options.rejectUnauthorized = false;
    }
    const port = scheme === 'ws' ? 7681 : 7680;
    const socket = new WebSocket(`${scheme}://${address}:${port}`, options);
    await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject));
    return socket;
  }

  it.each(['ws', 'wss'] as const)('carries a command and what follows over %s', async (scheme) => {
    const socket = await connect(scheme, scheme === 'wss' ? home.mainGateway : undefined);
    const frames: unknown[] = [];
    // `push` returns the new length, so this resolves at the second frame.
    const both = new Promise((resolve) =>
      socket.on('message', (data) => frames.push(JSON.parse(String(data))) === 2 && resolve(0)),
    );
    const { id, type } = home.deviceNamed('Kitchen switch')!;
    const data = { id, type, payload: { status: { 2: 1 } }, clientToken: 'APP-1' };
    // A null serial number stands for the gateway at the other end of the link.
    socket.send(JSON.stringify({ topic: 'device/ctrl', serialNo: null, data }));
    await both;

    expect(frames).toEqual([
      { topic: 'device/ctrl/rsp', appRspToken: 'APP-1', error: 0, id },
      { topic: 'device/report', data: { [id!]: { payload: { status: { 2: 1 } } } } },
    ]);
  });

  it.each([
    ['without a certificate', undefined],
    ['with the certificate of another gateway', 'GW99990001'],
  ])('refuses the TLS link %s', async (_, certificateOf) => {
    // The other gateway's certificate comes from the same authority, so it is the common name that
    // gives it away.
    await expect(connect('wss', certificateOf)).rejects.toThrow();
  });
});
