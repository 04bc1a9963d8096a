/*
 * Serves everything about door locks: users, keys, temporary passwords, notifications, duress
 * alarms, the log and unlocking from afar. Keys live in the home's lockKeys, the rest in
 * lockSettings, both by serial number. keysOf and settingsOf create a lock's entry on first use
 * and return the stored object, which the handlers change in place. Users have no list of their
 * own: one exists as long as some key entry bears the name.
 */
import { randomInt } from 'node:crypto';
import type { DoorEvent } from '../../home/door-lock.ts';
import type { LockKeyRecord } from '../../home/records.ts';
import { newThing } from '../../home/new-thing.ts';
import { CLIP } from '../../video/clips.ts';
import type { Call, Routes } from '../call.ts';
import { page, pastEvents } from '../history.ts';
import { kept } from '../kept.ts';
import { Refusal } from '../refusal.ts';

/**
 * Tied to a key by keyId. The source is copied from the key, so that the target can still be
 * described when the key has gone.
 */
interface DuressTarget {
  keyId: string;
  source: string;
  name: string;
  address: string;
  phone: string;
}

/** What the cloud keeps of a lock beside its keys. */
interface LockSettings {
  notify: Record<string, string>;
  duressAlarmEnable: boolean;
  duressAlarmTargets: DuressTarget[];
  temporaryKeys: {
    id: string;
    /** As it was uploaded; no list tells it. */
    code: string;
    alias_temp_pwd: string;
    end_time: string;
    temporaryKeyStatus: number;
  }[];
}

/**
 * One object per household; settingsOf fills in a lock's settings when they are first asked for.
 */
const lockSettings = kept(() => ({}) as Record<string, LockSettings>);

/** Keys of nobody belong to this user, whose name no person may have. */
const NOBODY = 'others';

const USERS = 'lock-management/lockuser-service';
const KEYS = 'lock-management/lock-user-key-service';
const TEMPORARY = 'lock-management/lock-temporarykey-service';
const NOTIFY = 'lock-management/notify-setting-service';
const DURESS = 'lock-management/duress-alarm-service';

export const lockRoutes: Routes = {
  [`GET ${USERS}`]: (call) => JSON.stringify(keysOf(call)),

  [`POST ${USERS}`]: (call) => {
    const keys = keysOf(call);
    const lockUserName = call.text('lockUserName');
    const taken = keys.some((key) => key.lockUserName === lockUserName);
    if (taken || lockUserName === NOBODY) throw new Refusal(1311);
    // Somebody without a key is listed by an entry that is no key.
    const user = { id: newId(), lockUserName, source: '', addr: 0 };
    keys.push(user);
    return { id: user.id, lockUserName };
  },

  [`PUT ${USERS}`]: (call) => {
    const keys = keysOf(call);
    const lockUserName = call.text('lockUserName_new');
    // The new name must be free on this lock; giving a user the name they already have is refused
    // too.
    if (keys.some((key) => key.lockUserName === lockUserName)) throw new Refusal(1311);
    // Renames each entry of the user, the one without a key included. An unknown user changes
    // nothing.
    for (const key of keysOfUser(keys, call.text('lockUserName'))) key.lockUserName = lockUserName;
  },

  // The request names no lock: the user goes from all of the home's.
  [`DELETE ${USERS}`]: (call) => {
    const { lockKeys } = call.household.home;
    for (const [serial, keys] of Object.entries(lockKeys)) {
      // Real keys still open the door, so they pass to nobody. The entry without a source only
      // stood for the user and is dropped by the next line.
      for (const key of keysOfUser(keys, call.text('lockUserName'))) key.lockUserName = NOBODY;
      lockKeys[serial] = keys.filter((key) => key.source || key.lockUserName !== NOBODY);
    }
  },

  // Leaves out the entries that only stand for a user without keys.
  [`GET ${KEYS}`]: (call) => JSON.stringify(keysOf(call).filter((key) => key.source)),

  [`POST ${KEYS}`]: (call) => {
    keyOf(call).alias = call.text('alias');
  },

  [`PUT ${KEYS}`]: (call) => {
    const key = keyOf(call);
    const to = call.text('dest_lockUserName');
    // Another phone may have moved the key, or deleted the user.
    if (key.lockUserName !== call.text('source_lockUserName')) throw new Refusal(400);
    // A user without any entry doesn't exist. Nobody is exempt, as there may be no such entry yet.
    if (to !== NOBODY && !keysOfUser(keysOf(call), to).length) throw new Refusal(400);
    key.lockUserName = to;
  },

  [`GET ${TEMPORARY}`]: (call) =>
    settingsOf(call).temporaryKeys.map((key) => {
      // A lock that has woken up has fetched what waited for it.
      if (isAwake(call)) key.temporaryKeyStatus = 1;
      // Copied field by field, so that the code stays out of the list.
      const { id, alias_temp_pwd, end_time, temporaryKeyStatus } = key;
      return { id, alias_temp_pwd, end_time, temporaryKeyStatus };
    }),

  [`POST ${TEMPORARY}`]: (call) => {
    // The request gives minutes: 15 puts the end 900,000 milliseconds from now.
    const end = new Date(Date.now() + call.number('expirationTime') * 60_000);
    const key = {
      id: newId(),
      code: call.text('tempPassword'),
      alias_temp_pwd: call.text('aliasTempPassword'),
      end_time: utcText(end),
      temporaryKeyStatus: Number(isAwake(call)),
    };
    // A sleeping lock can't refuse yet, so its key is stored with status 0. The check comes before
    // the push, or the new code would clash with itself.
    const error = isAwake(call) ? refusalOfCode(call, key.code) : 0;
    if (!error) settingsOf(call).temporaryKeys.push(key);
    const answer = { serial: call.text('serialNo'), topic: 'key/app/add/rsp', list: {}, error };
    if (isAwake(call)) call.household.home.tell(answer);
    // The id is returned even for a refused code; the refusal travels in the error field of the
    // message above.
    return { id: key.id };
  },

  [`DELETE ${TEMPORARY}`]: (call) => {
    const homes = call.cloud.households.of(call.account);
    // The request is matched by id alone, across the locks of all homes of the account.
    for (const lock of homes.flatMap((household) => Object.values(lockSettings(household)))) {
      lock.temporaryKeys = lock.temporaryKeys.filter(({ id }) => id !== call.text('id'));
    }
  },

  [`GET ${NOTIFY}`]: (call) => settingsOf(call).notify,

  [`POST ${NOTIFY}`]: (call) => {
    const { notify } = settingsOf(call);
    // Goes by the kinds already stored, so a request can't add others.
    for (const kind of Object.keys(notify)) notify[kind] = call.text(kind);
  },

  'GET lock-management/lock-log-service': (call) => {
    const from = Date.parse(`${call.text('startTime')}Z`);
    const to = Date.parse(`${call.text('endTime')}Z`);
    // Put as a negation because an unreadable bound is NaN: both comparisons are then false, and
    // that side stays open.
    const events = lockEvents(call).filter(({ time }) => !(time < from || time > to));
    // A page size of 0 or NaN falls back to 20. An empty queryToken leaves lastEvaluatedKey out of
    // the answer.
    const { result, queryToken } = page(events, startOf(call), call.number('pageSize') || 20);
    return JSON.stringify({
      payload: result.map(({ event }) => event),
      ...(queryToken && { lastEvaluatedKey: { start: queryToken } }),
    });
  },

  [`GET ${DURESS}`]: (call) => duressOf(call),

  [`PUT ${DURESS}`]: (call) => {
    settingsOf(call).duressAlarmEnable = call.flag('enable');
    return duressOf(call);
  },

  [`POST ${DURESS}`]: (call) => {
    const key = keysOf(call).find(({ id }) => id === call.text('keyId'));
    if (!key) throw new Refusal(400);
    settingsOf(call).duressAlarmTargets.push({
      keyId: key.id,
      source: key.source,
      name: call.text('name'),
      address: call.text('address'),
      phone: call.text('phone'),
    });
  },

  [`DELETE ${DURESS}`]: (call) => {
    const settings = settingsOf(call);
    settings.duressAlarmTargets = settings.duressAlarmTargets.filter(
      ({ keyId }) => keyId !== call.text('keyId'),
    );
  },

  [`PATCH ${DURESS}`]: (call) => {
    // Writes back only the targets whose key still exists, which forgets the invalid ones.
    settingsOf(call).duressAlarmTargets = duressOf(call).duressAlarmTargets;
  },

  'POST lock-management/lock-ctrl-service': (call) => {
    const door = call.household.home.door(call.text('serialNo'));
    if (!door) throw new Refusal(400);
    door.unlockRemotely();
  },

  'POST lock-management/ipc-lock-service': (call) => {
    const id = call.text('deviceId');
    const thing = newThing(id, 'Lock_K591');
    Object.assign(thing.lock!, { iotId: call.text('iotId') });
    call.household.home.addThing(id, thing);
  },

  'DELETE lock-management/lockuninstall-service': (call) => {
    const { home } = call.household;
    // Without this check the request could remove a device that is no lock.
    if (!home.things[call.text('serialNo')]?.lock) throw new Refusal(400);
    home.removeDevice(call.text('serialNo'));
  },
};

function isAwake(call: Call): boolean {
  const { home } = call.household;
  // A lock unknown to the home counts as awake, since only an alive of 0 means asleep. The silent
  // fault makes every lock seem asleep.
  return home.device(call.text('serialNo'))?.alive !== 0 && !home.faults.silent;
}

/** A lock takes no code twice (259), and no more than five (274). */
function refusalOfCode(call: Call, code: string): number {
  // Texts of this fixed form sort in order of time, so comparing them as strings is enough.
  // Expired keys no longer count.
  const now = utcText(new Date());
  const valid = settingsOf(call).temporaryKeys.filter(({ end_time }) => end_time > now);
  // Tested before the number of keys: a repeated code gives 259 even when five are valid.
  if (valid.some((key) => key.code === code)) return 259;
  return valid.length < 5 ? 0 : 274;
}

function keysOf(call: Call): LockKeyRecord[] {
  // The new list is stored as well as returned, so a push by the caller is kept.
  return (call.household.home.lockKeys[call.text('serialNo')] ??= []);
}

function keyOf(call: Call): LockKeyRecord {
  // addr alone doesn't name a key; the source has to match too.
  const key = keysOf(call).find(
    ({ addr, source }) => addr === call.number('addr') && source === call.text('source'),
  );
  if (!key) throw new Refusal(400);
  return key;
}

function keysOfUser(keys: LockKeyRecord[], lockUserName: string): LockKeyRecord[] {
  // The list is new but the records are the stored ones: renaming through it works, pushing to it
  // doesn't.
  return keys.filter((key) => key.lockUserName === lockUserName);
}

function settingsOf(call: Call): LockSettings {
  return (lockSettings(call.household)[call.text('serialNo')] ??= {
    notify: {
      notify_open_door_status: 'open',
      notify_door_bell_status: 'open',
      notify_alert_status: 'open',
    },
    duressAlarmEnable: false,
    duressAlarmTargets: [],
    temporaryKeys: [],
  });
}

/** A duress key that has gone from the lock is told apart until the app has it forgotten. */
function duressOf(call: Call): Record<string, unknown> & { duressAlarmTargets: DuressTarget[] } {
  const { duressAlarmEnable, duressAlarmTargets } = settingsOf(call);
  const ids = keysOf(call).map(({ id }) => id);
  // Targets are sorted by the lock's present keys each time, so a deleted key moves its target to
  // the invalid ones without any step at deletion.
  return {
    duressAlarmEnable,
    duressAlarmTargets: duressAlarmTargets.filter(({ keyId }) => ids.includes(keyId)),
    duressAlarmInvalidTargets: duressAlarmTargets.filter(({ keyId }) => !ids.includes(keyId)),
  };
}

/** Where the page before this one ended: JSON text, which some callers encode once more. */
function startOf(call: Call): string {
  const text = call.text('lastEvaluatedKey');
  // Decoding text that isn't encoded leaves it alone as long as it has no percent sign. No text at
  // all means the first page.
  return text ? String((JSON.parse(decodeURIComponent(text)) as { start: string }).start) : '';
}

/** What has happened at the door, after a past of unlockings by the lock's keys, rings and alarms. */
function lockEvents(call: Call): { time: number; event: object }[] {
  const door = call.household.home.door(call.text('serialNo'));
  const used = keysOf(call).filter(({ source }) => source);
  const past = pastEvents(call.text('serialNo'), 5, 450).flatMap(({ time, dice }): DoorEvent[] => {
    if (dice > 0.85) {
      // Above 0.97 the alarm is of type 14, from there down to 0.85 of type 6.
      const alarmType = dice > 0.97 ? '14' : '6';
      return [{ time, event: { eventType: '7', alarmType }, hasClip: !!door?.camera }];
    }
    // There is one more slot than there are keys, for an unlocking by none of them. With three
    // keys, a dice of 0.425 picks index 2, while 0.7 gives index 3, which is past the end.
    const key = used.at(Math.floor((dice / 0.85) * (used.length + 1)));
    const userName = key && key.lockUserName !== NOBODY ? key.lockUserName : '';
    const unlocked = { source: key?.source ?? '255', addr: String(key?.addr ?? ''), userName };
    // The later event, 20 seconds on, comes first to keep the newest on top.
    return [
      { time: time + 20_000, event: { eventType: '2' } },
      { time, event: { eventType: '1', ...unlocked } },
    ];
  });
  // The event is spread last, so its own userName replaces the empty default.
  return [...(door?.events ?? []), ...past].map(({ time, event, hasClip }) => ({
    time,
    event: {
      historyTime: utcText(new Date(time)),
      alarmPlaylist: hasClip ? call.origin + CLIP : '',
      userName: '',
      ...event,
    },
  }));
}

function utcText(date: Date): string {
  return date.toISOString().slice(0, 19).replace('T', ' ');
}

function newId(): string {
  // The upper bound is exclusive, so the id always has ten digits.
  return String(randomInt(1e9, 1e10));
}
