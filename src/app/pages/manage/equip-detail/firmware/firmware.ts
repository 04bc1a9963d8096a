import { Injectable, computed, inject, signal } from '@angular/core';
import { isPhone } from '../../../../platform/phone';
import { tuya } from '../../../../platform/tuya';
import { isTuyaLock } from '../../../../service/device/type-lists';
import { LogService } from '../../../../service/log.service';
import { ShownDevice } from '../shown-device';
import { type InstalledVersions, installedVersions, versionLines } from './installed-versions';

/** The firmware of the page's device. */
@Injectable()
export class Firmware {
  private readonly log = inject(LogService);
  private readonly shown = inject(ShownDevice);

  /** A lock of the Tuya platform tells its versions there. */
  private readonly onPlatform = signal<InstalledVersions>({});
  readonly versions = computed(() => ({
    ...installedVersions(this.shown.device()),
    ...this.onPlatform(),
  }));
  readonly lines = computed(() => versionLines(this.shown.device(), this.versions()));

  /** Each time that the page is shown for a device that the home has. */
  onEnter(): void {
    const { type, iotId = '' } = this.shown.device();
    if (!isTuyaLock(type) || !isPhone()) return;
    tuya.getLockVersion({ iotId }).then(
      ({ wifiVer, mcuVer }) => this.onPlatform.set({ deviceVersion: wifiVer, cooVersion: mcuVer }),
      (error: unknown) => this.log.warn('Firmware getLockVersion', error),
    );
  }
}
