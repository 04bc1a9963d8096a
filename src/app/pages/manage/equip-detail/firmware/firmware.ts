import { DestroyRef, Injectable, computed, inject } from '@angular/core';
import type { Subscription } from 'rxjs';
import { isPhone } from '../../../../platform/phone';
import { tuya } from '../../../../platform/tuya';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { isInfraredRemote, isSpsDevice, isTuyaLock } from '../../../../service/device/type-lists';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { MessageService } from '../../../../service/helper/message.service';
import { LogService } from '../../../../service/log.service';
import { NavigatorService } from '../../../../service/navigator/navigator.service';
import { type FirmwareState, FirmwareStatus } from '../../../../service/upgrade-ota/job-rules';
import { ShownDevice } from '../shown-device';
import { BluetoothUpgrade } from './bluetooth-upgrade';
import { CloudUpgrade } from './cloud-upgrade';
import { FirmwareRowState } from './firmware-row-state';
import { installedVersions, versionLines } from './installed-versions';

/** Devices on the mains listen at all times; the others must be woken by hand. */
const isAwake = (type: string) =>
  type === 'curtainMotor_electrify' || type.startsWith('BlemeshSwitch');

/** The second half of a double tap would ask at once whether to call it off. */
const SLIP_MS = 500;

/** The firmware of the page's device: what it has, what it could have, and the way there. */
@Injectable()
export class Firmware {
  private readonly discover = inject(DiscoverHelperService);
  private readonly log = inject(LogService);
  private readonly messages = inject(MessageService);
  private readonly navigator = inject(NavigatorService);
  private readonly shown = inject(ShownDevice);
  private readonly toast = inject(CustomToastService);

  private readonly row = new FirmwareRowState();
  private readonly cloud = new CloudUpgrade(this.row);
  readonly bluetooth = new BluetoothUpgrade(this.row);

  /** The user has said that the device is awake: the upgrade goes on when the page is shown again. */
  private backFromOTATip = false;
  private hearingOfTip?: Subscription;
  private tappedAt = 0;

  readonly lines = computed(() => {
    const device = this.shown.device();
    return versionLines(device, { ...installedVersions(device), ...this.row.told() });
  });
  readonly state = computed<FirmwareState>(() => this.bluetooth.run() ?? this.row.state());
  readonly updateLoading = computed(() => this.row.isBusy() || !!this.bluetooth.run());
  readonly canUpdate = computed(() => {
    const { status } = this.state();
    return status === FirmwareStatus.available || status === FirmwareStatus.failed;
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.hearingOfTip?.unsubscribe());
  }

  /** Each time that the page is shown for a device that the home has. */
  onEnter(): void {
    const { type } = this.shown.device();
    const isAwakeNow = this.backFromOTATip;
    this.backFromOTATip = false;
    this.hearingOfTip?.unsubscribe();
    this.row.isBusy.set(false);
    if (isSpsDevice(type)) this.bluetooth.watch();
    if (isAwakeNow) return this.startOTA();
    this.row.told.set({});
    if (isTuyaLock(type) && isPhone()) this.getLockVersion();
    this.getDeviceOTAVersion();
  }

  onUpdateDevice(): void {
    const isSlip = Date.now() - this.tappedAt < SLIP_MS;
    this.tappedAt = Date.now();
    if (isSlip || !this.canUpdate() || !this.shown.canDeviceEdit()) return;
    const { visit } = this.shown;
    const { type } = this.shown.device();
    if (this.updateLoading()) {
      this.cancelOTAComfirm(false);
    } else if (isTuyaLock(type)) {
      this.presentTuyaLockWifiOTAAlert();
    } else if (isSpsDevice(type)) {
      void this.bluetooth.canStart().then((can) => can && !visit.closed && this.startOTALogic());
    } else {
      this.cloud.start(() => type === 'WaterDetector' && this.startOTALogic());
    }
  }

  /** @param needBack the user wanted to leave the page */
  cancelOTAComfirm(needBack: boolean): void {
    const { visit } = this.shown;
    const handler = () => {
      // It may have ended while the user was thinking.
      if (this.updateLoading()) this.cancelOTA();
      if (needBack && !visit.closed) this.navigator.pop();
    };
    this.toast.showAlertDialog(
      'gateway_detail.device_ota_cancel',
      '',
      { text: 'confirm', handler },
      { text: 'cancel', role: 'cancel' },
    );
  }

  private getDeviceOTAVersion(): void {
    const { type } = this.shown.device();
    this.row.setStatus(FirmwareStatus.unknown);
    if (!this.shown.isNormalMode() || this.discover.isOffline() || isInfraredRemote(type)) return;
    (isSpsDevice(type) ? this.bluetooth : this.cloud).getDeviceOTAVersion();
  }

  /** A lock of the Tuya platform tells its versions there. */
  private getLockVersion(): void {
    tuya.getLockVersion({ iotId: this.shown.device().iotId ?? '' }).then(
      ({ wifiVer, mcuVer }) => this.row.tell({ deviceVersion: wifiVer, cooVersion: mcuVer }),
      (error: unknown) => this.log.warn('Firmware getLockVersion', error),
    );
  }

  private startOTALogic(): void {
    const { type } = this.shown.device();
    if (isAwake(type)) return this.startOTA();
    this.hearingOfTip?.unsubscribe();
    this.hearingOfTip = this.messages.getMessage().subscribe(({ source, action }) => {
      if (source === 'app' && action === 'ota_start') this.backFromOTATip = true;
    });
    this.navigator.navigateForward('/manage/equip-ota-tip', { type });
  }

  private startOTA(): void {
    if (isSpsDevice(this.shown.device().type)) this.bluetooth.startOTA();
    else this.cloud.checkForUpdate();
  }

  /** A job that the cloud has accepted runs on. */
  private cancelOTA(): void {
    this.bluetooth.cancelOTA();
    this.row.isBusy.set(false);
    this.row.setStatus(FirmwareStatus.available);
  }

  private presentTuyaLockWifiOTAAlert(): void {
    const { visit } = this.shown;
    this.toast.showAlertDialog(
      'manage.ota_alert_tip',
      'manage.lock_wifi_ota_tip',
      { text: 'manage.lock_actived', handler: () => !visit.closed && this.cloud.start() },
      { text: 'cancel', role: 'cancel' },
      false,
    );
  }
}
