import { Injectable } from '@angular/core';
import type { LockKey, LockKeyKind, LockKeySet, LockUser } from '../model/lock';
import type { TempKeyRecord } from '../model/temporary-password';

type Done = () => void;
/** The code has a text under "errors.". */
type Fail = (code: string | number) => void;

/** The users, keys and temporary passwords of each lock, as they were last fetched. */
@Injectable({ providedIn: 'root' })
export class LockCaches {
  syncLockUsersFromCloud(serialNo: string, homeId: string, onDone: Done, onFail: Fail): void {
    void [serialNo, homeId, onDone, onFail];
  }

  syncTuyaLockUsers(serialNo: string, iotId: string, onDone: Done, onFail: Fail): void {
    void [serialNo, iotId, onDone, onFail];
  }

  syncLockKeysFromCloud(serialNo: string, homeId: string, onDone: Done, onFail: Fail): void {
    void [serialNo, homeId, onDone, onFail];
  }

  syncTuyaLockKeys(serialNo: string, iotId: string, onDone: Done, onFail: Fail): void {
    void [serialNo, iotId, onDone, onFail];
  }

  syncTempLockKeysFromCloud(serialNo: string, homeId: string, onDone: Done, onFail: Fail): void {
    void [serialNo, homeId, onDone, onFail];
  }

  getLockUsers(serialNo: string): LockUser[] {
    void serialNo;
    return [];
  }

  getLockKeys(serialNo: string): Partial<LockKeySet> {
    void serialNo;
    return {};
  }

  getLockKeysByType(serialNo: string, kind: LockKeyKind): LockKey[] {
    void [serialNo, kind];
    return [];
  }

  /** Those that can still be used. */
  getLockTempKeys(serialNo: string): TempKeyRecord[] {
    void serialNo;
    return [];
  }

  isExpired(time: string): boolean {
    void time;
    return false;
  }
}
