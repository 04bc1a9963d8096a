/*
 * Runs tables of records through three derivations: how well a device is heard, which tiles it
 * gets and what a timer is called. They take their surroundings as arguments, so a small lookup
 * and a text stub stand in for the home and the translations.
 */
import type { DeviceRecord } from '../../../service/model/device';
import type { EditingScene } from '../../../service/model/scene';
import type { Texts } from '../../../service/text.service';
import { getSubDeviceIconInfo } from './channel-tiles';
import { signalLevel } from './device-facts';
import { getAutoName } from './removal-texts';

type Told = Omit<DeviceRecord, 'id'>;

const HOME: Record<string, DeviceRecord> = {
  near: { id: 'near', type: 'BlemeshGateway', alive: 0 },
  far: { id: 'far', type: 'BlemeshGateway', alive: 1 },
};
const find = (id: string) => HOME[id];
/**
 * Answers with the last part of a key, so the expected names below are words of keys, not
 * translations.
 */
const texts = { get: (key: string) => key.split('.').at(-1) } as Texts;
const heard = (gatewayId: string, signalIntensity: number) => ({ gatewayId, signalIntensity });

// In the first row "near" hears best but has alive 0, so only the 1 of "far" counts; without "far"
// nobody is left and the level is 0.
it.each<[Told, number | undefined]>([
  [{ type: 'BlemeshSwitch_1gang', signalList: [heard('near', 2), heard('far', 1)] }, 1],
  [{ type: 'BlemeshSwitch_1gang', signalList: [heard('near', 2)] }, 0],
  [{ type: 'SwitchGateway', rssiLevel: 0, lqiLevel: 2 }, 0],
  [{ type: 'PIRSensor', lqiLevel: 1 }, 1],
  [{ type: 'Lock', rssiLevel: 2 }, undefined],
])('%j is heard with the level %s', (device, level) => {
  expect(signalLevel({ id: 'd', ...device }, find)).toBe(level);
});

it.each<[Told, string[]]>([
  [{ type: 'Switch_2gang', name: 'Hall', icon: 'Switch_2gang' }, ['Hall1', 'Hall2']],
  [{ type: 'Switch_2gang', name: 'Hall', icon: '[null,{"name":"Door"}]' }, ['Hall1', 'Door']],
  [{ type: 'VeltaSocket_2gang', name: 'Desk', modelId: '_TZ321A_itzfcbxx' }, ['Desk']],
  [{ type: 'TouchPanelGateway' }, ['TouchPanelGateway', 'light1', 'light2']],
])('%j has the tiles %j', (device, names) => {
  const tiles = getSubDeviceIconInfo({ id: 'd', ...device }, [], texts);
  expect(tiles.map(({ name }) => name)).toEqual(names);
});

// The longest delay sets the end: 3900 s are 65 minutes, hence 08:05, while the sum would give
// 08:06.
it.each([
  ['07:00', [0], 'every_day 07:00'],
  ['07:00', [0, 3900, 60], 'every_day 07:00 ~ 08:05'],
  ['23:30', [0, 2700], 'every_day 23:30 ~ morrow 00:15'],
])('calls a timer at %s with the delays %j "%s"', (time, delays, name) => {
  const timer = {
    conditions: [{ payload: { time } }],
    actions: delays.map((delay) => ({ delay })),
  };
  expect(getAutoName(timer as EditingScene, texts)).toBe(name);
});
