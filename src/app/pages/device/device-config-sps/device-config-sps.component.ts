import { Component, inject, input, signal, viewChild } from '@angular/core';
import { ask } from '../../../platform/phone';
import { tuya } from '../../../platform/tuya';
import { BleService, type TuyaLock } from '../../../service/ble/ble.service';
import { isTuyaLock } from '../../../service/device/type-lists';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { StorageService } from '../../../service/storage.service';
import { WifiService } from '../../../service/wifi.service';
import { Visit } from '../../../utils/visit';
import { GatewayDialogComponent } from '../../manage/gateway-dialog/gateway-dialog.component';
import { SelectWirelessComponent } from '../../manage/select-wireless/select-wireless.component';
import type { Wireless } from '../../manage/set-wireless/wireless';
import { ShareModule } from '../../share/share.module';
import { ProvisioningPage } from '../set-up/provisioning-page';
import { PROVISIONED } from '../set-up/roads';
import { passwordOf, remember } from './remembered-wifi';

const JOINING_MS = 3_000;
const AGAIN_MS = 1_000;
/** The answer to "B": that letter, the serial number and the one-time code. */
const IDENTITY = /^.(.{20})(.{16})$/s;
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
  private readonly updates = inject(GlobalUpdateService);
  private readonly form = viewChild.required(SelectWirelessComponent);

  /** The phone's own network, with which the form begins. */
  protected readonly offered = signal({ ssid: '', key: '' });
  protected readonly ssid = signal('');
  private statusPoll = new Visit();

  protected override onShow(): void {
    // The connection, and what was under way, have ended with the visit before.
    if (this.tip()) return this.backToTip();
    this.visit.add(() => {
      if (isTuyaLock(this.type())) ask(() => tuya.stopConfigNetwork());
      else this.ble.disconnect(null, ignore, ignore);
    });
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
    remember(this.storage, { ssid, password: key }).catch(ignore);
    this.statusPoll = this.begin();
    this.startLimit(() => this.statusPoll.unsubscribe());

    const goOn = this.whileShown((is5G: boolean) => {
      if (is5G) return this.stopWith('gateway.not_support_5g', false);
      this.tip.set(`${TIPS}.config_wifi`);
      if (isTuyaLock(this.type())) this.configureLock(ssid, key);
      else this.configure(ssid, key);
    });
    this.wifi.checkWifiInfo(ssid, goOn, () => goOn(false));
  }

  protected onErrorRead(needBack: boolean): void {
    if (needBack) this.backToTip();
    else this.form().enable();
  }

  private configure(ssid: string, key: string): void {
    this.ble.configure(
      ssid,
      key,
      () => this.statusPoll.after(JOINING_MS, () => this.pollStatus()),
      this.whileShown(() => this.stopWith(`${TIPS}.config_if_connected_error`)),
    );
  }

  private pollStatus(): void {
    const poll = this.statusPoll;
    this.tip.set(`${TIPS}.config_if_connected`);
    const onStatus = this.whileShown(({ connected }: { connected?: boolean }) => {
      if (!connected) return;
      poll.unsubscribe();
      if (this.type() === 'TrackSocket' && this.condition()) this.sendLoad();
      else this.askIdentity();
    }, poll);
    const failed = this.whileShown(
      () => this.stopWith(this.tipOfType('config_get_key_error')),
      poll,
    );
    poll.every(AGAIN_MS, () => this.ble.requstDeviceStatus(onStatus, failed));
  }

  private sendLoad(): void {
    const goOn = this.whileShown(() => this.askIdentity());
    const onAnswer = (answer: string) =>
      answer === 'S' ? goOn() : this.visit.after(AGAIN_MS, () => this.sendLoad());
    this.ble.sendCustomData(this.condition(), onAnswer, goOn);
  }

  private askIdentity(): void {
    this.tip.set(this.tipOfType('config_get_key'));
    const onAnswer = this.whileShown((answer: string) => {
      const [, serialNo, randomNo] = IDENTITY.exec(answer) ?? [];
      if (!serialNo) return void this.visit.after(AGAIN_MS, () => this.askIdentity());
      this.tip.set(`${TIPS}.binding`);
      this.servBind(serialNo, randomNo, () => {
        this.connectivity.connectToNetwork(true);
        this.updates.getThingShadowByHttp();
      });
    });
    const failed = this.whileShown(() => this.stopWith(this.tipOfType('config_get_key_error')));
    this.ble.sendCustomData('B', onAnswer, failed);
  }

  private configureLock(ssid: string, key: string): void {
    this.ble.connectToTuya(
      ssid,
      key,
      this.whileShown((lock) => this.register(lock)),
      this.whileShown(() => this.showCauses()),
    );
  }

  /** A refusal shows only at the limit. */
  private register({ devId, iotId, productId }: TuyaLock): void {
    this.tip.set(`${TIPS}.binding`);
    const name = this.texts.get('device_type.Lock_K591');
    const request = this.api.bindTuyaIPCLock(
      this.homeId,
      devId,
      iotId,
      'TuyaCloud',
      name,
      productId,
    );
    this.visit.add(
      request.subscribe((reply) => {
        if (Number(reply?.code) !== 200) return;
        ask(() => tuya.stopConfigNetwork());
        ask(() => tuya.updateHomeDetail({ homeId: this.home.getTuyaHomeId() }));
        this.updates.getThingShadowByHttp();
        this.succeed('bind', () => this.openNaming(devId, { name }));
      }),
    );
  }

  private stopWith(error: string, needBack = true): void {
    this.statusPoll.unsubscribe();
    this.cancelLimit();
    this.progress().setError(error, needBack);
  }

  private tipOfType(tip: string): string {
    return `${TIPS}.${tip}${PROVISIONED[this.type()] ?? ''}`;
  }
}
