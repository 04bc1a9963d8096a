import { Injectable, inject, signal } from '@angular/core';
import { Subscription } from 'rxjs';
import { HttpApiService } from '../api/http-api.service';
import { setInCloud } from '../api/set-in-cloud';
import { CustomToastService } from '../custom-toast.service';
import { EventBusService } from '../event/event-bus.service';
import { HomeService } from '../home.service';
import type { DeviceRecord } from '../model/device';
import { TextService } from '../text.service';
import { UpgradeOTABLEService } from '../upgrade-ota-ble.service';
import { formatMac } from './ble-frames';
import type { OTAStatus } from './ble-run';
import { type FirmwareState, FirmwareStatus } from './job-rules';

/** With the key of a text when the run has failed. Answers whether the user sees it there. */
type Watcher = (error?: string) => boolean;

/**
 * The one upgrade over Bluetooth that is under way. It outlives the page that began it: the device's
 * next page shows it again, and without one a notice tells how it has ended.
 */
@Injectable({ providedIn: 'root' })
export class MeshUpgrade {
  private readonly api = inject(HttpApiService);
  private readonly home = inject(HomeService);
  private readonly ota = inject(UpgradeOTABLEService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly watchers = new Set<{ id: string; watcher: Watcher }>();
  private readonly run = signal<(FirmwareState & { id: string; name: string }) | undefined>(
    undefined,
  );

  readonly current = this.run.asReadonly();

  constructor() {
    inject(EventBusService).subscribe('signed_out', () => this.cancelOTA());
  }

  watch(id: string, watcher: Watcher): Subscription {
    const entry = { id, watcher };
    this.watchers.add(entry);
    return new Subscription(() => this.watchers.delete(entry));
  }

  startOTA(device: Readonly<DeviceRecord>, newVersion: string, url: string): void {
    const { id, name = '', mac = id, pid = '', gateway = '' } = device;
    const onStatus = (report: OTAStatus) => {
      if (report.status === 'finish') {
        this.home.updateDevice({ version: newVersion }, id);
        // Else the upgrade is offered again.
        setInCloud(() =>
          this.api.reportLatestDeviceVersion(pid, mac, newVersion, gateway),
        ).subscribe();
        this.end(id);
      } else if (report.status === 'updating' || report.status === 'progress') {
        const progress = report.status === 'progress' ? Math.floor(report.progress) : 0;
        if (progress === this.run()?.progress) return;
        this.run.set({ id, name, status: FirmwareStatus.updating, progress });
      }
    };
    this.run.set({ id, name, status: FirmwareStatus.waiting });
    this.ota.startOTA(formatMac(mac), pid, newVersion, url, onStatus, (key) => this.end(id, key));
  }

  cancelOTA(): void {
    this.ota.cancelOTA();
    this.run.set(undefined);
  }

  private end(id: string, error?: string): void {
    const description = this.run()?.name;
    this.cancelOTA();
    const watching = [...this.watchers].filter((entry) => entry.id === id);
    if (watching.map(({ watcher }) => watcher(error)).includes(true)) return;
    // The user may be at another device by now.
    const message = this.texts.get(error ?? 'success.equipment_update_success');
    this.toast.showToast({ message, description, type: error ? 'fail' : 'success' });
  }
}
