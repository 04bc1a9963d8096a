import { inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { isPhone } from '../../../../platform/phone';
import { tuya } from '../../../../platform/tuya';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { isTuyaLock } from '../../../../service/device/type-lists';
import { DiscoverHelperService } from '../../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../../service/helper/ui-data.service';
import { HomeService } from '../../../../service/home.service';
import { LogService } from '../../../../service/log.service';
import { isFresh } from '../../../../service/model/result';
import { UpgradeOTAService } from '../../../../service/upgrade-ota.service';
import { pollJob } from '../../../../service/upgrade-ota/job-poll';
import {
  type FirmwareState,
  FirmwareStatus,
  type Versions,
  hasAny,
  isRunning,
  jobSerialOf,
  kindOf,
  readJob,
  readReport,
  targetOf,
} from '../../../../service/upgrade-ota/job-rules';
import { Visit } from '../../../../utils/visit';
import { ShownDevice } from '../shown-device';
import type { FirmwareRowState } from './firmware-row-state';

const { latest, available, waiting, updating, failed } = FirmwareStatus;
/** A lock whose bell was pressed needs this long to be on the network. */
const WAKE_MS = 2000;
/** The Tuya platform's numbers for how an upgrade stands. */
const ON_PLATFORM: Partial<Record<number, FirmwareStatus>> = {
  2: updating,
  3: latest,
  4: failed,
  13: waiting,
};
const THERMOSTAT_PARTS = ['VeltaAirCondition', 'VeltaFloorHeating', 'VeltaFreshAir'];

/** Upgrades that run without the phone: as a job of the cloud, or on the Tuya platform. The page only watches. */
export class CloudUpgrade {
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly ota = inject(UpgradeOTAService);
  private readonly shown = inject(ShownDevice);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  private jobId = '';
  private updateInterval = new Visit();

  constructor(private readonly row: FirmwareRowState) {}

  getDeviceOTAVersion(): void {
    const { visit } = this.shown;
    const device = this.shown.device();
    if (this.isOnPlatform()) {
      tuya.checkFirmwareUpgrade(this.lock).then(
        ({ latestVersion: deviceVersion, upgradeStatus }) => {
          const isUnderWay = upgradeStatus === 2 || upgradeStatus === 13;
          if (!visit.closed) this.offer(deviceVersion ? { deviceVersion } : {}, isUnderWay);
        },
        (error: unknown) => this.log.warn('CloudUpgrade checkFirmwareUpgrade', error),
      );
      return;
    }
    const asking = this.ota.getOTAVersion(this.serialNo).subscribe((reply) => {
      const offer = isFresh(reply) && readReport(device, reply.body);
      if (!offer) return;
      this.jobId = reply.body.jobId;
      this.row.tell(offer.installed);
      this.offer(offer.newer, isRunning(this.ota.getJobStatus(device.id) || reply.body.jobStatus));
    });
    visit.add(asking);
  }

  /** @param onAccepted runs unless the page was left in the meantime */
  start(onAccepted?: () => void): void {
    const { visit } = this.shown;
    const device = this.shown.device();
    this.row.isBusy.set(true);
    if (this.isOnPlatform()) return void visit.after(WAKE_MS, () => this.startOnPlatform());
    const target = targetOf(device, this.row.newer);
    this.ota.upgradeOTA(this.serialNo, this.jobId, target).subscribe((reply) => {
      this.row.isBusy.set(false);
      if (!reply) return this.toast.showMessageToast('network_error');
      if (reply.code !== 200) return this.toast.showErrorToast(reply.code);
      this.ota.setJobStatus(device.id, reply.body.jobStatus);
      if (visit.closed) return;
      this.follow();
      onAccepted?.();
    });
  }

  /** Asks how the upgrade stands, at once and then again and again, until it has ended or the page is left. */
  checkForUpdate(): void {
    this.updateInterval.unsubscribe();
    const ask = () => (this.isOnPlatform() ? this.stateOnPlatform() : this.stateInCloud());
    this.updateInterval = pollJob(this.shown.visit, ask, (state) => {
      this.row.isBusy.set(false);
      if (state) this.take(state);
    });
  }

  private get serialNo(): string {
    const device = this.shown.device();
    return jobSerialOf(
      device,
      this.home.getAddressee(device.id) ?? this.uiData.getGatewaySerialNO(),
    );
  }

  private get lock(): { iotId: string } {
    return { iotId: this.shown.device().iotId ?? '' };
  }

  private isOnPlatform(): boolean {
    return isTuyaLock(this.shown.device().type) && isPhone();
  }

  private offer(newer: Versions, isUnderWay: boolean): void {
    const device = this.shown.device();
    this.row.newer = newer;
    if (!device.alive && ['zigbee', 'lock'].includes(kindOf(device))) return;
    if (!hasAny(newer)) return this.row.setStatus(latest);
    if (!isUnderWay) return this.row.setStatus(available);
    this.row.isBusy.set(true);
    this.checkForUpdate();
  }

  private follow(): void {
    this.row.setStatus(waiting);
    this.checkForUpdate();
  }

  private startOnPlatform(): void {
    tuya
      .startFirmwareUpgrade(this.lock)
      .then(
        () => this.follow(),
        (error: unknown) => {
          this.log.warn('CloudUpgrade startFirmwareUpgrade', error);
          this.toast.showErrorToast('equipment_update_fail');
        },
      )
      .finally(() => this.row.isBusy.set(false));
  }

  private async stateInCloud(): Promise<FirmwareState | undefined> {
    const device = this.shown.device();
    const reply = await firstValueFrom(this.ota.getOTAUpgradeStatus(this.serialNo, this.jobId));
    // A kept reply may tell of the end of an earlier job.
    if (!isFresh(reply)) return undefined;
    const state = readJob(device, this.row.newer, reply.body, this.ota.getJobStatus(device.id));
    if (!state) this.log.error('CloudUpgrade getUpdateStatus, not understood', reply.body);
    return state;
  }

  private async stateOnPlatform(): Promise<FirmwareState | undefined> {
    try {
      const { upgradeStatus, progress } = await tuya.getFirmwareUpgradingStatus(this.lock);
      if (upgradeStatus === undefined) return { status: available };
      const status = upgradeStatus === 2 && progress === 100 ? latest : ON_PLATFORM[upgradeStatus];
      return status ? { status } : undefined;
    } catch {
      // The platform forgets an upgrade that is over: then there is nothing newer any more.
      return tuya.checkFirmwareUpgrade(this.lock).then(
        ({ upgradeStatus, latestVersion }) =>
          upgradeStatus === 0 || !latestVersion ? { status: latest } : undefined,
        // A phone without the internet has only lost sight of it.
        async () =>
          (await this.discover.checkCurrentNetAvailable()) ? { status: failed } : undefined,
      );
    }
  }

  private take(state: FirmwareState): void {
    const { status, progress } = state;
    // Replies overtake each other.
    if (progress !== undefined && progress < (this.row.state().progress ?? 0)) return;
    this.row.state.set(state);
    if (status !== waiting && status !== updating) this.updateInterval.unsubscribe();
    if (status === failed) this.toast.showErrorToast('equipment_update_fail');
    if (status === latest) this.onSuccess();
  }

  private onSuccess(): void {
    const { id, type } = this.shown.device();
    const { newer } = this.row;
    this.toast.showSuccessMessageToast('equipment_update_success');
    this.row.tell(newer);
    // All parts of the thermostat have it.
    if (THERMOSTAT_PARTS.includes(type)) {
      this.home.updateDevice(
        { version: { DateCode: newer.deviceVersion, mcuVer: newer.cooVersion } },
        id,
      );
    }
  }
}
