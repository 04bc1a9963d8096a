/*
 * Checks which offers a device yields in its rooms, and when two widget items count as the same.
 * The small helpers build a device "d" in the room "hall", so each case states only what differs.
 */
import type { DeviceRecord } from '../../../../service/model/device';
import { deviceOffers, isSameItem } from './widget-items';

/**
 * Writes the parts as the JSON text in which a device's icon field holds them.
 */
const icons = (...parts: [name: string, icon: string][]) =>
  JSON.stringify(parts.map(([name, icon]) => ({ name, icon })));
/**
 * The given fields come last and so can replace the name "Hall", as the case with an empty name
 * does.
 */
const offersOf = (device: object, rooms = [{ id: 'hall', devlists: ['d'] }]) =>
  deviceOffers([{ id: 'd', name: 'Hall', ...device } as DeviceRecord], rooms);

describe('what a widget is offered', () => {
  // In the first case only channel 1 has a part of its own, "Lamp"; channel 2 falls back to the
  // device's name and its number, "Hall2".
  it.each<[string, object, object[]]>([
    [
      'each channel, by its own name or its number',
      { type: 'Switch_2gang', icon: icons(['Lamp', 'desk-lamp']) },
      [
        { name: 'Lamp', icon: 'desk-lamp', switchIndex: 1 },
        { name: 'Hall2', switchIndex: 2 },
      ],
    ],
    [
      'the part of a thermostat, by the name of that part',
      {
        type: 'VeltaFloorHeating',
        payload: { support: 3 },
        icon: icons(['Air', 'VeltaAirCondition'], ['Floor', 'VeltaFloorHeating']),
      },
      [{ name: 'Floor', icon: 'VeltaFloorHeating', type: 'VeltaFloorHeating' }],
    ],
    [
      'a remote, with its hub',
      { type: 'tv', irDeviceId: 'h' },
      [{ irDeviceId: 'h', icon: undefined }],
    ],
    ['an unknown type, as a switch', { type: 'New' }, [{ type: 'Switch_1gang', switchIndex: 1 }]],
    ['no device without a name', { type: 'PIRSensor', name: '' }, []],
    ['no touch panel', { type: 'TouchPanelGateway' }, []],
  ])('%s', (_, device, items) => {
    // Fields not listed are ignored, but the number of items must match, so an extra offer fails.
    expect(offersOf(device).map(({ item }) => item)).toMatchObject(items);
  });

  it('lies in the last room that lists it, and is not offered without one', () => {
    const rooms = ['hall', 'study'].map((id) => ({ id, devlists: ['d'] }));
    expect(offersOf({ type: 'PIRSensor' }, rooms)).toMatchObject([{ roomId: 'study' }]);
    expect(offersOf({ type: 'PIRSensor' }, [])).toEqual([]);
  });
});

// A new name does not make another item; the last row shows that the number 1 and the text "1" are
// different ids.
it.each([
  [{ switchIndex: 1 }, { switchIndex: 1, name: 'Renamed' }, true],
  [{ switchIndex: 1 }, { switchIndex: 2 }, false],
  [{ type: 'VeltaAirCondition' }, { type: 'VeltaFreshAir' }, false],
  [{ irDeviceId: 'a' }, { irDeviceId: 'b' }, false],
  [{ id: 1 }, { id: '1' }, false],
])('takes %o for %o: %s', (one, other, isSame) => {
  const item = { id: 'd', name: '' };
  expect(isSameItem({ ...item, ...one }, { ...item, ...other })).toBe(isSame);
});
