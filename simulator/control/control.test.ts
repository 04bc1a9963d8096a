import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { startSimulator, type Simulator } from '../simulator.ts';
import { TestClient } from '../test-client.ts';

describe('taking part in the simulated world', () => {
  let simulator: Simulator;
  let client: TestClient;
  let homeId: string;
  beforeAll(async () => {
    simulator = await startSimulator();
    client = new TestClient(simulator);
    ({ homeId } = await client.moveIn('demo'));
  });
  afterAll(() => simulator.close());

  it('finds a gateway near by, and reaches it with its certificate', async () => {
    const home = simulator.world.homes.get(homeId)!;
    const serialNo = home.mainGateway!;
    const path = 'gateway-management/certificate-service';
    const { CA: ca, p12 } = (await client.call('GET', path, { serialNo })).body;
    const gateways = await client.control('GET', `homes/${homeId}/gateways`);
    const { address } = gateways.find(({ SN }: { SN: string }) => SN === serialNo);

    const url = `wss://${address}:7680`;
    const bridge = new WebSocket(`${simulator.address}/simulator/tls-socket`);
    const answer = new Promise((resolve) =>
      bridge.on('message', (data) => {
        const event = JSON.parse(String(data));
        if (event.type === 'open') bridge.send('{"topic":"gateway/info","data":{}}');
        if (event.type === 'message') resolve(JSON.parse(event.text));
      }),
    );
    bridge.on('open', () =>
      bridge.send(JSON.stringify({ url, serialNo, password: serialNo.slice(-6), p12, ca })),
    );

    expect(await answer).toMatchObject({ topic: 'gateway/info/rsp', data: { sn: serialNo } });
    const commands = await client.control('GET', `homes/${homeId}/commands`);
    expect(commands).toMatchObject([{ topic: 'gateway/info', serial: serialNo }]);
    bridge.close();
  });

  it('does at the wall what a person would, and shows it', async () => {
    const { id } = simulator.world.homes.get(homeId)!.deviceNamed('Kitchen switch')!;
    await client.control('POST', `homes/${homeId}/devices/${id}/operate`, { status: { 1: 0 } });
    const { things } = await client.control('GET', `homes/${homeId}`);
    const devices = Object.assign(
      {},
      ...Object.values<{ devices: object }>(things).map((t) => t.devices),
    );
    expect(devices[id!].payload.status[1]).toBe(0);
  });

  it.each([
    ['POST', 'devices/ID/operate', { status: { 1: 1 } }],
    ['PUT', 'devices/ID', { alive: 0 }],
    ['POST', 'doors/ID/ring', {}],
    ['POST', 'alarm', { id: 'ID' }],
  ])('says so when there is no such device: %s %s', async (method, path, body) => {
    const response = await fetch(`${simulator.address}/simulator/homes/${homeId}/${path}`, {
      method,
      body: JSON.stringify(body),
    });
    expect(response.status).toBe(404);
    expect(await response.json()).toEqual({ message: 'The home has no device ID' });
  });

  it('says so when nobody has the number of an account', async () => {
    const path = `${simulator.address}/simulator/accounts/13900000000/faults`;
    const response = await fetch(path, { method: 'POST', body: '{"hang": true}' });
    expect(response.status).toBe(404);
  });
});
