/*
 * Takes a network from the form to a device and ends with the device bound to the home. After the
 * band check the path splits: a Tuya lock is configured and registered through its platform, while
 * other devices get the credentials over Bluetooth, are polled until they report a connection, and
 * are then asked for their identity. Two nested visits hold the timing: `attempt` covers the whole
 * run, `joining` the part in which the password may still be wrong. Timers and callbacks hang on
 * one of the two, so closing it is how a step is called off.
 */
import { Component, inject, input, signal, viewChild } from '@angular/core';
import { ask } from '../../../platform/phone';
import { tuya } from '../../../platform/tuya';
import { type Remembered, passwordOf, remember } from '../../../service/adding/remembered-wifi';
import { bindInCloud } from '../../../service/api/bind-in-cloud';
import { BleService, type TuyaLock } from '../../../service/ble/ble.service';
import { isTuyaLock } from '../../../service/device/type-lists';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { StorageService } from '../../../service/storage.service';
import { WifiService } from '../../../service/wifi.service';
import { Visit } from '../../../utils/visit';
import { GatewayDialogComponent } from '../../manage/gateway-dialog/gateway-dialog.component';
import { SelectWirelessComponent } from '../../manage/select-wireless/select-wireless.component';
import type { Wireless } from '../../manage/set-wireless/wireless';
import { ShareModule } from '../../share/share.module';
import { ProvisioningPage } from '../set-up/provisioning-page';
import { PROVISIONED } from '../set-up/ways';

/**
 * Time the device gets to join after taking the credentials, before status polling begins.
 */
const JOINING_MS = 3_000;
/**
 * Interval of the status polls, and the pause before the load setting or the identity request is
 * sent again.
 */
const AGAIN_MS = 1_000;
/** The answer to "B": that letter, the serial number and the one-time code. */
const IDENTITY = /^.(.{20})(.{16})$/s;
/**
 * Prefix of the text keys; with ".binding" it gives "gateway.sps_bind_tip.binding".
 */
const TIPS = 'gateway.sps_bind_tip';

const ignore = () => undefined;

/** Hands the home's Wi-Fi to a device over Bluetooth, or to a lock through its platform, and binds it. */
@Component({
  selector: 'app-device-config-sps',
  templateUrl: './device-config-sps.component.html',
  imports: [ShareModule, SelectWirelessComponent, GatewayDialogComponent],
})
export class DeviceConfigSPSComponent extends ProvisioningPage {
  /** A track socket's load setting. */
  readonly condition = input('');

  private readonly ble = inject(BleService);
  private readonly wifi = inject(WifiService);
  private readonly storage = inject(StorageService);
  private readonly connectivity = inject(DiscoverHelperService);
  /**
   * Angular throws when a required view child is read before the view exists, so use it in
   * handlers, not during construction.
   */
  private readonly form = viewChild.required(SelectWirelessComponent);

  /** The phone's own network, with which the form begins. */
  protected readonly offered = signal({ ssid: '', key: '' });
  protected readonly ssid = signal('');
  /** The lock's platform has given up. */
  protected readonly isOver = signal(false);
  /** From the form's button until the end, or until the user wants another network. */
  private attempt = new Visit();
  /** The part of it before the device is in the network. */
  private joining = new Visit();

  protected override onShow(): void {
    // The connection, and what was under way, have ended with the visit before.
    if (this.tip()) return this.backToTip();
    // The type is read when the visit ends, which decides whether the lock's platform is stopped
    // or the Bluetooth connection is dropped.
    this.visit.add(() => {
      if (isTuyaLock(this.type())) ask(() => tuya.stopConfigNetwork());
      else this.ble.disconnect(null, ignore, ignore);
    });
    // The stored password is looked up by the name of the current network. If that name can't be
    // read, `offered` keeps its value and the form can still be filled in by hand.
    this.wifi.getCurrentWifi(
      async (ssid) => this.offered.set({ ssid, key: await passwordOf(this.storage, ssid) }),
      ignore,
    );
  }

  protected start({ ssid, key }: Wireless): void {
    this.ssid.set(ssid);
    this.tip.set(`${TIPS}.check_network`);
    this.progress().setError('');
    this.progress().show();
    this.isOver.set(false);
    const attempt = (this.attempt = this.begin());
    // A closed visit can't serve again, so each start makes a new one. Being added to `attempt`,
    // it also ends when the whole attempt does.
    this.joining = new Visit();
    attempt.add(this.joining);
    this.startLimit();

    // Tied to the attempt, because the user may cancel while the band is still being checked.
    const goOn = this.whileShown((is5G: boolean) => {
      // False means no return to the tip page: the form is enabled again, and another network can
      // be chosen at once.
      if (is5G) return this.stopWith('gateway.not_support_5g', false);
      this.tip.set(`${TIPS}.config_wifi`);
      // Hangs on `joining`, not on the attempt: once the device has joined, the password is no
      // longer in question.
      this.doubtPassword(this.joining);
      if (isTuyaLock(this.type())) this.configureLock({ ssid, password: key });
      else this.configure({ ssid, password: key });
    }, attempt);
    // When the check itself fails, the network is treated as not being 5 GHz and the set-up goes
    // on.
    this.wifi.checkWifiInfo(ssid, goOn, () => goOn(false));
  }

  /** Back to the form: the connection stands, and the device takes another password. */
  protected cancel(): void {
    // Closing the attempt also closes `joining`, which ends polling and pending repeats before the
    // form is enabled again.
    this.attempt.unsubscribe();
    this.finish();
    if (isTuyaLock(this.type())) ask(() => tuya.stopConfigNetwork());
    this.form().enable();
  }

  protected onErrorRead(needBack: boolean): void {
    if (needBack) this.backToTip();
    else this.form().enable();
  }

  private configure(network: Remembered): void {
    // Keeps the visit of this run. A later start replaces the field, and these callbacks must not
    // act on the new one.
    const { joining } = this;
    // Success here means that the credentials were handed over, not that the device is online;
    // pollStatus finds that out.
    this.ble.configure(
      network.ssid,
      network.password,
      () => joining.after(JOINING_MS, () => this.pollStatus(joining, network)),
      this.whileShown(() => this.stopWith(`${TIPS}.config_if_connected_error`), this.attempt),
    );
  }

  private pollStatus(joining: Visit, network: Remembered): void {
    this.tip.set(`${TIPS}.config_if_connected`);
    // "Not connected" is no failure: the handler just returns and the next poll asks again. The
    // first positive answer closes `joining` through onJoined, which stops the polls, and what
    // follows runs on `attempt`.
    const onStatus = this.whileShown(({ connected }: { connected?: boolean }) => {
      if (!connected) return;
      this.onJoined(network);
      if (this.type() === 'TrackSocket' && this.condition()) this.sendLoad();
      else this.askIdentity();
    }, joining);
    // A status request that fails, unlike one that answers "not connected", ends the attempt at
    // once.
    const failed = this.whileShown(
      () => this.stopWith(this.tipOfType('config_get_key_error')),
      joining,
    );
    joining.every(AGAIN_MS, () => this.ble.requstDeviceStatus(onStatus, failed));
  }

  /** Only now the password is known to be right. */
  private onJoined(network: Remembered): void {
    this.joining.unsubscribe();
    // Storing the password merely spares typing it next time, so a failure there must not disturb
    // the binding.
    remember(this.storage, network).catch(ignore);
  }

  /**
   * Sends the load setting before the identity is asked for. The answer "S" goes on, another
   * answer sends the setting again after a second, and a failed request goes on to the identity as
   * well. The repeats have no counter; they last as long as the attempt.
   */
  private sendLoad(): void {
    const { attempt } = this;
    const goOn = this.whileShown(() => this.askIdentity(), attempt);
    const onAnswer = (answer: string) =>
      answer === 'S' ? goOn() : attempt.after(AGAIN_MS, () => this.sendLoad());
    this.ble.sendCustomData(this.condition(), onAnswer, goOn);
  }

  private askIdentity(): void {
    const { attempt } = this;
    this.tip.set(this.tipOfType('config_get_key'));
    const onAnswer = this.whileShown((answer: string) => {
      // A full answer has 37 characters: position 0 is the letter, 1 to 20 the serial number, 21
      // to 36 the code. A shorter or longer one doesn't match, the empty array leaves `serialNo`
      // undefined, and the question is repeated after a second.
      const [, serialNo, randomNo] = IDENTITY.exec(answer) ?? [];
      if (!serialNo) return void attempt.after(AGAIN_MS, () => this.askIdentity());
      this.tip.set(`${TIPS}.binding`);
      this.servBind(attempt, serialNo, randomNo, () => {
        this.connectivity.connectToNetwork(true);
        this.updates.getThingShadowByHttp();
      });
    }, attempt);
    const failed = () => this.stopWith(this.tipOfType('config_get_key_error'));
    this.ble.sendCustomData('B', onAnswer, this.whileShown(failed, attempt));
  }

  private configureLock(network: Remembered): void {
    const { attempt } = this;
    // The order matters little to the platform but much here: onJoined closes `joining` alone, so
    // `attempt` is still open for the registration.
    const joined = (lock: TuyaLock) => {
      this.onJoined(network);
      this.register(lock);
    };
    this.ble.connectToTuya(
      network.ssid,
      network.password,
      this.whileShown(joined, attempt),
      this.whileShown(() => {
        this.isOver.set(true);
        this.showCauses();
      }, attempt),
    );
  }

  private register({ devId, iotId, productId }: TuyaLock): void {
    this.tip.set(`${TIPS}.binding`);
    // The same text names the lock in the cloud and is the name with which the naming page begins.
    const name = this.texts.get('device_type.Lock_K591');
    const request = () =>
      this.api.bindTuyaIPCLock(this.homeId, devId, iotId, 'TuyaCloud', name, productId);
    // Success is awaited under the lock's `devId`, the id that the naming page is opened with too.
    this.awaitCloud(this.attempt, bindInCloud(request), devId, () => {
      ask(() => tuya.stopConfigNetwork());
      ask(() => tuya.updateHomeDetail({ homeId: this.home.getTuyaHomeId() }));
      this.updates.getThingShadowByHttp();
      this.succeed('bind', () => this.openNaming(devId, { name }));
    });
  }

  /**
   * Closes the attempt first, so that late answers and timers can't overwrite the error with
   * another tip. The limit is cancelled separately, before the error is shown.
   */
  private stopWith(error: string, needBack = true): void {
    this.attempt.unsubscribe();
    this.cancelLimit();
    this.progress().setError(error, needBack);
  }

  /**
   * Types listed in PROVISIONED get their suffix on the key; for others the plain key stays, such
   * as "gateway.sps_bind_tip.config_get_key".
   */
  private tipOfType(tip: string): string {
    return `${TIPS}.${tip}${PROVISIONED[this.type()] ?? ''}`;
  }
}
