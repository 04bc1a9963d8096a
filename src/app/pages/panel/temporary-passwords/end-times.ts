import type { Texts } from '../../../service/text.service';

export const EAST_8 = 8 * 3_600_000;

/** Year, month, day, hour and minute on the phone's clock, in two digits at least. */
export const partsOf = (time: Date): string[] =>
  [time.getFullYear(), time.getMonth() + 1, time.getDate(), time.getHours(), time.getMinutes()].map(
    (part) => String(part).padStart(2, '0'),
  );

/** "Valid until 2026-05-23 18:52" for a time in UTC; nothing for what is no time. */
export function getExpiryDate(endTime: string, texts: Pick<Texts, 'get'>): string {
  const told = endTime.split(/[- :/]/).map(Number);
  const time = new Date(Date.UTC(told[0], told[1] - 1, told[2], told[3], told[4], told[5]));
  if (Number.isNaN(time.getTime())) return '';
  const [year, month, day, hour, minute] = partsOf(time);
  const word = (name: string) => texts.get(`device.lock_panel.${name}`);
  const date = year + word('year') + month + word('month') + day + word('day');
  return `${word('expire_date_to')} ${date} ${hour}:${minute}`;
}

/** The last hour of the same day in the next year. */
export const latestEnd = (now: Date): Date =>
  new Date(now.getFullYear() + 1, now.getMonth(), now.getDate(), 23);

/** As the Tuya platform wants a moment: on the clock of UTC+8. */
export const east8Text = (time: Date): string =>
  `${new Date(time.getTime() + EAST_8).toISOString().slice(0, 19)}+08:00`;
