/*
 * Adds to a furnished house what its people would set up themselves, from scenes and key bindings
 * to lock users and favourites. The tables name devices and scenes in English, and the helpers
 * inside takeHabits turn those names into ids and translated words. Scenes have to be added first,
 * since the key bindings find them by their position in SCENES. Much of the rest is written
 * straight into the home and into the main gateway's thing, so the devices must be placed and a
 * main gateway must exist before this runs.
 */
import { newDevice } from '../device-kinds.ts';
import type { Payload } from '../records.ts';
import type { SimHome } from '../sim-home.ts';
import { MAPLE_STREET, type Words } from './maple-street.ts';

type Say = (words: Words) => string;

/** A device by its English name, what is asked of it, and the channel that is meant. */
type Act = readonly [device: string, payload: Payload, channel?: number];

/**
 * An act touches one channel, so 'Leave' names the kitchen switch twice, with the channel both in
 * `status` and as the third member.
 */
const SCENES: readonly { name: Words; icon: string; acts: readonly Act[] }[] = [
  {
    name: ['Back', '回家'],
    icon: 'at-home',
    acts: [
      ['Ceiling light', { status: { 1: 1 } }, 1],
      ['Kitchen switch', { status: { 1: 1 } }, 1],
      ['Air conditioner', { status: 1, workMode: 3, targetTemperature: '24.00' }],
      ['Curtains', { Level: '100' }],
    ],
  },
  {
    name: ['Leave', '离家'],
    icon: 'egress',
    acts: [
      ['Ceiling light', { status: { 1: 0 } }, 1],
      ['Reading lamp', { status: { 1: 0 } }, 1],
      ['Kitchen switch', { status: { 1: 0 } }, 1],
      ['Kitchen switch', { status: { 2: 0 } }, 2],
      ['Air conditioner', { status: 0 }],
      ['Television socket', { status: { 1: 0 } }, 1],
    ],
  },
  {
    name: ['Good night', '晚安'],
    icon: 'nighttime',
    acts: [
      ['Ceiling light', { status: { 1: 0 } }, 1],
      ['Table light', { status: { 1: 0 } }, 1],
      ['Curtains', { Level: '0' }],
      ['Bedside lamp', { status: { 1: 1 } }, 1],
    ],
  },
  {
    name: ['Dinner', '用餐'],
    icon: 'have-meals',
    acts: [
      ['Table light', { status: { 1: 1 } }, 1],
      ['Ceiling light', { status: { 1: 0 } }, 1],
    ],
  },
  {
    name: ['Film', '观影'],
    icon: 'entertainment',
    acts: [
      ['Curtains', { Level: '0' }],
      ['Ceiling light', { status: { 1: 0 } }, 1],
      ['Television socket', { status: { 1: 1 } }, 1],
    ],
  },
];

const ALL_WEEK = [1, 1, 1, 1, 1, 1, 1];
const ALWAYS = { wholeDay: 1, start: '00:00', end: '23:59', repeat: ALL_WEEK };

const AUTOMATIONS: readonly {
  name: Words;
  icon: string;
  /** A time, or a device by its English name. */
  when: { sun: 'sunset'; text: Words } | { device: string; payload: Payload; delay?: number };
  acts: readonly Act[];
}[] = [
  {
    name: ['Garden at dusk', '日落花园灯'],
    icon: 'nighttime',
    when: { sun: 'sunset', text: ['At sunset', '日落时'] },
    acts: [['Garden switch', { status: { 1: 1 } }, 1]],
  },
  {
    name: ['Leak in the kitchen', '厨房漏水'],
    icon: 'custom-1',
    when: { device: 'Sink leak detector', payload: { firstAlarm: 1 } },
    acts: [['Siren', { startwarning: 1 }]],
  },
  {
    name: ['Nobody in bed', '卧室无人'],
    icon: 'daytime',
    when: { device: 'Bedroom presence', payload: { firstAlarm: 0 }, delay: 600 },
    acts: [['Bedside lamp', { status: { 1: 0 } }, 1]],
  },
];

/**
 * RANGES must have a name for each key here, which its type enforces. The order of the keys gives
 * the range ids, 1 and 2.
 */
const ARMED = {
  'Ground floor': ['Door contact', 'Motion sensor'],
  'Whole night': ['Door contact', 'Terrace detector'],
};
const RANGES: Record<keyof typeof ARMED, Words> = {
  'Ground floor': ['Ground floor', '一楼'],
  'Whole night': ['Night', '夜间'],
};

/** What the keys of auxiliary switches do: a channel of a device, or a scene. */
const KEYS: readonly (readonly [
  name: string,
  key: number,
  does: readonly [string, number] | string,
])[] = [
  ['Stair switch', 1, ['Cinema switch', 1]],
  ['Garage switch', 1, ['Garden switch', 1]],
  ['Garage switch', 2, 'Leave'],
];

/** The scenes that the keys of scene switches run, from the first key. */
const SCENE_KEYS = {
  'Scene remote': ['Back', 'Leave', 'Good night', 'Film'],
  'Door keys': ['Leave', 'Back'],
};

const PEOPLE: Words[] = [
  ['Emma', '小雅'],
  ['Liam', '小明'],
];

/** As the people of the house arranged their app. */
const FAVOURITES: readonly (readonly [device: string, channel: number])[] = [
  ['Ceiling light', 1],
  ['Air conditioner', 0],
  ['Kitchen switch', 1],
  ['Curtains', 0],
  ['Front door', 0],
  ['Bedside lamp', 1],
];

/** Scenes, automations, groups, alarms and keys: what the people of the house have set up. */
export function takeHabits(home: SimHome, say: Say): void {
  const furniture = MAPLE_STREET.flatMap(({ devices }) => devices);
  const gateway = home.mainGateway!;
  const things = home.things[gateway];

  // The home is searched with the translated name, so the English one goes through the table
  // first: 'Curtains' is looked up as '窗帘' in a Chinese house. A name that isn't in the table
  // throws.
  const device = (name: string) => {
    const item = furniture.find((each) => each.name[0] === name)!;
    return { item, id: home.deviceNamed(say(item.name))!.id! };
  };
  /** A device, or one of its channels, as scenes remember it. */
  const remembered = (name: string, channel?: number) => {
    const { item, id } = device(name);
    // Channels count from 1, the list from 0: channel 3 of 'Bathroom switch' is entry 2, the
    // ventilator. A device without such an entry lends its own name, and its type if it has no
    // icon.
    const [words, icon] = item.channels?.[(channel ?? 1) - 1] ?? [
      item.name,
      item.icon ?? item.type,
    ];
    return {
      id,
      name: say(words),
      type: item.type,
      icon,
      ...(channel && { switchIndex: channel }),
    };
  };
  const actions = (acts: readonly Act[]) =>
    acts.map(([name, payload, channel]) => {
      const { id, ...about } = remembered(name, channel);
      const { type } = about;
      return { type, id, name: about.name, gateway, payload, device: about, classify: 'device' };
    });

  for (const { name, icon, acts } of SCENES) {
    home.addScene({ sceneName: say(name), icon, action: actions(acts) });
  }
  for (const { name, icon, when, acts } of AUTOMATIONS) {
    // A trigger from a device has `delay` only where the table gives one, such as the 600 of
    // 'Nobody in bed'.
    const trigger =
      'sun' in when
        ? {
            type: 'timer',
            payload: {
              time: when.sun,
              offsetMinute: 0,
              oneTime: 0,
              repeat: ALL_WEEK,
              displayTime: say(when.text),
            },
          }
        : {
            type: 'device',
            id: device(when.device).id,
            payload: when.payload,
            ...(when.delay && { delay: when.delay }),
            device: remembered(when.device),
          };
    home.addScene({
      sceneType: 'auto',
      sceneName: say(name),
      icon,
      action: actions(acts),
      trigger: [trigger],
      validTime: ALWAYS,
      logic: 'or',
    });
  }

  // Holds only while the scenes are added before the automations and in the order of SCENES;
  // 'Leave' is index 1 in both lists.
  const scene = (name: string) => home.scenes[SCENES.findIndex((each) => each.name[0] === name)];
  for (const [name, key, does] of KEYS) {
    const payload = home.device(device(name).id)!.payload!;
    // 'Garage switch' gets both kinds: key 1 is written as payload[1], with the garden switch and
    // its channel 1, and key 2 as `sceneBind` for 'Leave'.
    if (typeof does === 'string') {
      payload['sceneBind'] = { [key]: { sceneId: scene(does).reportId } };
    } else {
      payload[key] = { bindDstAddr: device(does[0]).id, bindDstEp: does[1] };
    }
  }
  home.device(device('Hall panel').id)!.payload!.mainParams = JSON.stringify(
    ['Temperature', 'Humidity', 'CO2MeasuredValue'].map((payloadKey) => ({
      id: device('Kitchen air').id,
      payloadKey,
    })),
  );
  for (const [name, scenes] of Object.entries(SCENE_KEYS)) {
    // 'Door keys' gets key 1 for 'Leave' and key 2 for 'Back'. These go by the scene's `id`, the
    // auxiliary keys above by its `reportId`.
    const keys = scenes.map((each, index) => [index + 1, { autoId: scene(each).id }]);
    home.sceneKeys[device(name).id] = Object.fromEntries(keys);
  }

  // The same ranges are kept twice and have to agree: as a list in `security`, and under entry 999
  // of the automations as a JSON object keyed by range id, where the devices are called
  // `devlists`.
  const range = Object.entries(ARMED).map(([name, sensors], index) => ({
    rangeId: index + 1,
    name: say(RANGES[name as keyof typeof ARMED]),
    deviceList: sensors.map((sensor) => device(sensor).id),
  }));
  home.security.range = range;
  home.security.action = [
    { type: 1, enable: 1, serialNoList: [device('Siren').id] },
    { type: 2, enable: 0 },
  ];
  const ranges = range.map(({ rangeId, name, deviceList }) => [
    rangeId,
    { name, devlists: deviceList },
  ]);
  things.automation![999].range = JSON.stringify(Object.fromEntries(ranges));
  // Adds entry 1 and leaves 999 in place. Trigger, action and valid time are strings here, while
  // addScene is given objects. `time` and `displayTime` are separate values, eight hours apart, so
  // a new time has to go into both.
  Object.assign(things.automation!, {
    1: {
      name: say(['Air off at night', '夜间关空调']),
      icon: '',
      enable: 1,
      logic: 'or',
      trigger: JSON.stringify([
        {
          type: 'timer',
          deviceTimer: 1,
          payload: { time: '15:30', oneTime: 0, repeat: ALL_WEEK, displayTime: '23:30' },
        },
      ]),
      action: JSON.stringify([
        {
          type: 'device',
          id: device('Air conditioner').id,
          payload: { status: 0 },
          device: remembered('Air conditioner'),
        },
      ]),
      validTime: JSON.stringify(ALWAYS),
    },
  });

  // Channels of one device are gathered under its id: the bathroom switch gives one id with [2,
  // 3], the evening lights two ids with [1] each. `payload` keeps one entry for each channel.
  const joined = (members: readonly (readonly [name: string, channel: number])[]) => {
    const devlists: Record<string, number[]> = {};
    for (const [name, channel] of members) (devlists[device(name).id] ??= []).push(channel);
    const payload = members.map(([name, channel]) => remembered(name, channel));
    return { enable: 1, devlists, payload: JSON.stringify(payload) };
  };
  things.linkage = {
    1: {
      name: say(['Air with the mirror', '镜灯联动排风']),
      ...joined([
        ['Bathroom switch', 2],
        ['Bathroom switch', 3],
      ]),
    },
    2: {
      name: say(['Evening lights', '晚间灯组']),
      type: 'group',
      icon: 'icon-linkage_def',
      ...joined([
        ['Ceiling light', 1],
        ['Table light', 1],
      ]),
    },
  };
  // The group's device needs the id under which its linkage stands, 2, because lightGroup finds
  // the lights that follow it by that id. Room index 2 is the dining room, third in the table.
  things.devices!['2'] = newDevice('2', 'group');
  home.placeDevice(home.rooms[2], '2', things.linkage['2'].name, '');

  for (const [serial, { lock }] of Object.entries(home.things)) {
    if (!lock) continue;
    // Two people with three sources make six entries for each lock. `addr` is the person's number,
    // the same in all three of their entries.
    home.lockKeys[serial] = PEOPLE.flatMap((person, index) =>
      // The entry that is no key stands for the user himself.
      ['', '1', '8'].map((source) => ({
        id: `${serial}-${source}-${index + 1}`,
        lockUserName: say(person),
        flag_admin: index ? '0' : '1',
        source,
        addr: index + 1,
      })),
    );
  }

  // Comes after the devices are placed, as it reads the first room's order. A favourite without a
  // channel is stored with `switchIndex` 0, whereas `remembered` leaves it out.
  home.settings = {
    defaultRoomId: home.rooms[0].roomId,
    deviceOrder: { [home.rooms[0].roomId]: home.rooms[0].deviceIds },
    commonDevice: FAVOURITES.map(([name, switchIndex]) => ({
      deviceId: device(name).id,
      switchIndex,
    })),
  };
}
