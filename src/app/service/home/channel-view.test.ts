import type { DeviceRecord, Equipment } from '../model/device';
import {
  getAllEquipments,
  getDeviceRoomName,
  getNoRoomDeviceFloorRoom,
  getNoRoomDeviceRoom,
  getWidgetSensorDevice,
  updateEquipmentsName,
} from './channel-view';
import { addDevice, addGateways } from './devices';
import { HomeModel } from './home-model';
import { getSPSChilds, isBleDeviceOverLimited } from './smart-sockets';

const floors = ['B2', 'B1', '1F', '2F', '3F', '4F', '5F', 'Other'];
const text = {
  get: (key: string) => (key === 'manage.default_room' ? 'Default room' : key),
  list: () => floors,
  table: () => ({}),
};
const image = { key: 'living-1', isDefault: true };
const listed = (...names: string[]) =>
  JSON.stringify(names.map((name) => ({ name, icon: `icon-${name}` })));

describe('the channels of a home', () => {
  let model: HomeModel;

  /** Puts devices with their names and icons into the kitchen. */
  const add = (...devices: (DeviceRecord & { name: string })[]) => {
    devices.forEach((device) => addDevice(model, device));
    const { names, icons } = model.descriptions;
    model.descriptions = {
      names: { ...names, ...Object.fromEntries(devices.map(({ id, name }) => [id, name])) },
      icons: {
        ...icons,
        ...Object.fromEntries(devices.map(({ id, icon }) => [id, icon ?? ''])),
      },
    };
    model.rooms = [{ id: 'k', name: '2-Kitchen', devlists: devices.map(({ id }) => id), image }];
  };
  const shown = (list: readonly Equipment[]) =>
    list.map(({ name, switchIndex, icon }) => [name, switchIndex, icon].join(' '));

  beforeEach(() => (model = new HomeModel(text)));

  it.each<[string, Partial<DeviceRecord> & Pick<DeviceRecord, 'type'>, string[]]>([
    [
      'numbers what has no names',
      { type: 'Switch_3gang' },
      ['Hall1 1 Switch_3gang', 'Hall2 2 Switch_3gang', 'Hall3 3 Switch_3gang'],
    ],
    ['leaves a single channel its name', { type: 'Curtain_1gang' }, ['Hall 1 curtain']],
    [
      'names channels as the user does',
      { type: 'Switch_2gang', icon: listed('A') },
      ['A 1 icon-A', 'Hall2 2 Switch_2gang'],
    ],
    [
      'shows a free switch as one',
      { type: 'BlemeshFreeLocationSwitch_2gang', icon: listed('A', 'B') },
      ['A B 1 icon-A'],
    ],
    [
      'shows the socket of five pins as one',
      { type: 'Socket_1gang', modelId: '_TZ321A_itzfcbxx' },
      ['Hall 1 Socket_2gang'],
    ],
    [
      'tells the lights of a touch panel from the panel itself',
      {
        type: 'VeltaSwitch_2gang',
        icon: JSON.stringify([
          { name: 'Panel', icon: 'TouchPanelGateway' },
          { name: 'A', icon: 'fan' },
          { name: 'B', icon: 'tv' },
        ]),
      },
      ['A 1 fan', 'B 2 tv'],
    ],
    ['leaves other devices whole', { type: 'Light_1gang' }, ['Hall  Light_1gang']],
  ])('%s', (_, device, expected) => {
    add({ id: '1', name: 'Hall', ...device });
    expect(shown(getAllEquipments(model))).toEqual(expected);
  });

  it('come after the other devices, for the home or one room', () => {
    add({ id: '1', name: 'Elsewhere', type: 'PIRSensor' });
    add(
      { id: '2', name: 'Switch', type: 'Switch_2gang' },
      { id: '3', name: 'Door', type: 'DoorSensor' },
    );
    const names = (roomId?: string) => getAllEquipments(model, roomId).map(({ name }) => name);

    expect(names()).toEqual(['Elsewhere', 'Door', 'Switch1', 'Switch2']);
    expect(names('k')).toEqual(['Door', 'Switch1', 'Switch2']);
    expect(names('gone')).toEqual([]);
  });

  it('give their names to lists of devices, not to the devices themselves', () => {
    add(
      { id: '1', name: 'Switch', type: 'Switch_2gang', icon: listed('A', 'B') },
      { id: '2', name: 'Door', type: 'DoorSensor' },
      {
        id: '3',
        name: 'Keys',
        type: 'AuxiliarySwitch_2gang',
        icon: listed('Up', 'Down'),
        payload: { 1: { bindDstAddr: 'x', bindDstEp: 2 }, 2: { bindDstAddr: '' } },
      },
    );
    const list = [...model.view.devices];
    updateEquipmentsName(list);

    expect(list.map(({ name }) => name)).toEqual(['A B', 'Door', 'Down']);
    expect(model.view.device('1')?.name).toBe('Switch');
  });

  it('tells the widgets where the sensors are', () => {
    add({ id: '1', name: 'Lost', type: 'PIRSensor' });
    add({ id: '2', name: 'Door', type: 'DoorSensor', icon: 'door' });

    model.unclear = new Set(['gas']);
    const [gas, gone] = ['gas', 'gone'].map((id) => ({
      ...{ id, name: id, type: 'CombustibleGasDetector', icon: '' },
      ...{ floor: 0, room: '' },
    }));
    expect(getWidgetSensorDevice(model, [gas, gone])).toEqual([
      { id: '1', name: 'Lost', type: 'PIRSensor', icon: 'PIRSensor', floor: 0, room: '' },
      { id: '2', name: 'Door', type: 'DoorSensor', icon: 'door', floor: 2, room: 'Kitchen' },
      gas,
    ]);
    expect(getDeviceRoomName(model, '1')).toEqual({ floorName: '', roomName: '' });
    expect(getDeviceRoomName(model, '2')).toEqual({ floorName: '1F', roomName: 'Kitchen' });
  });

  it('gathers in a room of their own the devices that are in none', () => {
    add({ id: '1', name: 'Switch', type: 'Switch_1gang' });
    model.mainGateway = { id: 'hub', type: 'Gateway_COO' };
    expect(getNoRoomDeviceRoom(model)).toBeUndefined();

    // The panel and its lights.
    addGateways(model, { id: 'panel', type: 'TouchPanelGateway' });
    addDevice(model, { id: 'panel', type: 'VeltaSwitch_2gang' });

    const room = { id: '0', active: 1, image };
    expect(getNoRoomDeviceRoom(model)).toEqual({
      ...room,
      name: '7-Default room',
      devlists: ['panel'],
    });
    expect(getNoRoomDeviceFloorRoom(model)).toEqual({
      name: 'Other',
      rooms: [{ ...room, name: 'Default room', floor: 'Other', devices: ['panel'], number: 1 }],
    });
  });

  it('lists the Bluetooth devices of all smart sockets for any of them', () => {
    add({ id: '1', name: 'Lost', type: 'curtainMotor_battery', gateway: 'other' });
    add(
      { id: '2', name: 'Lights', type: 'BlemeshSwitch_2gang', icon: listed('A', 'B') },
      { id: '3', name: 'Plug', type: 'BlemeshGateway' },
    );
    const children = getSPSChilds(model, { type: 'BlemeshGateway' });

    expect(children.map(({ name, roomName }) => [name, roomName])).toEqual([
      ['Lost', undefined],
      ['A B', '1F-Kitchen'],
    ]);
    expect(getSPSChilds(model, { type: 'Switch_1gang' })).toEqual([]);
  });

  it('has room for 30 Bluetooth devices, smart sockets among them', () => {
    addDevice(model, { id: 'socket', type: 'BlemeshGateway' });
    for (let id = 2; id < 30; id++) addDevice(model, { id: `${id}`, type: 'auxSwitch_1gang' });
    expect(isBleDeviceOverLimited(model)).toBe(false);

    addDevice(model, { id: '30', type: 'BlemeshSwitch_1gang' });
    expect(isBleDeviceOverLimited(model)).toBe(true);
  });
});
