import { Visit } from '../../utils/visit';
import type { Reply } from '../api/areas/cloud';
import type { HttpApiService } from '../api/http-api.service';
import type { BleService } from '../ble/ble.service';
import { OTA_CMMD_TYPE } from '../event/cmd-events';
import type { FileService } from '../file.service';
import type { LogService } from '../log.service';
import { isFresh } from '../model/result';
import {
  type Frames,
  INDICATE_CHARACTERISTICS_UUID,
  MESSAGE_LENTH,
  NOTIFICATION_UUID,
  PayloadCipher,
  SERVICE_UUID,
  WRITE_CHARACTERISTICS_UUID,
  WRITE_NO_RESP_CHARACTERISTICS_UUID,
  isSameVersion,
  upgradeRequest,
} from './ble-frames';

export type OTAStatus =
  | { status: 'connect_success' | 'updating' | 'transfer_finish' | 'finish' }
  | { status: 'progress'; progress: number };

export interface RunOrder {
  /** With colons, in upper case. */
  mac: string;
  pid: string;
  newVersion: string;
  url: string;
  onStatus(report: OTAStatus): void;
  /** With a key of the text tables. */
  onError(key: string): void;
}

/** What a run works with. */
export interface RunTools {
  ble: BleService;
  files: FileService;
  api: HttpApiService;
  log: LogService;
  frames: Frames;
  iv: string;
  chunkSize: number;
  isAlive(deviceId: string): boolean;
}

const TIME_OUT = 5000;
const TIME_OUT_LONG = 10_000;
const SCAN_MS = 30_000;
const RESCAN_MS = 120_000;
const CONNECT_MS = 15_000;
const CONNECT_RETRIES = 2;
const OFFLINE_CHECK_MS = 6000;

/** What the user is told, by the phase in which a run fails. */
const ERRORS = {
  scan: 'device_scan_error',
  search: 'device_scan_timeout',
  connect: 'device_connect_failed',
  authenticate: 'device_auth_failed',
  version: 'device_get_info_failed',
  download: 'device_dowmload_file_failed',
  size: 'device_read_file_size_failed',
  request: 'device_upgrade_reject',
  read: 'device_read_file_failed',
  transfer: 'device_transfer_file_failed',
  verify: 'device_check_file_failed',
  compare: 'update_failed',
} as const;

/** The answer to each request, and how long a device may take for it. */
const ANSWERS = {
  RANDOM_REQ: ['RANDOM_ACK', TIME_OUT],
  AUTH_REQ: ['AUTH_ACK', TIME_OUT],
  VERSION_REQ: ['VERSION_ACK', TIME_OUT_LONG],
  OTA_REQ: ['OTA_REQ_ACK', TIME_OUT_LONG],
  FILE_TRANSPORT: ['FILE_TRANSPORT_ACK', TIME_OUT_LONG],
  OTA_FINISH_REQ: ['OTA_FINISH_ACK', TIME_OUT_LONG],
} as const;

type Request = keyof typeof ANSWERS;
type Fail = (reason?: unknown) => void;

const nothing = (): void => undefined;

/**
 * One upgrade of one device, from the scan to the version that it tells after its restart.
 * Once the run has ended no step of it comes back, so nothing that arrives later has any effect.
 */
export class BleRun {
  private readonly visit = new Visit();
  private phase: keyof typeof ERRORS = 'search';
  /** By which the phone knows the device, once it was found. */
  private peripheral = '';
  private onFrame: (id: number, command: number, payload: string) => void = nothing;
  /** As the cloud and the home write the address. */
  private readonly deviceId: string;

  constructor(
    private readonly order: RunOrder,
    private readonly tools: RunTools,
  ) {
    this.deviceId = order.mac.replaceAll(':', '').toLowerCase();
  }

  start(): void {
    this.upgrade().catch((reason: unknown) => this.onOTAError(reason));
  }

  /** Without a word to the caller. */
  stop(): void {
    if (this.visit.closed) return;
    this.visit.unsubscribe();
    this.tools.ble.stopScan();
    if (this.peripheral) this.tools.ble.disconnectFromDevice(this.peripheral, nothing, nothing);
  }

  private async upgrade(): Promise<void> {
    await this.scanForDevice(SCAN_MS);
    await this.connectToDevice();
    this.report({ status: 'connect_success' });
    const cipher = await this.startAuthenticate();
    // An earlier run may have lost only the sight of it.
    if (isSameVersion(await this.getDeviceInfo(cipher), this.order.newVersion))
      return this.finish();
    await this.onFileTransfer(await this.requestOTA(cipher));
    this.report({ status: 'transfer_finish' });
    await this.notifyFileCheck(cipher);

    await this.pause(1000);
    await this.step<void>((done) =>
      this.tools.ble.disconnectFromDevice(this.peripheral, done, () => done()),
    );
    await this.pause(5000);
    await this.findAgain(Date.now() + RESCAN_MS - 5000);
    const version = await this.getDeviceInfo(await this.startAuthenticate());
    this.phase = 'compare';
    if (!isSameVersion(version, this.order.newVersion)) throw new Error('another version');
    this.finish();
  }

  private finish(): void {
    this.stop();
    this.order.onStatus({ status: 'finish' });
  }

  private async scanForDevice(ms: number): Promise<void> {
    const { ble } = this.tools;
    this.phase = 'search';
    const found = await this.step<string | undefined>((done) => {
      const cannotScan = () => done(undefined);
      ble.scanForDevice(this.order.mac, ({ id }) => done(id), nothing, cannotScan);
    }, ms);
    this.phase = 'scan';
    if (!found) throw new Error('no scan');
    this.peripheral = found;
    ble.stopScan();
    await this.pause(1000);
  }

  /** While it restarts, a device drops its links: only the time that it may take ends the search. */
  private async findAgain(end: number): Promise<void> {
    for (;;) {
      await this.scanForDevice(Math.max(1, end - Date.now()));
      try {
        return await this.connectToDevice();
      } catch (reason) {
        if (Date.now() >= end || this.visit.closed) throw reason;
        this.tools.log.log('UpgradeOTABLEService not back yet', reason);
      }
    }
  }

  private async connectToDevice(): Promise<void> {
    const { ble } = this.tools;
    const device = this.peripheral;
    this.phase = 'connect';
    const attempt = (done: (isConnected: boolean) => void) =>
      ble.connectToDevice(
        device,
        () => done(true),
        () => done(false),
      );
    for (let retries = 0; !(await this.step(attempt, CONNECT_MS)); retries++) {
      if (retries === CONNECT_RETRIES) throw new Error('refused');
      await this.pause(2000);
    }
    await this.pause(1000);
    await this.step<void>((done, fail) => ble.requestMtu(device, MESSAGE_LENTH, done, fail));
    await this.pause(2000);
    const receive = (frame: Uint8Array) =>
      ble.parseInfo(frame, (command, payload) => this.onFrame(frame[0], command, payload));
    // The phone tells only when a subscription has failed.
    await this.step<void>((done, fail) => {
      ble.startNotification(device, SERVICE_UUID, INDICATE_CHARACTERISTICS_UUID, receive, fail);
      ble.startNotification(device, SERVICE_UUID, NOTIFICATION_UUID, receive, fail);
      this.visit.after(2000, done);
    });
  }

  /** The cloud asks the device something that only a genuine one can answer. */
  private async startAuthenticate(): Promise<PayloadCipher> {
    const { api, ble, iv } = this.tools;
    const { pid } = this.order;
    this.phase = 'authenticate';
    const { random } = await this.fresh(api.getOTARandomString(this.deviceId, pid));
    if (!random) throw new Error('no challenge');
    const answer = await this.ask('RANDOM_REQ', ble.str2Bytes(random));
    const { result, bleKey } = await this.fresh(
      api.checkCipher(this.deviceId, pid, random, answer),
    );
    if (!result) {
      const refusal = this.tools.frames.getFormateData(OTA_CMMD_TYPE.AUTH_REQ, [1]);
      // Out before the connection is closed.
      await this.step<void>(
        (done) => this.write('AUTH_REQ', refusal, done, () => done()),
        TIME_OUT,
      );
      throw new Error('not genuine');
    }
    await this.ask('AUTH_REQ', [0]);
    return new PayloadCipher(bleKey, iv);
  }

  private async getDeviceInfo(cipher: PayloadCipher): Promise<Uint8Array> {
    this.phase = 'version';
    return cipher.decrypt(await this.ask('VERSION_REQ', cipher.encrypt([0])));
  }

  /** Fetches the image, and answers with it once the device is willing to take it. */
  private async requestOTA(cipher: PayloadCipher): Promise<number[]> {
    const { ble, files } = this.tools;
    const { url, newVersion } = this.order;
    this.phase = 'download';
    const path = await this.step<string>((done, fail) =>
      files.download(url, done, fail, undefined, new URL(url).pathname),
    );
    this.report({ status: 'updating' });
    const name = files.getFileNameWithPath(path);
    const directory = path.slice(0, path.length - name.length);
    this.phase = 'size';
    const size = await this.step<number>((done, fail) =>
      files.getFileSize(directory, name, done, fail),
    );
    this.phase = 'request';
    await this.needYes(cipher, 'OTA_REQ', upgradeRequest(newVersion, size));
    this.phase = 'read';
    return ble.str2Bytes(
      await this.step<string>((done, fail) => files.readAsBinary(directory, name, done, fail)),
    );
  }

  private async onFileTransfer(image: number[]): Promise<void> {
    const { chunkSize, isAlive } = this.tools;
    const totalFrame = Math.ceil(image.length / chunkSize);
    this.phase = 'transfer';
    const watching = new Visit();
    this.visit.add(watching);
    watching.every(OFFLINE_CHECK_MS, () => isAlive(this.deviceId) || this.onOTAError('offline'));
    for (let index = 0; index < totalFrame; index++) {
      this.report({ status: 'progress', progress: ((index + 1) * 100) / totalFrame });
      await this.ask('FILE_TRANSPORT', image.slice(index * chunkSize, (index + 1) * chunkSize));
    }
    watching.unsubscribe();
  }

  private notifyFileCheck(cipher: PayloadCipher): Promise<void> {
    this.phase = 'verify';
    return this.needYes(cipher, 'OTA_FINISH_REQ', [1]);
  }

  private onOTAError(reason: unknown): void {
    if (this.visit.closed) return;
    this.tools.log.warn('UpgradeOTABLEService', this.phase, reason);
    this.stop();
    this.order.onError(`gateway_detail.${ERRORS[this.phase]}`);
  }

  private report(status: OTAStatus): void {
    if (!this.visit.closed) this.order.onStatus(status);
  }

  private async needYes(cipher: PayloadCipher, request: Request, plain: number[]): Promise<void> {
    const [verdict] = cipher.decrypt(await this.ask(request, cipher.encrypt(plain)));
    if (verdict !== 1) throw new Error(`${request} refused`);
  }

  /** Sends a frame, and takes the first answer to it; no other frame of the device counts. */
  private ask(request: Request, payload: ArrayLike<number>): Promise<string> {
    const [answer, ms] = ANSWERS[request];
    const waitFor = (done: (payload: string) => void, fail: Fail) => {
      const frame = this.tools.frames.getFormateData(OTA_CMMD_TYPE[request], payload);
      this.onFrame = (id, command, told) => {
        // Chunks follow each other at once: only the id tells their answer from the copy of an earlier one.
        const isCopy = request === 'FILE_TRANSPORT' && id !== frame[0];
        if (command === OTA_CMMD_TYPE[answer] && !isCopy) done(told);
      };
      this.write(request, frame, nothing, fail);
    };
    return this.step(waitFor, ms, `no ${answer}`);
  }

  private write(request: Request, frame: Uint8Array, done: () => void, fail: Fail): void {
    const { ble } = this.tools;
    const device = this.peripheral;
    if (request === 'RANDOM_REQ' || request === 'AUTH_REQ') {
      ble.write(device, SERVICE_UUID, WRITE_CHARACTERISTICS_UUID, frame, done, fail);
    } else {
      const characteristic = WRITE_NO_RESP_CHARACTERISTICS_UUID;
      ble.writeWithoutResponse(device, SERVICE_UUID, characteristic, frame, done, fail);
    }
  }

  /** A reply that was kept from an earlier call would use an old challenge again. */
  private fresh<T>(request: Reply<T>): Promise<T> {
    return this.step((done, fail) =>
      request.subscribe((reply) =>
        isFresh(reply) ? done(reply.body) : fail(`the cloud answered ${reply?.code}`),
      ),
    );
  }

  private pause(ms: number): Promise<void> {
    return this.step((done) => this.visit.after(ms, done));
  }

  /** Work that calls back. Only its first word counts, and none after the run. */
  private step<T>(
    work: (done: (value: T) => void, fail: Fail) => unknown,
    ms?: number,
    whenLate = 'time is up',
  ): Promise<T> {
    return new Promise((resolve, reject) => {
      const waiting = new Visit();
      this.visit.add(waiting);
      if (waiting.closed) return;
      const end = (settle: () => void) => {
        if (waiting.closed) return;
        waiting.unsubscribe();
        settle();
      };
      const fail: Fail = (reason) => end(() => reject(reason));
      if (ms) waiting.after(ms, () => fail(whenLate));
      work((value) => end(() => resolve(value)), fail);
    });
  }
}
