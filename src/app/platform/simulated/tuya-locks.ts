/*
 * Plays the Tuya platform in memory: a lock gets its members, keys and log when it is first
 * needed, while its battery, connection, door and faults come from the phone's state. Queries only
 * check that the platform can be reached; commands go through `tell`, which also records them and
 * applies the lock's fault. What happens at the door arrives as phone events, changes the lock,
 * and reaches the app as other phone events. Door movements are written to the phone's state,
 * whose "change" event then leads to a notice for each lock that differs.
 */
import type { TuyaLock, TuyaLockInfo, TuyaLocks, TuyaMedia } from '../tuya';
import { type TuyaLockState, simulatedPhone } from './phone';

export type OfLock<More = unknown> = Pick<TuyaLock, 'iotId'> & More;

interface Key {
  opmode: string;
  /**
   * Counts within one `opmode`, so two keys of different kinds can share a number.
   */
  addr: string;
  /**
   * Missing on a key that belongs to nobody.
   */
  memberId?: string;
}

interface Lock {
  members: { id: string; lockUserName: string }[];
  keys: Key[];
  /** Newest first. */
  log: { time: number }[];
  /**
   * Set once the app listens for requests; until then a ring is kept but not passed on.
   */
  isHeard: boolean;
  /** Until when somebody at the door waits to be let in. */
  asksUntil?: number;
}

/** The kinds of keys by `opmode`: what the log calls their use, and their being learned. */
const KINDS: Record<string, { logType: string; operType: number }> = {
  61: { logType: 'unlock_password', operType: 1 },
  63: { logType: 'unlock_fingerprint', operType: 0 },
  64: { logType: 'unlock_card', operType: 2 },
  65: { logType: 'unlock_face', operType: 3 },
  66: { logType: 'unlock_hand', operType: 6 },
};

/** The M137 has numbers of its own for a key that is given away. */
const OF_M137: Record<string, string> = { 2: '61', 1: '63', 5: '64' };

const HOUR = 3_600_000;
const DOOR_OPEN_FOR = 5000;
const ASKS_FOR = 30_000;
/**
 * Older rings stay in the log, but without a clip.
 */
const CLIPS_KEPT_FOR = 72 * HOUR;

export const failure = (code: string) => Object.assign(new Error(code), { code });

export const stateOf = (iotId: string): TuyaLockState =>
  simulatedPhone().state.tuyaLocks[iotId] ?? {};

/** The platform answers over the internet, and only for its own locks. */
export function reach({ iotId }: OfLock): void {
  const { connection, internet, tuyaPlugin } = simulatedPhone().state;
  // The order decides which failure the app sees: a missing plug-in hides a missing network, and
  // that hides an unbound lock.
  if (!tuyaPlugin) throw failure('UNIMPLEMENTED');
  if (connection === 'none' || !internet) throw failure('network_error');
  if (!iotId) throw failure('NO_SUCH_DEVICE');
  if (stateOf(iotId).fault === 'unbound') throw failure('DEVICE_HAS_UNBIND');
}

/**
 * The locks of the Tuya platform. `phone.change({ tuyaLocks })` sets how they are, and at the door:
 * `phone.emit('tuyaBell', { iotId })`, `phone.emit('tuyaKeyLearned', { iotId, opmode: '63' })`.
 */
export class SimulatedTuyaLocks implements TuyaLocks {
  private readonly phone = simulatedPhone();
  private readonly locks = new Map<string, Lock>();
  /**
   * The locks' states as last compared; `tellChanges` finds the differences against this.
   */
  private known = this.phone.state.tuyaLocks;
  /**
   * New locks come with members 1 and 2, so the first one added gets 3. All locks share the
   * counter.
   */
  private lastMember = 2;

  constructor() {
    this.phone.on('change', () => this.tellChanges());
    this.phone.on('tuyaBell', ({ iotId }: OfLock) => this.ring(iotId));
    this.phone.on('tuyaKeyLearned', ({ iotId, opmode }: OfLock<Key>) => this.learn(iotId, opmode));
  }

  async getLockInfo(lock: OfLock): Promise<TuyaLockInfo> {
    reach(lock);
    const { battery = 'high', isOnline = true, doorState = false } = stateOf(lock.iotId);
    // The default above replaces only undefined, so null, a lock that doesn't tell, gets here and
    // is left out.
    return { battery, isOnline, doorState: doorState ?? undefined };
  }

  async remoteLock(answer: OfLock<{ allow: boolean }>): Promise<void> {
    const { iotId, allow } = answer;
    await this.tell('remoteLock', answer);
    if (stateOf(iotId).isOnline === false) throw failure('DEVICE_OFFLINE');
    // The request is settled by either answer, so a listener set later doesn't hear of it again.
    this.lockOf(iotId).asksUntil = 0;
    if (!allow) return;
    this.note(iotId, { logCategory: 'unlock_record', logType: 'unlock_phone_remote' });
    this.moveDoor(iotId, true);
    // The call has resolved long before the door shuts; the app learns of that through the log and
    // the change event.
    setTimeout(() => {
      this.note(iotId, { logCategory: 'close_record' });
      this.moveDoor(iotId, false);
    }, DOOR_OPEN_FOR);
  }

  async setRemoteUnlockListener(lock: OfLock): Promise<void> {
    this.read(lock).isHeard = true;
    // Somebody may have rung before the app listened; that request is passed on now, with the
    // seconds it has left.
    this.passOnRequest(lock.iotId);
  }

  async goToLivePlayer(lock: OfLock): Promise<void> {
    await this.tell('goToLivePlayer', lock);
  }

  async getDeviceLogs(span: OfLock<{ start: number; end: number }>) {
    // Both ends of the span are included, and the newest entry stays first.
    return {
      list: this.read(span).log.filter(({ time }) => time >= span.start && time <= span.end),
    };
  }

  async showMediaInMessage(media: OfLock<TuyaMedia>): Promise<void> {
    await this.tell('showMediaInMessage', media);
  }

  async getLockMemberList(which: OfLock) {
    const lock = this.read(which);
    const keysOf = (id: string) => lock.keys.filter(({ memberId }) => memberId === id);
    return {
      list: lock.members.map((member) => ({
        ...member,
        keys: keysOf(member.id).map((key) => listed(lock, key)),
      })),
    };
  }

  async addLockNormalUser(user: OfLock<{ name: string }>): Promise<void> {
    // `tell` resolves with the stored lock, not a copy, so changing its lists here is enough.
    const { members } = await this.tell('addLockNormalUser', user);
    members.push({ id: `${user.iotId}-${++this.lastMember}`, lockUserName: user.name });
  }

  async updateLockNormalUser(user: OfLock<{ memberId: string; name: string }>): Promise<void> {
    const lock = await this.tell('updateLockNormalUser', user);
    memberOf(lock, user.memberId).lockUserName = user.name;
  }

  /** The user's keys go with him. */
  async deleteLockUser(user: OfLock<{ memberId: string }>): Promise<void> {
    const lock = await this.tell('deleteLockUser', user);
    // Throws for an unknown member before anything is removed.
    const { id } = memberOf(lock, user.memberId);
    lock.members = lock.members.filter((member) => member.id !== id);
    lock.keys = lock.keys.filter(({ memberId }) => memberId !== id);
  }

  async bindLockKey(given: OfLock<{ memberId: string; unlockId: string }>): Promise<void> {
    const lock = await this.tell('bindLockKey', given);
    // "63-2" names the second fingerprint; "1-2" means the same key in the numbers of the M137.
    const [kind, addr] = given.unlockId.split('-');
    const key = lock.keys.find((it) => it.opmode === (OF_M137[kind] ?? kind) && it.addr === addr);
    if (!key) throw failure('NO_SUCH_KEY');
    // `memberOf` throws for an unknown member, so the key then keeps its former owner.
    key.memberId = memberOf(lock, given.memberId).id;
  }

  async getUnlockModes(which: OfLock) {
    const lock = this.read(which);
    return { list: lock.keys.map((key) => listed(lock, key)) };
  }

  async getOnlineUnlockModes(lock: OfLock) {
    return this.getUnlockModes(lock);
  }

  private read(lock: OfLock): Lock {
    reach(lock);
    return this.lockOf(lock.iotId);
  }

  /**
   * Records the command before applying the fault, so failed ones are listed too. With "silent"
   * the promise never settles: the caller stays at its `await`, and nothing after it happens.
   */
  protected async tell(what: string, how: OfLock): Promise<Lock> {
    const lock = this.read(how);
    this.phone.do(what, how);
    const { fault } = stateOf(how.iotId);
    if (fault === 'refusing') throw failure('REFUSED');
    return fault === 'silent' ? new Promise(() => undefined) : lock;
  }

  private lockOf(iotId: string): Lock {
    // Invented once and then kept, so later calls see the same members, keys and log.
    const lock = this.locks.get(iotId) ?? livedIn(iotId);
    this.locks.set(iotId, lock);
    return lock;
  }

  private note(iotId: string, event: object): void {
    // `time` stands last and so replaces the one that an event from `bell` brings along.
    this.lockOf(iotId).log.unshift({ ...event, time: Date.now() });
  }

  private ring(iotId: string): void {
    this.note(iotId, bell(Date.now()));
    this.lockOf(iotId).asksUntil = Date.now() + ASKS_FOR;
    this.passOnRequest(iotId);
  }

  private passOnRequest(devId: string): void {
    const { isHeard, asksUntil = 0 } = this.lockOf(devId);
    // Rounded up: 29,400 ms left are told as 30 seconds. A request that has run out gives 0 or
    // less and isn't passed on.
    const seconds = Math.ceil((asksUntil - Date.now()) / 1000);
    if (isHeard && seconds > 0) this.phone.emit('RemoteUnlockRequestOnReceive', { devId, seconds });
  }

  /**
   * The new key has no owner until `bindLockKey` gives it one. `opmode` must be one of `KINDS`.
   */
  private learn(iotId: string, opmode: string): void {
    const { keys } = this.lockOf(iotId);
    const taken = keys.filter((key) => key.opmode === opmode).map(({ addr }) => Number(addr));
    // One above the highest number of this kind: after fingerprints 1 and 2 comes "3". The 0 makes
    // the first of a kind "1".
    const addr = String(Math.max(0, ...taken) + 1);
    keys.push({ opmode, addr });
    this.note(iotId, {
      logCategory: 'setting',
      logType: 'lock_local_record',
      localOperateRecord: { operClassify: 0, operType: KINDS[opmode].operType, operDetail: addr },
    });
  }

  private moveDoor(iotId: string, doorState: boolean): void {
    const { tuyaLocks } = this.phone.state;
    // Builds new objects because `tellChanges` compares by identity: a state changed in place
    // would go unnoticed, while the other locks keep their objects and cause no notice.
    this.phone.change({ tuyaLocks: { ...tuyaLocks, [iotId]: { ...stateOf(iotId), doorState } } });
  }

  private tellChanges(): void {
    const [before, now] = [this.known, this.phone.state.tuyaLocks];
    // Stored before the notices go out, since a receiver may change the state at once and the same
    // differences would be told again.
    this.known = now;
    // Keys of both, so a lock whose entry was added or dropped is noticed too.
    for (const devId of Object.keys({ ...before, ...now })) {
      if (before[devId] !== now[devId]) this.phone.emit('IPCLockDpsDidUpdate', { devId });
    }
  }
}

function memberOf({ members }: Lock, memberId: string) {
  const member = members.find(({ id }) => id === memberId);
  if (!member) throw failure('NO_SUCH_MEMBER');
  return member;
}

/**
 * Empty for a key without an owner.
 */
const nameOf = ({ members }: Lock, key: Key): string =>
  members.find(({ id }) => id === key.memberId)?.lockUserName ?? '';

/**
 * The first key in the list is the administrator's. It is compared by identity, so `key` must come
 * from `lock.keys` itself; when the first key goes with its user, the next takes over the flag.
 */
const listed = (lock: Lock, key: Key) => ({
  opmode: key.opmode,
  addr: key.addr,
  alias: '',
  lockUserName: nameOf(lock, key),
  unlockId: `${key.opmode}-${key.addr}`,
  flag_admin: key === lock.keys[0] ? '1' : '0',
});

function bell(time: number) {
  const clip = { mediaUrl: `tuya://clips/${time}`, mediaKey: `key-${time}` };
  // Among the invented rings, those of 0.2 and 42.6 hours ago still have a clip; the one of 85
  // hours ago has none.
  const mediaInfoList = Date.now() - time < CLIPS_KEPT_FOR ? [clip] : [];
  return { logCategory: 'alarm_record', logType: 'doorbell', mediaInfoList, time };
}

/** Emma opens it in every way, Liam with a password, and one fingerprint is nobody's. */
function livedIn(iotId: string): Lock {
  const [emma, liam] = ['Emma', 'Liam'].map((lockUserName, index) => ({
    id: `${iotId}-${index + 1}`,
    lockUserName,
  }));
  // Seven keys: one of each kind for Emma, then Liam's password and the fingerprint without an
  // owner. The log below counts on that number.
  const keys: Key[] = [
    ...Object.keys(KINDS).map((opmode) => ({ opmode, addr: '1', memberId: emma.id })),
    { opmode: '61', addr: '2', memberId: liam.id },
    { opmode: '63', addr: '2' },
  ];
  const lock: Lock = { members: [emma, liam], keys, log: [], isHeard: false };
  lock.log = Array.from({ length: 400 }, (_, ago) => {
    // One event every 5.3 hours, the latest 12 minutes ago; 400 of them reach back about 88 days.
    const time = Date.now() - (ago * 5.3 + 0.2) * HOUR;
    if (ago % 8 === 0) return [bell(time)];
    // Every eighth event is a ring; the remainders 1 to 7 walk the keys from last to first, so 1
    // picks the fingerprint without an owner and 7 Emma's password. With fewer keys the index
    // would fall below 0.
    const key = keys[keys.length - (ago % 8)];
    const used = { logType: KINDS[key.opmode].logType, data: key.addr };
    // The door closes 20 seconds after it was opened, so that entry comes first in a log with the
    // newest on top.
    return [
      { logCategory: 'close_record', time: time + 20_000 },
      { logCategory: 'unlock_record', ...used, userName: nameOf(lock, key), time },
    ];
  }).flat();
  return lock;
}
