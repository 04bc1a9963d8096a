/*
 * Checks that stored scene and automation records turn back into editor steps that carry the names
 * their devices bear now. Most cases are rows of one table: a stored action goes through `read`
 * into `getSceneActions`, and the step that comes out is compared with the fields the row lists.
 * The last case feeds in values of the wrong kind and also takes the path for automation
 * conditions. All cases share one home, `devices` and `ranges`, so a changed record there can
 * alter several results.
 */
import type { DeviceRecord } from '../model/device';
import type { SceneStep } from '../model/scene';
import { Surroundings, getAutomationConditions, getSceneActions } from './stored-steps';

/**
 * Builds the JSON text that a device record holds as `icon`, with entries in channel order: for
 * `wall`, status key 2 leads to the second name, Right.
 */
const channels = (...names: string[]) =>
  JSON.stringify(names.map((name) => ({ name, icon: 'desk-lamp' })));

/**
 * Some ids clash on purpose. Both `climate` records share one id and differ by type, while the two
 * fans share a `rid` and differ by hub. A stored action with hub `hub` and device id `fan-1` skips
 * that record, whose hub is `next`, and falls back to `rid` plus hub, which gives `fan-2`. The ids
 * `sold` and `gone` must stay absent.
 */
const devices = [
  { id: 'light', type: 'Light_1gang', name: 'Ceiling light' },
  { id: 'wall', type: 'Switch_2gang', name: 'Wall', icon: channels('Left', 'Right') },
  { id: 'bare', type: 'Switch_2gang', name: 'Bare' },
  { id: 'panel', type: 'TouchPanelGateway', name: 'Panel', icon: channels('Panel', 'One', 'Two') },
  ...(['VeltaAirCondition', 'VeltaFreshAir'] as const).map((type) => ({
    id: 'climate',
    type,
    name: 'Climate',
    icon: JSON.stringify([
      { icon: 'VeltaAirCondition', name: 'Cooling' },
      { icon: 'VeltaFreshAir', name: 'Air' },
    ]),
    payload: { support: 5 },
  })),
  { id: 'hub', type: 'IRControl', name: 'Hub' },
  { id: 'tv-1', type: 'tv', name: 'Television', irDeviceId: 'hub' },
  { id: 'box-1', type: 'customize', name: 'Box', command: [{ id: 'k1', name: 'Mute' }] },
  { id: 'fan-1', rid: 'fan', type: 'fan', name: 'Study fan', irDeviceId: 'next' },
  { id: 'fan-2', rid: 'fan', type: 'fan', name: 'Cinema fan', irDeviceId: 'hub' },
  { id: 'door', type: 'DoorSensor', name: 'Door' },
] as DeviceRecord[];

const ranges = {
  getRangeText: (id: unknown) => ({ 999: 'The whole house', 1: 'Night' })[Number(id)] ?? '',
  // Range 1 has a text but isn't valid, so its step is marked by this check and not for want of a
  // name.
  isValidRange: (id: unknown) => Number(id) !== 1,
};

/**
 * The spread comes last, so a row may set its own type. `isGone` keeps its default, so whatever
 * isn't found counts as gone.
 */
const read = (action: Partial<SceneStep>) =>
  getSceneActions([{ type: 'device', ...action }], new Surroundings(devices, ranges))[0];

describe('reading what a scene does', () => {
  it.each<[string, Partial<SceneStep>, object]>([
    [
      'names a device as it is called now',
      { id: 'light', name: 'Old name', payload: { status: { 1: 1 } } },
      { name: 'Ceiling light', isDelete: false },
    ],
    [
      'names the channel',
      { id: 'wall', payload: { status: { 2: 1 } } },
      { name: 'Right', device: { name: 'Right', icon: 'desk-lamp', switchIndex: 2 } },
    ],
    [
      'numbers a channel without a name',
      { id: 'bare', payload: { status: { 2: 0 } } },
      { name: 'Bare2', device: { icon: 'Switch_2gang' } },
    ],
    [
      'finds a panel’s own light on the panel',
      { id: 'panel', device: { realType: 'TouchPanelGateway', type: 'VeltaSwitch_2gang' } },
      { isDelete: false, device: { type: 'TouchPanelGateway' } },
    ],
    [
      'finds the part of a split thermostat',
      { id: 'climate', device: { type: 'ThermostatDual' }, payload: { FreshAir: { status: 1 } } },
      { name: 'Air', device: { type: 'VeltaFreshAir' } },
    ],
    [
      'keeps the name of a device that is gone',
      { id: 'sold', device: { name: 'Fan' } },
      { name: 'Fan', isDelete: true },
    ],
    [
      'finds a remote on its hub, with what was chosen',
      {
        id: 'hub',
        device: { type: 'IRControl', rid: 'tv-1' },
        payload: { device: { payload: { status: 1 } } },
      },
      { name: 'Television', payload: { status: 1 }, isDelete: false },
    ],
    [
      'finds the remote of a hub that has moved, not that of the next one in its room',
      { id: 'hub', device: { id: 'fan-1', type: 'IRControl', rid: 'fan', irDeviceId: 'hub' } },
      { name: 'Cinema fan', isDelete: false },
    ],
    [
      'names a learned key',
      { id: 'hub', device: { type: 'customize', rid: 'box-1' }, payload: { selfcode: 'k1' } },
      { id: 'box-1', name: 'Box-Mute', device: { commandId: 'k1' }, isDelete: false },
    ],
    [
      'misses a key that was unlearned',
      { id: 'hub', device: { type: 'customize', rid: 'box-1' }, payload: { selfcode: 'k2' } },
      { isDelete: true },
    ],
    [
      'names the range that is armed',
      { id: 'VIRTSECURITYNODE', payload: { enable: 1, rangeID: 999 } },
      { type: 'security', payload: { rangeText: 'The whole house' }, isDelete: false },
    ],
    [
      'marks a range whose sensors are gone',
      { id: 'VIRTSECURITYNODE', payload: { enable: 1, rangeID: 1 } },
      { isDelete: true },
    ],
    [
      'makes something of an odd record',
      { id: 'light', payload: 7, device: null, classify: null } as object,
      { type: 'device', name: 'Ceiling light' },
    ],
  ])('%s', (_, action, expected) => {
    // Only the listed fields are compared; the `stored` copy kept for a step that isn't found may
    // be there unmentioned.
    expect(read(action)).toMatchObject(expected);
  });

  it('stands with a type that is no text, and days that are none', () => {
    // `withTexts` makes '7' of 7 and an empty name of null before the device is looked up.
    expect(read({ id: 'gone', device: { type: 7, name: null } as never })).toMatchObject({
      isDelete: true,
      device: { type: '7', name: '' },
    });
    // `repeat` is dropped while the record is read, as it is no array, so `formatLocalTimer` never
    // meets the null.
    const timer = { type: 'timer', payload: { time: '22:00', repeat: null } };
    const [{ payload }] = getAutomationConditions([timer], new Surroundings(devices, ranges));
    expect(payload?.repeat).toBeUndefined();
  });
});
