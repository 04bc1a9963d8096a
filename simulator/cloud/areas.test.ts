/*
 * Starts one simulator and talks to its cloud through test clients, to check that writes can be
 * read back and that homes are closed to strangers. The simulator, the client and its demo home
 * are shared by the tests, so what one test writes is still there for the next. Tests that need
 * somebody else make a new client and move it into an empty home.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { startSimulator, type Simulator } from '../simulator.ts';
import { TestClient } from '../test-client.ts';

describe('what is written to the cloud', () => {
  let simulator: Simulator;
  let client: TestClient;
  let homeId: string;
  let lock: string;
  beforeAll(async () => {
    simulator = await startSimulator();
    client = new TestClient(simulator);
    ({ homeId } = await client.moveIn('demo'));
    const { things } = simulator.world.homes.get(homeId)!;
    // The serial number of the first thing that has a lock; it goes along with every row's
    // requests, though only the lock row is about it.
    lock = Object.keys(things).find((serial) => things[serial].lock)!;
  });
  afterAll(() => simulator.close());

  it.each([
    {
      area: 'settings',
      write: ['POST', 'app-management/raw-data-service', { info: { defaultLocation: '4&0' } }],
      read: ['app-management/raw-data-service'],
      finds: { info: { defaultLocation: '4&0' } },
    },
    {
      area: 'home',
      write: [
        'POST',
        'member-management/rename-home-service',
        { newName: 'Lake House', newAreaCode: '440304' },
      ],
      read: ['member-management/get-home-service'],
      finds: [{ homeName: 'Lake House', homeCity: 'Shenzhen', homeDistrict: 'Futian' }],
    },
    {
      area: 'room',
      write: ['POST', 'room-management/room-service', { roomName: '3-Sauna' }],
      read: ['room-management/room-service'],
      finds: expect.arrayContaining([expect.objectContaining({ roomName: '3-Sauna' })]),
    },
    {
      area: 'scene',
      write: [
        'POST',
        'automation-management/automation-management-service',
        { sceneType: 'scene', sceneName: 'Bedtime', icon: '', enable: 1, action: [{ id: 'x' }] },
      ],
      read: ['automation-management/automation-management-service'],
      finds: expect.arrayContaining([
        expect.objectContaining({ sceneName: 'Bedtime', action: '[{"id":"x"}]' }),
      ]),
    },
    {
      area: 'security',
      write: ['POST', 'automation-management/security-service/enable', { enable: 1, rangeId: 999 }],
      read: ['automation-management/security-service'],
      finds: { enable: 1, rangeId: 999 },
    },
    {
      area: 'lock',
      write: [
        'POST',
        'lock-management/lock-temporarykey-service',
        { expirationTime: '15', tempPassword: '135790', aliasTempPassword: 'Cleaner' },
      ],
      read: ['lock-management/lock-temporarykey-service'],
      finds: [{ alias_temp_pwd: 'Cleaner' }],
    },
  ])('is read back: $area', async ({ write, read, finds }) => {
    // The rows differ in shape, so the tuple type has to be asserted here.
    const [method, path, params] = write as [string, string, object];
    const where = { homeId, serialNo: lock };
    expect((await client.call(method, path, { ...params, ...where })).code).toBe(200);
    // toMatchObject ignores extra fields but not extra list entries: the home and lock rows expect
    // exactly one entry, while the room and scene rows use arrayContaining because others may be
    // there.
    expect((await client.call('GET', read[0], where)).body).toMatchObject(finds);
  });

  it('is kept from those who do not live there', async () => {
    const stranger = new TestClient(simulator);
    await stranger.moveIn('empty');
    expect((await stranger.call('GET', 'room-management/room-service', { homeId })).code).toBe(547);

    const { body } = await client.call('GET', 'member-management/get-home-qrcode-service', {
      homeId,
    });
    // The body of the QR code reply is sent back unchanged as the parameters of the join request.
    await stranger.call('POST', 'member-management/join-home-service', body);
    expect((await stranger.call('GET', 'room-management/room-service', { homeId })).code).toBe(200);
  });

  it('makes the first gateway of a home its master, whatever was asked for', async () => {
    const owner = new TestClient(simulator);
    const { homeId } = await owner.moveIn('empty');
    const bind = (qrCode: string, keep: number) =>
      owner.call('POST', 'member-management/home-gateway-service', { homeId, qrCode, keep });
    // The calls are awaited one after the other, since the result depends on which gateway comes
    // first. The home id in the code keeps the serials apart from those of other homes.
    await bind(`UI:first${homeId}`, 1);
    await bind(`UI:second${homeId}`, 2);
    const { things } = simulator.world.homes.get(homeId)!;
    expect(Object.values(things).map(({ gateway }) => gateway?.isMaster)).toEqual([1, 0]);
  });

  it('lets nobody in by a code that is over five minutes old', async () => {
    const stranger = new TestClient(simulator);
    await stranger.moveIn('empty');
    const { body } = await client.call('GET', 'member-management/get-home-qrcode-service', {
      homeId,
    });
    // The clock stands still one millisecond past five minutes. This reaches the cloud because the
    // simulator runs in the same process.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 300_001);
    const { code } = await stranger.call('POST', 'member-management/join-home-service', body);
    // Restored before the assertion, so that a failure doesn't leave later code with the wrong
    // time.
    clock.mockRestore();
    expect(code).toBe(1010);
  });
});
