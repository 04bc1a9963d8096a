import type { DeviceType } from './device-types';
import { isThirdPartyDevice } from './type-lists';

export interface SensorState {
  firstAlarm?: number;
  /** Water detectors: it is near freezing. */
  secondAlarm?: number;
}

interface SensorRow {
  /** A text of "pir_sensor" for each value of `firstAlarm` that is listed. */
  first: Readonly<Partial<Record<number, string>>>;
  second?: Readonly<Partial<Record<number, string>>>;
  /** The value of `firstAlarm` at which somebody must come. */
  danger?: number;
}

const both = (text: string) => ({ 0: `${text}_0`, 1: `${text}_1` });
const PRESENCE: SensorRow = { first: { 0: 'action_title_none', 1: 'action_title' } };

/** What sensors say, on their panels and in an alarm of the home. */
const SENSORS: Readonly<Partial<Record<string, SensorRow>>> = {
  PIRSensor: { first: { 1: 'action_title' } },
  HumanPresenceSensor: PRESENCE,
  InfraredCurtainDetector: PRESENCE,
  DoorSensor: { first: both('door_alarm') },
  WaterDetector: { first: both('water_alarm'), second: both('water_low_temp_alarm'), danger: 1 },
  SmokeDetector: { first: both('smoke_alarm'), danger: 1 },
  CombustibleGasDetector: { first: both('gas_alarm'), danger: 1 },
  FallDetector: { first: { ...both('human_detected'), 2: 'human_detected_2' }, danger: 2 },
  SosSensor: { first: { 1: 'sos_alarm_1' }, danger: 1 },
  AudibleAndVisualAlarm: { first: { 1: 'audible_alarm_1' }, danger: 1 },
} satisfies Partial<Record<DeviceType, SensorRow>>;

export const sensorWords = (type: string): Partial<SensorRow> => SENSORS[type] ?? {};

/** The key of what is said of an action, or of a sensor's state. */
export function actionText(type: string, { firstAlarm, secondAlarm }: SensorState): string {
  const { first, second } = sensorWords(type);
  const text = first?.[firstAlarm ?? -1] ?? second?.[secondAlarm ?? -1];
  return text ? `pir_sensor.${text}` : '';
}

export const isDanger = (type: string, firstAlarm: number | undefined): boolean =>
  firstAlarm !== undefined && sensorWords(type).danger === firstAlarm;

/** What has happened when the home is in alarm; nothing for what can't raise one. */
export const alarmHeadline = (type = ''): string | undefined =>
  (!isThirdPartyDevice(type) && actionText(type, { firstAlarm: 1 })) || undefined;
