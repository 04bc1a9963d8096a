/*
 * Pins the exact words that the wording functions give for triggers, actions, delays and device
 * timers. Each table row holds a payload and the finished string; the steps are plain objects, and
 * triggers and actions pass through wholeText, so gaps, punctuation and the order of parts are
 * compared along with the words.
 */
import { chinese, english } from '../../../test-texts';
import type { SceneStep, StepDevice, StepPayload } from '../model/scene';
import { getDevicePayload } from './device-states';
import { actionWording, conditionWording, delayText, getTimerAction, wholeText } from './wording';

/**
 * A device given as a string becomes a record with only that type; an object is used as it is,
 * where a case needs a modelId or an icon too.
 */
const step = (type: string, device: string | object, payload: StepPayload): SceneStep => ({
  type,
  name: 'X',
  device: (typeof device === 'string' ? { type: device } : device) as StepDevice,
  payload,
});
/**
 * The names sit at the index of their key in the status: { 2: 0 } is expected to speak of "Two",
 * the entry at index 2.
 */
const panel = {
  type: 'TouchPanelGateway',
  icon: JSON.stringify([{ name: 'Panel' }, { name: 'One' }, { name: 'Two' }]),
};

describe('the words of a trigger', () => {
  it.each<[StepPayload, string, string]>([
    [{ time: '07:30' }, 'Every day 07:30', '每天07:30'],
    [{ time: '07:30', oneTime: 1 }, '07:30 Only once', '07:30 仅一次'],
    [{ time: '08:30', displayTime: '07:30' }, 'Every day 08:30', '每天08:30'],
    [
      { time: '22:00', repeat: [0, 1, 0, 1, 0, 0, 0] },
      'Every Tues、Thur 22:00',
      '每周二、四的22:00',
    ],
    [{ time: 'sunset', offsetMinute: 30 }, 'Every day 30 minutes after sunset', '每天日落后30分钟'],
    [{ time: 'sunrise', offsetMinute: 20 }, 'Every day At sunrise', '每天日出时'],
  ])('the timer %j', (payload, ...expected) => {
    // English comes first, as in the rows, since the two results are compared as one array.
    const said = [english, chinese].map((texts) =>
      wholeText(conditionWording({ type: 'timer', payload }, texts)),
    );
    expect(said).toEqual(expected);
  });

  // Several rows guard edge values: a delay of 0 reads as 1 minute, an AQI of 10 is in no level
  // and so is "bad", and a TemperatureLower of 0 must still count as a limit.
  it.each<[string, string | object, StepPayload, string]>([
    ['device', 'Switch_2gang', { status: { 2: 1 } }, 'X is on'],
    ['device', panel, { status: { 2: 0 } }, 'Two is off'],
    ['device', 'VeltaFreshAir', { FreshAir: { status: 1 } }, 'X is on'],
    ['device', 'BlemeshFreeLocationSwitch_1gang', { status: { 1: 5 } }, 'X is triggered'],
    ['sensor', 'DoorSensor', { firstAlarm: 0 }, 'X Off'],
    ['sensor', 'PIRSensor', { firstAlarm: 0, delay: 0 }, 'X detect no one for 1 minute'],
    ['sensor', 'FallDetector', { firstAlarm: 2, delay: 100 }, 'X Fall detected'],
    ['sensor', 'SmokeDetector', { firstAlarm: 1 }, 'X Alarm Triggered'],
    ['sensor', 'AirQualitySensor', { AQI: 10 }, 'X meet specified air quality level：bad'],
    ['sensor', 'AirQualitySensor', { TemperatureLower: 0 }, 'X below specified temperature：0℃'],
    ['lock', 'Lock', { status: 255 }, 'X Leave'],
  ])('%s %j %j', (type, device, payload, expected) => {
    expect(wholeText(conditionWording(step(type, device, payload), english))).toBe(expected);
  });
});

describe('the words of an action', () => {
  // The same type as in the row without a modelId, yet fanMode 3 is "High" here and "3rd Gear"
  // there: the words depend on the model, too.
  const wired = { type: 'VeltaAirCondition', modelId: '_TZE200_rpk52nw5' };

  it.each<[string | object, StepPayload, string]>([
    [
      'AirCondition',
      { workMode: 3, status: 1, targetTemperature: '26.50' },
      'On X Mode: Cooling Temperature: 26.5℃',
    ],
    ['VeltaAirCondition', { AirCondition: { fanMode: 3 } }, 'X Fan Mode: 3rd Gear'],
    [wired, { fanMode: 3 }, 'X Fan Mode: High'],
    [wired, { status: 1, fanMode: 7, unheardOf: 1 }, 'On X'],
    ['a_c', { status: 1, workMode: 'h' }, 'On X Mode: Heating'],
    ['CurtainMotor', { status: { 1: 0 } }, 'On X'],
    ['CurtainMotor', { Level: '0' }, 'X: open to 0%'],
  ])('%j %j', (device, payload, expected) => {
    expect(wholeText(actionWording(step('device', device, payload), english))).toBe(expected);
  });

  // Parts that are zero are left out, so 3600 names neither minutes nor seconds.
  it.each([
    [90, 'Delay for 1 min 30 seconds', '延时1分钟30秒'],
    [3600, 'Delay for 1 hour', '延时1小时'],
  ])('a delay of %d seconds', (seconds, ...expected) => {
    expect([english, chinese].map((texts) => delayText(seconds, texts))).toEqual(expected);
  });

  it('of a device’s timer', () => {
    const device = { type: 'AirCondition' } as const;
    const say = (payload: StepPayload) => getTimerAction(payload, device, english);
    expect(say(getDevicePayload(device))).toBe('Power On Cooling 26℃');
    // SleepMode stands first in the record but comes last in the words, and the values lie two
    // levels deep.
    expect(say({ AirCondition: { AirCondition: { SleepMode: 1, fanMode: 5, status: 0 } } })).toBe(
      'Power Off Auto Sleep Mode On',
    );
  });
});
