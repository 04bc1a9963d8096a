/*
 * Checks the way between the editor's steps and what is stored, for manual scenes and for
 * automations. Most cases write a step, compare the stored form, read it back with the devices in
 * `around`, and compare again, since saving an untouched scene must not change it. The middle part
 * checks `stepKey`, which decides whether two phones have edited the same step.
 */
import { layOver } from '../../utils/lay-over';
import { english } from '../../../test-texts';
import type { DeviceRecord } from '../model/device';
import type { EditingScene, SceneStep } from '../model/scene';
import { ALWAYS } from './clock-time';
import { formatAutomation, formatAutomations, formatScene } from './editing-form';
import {
  formatSceneData,
  formatSceneLists,
  getAutoActions,
  isSceneChanged,
  lacksInfraredCode,
  stepKey,
} from './stored-form';
import { Surroundings } from './stored-steps';

/**
 * Ties a remote to its hub: the stored entries name 'hub', not the remote, as their id.
 */
const remote = { irDeviceId: 'hub', gateway: 'G' };
/**
 * One device for each special case of addressing: behind a gateway, behind a socket, part of a
 * thermostat, on a hub. The keys serve as ids.
 */
const DEVICES = {
  wall: { type: 'VeltaSwitch_1gang', gateway: 'G' },
  mesh: { type: 'BlemeshSwitch_1gang', gateway: 'plug', category: '7' },
  plug: { type: 'BlemeshGateway' },
  air: { type: 'VeltaFreshAir', realType: 'ThermostatDual', gateway: 'G', payload: { support: 5 } },
  panel: { type: 'TouchPanelGateway', isMaster: 0 },
  hub: { type: 'IRControl' },
  'r1-3': { type: 'tv', rid: 'r1', ...remote },
  'r2-3': { type: 'customize', rid: 'r2', command: [{ id: 'k', name: 'Mute' }], ...remote },
  pir: { type: 'PIRSensor' },
  quality: { type: 'AirQualitySensor' },
  lock: { type: 'Lock' },
};
type Id = keyof typeof DEVICES;
/**
 * The name equals the id, so an expected entry can use one word for both.
 */
const device = (id: Id) => ({ id, name: id, ...DEVICES[id] }) as DeviceRecord;
/**
 * The ranges accept anything and are called 'All', so arming is not marked as gone on reading. The
 * scene has the `reportId` 4, which the scene action further down uses as its id.
 */
const around = new Surroundings(
  (Object.keys(DEVICES) as Id[]).map(device),
  { getRangeText: () => 'All', isValidRange: () => true },
  [{ id: 's', reportId: 4, name: 'Film' }],
);

/**
 * Channel 1 switched on.
 */
const on = { status: { 1: 1 } };
const step = (id: Id, payload: SceneStep['payload'], type = 'device'): SceneStep => ({
  type,
  id,
  name: id,
  device: device(id),
  payload,
  timestamp: 1,
});
/**
 * The code was learnt for the same state that the payload asks for, status 0, so it fits.
 */
const tv = {
  ...step('r1-3', { status: 0 }),
  infraredCode: { state: { status: 0 }, sent: { code: '01AB' } },
};
/**
 * A learned key is chosen by `commandId`, which has to be among the remote's commands.
 */
const key = { ...step('r2-3', {}), device: { ...device('r2-3'), commandId: 'k' } };
/**
 * `rangeText` is there for display only, and must be missing from the stored entry.
 */
const arming = { type: 'security', payload: { enable: 1, rangeID: 999, rangeText: 'All' } };

describe('the entries of a manual scene', () => {
  // What is common to most entries; `more` is spread last and so overrides the hub's id, the type
  // or the gateway.
  const entry = (id: Id, type: string, more: object = {}) => ({
    ...{ type, id, name: id, classify: 'device', gateway: 'main', payload: on },
    ...{ device: { name: id, type }, ...more },
  });

  it.each<[string, SceneStep, object]>([
    ['a switch, by the type that gateways know', step('wall', on), entry('wall', 'Switch_1gang')],
    [
      'a switch behind a smart socket',
      step('mesh', on),
      entry('mesh', 'BlemeshSwitch_1gang', { gateway: 'plug', lpn: 1 }),
    ],
    ['a smart socket', step('plug', on), entry('plug', 'BlemeshGateway', { gateway: 'plug' })],
    [
      'a part of a thermostat',
      step('air', { FreshAir: { status: 1 } }),
      entry('air', 'FreshAir', { type: 'ThermostatDual', payload: { FreshAir: { status: 1 } } }),
    ],
    [
      'a remote',
      tv,
      entry('r1-3', 'IRControl', {
        id: 'hub',
        payload: { code: '01AB', device: { payload: { status: 0 } } },
        device: { name: 'r1-3', type: 'tv', rid: 'r1', ...remote },
      }),
    ],
    [
      'a learned key',
      key,
      entry('r2-3', 'IRControl', {
        id: 'hub',
        payload: { selfcode: 'k' },
        device: { name: 'r2-3', type: 'customize', rid: 'r2', ...remote },
      }),
    ],
    [
      'arming',
      arming,
      {
        ...{ type: 'security', id: 'VIRTSECURITYNODE', classify: 'security', gateway: 'main' },
        payload: { enable: 1, rangeID: 999 },
      },
    ],
  ])('%s', (_, action, expected) => {
    // The unfilled place in front must leave no trace. toStrictEqual also fails on a key that is
    // present with undefined.
    const lists = formatSceneLists([{ type: 'device', is_template: true }, action], 'main');
    expect(lists).toStrictEqual([expected]);

    // Read and written again, it does the same.
    const form = { id: '1', name: 'A', icon: '', lists };
    // A stored scene holds its entries as JSON text, so they are turned into text before reading.
    const { actions } = formatScene({ ...form, lists: JSON.stringify(lists) }, around);
    // A wrong lookup would show here first, as a device that seems to have left the home.
    expect(actions[0].isDelete).toBe(false);
    expect(isSceneChanged({ ...form, lists: formatSceneLists(actions, 'main') }, form)).toBe(false);
  });

  // Without a main gateway the field stays empty, except for the socket, which is its own gateway.
  // The switch also keeps its full type instead of the one that gateways know.
  it('name no gateway in a template', () => {
    expect(formatSceneLists([step('wall', on), step('plug', on)])).toMatchObject([
      { type: 'device', gateway: '', device: { type: 'VeltaSwitch_1gang' } },
      { type: 'BlemeshGateway', gateway: 'plug' },
    ]);
  });

  it('name the gateway that a device hangs on, where that is not the main one', () => {
    // Undefined means the main gateway, so arming, which belongs to no device, goes to 'main'.
    const addresseeOf = (id: string) => (id === 'wall' ? 'other' : undefined);
    const lists = formatSceneLists([step('wall', on), arming], 'main', addresseeOf);
    expect(lists.map(({ gateway }) => gateway)).toEqual(['other', 'main']);
  });

  it('have changed with a state, not with a name', () => {
    // Both sides are made by the same writer, so they differ only by `change`.
    const form = (change: object) => ({
      ...{ id: '1', name: 'A', icon: '' },
      lists: formatSceneLists([{ ...step('wall', on), ...change }], 'main'),
    });
    expect(isSceneChanged(form({ name: 'New' }), form({}))).toBe(false);
    // `fade` is no field that the app knows, yet a change to it has to count as well.
    for (const change of [{ payload: { status: { 1: 0 } } }, { delay: 5 }, { fade: 2 }]) {
      expect(isSceneChanged(form(change), form({}))).toBe(true);
    }
  });

  it('need another code for another state of a remote', () => {
    // The third action asks for status 1 while its code is for status 0. The learned key has no
    // code at all and needs none, since its command is named by id.
    const actions = [tv, key, { ...tv, payload: { status: 1 } }];
    expect(actions.map(lacksInfraredCode)).toEqual([false, false, true]);
  });
});

describe('the steps that two phones change', () => {
  // The steps share the id 'one', so only the type, the payload or the remote can tell them apart.
  const of = (type: string, payload: object, more: object = {}) => ({
    ...{ type: 'device', id: 'one', payload, device: { type, ...more } },
  });
  const part = (name: string, status: number) => of('ThermostatMulti', { [name]: { status } });
  // An upper and a lower limit are two steps, though they concern one value of one sensor.
  const limit = (field: string, value: number) => of('AirQualitySensor', { [field]: value });
  const remote = (rid: string, code: string) => of('IRControl', { code }, { rid });

  // In each row the last two are the same step before and after a change, and the first is its
  // neighbour on the same device.
  it.each([
    ['a thermostat', part('AirCondition', 1), part('FreshAir', 1), part('FreshAir', 0)],
    [
      'an air sensor',
      limit('HumidityLower', 30),
      limit('HumidityUpper', 60),
      limit('HumidityUpper', 70),
    ],
    ['a hub', remote('r1', 'A'), remote('r2', 'B'), remote('r2', 'C')],
  ])('stay apart, though they are of %s', (_, other, step, changed) => {
    // One phone has deleted the first while the other changed the second.
    expect(layOver([other, step], [other, changed], [step], stepKey)).toEqual([changed]);
  });

  it('are one where a curtain motor gets a level on one, and is closed on the other', () => {
    // The payloads have different fields, `status` and `Level`, but they are for the same motor.
    const [open, closed, half] = [{ status: { 1: 0 } }, { status: { 1: 1 } }, { Level: '50' }].map(
      (payload) => of('CurtainMotor', payload),
    );
    // With two keys the motor would end up with two steps, one closing it and one setting it to
    // 50.
    expect(layOver([open], [closed], [half], stepKey)).toHaveLength(1);
  });
});

describe('an automation', () => {
  // Fills in the least that a form needs, so that a case names only what it is about.
  const saved = (more: Partial<EditingScene>) =>
    formatSceneData(
      { id: '', name: 'Leave', icon: '', conditions: [], actions: [], ...more },
      english,
    );
  // Lists are stored as JSON text under `trigger` or `action`, and are read back against the same
  // devices.
  const read = (field: 'trigger' | 'action', list: object[]) =>
    formatAutomation({ id: '1', name: 'Leave', [field]: JSON.stringify(list) }, around);

  it('leaves out what is gone or not chosen yet', () => {
    // Each mark is enough by itself to leave a step out, even one that is otherwise complete.
    const steps = [{ isDelete: true }, { is_template: true }].map((mark) => ({ ...tv, ...mark }));
    // An empty `logic` becomes 'and', and a missing period becomes the whole time.
    expect(saved({ conditions: steps, actions: steps, logic: '' })).toEqual({
      ...{ id: '', name: 'Leave', icon: '', logic: 'and', validTime: ALWAYS },
      ...{ trigger: [], action: [] },
    });
  });

  it('leaves what another version has stored as it is', () => {
    // Types that the app doesn't know, with payloads that are plain text, must survive reading and
    // saving, or renaming the automation would damage them.
    const trigger = [{ type: 'weather', id: 'w', payload: 'rain', delay: 5 }];
    const action = [{ type: 'radio', classify: 'radio', gateway: 'G', payload: 'news', delay: 0 }];
    const { conditions } = read('trigger', trigger);
    const { actions } = read('action', action);
    // Only the name is changed, as a user might do without looking at the steps.
    const form = saved({ name: 'New', conditions, actions });
    expect([form.trigger, getAutoActions(form.action, 'serial')]).toEqual([trigger, action]);
  });

  it('is no timer for being about a device that is called so', () => {
    // The word 'deviceTimer' is a value here and not a field, so a mere text search of the trigger
    // would take it for a timer.
    const named = (name: string) => JSON.stringify([{ type: 'device', device: { name } }]);
    const timer = JSON.stringify([{ type: 'timer', deviceTimer: 1 }]);
    // The ids come from the position: '0' is the device with the misleading name, '1' the real
    // timer.
    const stored = [named('deviceTimer'), timer].map((trigger, id) => ({ id: `${id}`, trigger }));
    const shown = formatAutomations(stored, around, false, false);
    expect(shown.map(({ id }) => id)).toEqual(['0']);
  });

  // The form counts the delay in minutes and the store in seconds: 10 becomes 600. It also moves
  // out of the payload to the step, and is left out in the case where it is 0.
  it.each<[Id, string, object, object]>([
    ['pir', 'sensor', { firstAlarm: 0, delay: 10 }, { payload: { firstAlarm: 0 }, delay: 600 }],
    ['pir', 'sensor', { firstAlarm: 1, delay: 0 }, { payload: { firstAlarm: 1 } }],
    ['quality', 'sensor', { HumidityUpper: 70 }, { payload: { HumidityUpper: 70 } }],
    ['lock', 'lock', { status: 8 }, { type: 'lock', payload: { status: 8 } }],
    ['wall', 'device', on, { payload: on }],
  ])('waits for %s (%s) %j', (id, type, payload, expected) => {
    const { trigger } = saved({ conditions: [step(id, { ...payload }, type)] });
    // Triggers are stored as 'device' even for a sensor; the lock overrides this through
    // `expected`.
    const stored = { type: 'device', id, device: { name: id, type: DEVICES[id].type } };
    expect(trigger).toStrictEqual([{ ...stored, ...expected }]);
    // The stored 'device' must turn back into 'sensor' for the PIR and the air sensor, which is
    // found out from the device's type.
    expect(read('trigger', trigger).conditions[0].type).toBe(type);
    // Saving what was read has to give the same triggers: 600 becomes 10 and then 600 again.
    expect(saved(read('trigger', trigger)).trigger).toEqual(trigger);
  });

  it.each<[string, SceneStep, object]>([
    [
      'a switch',
      { ...step('wall', on), delay: 5 },
      { type: 'VeltaSwitch_1gang', classify: 'device', gateway: 'G', delay: 5, payload: on },
    ],
    [
      'a field that the app doesn’t know',
      { ...step('wall', on), fade: 2 } as SceneStep,
      { payload: on, fade: 2 },
    ],
    ['a Bluetooth switch', step('mesh', on), { gateway: 'plug', lpn: 1, category: '7' }],
    ['a smart socket', step('plug', { status: 1 }), { gateway: 'plug' }],
    ['a second panel’s light', step('panel', on), { gateway: 'serial' }],
    ['a part of a thermostat', step('air', { FreshAir: {} }), { type: 'ThermostatDual' }],
    [
      'a remote',
      tv,
      {
        ...{ type: 'IRControl', id: 'hub', delay: 0, gateway: 'G', payload: { code: '01AB' } },
        device: { id: 'r1-3', type: 'IRControl', payload: { status: 0 } },
      },
    ],
    ['a learned key', key, { type: 'customize', id: 'hub', delay: 0, payload: { selfcode: 'k' } }],
    ['a scene', { type: 'scene', id: '4' }, { id: '4', classify: 'scene', gateway: 'serial' }],
    ['a message', { type: 'notification' }, { payload: 'Leave run.', classify: 'notification' }],
  ])('tells the cloud of %s, and reads it back', (_, action, expected) => {
    // 'serial' is filled in where a step has no gateway of its own, as with the second panel and
    // the scene. The message gets its text from the automation's name, 'Leave'.
    const stored = getAutoActions(saved({ actions: [action] }).action, 'serial');
    // toMatchObject compares only the fields that a row names, so a row lists just what is special
    // about it.
    expect(stored).toMatchObject([expected]);
    // The second round starts from what was stored and not from the form, so a field lost on
    // reading would show here.
    const again = getAutoActions(saved(read('action', stored)).action, 'serial');
    expect(again).toMatchObject([expected]);
  });
});
