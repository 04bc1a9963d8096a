import { continuesRun } from '../../utils/runs';
import type { SecurityHistoryRecord } from '../model/security';

/** Like records that followed closely: the oldest of them, and how many they are. */
export type AlarmRun = SecurityHistoryRecord & { number: number };

const isAlike = (one: SecurityHistoryRecord, other: SecurityHistoryRecord) =>
  one.alarm === other.alarm && (one.alarm ? one.id === other.id : one.reason === other.reason);

/** Both lists have the newest first. */
export function formatSecurityRecords(records: readonly SecurityHistoryRecord[]): AlarmRun[] {
  const runs: AlarmRun[] = [];
  let previousMs = 0;
  for (const record of [...records].reverse()) {
    const run = runs.at(0);
    const ms = record.timeStamp * 1000;
    if (run && isAlike(record, run) && continuesRun(ms, previousMs, run.timeStamp * 1000)) {
      run.number++;
    } else {
      runs.unshift({ ...record, number: 1 });
    }
    previousMs = ms;
  }
  return runs;
}
