/*
 * Checks the table of device types against the texts of both languages and the pickers, then the
 * questions that classify a device by its type, model or payload. Most table checks filter for
 * offenders and expect an empty list, so a failure prints the types or model ids at fault. A new
 * type therefore needs its texts in English and Chinese before these tests pass.
 */
import en from '../../../assets/i18n/en.json';
import zh from '../../../assets/i18n/zh.json';
import { DEVICE_TYPES, nameKeyOf, rowOf } from './device-types';
import { actionText } from './sensor-words';
import * as pickers from './picker-lists';
import * as lists from './type-lists';

const { getDeviceType, getGatewayType } = lists;

describe('the device types', () => {
  it('have a name in both languages', () => {
    for (const names of [en.device_type, zh.device_type]) {
      expect(DEVICE_TYPES.filter((type) => !(type in names))).toEqual([]);
    }
  });

  // The lookup by model id is a Map built from these lists, so a repeated id would silently go to
  // the later type. An entry whose first position differs from its own is a repeat.
  it('are known by a model id that no other has', () => {
    const models = DEVICE_TYPES.flatMap((type) => rowOf(type)?.models ?? []);
    expect(models.filter((model, index) => models.indexOf(model) !== index)).toEqual([]);
  });

  // Names are looked up by nameKeyOf(type), not by the type itself, so the key it returns is what
  // both files need.
  it('have first names in both languages when a picker offers them', () => {
    const offered = [
      pickers.VeltaProDeviceType,
      pickers.VeltaProSensorType,
      pickers.DeviceSelectType,
    ]
      .flat()
      .concat(pickers.SingleProductType, pickers.SmartLockType, pickers.WiredHADeviceType);
    for (const names of [en.device_default_name, zh.device_default_name]) {
      expect(offered.filter((type) => !(nameKeyOf(type) in names))).toEqual([]);
    }
  });

  it('have words for what their panel tells', () => {
    const sensors = DEVICE_TYPES.filter((type) => rowOf(type)?.card === 'pir-sensor');
    for (const { pir_sensor: texts } of [en, zh]) {
      // Takes the part after the first dot of the text key and looks for it in the pir_sensor
      // texts; a key without a dot becomes '' and is looked up as that.
      const silent = (type: string) =>
        !((actionText(type, { firstAlarm: 1 }).split('.')[1] ?? '') in texts);
      expect(sensors.filter(silent)).toEqual([]);
    }
  });

  // A Set drops duplicates, so a type listed twice makes it smaller than the list.
  it('stand in one series each', () => {
    expect(new Set(DEVICE_TYPES).size).toBe(DEVICE_TYPES.length);
  });

  // The first entry is the name of an export of type-lists, called through lists[question];
  // renaming that function means changing its row here.
  it.each([
    [
      'isSpsDevice',
      ['BlemeshSwitch_1gang', 'curtainMotor_battery'],
      ['BlemeshGateway', 'TrackSocket'],
    ],
    ['isWifiDevice', ['Lock', 'Lock_K251H_K251P'], ['TrackSocket', 'TouchPanelGateway']],
    ['isTuyaLock', ['Lock_M137', 'Lock_K251H_K251P'], ['Lock', 'Lock_K481']],
    [
      'isFreeLocationDevice',
      ['auxSwitch_2gang', 'BlemeshFreeLocationSwitch_1gang'],
      ['Switch_1gang'],
    ],
    ['isEngModeNoSupportDevice', ['VeltaSceneSwitch_4gang', 'WaterDetector'], ['SceneController']],
    ['isThirdPartyDevice', ['FallDetector', 'ThirdPartyDevice'], ['SmokeDetector']],
    ['isTouchPanelParamSensorDevice', ['AirQualitySensor', 'VeltaSocket_1gang'], ['Socket_1gang']],
  ] as const)('%s holds for %j, and not for %j', (question, those, others) => {
    expect(those.filter(lists[question])).toEqual(those);
    expect(others.filter(lists[question])).toEqual([]);
  });

  // The pattern picks types by their ending, so a new one ending in Battery or Electrify must be
  // added here. Sorting keeps the picker's own order out of the comparison.
  it('are offered with a mains and a battery form where there are both', () => {
    const forms = pickers.DeviceSelectType.filter((type) => /(Battery|Electrify)$/.test(type));
    expect(forms.sort()).toEqual([
      'IRControlBattery',
      'IRControlElectrify',
      'PIRSensorBattery',
      'PIRSensorElectrify',
    ]);
  });

  it('are offered for a template when a gateway lets them in by their model', () => {
    expect(pickers.VeltaProDeviceNoBleType[0]).toBe('SwitchGateway');
    expect(pickers.VeltaProDeviceNoBleType).toContain('ThermostatMulti');
    for (const type of ['BlemeshSwitch_1gang', 'Dimmer_Switch_1gang', 'MODBUS'] as const) {
      expect(pickers.VeltaProDeviceNoBleType).not.toContain(type);
    }
  });
});

describe('classifying a device', () => {
  // A given type wins over the device's, so 'fan' turns a switch into 'infrared'; an empty one is
  // falsy and leaves the device's type to decide. Types without a group and unknown types both
  // give ''.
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

  // The two answers can differ: 'gateway' is what remains when a type is neither Bluetooth nor
  // lock, so TrackSocket gets it without being Zigbee. Unknown and empty texts count as Zigbee.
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

  // The answers are for K251, M133 and K481, in that order. A model matches when its name contains
  // the code, so 'Corvant K251 Pro' counts, and M153 is accepted as an M133 lock.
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

  // A support of 0 counts the same as no payload; a nonzero number such as 5 marks a part.
  it.each([
    [{}, false],
    [{ payload: { support: 0 } }, false],
    [{ payload: { support: 5 } }, true],
  ])('%o is a part of a split thermostat: %s', (device, expected) => {
    expect(lists.isThermostatMultiDevice(device)).toBe(expected);
  });
});
