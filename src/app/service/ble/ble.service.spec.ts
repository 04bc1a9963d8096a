/*
 * Runs BleService against a simulated phone, with stubs for the navigator and the home. Callbacks
 * made by `hear` append to the shared `heard`, so one comparison covers both what was called back
 * and in which order. The service answers through promises, so `hears` polls until the list
 * matches. The phone outlives the single test: its state is set anew before each one, and
 * afterwards the scan is stopped and the devices go out of reach.
 */
import { TestBed } from '@angular/core/testing';
import { SimulatedBluetooth } from '../../platform/simulated/bluetooth';
import { simulatedPhone } from '../../platform/simulated/phone';
import { CustomToastService } from '../custom-toast.service';
import { HomeService } from '../home.service';
import { NavigatorService } from '../navigator/navigator.service';
import { BleService } from './ble.service';

const SOCKET = 'A4:C1:38:10:00:01';
/**
 * iOS hides MAC addresses from apps and gives out identifiers of its own, so the same socket goes
 * by another id there.
 */
const SOCKET_ON_IOS = '5F3C0000-0000-4000-8000-A4C138100001';
/**
 * Service and characteristic, in the order in which `write` takes them. Without `as const` this
 * would be a plain array, which TypeScript refuses to spread into fixed parameters.
 */
const FIRMWARE = ['FEB3', 'FED7'] as const;

describe('Bluetooth', () => {
  const phone = simulatedPhone();
  let ble: BleService;
  /** All that was called back, in order. */
  let heard: unknown[];
  // A call without a value is recorded as the bare label, one with a value as a pair: `error()`
  // gives 'error', `error('open_failed')` gives ['error', 'open_failed']. `heard` is looked up at
  // the time of the call, so a test may replace the list midway and keep its callbacks.
  const hear = (what: string) => (value?: unknown) =>
    void heard.push(value === undefined ? what : [what, value]);
  // Compares the whole list, so a callback that is surplus or out of order by then fails the test.
  const hears = (...expected: unknown[]) => vi.waitFor(() => expect(heard).toEqual(expected));

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        { provide: NavigatorService, useValue: { pop: () => phone.do('pop') } },
        { provide: HomeService, useValue: { getTuyaHomeId: () => 'th1' } },
      ],
    });
    phone.change({ bluetooth: true, devicesInReach: true, answers: {}, permissions: [] });
    phone.kind = 'android';
    heard = [];
    ble = TestBed.inject(BleService);
  });
  afterEach(() => {
    ble.stopScan();
    phone.change({ devicesInReach: false });
  });

  describe('looking for the brand’s devices', () => {
    const scan = () => ble.scan(hear('found'), hear('on'), hear('error'));
    const names = () => ble.getDevices().map(({ name }) => name);

    it.each([
      ['android', ['SOCKET-0001', 'TRACK-0002', 'VIDEOLOCK-0003', 'MESH-0004']],
      ['ios', ['SOCKET-0001', 'TRACK-0002', 'VIDEOLOCK-0003']],
    ] as const)('lists what can be connected on %s', async (kind, expected) => {
      phone.kind = kind;
      scan();
      // One 'found' for each expected name, 4 on Android and 3 on iOS: a device that is filtered
      // out must not call back at all.
      await hears('on', ...expected.map(() => 'found'));
      expect(names()).toEqual(expected.map((name) => `CORVANT-${name}`));
    });

    it('lists each device once, as it was seen last, and no others', async () => {
      scan();
      // The first 'found' proves that the scan is listening; results emitted earlier would be
      // lost. From here to the comparison nothing is awaited, so the simulated devices can't add
      // reports of their own.
      await vi.waitFor(() => expect(heard).toContain('found'));
      heard = [];
      for (const name of ['corvant-X', 'my CORVANT-X', 'my CORVANT-Y', undefined]) {
        phone.emit('onScanResult', { device: { deviceId: 'x' }, localName: name });
      }
      // Of the four results, the lower-case name and the missing one are dropped. The other two
      // share the id 'x', so the second replaces the first in the list, yet each calls `found`.
      expect(heard).toEqual(['found', 'found']);
      expect(names().filter((name) => name?.startsWith('my'))).toEqual(['my CORVANT-Y']);
    });

    it('has Android’s user switch Bluetooth on', async () => {
      phone.change({ bluetooth: false, answers: { bluetooth: 'no' } });
      scan();
      await hears(['error', 'open_failed']);
      phone.change({ answers: {} });
      scan();
      // Skips the refusal at index 0 and ignores further devices, whose number doesn't matter
      // here.
      await vi.waitFor(() => expect(heard.slice(1, 3)).toEqual(['on', 'found']));
    });

    it('sends iOS’s user to the settings', async () => {
      phone.kind = 'ios';
      phone.change({ bluetooth: false });
      const alert = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog');
      // Answers the dialog at once. The message goes into the phone's own record, so that its
      // place before `pop` and `openSettings` can be checked.
      alert.mockImplementation((_, message, confirm) => {
        phone.do('alert', message);
        confirm!.handler!();
      });
      scan();
      await vi.waitFor(() =>
        expect(phone.done.slice(-3)).toEqual([
          ['alert', 'alert.allow_ble'],
          ['pop', undefined],
          ['openSettings', 'app'],
        ]),
      );
      // The user is on the way to the settings, so the page hears neither success nor failure.
      expect(heard).toEqual([]);
    });

    it.each([
      ['cancels', 'has left it off', false, ['error', 'stays_off']],
      ['cancels', 'has switched it on elsewhere', true, 'on'],
      ['confirms', 'has switched it on elsewhere', true, 'on'],
    ])('looks again when iOS’s user %s and %s', async (answer, _, isOn, expected) => {
      phone.kind = 'ios';
      phone.change({ bluetooth: false });
      const alert = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog');
      alert.mockImplementation((_header, _message, confirm, cancel) => {
        // Has to come before the handler, which checks Bluetooth afresh: off leads to 'stays_off'
        // after a cancel, on starts the scan whichever button was pressed.
        phone.change({ bluetooth: isOn });
        (answer === 'confirms' ? confirm : cancel)!.handler!();
      });
      scan();
      await vi.waitFor(() => expect(heard[0]).toEqual(expected));
    });

    it('starts nothing for a page that was left meanwhile', async () => {
      phone.change({ bluetooth: false });
      const start = vi.spyOn(SimulatedBluetooth.prototype, 'requestLEScan');
      scan();
      // Withdraws the scan while `enableBle` is still waiting, so `begin` returns before it calls
      // `success` or starts anything.
      ble.stopScan();
      await vi.waitFor(() => expect(phone.state.bluetooth).toBe(true));
      // Bluetooth being on doesn't mean that the service has been told yet. Without this pause the
      // checks below could pass too early.
      await new Promise((resolve) => setTimeout(resolve, 20));
      expect(start).not.toHaveBeenCalled();
      expect(heard).toEqual([]);
    });

    it('finds the locks of the other platform, and puts them on the network', async () => {
      ble.scanTuya(hear('found'), hear('on'), hear('error'));
      await hears('on', 'found');
      heard = [];
      ble.connectToTuya('Maple Street', 'corvant1', hear('lock'), hear('error'));
      await hears(['lock', expect.objectContaining({ productId: expect.any(String) })]);
    });
  });

  it.each([
    ['android', SOCKET],
    ['ios', SOCKET_ON_IOS],
  ] as const)('finds the one device with a MAC address on %s', async (kind, id) => {
    phone.kind = kind;
    // Only the Android branch asks for the location permission; iOS goes straight to the search.
    phone.change({ permissions: ['android.permission.ACCESS_FINE_LOCATION'] });
    ble.scanForDevice(SOCKET, ({ id }) => heard.push(id), hear('on'), hear('error'));
    await hears('on', id);
  });

  it('begins the search for a device anew every 11 s until it is stopped', async () => {
    const start = vi.spyOn(SimulatedBluetooth.prototype, 'requestLEScan');
    // Modules still being loaded are waited for first, as advancing a fake clock doesn't load
    // them.
    await vi.dynamicImportSettled();
    vi.useFakeTimers();
    ble.startScan('none', hear('found'));
    ble.startScan('none', hear('found'));
    await vi.advanceTimersByTimeAsync(23_000);
    // Both calls search at once, and the second clears the timer of the first. One timer is left,
    // firing at 11 s and 22 s: 2 + 2 = 4. With both timers alive it would be 6.
    expect(start).toHaveBeenCalledTimes(4);
    ble.stopScan();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(start).toHaveBeenCalledTimes(4);
  });

  describe('talking to a device', () => {
    // The third argument stays in use after the connection is made: the service calls it again
    // when the connection is lost, hence the label 'lost'.
    const connect = async () => {
      ble.connectToDevice(SOCKET, hear('connected'), hear('lost'));
      await hears('connected');
      heard = [];
    };
    const write = (bytes: number[]) =>
      ble.write(SOCKET, ...FIRMWARE, Uint8Array.from(bytes), hear('written'), hear('error'));

    it('sends and receives bytes', async () => {
      await connect();
      ble.startNotification(
        SOCKET,
        'FEB3',
        'FED6',
        (bytes) => heard.push([...bytes]),
        hear('error'),
      );
      write([0, 16, 255]);
      await hears('written');
      // Expands a short id with the Bluetooth base UUID. The service is given 'FEB3', the plug-in
      // receives the long form in lower case.
      const long = (short: string) => `0000${short}-0000-1000-8000-00805f9b34fb`;
      const characteristic = long('fed7');
      expect(phone.done.at(-1)).toEqual([
        'bluetooth.write',
        { deviceId: SOCKET, service: long('feb3'), characteristic, value: '0010ff' },
      ]);
      // Incoming values are digits with spaces between the bytes, so '01 ff' has to arrive as 1
      // and 255.
      phone.emit(`notification|${SOCKET}|${long('feb3')}|${long('fed6')}`, { value: '01 ff' });
      expect(heard.at(-1)).toEqual([1, 255]);
    });

    it('fails with a device out of reach', async () => {
      phone.change({ devicesInReach: false });
      ble.connectToDevice(SOCKET, hear('connected'), hear('error'));
      await hears(['error', 'Connection timeout.']);
    });

    it('tells when the connection breaks in the middle of a write', async () => {
      await connect();
      write([1]);
      // Gives the write time to get under way, so that the loss of the device interrupts it. The
      // connection's callback then hears of it first, the write's own second.
      await new Promise((resolve) => setTimeout(resolve, 10));
      phone.change({ devicesInReach: false });
      await hears(['lost', 'Peripheral Disconnected'], ['error', 'Write timeout.']);
    });

    it('is silent about a connection that was meant to end', async () => {
      await connect();
      ble.disconnect(SOCKET, hear('ended'), hear('error'));
      await hears('ended');
    });
  });

  it.each([
    ['android', SOCKET],
    ['ios', SOCKET_ON_IOS],
  ] as const)('puts a device on the Wi-Fi network from %s', async (kind, id) => {
    phone.kind = kind;
    const log = vi.spyOn(console, 'log');
    ble.connectTo(id, hear('connected'), hear('error'), true);
    await hears('connected');
    ble.configure('Home', 'opensesame', hear('configured'), hear('error'));
    await hears('connected', 'configured');
    ble.requstDeviceStatus(hear('status'), hear('error'));
    ble.sendCustomData('B', hear('identity'), hear('error'));
    await hears(
      'connected',
      'configured',
      ['status', { connected: false }],
      ['identity', expect.stringMatching(/^BSS\w{34}$/)],
    );
    // The network's name may be logged, but neither the password nor the device's answer. `run`
    // therefore logs just the operation and its outcome.
    expect(JSON.stringify(log.mock.calls)).not.toMatch(/opensesame|BSS/);
  });

  it('does nothing in a browser but say so', () => {
    phone.kind = 'web';
    ble.scan(hear('found'), hear('on'), hear('error'));
    ble.connectTo('x', hear('connected'), hear('error'));
    ble.disconnect(null, hear('ended'), hear('error'));
    // Nothing is awaited, because outside a phone `error` is called before each method returns.
    expect(heard).toEqual(Array(3).fill(['error', 'platform_error']));
  });

  // Byte 1 is the command. Byte 3 only decides whether there is a payload: with 2, all five bytes
  // from index 4 on are taken; with 0, the 7 is ignored. Fewer than four bytes never reach the
  // callback.
  it.each([
    ['the payload that follows', [1, 0x24, 0, 2, 1, 2, 3, 4, 255], [[0x24, '01020304ff']]],
    ['none, whatever follows', [1, 0x24, 0, 0, 7], [[0x24, '']]],
    ['no frame at all', [1, 2, 3], []],
  ])('reads from a frame %s', (_, bytes, expected) => {
    const frames: unknown[] = [];
    ble.parseInfo(Uint8Array.from(bytes), (...frame) => frames.push(frame));
    expect(frames).toEqual(expected);
  });

  // An odd number of digits is filled up on the left, so 'abc' is read as 0a bc. Of a negative
  // number the low eight bits count: -1 becomes ff. Letters turn into character codes, not UTF-8,
  // so 'é' is the single byte 233.
  it('converts texts, bytes and digits', () => {
    expect(ble.hexStr2Bytes('abc')).toEqual([10, 188]);
    expect(ble.bytes2HXString([-1, 0, 15])).toBe('ff000f');
    expect(ble.str2Bytes('Bé')).toEqual([66, 233]);
    expect(ble.bytes2String([66, 233])).toBe('Bé');
    expect([ble.str2Bytes(null), ble.bytes2String(null), ble.hexStr2Bytes('')]).toEqual([
      [],
      '',
      [],
    ]);
  });

  // The address is in bytes 8 to 13, last byte first. With 15 bytes the same six are present, so
  // it is the length alone that rules them out.
  it.each([
    [14, '3F:2E:1D:0C:0B:0A'],
    [13, ''],
    [15, ''],
  ])('takes the MAC address from %i bytes of the maker', (length, mac) => {
    const data = new Uint8Array(length);
    data.set([0x0a, 0x0b, 0x0c, 0x1d, 0x2e], 8);
    if (length > 13) data[13] = 0x3f;
    const advertising = { kCBAdvDataManufacturerData: data };
    expect(ble.getMacAddress({ id: 'x', advertising })).toBe(mac);
  });
});
