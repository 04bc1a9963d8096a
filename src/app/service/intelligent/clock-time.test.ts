/*
 * Checks times on their way between the phone's clock and UTC, with the zone passed in minutes so
 * that the results don't hang on the machine's own. Timers and effective times are converted,
 * compared and turned back, so both directions must agree on the time and its weekdays. The last
 * tests read weekdays out as text in both languages.
 */
import { chinese, english } from '../../../test-texts';
import {
  ALWAYS,
  compareTime,
  formatLocalTimer,
  formatLocalValidTime,
  formatUTCTimer,
  formatUTCValidTime,
  getValidTimeScope,
} from './clock-time';
import { getRepeatTimeText } from './weekdays';

/**
 * Seven characters, Monday first. A dash gives -1, where Number alone would give NaN.
 */
const days = (flags: string) => [...flags].map((flag) => (flag === '-' ? -1 : Number(flag)));

describe('a timer on its way to UTC and back', () => {
  // At 8 hours ahead, 06:30 is 390 - 480 = -90 minutes: 22:30 on the day before, so Monday's flag
  // goes to Sunday. Days that are all -1 stay so.
  it.each([
    [8, '06:30', '1000000', '22:30', '0000001'],
    [8, '08:00', '1000000', '00:00', '1000000'],
    [-5, '21:00', '0000001', '02:00', '1000000'],
    [5.5, '00:15', '1000000', '18:45', '0000001'],
    [5.5, '05:45', '1000000', '00:15', '1000000'],
    [-3.5, '20:30', '0000110', '00:00', '0000011'],
    [8, '06:30', '-------', '22:30', '-------'],
  ])('at %d hours: %s on %s', (hours, time, repeat, utcTime, utcRepeat) => {
    const local = { time, repeat: days(repeat) };
    const stored = formatUTCTimer(local, english, hours * 60);
    expect(stored).toEqual({ time: utcTime, repeat: days(utcRepeat), displayTime: time });
    // Only the local fields are compared, since displayTime stays on the timer.
    expect(formatLocalTimer(stored, hours * 60)).toMatchObject(local);
  });

  it('stays as it is for the sun', () => {
    const local = { time: 'sunrise', offsetMinute: -15, repeat: days('1000000') };
    const stored = formatUTCTimer(local, english, 480);
    expect(stored).toEqual({ ...local, displayTime: '15 minutes before sunrise' });
    expect(formatLocalTimer(stored, 480)).toEqual(stored);
  });
});

describe('an effective time on Mondays, eight hours ahead', () => {
  // The last column is keyed by UTC day, 1 for Monday. 06:00-09:00 starts at 22:00 on Sunday and
  // is cut at midnight; an equal start and end make 24 hours.
  it.each([
    ['22:00-06:00', '14:00-22:00', '1000000', { 1: '14:00-22:00' }],
    ['06:00-09:00', '22:00-01:00', '0000001', { 7: '22:00-23:59', 1: '00:00-01:00' }],
    ['10:00-10:00', '02:00-02:00', '1000000', { 1: '02:00-23:59', 2: '00:00-02:00' }],
    ['00:00-23:59', '00:00-23:59', '1000000', { 7: '16:00-23:59', 1: '00:00-15:59' }],
  ])('%s', (period, utc, utcDays, windows: Record<number, string | undefined>) => {
    const span = (text: string) => ({ start: text.slice(0, 5), end: text.slice(6) });
    const wholeDay = Number(period === '00:00-23:59');
    const local = { wholeDay, ...span(period), repeat: days('1000000') };
    const stored = formatUTCValidTime(local, 480);
    expect(stored).toEqual({ wholeDay, ...span(utc), repeat: days(utcDays) });
    expect(formatLocalValidTime(stored, 480)).toEqual(local);

    const scope = [1, 2, 3, 4, 5, 6, 7].map((day) => [
      day,
      windows[day] ? [span(windows[day])] : [],
    ]);
    expect(getValidTimeScope(stored, 480)).toEqual({ ...stored, scope: Object.fromEntries(scope) });
  });

  // Five hours behind, a local day runs from 05:00 to 04:59 UTC, so Wednesday gets the rest of
  // Tuesday before its own window.
  it('leaves no gap in a whole week', () => {
    const { scope } = getValidTimeScope(ALWAYS, -300);
    expect(scope![3]).toEqual([
      { start: '00:00', end: '04:59' },
      { start: '05:00', end: '23:59' },
    ]);
  });

  it('ends on the next day unless its end is the later time', () => {
    const ends = ['01:00', '08:00', '23:00'];
    expect(ends.map((end) => compareTime('08:00', end))).toEqual([true, true, false]);
  });
});

describe('the days of a timer', () => {
  // The mark for once comes as a number or a string, and wins over seven chosen days.
  it.each([
    ['1111100', 0, 'Working days', '工作日'],
    ['1010000', '0', 'Every Mon、Wed', '每周一、三'],
    ['1111001', 0, 'Except Fri、Sat', '除周五、六外'],
    ['1111111', '1', 'Only once', '仅一次'],
  ])('%s, once: %s', (repeat, oneTime, ...expected) => {
    const timer = { oneTime, repeat: days(repeat) };
    expect([english, chinese].map((texts) => getRepeatTimeText(timer, texts))).toEqual(expected);
  });
});
