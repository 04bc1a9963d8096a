/*
 * Checks how a touch panel's stored lists are turned into readings, keys and favourites. Lists go
 * in as JSON text or as arrays, and `HOME` stands for the devices that `parseHomePageParam` looks
 * up by id. The later tests feed single devices to `sortDeviceItem` and `mainParamOf`.
 */
import type { DeviceRecord, Equipment } from '../model/device';
import { mainParamOf, parseHomePageParam } from './readings';
import { canBeFavourite, sortDeviceItem, storedKeys } from './screen';

const HOME: Record<string, DeviceRecord> = {
  near: { id: 'near', type: 'BlemeshGateway', powerCurrent: 6 },
  air: { id: 'air', type: 'AirQualitySensor', payload: { Temperature: 21.5, Humidity: 0 } },
};

it('shows the readings of a touch panel as far as its sensors have them', () => {
  const listed = [
    'air Temperature',
    'gone Humidity',
    'air Humidity',
    'air CO2MeasuredValue',
    'near powerCurrent',
  ]
    .map((entry) => entry.split(' '))
    .map(([id, payloadKey]) => ({ id, payloadKey }));
  const read = (mainParams: string, isTemplate?: boolean) =>
    parseHomePageParam({ payload: { mainParams } }, (id) => HOME[id], isTemplate).map(
      ({ value, unit }) => value + unit,
    );

  // The unknown id `gone` and the null entry vanish, while the missing CO2 value keeps its place
  // as ''. A humidity of 0 is falsy, so `readingOf` shows it as "-%" although the field is there.
  expect(read(JSON.stringify([...listed, null]))).toEqual(['21.5°C', '-%', '', '6w']);
  expect(read(JSON.stringify(listed), true)).toEqual(['21.5°C', '-%', '-ppm', '6w']);
  expect(read('{no list')).toEqual([]);
});

it.each<[string, unknown, string[]]>([
  ['a text', '[{"sceneId":"b"},{"sceneId":7},null,{"sceneId":"b"}]', ['b', '7']],
  ['a list', [{ sceneId: 'b' }, { sceneId: 'a' }], ['b', 'a']],
  [
    'places',
    [{ sceneId: 'c' }, { sceneId: 'b', sort: 1 }, { sceneId: 'a', sort: 0 }],
    ['a', 'b', 'c'],
  ],
  ['no list', '{"sceneId":"a"}', []],
])('reads what was stored as %s in its order', (_, stored, keys) => {
  expect(storedKeys('scene', stored)).toEqual(keys);
});

it.each<[Omit<Equipment, 'id'>, number | false]>([
  [{ type: 'Switch_3gang', switchIndex: 3 }, 3],
  [{ type: 'VeltaFloorHeating', realType: 'ThermostatDual' }, 2],
  [{ type: 'VeltaFreshAir', realType: 'ThermostatMulti' }, 3],
  [{ type: 'VeltaFreshAir' }, 1],
  [{ type: 'BlemeshSwitch_2gang', switchIndex: 1 }, false],
  [{ type: 'DoorSensor' }, false],
  [{ type: 'Light_1gang', name: '' }, false],
])('%j is a favourite at the position %s', (told, position) => {
  // `told` is spread last, so the row with `name: ''` overrides "Lamp" and fails for its empty
  // name.
  const entry = { id: 'd', name: 'Lamp', ...told };
  // A refused device yields false before `sortDeviceItem` runs. VeltaFloorHeating has index 1
  // among the thermostat parts, hence position 2.
  expect(canBeFavourite(entry) && sortDeviceItem(entry).keyPosition).toBe(position);
});

it('names a five-pin socket as the panel knows it, except in a template', () => {
  const socket: DeviceRecord = { id: 's', type: 'VeltaSocket_2gang', gateway: 'hub' };
  expect(mainParamOf(socket, 'powerCurrent')).toMatchObject({
    type: 'VeltaSocket_1gang',
    gatewayId: 'hub',
  });
  expect(mainParamOf(socket, 'powerCurrent', true).type).toBe('VeltaSocket_2gang');
});
