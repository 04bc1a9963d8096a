import { continuesRun } from '../../../utils/runs';

/** What a sensor has noticed at one time, in milliseconds since the epoch. */
export interface SensorRecord {
  time: number;
  firstAlarm?: number;
  /** Water detectors: it is near freezing. */
  secondAlarm?: number;
}

/** A run of equal records, with the time and the one alarm of its oldest. */
export interface SensorAction extends SensorRecord {
  number: number;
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
};

/** The key of what is said of an action, or of a sensor's state. */
export function actionText(type: string, action: Omit<SensorRecord, 'time'>): string {
  const { first, second } = SENSORS[type] ?? {};
  const text = first?.[action.firstAlarm ?? -1] ?? second?.[action.secondAlarm ?? -1];
  return text ? `pir_sensor.${text}` : '';
}

export const isDanger = (type: string, firstAlarm: number | undefined): boolean =>
  firstAlarm !== undefined && SENSORS[type]?.danger === firstAlarm;

/** Folds equal records that follow closely into one action. Both lists have the newest first. */
export function formatSensorActions(
  type: string,
  records: readonly SensorRecord[],
): SensorAction[] {
  const { first = {}, second } = SENSORS[type] ?? {};
  const isKept = (value?: number) => value !== undefined && value in first;
  const actions: SensorAction[] = [];
  let previous: SensorRecord | undefined;
  for (const record of [...records].reverse()) {
    const { time, firstAlarm, secondAlarm } = record;
    if (!isKept(firstAlarm) && !isKept(secondAlarm)) continue;
    const run = actions.at(0);
    if (run && previous && isSameAction(record, previous, run)) run.number++;
    else if (isKept(firstAlarm)) actions.unshift({ time, firstAlarm, number: 1 });
    else if (second) actions.unshift({ time, secondAlarm, number: 1 });
    previous = record;
  }
  return actions;
}

function isSameAction(record: SensorRecord, previous: SensorRecord, run: SensorAction): boolean {
  if (!continuesRun(record.time, previous.time, run.time)) return false;
  // A flood is no repetition of "all dry" because the frost alarm is the same in both.
  const alarm = record.firstAlarm === undefined ? 'secondAlarm' : 'firstAlarm';
  return record[alarm] === previous[alarm];
}
