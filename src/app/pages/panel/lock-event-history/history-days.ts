import type { LockEvent } from './lock-events';

const DAY_MS = 24 * 60 * 60 * 1000;
const MONTHS_KEPT = 3;

export interface Span {
  start: Date;
  end: Date;
}

/** The events of one day, or of none when they don't say when. */
export interface HistoryDay {
  date?: Date;
  events: LockEvent[];
}

const two = (part: number) => String(part).padStart(2, '0');

/** "YYYY-MM-DD" on the phone's calendar, or with these words after its three parts. */
export const formatDate = (date: Date, [year, month, day] = ['-', '-', '']): string =>
  date.getFullYear() + year + two(date.getMonth() + 1) + month + two(date.getDate()) + day;

export const formatTime = (date: Date): string =>
  `${two(date.getHours())}:${two(date.getMinutes())}`;

/** The three months before tomorrow. */
export function defaultSpan(now: Date): Span {
  const end = new Date(now.getTime() + DAY_MS);
  const start = new Date(end);
  for (let back = 0; back < MONTHS_KEPT; back++) {
    const month = (end.getMonth() - back + 12) % 12;
    start.setDate(start.getDate() - new Date(end.getFullYear(), month, 0).getDate());
  }
  return { start, end };
}

export const spanOfDay = (day: string): Span => ({
  start: new Date(`${day}T00:00:00`),
  end: new Date(`${day}T23:59:59`),
});

/** The cloud gets the bounds of a chosen day in UTC, and the wide ones as the phone's clock has them. */
export function cloudBounds(day: string | undefined, now: Date): [start: string, end: string] {
  const { start, end } = day ? spanOfDay(day) : defaultSpan(now);
  const write = (date: Date) =>
    day
      ? date.toISOString().slice(0, 19).replace('T', ' ')
      : `${formatDate(date)} ${formatTime(date)}:${two(date.getSeconds())}`;
  return [write(start), write(end)];
}

/** Those that can be chosen, from today back. */
export function daysToChoose(now: Date): string[] {
  const first = formatDate(
    new Date(now.getFullYear(), now.getMonth() - MONTHS_KEPT, now.getDate()),
  );
  const days: string[] = [];
  for (const day = new Date(now); formatDate(day) >= first; day.setDate(day.getDate() - 1)) {
    days.push(formatDate(day));
  }
  return days;
}

/** The events keep their order. */
export function byDay(events: readonly LockEvent[]): HistoryDay[] {
  const days: HistoryDay[] = [];
  for (const event of events) {
    const last = days.at(-1);
    const isSame = !event.date || event.date.toDateString() === last?.date?.toDateString();
    if (last && isSame) last.events.push(event);
    else days.push({ date: event.date, events: [event] });
  }
  return days;
}
