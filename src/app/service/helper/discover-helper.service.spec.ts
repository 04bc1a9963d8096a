/*
 * Pins down what DiscoverHelperService answers before a command, an edit or the adding of a
 * device, and what it tells the user meanwhile. Each test describes a home, and ask() turns it
 * into stubs for the link, the devices and the dialogs, then returns the real service. The stubs
 * push their notices and navigations into one shared list, so a test compares both the returned
 * value and the exact sequence of messages. GlobalService and EngmodeService stay real, and the
 * tests set the internet and the trial mode through them.
 */
import { TestBed } from '@angular/core/testing';
import { CmdService } from '../cmd/cmd.service';
import { CustomToastService } from '../custom-toast.service';
import { EngmodeService } from '../engmode.service';
import { HomeService } from '../home.service';
import type { DeviceRecord, MainGateway } from '../model/device';
import { NetStatus, type NetModel } from '../model/net-status';
import { NavigatorService } from '../navigator/navigator.service';
import { TextService } from '../text.service';
import { DiscoverHelperService } from './discover-helper.service';
import { GlobalService } from './global.service';

const HUB: MainGateway = { id: 'GW1', type: 'Gateway_COO', alive: 1 };
const LIGHT: DeviceRecord = { id: 'd1', type: 'Switch_1gang', alive: 1 };
/**
 * Names S1 as its socket, yet the table expects it to be reachable with S1 offline and S2 online:
 * one live socket is enough.
 */
const BLE: DeviceRecord = { id: 'm1', type: 'BlemeshSwitch_1gang', alive: 1, gateway: 'S1' };
const PANEL: DeviceRecord = { id: 'P2', type: 'TouchPanelGateway', alive: 1, isMaster: 0 };
/**
 * The name repeats the id, so that a message listing offline sockets can be foretold, such as
 * "A,B".
 */
const socket = (id: string, alive: number): DeviceRecord => ({
  id,
  name: id,
  type: 'BlemeshGateway',
  alive,
});

interface Home {
  internet?: boolean;
  road?: NetModel;
  status?: NetStatus;
  /**
   * May be present and undefined, which means a home without a main gateway; leaving it out means
   * HUB.
   */
  hub?: MainGateway | undefined;
  devices?: DeviceRecord[];
}

describe('before a command', () => {
  // Filled by the stubs of ask() and compared in order; a test that expects silence compares it
  // with an empty list.
  let told: unknown[];

  /** The home as it is, with everything in order unless told otherwise. */
  function ask(home: Home = {}): DiscoverHelperService {
    const { internet = true, road = 'mqtt', status = NetStatus.CONNECTED, devices = [] } = home;
    // A default in the destructuring would also replace an explicit undefined, and the rows
    // without a gateway would silently get HUB. Asking for the key keeps the two cases apart.
    const hub = 'hub' in home ? home.hub : HUB;
    // Looks up the list at the time of the call, so it writes to the array that beforeEach made
    // for the running test. Notices are kept as they come, be it a text key, a number such as 2014
    // or a route.
    const tell = (message: unknown) => void told.push(message);
    TestBed.configureTestingModule({
      providers: [
        { provide: CmdService, useValue: { model: () => road, status: () => status } },
        {
          provide: HomeService,
          useValue: {
            getDevicesOfType: (type: string) => devices.filter((device) => device.type === type),
            getDeviceParts: (id: string) => devices.filter((device) => device.id === id),
            getDeviceById: (id: string) => devices.find((device) => device.id === id),
            // Looks for the device's gateway among the row's devices, not at the main hub. LIGHT
            // names no gateway and so finds none, while a light with gateway GW2 finds the second
            // hub if the row lists it.
            getOwnGateway: ({ gateway }: DeviceRecord) => devices.find(({ id }) => id === gateway),
            getGatewayInfo: () => hub,
            // The same in every home: one linked sub-gateway under the key "up", which the light
            // upstairs names as its gatewayId.
            getSubGateway: () => ({ up: { alive: 1, masterconnect: 1 } }),
          },
        },
        {
          provide: CustomToastService,
          useValue: {
            showAlertMessage: tell,
            showAlertErrorToast: tell,
            showToast: ({ message }: { message: string }) => tell(message),
            // Agrees at once on the user's behalf. The message is recorded before the handler
            // runs, so it comes ahead of the navigation that the handler starts.
            showAlertDialog: (_: string, message: string, yes: { handler(): void }) => {
              tell(message);
              yes.handler();
            },
          },
        },
        {
          provide: TextService,
          useValue: { get: (key: string) => `${key} (#) off`, table: () => ({}) },
        },
        {
          provide: NavigatorService,
          useValue: { navigateForward: (...to: unknown[]) => tell(to) },
        },
      ],
    });
    // Has to follow configureTestingModule, since the first inject fixes the providers. For the
    // same reason a test calls ask() just once.
    TestBed.inject(GlobalService).setNetworkAvailable(internet);
    return TestBed.inject(DiscoverHelperService);
  }

  beforeEach(() => (told = []));

  // Each row gives a title, the device, the home, whether the device counts as offline and the
  // notices expected. The three rows about another hub are built from tuples, where "own" is the
  // alive of GW2 and "main" that of HUB: through the cloud, 1 and 0 give false without a notice, 0
  // and 1 give true with 2014. On the local link even 1 and 1 give true.
  it.each<[string, DeviceRecord, Home, boolean, unknown[]]>([
    ['a light in order', LIGHT, {}, false, []],
    ['a light that is off the network', { ...LIGHT, alive: 0 }, {}, true, ['device_offline']],
    ['a light whose gateway is offline', LIGHT, { hub: { ...HUB, alive: 0 } }, true, [2014]],
    ['a light while the cloud connects', LIGHT, { status: NetStatus.CONNECTING }, false, []],
    ['a light of a home without gateway', LIGHT, { hub: undefined }, true, []],
    ['a light on a local link', LIGHT, { road: 'ws', hub: { ...HUB, alive: 0 } }, false, []],
    ['a light of an unknown sub-gateway', { ...LIGHT, gatewayId: 'P2' }, {}, true, [2014]],
    [
      'a light of a linked sub-gateway',
      { ...LIGHT, gatewayId: 'P2' },
      { devices: [{ ...PANEL, masterconnect: 1 }] },
      false,
      [],
    ],
    [
      'a light of a sub-gateway that the main one doesn’t reach',
      { ...LIGHT, gatewayId: 'P2' },
      { devices: [{ ...PANEL, alive: 1, masterconnect: 0 }] },
      true,
      [2014],
    ],
    [
      'a light of a sub-gateway that is offline',
      { ...LIGHT, gatewayId: 'P2' },
      { devices: [{ ...PANEL, alive: 0, masterconnect: 1 }] },
      true,
      [2014],
    ],
    ['a light upstairs, behind a Zigbee sub-gateway', { ...LIGHT, gatewayId: 'up' }, {}, false, []],
    ...(
      [
        ['that is online, while the main one isn’t', 'mqtt', 1, 0, false],
        ['that is offline, while the main one isn’t', 'mqtt', 0, 1, true],
        ['on a local link, which leads to the main one only', 'wss', 1, 1, true],
      ] as const
    ).map(([how, road, own, main, offline]): [string, DeviceRecord, Home, boolean, unknown[]] => [
      `a light of another hub ${how}`,
      { ...LIGHT, gateway: 'GW2', gatewayId: 'GW2' },
      { road, hub: { ...HUB, alive: main }, devices: [{ ...HUB, id: 'GW2', alive: own }] },
      offline,
      offline ? [2014] : [],
    ]),
    [
      'the own light of a sub-gateway that the main one doesn’t reach',
      { id: 'P2', type: 'VeltaSwitch_2gang', alive: 1, isMaster: 0, masterconnect: 0 },
      {},
      true,
      [2014],
    ],
    ['a touch panel without internet', PANEL, { internet: false }, false, ['offline']],
    [
      'a lock without internet',
      { id: 'L', type: 'Lock', alive: 1 },
      { internet: false },
      true,
      ['offline'],
    ],
    ['a lock that is offline', { id: 'L', type: 'Lock', alive: 0 }, {}, true, ['device_offline']],
    [
      'a mesh device, one socket online',
      BLE,
      { devices: [socket('S1', 0), socket('S2', 1)] },
      false,
      [],
    ],
    [
      'a mesh device, no socket online',
      BLE,
      { devices: [socket('S1', 0)] },
      true,
      ['device_offline'],
    ],
  ])('%s', (_, device, home, offline, notices) => {
    // The answer and the notice don't imply each other: a touch panel without internet gives a
    // notice but isn't offline, and a light in a home without gateway is offline without a word.
    expect(ask(home).isDeviceOffline(device)).toBe(offline);
    expect(told).toEqual(notices);
  });

  // Here true means that the device can be added, the reverse of the table above. A mesh switch
  // tells two failures apart: no socket at all asks for one to be bound, while sockets that are
  // all offline are listed by name in place of the "#" of the text.
  it.each<[string, string, Home, boolean, unknown[]]>([
    ['a switch', 'Switch_1gang', {}, true, []],
    [
      'a switch without gateway',
      'Switch_1gang',
      { hub: undefined },
      false,
      ['add_room.bind_gateway (#) off'],
    ],
    [
      'a mesh switch without socket',
      'BlemeshSwitch_1gang',
      {},
      false,
      ['add_room.bind_sps (#) off'],
    ],
    [
      'a mesh switch with its sockets offline',
      'BlemeshSwitch_1gang',
      { devices: [socket('A', 0), socket('B', 0)] },
      false,
      ['errors.sps_offline_error (A,B) off'],
    ],
    ['a lock', 'Lock', { hub: undefined }, true, []],
    ['anything without internet', 'Lock', { internet: false }, false, ['offline']],
  ])('adding %s', (_, type, home, possible, notices) => {
    expect(ask(home).canDeviceAdd(type)).toBe(possible);
    expect(told).toEqual(notices);
  });

  // Both refusals before the trial leave an "offline" each. The list is compared at the end, so
  // its two entries also prove that the four permissions after the switch were silent.
  it('lets installers work on what is not there yet', () => {
    const helper = ask({ internet: false });
    expect([helper.canDeviceEdit(LIGHT), helper.canEdit()]).toEqual([false, false]);
    // Switches the mode after the helper was made, so the helper must ask for it at each call and
    // not remember it from its creation.
    TestBed.inject(EngmodeService).setIsTrial(true);
    expect([helper.canDeviceEdit(LIGHT), helper.canDeviceAdd('Lock')]).toEqual([true, true]);
    expect([helper.canEdit(), helper.canGatewayEdit()]).toEqual([true, true]);
    expect(told).toEqual(['offline', 'offline']);
  });

  it('offers to join a device again that alone is offline', () => {
    // Keeps the type Switch_1gang of LIGHT, while the route below expects PIRSensorBattery, so the
    // record's own type must not simply be passed on.
    const sensor: DeviceRecord = { ...LIGHT, alive: 0, name: 'Hall', modelId: 'ZEL019' };
    const helper = ask();
    helper.showDeviceOfflineAlert(LIGHT, 'd1', '3');
    helper.showDeviceOfflineAlert({ ...sensor, type: 'tv' }, 'd1', '3');
    // Neither a device that is online nor an offline one of type "tv" may bring up the dialog.
    expect(told).toEqual([]);

    helper.showDeviceOfflineAlert(sensor, 'd1', '3');
    expect(told).toEqual([
      'alert.device_reconnect',
      [
        '/device/bind',
        {
          deviceId: 'd1',
          deviceName: 'Hall',
          installCode: 'd1',
          roomId: '3',
          engmode: false,
          type: 'PIRSensorBattery',
          gateway: 1,
          subgatewayid: '',
          fastNetMode: true,
        },
      ],
    ]);
  });
});
