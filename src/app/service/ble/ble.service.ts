import { Injectable, inject } from '@angular/core';
import * as bluetooth from '../../platform/bluetooth';
import type { BlePeripheral } from '../../platform/bluetooth';
import { isMissing, isPhone, messageOf, phoneKind } from '../../platform/phone';
import { openSettings } from '../../platform/settings';
import { type TuyaLock, tuya } from '../../platform/tuya';
import { type ProvisioningStatus, wifiProvisioning } from '../../platform/wifi-provisioning';
import { fromHex, toHex } from '../../utils/bytes';
import { parseJson } from '../../utils/parse-json';
import { CustomToastService } from '../custom-toast.service';
import { HomeService } from '../home.service';
import { LogService } from '../log.service';
import { NavigatorService } from '../navigator/navigator.service';
import { PermissionService } from '../permission.service';
import { isOurs, macAddress, swapEndianWithColon } from './advertisement';

export type { BlePeripheral, ProvisioningStatus, TuyaLock };

type Done = () => void;
/** With the phone's own message, or "platform_error" outside a phone. */
type Failure = (message?: string) => void;
type Found = (device: BlePeripheral) => void;

/** What a scan fails with after the user has left Bluetooth off. */
export const STAYS_OFF = 'stays_off';

const SEARCH_SECONDS = 10;
const SEARCH_AGAIN_MS = 11_000;

/** The app's one way to Bluetooth: what is near, and talking to it. */
@Injectable({ providedIn: 'root' })
export class BleService {
  private readonly home = inject(HomeService);
  private readonly navigator = inject(NavigatorService);
  private readonly permissions = inject(PermissionService);
  private readonly toast = inject(CustomToastService);
  private readonly log = inject(LogService);

  private readonly bleDevices: BlePeripheral[] = [];
  /** The scan that is wanted now; what an earlier one still reports is of no interest. */
  private current?: symbol;
  private repeat?: ReturnType<typeof setInterval>;
  private end?: ReturnType<typeof setTimeout>;

  // Looking around. `success` tells that Bluetooth is on and the search begins.

  /** Looks for the brand's devices; `found` is called whenever `getDevices` has something new. */
  scan(found: Done, success: Done, error: Failure): void {
    this.look(success, error, (isWanted) =>
      bluetooth.scan((device) => isWanted() && this.onDiscoverDevice(device, found)),
    );
  }

  /** Looks in the same way for the locks of the Tuya platform. */
  scanTuya(found: Done, success: Done, error: Failure): void {
    this.look(success, error, async (isWanted) => {
      const report = (device: BlePeripheral | null, failure?: unknown) => {
        if (!isWanted()) return;
        if (device) this.onDiscoverDevice(device, found);
        else if (failure) error();
      };
      await tuya.scanBle({}, report).catch(unlessMissing(() => error()));
    });
  }

  /** What the scan has found so far; a live list. */
  getDevices(): BlePeripheral[] {
    return this.bleDevices;
  }

  /** Looks for the device with that MAC address until `stopScan`; `found` may be called more than once. */
  scanForDevice(mac: string, found: Found, success: Done, error: Failure): void {
    if (!isPhone()) {
      error('platform_error');
      return;
    }
    const isWanted = this.want();
    this.enableBle(() => {
      if (!isWanted()) return;
      success();
      if (phoneKind() === 'ios') this.search(mac, found).catch(failWith(error));
      else {
        this.permissions.checkLocationPermission(
          () => isWanted() && this.startScan(mac, found),
          () => error(),
        );
      }
    }, error);
  }

  /** Android stops finding anything in a long scan, so this one begins anew every 11 s. */
  startScan(mac: string, found: Found): void {
    if (!isPhone()) return;
    const search = () => this.scanWithDuration(SEARCH_SECONDS, mac, found);
    clearInterval(this.repeat);
    this.repeat = setInterval(search, SEARCH_AGAIN_MS);
    search();
  }

  scanWithDuration(seconds: number, mac: string, found: Found): void {
    if (!isPhone()) return;
    this.search(mac, found).catch(() => undefined);
    this.end = setTimeout(() => this.endScan(), seconds * 1000);
  }

  /** On Android the user is asked when Bluetooth is off. */
  enableBle(success: Done, error: Failure): void {
    if (!isPhone()) return;
    const enable = async () => {
      if (!(await bluetooth.isBluetoothOn())) await bluetooth.switchBluetoothOn();
    };
    enable().then(success, (reason) => {
      this.log.warn('BleService enableBle', messageOf(reason));
      error('open_failed');
    });
  }

  stopScan(): void {
    if (!isPhone()) return;
    clearInterval(this.repeat);
    clearTimeout(this.end);
    this.current = undefined;
    this.endScan();
  }

  // Connections.

  /** With `provisioning`, the connection is the one over which a device is put on the Wi-Fi network. */
  connectTo(id: string, success: Done, error: Failure, provisioning = false): void {
    if (!provisioning) {
      this.connectToDevice(id, success, error);
      return;
    }
    this.stopScan();
    this.run('connectTo', () => wifiProvisioning.connect({ device: id }), success, error);
  }

  /** `error` is also called when the connection is lost later. */
  connectToDevice(id: string, success: Done, error: Failure): void {
    this.stopScan();
    const onLost = () => {
      this.log.warn('BleService connectToDevice lost', id);
      error('Peripheral Disconnected');
    };
    this.run('connectToDevice', () => bluetooth.connect(id, onLost), success, error);
  }

  /** Without an id, it ends the connection that `connectTo` opened for provisioning. */
  disconnect(id: string | null | undefined, success: Done, error: Failure): void {
    if (id) this.disconnectFromDevice(id, success, error);
    else this.run('disconnect', () => wifiProvisioning.disconnect(), success, error);
  }

  disconnectFromDevice(id: string, success: Done, error: Failure): void {
    this.run('disconnectFromDevice', () => bluetooth.disconnect(id), success, error);
  }

  /** Phones agree on the size when they connect; this only makes sure that they have. */
  requestMtu(id: string, mtu: number, success: Done, error: Failure): void {
    const granted = async () => {
      if (phoneKind() === 'ios') return;
      this.log.log('BleService requestMtu', mtu, 'granted', await bluetooth.grantedMtu(id));
    };
    this.run('requestMtu', granted, success, () => error());
  }

  // Values. Services and characteristics go by their short ids, such as "FEB3".

  write(
    device: string,
    service: string,
    characteristic: string,
    bytes: Uint8Array,
    success: Done,
    error: Failure,
  ): void {
    const value = { device, service, characteristic };
    this.run('write', () => bluetooth.writeValue(value, bytes), success, error);
  }

  writeWithoutResponse(
    device: string,
    service: string,
    characteristic: string,
    bytes: Uint8Array,
    success: Done,
    error: Failure,
  ): void {
    const value = { device, service, characteristic };
    const write = () => bluetooth.writeValueWithoutResponse(value, bytes);
    this.run('writeWithoutResponse', write, success, error);
  }

  read(
    device: string,
    service: string,
    characteristic: string,
    success: (bytes: Uint8Array) => void,
    error: Failure,
  ): void {
    const value = { device, service, characteristic };
    this.run('read', () => bluetooth.readValue(value), success, error);
  }

  startNotification(
    device: string,
    service: string,
    characteristic: string,
    receiver: (bytes: Uint8Array) => void,
    error: Failure,
  ): void {
    const value = { device, service, characteristic };
    const subscribe = () => bluetooth.notify(value, receiver);
    this.run('startNotification', subscribe, () => undefined, error);
  }

  stopNotification(
    device: string,
    service: string,
    characteristic: string,
    success: Done,
    error: Failure,
  ): void {
    const value = { device, service, characteristic };
    this.run('stopNotification', () => bluetooth.stopNotifying(value), success, error);
  }

  // Putting devices on the Wi-Fi network.

  /** Has the connected device join the network. */
  configure(ssid: string, password: string, success: Done, error: Failure): void {
    this.log.log('BleService configure', ssid);
    const configure = () => wifiProvisioning.configure({ mode: 1, ssid, password });
    this.run('configure', configure, success, error);
  }

  /** Whether the connected device has joined it. An answer that makes no sense is dropped. */
  requstDeviceStatus(success: (status: ProvisioningStatus) => void, error: Failure): void {
    const ask = async () => {
      const { status } = await wifiProvisioning.getStatus();
      return typeof status === 'string' ? parseJson(status) : status;
    };
    this.run('requstDeviceStatus', ask, (status) => status && success(status), error);
  }

  sendCustomData(text: string, success: (answer: string) => void, error: Failure): void {
    const send = async () => (await wifiProvisioning.sendCustomData({ text })).text;
    this.run('sendCustomData', send, success, error);
  }

  /** Puts the Tuya lock that waits for it on the network. */
  connectToTuya(
    ssid: string,
    password: string,
    success: (lock: TuyaLock) => void,
    error: (reason: unknown) => void,
  ): void {
    if (!isPhone()) {
      error('platform_error');
      return;
    }
    const homeId = this.home.getTuyaHomeId();
    tuya.configureNetwork({ homeId, ssid, password }).then(success, unlessMissing(error));
  }

  // The command protocol.

  /** Reads one frame: its command, and its payload in hexadecimal digits. */
  parseInfo(frame: Uint8Array, callback: (command: number, payload: string) => void): void {
    if (frame.length < 4) {
      this.log.error('BleService parseInfo onNotification dirty message', frame);
      return;
    }
    callback(frame[1], frame[3] ? toHex(frame.slice(4)) : '');
  }

  getMacAddress = macAddress;
  swapEndianWithColon = swapEndianWithColon;
  str2Bytes = (text?: string | null) => Array.from(text ?? '', (letter) => letter.charCodeAt(0));
  bytes2String = (bytes?: readonly number[] | null) => String.fromCharCode(...(bytes ?? []));
  bytes2HXString = (bytes?: readonly number[] | null) => toHex(bytes ?? []);
  hexStr2Bytes = (hex?: string | null) => fromHex(hex ?? '');

  /** iOS lets no app switch Bluetooth on. Whoever is asked may have done it himself before he answers. */
  private showBLEAllowAlert(isOn: Done, staysOff: Done): void {
    const openBluetoothSettings = () => {
      this.navigator.pop();
      openSettings('bluetooth').then(
        () => this.log.log('BleService showBLEAllowAlert -> settings'),
        (error: unknown) => this.log.warn('BleService showBLEAllowAlert', error),
      );
    };
    const lookAgain = (otherwise: Done) => () => this.enableBle(isOn, otherwise);
    this.toast.showAlertDialog(
      '',
      'alert.allow_ble',
      { text: 'common.confirm', handler: lookAgain(openBluetoothSettings) },
      { text: 'common.cancel', role: 'cancel', handler: lookAgain(staysOff) },
    );
  }

  private look(
    success: Done,
    error: Failure,
    start: (isWanted: () => boolean) => Promise<void>,
  ): void {
    if (!isPhone()) {
      error('platform_error');
      return;
    }
    this.bleDevices.length = 0;
    const isWanted = this.want();
    const begin = () => {
      if (!isWanted()) return;
      success();
      start(isWanted).catch(failWith(error));
    };
    const ask = () => this.showBLEAllowAlert(begin, () => error(STAYS_OFF));
    this.enableBle(begin, phoneKind() === 'ios' ? ask : error);
  }

  private onDiscoverDevice(device: BlePeripheral, found: Done): void {
    if (!isOurs(device, phoneKind() === 'ios')) return;
    const index = this.bleDevices.findIndex(({ id }) => id === device.id);
    if (index < 0) {
      this.log.log('BleService onDiscoverDevice', device);
      this.bleDevices.push(device);
    } else this.bleDevices[index] = device;
    found();
  }

  private async search(mac: string, found: Found): Promise<void> {
    const isWanted = this.want();
    await bluetooth.scan((device) => {
      if (isWanted() && macAddress(device) === mac) found(device);
    });
  }

  /** Makes this the wanted scan; the answer tells whether it still is. */
  private want(): () => boolean {
    clearTimeout(this.end);
    const scan = Symbol();
    this.current = scan;
    return () => this.current === scan;
  }

  private endScan(): void {
    bluetooth
      .stopScan()
      .catch((error: unknown) => this.log.warn('BleService stopScan', messageOf(error)));
  }

  /** Does something with the phone and logs how it ended, but not what the device said. */
  private run<T>(
    operation: string,
    work: () => Promise<T>,
    success: (value: T) => void,
    error: Failure,
  ): void {
    if (!isPhone()) {
      error('platform_error');
      return;
    }
    work().then(
      (value) => {
        this.log.log(`BleService ${operation} success`);
        success(value);
      },
      failWith((message) => {
        this.log.warn(`BleService ${operation}`, message);
        error(message);
      }),
    );
  }
}

const failWith = (error: Failure) => (reason: unknown) => error(messageOf(reason));

/** A phone without the Tuya plug-in has none of its locks, and nothing to report. */
const unlessMissing = (error: (reason: unknown) => void) => (reason: unknown) => {
  if (!isMissing(reason)) error(reason);
};
