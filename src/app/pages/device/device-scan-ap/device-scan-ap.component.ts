/*
 * Brings the phone onto the lock's hotspot, opens a socket to the lock and moves on to the list of
 * networks. Each attempt checks location first, then the current network, and joins the hotspot if
 * the platform allows it. `waiting` owns the timers and callbacks of the running attempt, and
 * closing it calls them off. Failures lead either to another attempt or to the help for joining by
 * hand.
 */
import { Component, inject, input, signal } from '@angular/core';
import { isPhone, phoneKind } from '../../../platform/phone';
import { DialogWifiService } from '../../../service/wifi-dialog/dialog-wifi.service';
import { WifiService } from '../../../service/wifi.service';
import { DIALOG_WIFI_SSID } from '../../../utils/hotspot';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { HotspotHelpComponent } from '../set-up/hotspot-help.component';
import { PairingPictureComponent } from '../set-up/pairing-picture.component';
import { READING_MS, SetUpPage } from '../set-up/set-up-page';
import { WifiSettingsLinkComponent } from '../set-up/wifi-settings-link.component';

/** Of attempts, and of requests to join. */
const MAX_SOCKET_CONNECT_COUNT = 2;
/** A lock takes a while to open its hotspot. */
const BEFORE_JOINING_MS = 10_000;
const BETWEEN_JOINS_MS = 1_000;
/**
 * Lets the new connection settle before the socket is opened.
 */
const AFTER_JOINING_MS = 2_000;
const SOCKET_MS = 60_000;
const BEFORE_RETRY_MS = 3_000;

/** Gets the phone onto a lock's hotspot, on Android by itself, and connects to the lock. */
@Component({
  selector: 'app-device-scan-ap',
  templateUrl: './device-scan-ap.component.html',
  styleUrls: ['../set-up/set-up.scss', './device-scan-ap.component.scss'],
  imports: [ShareModule, HotspotHelpComponent, PairingPictureComponent, WifiSettingsLinkComponent],
})
export class DeviceScanApComponent extends SetUpPage {
  readonly action = input('');
  readonly id = input('');

  private readonly wifi = inject(WifiService);
  private readonly module = inject(DialogWifiService);

  protected readonly hotspot = DIALOG_WIFI_SSID;
  protected readonly connectFailed = signal(false);
  /**
   * Counts attempts, while `connectTimes` counts requests to join; both are measured against the
   * same maximum.
   */
  private retryTimes = 0;
  private connectTimes = 0;
  private waiting = new Visit();

  /** This page lies under the whole road: however that is left, lock mode ends. */
  override ngOnDestroy(): void {
    // onBack closes the module itself; this covers the other ways of leaving, when lock mode is
    // still on.
    super.ngOnDestroy();
    if (this.module.isLockMode) this.module.onClose();
  }

  override onBack(): void {
    this.module.onClose();
    super.onBack();
  }

  protected override onShow(): void {
    if (isPhone()) this.attempt();
    else this.fail('gateway.please_use_mobile');
  }

  protected attempt(): void {
    this.retryTimes++;
    // Ends what is left of the attempt before, so that two sets of timers never run side by side.
    this.waiting.unsubscribe();
    this.wifi.isGpsEnabled(
      this.whileShown(() => this.reachHotspot()),
      this.whileShown((reason) => {
        this.toast.showAlertErrorToast(reason);
        this.connectFailed.set(true);
      }),
    );
  }

  private reachHotspot(): void {
    this.connectFailed.set(false);
    this.waiting = this.wait('device.config_tip.connect');
    // Android asks the system to join. Elsewhere the user has the ten seconds to switch networks
    // by hand, and the socket is tried after that.
    const goOn = () => (phoneKind() === 'android' ? this.join() : this.connect());
    this.ifOnHotspot(
      () => this.connect(),
      () => this.waiting.after(BEFORE_JOINING_MS, goOn),
    );
  }

  /**
   * With a maximum of 2, the first failure asks again after a second and the second one shows the
   * help.
   */
  private join(): void {
    this.connectTimes++;
    const joined = () => this.waiting.after(AFTER_JOINING_MS, () => this.connect());
    const failed = this.whileShown(() => {
      if (this.connectTimes >= MAX_SOCKET_CONNECT_COUNT) this.askForHelp();
      else this.waiting.after(BETWEEN_JOINS_MS, () => this.join());
    });
    this.wifi.connectToWifi(this.hotspot, undefined, undefined, false, joined, failed);
  }

  private connect(): void {
    // Serves both a socket error and the time limit. The limit is dropped first, so one try can't
    // fail twice. A phone still on the hotspot is worth another attempt; one that has left it
    // needs the user.
    const failed = this.whileShown(() => {
      limit.unsubscribe();
      this.ifOnHotspot(
        () => this.retry(),
        () => this.askForHelp(),
      );
    }, this.waiting);
    const limit = this.waiting.after(SOCKET_MS, failed);
    // Closing `waiting` also removes the limit, which could otherwise report a failure after the
    // page has moved on.
    const goOn = this.whileShown(() => {
      this.waiting.unsubscribe();
      this.navigator.navigateForward('/device/device-ap-list', {
        type: this.type(),
        roomId: this.roomId(),
        action: this.action(),
        id: this.id(),
      });
    });
    // On another network, somebody else may have that address.
    const connected = () => this.ifOnHotspot(goOn, () => this.askForHelp(), goOn);
    // The network is checked again after connecting. If its name can't be read, the connection
    // counts as the lock's, unlike in the other checks, where unknown means no.
    this.module.connectSocket(this.hotspot, connected, failed);
  }

  private retry(): void {
    // The first attempt has set the counter to 1, so one more follows after three seconds; after
    // the second, 2 < 2 is false and the page gives up.
    if (this.retryTimes < MAX_SOCKET_CONNECT_COUNT) {
      this.waiting.after(BEFORE_RETRY_MS, () => this.attempt());
      return;
    }
    this.giveUp();
    this.fail('device.config_tip.connect_failed');
    // Hangs on the page's visit because giveUp has just closed `waiting`, and a timer there would
    // not fire.
    this.visit.after(READING_MS, () => this.backToTip());
  }

  private askForHelp(): void {
    this.giveUp();
    this.connectFailed.set(true);
  }

  private giveUp(): void {
    this.waiting.unsubscribe();
    this.module.onClose();
  }

  /** @param unknown an iPhone may not be allowed to tell */
  private ifOnHotspot(yes: () => void, no: () => void, unknown = no): void {
    // Holds on to the current attempt, so an answer that arrives after it was replaced is dropped.
    const { waiting } = this;
    this.wifi.getCurrentWifi(
      this.whileShown((name) => (name === this.hotspot ? yes() : no()), waiting),
      this.whileShown(unknown, waiting),
    );
  }
}
