import type { LockKeyKind, LockKeySet } from '../model/lock';

export interface KeyKind {
  /** What the cloud calls it; the first is an ordinary key, the second an administrator's. */
  source: readonly string[];
  /** What the Tuya platform calls it. */
  opmode: string;
  /** What the M137 calls it when it is given to a user, where that differs. */
  opmodeOfM137?: string;
  /** The platform's log: the door was opened with it, and it was added or deleted on the lock. */
  logType: string;
  operType: number;
  /** Its list among the keys of a lock. */
  ofLock: keyof LockKeySet;
  /** Text keys: its name, and what a sentence calls it. */
  name: string;
  phrase: string;
  /** Its icon. */
  picture: string;
}

/** The kinds of keys, in the order in which they are shown. */
export const KEY_KINDS: Record<LockKeyKind, KeyKind> = {
  finger_print: {
    source: ['8', '33'],
    opmode: '63',
    opmodeOfM137: '1',
    logType: 'unlock_fingerprint',
    operType: 0,
    ofLock: 'fingerPrintKeys',
    name: 'device.lock_panel.finger_print',
    phrase: 'device.lock_panel.finger_print_key',
    picture: 'fingerprint',
  },
  password: {
    source: ['1', '2'],
    opmode: '61',
    opmodeOfM137: '2',
    logType: 'unlock_password',
    operType: 1,
    ofLock: 'passwordKeys',
    name: 'device.lock_panel.password',
    phrase: 'device.lock_panel.password_key',
    picture: 'keypad',
  },
  room_card: {
    source: ['5', '4'],
    opmode: '64',
    opmodeOfM137: '5',
    logType: 'unlock_card',
    operType: 2,
    ofLock: 'roomCardKeys',
    name: 'device.lock_panel.room_card',
    phrase: 'device.lock_panel.room_card_key',
    picture: 'key-card',
  },
  face_id: {
    source: ['34', '35'],
    opmode: '65',
    logType: 'unlock_face',
    operType: 3,
    ofLock: 'faceIdKeys',
    name: 'device.lock_panel.face_id',
    phrase: 'device.lock_panel.face_id_key',
    picture: 'face',
  },
  hand: {
    source: [],
    opmode: '66',
    logType: 'unlock_hand',
    operType: 6,
    ofLock: 'handKeys',
    name: 'device.lock_panel.hand',
    phrase: 'device.lock_panel.hand_key',
    picture: 'palm',
  },
};

/** The name under which the cloud lists the keys of nobody. */
export const NOBODY = 'others';

export const isKeyKind = (word: string): word is LockKeyKind => Object.hasOwn(KEY_KINDS, word);

export const findKeyKind = (test: (kind: KeyKind) => boolean): LockKeyKind | undefined =>
  (Object.keys(KEY_KINDS) as LockKeyKind[]).find((kind) => test(KEY_KINDS[kind]));

/** Temporary passwords, remote opening and the inside button are of no kind. */
export const kindOfKey = ({ source = '', opmode }: { source?: string; opmode?: string }) =>
  findKeyKind((kind) => kind.opmode === opmode || kind.source.includes(source));
