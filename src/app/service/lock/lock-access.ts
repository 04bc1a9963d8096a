import type { TextCode } from '../custom-toast.service';
import { NO_PLATFORM } from '../home/lock-caches';
import type { LockKey, LockUser } from '../model/lock';

/** Why something was not done, as a code of "errors"; without one there is nothing to tell. */
export class LockFailure extends Error {
  constructor(readonly code?: TextCode) {
    super(`The lock's keys or users: ${code}`);
  }
}

export type NamedUser = Pick<LockUser, 'id' | 'lockUserName'>;

/**
 * The keys and users of one lock, whoever keeps them. What is read goes into the home's caches.
 * Each promise settles in time, and fails with a `LockFailure`.
 */
export interface LockAccess {
  /** Whether a key that somebody has can be given to another. */
  readonly movesKeys: boolean;
  /** The keys are still being read when `giveKey` is done. */
  readonly listsLate: boolean;
  /** How many reads it takes until all keys have come: on a visit, and after one was learned. */
  readonly reads: { onVisit: number; afterLearning: number };

  readKeys(): Promise<void>;
  readUsers(): Promise<void>;
  /** Missing where keys have no names of their own. */
  nameKey?(key: LockKey, alias: string): Promise<void>;
  /** Takes a key from the user of that name; without `to`, it is nobody's. */
  giveKey(key: LockKey, from: string, to?: NamedUser): Promise<void>;
  /** False for a yes that doesn't show the new user. */
  addUser(name: string): Promise<boolean>;
  renameUser(user: NamedUser, name: string): Promise<void>;
  /** The lock at which the user still has keys that must go first. */
  keysLeftAt(user: LockUser): Promise<string | undefined>;
  deleteUser(user: NamedUser): Promise<void>;
}

/** One of the caches' reads. */
export const read = (sync: (done: () => void, fail: (code: TextCode) => void) => void) =>
  new Promise<void>((done, fail) =>
    sync(done, (code) => fail(new LockFailure(code === NO_PLATFORM ? undefined : code))),
  );

/** For a read that nobody has asked for: the next visit tries again. */
export const quietly = (reading: Promise<void>): Promise<void> => reading.catch(() => undefined);
