/*
 * Checks which gateway leads a home that has several hubs, and that each device is read and
 * commanded through its own hub. Each case changes the simulated home in at.sim, lets the app
 * learn of it, and then reads the app's view in at.home. A change reaches the app either as a live
 * message, which needs the fake clock to move on, or by another full load through
 * getThingShadowByHttp. The cases about offline devices fix the connection as a healthy one, so
 * that the answers depend on the hubs alone.
 */
import { TestBed } from '@angular/core/testing';
import { newDevice } from '../../../../simulator/home/device-kinds';
import { newThing } from '../../../../simulator/home/new-thing';
import { TestHome } from '../../../test-home';
import { CmdApiService } from '../cmd/cmd-api.service';
import { CmdService } from '../cmd/cmd.service';
import { GlobalService } from '../helper/global.service';
import { DiscoverHelperService } from '../helper/discover-helper.service';
import { IntelligentService } from '../intelligent.service';
import { NetStatus } from '../model/net-status';

it('is led by its first touch panel when nobody made one the master', () => {
  vi.useFakeTimers();
  const at = new TestHome();
  const panel = at.idOf('Bedroom panel');
  // Object.entries makes its own list first, so removing things inside the loop skips none of
  // them. Only the touch panel and gateways of type BlemeshGateway stay.
  for (const [serial, { gateway }] of Object.entries(at.sim.things)) {
    if (gateway && serial !== panel && gateway.type !== 'BlemeshGateway') {
      at.sim.removeDevice(serial);
    }
  }
  at.sim.addDevice(panel, { ...newDevice('lamp', 'Switch_1gang'), gatewayId: panel });
  at.open();
  // The panel leads although its isMaster is 0, so leading doesn't depend on that mark.
  expect([at.home.getGatewayInfo()?.id, at.home.getGatewayInfo()?.isMaster]).toEqual([panel, 0]);
  const reach = TestBed.inject(DiscoverHelperService);
  TestBed.inject(GlobalService).setNetworkAvailable(true);
  vi.spyOn(TestBed.inject(CmdService), 'model').mockReturnValue('mqtt');
  vi.spyOn(TestBed.inject(CmdService), 'status').mockReturnValue(NetStatus.CONNECTED);
  // The parts of the panel and the one of the added lamp make three in all, and each must count as
  // reachable.
  const parts = [...at.home.getDeviceParts(panel), ...at.home.getDeviceParts('lamp')];
  expect(parts.map((device) => reach.isDeviceOffline(device, false))).toEqual([
    false,
    false,
    false,
  ]);
  expect(reach.canDeviceAdd('Switch_1gang')).toBe(true);
  vi.useRealTimers();
});

describe('a home with a second hub', () => {
  const SECOND = 'GW2';
  let at: TestHome;
  let first: string;
  let reach: DiscoverHelperService;

  beforeEach(() => {
    vi.useFakeTimers();
    at = new TestHome();
    // Kept before the second hub is added, so that the cases can tell the two apart by serial.
    first = at.sim.mainGateway!;
    at.sim.addThing(SECOND, newThing(SECOND, 'Gateway'));
    at.sim.addDevice(SECOND, { ...newDevice('attic', 'Switch_1gang'), gatewayId: SECOND });
    // The sub-gateway is listed only under the second hub, so commands for it have to be addressed
    // there.
    at.sim.things[SECOND].subgateway = { loft: { type: 'SubGateway_COO', alive: 1 } };
    at.open().connect();
    TestBed.inject(GlobalService).setNetworkAvailable(true);
    vi.spyOn(TestBed.inject(CmdService), 'model').mockReturnValue('mqtt');
    vi.spyOn(TestBed.inject(CmdService), 'status').mockReturnValue(NetStatus.CONNECTED);
    reach = TestBed.inject(DiscoverHelperService);
    reach.init(at.sim.homeId);
  });
  afterEach(() => {
    reach.stop();
    vi.useRealTimers();
  });

  const isOffline = (id: string) => reach.isDeviceOffline(at.home.getDeviceById(id)!, false);
  // In this order: whether the first hub is alive, whether the second is, whether a lamp of the
  // first is offline, and whether the switch of the second is.
  const state = () => [
    at.home.getGatewayInfo()?.alive,
    at.home.getDeviceById(SECOND)?.alive,
    isOffline(at.idOf('Reading lamp')),
    isOffline('attic'),
  ];

  it('has its sub-gateway told through it', () => {
    expect([at.home.getAddressee('loft'), at.home.getAddressee('attic')]).toEqual([SECOND, SECOND]);
  });

  it('is led by the first, also after another load', () => {
    at.updates.getThingShadowByHttp();
    expect([at.home.getGatewayInfo()?.id, at.home.getHomeGateway()?.serialNo]).toEqual([
      first,
      first,
    ]);
    // Both hubs stay in the list, the leader in front.
    expect(at.home.getDevicesOfType('Gateway_COO').map(({ id }) => id)).toEqual([first, SECOND]);
    const lists = TestBed.inject(IntelligentService);
    expect(lists.getLinkageList()).toHaveLength(1);
    const serial = SECOND;
    // The second hub reports an automation that is on, and null for linkage 1. Neither may touch
    // the lists, which belong to the leader: one linkage is left, and the first automation still
    // has enable 0.
    at.sim.tell({ serial, reported: { automation: { 999: { enable: 1 } }, linkage: { 1: null } } });
    vi.advanceTimersByTime(500);
    expect(lists.getLinkageList()).toHaveLength(1);
    expect(lists.getAutoList(true, true)[0].enable).toBe(0);
  });

  it('tells of each device whether its own hub is there', () => {
    expect(state()).toEqual([1, 1, false, false]);
    // With the second hub gone, only its own switch turns offline: [1, 0, false, true]. Then the
    // two hubs change places, and the result is the mirror image.
    at.sim.setOnline(SECOND, false);
    vi.advanceTimersByTime(500);
    expect(state()).toEqual([1, 0, false, true]);
    at.sim.setOnline(SECOND, true);
    at.sim.setOnline(first, false);
    vi.advanceTimersByTime(500);
    expect(state()).toEqual([0, 1, true, false]);
  });

  it('speaks to each device through its own hub', () => {
    const api = TestBed.inject(CmdApiService);
    const lamp = at.idOf('Reading lamp');
    // Two commands for each device, so the simulator must receive two through the first hub and
    // then two through the second.
    for (const id of [lamp, 'attic']) {
      api.controlDevicePayload(id, 'Switch_1gang', { status: { 1: 1 } });
      api.renameDevice(id, 'Lamp');
    }
    expect(at.sim.received.map(({ serial }) => serial)).toEqual([first, first, SECOND, SECOND]);
  });

  it('lets the cloud say who leads, where this phone knows of none that is left', () => {
    // Asked anew at each call, so the answer follows the simulator when its main gateway changes.
    at.cloud['getGatewayList'] = () => at.reply(() => at.sim.mainGateway!);
    const leader = () => [at.home.getGatewayInfo()?.id, at.home.getHomeGateway()?.serialNo];
    // On another phone, the first was replaced; the new one comes last, and has told no devices yet.
    at.sim.replaceThing(first, 'GW3');
    // Puts the successor behind the second hub and takes away its devices, so neither its place
    // nor its content hints that it leads.
    const { GW3: successor, ...others } = at.sim.things;
    at.cloud['getAllShadow'] = () =>
      at.reply(() => structuredClone({ ...others, GW3: { ...successor, devices: undefined } }));
    at.updates.getThingShadowByHttp();
    expect(leader()).toEqual(['GW3', 'GW3']);
    // Once learned, the leader must hold through a further load without this answer, though the
    // list still puts it last.
    delete at.cloud['getGatewayList'];
    at.updates.getThingShadowByHttp();
    expect(leader()).toEqual(['GW3', 'GW3']);
  });

  // Clears out the gateways that could lead. The linkage list, which has one entry in the full
  // home, must then be empty and not keep what was loaded before.
  it('forgets the timers and linkages of a gateway that is gone', () => {
    for (const [serial, { gateway }] of Object.entries(at.sim.things)) {
      if (gateway && gateway.type !== 'BlemeshGateway') at.sim.removeDevice(serial);
    }
    at.updates.getThingShadowByHttp();
    expect(at.home.getGatewayInfo()).toBeUndefined();
    expect(TestBed.inject(IntelligentService).getLinkageList()).toEqual([]);
  });

  it('follows a device that joins the other hub, though the first one forgets it late', () => {
    // The hub that the device belongs to, and the serial to address it by. The second is undefined
    // for a device of the leading hub.
    const way = () => [at.home.getDeviceById('attic')?.gateway, at.home.getAddressee('attic')];
    expect(way()).toEqual([SECOND, SECOND]);
    // The second hub still lists the switch at this point, so for a while both claim it, and the
    // newer claim has to win.
    at.sim.addDevice(first, { ...newDevice('attic', 'Switch_1gang'), gatewayId: first });
    vi.advanceTimersByTime(500);
    expect(way()).toEqual([first, undefined]);
    // The late removal speaks only for the second hub. Taken as the end of the device, it would
    // wipe out the entry that the first one now has.
    at.sim.tell({ serial: SECOND, reported: { devices: { attic: null } } });
    vi.advanceTimersByTime(500);
    expect(way()).toEqual([first, undefined]);

    // A full load with the first hub listed after the others must give the same result, so the
    // order of the hubs in the reply can't decide it.
    const { [first]: main, ...others } = at.sim.things;
    at.cloud['getAllShadow'] = () => at.reply(() => structuredClone({ ...others, [first]: main }));
    at.updates.getThingShadowByHttp();
    expect(way()).toEqual([first, undefined]);
  });
});
