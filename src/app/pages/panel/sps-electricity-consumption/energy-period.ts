import { formatDate } from '@angular/common';
import { parseJson } from '../../../utils/parse-json';

type EnergyQuery = { date: string } | { startDate: string; endDate: string };

export interface EnergyPeriod {
  text: string;
  /** The name of each bar, oldest first. */
  labels(now: Date): string[];
  query(now: Date): EnergyQuery;
  /** Where the part of the axis that is seen first begins, in percent. */
  start: number;
}

const write = (date: Date, format: string) => formatDate(date, format, 'en');
const daysBack = (now: Date, days: number) =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate() - days);
/** From the first of the month: going back from the 31st would leave out short months. */
const monthsBack = (now: Date, months: number) =>
  new Date(now.getFullYear(), now.getMonth() - months, 1);

const last = (
  count: number,
  back: (now: Date, steps: number) => Date,
  format: string,
  now: Date,
): string[] =>
  Array.from({ length: count }, (_, index) => write(back(now, count - 1 - index), format));

export const ENERGY_PERIODS: readonly EnergyPeriod[] = [
  {
    text: 'device_panel.week',
    labels: (now) => last(7, daysBack, 'MM.dd', now),
    query: (now) => ({
      startDate: write(daysBack(now, 6), 'yyyy-MM-dd'),
      endDate: write(now, 'yyyy-MM-dd'),
    }),
    start: 0,
  },
  {
    text: 'device_panel.month',
    labels: (now) => last(30, daysBack, 'MM.dd', now),
    query: (now) => ({ date: write(now, 'yyyy-MM') }),
    start: (24 / 30) * 100,
  },
  {
    text: 'device_panel.year',
    labels: (now) => last(12, monthsBack, 'yyyy.MM', now),
    query: (now) => ({ date: write(now, 'yyyy') }),
    start: (5 / 12) * 100,
  },
];

export interface EnergyBar {
  label: string;
  /** In kWh. */
  energy: number;
}

/** A bar for each figure of the cloud's list of watt-hours; undefined when it sent no list. */
export function energyBars(figures: string, labels: readonly string[]): EnergyBar[] | undefined {
  const list = parseJson(figures);
  if (!Array.isArray(list)) return undefined;
  // A lone -1 stands for a socket without any figures.
  if (list.length === 1 && Number(list[0]) === -1) return [];
  return list.map((figure, index) => ({
    label: labels[index] ?? '',
    energy: Math.max(0, Number(figure) || 0) / 1000,
  }));
}
