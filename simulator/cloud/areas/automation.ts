/*
 * Serves a home's scenes and automations, the keys that start them, and its security ranges and
 * timers. Scene requests go straight to the home, whose false answer becomes a refusal. Most
 * security changes first pass through reached, so that nothing is altered while the gateway can't
 * take it; then the stored record is changed, and only after that is the guard told.
 */
import type { SceneRecord } from '../../home/records.ts';
import type { Call, Routes } from '../call.ts';
import { Refusal } from '../refusal.ts';
import { alarmOf } from './room.ts';

/**
 * Only the fields named in these two lists get from a request into a scene; homeId and the like
 * are left out.
 */
const SCENE_FIELDS = ['sceneType', 'sceneName', 'icon', 'enable', 'action'] as const;
const AUTOMATION_FIELDS = ['trigger', 'validTime', 'logic'] as const;

const SCENES = 'automation-management/automation-management-service';
const SECURITY = 'automation-management/security-service';

export const automationRoutes: Routes = {
  [`GET ${SCENES}`]: (call) => call.household.home.scenes,

  [`POST ${SCENES}`]: (call) => ({ id: call.household.home.addScene(sceneFrom(call)).id }),

  [`PUT ${SCENES}`]: (call) =>
    checked(call.household.home.editScene(call.text('id'), sceneFrom(call))),

  [`DELETE ${SCENES}`]: (call) => checked(call.household.home.deleteScene(call.text('id'))),

  [`PUT ${SCENES}/cfg`]: (call) => {
    const enable = call.number('enable');
    checked(call.household.home.editScene(call.text('id'), { enable }));
  },

  'POST automation-management/scene-execute-service': (call) =>
    checked(call.household.home.runScene(call.text('autoId'))),

  'GET automation-management/scene-button-service': (call) =>
    call.household.home.sceneKeys[call.text('macId')] ?? {},

  'POST automation-management/scene-button-service': (call) => {
    // The first key set on a panel creates its entry; setting the same element again overwrites
    // the scene it starts.
    const keys = (call.household.home.sceneKeys[call.text('macId')] ??= {});
    keys[call.text('element')] = { autoId: call.text('autoId') };
  },

  'DELETE automation-management/scene-button-service': (call) => {
    delete call.household.home.sceneKeys[call.text('macId')]?.[call.text('element')];
  },

  [`GET ${SECURITY}`]: (call) => {
    const { security, guard } = call.household.home;
    // usedFlag is worked out from the guard at each reading and put on copies, so the stored
    // ranges never hold it.
    const range = security.range.map((it) => ({ ...it, usedFlag: guard.isArmed(it.rangeId) }));
    return { ...security, range };
  },

  [`POST ${SECURITY}/enable`]: (call) =>
    reached(call).arm(call.number('enable'), call.number('rangeId')),

  [`POST ${SECURITY}/clear`]: (call) => reached(call).clearAlarm(),

  [`POST ${SECURITY}/action`]: (call) => {
    const { security } = call.household.home;
    const type = call.number('type');
    // Only type 1 has a list of devices; for other types the spread of false adds nothing.
    const action = {
      type,
      enable: Number(call.flag('enable')),
      ...(type === 1 && { serialNoList: call.list('serialNoList') }),
    };
    // One action is kept per type: the old one of this type is dropped and the new one goes to the
    // end.
    security.action = [...security.action.filter((known) => known.type !== type), action];
  },

  [`GET ${SECURITY}/phone`]: (call) => alarmOf(call).duressAlarmTargets,

  [`POST ${SECURITY}/range`]: (call) => {
    const { security, guard } = reached(call);
    // The id is chosen before the push, from the ranges already there.
    const rangeId = nextId(security.range.map((known) => Number(known.rangeId)));
    security.range.push({ rangeId, name: call.text('name'), deviceList: call.list('deviceList') });
    guard.tellRanges();
    return { rangeId };
  },

  [`PUT ${SECURITY}/range`]: (call) => {
    const { security, guard } = reached(call);
    const change = { name: call.text('name'), deviceList: call.list('deviceList') };
    // entry returns the stored object itself, so assigning to it changes the home's list.
    Object.assign(entry(security.range, 'rangeId', call), change);
    guard.tellRanges();
  },

  [`DELETE ${SECURITY}/range`]: (call) => {
    const { security, guard } = reached(call);
    // entry refuses an unknown id, so indexOf can't give -1 here, which would make splice remove
    // the last range.
    security.range.splice(security.range.indexOf(entry(security.range, 'rangeId', call)), 1);
    guard.tellRanges();
  },

  [`POST ${SECURITY}/timer`]: (call) => {
    const { security, guard } = reached(call);
    const timerId = nextId(security.timer.map((known) => Number(known.timerId)));
    security.timer.push({ timerId, ...timerFrom(call) });
    guard.tellTimer(timerId);
    return { timerId };
  },

  [`PUT ${SECURITY}/timer`]: (call) => changeTimer(call, timerFrom(call)),

  [`PUT ${SECURITY}/timer/cfg`]: (call) => changeTimer(call, { enable: call.number('enable') }),

  [`DELETE ${SECURITY}/timer`]: (call) => {
    const { security, guard } = reached(call);
    security.timer.splice(security.timer.indexOf(entry(security.timer, 'timerId', call)), 1);
    // The guard is told after the removal, when the id no longer has a timer in the list.
    guard.tellTimer(call.text('timerId'));
  },
};

/** The home, if its gateway takes what the cloud hands on: it is the gateway that guards. */
function reached({ household: { home } }: Call): Call['household']['home'] {
  // Only an alive of exactly 0 counts as offline; a main gateway that the home doesn't find lets
  // the request through.
  const isOffline = home.device(home.mainGateway ?? '')?.alive === 0;
  if (isOffline || home.faults.refusesSecurity) throw new Refusal(590);
  return home;
}

/**
 * Takes a whole timer or just a part, such as the enable flag alone; fields not in the change keep
 * their values.
 */
function changeTimer(call: Call, change: Partial<Timer>): void {
  const { security, guard } = reached(call);
  Object.assign(entry(security.timer, 'timerId', call), change);
  guard.tellTimer(call.text('timerId'));
}

/** The fields of a scene; those of an automation too where it is one. */
export function sceneFrom(call: Call): Partial<Record<keyof SceneRecord, unknown>> {
  // Anything but 'scene' counts as an automation, also an edit that gives no sceneType.
  const isManual = call.text('sceneType') === 'scene';
  const fields = [...SCENE_FIELDS, ...(isManual ? [] : AUTOMATION_FIELDS)];
  // Fields that the request lacks stay out of the result altogether, so an edit can tell them from
  // fields that are given.
  return Object.fromEntries(
    fields.filter((field) => call.has(field)).map((field) => [field, call.params[field]]),
  );
}

function checked(found: boolean): void {
  if (!found) throw new Refusal(400);
}

type Timer = Call['household']['home']['security']['timer'][number];

function timerFrom(call: Call): Omit<Timer, 'timerId'> {
  return {
    oneTime: call.number('oneTime'),
    repeat: call.list<number>('repeat'),
    enableTime: call.text('enableTime'),
    disableTime: call.text('disableTime'),
    rangeId: call.number('rangeId'),
    enable: call.number('enable'),
  };
}

function entry<Entry>(list: Entry[], id: keyof Entry & string, call: Call): Entry {
  // The request must name the id by the same field as the record. Both are compared as text, so a
  // stored 3 matches "3".
  const found = list.find((known) => String(known[id]) === call.text(id));
  if (!found) throw new Refusal(400);
  return found;
}

function nextId(known: number[]): number {
  // Ids 1, 2 and 5 give 6; the 0 makes an empty list start at 1. Once the highest entry is
  // deleted, its id is given out again.
  return 1 + Math.max(0, ...known);
}
