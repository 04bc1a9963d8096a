/*
 * Reads and changes the keys and users of one lock through the cloud's HTTP interface. Reads go
 * through the shared LockCaches, which hold the results; changes go through accepted, which turns
 * any reply other than a 200 into a LockFailure. Before a user is deleted, keysLeftAt should be
 * asked, as the deletion names only the user and the home, not a lock.
 */
import { firstValueFrom } from 'rxjs';
import { isRecord } from '../../utils/shape';
import type { Reply } from '../api/areas/cloud';
import type { HttpApiService } from '../api/http-api.service';
import { setInCloud } from '../api/set-in-cloud';
import type { TextCode } from '../custom-toast.service';
import { NOBODY, kindOfKey } from '../device/lock-key-kinds';
import type { LockCaches } from '../home/lock-caches';
import type { LockKey, LockUser } from '../model/lock';
import { type LockAccess, LockFailure, type NamedUser, quietly, read } from './lock-access';

/** A lock whose keys and users our own cloud keeps. It knows users by their names. */
export class CloudLockAccess implements LockAccess {
  readonly movesKeys = true;
  readonly listsLate = true;
  readonly reads = { onVisit: 1, afterLearning: 1 };

  constructor(
    private readonly serialNo: string,
    private readonly homeId: string,
    private readonly caches: LockCaches,
    private readonly cloud: HttpApiService,
    private readonly otherLocks: () => Promise<string[]>,
  ) {}

  readKeys(): Promise<void> {
    return read((...then) =>
      this.caches.syncLockKeysFromCloud(this.serialNo, this.homeId, ...then),
    );
  }

  /**
   * The parameter lets keysLeftAt read the users of other locks in the same way.
   */
  readUsers(lock = this.serialNo): Promise<void> {
    return read((...then) => this.caches.syncLockUsersFromCloud(lock, this.homeId, ...then));
  }

  async nameKey({ addr = '', source = '' }: LockKey, alias: string): Promise<void> {
    const { cloud, homeId, serialNo } = this;
    const request = () => cloud.editLockKeyAlias(homeId, serialNo, addr, source, alias);
    await accepted(setInCloud(request), 'network_error');
    // Waited for, so the caches have been read again by the time the naming is done.
    await this.readKeys();
  }

  /**
   * Without a new owner the key is bound to NOBODY, and a missing answer is then reported as a
   * failed unbinding.
   */
  async giveKey({ addr = '', source = '' }: LockKey, from: string, to?: NamedUser): Promise<void> {
    const name = to?.lockUserName ?? NOBODY;
    const request = this.cloud.bindLockKey(this.homeId, this.serialNo, addr, source, from, name);
    await accepted(request, to ? 'bind_failed' : 'unbind_failed');
    // Not waited for, as listsLate tells the callers; a failure of this read doesn't undo the
    // change and is swallowed.
    void quietly(this.readKeys());
  }

  async addUser(name: string): Promise<boolean> {
    const body = await accepted(this.cloud.addLockUser(name, this.homeId, this.serialNo), 2007);
    // An empty record counts as no: {} gives false, a record with one field gives true.
    return isRecord(body) ? Object.keys(body).length > 0 : !!body;
  }

  async renameUser({ lockUserName }: NamedUser, name: string): Promise<void> {
    const { cloud, homeId, serialNo } = this;
    const user = { homeId, serialNo, lockUserName, lockUserName_new: name };
    await accepted(cloud.renameLockUser(user), 2009);
  }

  /** Who is deleted loses his name at all of the home's locks, where his keys would still open the door. */
  async keysLeftAt({ lockUserName, children = [] }: LockUser): Promise<string | undefined> {
    // One of a user's records stands for himself.
    if (children.length > 1) return this.serialNo;
    const others = await this.otherLocks();
    // If one of these reads fails, the whole question fails, so missing data is not mistaken for
    // "no keys left".
    await Promise.all(others.map((lock) => this.readUsers(lock)));
    // Users are matched across locks by name, and a child counts only if kindOfKey finds a kind
    // for it.
    const hasKeys = (user: LockUser) =>
      user.lockUserName === lockUserName && user.children?.some(kindOfKey);
    return others.find((lock) => this.caches.getLockUsers(lock).some(hasKeys));
  }

  async deleteUser({ lockUserName }: NamedUser): Promise<void> {
    await accepted(this.cloud.deleteLockUser(lockUserName, this.homeId), 2013);
  }
}

/**
 * A request that completes without a reply yields null and fails with the caller's code, such as
 * 2007 for adding a user; a refusal fails with the code of the reply.
 */
async function accepted(request: Reply, unanswered: TextCode): Promise<unknown> {
  const reply = await firstValueFrom(request, { defaultValue: null });
  if (reply?.code !== 200) throw new LockFailure(reply?.code ?? unanswered);
  return reply.body;
}
