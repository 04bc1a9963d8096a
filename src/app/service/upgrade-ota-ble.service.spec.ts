/*
 * Plays whole firmware updates over Bluetooth against a simulated mesh device, with fake timers so
 * that minutes pass at once. `start` sends its reports into `told` and `progress`, while a wrapper
 * round `device.hear` collects the frames that arrive. The tests spoil one thing, start a run, let
 * time pass with `pass` or `until`, and compare these records. Several also expect no timer to be
 * left, which shows that the run has really ended.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { makeImage, proofOf } from '../platform/simulated/firmware-maker';
import { MeshDevice } from '../platform/simulated/mesh-device';
import { type PhoneState, simulatedPhone } from '../platform/simulated/phone';
import { meshDevices } from '../platform/simulated/radio';
import { isBluetoothOn } from '../platform/bluetooth';
import { HttpApiService } from './api/http-api.service';
import { BleService } from './ble/ble.service';
import { FileService } from './file.service';
import { HomeService } from './home.service';
import { LogService } from './log.service';
import { PermissionService } from './permission.service';
import { UpgradeOTABLEService } from './upgrade-ota-ble.service';

const ID = 'a4c138f2067b';
const MAC = 'A4:C1:38:F2:06:7B';

describe('a firmware over Bluetooth', () => {
  const phone = simulatedPhone();
  const sound = { mesh: {}, devicesInReach: true, bluetooth: true, answers: {} };
  let device: MeshDevice;
  /** All that the device has received. */
  let frames: Uint8Array[];
  let image: Uint8Array;
  let alive: number;
  let challenge: object;
  let told: string[];
  let progress: number[];

  beforeEach(async () => {
    phone.kind = 'android';
    phone.change(sound);
    // This is awaited while the timers are still real; afterwards time moves only through `pass`.
    await isBluetoothOn();
    vi.useFakeTimers();
    vi.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('no simulator'));
    device = new MeshDevice(ID, '1.2.0');
    meshDevices.set(ID, { mac: MAC, mesh: device });
    [frames, told, progress, alive, challenge] = [[], [], [], 1, { code: 200 }];
    image = makeImage('1.3.12', 2300);
    // The original method is bound before it is replaced, so the wrapper can note each frame and
    // still let the device answer it.
    const hear = device.hear.bind(device);
    device.hear = (frame, notify) => (frames.push(frame), hear(frame, notify));

    let asked = 0;
    const api = {
      // Each challenge gets a new random text, so a proof made for an earlier one doesn't fit.
      getOTARandomString: () => of({ ...challenge, body: { random: `random${++asked}` } }),
      checkCipher: (mac: string, _: string, random: string, chipher: string) => {
        const { answer, key } = proofOf(mac, random);
        return of({ code: 200, body: { result: chipher === answer, bleKey: key } });
      },
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: HttpApiService, useValue: api },
        { provide: HomeService, useValue: { getDeviceById: () => ({ alive }) } },
        { provide: LogService, useValue: { log: () => 0, warn: () => 0, error: () => 0 } },
        {
          provide: PermissionService,
          useValue: { checkLocationPermission: (go: () => 0) => go() },
        },
      ],
    });
    const files = TestBed.inject(FileService);
    // The file calls answer at once, so the time that a test lets pass belongs to the radio and
    // the run's own waiting. The image is read on every call, which lets a test replace it after
    // this setup.
    files.download = (_, done) => done('/tmp/image.bin');
    files.getFileSize = (_, __, done) => done(image.length);
    files.readAsBinary = (_, __, done) =>
      done(Array.from(image, (byte) => String.fromCharCode(byte)).join(''));
  });

  afterEach(async () => {
    TestBed.inject(UpgradeOTABLEService).cancelOTA();
    // The time after the cancel lets what is still under way run out before the devices are
    // cleared.
    await pass(1000);
    meshDevices.clear();
    phone.change(sound);
  });

  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  // The second byte tells the kind of a frame, and 0x2f marks a piece of the image. Four bytes
  // come before the payload, so a frame of 234 bytes carries 230.
  const chunks = () => frames.filter((frame) => frame[1] === 0x2f).map(({ length }) => length - 4);

  function start(): void {
    TestBed.inject(UpgradeOTABLEService).startOTA(
      MAC,
      '7001',
      '1.3.12',
      'https://example.com/image.bin',
      (it) => (it.status === 'progress' ? progress.push(it.progress) : told.push(it.status)),
      (key) => told.push(key.replace('gateway_detail.', '')),
    );
  }

  async function until(status: string): Promise<void> {
    // It gives up after 600 steps of 100 ms, one minute, without failing; the expectations that
    // follow have to notice a status that never came.
    for (let step = 0; step < 600 && !told.includes(status); step++) await pass(100);
  }

  // Chunks hold 230 bytes on Android: 1304 full ones make 299,920, which leaves 80 for the last.
  // On iOS they hold 176, so 177 bytes need a second chunk of one byte. The size of 2300 divides
  // evenly and must not add an empty chunk.
  it.each([
    ['android', 300_000, 1305, 80],
    ['android', 2300, 10, 230],
    ['ios', 177, 2, 1],
  ] as const)('goes from %s into the device: %i bytes', async (kind, size, count, last) => {
    phone.kind = kind;
    image = makeImage('1.3.12', size);
    start();
    await pass(60_000);
    expect(told).toEqual(['connect_success', 'updating', 'transfer_finish', 'finish']);
    expect(device.version).toBe('1.3.12');
    expect([chunks().length, chunks().at(-1)]).toEqual([count, last]);
    expect(progress).toEqual(Array.from({ length: count }, (_, at) => ((at + 1) * 100) / count));
    // The first frame has the number 0; after that the numbers run from 1 to 15 and begin again at
    // 1, so 0 doesn't return.
    expect(frames.map(([id]) => id)).toEqual(frames.map((_, at) => at && ((at - 1) % 15) + 1));
    expect(vi.getTimerCount()).toBe(0);
  });

  it.each([0, 150, 350])('sends in turn when answers come again after %i ms', async (ms) => {
    phone.change({ mesh: { lateBy: 100, doubledAfter: ms } });
    const times: number[] = [];
    const hear = device.hear;
    device.hear = (frame, notify) => (times.push(Date.now()), hear(frame, notify));
    start();
    await pass(60_000);
    expect(told.at(-1)).toBe('finish');
    // Answers take 100 ms, so a smaller gap between two frames would mean that a repeated answer
    // had set off the next frame too early.
    expect(Math.min(...times.slice(1).map((time, at) => time - times[at]))).toBe(100);
  });

  it('lets no stray answer take the place of the cloud’s check', async () => {
    device.hear = (frame, notify) => {
      frames.push(frame);
      // Every frame is answered with the same number but a kind that is out of turn. The run must
      // not take it for the cloud's verdict, so nothing follows the first frame.
      notify('FED6', Uint8Array.of(frame[0], 0x13, 0, 0));
    };
    start();
    await pass(60_000);
    expect(told).toEqual(['connect_success', 'device_auth_failed']);
    expect(frames.map((frame) => frame[1])).toEqual([0x10]);
  });

  const change = (state: Partial<PhoneState>) => () => phone.change(state);
  // `failure` is the position of the error callback among the arguments: 2 for `download`, 3 for
  // the two that read the file.
  const broken = (work: 'download' | 'getFileSize' | 'readAsBinary', failure: number) => () => {
    TestBed.inject(FileService)[work] = (...given: unknown[]) => (given[failure] as () => 0)();
  };

  it.each<[string, () => unknown, string]>([
    [
      'Bluetooth stays off',
      change({ bluetooth: false, answers: { bluetooth: 'no' } }),
      'device_scan_error',
    ],
    ['the device is far', change({ devicesInReach: false }), 'device_scan_timeout'],
    [
      'the challenge is an old one',
      () => (challenge = { code: 200, message: 'offline' }),
      'device_auth_failed',
    ],
    ['answers come too late', change({ mesh: { lateBy: 5100 } }), 'device_auth_failed'],
    ['the image can’t be fetched', broken('download', 2), 'device_dowmload_file_failed'],
    ['its size is unknown', broken('getFileSize', 3), 'device_read_file_size_failed'],
    ['the device doesn’t want it', change({ mesh: { unwilling: true } }), 'device_upgrade_reject'],
    ['it can’t be read', broken('readAsBinary', 3), 'device_read_file_failed'],
    ['a chunk is lost', change({ mesh: { lostChunk: 4 } }), 'device_transfer_file_failed'],
    [
      'the device goes offline',
      () => ((alive = 0), phone.change({ mesh: { lateBy: 1000 } })),
      'device_transfer_file_failed',
    ],
    [
      'the signature is wrong',
      () => (image = makeImage('1.3.12', 500, true)),
      'device_check_file_failed',
    ],
    ['the old version comes back', change({ mesh: { fallsBack: true } }), 'update_failed'],
  ])('says once why it has failed: %s', async (_, spoil, error) => {
    spoil();
    start();
    await pass(60_000);
    // The pattern keeps errors and a bare "finish", but not "transfer_finish". One entry therefore
    // proves that the error came once and that no success was reported beside it.
    expect(told.filter((word) => /device_|failed|^finish/.test(word))).toEqual([error]);
    expect(vi.getTimerCount()).toBe(0);
  });

  it('tells a counterfeit that it is refused, and nothing else', async () => {
    phone.change({ mesh: { counterfeit: true } });
    start();
    await pass(60_000);
    expect(told.at(-1)).toBe('device_auth_failed');
    // The last frame is the refusal, with a single payload byte after the four of the header; no
    // piece of the image may follow it.
    expect([...frames.at(-1)!]).toEqual([1, 0x12, 0, 1, 1]);
  });

  it('tries three times to connect', async () => {
    const connect = vi.spyOn(TestBed.inject(BleService), 'connectToDevice');
    connect.mockImplementation((_, __, error) => error());
    start();
    // Each attempt fails at once, so the five seconds are spent waiting between attempts. The
    // error may come only after the third.
    await pass(5000);
    expect(told).toEqual([]);
    await pass(200);
    expect([connect.mock.calls.length, ...told]).toEqual([3, 'device_connect_failed']);
  });

  // The absence begins half a second after the transfer: 100 seconds fit into the two minutes, 125
  // don't.
  it.each([
    [100_000, 'finish'],
    [125_000, 'device_scan_timeout'],
  ])('waits two minutes for a device that restarts: away for %i ms', async (ms, end) => {
    start();
    await until('transfer_finish');
    await pass(500);
    phone.change({ devicesInReach: false });
    await pass(ms);
    phone.change({ devicesInReach: true });
    await pass(30_000);
    expect(told.at(-1)).toBe(end);
  });

  it('sends nothing again to a device that has it, though the run before lost its sight', async () => {
    start();
    await until('transfer_finish');
    await pass(500);
    phone.change({ devicesInReach: false });
    await until('device_scan_timeout');
    phone.change({ devicesInReach: true });
    // Counted before the second run, so that an equal number at the end shows that no chunk was
    // sent twice.
    const sent = chunks().length;
    start();
    await pass(20_000);
    expect([told.at(-1), chunks().length]).toEqual(['finish', sent]);
  });

  it('gives up after two minutes when it can’t connect after the restart', async () => {
    start();
    await until('transfer_finish');
    // Replaced only after the transfer, so the first connection works and just the one after the
    // restart fails.
    TestBed.inject(BleService).connectToDevice = (_, __, error) => error();
    await pass(100_000);
    expect(told.at(-1)).toBe('transfer_finish');
    await pass(60_000);
    // Either key will do, because the time can run out during a scan or during an attempt to
    // connect.
    expect(told.at(-1)).toMatch(/device_connect_failed|device_scan_timeout/);
  });

  it('falls silent when it is cancelled, and can begin anew', async () => {
    phone.change({ mesh: { lateBy: 1000 } });
    start();
    await until('updating');
    // With answers that take a second, this stops the run in the middle of the transfer, while an
    // answer may still be on its way.
    await pass(3500);
    TestBed.inject(UpgradeOTABLEService).cancelOTA();
    const sent = frames.length;
    await pass(60_000);
    // Neither a report, a frame nor a timer may come from the cancelled run, even a minute later.
    // The second start then shows that it left nothing behind that blocks a new one.
    expect([told.at(-1), frames.length, vi.getTimerCount()]).toEqual(['updating', sent, 0]);
    start();
    await pass(60_000);
    expect(told.at(-1)).toBe('finish');
  });
});
