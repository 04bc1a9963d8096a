import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { HttpApiService } from '../api/http-api.service';
import { isTuyaLock, isWifiDevice } from '../device/type-lists';
import { HomeService } from '../home.service';
import { DEVICES, HomeKnowledge } from '../home/home-knowledge';
import { LockCaches } from '../home/lock-caches';
import type { DeviceRecord } from '../model/device';
import type { LockKey } from '../model/lock';
import { isFresh } from '../model/result';
import { CloudLockAccess } from './cloud-lock-access';
import { type LockAccess, LockFailure } from './lock-access';
import { PlatformLockAccess } from './platform-lock-access';

/** The way to the keys and users of a lock: no page asks to which family it belongs. */
@Injectable({ providedIn: 'root' })
export class LockAccessService {
  private readonly cloud = inject(HttpApiService);
  private readonly caches = inject(LockCaches);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);

  of(lock: DeviceRecord): LockAccess {
    const { caches, cloud } = this;
    if (isTuyaLock(lock.type)) return new PlatformLockAccess(lock, caches);
    const homeId = this.home.getHomeId() ?? '';
    return new CloudLockAccess(lock.id, homeId, caches, cloud, () => this.otherLocks(lock));
  }

  /** Whether the key raises the silent alarm now. Fails when the cloud can't be asked. */
  async isDuressKey(serialNo: string, { id }: LockKey): Promise<boolean> {
    const request = this.cloud.getCoerceFingerprint(serialNo);
    const reply = await firstValueFrom(request, { defaultValue: null });
    if (reply && reply.code !== 200) return false;
    if (!isFresh(reply)) throw new LockFailure('network_error');
    const { duressAlarmEnable, duressAlarmTargets = [] } = reply.body;
    return !!duressAlarmEnable && duressAlarmTargets.some(({ keyId }) => keyId === id);
  }

  /** Those of the home whose users our cloud keeps, too. Another phone may have just added one. */
  private async otherLocks(lock: DeviceRecord): Promise<string[]> {
    if (!(await this.knowledge.renew(...DEVICES))) throw new LockFailure('network_error');
    return this.home
      .getDevices()
      .filter(({ id, type }) => id !== lock.id && isWifiDevice(type) && !isTuyaLock(type))
      .map(({ id }) => id);
  }
}
