/*
 * Checks the lookups that turn a label's product type, pid or model id into a device type, the way
 * back from type to model id, and two questions asked of a model id. Keys without a row must give
 * an empty string, not undefined.
 */
import {
  getDeviceModelIdByType,
  getDeviceTypeByModelId,
  getDeviceTypeByPT,
  getDeviceTypeByPid,
  isNeedCheckSceneStep2Device,
  isNeedTransformDevice,
} from './type-derivation';

describe('deriving a type', () => {
  // Keys match as text, so '7' without its leading zero finds nothing although '07' does.
  it.each([
    ['07', 'Socket_2gang'],
    ['09', 'Socket_1gang'],
    ['19', 'PIRSensorBattery'],
    ['7', ''],
    ['00', ''],
    ['27', ''],
    ['', ''],
  ])('product type "%s" gives "%s"', (productType, type) => {
    expect(getDeviceTypeByPT(productType)).toBe(type);
  });

  // A plain object inherits valueOf, so this row fails if the lookup stops asking for own keys
  // only.
  it.each([
    ['7075146', 'nonSwitch_2gang'],
    ['7675639', 'curtainMotor_electrify'],
    ['0000000', ''],
    ['valueOf', ''],
  ])('pid "%s" gives "%s"', (pid, type) => {
    expect(getDeviceTypeByPid(pid)).toBe(type);
  });

  it.each([
    ['_TZE284_ksubawat', 'ThermostatMulti'],
    ['_TZE284_ksubawat_05', 'ThermostatMulti'],
    ['_TZE200_rpk52nw5', 'VeltaAirCondition'],
    ['VELTAPRO007', 'SwitchGateway'],
    ['nbkioyayigucqsjq', 'Lock_M137'],
    ['ZEL001', ''],
    ['', ''],
  ])('model id "%s" gives "%s"', (modelId, type) => {
    expect(getDeviceTypeByModelId(modelId)).toBe(type);
  });

  // The way back need not return the id that led to the type: VELTAPRO007 gives SwitchGateway, yet
  // SwitchGateway gives no id.
  it.each([
    ['Socket_1gang', 'ZEL007'],
    ['Socket_2gang', 'ZEL009'],
    ['VeltaAirCondition', '_TZE284_ksubawat_01'],
    ['ThermostatMulti', '_TZE284_ksubawat_05'],
    ['SwitchGateway', ''],
    ['Lock_M137', ''],
    ['Dimmer_Switch_1gang', ''],
  ])('%s stands for model id "%s"', (type, modelId) => {
    expect(getDeviceModelIdByType(type)).toBe(modelId);
  });

  // The second answer needs the first and also a group other than 'device', which is why
  // _TZE284_ksubawat_03 gives true, then false.
  it.each([
    ['_TZ321A_ilwia3d9', true, true],
    ['_TZE284_ksubawat_03', true, false],
    ['VELTAPRO002', false, false],
    ['ZEL001', false, false],
  ])(
    '%s reports a classic type: %s; is driven before a scene is saved: %s',
    (model, ...expected) => {
      expect([isNeedTransformDevice(model), isNeedCheckSceneStep2Device(model)]).toEqual(expected);
    },
  );
});
