/*
 * Checks that a template survives the way from its stored form to the working form and back, using
 * the demo flat. A stored template is loaded, put into a real working template, read out of it for
 * the upload and passed through JSON, and the result is compared with a fresh copy of the start.
 * The later groups look at how loading treats stray ids and odd data, and at the floors and scene
 * ids that the working template derives.
 */
import { describe, expect, it } from 'vitest';
import { DEMO_TEMPLATE } from '../../../../simulator/cloud/demo-template';
import { DEVICE_TYPES, type DeviceType, rowOf } from '../device/device-types';
import { type TemplateContent, type WorkingContent, templateContent } from '../model/template';
import { isCombinedThermostat, scanCodeCompleted, withThermostatParts } from './template-devices';
import { reconfigStoreTplData, reconfigTplData } from './template-format';
import { WorkingTemplate } from './working-template';

class Store extends WorkingTemplate {
  /**
   * The number before a room's full name is a place in this list, counted from 0: "0-Store" is on
   * B2 and "2-Living room" on 1F.
   */
  getFloorList = () => ['B2', 'B1', '1F', '2F'];
}

const demo = () => templateContent(DEMO_TEMPLATE.content);
/**
 * JSON leaves out members that are undefined and writes holes as null, so a loss that doesn't show
 * in memory shows here.
 */
const overTheWire = (content: TemplateContent) =>
  templateContent(JSON.parse(JSON.stringify(content)));

/**
 * Gateways and floors are not handed over, yet the upload reads them from the store. So the round
 * trip also covers how the store works them out from the rest.
 */
function storeOf({ rooms, devices, scenes, automation }: WorkingContent): Store {
  const store = new Store();
  store.setToInstallAllData(rooms, devices, scenes, automation);
  return store;
}

const upload = (store: Store) =>
  reconfigStoreTplData({
    rooms: store.getToInstallRooms(),
    devices: store.getToInstallDevices(),
    gateways: store.getToInstallGateWays(),
    scenes: store.getToInstallScenes(),
    automation: store.getToInstallAutoList(),
    constructedRooms: store.getConstructRooms(),
  });

/** The demo flat with one more device in its bedroom. */
function withDevice(type: DeviceType): TemplateContent {
  const content = demo();
  const group = rowOf(type)?.group ?? '';
  // The order counts: a ThermostatDual takes the first two, a ThermostatMulti all three.
  const parts = ['VeltaAirCondition', 'VeltaFloorHeating', 'VeltaFreshAir'] as const;
  const iconDevice = isCombinedThermostat(type)
    ? parts
        .slice(0, type === 'ThermostatDual' ? 2 : 3)
        .map((part) => ({ name: part, icon: part, type: part }))
    : [{ name: 'First', icon: 'chosen' }];
  // Has to agree with what template-format takes for a device with channels, plus the combined
  // thermostats. These hold a JSON list in `icon`, the others a bare name; a kind on the wrong
  // side fails the round trip.
  const hasList =
    ['switch', 'curtain', 'socket', 'gateway'].includes(group) || isCombinedThermostat(type);
  const icon = hasList ? JSON.stringify(iconDevice) : 'chosen';
  // `later` is a member that the conversion doesn't know by name; it must come back all the same.
  const device = { id: '9', name: 'Ninth', type, realType: type, icon, iconDevice, later: 'kept' };
  // Loading collects the devices from the rooms, so without this entry the ninth one would be lost
  // on the way.
  content.rooms[2].devlists.push('9');
  if (group === 'gateway') {
    content.devices.push({ ...device, devices: [] });
    content.gateways.push({ ...device, devices: [] });
  } else {
    content.devices.push({ ...device, gatewayId: '2' });
    // A gateway is stored twice, among the gateways and among the devices. Loading reads the
    // served ids from the record among the devices, but both are written back, so both need the
    // new id.
    content.gateways[1].devices!.push('9');
    content.devices[1].devices!.push('9');
  }
  return content;
}

/**
 * Loading puts the devices in the order of the rooms, so only their order is evened out here; the
 * order of the other lists is compared as it is.
 */
const byId = (content: TemplateContent) => ({
  ...content,
  devices: content.devices.toSorted((a, b) => Number(a.id) - Number(b.id)),
});

describe('a template, loaded and uploaded again', () => {
  it.each(DEVICE_TYPES)('is the same with a %s', (type) => {
    const stored = withDevice(type);
    const back = overTheWire(upload(storeOf(reconfigTplData(stored))));
    expect(byId(back)).toEqual(withDevice(type));
    // Loading works on a clone, and what it was given must stay as it was.
    expect(stored).toEqual(withDevice(type));
  });

  it('keeps the holes in a list of keys', () => {
    const stored = demo();
    // The place in the list carries meaning: dropping the nulls would move the entry from place 1
    // to place 0.
    const payload = [null, { mode: 2, sceneId: 1 }, null];
    Object.assign(stored.devices[3], { payload });
    const { devices } = overTheWire(upload(storeOf(reconfigTplData(stored))));
    expect(devices.find(({ id }) => id === '4')?.payload).toEqual(payload);
  });

  // A list gives the icon of its first entry and a record its own, while "drop" is no JSON and is
  // taken as it stands.
  it.each([
    ['a list', '[{"name":"Leak","icon":"drop"}]'],
    ['one record', '{"name":"Leak","icon":"drop"}'],
    ['a name', 'drop'],
  ])('stores the name of an icon that is held as %s', (_, icon) => {
    const working = reconfigTplData(demo());
    working.devices.find(({ id }) => id === '6')!.icon = icon;
    expect(reconfigStoreTplData(working).devices.find(({ id }) => id === '6')?.icon).toBe('drop');
  });
});

describe('a loaded template', () => {
  it('passes over ids without a device, and devices without a room', () => {
    const stored = demo();
    stored.rooms[1].devlists = ['77', '6'];
    // Of these only 3 is left: 77 has no device, and 1 is the gateway itself, which would make a
    // ring.
    stored.devices[0].devices = ['3', '77', '1'];
    stored.constructedRooms.push({ name: 'B1' });
    const { rooms, devices, gateways, constructedRooms } = reconfigTplData(stored);
    expect(rooms[1].devices).toMatchObject([
      { id: '6', icon: '{"name":"Leak sensor","icon":"WaterDetector"}' },
    ]);
    // They come room by room, each once. Device 5 has a record but stands in no room any more, so
    // it is missing.
    expect(devices.map(({ id }) => id)).toEqual(['1', '3', '4', '6', '2', '7', '8']);
    expect(gateways[0]).toMatchObject({ devices: [{ id: '3' }], devIdList: ['3'] });
    // The floor added above has no room, and gets an empty list instead of falling out.
    expect(constructedRooms.map(({ rooms }) => rooms.length)).toEqual([2, 1, 0]);
  });

  it('counts the kinds of a room', () => {
    const stored = demo();
    stored.rooms[0].devlists = ['3', '4', '5'];
    expect(reconfigTplData(stored).rooms[0].devTypeLists).toMatchObject([
      { realType: 'VeltaSwitch_2gang', number: 2 },
      { realType: 'VeltaSceneSwitch_4gang', number: 1 },
    ]);
  });

  it('stands whatever the cloud holds', () => {
    // The ids are numbers here, both in the room's list and in the device. Both must become text,
    // or the room wouldn't find device 2 and the upload would lack it.
    const odd = { rooms: [null, { id: 1, devlists: [2] }], devices: [{ id: 2 }], scenes: 7 };
    const store = storeOf(reconfigTplData(templateContent(odd)));
    expect(upload(store).devices).toMatchObject([{ id: '2' }]);
  });

  it('lists a combined thermostat once for each function, however often it is stored', () => {
    const parts = withThermostatParts(reconfigTplData(withDevice('ThermostatMulti')).devices);
    // A part has the type of its function and only keeps the thermostat in `realType`, so a second
    // pass doesn't split it again.
    expect(withThermostatParts(parts)).toEqual(parts);
    expect(parts.filter(({ id }) => id === '9').map(({ type }) => type)).toEqual([
      'VeltaAirCondition',
      'VeltaFloorHeating',
      'VeltaFreshAir',
    ]);
  });

  it('is scanned when only battery devices have no code', () => {
    const [gateway, light] = reconfigTplData(demo()).devices;
    // Only the type name makes this one a battery device; the rest is taken from the gateway. So
    // the first check below fails on the light alone.
    const sensor = { ...gateway, typeName: 'Door Sensor (Battery)' };
    expect(scanCodeCompleted([sensor, light])).toBe(false);
    expect(scanCodeCompleted([sensor, { ...light, deviceId: 'a' }])).toBe(true);
  });
});

describe('the working template', () => {
  it('has its floors in the order in which the rooms name them', () => {
    const store = new Store();
    // Floors follow the first room that names them, so 1F comes before B2. "Nowhere" has no floor
    // number and falls out, and only the first hyphen of "2-Kitchen-diner" divides it.
    const names = ['2-Living room', '0-Store', 'Nowhere', '2-Kitchen-diner'];
    store.setToInstallRooms(
      names.map((fullName, id) => ({ id: `${id}`, name: '', fullName, devlists: ['1', '1'] })),
    );
    expect(store.getConstructedRooms()).toMatchObject([
      { name: '1F', rooms: [{ name: 'Living room', number: 1 }, { name: 'Kitchen-diner' }] },
      { name: 'B2', rooms: [{ name: 'Store', floor: 'B2', type: 'living' }] },
    ]);
  });

  // The next id is one above the highest. In the second case 8 is free but stays unused, and
  // counting the eight scenes would give 9, which is taken.
  it.each([
    [[], '1'],
    [['1', '2', '3', '4', '5', '6', '7', '9'], '10'],
  ])('with the scenes %j gives the next one the id %s', (ids, next) => {
    const store = new Store();
    store.setToInstallScenes(ids.map((id) => ({ id, name: id, lists: [], actionNum: 0 })));
    expect(store.generateSceneId()).toBe(next);
  });
});
