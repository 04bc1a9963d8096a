import { firstValueFrom, from, timeout } from 'rxjs';
import { isMissing } from '../../platform/phone';
import { tuya } from '../../platform/tuya';
import type { TextCode } from '../custom-toast.service';
import { type LockCaches, PLATFORM_PATIENCE_MS } from '../home/lock-caches';
import type { DeviceRecord } from '../model/device';
import type { LockKey } from '../model/lock';
import { type LockAccess, LockFailure, type NamedUser, quietly, read } from './lock-access';

/** The platform fetches the keys from the lock bit by bit. */
const READS = 4;

/** A lock whose keys and users the Tuya platform keeps. It knows users by their ids. */
export class PlatformLockAccess implements LockAccess {
  readonly movesKeys: boolean;
  readonly listsLate = false;
  readonly reads: LockAccess['reads'];
  private readonly serialNo: string;
  private readonly iotId: string;

  constructor(
    { id, iotId, type }: DeviceRecord,
    private readonly caches: LockCaches,
  ) {
    this.serialNo = id;
    this.iotId = iotId ?? '';
    this.movesKeys = type !== 'Lock_M137';
    this.reads = { onVisit: type === 'Lock_K591' ? READS : 1, afterLearning: READS };
  }

  readKeys(): Promise<void> {
    return read((...then) => this.caches.syncTuyaLockKeys(this.serialNo, this.iotId, ...then));
  }

  readUsers(): Promise<void> {
    return read((...then) => this.caches.syncTuyaLockUsers(this.serialNo, this.iotId, ...then));
  }

  async giveKey({ unlockId = '' }: LockKey, _: string, to?: NamedUser): Promise<void> {
    if (!to) throw new LockFailure('unbind_591_not_support');
    await done(tuya.bindLockKey({ iotId: this.iotId, memberId: to.id, unlockId }), 'bind_failed');
    await quietly(this.readKeys());
  }

  async addUser(name: string): Promise<boolean> {
    await done(tuya.addLockNormalUser({ iotId: this.iotId, name }), 2007);
    return true;
  }

  async renameUser({ id }: NamedUser, name: string): Promise<void> {
    await done(tuya.updateLockNormalUser({ iotId: this.iotId, memberId: id, name }), 2009);
  }

  /** The platform decides. */
  async keysLeftAt(): Promise<undefined> {
    return undefined;
  }

  deleteUser({ id }: NamedUser): Promise<void> {
    return done(tuya.deleteLockUser({ iotId: this.iotId, memberId: id }), 2013);
  }
}

async function done(call: Promise<void>, otherwise: TextCode): Promise<void> {
  try {
    await firstValueFrom(from(call).pipe(timeout(PLATFORM_PATIENCE_MS)));
  } catch (failure) {
    throw new LockFailure(isMissing(failure) ? undefined : otherwise);
  }
}
