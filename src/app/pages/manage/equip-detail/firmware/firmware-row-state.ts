import { signal } from '@angular/core';
import {
  type FirmwareState,
  FirmwareStatus,
  type Versions,
} from '../../../../service/upgrade-ota/job-rules';

/** What the page knows of its device's firmware; each way of upgrading writes it. */
export class FirmwareRowState {
  readonly state = signal<FirmwareState>({ status: FirmwareStatus.unknown });
  /** Something was asked for, and has not been answered yet. */
  readonly isBusy = signal(false);
  /** The installed versions, where somebody has told fresher ones than the device's record has. */
  readonly told = signal<Versions>({});
  newer: Versions = {};

  setStatus(status: FirmwareStatus): void {
    this.state.set({ status });
  }

  tell(versions: Versions): void {
    this.told.update((told) => ({ ...told, ...versions }));
  }
}
