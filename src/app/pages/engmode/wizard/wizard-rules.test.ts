/*
 * Checks the rules that the wizard's helpers keep, from naming the devices of a room to binding
 * scenes to keys. Rooms with devices come from kitchen, which numbers them from 1 in the order of
 * its arguments, though sorting may change their places; the ids expected in the cases rest on
 * that numbering. Small builders make the scenes, automations and switching actions that refer to
 * these ids.
 */
import { english } from '../../../../test-texts';
import type { DeviceType } from '../../../service/device/device-types';
import { formatAutomation } from '../../../service/intelligent/editing-form';
import { Surroundings } from '../../../service/intelligent/stored-steps';
import type { SceneAction } from '../../../service/model/scene';
import type {
  TemplateAutomation,
  TemplateDevice,
  TemplateScene,
} from '../../../service/model/template';
import { checkedAutomation, checkedScene } from '../add-scene/scene-check';
import { channelFaults, withNames } from '../complete-device-info/channel-names';
import { houseFault, namedIds, newRoom, nextDeviceId, withFloor } from '../create-template/house';
import { nameDevices, newDevice } from '../create-template/new-device';
import {
  assigned,
  isOffered,
  isOverloaded,
  withReadings,
} from '../improve-gateway-info/assignment';
import { withKeys } from './key-bindings';
import { type Room, changeDevices, devicesOf, gatewaysOf, settled, wizardRooms } from './rooms';

/**
 * A floor's place in this list is the number that begins a room's fullName: '1F' stands at 2, so
 * the kitchen gets '2-Kitchen'.
 */
const FLOORS = ['B2', 'B1', '1F', '2F', '3F', '4F', '5F', 'Other'];
const [PANEL, LAMP] = ['TouchPanelGateway', 'VeltaSwitch_1gang'] as const;

const times = (count: number, kind: DeviceType) => Array<DeviceType>(count).fill(kind);
const ids = (from: number, count: number) =>
  new Set(Array.from({ length: count }, (_, index) => String(from + index)));

/** Its devices have the ids 1, 2, 3 … in the order given. */
function kitchen(...kinds: DeviceType[]): Room {
  const room = newRoom(1, 'Kitchen', '1F');
  const devices = kinds.map((kind, index) => newDevice(kind, String(index + 1), room, english));
  // Naming comes first, as settled then builds the room's and the gateways' lists from the named
  // devices.
  return settled([nameDevices({ ...room, devices }, english)], FLOORS)[0];
}

const channels = ({ devices }: Room) =>
  devices.map(({ iconDevice }) => iconDevice.map(({ name }) => name).join(', '));
const scene = (id: string, name: string, ...lists: SceneAction[]): TemplateScene => ({
  id,
  name,
  lists,
  actionNum: lists.length,
});
const automation = (trigger: object[], action: object[]): TemplateAutomation => ({
  id: '9',
  name: 'Auto',
  actionNum: action.length,
  trigger: JSON.stringify(trigger),
  action: JSON.stringify(action),
});
/**
 * Status is keyed by the channel's number. No device in these cases is called 'Old', so a name
 * that was looked up can be told from the stored one.
 */
const switching = (id: string, channel = 1): SceneAction => ({
  type: 'device',
  id,
  name: 'Old',
  payload: { status: { [channel]: 1 } },
  device: { name: 'Old', type: 'VeltaSwitch_2gang' },
});

describe('the devices of a room', () => {
  // prettier-ignore
  it.each<[DeviceType[], string[], string[]]>([
    [['VeltaSwitch_2gang', LAMP], ['Light1', 'Light2, Light3'], ['KitchenLight1', 'KitchenLight2']],
    [['VeltaSocket_1gang', 'VeltaCurtain_2gang'], ['Curtain1, Curtain2', 'Socket 3 Pin'], ['KitchenCurtain1', 'KitchenSocket 3 Pin1']],
    [times(2, 'VeltaAirCondition'), ['A.C.1', 'A.C.2'], ['KitchenA.C.1', 'KitchenA.C.2']],
    [['SwitchGateway'], ['Switch Gateway1, Switch GatewayLight1, Switch GatewayLight2'], ['KitchenSwitch Gateway1']],
    [['ThermostatDual'], ['two-in-oneThermostat(A/C)1, two-in-oneThermostat(Floor Heating)1'], ['KitchenThermostat(2-in-1)1']],
  ])('%j are sorted and named', (kinds, channelNames, deviceNames) => {
    const room = kitchen(...kinds);
    expect(channels(room)).toEqual(channelNames);
    expect(room.devices.map(({ name }) => name)).toEqual(deviceNames);
    // Naming a room that is already named must change nothing, or names would shift on each run.
    expect(nameDevices(room, english)).toEqual(room);
  });

  it('keep the names that the installer has seen, and a new one takes none of them', () => {
    // withNames fixes the two names of the switch. Sorting still puts the new lamp first, but it
    // takes the next free number, 3; in the first case above, where nothing is fixed, the lamp
    // comes second to none and gets Light1.
    const [room] = changeDevices([kitchen('VeltaSwitch_2gang')], (device) => withNames(device));
    const devices = [...room.devices, newDevice(LAMP, '2', room, english)];
    expect(channels(nameDevices({ ...room, devices }, english))).toEqual([
      'Light3',
      'Light1, Light2',
    ]);
  });

  it('are named after their first channel, but for switches, curtains and sockets', () => {
    const names = kitchen(PANEL, LAMP, 'WaterDetector').devices.map(
      (device) => withNames(device).name,
    );
    expect(names).toEqual(['TouchPanelGateway1', 'KitchenLight1', 'Water Detector']);
  });

  it('may have neither an empty name, nor one twice', () => {
    // Each device gets three channels: 'Lamp', a blank and its own id. 'Lamp' stands on both
    // devices and is repeated; the blank does too, but counts as empty; '1' and '2' differ, so
    // place 2 has no fault.
    const named = (device: TemplateDevice) =>
      withNames(
        device,
        ['Lamp', ' ', device.id].map((name) => ({ name, icon: '' })),
      );
    const [room] = changeDevices([kitchen(...times(2, 'VeltaSwitch_3gang'))], named);
    expect(channelFaults(room)).toEqual({
      '1/0': 'repeated',
      '1/1': 'empty',
      '2/0': 'repeated',
      '2/1': 'empty',
    });
  });

  it('get no id by which a scene, an automation or a reading still means another', () => {
    const payload = { mainParams: '[{"id":"4"}]' };
    const rooms = changeDevices([kitchen(PANEL)], (device) => ({ ...device, payload }));
    const auto = automation([switching('3')], [{ type: 'scene', id: '5' }]);
    const named = namedIds(rooms, [scene('5', 'Back', switching('2'))], [auto]);
    // Device 1 exists, the scene means 2, the automation 3 and the reading 4. The action with id
    // '5' runs a scene, which takes no device id, so 5 is free.
    expect(nextDeviceId(devicesOf(rooms), named)).toBe('5');
  });
});

describe('the house', () => {
  it.each<[DeviceType[], string | undefined]>([
    [[LAMP], 'add_gateway_tip'],
    [[PANEL, ...times(100, 'ThermostatMulti')], undefined],
    [[PANEL, ...times(101, LAMP)], 'device_limit'],
    [[...times(4, PANEL), ...times(400, LAMP)], undefined],
    [times(5, 'SwitchGateway'), 'gateway_limit'],
  ])('keeps to its limits (%#)', (kinds, fault) => {
    // Exactly 100 devices for one gateway, or 400 for four, are still allowed; 101 devices or a
    // fifth gateway break a limit.
    expect(houseFault([kitchen(...kinds)])).toBe(fault);
  });

  it('may have a name once on each floor', () => {
    expect(houseFault([kitchen(PANEL), newRoom(2, 'Kitchen', '2F')])).toBeUndefined();
    expect(houseFault([kitchen(PANEL), newRoom(2, 'Kitchen', '1F')])).toBe('exist_invalid_room');
  });

  it.each([
    [['1F'], '3F', ['3F', '1F']],
    [['1F', 'B2'], 'Other', ['1F', 'Other', 'B2']],
    [['1F', 'Other'], 'B2', ['1F', 'B2', 'Other']],
  ])('with %j gets %s in its place', (floors, added, expected) => {
    // Floors already there keep their order. 'Other' and 'B2' can stand either way round:
    // whichever is added later goes right after '1F'.
    expect(withFloor(floors, added, FLOORS)).toEqual(expected);
  });

  it('keeps its floors when it was planned in another language', () => {
    // The stored floor name is passed over: the 3 in '3-Kitchen' picks FLOORS[3], '2F', for the
    // room and then for its lamp.
    const [room] = wizardRooms(
      [{ ...kitchen(LAMP), floor: '二楼', fullName: '3-Kitchen' }],
      FLOORS,
    );
    expect(room).toMatchObject({ floor: '2F', fullName: '3-Kitchen', devices: [{ floor: '2F' }] });
  });
});

describe('the gateways', () => {
  // settled has to follow assigned, since it builds devIdList from each device's gatewayId.
  const serve = (rooms: Room[], gateway: string, devices: Set<string>) =>
    settled(assigned(rooms, gateway, devices), FLOORS);
  const offeredTo = (rooms: Room[], gateway: string) =>
    devicesOf(rooms)
      .filter((device) => isOffered(device, gateway))
      .map(({ id }) => id);

  it('are offered no device of another, until that lets go or is gone', () => {
    const rooms = serve([kitchen(PANEL, PANEL, LAMP, LAMP)], '1', ids(3, 1));
    expect(gatewaysOf(rooms).map(({ devIdList }) => devIdList)).toEqual([['3'], []]);
    expect(offeredTo(rooms, '2')).toEqual(['4']);
    expect(offeredTo(serve(rooms, '1', new Set()), '2')).toEqual(['3', '4']);
    // Dropping the first device takes gateway 1 away. settled then empties the gatewayId of lamp
    // 3, which pointed there, and the lamp is free again.
    const without = settled([{ ...rooms[0], devices: rooms[0].devices.slice(1) }], FLOORS);
    expect(offeredTo(without, '2')).toEqual(['3', '4']);
  });

  it.each([
    [60, false],
    [61, true],
  ])('of which one has 40 devices, beside %i free ones, are overloaded: %s', (free, expected) => {
    // Ids 1 and 2 are the panels, so 3 to 42 are the 40 served lamps. With 60 free ones that makes
    // 100, still allowed; with 61 it makes 101.
    const rooms = [kitchen(PANEL, PANEL, ...times(40 + free, LAMP))];
    expect(isOverloaded(serve(rooms, '1', ids(3, 40)))).toBe(expected);
  });

  it('show no reading of a device that is gone', () => {
    const read = (...sensors: string[]) => {
      const mainParams = JSON.stringify(sensors.map((id) => ({ id })));
      return gatewaysOf(
        withReadings([kitchen(PANEL, 'AirQualitySensor')], { id: '1', mainParams }),
      )[0].payload;
    };
    expect(read('7', '2')).toEqual({ mainParams: '[{"id":"2"}]' });
    // With no reading left, mainParams goes altogether instead of staying as an empty list.
    expect(read('7')).toEqual({});
  });
});

describe('scenes and automations', () => {
  // The panel has id 1 and the switch id 2; id 3 below therefore stands for a device that is gone.
  const devices = kitchen(PANEL, 'VeltaSwitch_2gang').devices.map((device) => withNames(device));
  const arming = { type: 'security', id: 'VIRTSECURITYNODE' };

  it.each<[string, SceneAction, TemplateDevice[], boolean]>([
    ['its device is there', switching('2'), devices, false],
    ['its device is gone', switching('3'), devices, true],
    ['it arms a house without sensors', arming, devices, true],
    ['it arms a house with a sensor', arming, kitchen('WaterDetector').devices, false],
  ])('a scene is marked or not when %s', (_, action, all, missed) => {
    expect(checkedScene(scene('1', 'Back', action), all).missed).toBe(missed);
  });

  it('an automation is marked for its devices only', () => {
    // Scene 8 exists nowhere here, yet only the missing device 3 marks the automation.
    const runs = [{ type: 'scene', id: '8' }];
    expect(checkedAutomation(automation([switching('3')], runs), devices).missed).toBe(true);
    expect(checkedAutomation(automation([{ type: 'timer' }], runs), devices).missed).toBe(false);
  });

  it("take the names that their channels bear now, a gateway's lights too", () => {
    // Channel 2 of the switch is 'Light2'. A gateway's channel list begins with the gateway
    // itself, so its channel 1 is the entry after that.
    const { lists } = checkedScene(
      scene('1', 'Back', switching('2', 2), switching('1', 1)),
      devices,
    );
    expect(lists.map(({ name, device }) => [name, device?.name])).toEqual([
      ['Light2', 'Light2'],
      ['TouchPanelGatewayLight1', 'TouchPanelGatewayLight1'],
    ]);
  });

  it("an automation finds a gateway's lights again when it is edited", () => {
    const ranges = { getRangeText: () => '', isValidRange: () => true };
    const { conditions, actions } = formatAutomation(
      automation([switching('1', 1)], [switching('1', 2)]),
      new Surroundings(devices, ranges, [], true),
    );
    expect([...conditions, ...actions]).toMatchObject([
      { name: 'TouchPanelGatewayLight1', isDelete: false },
      { name: 'TouchPanelGatewayLight2', isDelete: false },
    ]);
  });
});

describe('the keys of a panel', () => {
  const [panel] = kitchen('VeltaSceneSwitch_4gang').devices;
  const [back, leave] = [scene('1', 'Back'), scene('2', 'Leave')];

  it('follow their scenes, and are free once those are gone', () => {
    const scenes = [back, leave];
    const bound = withKeys(withKeys(panel, scenes, { key: 1, scene: back }), scenes, {
      key: 3,
      scene: leave,
    });
    const marked = { ...bound, wantDelete: [true, false, true] };
    const after = withKeys(marked, [{ ...leave, name: 'Away' }]);
    // Scene 1 is gone, so the entry of key 1 isn't copied. Key 3 still holds sceneId 2, which
    // finds the scene under its new name.
    expect(after.payload).toEqual({ 3: { mode: 2, sceneId: 2 } });
    // There are six labels even for four keys, since withKeys goes through FREE_KEYS. The deletion
    // mark of key 1 falls away with its scene; key 3 keeps its mark.
    expect(after).toMatchObject({
      scenes: [1, 2, 'Away', 4, 5, 6],
      wantDelete: [false, false, true],
    });
  });

  it('stay a list where they were one', () => {
    // Id 0 matches no scene, so key 1 stays free.
    const older = { ...panel, payload: [{ sceneId: 0 }, { sceneId: 0 }] as never };
    const { payload } = withKeys(older, [back], { key: 2, scene: back });
    // The index is the key's own number, so place 0 belongs to no key. Places 0 and 1 are holes,
    // which JSON writes as null.
    expect(JSON.stringify(payload)).toBe('[null,null,{"mode":2,"sceneId":1}]');
  });
});
