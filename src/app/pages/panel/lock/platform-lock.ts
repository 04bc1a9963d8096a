import { Injectable, inject, signal } from '@angular/core';
import { onNativeEvent } from '../../../platform/native-events';
import { isMissing } from '../../../platform/phone';
import { type TuyaLockInfo, isUnbound, tuya } from '../../../platform/tuya';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { GlobalService } from '../../../service/helper/global.service';
import { HomeService } from '../../../service/home.service';
import { LogService } from '../../../service/log.service';
import type { DeviceRecord } from '../../../service/model/device';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { TextService } from '../../../service/text.service';
import { UserService } from '../../../service/user.service';
import { Visit } from '../../../utils/visit';
import { toldByPlatform } from './lock-state';

type Lock = Readonly<DeviceRecord>;

const PATIENCE_MS = 20_000;
const LEAVE_MS = 1000;

/** A lock of the Tuya platform while its panel is shown: the cloud doesn't know how it is. */
@Injectable()
export class PlatformLock {
  private readonly api = inject(HttpApiService);
  private readonly global = inject(GlobalService);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly updates = inject(GlobalUpdateService);
  private readonly user = inject(UserService);
  private questions = 0;
  private hasAlerted = false;

  /** Stands in place of what the home has of these members. */
  readonly told = signal<Partial<Lock>>({ battery: undefined, doorState: undefined });

  follow(visit: Visit, lock: Lock): void {
    this.hasAlerted = false;
    const notice = this.wait(visit);
    notice.after(PATIENCE_MS, () => notice.unsubscribe());
    void this.ask(visit, lock, notice);
    visit.add(
      onNativeEvent<{ devId: string }>('IPCLockDpsDidUpdate', ({ devId }) => {
        if (devId === lock.iotId) void this.ask(visit, lock, notice);
      }),
    );
  }

  private async ask(visit: Visit, lock: Lock, notice: Visit): Promise<void> {
    if (!this.global.isNetworkAvailable()) {
      notice.unsubscribe();
      return this.tellNoNetwork(visit);
    }
    const question = ++this.questions;
    try {
      const info = await tuya.getLockInfo({ iotId: lock.iotId ?? '' });
      if (question === this.questions) this.take(lock, info);
    } catch (error) {
      this.log.warn('PlatformLock getLockInfo', error);
      if (isMissing(error)) this.told.set({ ...this.told(), alive: 0 });
      else if (isUnbound(error)) this.offerRemoval(visit, lock);
    }
    notice.unsubscribe();
  }

  private take({ id }: Lock, info: TuyaLockInfo | undefined): void {
    if (!info || !Object.keys(info).length) return;
    this.told.update((before) => toldByPlatform(info, before));
    const { alive } = this.told();
    // Its card and its other pages go by the home.
    if (this.home.getDeviceById(id)?.alive !== alive) this.home.updateDevice({ alive }, id);
  }

  private tellNoNetwork(visit: Visit): void {
    if (!this.mayAlert(visit)) return;
    const ok = { text: 'confirm', handler: () => visit.closed || this.navigator.pop() };
    this.toast.showAlertDialog(
      'common.offline',
      'common.please_check_network',
      ok,
      undefined,
      false,
    );
  }

  private offerRemoval(visit: Visit, lock: Lock): void {
    if (!this.mayAlert(visit)) return;
    this.toast.showAlertDialog(
      'security.mobile_alarm.no_contact_title',
      this.texts.get('alert.tuya_invalid_lock_tip').replace('#', () => lock.name ?? ''),
      { text: 'confirm', handler: () => this.remove(visit, lock) },
      { text: 'cancel', role: 'cancel' },
      false,
    );
  }

  private mayAlert(visit: Visit): boolean {
    if (visit.closed || this.hasAlerted) return false;
    return (this.hasAlerted = true);
  }

  /** The platform has dropped the lock already. */
  private remove(visit: Visit, { id }: Lock): void {
    if (visit.closed) return;
    const homeId = this.home.getHomeId() ?? '';
    const notice = this.wait(visit);
    const done = () => {
      if (visit.closed) return;
      notice.unsubscribe();
      this.toast.showSuccessMessageToast('delete');
      visit.after(LEAVE_MS, () => this.navigator.pop());
    };
    this.api.deleteLock(homeId, id).subscribe((reply) => {
      if (homeId !== this.home.getHomeId()) return;
      if (reply?.code !== 200) {
        notice.unsubscribe();
        return this.toast.showErrorToast(reply?.code ?? 2004);
      }
      this.home.delDevice(id);
      this.user.deleteDeviceCollection(id);
      this.updates.getThingShadowByHttp();
      this.home.updateRoomsFromCloud(homeId, done, done);
    });
  }

  private wait(visit: Visit): Visit {
    this.toast.showWaitToast();
    const notice = new Visit(() => this.toast.hideToast());
    visit.add(notice);
    return notice;
  }
}
