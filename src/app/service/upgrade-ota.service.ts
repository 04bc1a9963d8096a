import { Injectable, inject } from '@angular/core';
import { map, of, switchMap } from 'rxjs';
import type { Reply } from './api/areas/cloud';
import { HttpApiService } from './api/http-api.service';
import { HomeService } from './home.service';
import { LogService } from './log.service';
import { isFresh } from './model/result';
import type { FirmwareJobStatus, FirmwareVersionReport } from './model/firmware';
import { type ForcedUpgradeItem, forcedUpgrades } from './upgrade-ota/forced-upgrades';
import { isRunning } from './upgrade-ota/job-rules';
import { UserService } from './user.service';

export type { ForcedUpgradeItem };

const JOB_STATUS_MS = 15_000;

/** The firmware of the home's things, as the cloud upgrades it. */
@Injectable({ providedIn: 'root' })
export class UpgradeOTAService {
  private readonly api = inject(HttpApiService);
  private readonly home = inject(HomeService);
  private readonly user = inject(UserService);
  private readonly log = inject(LogService);
  private readonly started = new Map<string, { status: string; until: number }>();

  getOTAVersion(serialNo: string): Reply<FirmwareVersionReport> {
    return this.api.getOTAVersion(serialNo);
  }

  /** `target` is "gateway", "all", a device's id, or a lock's "Lock_MCU" or "Lock_WIFI". */
  upgradeOTA(serialNo: string, jobId: string, target = ''): Reply<FirmwareJobStatus> {
    return this.api
      .upgradeOTA(serialNo, jobId, target)
      .pipe(switchMap((reply) => (reply ? of(reply) : this.findJob(serialNo, jobId, target))));
  }

  /** A job whose yes was lost runs all the same. */
  private findJob(serialNo: string, jobId: string, target: string): Reply<FirmwareJobStatus> {
    const isIt = ({ device, jobStatus }: FirmwareJobStatus) =>
      isRunning(jobStatus) && ['', 'all', target].includes(device);
    return this.getOTAUpgradeStatus(serialNo, jobId).pipe(
      map((reply) => (isFresh(reply) && isIt(reply.body) ? reply : null)),
    );
  }

  getOTAUpgradeStatus(serialNo: string, jobId: string): Reply<FirmwareJobStatus> {
    return this.api.getOTAUpgradeStatus(serialNo, jobId);
  }

  /** The newest image for a device of the Bluetooth mesh; `spsId` is the smart socket that serves it. */
  getLatestDeviceVersion(
    pid: string,
    mac: string,
    deviceType: string,
    spsId: string,
  ): Reply<{ newVersion: string; url: string }> {
    return this.api.getLatestDeviceVersion(pid, mac, deviceType, spsId);
  }

  /** Calls back with what must be upgraded in the home, if anything; not at all when the cloud doesn't say. */
  checkHomeOTA(homeId: string, callback: (items: ForcedUpgradeItem[]) => void): void {
    this.api.getHomeOTAVersion(homeId).subscribe((reply) => {
      // A list that was kept from earlier says nothing about now.
      if (!isFresh(reply)) return;
      const home = {
        isGatewayAlive: (id: string) => {
          const [gateway] = this.home.getDeviceParts(id);
          const own = gateway && this.home.getOwnGateway(gateway);
          return !!(own ?? this.home.getGatewayInfo())?.alive;
        },
        hasSubGateway: (id: string) => {
          const isHeld = id in (this.home.getSubGateway() ?? {});
          if (!isHeld) this.log.warn('UpgradeOTAService checkHomeOTA, unknown sub-gateway', id);
          return isHeld;
        },
        typeOf: (id: string) => this.home.getDeviceById(id)?.type,
      };
      callback(forcedUpgrades(reply.body, home, this.user.getCurrentLang()));
    });
  }

  /** Remembers for 15 s how a job that was just started stands: until then the cloud may not know of it. */
  setJobStatus(deviceId: string, status: string): void {
    this.started.set(deviceId, { status, until: Date.now() + JOB_STATUS_MS });
  }

  getJobStatus(deviceId: string): string | null {
    const job = this.started.get(deviceId);
    return job && Date.now() < job.until ? job.status : null;
  }
}
