import { DeviceIcons, canDeviceChangeIcon, getDeviceDefaultIcon, setDeviceIcon } from './icons';

describe('device icons', () => {
  it('offers 49 of them', () => {
    expect(new Set(DeviceIcons).size).toBe(49);
  });

  it.each([
    ['AirCondition', undefined, 'UNKNOW', 'AirCondition-device'],
    ['SceneSwitch_6gang', 'ZEL015', undefined, 'SceneController'],
    ['SceneSwitch_6gang', 'ZEL015', 'fan', 'fan'],
    ['Switch_1gang', undefined, '', 'Switch_1gang'],
  ] as const)('%s of model %s with icon %s gets %s', (type, modelId, icon, expected) => {
    expect(setDeviceIcon({ type, modelId, icon }).icon).toBe(expected);
  });

  it.each([
    ['Socket_3gang', undefined, 1, 'Socket_2gang'],
    ['Socket_3gang', undefined, 2, 'Socket_USB'],
    ['Socket_3gang', undefined, '1', 'Socket_2gang'],
    ['Socket_1gang', 'ZEL007', 2, 'Socket_2gang'],
    ['Socket_1gang', undefined, 1, 'Socket_1gang'],
    ['VeltaCurtain_2gang', undefined, 2, 'curtain'],
    ['Light_1gang', undefined, 1, 'chandelier'],
    ['Switch_2gang', undefined, 2, 'Switch_2gang'],
  ] as const)('%s of model %s shows channel %s as %s', (type, modelId, channel, expected) => {
    expect(getDeviceDefaultIcon({ type, modelId, icon: 'chandelier' }, channel)).toBe(expected);
  });

  it.each([
    ['Lock_K251H_K251P', true],
    ['ThermostatMulti', true],
    ['Lock_K481', false],
    ['VeltaFreshAir', false],
  ])('lets the user change the icon of %s: %s', (type, expected) => {
    expect(canDeviceChangeIcon(type)).toBe(expected);
  });
});
