import en from '../../../assets/i18n/en.json';
import zh from '../../../assets/i18n/zh.json';
import { DEVICE_TYPES, rowOf, typesOfGroup } from './device-types';
import * as pickers from './picker-lists';
import * as lists from './type-lists';

const { getDeviceType, getGatewayType } = lists;

describe('the device types', () => {
  it('have a name in both languages', () => {
    for (const names of [en.device_type, zh.device_type]) {
      expect(DEVICE_TYPES.filter((type) => !(type in names))).toEqual([]);
    }
  });

  it('are known by a model id that no other has', () => {
    const models = DEVICE_TYPES.flatMap((type) => rowOf(type)?.models ?? []);
    expect(models.filter((model, index) => models.indexOf(model) !== index)).toEqual([]);
  });

  it.each([
    ['switch', 18],
    ['socket', 4],
    ['sensor', 9],
    ['scene', 7],
    ['curtain', 6],
    ['auxiliary', 3],
    ['infrared', 6],
    ['device', 12],
    ['lock', 7],
    ['gateway', 4],
    ['sps', 1],
    ['light', 1],
  ] as const)('of the group "%s" are %i', (group, count) => {
    expect(typesOfGroup(group)).toHaveLength(count);
  });

  it.each([
    ['isSpsDevice', 12],
    ['isWifiDevice', 8],
    ['isTuyaLock', 5],
    ['isFreeLocationDevice', 4],
    ['isEngModeNoSupportDevice', 8],
    ['isThirdPartyDevice', 2],
    ['isTouchPanelParamSensorDevice', 4],
  ] as const)('%s holds for %i', (question, count) => {
    expect(DEVICE_TYPES.filter(lists[question])).toHaveLength(count);
  });

  it.each([
    ['VeltaProDeviceType', 25],
    ['VeltaProDeviceNoBleType', 16],
    ['VeltaProSensorType', 7],
    ['WiredHADeviceType', 3],
    ['DeviceSelectType', 30],
    ['SingleProductType', 5],
    ['SmartLockType', 8],
  ] as const)('%s offers %i types, each once', (list, count) => {
    expect(new Set<string>(pickers[list]).size).toBe(count);
    expect(pickers[list]).toHaveLength(count);
  });
});

describe('classifying a device', () => {
  it.each([
    [undefined, undefined, ''],
    [{ type: 'Switch_1gang' }, undefined, 'switch'],
    [{ type: 'Switch_1gang' }, 'fan', 'infrared'],
    [{ type: 'Switch_1gang' }, '', 'switch'],
    [{ type: 'CurtainMotor' }, undefined, 'device'],
    [{ type: 'BlemeshGateway' }, undefined, 'sps'],
    [{ type: 'SosSensor' }, undefined, ''],
    [{ type: 'a type of tomorrow' }, undefined, ''],
  ])('%o as %s is in the group "%s"', (device, type, group) => {
    expect(getDeviceType(device, type)).toBe(group);
  });

  it.each([
    ['BlemeshGateway', 'ble', false],
    ['nonSwitch_1gang', 'ble', false],
    ['Lock_K251H_K251P', 'lock', false],
    ['TrackSocket', 'gateway', false],
    ['TouchPanelGateway', 'gateway', false],
    ['Gateway_COO', 'gateway', true],
    ['HalvoGateway_KQ4', 'gateway', true],
    ['group', 'gateway', true],
    ['', 'gateway', true],
  ])('%s talks through "%s"; Zigbee: %s', (type, link, zigbee) => {
    expect(getGatewayType(type)).toBe(link);
    expect(lists.isZigbeeDevice(type)).toBe(zigbee);
  });

  it.each([
    [undefined, [false, false, false]],
    [{}, [false, false, false]],
    [{ model: 'Corvant K251 Pro' }, [true, false, false]],
    [{ model: 'M153' }, [false, true, false]],
    [{ model: 'K481' }, [false, false, true]],
  ])('knows the models of locks: %o', (lock, expected) => {
    const { isK251Lock, isM133Lock, isK481Lock } = lists;
    expect([isK251Lock(lock), isM133Lock(lock), isK481Lock(lock)]).toEqual(expected);
  });

  it.each([
    [{}, false],
    [{ payload: { support: 0 } }, false],
    [{ payload: { support: 5 } }, true],
  ])('%o is a part of a split thermostat: %s', (device, expected) => {
    expect(lists.isThermostatMultiDevice(device)).toBe(expected);
  });
});
