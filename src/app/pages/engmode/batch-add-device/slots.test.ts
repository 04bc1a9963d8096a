/*
 * Checks how a gateway's planned slots are matched with the devices that joined, and when a batch
 * counts as over, whole or complete. `slot` and `joined` build bare objects with just the fields
 * these rules read, while type and model lookups are the real ones, so a change there can fail
 * cases here.
 */
import { describe, expect, it } from 'vitest';
import type { TemplateDevice } from '../../../service/model/template';
import {
  type Joined,
  candidatesFor,
  isBatchOver,
  isComplete,
  isWhole,
  joinWindow,
  stateOf,
} from './slots';

const slot = (id: string, type: string) => ({ id, type, realType: type }) as TemplateDevice;
const joined = (finish: string[], confirm: object[] = []) =>
  ({ finish: finish.map((deviceId) => ({ deviceId })), confirm }) as Joined;

describe('the slots of a gateway', () => {
  it.each([
    ['VeltaSwitch_2gang', 'Switch_2gang', '_TZ321A_769npyyz', true],
    ['VeltaSwitch_2gang', 'Switch_2gang', 'ZEL002', false],
    ['Switch_2gang', 'Switch_2gang', 'ZEL002', true],
    ['VeltaAirCondition', 'AirCondition', '_TZE284_ksubawat_02', true],
    ['VeltaAirCondition', 'AirCondition', '_TZE200_rpk52nw5', true],
    ['VeltaAirCondition', 'FreshAir', '_TZE284_ksubawat_03', false],
    // No model is planned for these.
    ['Dimmer_Switch_1gang', 'Dimmer_Switch_1gang', '_TZ321A_zxw8cpc9', true],
    ['Light_1gang', 'Light_1gang', undefined, true],
    ['Light_1gang', 'CurtainMotor', '', false],
  ])('%s may be a joined %s of model %s: %s', (planned, type, modelId, fits) => {
    // One device has joined, so the list holds it (1) or is empty (0).
    const found = candidatesFor(slot('1', planned), joined([], [{ type, modelId }]));
    expect(found).toHaveLength(Number(fits));
  });

  it('are added alone where equal ones cannot show themselves, after all others', () => {
    const slots = ['WaterDetector', 'WaterDetector', 'SceneSwitch_4gang', 'Switch_1gang'].map(
      (type, at) => slot(String(at + 1), type),
    );
    // Slot 1 stays `singleBind` though its twin, slot 2, is installed: twins are sought among all
    // slots. `ZEL001` fits slot 4, not slot 3.
    const now = joined(['2'], [{ modelId: 'ZEL001' }]);
    expect(slots.map((each) => stateOf(each, slots, now))).toEqual([
      'singleBind',
      'installed',
      'missing',
      'confirm',
    ]);
    // Slots 1 and 2 don't hold the batch up, but slot 4 is still missing.
    expect(isBatchOver(slots, joined(['3']))).toBe(false);
    expect(isBatchOver(slots, joined(['3', '4']))).toBe(true);
  });

  it.each([
    ['have their devices', ['ZEL002', 'ZEL002'], true],
    ['miss one, though a stranger has joined', ['ZEL002', 'ZEL001'], false],
  ])('%s', (_, models, expected) => {
    const slots = ['1', '2', '3'].map((id) => slot(id, 'Switch_2gang'));
    // Slots 2 and 3 are open. A lone ZEL002 is a candidate for both, so distinct devices are
    // counted: 1 < 2 is not whole.
    const confirm = models.map((modelId) => ({ modelId }));
    expect(isWhole(slots, joined(['1'], confirm))).toBe(expected);
  });

  it('have three minutes each, and an hour at most', () => {
    // 25 slots would make 4500 seconds, which the cap cuts to 3600.
    expect([0, 3, 25].map((length) => joinWindow(Array(length)))).toEqual([0, 540, 3600]);
  });

  it.each([
    ['all is there', [{ deviceId: '3' }], [], true],
    ['a device of any gateway is missing', [{ deviceId: '3' }], [{ deviceId: '9' }], false],
    ["the gateway's devices were never read", [{ id: '3' }], [], false],
  ])('are complete or not when %s', (_, devices, uninstall, expected) => {
    // The second gateway lists no devices, so it has none to miss.
    const gateways = [{ devIdList: ['3'], devices }, {}] as TemplateDevice[];
    expect(isComplete(gateways, { uninstall })).toBe(expected);
  });
});
