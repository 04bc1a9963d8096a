/*
 * Turns a lock and a kind of key into the translated title, tip and steps of the guide. faceOf()
 * sorts the lock into a face, which chooses the wording and is handed on for the picture; the
 * key's name is set into the middle of tip and steps.
 */
import { KEY_KINDS } from '../../../service/device/lock-key-kinds';
import { isK251Lock, isK481Lock, isM133Lock, isTuyaLock } from '../../../service/device/type-lists';
import type { DeviceRecord } from '../../../service/model/device';
import type { LockKeyKind } from '../../../service/model/lock';
import type { Texts } from '../../../service/text.service';
import { joinWords } from '../../../utils/languages';
import type { LockFace } from './lock-picture.component';

/** What the page calls itself, and how it tells to add a key at the lock. */
export function guideFor(lock: DeviceRecord, kind: LockKeyKind, texts: Texts) {
  const say = (key: string) => texts.get(`device.lock_panel.${key}`);
  const name = kind === 'room_card' ? say('proximity_card') : texts.get(KEY_KINDS[kind].name);
  const around = (before: string, after: string) => joinWords(texts, say(before), name, say(after));
  const face = faceOf(lock);
  // A video lock or one without a face leaves this false, and content becomes an empty string.
  const steps = face === 'older' ? 'add_key_content1' : face === 'keypad' && 'add_key_content2';
  return {
    title: joinWords(texts, say('add'), name),
    tip: around(face === 'video' ? 'add_K481_key_tip1' : 'add_key_tip1', 'add_key_tip2'),
    content: steps ? around(steps, 'add_key_content3') : '',
    face,
  };
}

/**
 * The first match wins, and undefined means that there is no picture to choose.
 */
function faceOf(lock: DeviceRecord): LockFace | undefined {
  if (isK481Lock(lock)) return 'video';
  if (isK251Lock(lock) || isTuyaLock(lock.type)) return 'keypad';
  return isM133Lock(lock) ? 'older' : undefined;
}
