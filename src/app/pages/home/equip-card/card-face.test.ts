/*
 * Checks what the face of a card shows, by calling the functions with small hand-made devices. No
 * component or service is needed, as each result depends on the card alone.
 */
import type { Equipment } from '../../../service/model/device';
import * as face from './card-face';

const card = (type: string, payload: object, more: object = {}) =>
  ({ id: 'd1', type, payload, ...more }) as Equipment;

// A target of 0 counts as not set, so the measured 21.50 is shown. With support, the part's own
// target counts: 19 wins over 22, and an empty part shows nothing. Fresh air is exempt from this
// and shows the measured 22.
it.each([
  ['26℃', card('AirCondition', { targetTemperature: '26.0', temperature: 21 })],
  ['21.5℃', card('FloorHeating', { targetTemperature: 0, temperature: '21.50' })],
  ['-0.3℃', card('FloorHeating', { temperature: -0.300000012 })],
  ['', card('Switch_1gang', { status: { 1: 1 } })],
  [
    '19℃',
    card('VeltaAirCondition', {
      support: 7,
      temperature: 22,
      AirCondition: { targetTemperature: 19 },
    }),
  ],
  ['', card('VeltaFloorHeating', { support: 7, temperature: 22, FloorHeating: {} })],
  ['22℃', card('VeltaFreshAir', { support: 7, temperature: 22, FreshAir: {} })],
])('shows the temperature "%s"', (expected, shown) => {
  expect(face.getTemperature(shown)).toBe(expected);
});

// Fresh air gets no mark whatever its mode, because the type is checked before the mode is read.
it.each([
  ['air-cool', card('AirCondition', { workMode: 0 })],
  ['air-warm', card('VeltaAirCondition', { support: 1, AirCondition: { workMode: 4 } })],
  [undefined, card('AirCondition', { workMode: 2 })],
  [undefined, card('FreshAir', { workMode: 3 })],
])('marks the mode with %s', (expected, shown) => {
  expect(face.getModeIcon(shown)).toBe(expected);
});

// The battery level may come as text. An alarm hides the low battery, but a fall doesn't.
it.each([
  [[], {}],
  [['device.low_battery'], { batteryLevel: '1' }],
  [['device.fall_alarm', 'device.low_battery'], { firstAlarm: 2, batteryLevel: 1 }],
  [['device.alarm'], { SilentFlag: 0, batteryLevel: 1 }],
])('warns of %o with %o', (expected, payload) => {
  expect(face.troubles(card('FallDetector', payload))).toEqual(expected);
});

it('shows what goes through a breaker', () => {
  const translate = { Active_Power_A: { value: '12.46' } };
  expect(face.getModBusActivePower(card('MODBUS', {}, { translate }))).toBe('12.5W');
});
