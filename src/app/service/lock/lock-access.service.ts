import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { HttpApiService } from '../api/http-api.service';
import { isTuyaLock } from '../device/type-lists';
import { HomeService } from '../home.service';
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

  of(lock: DeviceRecord): LockAccess {
    return isTuyaLock(lock.type)
      ? new PlatformLockAccess(lock, this.caches)
      : new CloudLockAccess(lock.id, this.home.getHomeId() ?? '', this.caches, this.cloud);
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
}
