/*
 * Furnishes a home from a fixed table of rooms, in English or Chinese. For each item it makes a
 * device of its type, lays the item's own differences over it, and places it in its room under a
 * name and an icon. Devices gather in the entry of a single hub, except those that are things of
 * their own. The entries are handed to the home only at the end, when they are complete.
 */
import { newDevice } from './device-kinds.ts';
import type { DeviceRecord, Payload, ThingEntry } from './records.ts';
import type { SimHome } from './sim-home.ts';

type Language = 'en' | 'zh';
/** The same words in English and in Chinese. */
type Words = readonly [en: string, zh: string];

interface Furniture {
  type: string;
  name: Words;
  /** Module of the product line, where it isn't the type's usual one. */
  modelId?: string;
  /**
   * Not used when `channels` is given, as each channel then brings its own.
   */
  icon?: string;
  /** Name and icon of each channel, or of each part of a thermostat. */
  channels?: readonly (readonly [Words, string])[];
  /** What differs from a new device. */
  state?: Payload;
  /**
   * Replaces whole fields of the new device, `payload` included, whereas `state` is merged into
   * the payload. `alive: 0` makes the hall switch an offline one.
   */
  record?: Partial<DeviceRecord>;
  /** The gateway that serves it; a thing of its own when it is none of them. */
  on?: 'hub' | 'panel' | 'bedroomPanel' | 'wired' | 'smartSocket' | 'itself';
  remotes?: readonly {
    type: string;
    name: Words;
    brandName?: string;
    typeId?: string;
    command?: object[];
  }[];
}

interface FurnishedRoom {
  name: Words;
  /** 0 to 7: B2, B1, 1F to 5F, other. */
  floor: number;
  devices: readonly Furniture[];
}

/**
 * Shared by all homes that are furnished, so nothing may write to it.
 */
const ROOMS: readonly FurnishedRoom[] = [
  {
    name: ['Living room', '客厅'],
    floor: 2,
    devices: [
      {
        type: 'Light_1gang',
        name: ['Ceiling light', '吸顶灯'],
        icon: 'chandelier',
        state: {
          status: { 1: 1 },
          lightLevel: { 1: 70 },
          lightTemp: { 1: 35 },
          lightScene: {
            1: {
              0: { name: 'Sleep', modeId: 0, level: 10, temp: 10 },
              1: { name: 'Film', modeId: 1, level: 25, temp: 20 },
            },
          },
        },
      },
      { type: 'Switch_1gang', name: ['Reading lamp', '阅读灯'], icon: 'reading-lamp' },
      {
        type: 'AirCondition',
        modelId: '_TZE284_ksubawat_01',
        name: ['Air conditioner', '空调'],
        state: { status: 1, targetTemperature: '24.00', fanMode: 2 },
      },
      {
        type: 'CurtainMotor',
        name: ['Curtains', '窗帘'],
        icon: 'curtain',
        state: { status: { 1: 0 } },
      },
      {
        type: 'Lock_K241',
        name: ['Front door', '入户门'],
        on: 'itself',
        record: { model: 'K241', battery: 12, doorState: 1, payload: { batteryLevel: 1 } },
      },
      {
        type: 'Socket_1gang',
        modelId: '_TZ321A_fynappgg',
        name: ['Television socket', '电视插座'],
        state: { status: { 1: 1 }, powerCurrent: 86 },
      },
      { type: 'PIRSensor', name: ['Motion sensor', '人体传感器'] },
      { type: 'Switch_1gang', name: ['Hall switch', '玄关开关'], record: { alive: 0 } },
      { type: 'Gateway_COO', name: ['Home hub', '家庭网关'] },
    ],
  },
  {
    name: ['Kitchen', '厨房'],
    floor: 2,
    devices: [
      {
        type: 'Switch_2gang',
        modelId: '_TZ321A_769npyyz',
        name: ['Kitchen switch', '厨房开关'],
        channels: [
          [['Kitchen light', '厨房灯'], 'ceiling-lamp'],
          [['Worktop light', '台面灯'], 'strip-lights'],
        ],
        state: { status: { 1: 1, 2: 0 } },
      },
      { type: 'SmokeDetector', name: ['Smoke detector', '烟雾报警器'] },
      { type: 'WaterDetector', name: ['Sink leak detector', '水槽水浸传感器'] },
    ],
  },
  {
    name: ['Bedroom', '卧室'],
    floor: 3,
    devices: [
      {
        type: 'Switch_1gang',
        modelId: '_TZ321A_ilwia3d9',
        name: ['Bedside lamp', '床头灯'],
        icon: 'bedside-lamp',
      },
      {
        type: 'ThermostatMulti',
        name: ['Bedroom climate', '卧室温控'],
        channels: [
          [['Bedroom air', '卧室空调'], 'VeltaAirCondition'],
          [['Bedroom fresh air', '卧室新风'], 'VeltaFreshAir'],
        ],
      },
    ],
  },
];

/** A house that people live in, with every kind of device in it. */
export function furnishDemoHome(home: SimHome, language: Language): void {
  const say = (words: Words): string => words[language === 'zh' ? 1 : 0];
  const hub = home.nextSerial('GW');
  // The hub goes by two ids: its serial names the thing and is what gets placed in a room, while
  // this one names its record among the thing's own devices.
  const hubId = '0000000000000000';
  const things: Record<string, ThingEntry> = {
    [hub]: {
      gateway: { id: hub, type: 'Gateway', alive: 1, payload: {} },
      devices: {
        [hubId]: {
          id: hubId,
          type: 'Gateway_COO',
          alive: 1,
          version: { DateCode: '41104', mcuVer: '1.7.2' },
        },
        VIRTSECURITYNODE: { id: 'VIRTSECURITYNODE', type: 'ThirdPartyDevice', alive: 1 },
      },
      subgateway: {},
      automation: { 999: { enable: 0, range: '[]', action: '[]', trigger: '[]' } },
      linkage: {},
    },
  };

  for (const furnished of ROOMS) {
    // The floor goes in front of the name: the English living room becomes "2-Living room", which
    // is on 1F.
    const room = home.addRoom(`${furnished.floor}-${say(furnished.name)}`);
    for (const item of furnished.devices) {
      // A device with channels stores a JSON list in place of a plain icon. The kitchen switch
      // gets two entries, "Kitchen light" with "ceiling-lamp" and "Worktop light" with
      // "strip-lights".
      const icon = item.channels
        ? JSON.stringify(
            item.channels.map(([name, picture]) => ({ name: say(name), icon: picture })),
          )
        : (item.icon ?? '');
      // The hub's record is in `things` from the start, so here it only gets its place; making a
      // device as well would give the home a second one.
      if (item.type === 'Gateway_COO') {
        home.placeDevice(room, hub, say(item.name), icon);
        continue;
      }
      // A thing of its own needs a serial, because this id also becomes its key in `things`.
      const id = item.on === 'itself' ? home.nextSerial('LK') : home.nextZigbeeId();
      const device = newDevice(id, item.type);
      // An item without a `modelId` passes undefined here, which `Object.assign` skips, so the
      // type's usual model stays. The order matters: `record` comes last and wins.
      Object.assign(device, item.modelId && { modelId: item.modelId }, item.record);
      // The merge is only one level deep: a `status` in `state` replaces the whole `status` of the
      // new device, so it has to list each channel. The clone keeps nested objects such as
      // `lightScene` from being shared between the table and the home.
      device.payload = { ...device.payload, ...structuredClone(item.state) };
      if (item.on === 'itself') things[id] = { lock: device };
      else things[hub].devices![id] = device;
      home.placeDevice(room, id, say(item.name), icon);
    }
  }
  for (const [serial, entry] of Object.entries(things)) home.addThing(serial, entry);
}
