/*
 * Checks how a partial report is merged into the record that is held of a device. A table drives
 * mergeReport: the test builds a record from each row, merges the row's report into it, and
 * compares both the result and the record it started from. What happens to a nested member depends
 * on the type that is held, so rows with similar reports can expect different results. A separate
 * test covers mergeMeshReport, which takes over less.
 */
import type { DeviceRecord } from '../model/device';
import { mergeMeshReport, mergeReport } from './merge-report';

/**
 * Rows name just the members that matter to them; the test puts in the id.
 */
type Part = Partial<DeviceRecord>;

describe('what a device reports of itself', () => {
  // The columns are title, held record, report and expected result. In the first row channel 2
  // goes from 0 to 1 while channel 1, which isn't reported, stays 1. The held type decides how far
  // a merge goes: a CurtainMotor keeps RunMode when just Level is reported, whereas a
  // PLC_CurtainMotor takes the reported Mode as it is. It also outlasts the reported type, as when
  // a VeltaFreshAir is told to be a ThermostatMulti.
  it.each<[string, Part, Part, Part]>([
    [
      'leaves the other channels as they were',
      { type: 'Switch_2gang', payload: { status: { 1: 1, 2: 0 } } },
      { payload: { status: { 2: 1 } } },
      { payload: { status: { 1: 1, 2: 1 } } },
    ],
    [
      'leaves the other channels of a dimmer, but takes its scenes whole',
      {
        type: 'Dimmer_Switch_2gang',
        payload: { lightLevel: { 1: 10, 2: 20 }, lightScene: { 1: {}, 2: {} } },
      },
      { payload: { lightLevel: { 2: 90 }, lightScene: { 1: {} } } },
      { payload: { lightLevel: { 1: 10, 2: 90 }, lightScene: { 1: {} } } },
    ],
    [
      'takes the state of a device that has one for all',
      { type: 'FloorHeating', payload: { status: 0, temperature: 20 } },
      { payload: { status: 1 } },
      { payload: { status: 1, temperature: 20 } },
    ],
    [
      'can be no more than that it is offline',
      { type: 'Switch_1gang', alive: 1, modelId: 'ZEL001', payload: { status: { 1: 1 } } },
      { alive: 0, modelId: '' },
      { alive: 0, modelId: 'ZEL001', payload: { status: { 1: 1 } } },
    ],
    [
      'leaves the other parts of a thermostat, which stays what it is shown as',
      {
        type: 'VeltaFreshAir',
        payload: { support: 5, AirCondition: { status: 0, fanMode: 1 }, FreshAir: { status: 1 } },
      },
      { type: 'ThermostatMulti', payload: { AirCondition: { status: 1 } } },
      {
        type: 'VeltaFreshAir',
        payload: { support: 5, AirCondition: { status: 1, fanMode: 1 }, FreshAir: { status: 1 } },
      },
    ],
    [
      'keeps an air conditioner of the product line one',
      { type: 'VeltaAirCondition', modelId: 'ZEL001' },
      { type: 'AirCondition' },
      { type: 'VeltaAirCondition' },
    ],
    [
      'keeps the lights of a touch panel apart from the panel',
      { type: 'VeltaSwitch_2gang', gateway: 'device' },
      { type: 'TouchPanelGateway' },
      { type: 'VeltaSwitch_2gang' },
    ],
    [
      'moves a curtain that names itself, and leaves its settings',
      { type: 'CurtainMotor', payload: { Mode: { 1: { Level: '0', RunMode: '1' } } } },
      { type: 'CurtainMotor', payload: { Mode: { 1: { Level: '50' } } } },
      { payload: { Mode: { 1: { Level: '50', RunMode: '1' } } } },
    ],
    [
      'replaces the mode of any other motor',
      { type: 'PLC_CurtainMotor', payload: { Mode: { 1: { Level: '0', RunMode: '1' } } } },
      { payload: { Mode: { 1: { Level: '50' } } } },
      { payload: { Mode: { 1: { Level: '50' } } } },
    ],
    [
      'leaves the other readings of a breaker, also when it does not name itself',
      { type: 'MODBUS', translate: { Voltage_A: { value: 230 }, Current_A: { value: 1 } } },
      { translate: { Current_A: { value: 2 } } },
      { translate: { Voltage_A: { value: 230 }, Current_A: { value: 2 } } },
    ],
    [
      'can be the firmware of its controller alone',
      { type: 'Switch_1gang', version: { DateCode: '1', mcuVer: '1.0' } },
      { version: { mcuVer: '2.0' } },
      { version: { DateCode: '1', mcuVer: '2.0' } },
    ],
    [
      'brings readings beside the payload',
      { type: 'SmartRCBO', voltage_rms: 230, current_rms: 1 },
      { current_rms: 2 },
      { voltage_rms: 230, current_rms: 2 },
    ],
  ])('%s', (_, held, report, expected) => {
    const record = { id: 'device', ...held } as DeviceRecord;
    // Compares the members that the row lists, so an expectation can leave out the type or
    // whatever else it isn't about.
    expect(mergeReport(record, report)).toMatchObject({ id: 'device', ...expected });
    // The result has to be a new record: the members of the held one stay as they were.
    expect(record).toEqual({ id: 'device', ...held });
  });

  it('says nothing else than state and signal when a smart socket passes it on', () => {
    const held: DeviceRecord = {
      id: 'a',
      type: 'curtainMotor_battery',
      alive: 1,
      payload: { status: { 1: 0, 2: 0 }, Mode: { 1: { Level: '0', RunMode: '1' } } },
    };
    // The name and the gateway are there to be ignored; the payload reports one channel of two,
    // and Level without RunMode.
    const report: Part = {
      name: 'x',
      gateway: 'y',
      payload: { status: { 2: 1 }, Mode: { 1: { Level: '50' } } },
    };
    // Here the whole record is compared, so a name or another gateway that slipped in would fail.
    // Channel 1 stays 0 and channel 2 becomes 1; Level goes from "0" to "50" and RunMode is kept.
    expect(mergeMeshReport(held, report)).toEqual({
      ...held,
      payload: { status: { 1: 0, 2: 1 }, Mode: { 1: { Level: '50', RunMode: '1' } } },
    });
  });
});
