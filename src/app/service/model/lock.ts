/** One key of a lock. Locks kept by the cloud say its kind in `source`, those of the Tuya platform in `opmode`. */
export interface LockKey {
  id?: string;
  /** "others" for keys that belong to nobody. */
  lockUserName: string;
  source?: string;
  opmode?: string;
  /** The key's slot on the lock. */
  addr?: string;
  unlockId?: string;
  alias?: string;
  flag_admin?: string | number;
}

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
