/*
 * These tests pin what the device picker offers, how entries are gathered by room, and which
 * payloads the state choices carry. One small home is shared by the picker and room cases, and an
 * expected result is written as one string of names, so a change in order fails as surely as a
 * missing entry. Steps already in a scene are built from the same records, which lets a case show
 * how an earlier choice takes an entry away. The last table looks at payloads alone, without a
 * home or a scene.
 */
import { describe, expect, it } from 'vitest';
import { groupByRoom } from '../../../service/home/room-groups';
import type { DeviceRecord } from '../../../service/model/device';
import type { SceneStep, StepDevice, StepPayload } from '../../../service/model/scene';
import { type Search, offeredDevices } from './offered-devices';
import { actionChoices, triggerChoices } from './state-choices';

/**
 * The name serves as id too, so steps, remotes and rooms can refer to a device by the word that
 * the expected strings show.
 */
const device = (name: string, type: string, more: object = {}) =>
  ({ id: name, name, type, ...more }) as DeviceRecord;
/**
 * Ids equal names here, so a step with commandId "On" is the one that takes "Beamer-On" away.
 */
const keys = ['On', 'Up'].map((name) => ({ id: name, name }));
/**
 * The icon of both thermostat entries is this list as text. The names "Air" and "Floor" in the
 * expected strings come from it, since the records themselves are called "Climate".
 */
const parts = JSON.stringify([
  { name: 'Air', icon: 'VeltaAirCondition' },
  { name: 'Floor', icon: 'VeltaFloorHeating' },
]);
/**
 * Both parts share the id "Climate" and differ by type alone, so an entry can be told from its
 * sibling only by comparing types.
 */
const part = (type: string) => device('Climate', type, { icon: parts, payload: { support: 3 } });
/**
 * Order counts: the expected strings follow it, and the room test picks records by their index.
 */
const HOME = [
  device('Wall', 'Switch_2gang'),
  device('Mesh', 'BlemeshSwitch_1gang'),
  device('Plug', 'BlemeshGateway'),
  device('Five', 'VeltaSocket_2gang', { modelId: '_TZ321A_itzfcbxx' }),
  device('Key', 'BlemeshFreeLocationSwitch_2gang'),
  device('Aux', 'auxSwitch_1gang'),
  device('Motor', 'CurtainMotor'),
  device('Pull', 'CurtainMotorAuxSwitch_1gang'),
  device('Siren', 'AudibleAndVisualAlarm'),
  part('VeltaAirCondition'),
  part('VeltaFloorHeating'),
  device('Hub', 'IRControl'),
  device('Beamer', 'customize', { irDeviceId: 'Hub', command: keys }),
  device('Door', 'DoorSensor'),
  device('Gauge', 'AirQualitySensor'),
  device('Lock', 'Lock'),
  device('Tuya', 'Lock_M137'),
];

/**
 * Builds a step around a copy of the home's record, with the fields of "more" laid over it. For
 * "Climate" the first match is the air conditioning part, so such a step takes "Air" and leaves
 * "Floor".
 */
const about = (id: string, payload?: StepPayload, more?: StepDevice): SceneStep => ({
  type: 'device',
  id,
  payload,
  device: { ...HOME.find((each) => each.id === id), ...more },
});

/**
 * Turns a result into one line to compare: the names of the entries, then the full hubs in
 * brackets, as in "(Hub)".
 */
function offered(
  type: string,
  { conditions = [], actions = [], ...more }: Partial<Search & Search['scene']>,
) {
  // The empty motion means that a step is being added. A case that edits passes its own motion,
  // which wins because "more" is spread last.
  const search = {
    type,
    isCondition: type !== 'device',
    motion: {},
    scene: { conditions, actions },
  };
  const { entries, fullHubs } = offeredDevices(HOME, { ...search, ...more });
  return [...entries.map(({ name }) => name), ...fullHubs.map(({ name }) => `(${name})`)].join(' ');
}

describe('what the device picker offers', () => {
  // The key 2 in the status names the channel, so this step takes "Wall2" and leaves "Wall1" on
  // offer.
  const wall2 = about('Wall', { status: { 2: 1 } });
  // Five steps are just enough to fill the hub. Each carries irDeviceId "Hub", copied from the
  // remote's record, and that is what gets counted.
  const codes = Array.from({ length: 5 }, () => about('Beamer', {}, { commandId: 'On' }));
  const editing = (target: 'condition' | 'action') => ({ target, type: 'edit', index: 0 }) as const;

  // prettier-ignore
  it.each<[string, string, Parameters<typeof offered>[1], string]>([
    ['as an action', 'device', {}, 'Wall1 Wall2 Mesh Plug Five Motor Siren Air Floor Beamer-On Beamer-Up'],
    ['no siren in a manual scene', 'device', { isManual: true, filter: ['AudibleAndVisualAlarm', 'CurtainMotor'] }, 'Motor'],
    ['as a trigger', 'switch', {}, 'Wall1 Wall2 Mesh Plug Five Air Floor'],
    ['each key of a free switch', 'switch', { withFreeKeys: true, filter: ['BlemeshFreeLocationSwitch_2gang', 'auxSwitch_1gang'] }, 'Key1 Key2'],
    ['as a sensor', 'sensor', {}, 'Door Gauge Lock'],
    ['nothing twice', 'device', { conditions: [wall2], actions: [about('Climate'), about('Motor'), codes[0]] }, 'Wall1 Mesh Plug Five Siren Floor Beamer-Up'],
    ['but the air sensor', 'sensor', { conditions: [about('Gauge'), about('Door')] }, 'Gauge Lock'],
    ['Zigbee beside Zigbee', 'switch', { conditions: [wall2] }, 'Wall1 Five Air Floor'],
    ['Bluetooth beside Bluetooth', 'switch', { conditions: [about('Plug')] }, 'Mesh'],
    ['and locks', 'sensor', { conditions: [about('Plug')] }, 'Lock'],
    ['all in place of the edited trigger', 'switch', { conditions: [wall2], actions: [about('Five')], motion: editing('condition') }, 'Wall1 Wall2 Mesh Plug Air Floor'],
    ['no sixth code of a hub', 'device', { actions: codes, filter: ['customize'] }, '(Hub)'],
    ['but another in place of one', 'device', { actions: codes, filter: ['customize'], motion: editing('action') }, 'Beamer-Up'],
  ])('%s', (_, type, search, expected) => {
    expect(offered(type, search)).toBe(expected);
  });

  // "Climate" is listed twice and matches two records, yet each part comes once. Room "a" lists
  // only an unknown id and drops out.
  it('stands by room, each once, without empty rooms and what is in none', () => {
    const rooms = [
      { id: '1', name: 'a', devlists: ['gone'] },
      { id: '2', name: 'b', devlists: ['Climate', 'Wall', 'Climate'] },
    ];
    // Entries follow the room's own list, not the home: the parts at 9 and 10 come before the wall
    // switch at 0. The title shows that the naming function was applied.
    expect(groupByRoom(HOME, rooms, (name) => name.toUpperCase())).toEqual([
      { id: '2', title: 'B', entries: [HOME[9], HOME[10], HOME[0]] },
    ]);
  });
});

describe('the states to choose from', () => {
  // An entry for channel 2, so the expected statuses are keyed by 2 and not by a default channel.
  const second = (type: string) => device('', type, { switchIndex: 2 });

  // prettier-ignore
  it.each([
    [triggerChoices, second('Switch_2gang'), [{ status: { 2: 1 } }, { status: { 2: 0 } }]],
    [triggerChoices, second('BlemeshFreeLocationSwitch_2gang'), [{ status: { 2: 5 } }]],
    [triggerChoices, part('VeltaFloorHeating'), [{ FloorHeating: { status: 1 } }, { FloorHeating: { status: 0 } }]],
    [triggerChoices, device('', 'Lock'), [{ status: 8 }, { status: 255 }]],
    [triggerChoices, device('', 'Lock_K241'), [{ status: 8 }]],
    [triggerChoices, device('', 'SmokeDetector'), [{ firstAlarm: 1 }]],
    [triggerChoices, device('', 'FallDetector'), [{ firstAlarm: 1, delay: 0 }, ...[1, 2, 3, 10, 30].map((delay) => ({ firstAlarm: 0, delay })), { firstAlarm: 2, delay: 100 }]],
    [actionChoices, device('', 'BlemeshGateway'), [{ status: 1 }, { status: 0 }]],
    [actionChoices, second('Curtain_2gang'), [{ status: { 2: 0 } }, { status: { 2: 1 } }]],
    [actionChoices, device('', 'CurtainMotor'), [{ status: { 1: 0 } }, { status: { 1: 1 } }]],
    [actionChoices, device('', 'tv'), [{ status: 0 }]],
    [actionChoices, device('', 'AudibleAndVisualAlarm'), [{ startwarning: 1 }]],
  ])('%# are stored as gateways read them', (choices, entry, payloads) => {
    // Only payloads are compared, in order. Labels can change without failing here, but swapping
    // the two states can't.
    expect(choices(entry).map(({ payload }) => payload)).toEqual(payloads);
  });
});
