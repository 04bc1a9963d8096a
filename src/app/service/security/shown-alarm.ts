import { Injectable, inject, signal } from '@angular/core';
import { UIDataService } from '../helper/ui-data.service';
import type { DeviceRecord } from '../model/device';
import type { SecurityAutomation } from '../model/scene';

/** What the alarm dialog shows; it is drawn some time after the app has started. */
@Injectable({ providedIn: 'root' })
export class ShownAlarm {
  private readonly uiData = inject(UIDataService);

  /** The devices that have raised the alarm; undefined while no dialog is shown. */
  readonly sources = signal<readonly Readonly<DeviceRecord>[] | undefined>(undefined);
  /** The armed home has gone off. Otherwise sirens sound that something else has set off. */
  isSecurity = true;
  /** These sirens. */
  alarmDev?: readonly Readonly<DeviceRecord>[];
  /** The user has stopped the alarm, and the home has not yet told that it is over. */
  inClearProcess = false;

  show(): void {
    const automation: SecurityAutomation | undefined = this.uiData.getSecurityAutomation();
    const ids = this.isSecurity ? [automation?.reason] : (this.alarmDev ?? []).map(({ id }) => id);
    // As they are named on the screen.
    this.sources.set(ids.flatMap((id) => this.uiData.getDeviceById(id) ?? []));
  }

  hide(): void {
    this.sources.set(undefined);
    this.isSecurity = true;
    this.alarmDev = undefined;
  }
}
