import { Injectable, inject, signal } from '@angular/core';
import { CustomToastService } from '../../service/custom-toast.service';
import { MessageService } from '../../service/helper/message.service';
import { HomeService } from '../../service/home.service';
import { LogService } from '../../service/log.service';
import type { TermData } from '../../service/model/legal-texts';
import { StorageService } from '../../service/storage.service';
import { UpgradeOTAService } from '../../service/upgrade-ota.service';
import { UpdateService } from '../../service/update.service';
import { UserService } from '../../service/user.service';
import { type FirmwareEntry, firmwareEntries } from './firmware-entries';
import { VersionAlert } from './version-alert';

const CHECK_AGAIN_MS = 2000;

/**
 * What is checked after the first home has loaded, one after the other: the app's own version, the legal
 * texts, and then, once for each home, the firmware of its devices. An alarm waits for none of them.
 */
@Injectable({ providedIn: 'root' })
export class StartUpChecks {
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly messages = inject(MessageService);
  private readonly ota = inject(UpgradeOTAService);
  private readonly storage = inject(StorageService);
  private readonly toast = inject(CustomToastService);
  private readonly update = inject(UpdateService);
  private readonly user = inject(UserService);
  private readonly versionAlert = inject(VersionAlert);

  /** The app's version and the legal texts are settled for this run. */
  versionChecked = false;
  /** Newer legal texts that the user has to accept. */
  readonly latestTermData = signal<TermData | null>(null);
  /** Devices whose firmware has to be upgraded. */
  readonly otaDeviceList = signal<readonly FirmwareEntry[]>([]);
  private checkedHome: string | null = null;

  checkVersion(): void {
    if (!this.versionChecked) this.update.checkAppVersion();
  }

  /** The answer to `checkVersion`. */
  onVersion({ need, force }: { need: boolean; force: boolean }): void {
    if (need) void this.versionAlert.show(force, () => this.checkLegalTexts());
    else this.checkLegalTexts();
  }

  agree(): void {
    this.accept(this.latestTermData());
    this.latestTermData.set(null);
  }

  /** The home page asks each time it is shown. */
  checkFirmware(): void {
    this.log.log('StartUpChecks checkFirmware', this.versionChecked, this.checkedHome);
    const homeId = this.home.getHomeId();
    if (!this.versionChecked) {
      setTimeout(
        () => this.messages.sendMessage({ source: 'home', action: 'check_ota' }),
        CHECK_AGAIN_MS,
      );
    } else if (homeId && homeId !== this.checkedHome) {
      this.ota.checkHomeOTA(homeId, (items) => {
        if (homeId !== this.home.getHomeId()) return;
        this.checkedHome = homeId;
        this.otaDeviceList.set(firmwareEntries(items, this.home));
      });
    }
  }

  closeFirmwareDialog(): void {
    this.otaDeviceList.set([]);
  }

  private checkLegalTexts(): void {
    this.user.checkTermUrls((check) => {
      if (!check && !this.user.getTermData().policy) this.toast.showErrorToast('network_error');
      if (check?.needUpdate && this.user.getAccessToken()) this.latestTermData.set(check.termData);
      else this.accept(check?.termData);
    });
  }

  private accept(texts?: TermData | null): void {
    if (texts) this.storage.setLocalStorageItem('termData', JSON.stringify(texts));
    this.versionChecked = true;
  }
}
