import { english } from '../../../test-texts';
import type { SceneStep } from '../../service/model/scene';
import { type SceneLine, sceneLines } from './scene-lines';

const gone = 'scene_panel.device_deleted';

describe('the lines of a scene', () => {
  // A row holds only what differs from a device step named "Lamp"; the arming rows therefore
  // replace the type. One step can give several lines: the light with status 1, temperature 30 and
  // level 80 gives three, and only the first names the lamp, since fields starting with "light" go
  // without it. A step with `stored` gets no offline fault even though its device is out of reach.
  it.each<[string, Partial<SceneStep>, (string | SceneLine)[]]>([
    [
      'a switch',
      { device: { type: 'Switch_2gang', switchIndex: 2 }, payload: { status: { 2: 1 } } },
      ['Turn on Lamp'],
    ],
    [
      'a panel’s own light',
      {
        device: {
          type: 'TouchPanelGateway',
          icon: JSON.stringify([{ name: 'Panel' }, { name: 'One' }, { name: 'Two' }]),
        },
        payload: { status: { 2: 0 } },
      },
      ['Turn off Two'],
    ],
    [
      'a smart socket',
      { device: { type: 'BlemeshGateway' }, payload: { status: 0 } },
      ['Turn off Lamp'],
    ],
    [
      'a curtain, which counts from open',
      { device: { type: 'Curtain_1gang' }, payload: { status: { 1: 0 } } },
      ['Open Lamp'],
    ],
    [
      'an air conditioner, first whether it is on',
      {
        device: { type: 'VeltaAirCondition' },
        payload: { workMode: 3, targetTemperature: '24.00', status: 1 },
      },
      ['On Lamp', 'Lamp Mode: Cooling', 'Lamp Temperature: 24℃'],
    ],
    [
      'a part of a thermostat',
      { device: { type: 'VeltaFreshAir' }, payload: { FreshAir: { status: 0, fanMode: 1 } } },
      ['Off Lamp', 'Lamp Fan Mode: Middle'],
    ],
    [
      'a light of two channels',
      {
        device: { type: 'Light_1gang' },
        payload: { status: { 1: 1 }, lightTemp: { 1: 30 }, lightLevel: { 1: 80 } },
      },
      ['On Lamp', 'Temperature: 30%', 'Brightness: 80%'],
    ],
    [
      'a curtain motor',
      { device: { type: 'CurtainMotor' }, payload: { Level: '40' } },
      ['Lamp: open to 40%'],
    ],
    ['a remote', { device: { type: 'tv' }, payload: { status: 1 } }, ['Lamp Toggle Power State']],
    [
      'a siren',
      { device: { type: 'AudibleAndVisualAlarm' }, payload: { startwarning: 1 } },
      ['Lamp Trigger alarm'],
    ],
    [
      'a device that is gone',
      { device: { type: 'Switch_1gang' }, payload: { status: { 1: 1 } }, isDelete: true },
      [{ label: 'Turn on Lamp', fault: gone }],
    ],
    [
      'a device that is off the network',
      { device: { type: 'Switch_1gang', alive: 0 }, payload: { status: { 1: 1 } } },
      [{ label: 'Turn on Lamp', fault: 'errors.device_offline' }],
    ],
    [
      'a device that this phone doesn’t know yet',
      { device: { type: 'Switch_1gang', alive: 0 }, stored: { type: 'device' } },
      ['Turn off Lamp'],
    ],
    [
      'a device whose name this phone doesn’t know yet',
      { name: '', device: { type: 'Switch_1gang' }, payload: { status: { 1: 1 } } },
      ['Turn on'],
    ],
    [
      'arming',
      { type: 'security', payload: { enable: 1, rangeText: 'The whole house' } },
      ['Arm: The whole house'],
    ],
    [
      'arming a range that is gone',
      { type: 'security', payload: { enable: 1, rangeText: '' }, isDelete: true },
      [{ label: 'Arm:', fault: 'scene.range_deleted' }],
    ],
    ['disarming', { type: 'security', payload: { enable: 0 } }, ['Disarm']],
  ])('%s', (_, action, expected) => {
    // The row is spread last, so it can override the type and even empty the name. Only `alive: 0`
    // counts as away; a missing value doesn't.
    const lines = sceneLines(
      [{ type: 'device', name: 'Lamp', ...action }],
      english,
      ({ device }) => device?.alive === 0,
    );
    // A plain string stands for a line without a fault, so an unexpected fault fails the row.
    expect(lines).toEqual(
      expected.map((line) => (typeof line === 'string' ? { label: line } : line)),
    );
  });
});
