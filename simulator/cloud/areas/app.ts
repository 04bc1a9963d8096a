/*
 * Answers the app's requests for updates, stored settings, widgets and the histories of alarms and
 * sensors. Settings and widgets are kept on the account and replaced as a whole by each write. The
 * histories put recorded events before entries made from pastEvents, and page cuts the joined list
 * by the query token.
 */
import type { Routes } from '../call.ts';
import { Bare } from '../call.ts';
import { page, pastEvents } from '../history.ts';
import { Refusal } from '../refusal.ts';

/** The app in the stores. Older ones may update; those below the oldest have to. */
const RELEASE = { newest: '1.0.0-1', oldest: '0.9.0-0' };
const LEGAL_TEXTS = '1.0.0';

const SENSOR = /Sensor|Detector/;
/** What doesn't go off every day. */
const SELDOM = /Smoke|Gas|Water|Sos|Alarm/;

export const appRoutes: Routes = {
  'POST app-management/upgrade-service': (call) => {
    const version = call.text('version');
    if (call.text('type') === 'APP') {
      // With the releases above, 1.0.0-1 is told LATEST, 0.9.5-0 is offered an optional update and
      // 0.8.9-3 a required one.
      if (!isOlder(version, RELEASE.newest))
        return { version: 'LATEST', url: '', required: 'optional' };
      return {
        version: RELEASE.newest,
        url: `${call.origin}/downloads/corvant-${RELEASE.newest}.apk`,
        required: isOlder(version, RELEASE.oldest) ? 'required' : 'optional',
      };
    }
    const name = call.text('type').toLowerCase();
    return ['en', 'zh'].map((os) => ({
      version: isOlder(version, LEGAL_TEXTS) ? LEGAL_TEXTS : 'LATEST',
      os,
      url: `${call.origin}/downloads/${name}-${os}.html`,
    }));
  },

  'GET app-management/raw-data-service': (call) => ({ info: call.account.settings }),

  'POST app-management/raw-data-service': (call) => {
    const { info } = call.params;
    // typeof gives 'object' for null and for lists as well, so both are ruled out separately.
    if (typeof info !== 'object' || !info || Array.isArray(info)) throw new Refusal(400);
    call.account.settings = info;
  },

  'GET app-management/widgets/config': (call) => {
    const { widgets } = call.account;
    // An account without widgets gets an empty list, not an empty object.
    return new Bare(Object.keys(widgets).length ? widgets : []);
  },

  'POST app-management/widgets/config': (call) => {
    call.account.widgets = call.params;
    return new Bare(undefined);
  },

  'GET app-management/user-message-service': (call) => {
    const { userName, nickName, telephone } = call.account;
    return { userName, nickName, telephone };
  },

  // When the home's alarm went off, and how it was stopped each time.
  'GET app-management/security-history-service': (call) => {
    const serialNo = call.text('serialNo');
    const { home } = call.household;
    const sensors = home.rooms.flatMap((room) =>
      room.deviceIds
        .filter((id) => SENSOR.test(home.device(id)?.type ?? ''))
        .map((id) => ({ id, trigger: `${room.roomName[0]}-${room.deviceNames[id]}` })),
    );
    // Without a sensor there is nothing that could have set off an alarm, so the past stays empty.
    const alarms = sensors.length ? pastEvents(serialNo, 24 * 4, 30) : [];
    // The end of an alarm, 95 seconds after its start, is listed first because the newest entry
    // leads. A dice of 0.6 gives reason 2 and, among five sensors, the one at index 3.
    const entries = alarms.flatMap(({ time, dice }) => [
      { timeStamp: Math.floor(time / 1000) + 95, alarm: 0, reason: Math.floor(dice * 4) },
      {
        timeStamp: Math.floor(time / 1000),
        alarm: 1,
        ...sensors[Math.floor(dice * sensors.length)],
      },
    ]);
    return page([...home.guard.log, ...entries], call.text('queryToken'));
  },

  'GET app-management/pir-history-service': (call) => {
    const id = call.text('device');
    // Looks through all homes of the account; a device found in none of them gets an empty
    // history.
    const home = call.cloud.households.of(call.account).find(({ home }) => home.device(id))?.home;
    const [everyHours, count] = SELDOM.test(home?.device(id)?.type ?? '') ? [24 * 40, 2] : [3, 60];
    // The sensor goes quiet after one to nine minutes: a dice of 0.5 makes it five.
    const past = pastEvents(id, everyHours, count).flatMap(({ time, dice }) => [
      { time: time + 60_000 * (1 + Math.floor(dice * 9)), firstAlarm: 0, secondAlarm: 0 },
      { time, firstAlarm: 1, secondAlarm: 0 },
    ]);
    const events = home ? [...(home.sensorRecords[id] ?? []), ...past] : [];
    return page(events, call.text('queryToken'));
  },

  'GET app-management/recommendation-service': () => [],
};

/** Compares "2.3.0-45" number by number. */
function isOlder(version: string, than: string): boolean {
  // The first number that differs decides, and missing ones count as 0: "1.0.0" is older than
  // "1.0.0-1". Equal versions find no difference and are not older.
  const [one, other] = [version, than].map((text) => text.split(/[.-]/).map(Number));
  const at = other.findIndex((number, index) => number !== (one[index] ?? 0));
  return at >= 0 && (one[at] ?? 0) < other[at];
}
