import { type SensorState, sensorWords } from '../../../service/device/sensor-words';
import { continuesRun } from '../../../utils/runs';

/** What a sensor has noticed at one time, in milliseconds since the epoch. */
export interface SensorRecord extends SensorState {
  time: number;
}

/** A run of equal records, with the time and the one alarm of its oldest. */
export interface SensorAction extends SensorRecord {
  number: number;
}

/** Folds equal records that follow closely into one action. Both lists have the newest first. */
export function formatSensorActions(
  type: string,
  records: readonly SensorRecord[],
): SensorAction[] {
  const { first = {}, second } = sensorWords(type);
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
