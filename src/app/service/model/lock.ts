import { list, optional, record, type Shaped, text } from '../../utils/shape';

/** One key of a lock. Locks kept by the cloud say its kind in `source`, those of the Tuya platform in `opmode`. */
export const lockKey = record({
  id: optional(text),
  /** "others" for keys that belong to nobody. */
  lockUserName: text,
  source: optional(text),
  opmode: optional(text),
  /** The key's slot on the lock. */
  addr: optional(text),
  unlockId: optional(text),
  alias: optional(text),
  flag_admin: optional(text),
});
export type LockKey = Shaped<typeof lockKey>;

/** A user of a lock as the Tuya platform lists it. */
export const tuyaLockMember = record({ id: text, lockUserName: text, keys: list(lockKey) });

export interface LockUser {
  id: string;
  lockUserName: string;
  fingers: LockKey[];
  passwords: LockKey[];
  cards: LockKey[];
  faceIds: LockKey[];
  /** Palms; only locks of the Tuya platform read them. */
  hands?: LockKey[];
  /** All keys of the user, whatever their kind; for the Tuya platform they are in `keys`. */
  children?: LockKey[];
  keys?: LockKey[];
}

/** The keys of a lock by kind, whoever they belong to. */
export interface LockKeySet {
  passwordKeys: LockKey[];
  fingerPrintKeys: LockKey[];
  roomCardKeys: LockKey[];
  faceIdKeys: LockKey[];
  handKeys?: LockKey[];
}

export type LockKeyKind = 'password' | 'finger_print' | 'room_card' | 'face_id' | 'hand';
