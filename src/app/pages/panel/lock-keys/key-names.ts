/*
 * Names the keys of a lock and groups a user's keys by kind. A key goes by its alias, or else by
 * its kind and address.
 */
import { KEY_KINDS, NOBODY, isKeyKind } from '../../../service/device/lock-key-kinds';
import type { LockKey, LockKeyKind, LockUser } from '../../../service/model/lock';
import type { Texts } from '../../../service/text.service';

export const UNASSIGNED = 'device.lock_panel.unbound_user';

/** The kind that an address names. */
export const asKind = (word: string): LockKeyKind => (isKeyKind(word) ? word : 'password');

/**
 * A missing or empty name means the same as the placeholder `NOBODY`.
 */
export const isNobodys = ({ lockUserName }: LockKey) => !lockUserName || lockUserName === NOBODY;

/** "Fingerprint 3" */
export const keyNumber = ({ addr = '' }: LockKey, kind: LockKeyKind, texts: Texts): string =>
  texts.get(KEY_KINDS[kind].name) + addr;

/**
 * An empty alias counts as none, so the key '2' then reads "Fingerprint 2".
 */
export const keyName = (key: LockKey, kind: LockKeyKind, texts: Texts): string =>
  key.alias || keyNumber(key, kind, texts);

/** A user's keys, in the order in which the kinds are shown. */
export const keysByKind = (user: LockUser): [LockKeyKind, LockKey[]][] => [
  ['finger_print', user.fingers],
  ['password', user.passwords],
  ['room_card', user.cards],
  ['face_id', user.faceIds],
  ['hand', user.hands ?? []],
];
