/*
 * Checks how records fold into rows, with times in minutes for easy reading. Each case lists its
 * records oldest first and its expected rows newest first, written as minute, text key and count.
 * The minute is that of the oldest record in the run.
 */
import { describe, expect, it } from 'vitest';
import { actionText } from '../../../service/device/sensor-words';
import { type SensorRecord, formatSensorActions } from './sensor-actions';

const first = (minute: number, firstAlarm: number, more = {}) => ({
  time: minute * 60_000,
  firstAlarm,
  ...more,
});
const second = (minute: number, secondAlarm: number) => ({ time: minute * 60_000, secondAlarm });
const opened = (...minutes: number[]) => minutes.map((minute) => first(minute, 1));

// Both limits are exclusive: a pause of exactly three minutes starts a new row, and so does a
// record exactly ten minutes after the run began.
describe('the history of a sensor', () => {
  // prettier-ignore
  it.each<[string, string, SensorRecord[], string[]]>([
    ['folds what follows closely', 'DoorSensor', opened(0, 2, 4), ['0 door_alarm_1 ×3']],
    ['ends a run with a pause of three minutes', 'DoorSensor', opened(0, 3), ['3 door_alarm_1 ×1', '0 door_alarm_1 ×1']],
    ['ends a run after ten minutes', 'DoorSensor', opened(0, 2, 4, 6, 8, 10, 12), ['10 door_alarm_1 ×2', '0 door_alarm_1 ×5']],
    ['passes over a motion that ends', 'PIRSensor', [first(0, 1), first(1, 0), first(2, 1)], ['0 action_title ×2']],
    ['tells of frost for water', 'WaterDetector', [second(0, 1)], ['0 water_low_temp_alarm_1 ×1']],
    ['has no frost for smoke, but the run is over', 'SmokeDetector', [first(0, 1), second(1, 1), first(2, 1)], ['2 smoke_alarm_1 ×1', '0 smoke_alarm_1 ×1']],
    ['never hides a flood in the row before it', 'WaterDetector', [first(0, 0, { secondAlarm: 0 }), first(1, 1, { secondAlarm: 0 })], ['1 water_alarm_1 ×1', '0 water_alarm_0 ×1']],
    ['knows a fall', 'FallDetector', [first(0, 1), first(1, 2), first(2, 7)], ['1 human_detected_2 ×1', '0 human_detected_1 ×1']],
  ])('%s', (_, type, oldestFirst, expected) => {
    // Reversed because the function takes the newest first. `split` keeps the part of the text key
    // after its first dot.
    const rows = formatSensorActions(type, oldestFirst.reverse()).map(
      (row) => `${row.time / 60_000} ${actionText(type, row).split('.')[1]} ×${row.number}`,
    );
    expect(rows).toEqual(expected);
  });
});
