/*
 * Drives a `HomeModel` through the functions of `./devices` and its own setters, then reads the
 * result mostly from `view`, where types, names, order and connections are worked out. Two kinds
 * of change matter throughout: a new make-up discards the view and has it built again, while a new
 * state refreshes the affected entries in the existing one. The tests start with an empty model
 * and pin down which records are replaced, which are left alone and which readers are told.
 */
import { computed, signal } from '@angular/core';
import type { DeviceRecord } from '../model/device';
import { DEFAULT_ROOM_IMAGE } from '../model/home';
import {
  addDevice,
  addGateways,
  delDevice,
  getDeviceById,
  getIRControlIcon,
  isHomeGatewayMulti,
  multiBlegatewayControl,
} from './devices';
import { HomeModel } from './home-model';

const names: Record<string, string> = { Gateway_COO: 'Gateway', Socket_1gang: 'Socket 3 Pin' };
/**
 * `get` echoes its key and `table` ignores which table is asked for. There is no `language` here,
 * so with this text the view is never rebuilt for a change of language.
 */
const text = { get: (key: string) => key, list: () => [], table: () => names };

const device = (id: string, type: DeviceRecord['type'], rest: Partial<DeviceRecord> = {}) => ({
  id,
  type,
  ...rest,
});
const panel = (id: string, isMaster: number) => device(id, 'TouchPanelGateway', { isMaster });

describe('the home model', () => {
  let model: HomeModel;
  // One string for each entry, in the order of the view. Parts of a split device share an id, so
  // they appear as separate entries with the same first word.
  const shown = () => model.view.devices.map(({ id, type }) => `${id} ${type}`);

  beforeEach(() => (model = new HomeModel(text)));

  it('names what the user hasn’t named in the language of the moment', () => {
    const spoken = signal('en');
    const table = () => ({ Gateway_COO: spoken() === 'en' ? 'Gateway' : '智能网关' });
    model = new HomeModel({
      ...text,
      table,
      // It must be a getter: `view` reads `language` at each access, and that read ties the
      // `computed` to the signal. The view itself is built untracked, and a copied value would
      // stay `en`.
      get language() {
        return spoken();
      },
    });
    addGateways(model, device('hub', 'Gateway_COO'));
    const name = computed(() => model.view.device('hub')?.name);
    expect(name()).toBe('Gateway');
    spoken.set('zh');
    expect(name()).toBe('智能网关');
  });

  it('is followed by who reads it, and each reader hears only of what he has read', () => {
    const readers = {
      one: () => getDeviceById(model, '1'),
      lights: () => model.view.ofType('Light_1gang'),
      list: () => model.view.devices,
      rooms: () => [model.view.rooms, model.view.roster],
      main: () => model.mainGateway,
    };
    const heard: string[] = [];
    // A `computed` runs again only if something it read has changed, so the push inside it records
    // exactly the readers that were told.
    const live = Object.entries(readers).map(([name, read]) =>
      computed(() => [read(), heard.push(name)]),
    );
    // The first round of reads settles the readers and their dependencies, and its entries are
    // thrown away. What the second round adds is due to `change` alone, in the order of `readers`.
    const whoHears = (change: () => void) => {
      for (const read of live) read();
      heard.length = 0;
      change();
      for (const read of live) read();
      return heard.join(' ');
    };
    // Type and model stay the same, so this takes the path of a mere state change and the rooms
    // needn't be told.
    const report = (id: string) => () => model.changeDevice(id, (held) => ({ ...held, alive: 0 }));
    addDevice(model, device('2', 'Light_1gang'));
    model.rooms = [{ id: 'r', name: '2-Hall', devlists: ['1', '2'], image: DEFAULT_ROOM_IMAGE }];
    model.mainGateway = device('hub', 'Gateway_COO');

    // A new device alters the make-up, which the first four readers depend on. `main` reads
    // nothing but its own signal and stays quiet.
    expect(whoHears(() => addDevice(model, device('1', 'Switch_1gang')))).toBe(
      'one lights list rooms',
    );
    expect(whoHears(report('1'))).toBe('one list');
    expect(whoHears(report('2'))).toBe('lights list');
    // Type and serial match the gateway set before, so the hub is refreshed in place and neither
    // the rooms nor the lights are told.
    expect(whoHears(() => (model.mainGateway = device('hub', 'Gateway_COO', { alive: 0 })))).toBe(
      'list main',
    );
  });

  it.each<[string, DeviceRecord, string[]]>([
    ['a plain device', device('1', 'Switch_1gang'), ['1 Switch_1gang']],
    ['the virtual security node', device('VIRTSECURITYNODE', 'ThirdPartyDevice'), []],
    [
      'an air conditioner of the product line',
      device('1', 'AirCondition', { modelId: 'ZEL001' }),
      ['1 VeltaAirCondition'],
    ],
    [
      'an air conditioner of the classic series',
      device('1', 'AirCondition', { modelId: 'ZEL016' }),
      ['1 AirCondition'],
    ],
    [
      'a thermostat of two functions',
      device('1', 'ThermostatMulti', { payload: { support: 5 } }),
      ['1 VeltaAirCondition', '1 VeltaFreshAir'],
    ],
    [
      'a thermostat of no function',
      device('1', 'ThermostatMulti', { payload: { support: 8 } }),
      [],
    ],
    ['a sub-gateway', device('1', 'SubGateway_COO'), []],
  ])('takes %s', (_, reported, expected) => {
    // The type may be changed or split on the way in: support 5 yields two entries under id 1,
    // support 8 yields none, and the model id decides between the two kinds of air conditioner.
    addDevice(model, reported);
    expect(shown()).toEqual(expected);
  });

  it('keeps the state of a device that is reported twice, and takes what it lacks', () => {
    addDevice(model, device('1', 'Switch_1gang', { alive: 0 }));
    addDevice(model, device('1', 'Switch_2gang', { alive: 1, modelId: 'ZEL001' }));

    // What is held wins over the second report, so type and `alive` stay, and just the missing
    // `modelId` is filled in. Comparing the whole list also rules out a second entry.
    expect(model.devices).toEqual([device('1', 'Switch_1gang', { alive: 0, modelId: 'ZEL001' })]);
  });

  it('always has locks of the Tuya platform online', () => {
    addDevice(model, device('1', 'Lock_K591', { alive: 0 }));
    // Read from the records and not from `view`, so the state was already replaced when the lock
    // was added.
    expect(model.devices[0].alive).toBe(1);
  });

  it('lists the hub first, then the panels, and the devices as served by the master panel', () => {
    addDevice(model, device('lamp', 'Light_1gang', { gateway: 'A' }));
    for (const gateway of [panel('A', 0), panel('B', 1)]) addGateways(model, gateway);
    model.mainGateway = device('hub', 'Gateway_COO');

    expect(model.view.devices.map(({ id }) => id)).toEqual(['hub', 'B', 'A', 'lamp']);
    // The lamp was reported with gateway A. The view puts the master in its place, and the record
    // keeps A, which is why A comes back once B is no longer master.
    expect(model.view.device('lamp')?.gateway).toBe('B');

    model.changeGateway('B', (gateway) => ({ ...gateway, isMaster: 0 }));
    expect(model.view.device('lamp')?.gateway).toBe('A');
  });

  it('draws no hub for a touch panel that was reached on the local network', () => {
    addGateways(model, panel('A', 1));
    // The serial equals the panel's id, so both records mean one device and the panel's entry
    // stands for it. With another serial the hub gets an entry of its own.
    model.mainGateway = { sn: 'A', ver: '1.7.0', type: 'Gateway_COO', alive: 1 };
    expect(shown()).toEqual(['A TouchPanelGateway']);

    model.mainGateway = { ...model.mainGateway, sn: 'hub' };
    expect(shown()).toEqual(['hub Gateway_COO', 'A TouchPanelGateway']);

    // Same type and serial: the view isn't rebuilt, so this new state has to reach the hub's entry
    // through the refresh.
    model.mainGateway = { ...model.mainGateway, alive: 0 };
    expect(model.view.device('hub')?.alive).toBe(0);
  });

  it('names devices as the cloud does, else by their type', () => {
    addDevice(model, device('1', 'Socket_1gang', { modelId: '_TZ321A_fynappgg', name: 'x' }));
    addDevice(model, device('2', 'Socket_1gang', { modelId: '_TZ321A_fynappgg' }));
    addGateways(model, panel('A', 1));
    // A panel's icon can hold a JSON list of channels. With no name given for A, the first
    // channel's name becomes that of the panel.
    const channels = JSON.stringify([{ name: 'Hall panel' }, { name: 'Hall light' }]);
    model.descriptions = { names: { 2: 'Kettle' }, icons: { 2: 'fan', A: channels } };

    // The name `x` in the first socket's own record isn't used: without a description, the name
    // comes from the type. The icon falls back to the type as well.
    expect(model.view.devices.map(({ name, icon, type }) => [name, icon, type])).toEqual([
      ['Hall panel', channels, 'TouchPanelGateway'],
      ['Socket 3 Pin', 'VeltaSocket_1gang', 'VeltaSocket_1gang'],
      ['Kettle', 'fan', 'VeltaSocket_1gang'],
    ]);
  });

  it('shows a new state without touching the other devices, or what readers already hold', () => {
    for (const id of ['1', '2']) addDevice(model, device(id, 'Switch_1gang', { alive: 1 }));
    const [first, second] = model.view.devices;

    model.changeDevice('2', (held) => ({ ...held, alive: 0 }));

    // `toBe` compares identity: a list may skip the first device because its object is the same
    // one. `second` still shows 1, since the change made a new record.
    expect(model.view.devices[0]).toBe(first);
    expect(model.view.devices[1].alive).toBe(0);
    expect(second.alive).toBe(1);
  });

  it('finds the panel, not its lights, by their common id, and gives a copy', () => {
    addDevice(model, device('A', 'VeltaSwitch_2gang', { payload: { status: { 1: 0 } } }));
    addGateways(model, panel('A', 1));
    // `changeDevice` looks among the devices and not the gateways, so the shared id leads to the
    // lights here, whereas `getDeviceById` prefers the panel.
    model.changeDevice('A', (light) => ({ ...light, payload: { status: { 1: 1 } } }));

    const copy = getDeviceById(model, 'A')!;
    copy.name = 'mine';

    expect(copy.type).toBe('TouchPanelGateway');
    expect(model.view.device('A')?.name).not.toBe('mine');
    expect(model.view.devices[1].payload).toEqual({ status: { 1: 1 } });
  });

  it('removes a device with all its parts, and an infrared hub with what it steers', () => {
    addDevice(model, device('1', 'ThermostatDual', { payload: { support: 3 } }));
    addDevice(model, device('ir', 'IRControl'));
    addDevice(model, device('tv', 'tv', { irDeviceId: 'ir' }));

    delDevice(model, '1');
    // The television is never removed by its own id; it has to go because its `irDeviceId` names
    // this hub.
    delDevice(model, 'ir');

    expect(shown()).toEqual([]);
  });

  it.each([
    ['a hub alone', [], {}, false],
    ['a hub with a sub-gateway', [], { s: device('s', 'SubGateway_COO') }, true],
    ['a hub and a panel', [panel('A', 1)], undefined, true],
  ])('offers a choice of gateways for %s: %s', (_, gateways, subGateways, expected) => {
    // The hub is present in each row, so the answer depends on what stands beside it: an empty
    // record of sub-gateways adds no choice, while one sub-gateway or one panel does.
    model.mainGateway = device('hub', 'Gateway_COO');
    gateways.forEach((gateway) => addGateways(model, gateway));
    model.subGateways = subGateways;
    expect(isHomeGatewayMulti(model)).toBe(expected);
  });

  it('lets every smart socket pass on a command, the bound one first', () => {
    for (const id of ['a', 'b', 'c']) addDevice(model, device(id, 'BlemeshGateway'));
    // The bound socket moves to the front and the others keep the order in which they were added.
    expect(multiBlegatewayControl(model, 'b')).toBe('b,a,c');
    expect(multiBlegatewayControl(model, '')).toBe('a,b,c');
  });

  describe('with an infrared hub', () => {
    // In the view a remote's id is joined from `rid` and `roomId`, so this one becomes `r1-7` and
    // the fan `r2-7`.
    const tv = { rid: 'r1', roomId: '7', type: 'tv', name: 'Television' };
    const fan = { ...tv, rid: 'r2', type: 'fan', name: 'Fan' };
    const remote = (id: string, name: string) => ({ id, name }) as DeviceRecord;

    beforeEach(() => {
      addDevice(model, device('ir', 'IRControl', { alive: 1, gateway: 'hub' }));
      // No device has the id `gone`, so the view has to leave it out of the room's list.
      model.rooms = [
        { id: '7', name: '2-Hall', devlists: ['gone', 'ir'], image: { key: '', isDefault: true } },
      ];
    });

    const keep = (...irDevices: object[]) => {
      // The television stands in two entries and a third is null, so a reader of this text must
      // drop the repetition and get past the gap.
      const icon = JSON.stringify({ rooms: [{ irDevices }, { irDevices: [tv] }, null] });
      model.descriptions = { names: {}, icons: { ir: icon } };
    };

    it('lists each remote once, after the hub and with its connection', () => {
      keep(tv, fan);

      expect(shown()).toEqual(['ir IRControl', 'r1-7 tv', 'r2-7 fan']);
      expect(model.view.device('r2-7')).toMatchObject({ alive: 1, gateway: 'hub', name: 'Fan' });
      // The room itself names just the hub; the remotes are put in behind it from the icon text.
      expect(model.view.rooms[0].devlists).toEqual(['ir', 'r1-7', 'r2-7']);

      // The report names the hub alone, yet the remotes take their connection from it, so
      // refreshing the hub must reach them too.
      model.changeDevice('ir', (hub) => ({ ...hub, alive: 0 }));
      expect(model.view.device('r2-7')?.alive).toBe(0);
    });

    it.each([
      ['adds a remote', remote('r9-7', 'New'), false, ['Television', 'Fan', 'New']],
      ['replaces a remote', remote('r2-7', 'New'), false, ['Television', 'New']],
      ['removes a remote', remote('r2-7', 'Fan'), true, ['Television']],
      ['leaves all when there is none to remove', remote('r9-7', 'x'), true, ['Television', 'Fan']],
    ])('%s in the text that the cloud keeps', (_, changed, isDelete, expected) => {
      keep(tv, fan);
      const { rooms } = JSON.parse(getIRControlIcon(model, 'ir', changed, isDelete));
      // The remote is matched by its joined id: `r2-7` replaces the fan where it stands, while the
      // unknown `r9-7` is appended, or ignored when deleting.
      expect(rooms[0].irDevices.map(({ name }: DeviceRecord) => name)).toEqual(expected);
      // The other two entries, the null one included, must survive the edit, because the result
      // replaces the whole text.
      expect(rooms).toHaveLength(3);
    });

    it('writes that text for a hub that has none yet', () => {
      const icon = getIRControlIcon(model, 'ir', remote('r1-7', 'Television'));
      expect(JSON.parse(icon)).toEqual({ rooms: [{ irDevices: [remote('r1-7', 'Television')] }] });
      // A hub that the home doesn't have gives an empty text, unlike a known hub without an icon,
      // for which a first entry is made.
      expect(getIRControlIcon(model, 'gone', remote('r1-7', 'Television'))).toBe('');
    });
  });
});
