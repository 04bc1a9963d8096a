import { Injectable, inject } from '@angular/core';
import { environment } from '../../environments/environment';
import { phoneKind } from '../platform/phone';
import { HttpApiService } from './api/http-api.service';
import { BleService } from './ble/ble.service';
import { FileService } from './file.service';
import { HomeService } from './home.service';
import { LogService } from './log.service';
import { Frames, PAYLOAD_MAX_LENGTH } from './upgrade-ota/ble-frames';
import { BleRun, type OTAStatus } from './upgrade-ota/ble-run';

/** Brings a firmware from the phone straight into a device of the Bluetooth mesh, one at a time. */
@Injectable({ providedIn: 'root' })
export class UpgradeOTABLEService {
  private readonly home = inject(HomeService);
  private readonly tools = {
    api: inject(HttpApiService),
    ble: inject(BleService),
    files: inject(FileService),
    log: inject(LogService),
    frames: new Frames(),
    iv: environment.AES_IV,
    isAlive: (id: string) => !!this.home.getDeviceById(id)?.alive,
  };
  private run?: BleRun;

  /**
   * @param mac with colons, in upper case
   * @param onError runs once for a run that fails, with a key of the text tables
   */
  startOTA(
    mac: string,
    pid: string,
    newVersion: string,
    url: string,
    onStatus: (report: OTAStatus) => void,
    onError: (key: string) => void,
  ): void {
    this.stopOTA();
    const chunkSize = PAYLOAD_MAX_LENGTH[phoneKind() === 'ios' ? 'ios' : 'other'];
    const order = { mac, pid, newVersion, url, onStatus, onError };
    this.run = new BleRun(order, { ...this.tools, chunkSize });
    this.run.start();
  }

  /** No report follows. */
  cancelOTA(): void {
    this.stopOTA();
  }

  stopOTA(): void {
    this.run?.stop();
    this.run = undefined;
  }
}
