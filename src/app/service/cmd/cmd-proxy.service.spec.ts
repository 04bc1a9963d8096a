import { TestBed } from '@angular/core/testing';
import { EventBusService } from '../event/event-bus.service';
import { HomeService } from '../home.service';
import { LogService } from '../log.service';
import type { DeviceRecord } from '../model/device';
import type { RoomRecord } from '../model/home';
import { CmdApiService } from './cmd-api.service';
import { CmdProxyService } from './cmd-proxy.service';

describe('a command whose effect the home must show', () => {
  let proxy: CmdProxyService;
  let bus: EventBusService;
  let device: Partial<DeviceRecord> | undefined;
  let room: Partial<RoomRecord> | undefined;
  /** What went out, and whether a transport takes it. */
  let sent: unknown[][];
  let takes: boolean;

  beforeEach(() => {
    vi.useFakeTimers();
    device = { id: 'd1', name: 'Lamp' };
    room = { id: '5', name: '2-Kitchen' };
    sent = [];
    takes = true;
    const api = new Proxy({} as CmdApiService, {
      get:
        (_, operation: string) =>
        (...args: unknown[]) =>
          !!sent.push([operation, ...args]) && takes,
    });
    TestBed.configureTestingModule({
      providers: [
        { provide: CmdApiService, useValue: api },
        { provide: LogService, useValue: { log: vi.fn(), warn: vi.fn(), error: vi.fn() } },
        {
          provide: HomeService,
          useValue: {
            getDeviceById: (id: string) => (id === device?.id ? device : undefined),
            getRoomById: (id: string) => (id === room?.id ? room : undefined),
            getRoomByName: (name: string) => (name === room?.name ? room : undefined),
          },
        },
      ],
    });
    proxy = TestBed.inject(CmdProxyService);
    bus = TestBed.inject(EventBusService);
  });

  /** What the call came to, and after how many ms. */
  async function outcome(call: Promise<unknown>): Promise<unknown[]> {
    const start = Date.now();
    const settled = call.then(
      (answer) => ['answers', answer, Date.now() - start],
      (reason) => ['fails', reason, Date.now() - start],
    );
    await vi.runAllTimersAsync();
    return settled;
  }

  const calls: [
    name: string,
    call: () => Promise<unknown>,
    command: unknown[],
    effect: () => void,
    patience: number,
  ][] = [
    [
      'a new name',
      () => proxy.renameDevice('d1', 'Desk'),
      ['renameDevice', 'd1', 'Desk'],
      () => (device = { id: 'd1', name: 'Desk' }),
      20_000,
    ],
    [
      'a deletion',
      () => proxy.delDevice('d1'),
      ['delDevice', 'd1'],
      () => (device = undefined),
      10_000,
    ],
    [
      'a factory reset',
      () => proxy.factoryResetDevice('d1'),
      ['factoryResetDevice', 'd1'],
      () => (device = undefined),
      10_000,
    ],
    [
      'a new room',
      () => proxy.addRoom('3-Study'),
      ['addRoom', '3-Study', []],
      () => (room = { id: '6', name: '3-Study' }),
      10_000,
    ],
    [
      'a room’s new name',
      () => proxy.renameRoom('5', '2-Pantry', ['d1']),
      ['editRoom', 5, '2-Pantry', ['d1']],
      () => (room = { id: '5', name: '2-Pantry' }),
      10_000,
    ],
    [
      'a batch of devices',
      () => proxy.getMassiveStatus(),
      ['massiveStatus'],
      () =>
        bus.publish('device/massive/status/rsp', {
          data: { error: 0, data: { status: 1, restTime: 300 } },
        }),
      30_000,
    ],
  ];

  it.each(calls)('%s: seen, not seen in time, not sent', async (_, call, command, effect, ms) => {
    expect(await outcome(call())).toEqual(['answers', 0, ms]);

    takes = false;
    expect(await outcome(call())).toEqual(['answers', -1, 0]);

    takes = true;
    setTimeout(effect, 1200);
    expect(await outcome(call())).toEqual(['answers', 1, 1500]);
    expect(sent).toEqual([command, command, command]);
  });

  it('gives way to a newer one of its kind only', async () => {
    const first = outcome(proxy.renameDevice('d1', 'Desk'));
    const other = outcome(proxy.delDevice('d1', () => true));
    vi.advanceTimersByTime(3000);
    const second = outcome(proxy.renameDevice('d1', 'Shelf'));

    expect(await first).toEqual(['fails', -1, 3000]);
    expect(await second).toEqual(['answers', 0, 20_000]);
    expect(await other).toEqual(['answers', 0, 10_000]);
    expect(vi.getTimerCount()).toBe(0);
  });

  const hub = { '0000000000000000': {}, VIRTSECURITYNODE: {}, s1: { type: 'SubGateway_COO' } };
  const replies: [topic: `${string}/${string}`, data: object][] = [
    ['device/query/rsp', { error: 0, data: { device: { ...hub, d1: {}, d2: {}, d3: {} } } }],
    ['room/query/rsp', { error: 0, payload: { room: { 5: {}, 999: {} } } }],
    ['scene/query/rsp', { error: 0, data: { 1: {}, 2: {}, 3: {}, 4: {} } }],
    ['automation/query/rsp', { error: 0, payload: { 1: {}, 2: {}, 999: {} } }],
    ['linkage/query/rsp', { error: 7 }],
  ];
  const counted = () => [
    proxy.devicesNumber,
    proxy.roomsNumber,
    proxy.scenesNumber,
    proxy.autosNumber,
    proxy.linkageNumber,
  ];

  it('counts what the gateway keeps, once all its answers are there', async () => {
    const isOnline = vi.fn();
    bus.subscribe('MqttGwConnected', isOnline);
    const answer = () => replies.forEach(([topic, data]) => bus.publish(topic, { data }));

    setTimeout(answer, 100);
    expect(await outcome(proxy.checkGatewayData())).toEqual(['answers', 0, 30_000]);

    proxy.addEventListener();
    proxy.addEventListener();
    setTimeout(answer, 100);
    expect(await outcome(proxy.checkGatewayData())).toEqual(['answers', 1, 500]);
    expect(counted()).toEqual([3, 2, 4, 2, 0]);
    expect(isOnline).toHaveBeenCalledExactlyOnceWith(true);

    await proxy.getDevices();
    await proxy.getRooms();
    bus.publish('scene/query/rsp', { data: { error: 7 } });
    bus.publish('automation/query/rsp', { data: { error: 0 } });
    expect(counted()).toEqual([-1, -1, 4, 0, 0]);

    proxy.removeEventListener();
    answer();
    expect(counted()).toEqual([-1, -1, 4, 0, 0]);
  });
});
