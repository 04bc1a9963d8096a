import { Injectable, computed, inject, signal } from '@angular/core';
import { isPhone } from '../../../platform/phone';
import { tuya } from '../../../platform/tuya';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { isTuyaLock } from '../../../service/device/type-lists';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { lockPayload } from '../../../service/lock/lock-payload';
import { CONTROL_TIMEOUT } from './curtain-settings';
import { ShownDevice } from './shown-device';

/** What the rows of a lock do. */
@Injectable()
export class LockSettings {
  private readonly api = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly navigator = inject(NavigatorService);
  private readonly shown = inject(ShownDevice);
  private readonly toast = inject(CustomToastService);

  private readonly asked = signal<number | undefined>(undefined);
  /** Whether the video lock warns of somebody who lingers; it does until it is told otherwise. */
  readonly stayMode = computed(
    () => (this.asked() ?? Number(this.shown.device().stay_mode ?? 1)) === 1,
  );

  /** @param need what must be within reach for the page to be of use */
  async toLockPage(url: string, need: 'internet' | 'lock'): Promise<void> {
    const { visit } = this.shown;
    const device = this.shown.device();
    if (this.discover.showOfflineMessage()) return;
    if (need === 'lock' && this.discover.isDeviceOffline(device)) return;
    if (need === 'lock' && isTuyaLock(device.type) && isPhone()) {
      // Only its own platform knows whether it is online.
      const info = await tuya.getLockInfo({ iotId: device.iotId ?? '' }).catch(() => undefined);
      if (visit.closed) return;
      if (!info?.isOnline) return this.toast.showAlertErrorToast('device_offline');
    }
    this.navigator.open(url, { id: device.id });
  }

  onStayWarningReverse(): void {
    if (!this.shown.canDeviceEdit()) return;
    const { id } = this.shown.device();
    const stay_mode = this.stayMode() ? 0 : 1;
    const change = lockPayload(id, { keep: 30, stay_mode });
    const showKnown = () => this.asked.set(undefined);
    this.asked.set(stay_mode);
    this.shown.visit.add(showKnown);
    this.commands.confirm(this.shown.visit, {
      send: () => this.api.deviceConfig(id, change),
      effect: this.commands.until(() => Number(this.shown.device().stay_mode) === stay_mode),
      look: this.shown.look,
      ms: CONTROL_TIMEOUT,
      error: 2014,
      ifLeft: 'go on',
      done: showKnown,
      failed: showKnown,
    });
  }
}
