/*
 * Turns the raw events of a lock into the lines of its history. The two shapes read untyped
 * records, so the code after them can rely on strings and lists being there. `lockAlarm` and
 * `tuyaLockAlarm` get a line from the event's codes through `cloudLine` or `tuyaLine`, then add
 * the date and the video or media. The tables lead from codes to names of texts, and `Wording`
 * builds the sentence from those in the user's language. An event without a line stays `undefined`
 * all the way up, so that the caller can drop it.
 */
import type { TuyaMedia } from '../../../platform/tuya';
import { KEY_KINDS, findKeyKind, kindOfKey } from '../../../service/device/lock-key-kinds';
import type { LockKeyKind } from '../../../service/model/lock';
import type { Texts } from '../../../service/text.service';
import { type LanguageRow, languageRow } from '../../../utils/languages';
import { type Shaped, list, number, optional, record, text } from '../../../utils/shape';

/** An event of a lock of the cloud. */
export const cloudEvent = record({
  eventType: text,
  alarmType: text,
  action: text,
  source: text,
  addr: text,
  userName: text,
  /** In UTC. */
  historyTime: text,
  alarmPlaylist: text,
});

/** An event of a lock of the Tuya platform. */
export const tuyaEvent = record({
  logCategory: text,
  logType: text,
  data: text,
  userName: text,
  /** Milliseconds since the epoch, or what a clock in China shows. */
  time: text,
  mediaInfoList: list(record({ mediaUrl: text, mediaKey: text, fileUrl: text, fileKey: text })),
  localOperateRecord: record({
    operClassify: optional(number),
    operType: optional(number),
    operDetail: text,
  }),
});

export type EventFace = 'unlocked' | 'locked' | 'bell' | 'alarm' | 'keyAdded' | 'keyDeleted';

/** A key that has opened the door, and is nobody's. */
export interface UnboundKey {
  kind: LockKeyKind;
  addr: string;
  /** Only locks of the cloud have it. */
  source?: string;
}

/** One line of a lock's history. */
export interface LockEvent {
  face: EventFace;
  title: string;
  content: string;
  /**
   * Left out when the event's time can't be read; the line itself is kept.
   */
  date?: Date;
  /**
   * Set only for an unlocking by a key whose event names no user.
   */
  unbound?: UnboundKey;
  videoUrl?: string;
  media?: TuyaMedia;
}

const WORDS = 'device.lock_panel.';
/**
 * This is compared as well as shown: `cloudLine` and `tuyaLine` recognise a temporary password by
 * this value.
 */
const TEMPORARY = 'device.lock_panel.temp_password_key';
const INSIDE = 'device.lock_panel.internel_btn';

/** What opens a door and is no key: by the cloud's `source`, or the platform's `logType`. */
const OTHER_WAYS = rows([
  [TEMPORARY, ['32', '3', 'unlock_offline_pd', 'unlock_temporary']],
  ['device.lock_panel.remote_key', ['6', '7']],
  ['device.lock_panel.phone_remote', ['unlock_phone_remote', 'remote_unlock']],
  [INSIDE, ['255', 'open_inside']],
]);

/** The name of a title, and with "_content" of its sentence. */
const BELL = 'doorbell_alerm';

/** By `alarmType`. */
const CLOUD_ALARMS = rows([
  [BELL, ['6']],
  ['anti_pry_alerm', ['1', '2']],
  ['system_frozen_alarm', ['4']],
  ['not_closed_alarm', ['5']],
  ['left_unlocked_alarm', ['12']],
  ['fingerprint_error_alarm', ['13']],
  ['stay_alarm', ['14']],
  ['low_battery_alarm', ['0']],
]);

/** By `data`. */
const TUYA_ALARMS = rows([
  ['system_frozen_alarm', ['lock_password', 'lock_finger', 'lock_palm', 'lock_card', 'lock_face']],
  ['system_frozen_alarm', ['wrong_finger', 'wrong_password', 'wrong_card', 'wrong_face']],
  ['system_frozen_alarm', ['lock_finger_weins', '2', '3', '4', '25']],
  ['low_battery_alarm', ['low_battery', 'power_off', '4104']],
  ['not_closed_alarm', ['unclosed_time']],
  ['left_unlocked_alarm', ['tongue_bad', 'tongue_not_out']],
  ['anti_pry_alerm', ['pry', '0']],
  ['stay_alarm', ['stay_alarm', '19']],
]);

/** A longer one is an id of the platform's. */
const LONGEST_NAME = 10;

/** Nothing for an event that the history leaves out. */
export function lockAlarm(event: Shaped<typeof cloudEvent>, texts: Texts): LockEvent | undefined {
  const line = cloudLine(event, new Wording(texts));
  const videoUrl = /^https?:\/\//.test(event.alarmPlaylist) ? event.alarmPlaylist : undefined;
  return line && { ...line, date: dateOf(event.historyTime, 0), videoUrl };
}

export function tuyaLockAlarm(
  event: Shaped<typeof tuyaEvent>,
  texts: Texts,
): LockEvent | undefined {
  const line = tuyaLine(event, new Wording(texts));
  const { time, mediaInfoList } = event;
  // Digits alone are milliseconds. Anything else is read as China's clock, eight hours ahead of
  // UTC; an empty time ends up as no date.
  const date = /^\d+$/.test(time) ? new Date(Number(time)) : dateOf(time, 8);
  // The list may be empty, and `mediaOf` then gets `undefined`.
  return line && { ...line, date, media: mediaOf(mediaInfoList[0]) };
}

function cloudLine(event: Shaped<typeof cloudEvent>, say: Wording): LockEvent | undefined {
  const { eventType, alarmType, source, addr, userName } = event;
  const kind = kindOfKey({ source });
  switch (eventType) {
    case '1':
      // An unknown source such as '77' finds no phrase here, which leaves the bare "unlocked the
      // door".
      if (!kind) return say.unlocked(userName, OTHER_WAYS.get(source));
      return {
        ...say.unlocked(userName, KEY_KINDS[kind].phrase, addr),
        unbound: userName ? undefined : { kind, addr, source },
      };
    case '2':
      return say.locked(userName);
    case '3':
    case '4': {
      const isAdded = eventType === '3';
      // This has to come before the look at the source, or a password that was refused as a
      // duplicate would be told as added.
      if (isAdded && alarmType === '999') return say.alarm('add_temp_pdw_repeat_alarm');
      // A temporary password is told without its address: source '32' with addr '4' reads "Add
      // temporary password key".
      if (OTHER_WAYS.get(source) === TEMPORARY) return say.keyChanged(isAdded, TEMPORARY, '');
      // A source of no known kind still gives a line, with the verb and the address alone. Without
      // a source there is no line.
      return source ? say.keyChanged(isAdded, kind && KEY_KINDS[kind].phrase, addr) : undefined;
    }
    case '7': {
      // Type '7' counts only with action '0'. With another action it is looked up in
      // `CLOUD_ALARMS`, which doesn't have it, so the event is left out.
      const isDisarmed = alarmType === '7' && event.action === '0';
      return say.alarm(isDisarmed ? 'security_delete_alarm' : CLOUD_ALARMS.get(alarmType));
    }
    case '8':
      return source === '255' && addr === '65535'
        ? say.alarm('unauthorized_unlock_alarm')
        : undefined;
    default:
      return undefined;
  }
}

function tuyaLine(event: Shaped<typeof tuyaEvent>, say: Wording): LockEvent | undefined {
  const { logType, data, userName } = event;
  // Only the sentence loses a long name. `unbound` below asks for `userName` itself, since an id
  // is an owner too.
  const name = userName.length <= LONGEST_NAME ? userName : '';
  switch (event.logCategory) {
    case 'unlock_record': {
      const kind = findKeyKind((it) => it.logType === logType);
      const way = OTHER_WAYS.get(logType);
      // A name that comes with a temporary password is not shown, while the other ways keep
      // theirs.
      if (!kind) return say.unlocked(way === TEMPORARY ? '' : name, way);
      return {
        ...say.unlocked(name, KEY_KINDS[kind].phrase, data),
        unbound: userName ? undefined : { kind, addr: data },
      };
    }
    case 'close_record':
      // The platform calls a visitor "temporary password".
      return say.locked(name.includes('临时密码') ? '' : name);
    case 'alarm_record':
      if (logType === 'doorbell') return say.alarm(BELL);
      return ['alarm_lock', 'alarm_reminder'].includes(logType)
        ? say.alarm(TUYA_ALARMS.get(data))
        : undefined;
    case 'setting': {
      const { operClassify, operType, operDetail } = event.localOperateRecord;
      // Compared by value, because 0 stands for "added" here and would fail a plain truth test.
      // The `break` leads to the `undefined` at the end.
      if (logType !== 'lock_local_record' || (operClassify !== 0 && operClassify !== 1)) break;
      const kind = findKeyKind((it) => it.operType === operType);
      return say.keyChanged(operClassify === 0, kind && KEY_KINDS[kind].phrase, operDetail);
    }
  }
  return undefined;
}

/** The sentences of the history. A `phrase` is the key of a text. */
class Wording {
  private readonly language: LanguageRow;

  constructor(private readonly texts: Texts) {
    this.language = languageRow(texts.language);
  }

  /**
   * Without a phrase the address is dropped as well, for it would number nothing.
   */
  unlocked(name: string, phrase?: string, addr = ''): LockEvent {
    const did = this.word('unlock_alerm_content');
    const how = phrase ? this.join(this.word('through'), this.texts.get(phrase), addr) : '';
    // English tells the deed first, "Tom unlocked the door through …", and Chinese last,
    // "Tom通过指纹钥匙3开锁".
    const { isVerbLast } = this.language;
    const content = this.join(name, ...(isVerbLast ? [how, did] : [did, how]));
    return { face: 'unlocked', title: this.word('unlock_alerm'), content };
  }

  locked(name: string): LockEvent {
    const content = this.join(name, this.word('lock_alerm_content'));
    return { face: 'locked', title: this.word('lock_alerm'), content };
  }

  keyChanged(isAdded: boolean, phrase: string | undefined, addr: string): LockEvent {
    const did = isAdded ? 'add' : 'delete';
    return {
      face: isAdded ? 'keyAdded' : 'keyDeleted',
      title: this.word(`${did}_key_alerm`),
      content: this.join(this.word(did), phrase ? this.texts.get(phrase) : '', addr),
    };
  }

  /**
   * Takes the result of a table lookup as it comes, so a code that no table knows gives no line.
   */
  alarm(name?: string): LockEvent | undefined {
    if (!name) return undefined;
    const face = name === BELL ? 'bell' : 'alarm';
    return { face, title: this.word(name), content: this.word(`${name}_content`) };
  }

  private word(name: string): string {
    return this.texts.get(WORDS + name);
  }

  /**
   * Empty parts are removed before joining; otherwise a missing name would leave a gap at the
   * start of the sentence.
   */
  private join(...parts: string[]): string {
    return parts.filter(Boolean).join(this.language.gap);
  }
}

/**
 * One of the two addresses is enough. A key is passed on only together with its own address.
 */
function mediaOf(first?: TuyaMedia): TuyaMedia | undefined {
  if (!first?.mediaUrl && !first?.fileUrl) return undefined;
  const { mediaUrl, fileUrl } = first;
  return {
    mediaUrl,
    mediaKey: mediaUrl && first.mediaKey,
    fileUrl,
    fileKey: fileUrl && first.fileKey,
  };
}

/** @param zone of the clock that has shown it, in hours east of UTC */
function dateOf(shown: string, zone: number): Date | undefined {
  // `parseFloat` ignores the index that `map` passes as second argument, where `parseInt` would
  // take it for the base. It also stops at a trailing letter, so '09Z' is 9.
  const [year, month, day, hour, minute, second] = shown.split(/[-: /T]/).map(parseFloat);
  // `Date.UTC` counts months from 0 and carries an hour below 0 into the day before: 7 - 8 = -1
  // becomes 23 o'clock. A missing part is NaN and makes the whole time NaN.
  const time = Date.UTC(year, month - 1, day, hour - zone, minute, second);
  return Number.isNaN(time) ? undefined : new Date(time);
}

/**
 * Turns the rows round so that a code finds its value: '6' and '7' both find the remote key. If a
 * code stood in two rows, the later one would win. In a `Map`, inherited names such as
 * 'constructor' match nothing.
 */
function rows(table: [value: string, codes: string[]][]): ReadonlyMap<string, string> {
  return new Map(table.flatMap(([value, codes]) => codes.map((code) => [code, value] as const)));
}
