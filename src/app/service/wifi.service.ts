import { Injectable, inject } from '@angular/core';
import { ask, isMissing, isPhone, messageOf, phoneKind } from '../platform/phone';
import { openSettings } from '../platform/settings';
import { type WifiNetwork, wifi } from '../platform/wifi';
import { CustomToastService } from './custom-toast.service';
import { LogService } from './log.service';
import { PermissionService } from './permission.service';
import { TextService } from './text.service';

/** With "platform_error" where the phone can't do it, "scan_failed", or the phone's own message. */
type Failure = (reason: string) => void;

const isAndroid = () => phoneKind() === 'android';

/**
 * The phone's own Wi-Fi, for the pages that set up a device. What needs the location permission calls
 * nobody back when the user cancels its explanation.
 */
@Injectable({ providedIn: 'root' })
export class WifiService {
  private readonly permissions = inject(PermissionService);
  private readonly toast = inject(CustomToastService);
  private readonly texts = inject(TextService);
  private readonly log = inject(LogService);

  /** What the last `getWifiList` has seen. */
  private wifiList: WifiNetwork[] = [];

  /** The name of the network that the phone is on. */
  getCurrentWifi(success: (name: string) => void, error: Failure): void {
    if (!isPhone()) return error('platform_error');
    const read = () =>
      this.run('getCurrentWifi', wifi.getConnectedSSID(), ({ ssid }) => success(ssid), error);
    // An iPhone keeps it from apps that may not know the place. On Android, the pages ask before.
    if (phoneKind() === 'ios') this.permissions.requestPermissions(['location'], read, read);
    else read();
  }

  getWifiList(success: (list: WifiNetwork[]) => void, error: Failure): void {
    const keep = ({ networks }: { networks: WifiNetwork[] }) => success((this.wifiList = networks));
    this.lookAround('getWifiList', () => wifi.scan(), keep, error);
  }

  /** Tells `is5G`, of which only a fresh scan can convince: a router may be set to send on both. Only Android can know. */
  checkWifiInfo(name: string, success: (is5G: boolean) => void, error: Failure): void {
    if (!isAndroid() || (this.wifiList.length && !this.is5G(name))) return success(false);
    this.getWifiList(
      () => success(this.is5G(name)),
      () => error('scan_failed'),
    );
  }

  /** The network was seen, and never on the 2.4 GHz band that devices need. */
  is5G(name: string): boolean {
    const seen = this.wifiList.filter(({ SSID }) => SSID === name);
    return !!seen.length && !seen.some(({ frequency }) => frequency > 2000 && frequency < 3000);
  }

  /** Only starts a scan: `getScanResults` tells what came of it. */
  scan(success: () => void, error: Failure): void {
    this.lookAround('scan', () => wifi.startScan(), success, error);
  }

  getScanResults(success: (list: WifiNetwork[]) => void, error: Failure): void {
    if (!isAndroid()) return error('platform_error');
    this.run('getScanResults', wifi.getScanResults(), ({ networks }) => success(networks), error);
  }

  connectToWifi(
    ssid: string,
    password: string | undefined,
    algorithm: string | undefined,
    hidden: boolean,
    success: () => void,
    error: Failure,
  ): void {
    if (!isAndroid()) return error('platform_error');
    this.log.log('WifiService connectToWifi', ssid, algorithm, hidden);
    const joining = wifi.connect({ ssid, bindAll: true, password, algorithm, hidden });
    this.run('connectToWifi', joining, success, error);
  }

  /** For who gives up on a hotspot that the app has joined: else it would stay there, without the internet. */
  leaveHotspot(): void {
    if (isAndroid()) ask(() => wifi.leave());
  }

  /** Android shows no networks without its location. If that is off or refused, only the user is told. */
  isGpsEnabled(success: () => void, error: Failure): void {
    if (!isAndroid()) return success();
    const alert = () => this.presentLocationPermissionAlert();
    const onAnswer = ({ enabled }: { enabled: boolean }) => (enabled ? success() : alert());
    this.permissions.checkLocationPermission(
      () => this.run('isGpsEnabled', wifi.isLocationEnabled(), onAnswer, error),
      alert,
    );
  }

  presentLocationPermissionAlert(): void {
    this.toast.showAlertDialog(
      this.texts.get('android_permission.gps') + this.texts.get('android_permission.illustrate'),
      'android_permission.gps_connect',
      { text: 'confirm', handler: () => ask(() => openSettings('location')) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private lookAround<T>(
    operation: string,
    work: () => Promise<T>,
    success: (value: T) => void,
    error: Failure,
  ): void {
    if (!isAndroid()) return error('platform_error');
    const fail = (reason?: string) => error(reason === 'platform_error' ? reason : 'scan_failed');
    this.permissions.checkLocationPermission(
      () => this.run(operation, work(), success, fail),
      fail,
    );
  }

  private run<T>(
    operation: string,
    work: Promise<T>,
    success: (value: T) => void,
    error: Failure,
  ): void {
    work.then(
      (value) => {
        this.log.log(`WifiService ${operation} success`);
        success(value);
      },
      (failure: unknown) => {
        this.log.warn(`WifiService ${operation}`, messageOf(failure));
        error(isMissing(failure) ? 'platform_error' : messageOf(failure));
      },
    );
  }
}
