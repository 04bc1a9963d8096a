/*
 * Covers the translations between the type a device reports, the one it is shown under and the one
 * the gateway knows, and the choice of a split thermostat's name. Type and model decide together
 * in most rows, so several pairs differ only in one of them to show that the other alone is not
 * enough.
 */
import type { DeviceRecord } from '../model/device';
import {
  getDeviceShowType,
  getThermostatMultiEquipmentName,
  productLineType,
  recoverDeviceType,
} from './show-type';

describe('the type that a device is shown under', () => {
  it.each([
    ['Switch_2gang', '_TZ321A_769npyyz', 'VeltaSwitch_2gang'],
    ['Socket_1gang', '_TZ321A_itzfcbxx', 'VeltaSocket_2gang'],
    ['VeltaFreshAir', '_TZE284_ksubawat_03', 'VeltaFreshAir'],
    ['ThirdPartyDevice', '_TZ321A_769npyyz', 'ThirdPartyDevice'],
    ['Switch_2gang', 'ZEL002', 'Switch_2gang'],
    ['Switch_2gang', undefined, 'Switch_2gang'],
  ] as const)('%s of model %s becomes %s', (type, modelId, shown) => {
    expect(productLineType({ type, modelId })).toBe(shown);
  });

  // Both Velta sockets lead back to Socket_1gang, as the five-pin one is reported as Socket_1gang
  // but shown as VeltaSocket_2gang. A plain Socket_2gang has no prefix and stays as it is.
  it.each([
    ['VeltaSocket_2gang', 'Socket_1gang'],
    ['VeltaSocket_1gang', 'Socket_1gang'],
    ['Socket_2gang', 'Socket_2gang'],
    ['VeltaAirCondition', 'AirCondition'],
    ['ThermostatMulti', 'ThermostatMulti'],
    ['', ''],
    [undefined, undefined],
  ])('the gateway knows %s as %s', (type, classic) => {
    expect(recoverDeviceType(type)).toBe(classic);
  });

  // Columns three and four differ just for the infrared remote, whose picture follows its own type
  // while its name is shared.
  it.each([
    ['a_c', undefined, 'a_c', 'infrared'],
    ['Socket_1gang', 'ZEL007', 'Socket_2gang', 'Socket_2gang'],
    ['VeltaSocket_1gang', 'ZEL007', 'VeltaSocket_1gang', 'VeltaSocket_1gang'],
    ['SceneSwitch_6gang', 'ZEL015', 'SceneController', 'SceneController'],
    ['SceneSwitch_6gang', 'ZEL006', 'SceneSwitch_6gang', 'SceneSwitch_6gang'],
  ] as const)('%s of model %s has the picture of %s and the name of %s', (...row) => {
    const [type, modelId, picture, name] = row;
    expect(getDeviceShowType({ type, modelId })).toBe(picture);
    expect(getDeviceShowType({ type, modelId }, 'name')).toBe(name);
  });
});

describe('the name of a thermostat', () => {
  // The icon field of a split thermostat holds this list as JSON; a part finds its name by the
  // entry whose icon equals its type.
  const parts = JSON.stringify([
    { name: 'Hall heating', icon: 'VeltaFloorHeating' },
    { name: 'Hall air', icon: 'VeltaFreshAir' },
  ]);

  // The device is of type VeltaFreshAir in each row, so the second entry is the match. The last
  // row has the same list but neither the payload nor the model of a part, so the list is ignored
  // and the device's own name stays.
  it.each([
    ['a part with a name of its own', { payload: { support: 6 }, icon: parts }, 'Hall air'],
    ['a part known by its model', { modelId: '_TZE284_ksubawat_03', icon: parts }, 'Hall air'],
    ['a part that is not listed', { payload: { support: 6 }, icon: '[]' }, 'Thermostat'],
    ['a part with a plain icon', { payload: { support: 6 }, icon: 'FreshAir' }, 'Thermostat'],
    ['a thermostat of one function', { icon: parts }, 'Thermostat'],
  ])('%s', (_, fields: Partial<DeviceRecord>, name) => {
    const device: DeviceRecord = { id: '1', type: 'VeltaFreshAir', name: 'Thermostat', ...fields };
    expect(getThermostatMultiEquipmentName(device)).toBe(name);
  });
});
