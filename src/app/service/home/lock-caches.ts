import { Injectable, inject } from '@angular/core';
import { from, map, timeout } from 'rxjs';
import { isMissing } from '../../platform/phone';
import { tuya } from '../../platform/tuya';
import { Changes } from '../../utils/live';
import { parseJson } from '../../utils/parse-json';
import { type Shape, type Shaped, givenList } from '../../utils/shape';
import { CloudClock } from '../api/cloud-clock';
import { HttpApiService } from '../api/http-api.service';
import type { Reply } from '../api/areas/cloud';
import { KEY_KINDS, NOBODY, isKeyKind, kindOfKey } from '../device/lock-key-kinds';
import { EventBusService } from '../event/event-bus.service';
import { LogService } from '../log.service';
import {
  type LockKey,
  type LockKeyKind,
  type LockKeySet,
  type LockUser,
  lockKey,
  tuyaLockMember,
} from '../model/lock';
import { type Result, isFresh } from '../model/result';
import type { TempKeyRecord } from '../model/temporary-password';
import { HOME_MODEL } from './home-model.token';

type Done = () => void;
/** The code has a text under "errors.". */
type Fail = (code: string | number) => void;

/** In place of a code: this build has no plug-in for the lock's platform, and there is nothing to tell. */
export const NO_PLATFORM = 'no_platform';
/** The platform sets no limit of its own. */
export const PLATFORM_PATIENCE_MS = 20_000;

/** The users, keys and temporary passwords of each lock, as they were last fetched. They are live. */
@Injectable({ providedIn: 'root' })
export class LockCaches {
  private readonly api = inject(HttpApiService);
  private readonly clock = inject(CloudClock);
  private readonly model = inject(HOME_MODEL);
  private readonly log = inject(LogService);
  private readonly users = new Map<string, LockUser[]>();
  private readonly keys = new Map<string, LockKeySet>();
  private readonly temporary = new Map<string, TempKeyRecord[]>();
  private readonly changes = new Changes();

  constructor() {
    inject(EventBusService).subscribe('signed_out', () => {
      for (const cache of [this.users, this.keys, this.temporary]) cache.clear();
      this.changes.tell();
    });
  }

  syncLockUsersFromCloud(serialNo: string, homeId: string, onDone: Done, onFail: Fail): void {
    const reply = this.api.getLockUserList(serialNo, homeId).pipe(map(readKeys));
    this.sync(reply, (keys) => this.users.set(serialNo, usersOf(keys)), onDone, onFail);
  }

  syncTuyaLockUsers(serialNo: string, iotId: string, onDone: Done, onFail: Fail): void {
    const reply = fromTuya(tuya.getLockMemberList({ iotId }), tuyaLockMember);
    const keep = (members: Shaped<typeof tuyaLockMember>[]) =>
      this.users.set(
        serialNo,
        members.map((member) => ({ ...member, ...ofUser(member.keys) })),
      );
    this.sync(reply, keep, onDone, onFail);
  }

  syncLockKeysFromCloud(serialNo: string, homeId: string, onDone: Done, onFail: Fail): void {
    const reply = this.api.getLockUnlockModeList(serialNo, homeId).pipe(map(readKeys));
    this.sync(reply, (keys) => this.keys.set(serialNo, ofLock(keys)), onDone, onFail);
  }

  syncTuyaLockKeys(serialNo: string, iotId: string, onDone: Done, onFail: Fail): void {
    const lock = { iotId };
    const isOffline = this.model.view.device(serialNo)?.type === 'Lock_K591';
    const reply = fromTuya(
      isOffline ? tuya.getUnlockModes(lock) : tuya.getOnlineUnlockModes(lock),
      lockKey,
    );
    this.sync(reply, (keys) => this.keys.set(serialNo, ofLock(keys)), onDone, onFail);
  }

  syncTempLockKeysFromCloud(serialNo: string, homeId: string, onDone: Done, onFail: Fail): void {
    const reply = this.api.getTemporaryPasswordList(serialNo, homeId);
    this.sync(reply, (keys) => this.temporary.set(serialNo, keys), onDone, onFail);
  }

  getLockUsers(serialNo: string): LockUser[] {
    this.changes.track();
    return this.users.get(serialNo) ?? [];
  }

  /** Until then, an empty list says nothing. */
  hasRead(serialNo: string, what: 'users' | 'keys'): boolean {
    this.changes.track();
    return this[what].has(serialNo);
  }

  getLockKeys(serialNo: string): Partial<LockKeySet> {
    this.changes.track();
    return this.keys.get(serialNo) ?? {};
  }

  getLockKeysByType(serialNo: string, kind: LockKeyKind): LockKey[] {
    // The word comes from a page's address.
    return (isKeyKind(kind) && this.getLockKeys(serialNo)[KEY_KINDS[kind].ofLock]) || [];
  }

  /** Those that can still be used. */
  getLockTempKeys(serialNo: string): TempKeyRecord[] {
    this.changes.track();
    const keys = this.temporary.get(serialNo) ?? [];
    return keys.filter(({ end_time }) => !this.isExpired(end_time));
  }

  /** It was deleted, and its name is free again. */
  forgetLockTempKey(serialNo: string, id: string): void {
    const others = this.getLockTempKeys(serialNo).filter((key) => key.id !== id);
    this.temporary.set(serialNo, others);
    this.changes.tell();
  }

  /** @param time in UTC, unless it says otherwise; some locks write the date with slashes */
  isExpired(time: string): boolean {
    const hasZone = /(Z|[+-]\d\d:?\d\d)$/.test(time);
    const iso = time.replaceAll('/', '-').replace(' ', 'T');
    return +this.clock.now() > Date.parse(iso + (hasZone ? '' : 'Z'));
  }

  private sync<T>(
    reply: Reply<T[] | undefined>,
    keep: (list: T[]) => void,
    onDone: Done,
    onFail: Fail,
  ): void {
    reply.subscribe({
      next: (it) => {
        // What was so at some time says nothing of who can open the door now.
        if (!isFresh(it)) return onFail(it && it.code !== 200 ? it.code : 'network_error');
        if (!it.body) return onFail('500');
        keep(it.body);
        this.changes.tell();
        onDone();
      },
      error: (error: unknown) => {
        if (isMissing(error)) return onFail(NO_PLATFORM);
        this.log.warn('LockCaches lock', error);
        onFail('network_error');
      },
    });
  }
}

/** The cloud sends keys as a text. A kept reply is none: it would hide a key that opens the door now. */
const readKeys = (reply: Result<string> | null): Result<LockKey[] | undefined> | null =>
  reply && { ...reply, body: givenList(lockKey)(parseJson(reply.body)) };

const fromTuya = <T>(answer: Promise<{ list?: unknown }>, item: Shape<T>): Reply<T[] | undefined> =>
  from(answer).pipe(
    timeout(PLATFORM_PATIENCE_MS),
    map(({ list }) => ({ code: 200, body: givenList(item)(list) })),
  );

/** In the order in which the first key of each user comes. */
function usersOf(keys: LockKey[]): LockUser[] {
  const users = new Map<string, LockKey[]>();
  for (const key of keys) {
    if (!key.lockUserName || key.lockUserName === NOBODY) continue;
    users.set(key.lockUserName, [...(users.get(key.lockUserName) ?? []), key]);
  }
  return [...users].map(([lockUserName, children]) => ({
    id: children[0].id ?? '',
    lockUserName,
    children,
    ...ofUser(children),
  }));
}

const ofUser = (keys: LockKey[]) => ({
  passwords: keys.filter(isOf('password')),
  fingers: keys.filter(isOf('finger_print')),
  cards: keys.filter(isOf('room_card')),
  faceIds: keys.filter(isOf('face_id')),
  hands: keys.filter(isOf('hand')),
});

const ofLock = (keys: LockKey[]): LockKeySet => ({
  passwordKeys: keys.filter(isOf('password')),
  fingerPrintKeys: keys.filter(isOf('finger_print')),
  roomCardKeys: keys.filter(isOf('room_card')),
  faceIdKeys: keys.filter(isOf('face_id')),
  handKeys: keys.filter(isOf('hand')),
});

const isOf = (kind: LockKeyKind) => (key: LockKey) => kindOfKey(key) === kind;
