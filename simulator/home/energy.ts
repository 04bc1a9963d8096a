const DAY = 24 * 60 * 60 * 1000;

/**
 * The reading of a device's meter in watt-hours. Each device has its own appetite: some days take
 * more than others, and winter more than summer.
 */
export function cumulatedEnergy(id: string, at = new Date()): number {
  const today = midnight(at);
  const start = readingAtMidnight(id, today);
  const end = readingAtMidnight(id, dayAfter(today, 1));
  return Math.round(start + ((end - start) * (at.getTime() - today.getTime())) / DAY);
}

export interface EnergyQuery {
  /** A day, a month or a year: "2026-03-01", "2026-03", "2026". */
  date?: string;
  startDate?: string;
  endDate?: string;
}

/**
 * What the cloud answers about the energy of a socket: the reading at the start of today, and watt-hours
 * for each day of the span asked for, for the last 30 days, or for the last 12 months, oldest first.
 */
export function energyReply(
  id: string,
  { date = '', startDate = date, endDate = date }: EnergyQuery,
  now = new Date(),
): { lastRecord: number; energy: string } {
  const today = midnight(now);
  const used = (from: Date, to: Date) =>
    Math.max(0, cumulatedEnergy(id, to < now ? to : now) - cumulatedEnergy(id, from));
  const days = (from: Date, to: Date): number[] => {
    const values: number[] = [];
    for (let day = from; day <= to; day = dayAfter(day, 1))
      values.push(used(day, dayAfter(day, 1)));
    return values;
  };

  let energy: number[];
  if (date.length === 4) {
    const month = (back: number) => new Date(now.getFullYear(), now.getMonth() - back, 1);
    energy = Array.from({ length: 12 }, (_, index) => used(month(11 - index), month(10 - index)));
  } else if (date.length === 7) {
    energy = days(dayAfter(today, -29), today);
  } else {
    energy = days(localDay(startDate), localDay(endDate));
  }
  return { lastRecord: cumulatedEnergy(id, today), energy: JSON.stringify(energy) };
}

function readingAtMidnight(id: string, day: Date): number {
  const number = Math.round((day.getTime() - day.getTimezoneOffset() * 60_000) / DAY) - 18_000;
  const perDay = 300 + 1500 * chance(id);
  const season = 20 * Math.sin((2 * Math.PI * (number + 100)) / 365.25);
  return perDay * (number + season + 0.5 * chance(`${id}${number}`));
}

/** The same number from 0 to 1 for the same text. */
function chance(text: string): number {
  let hash = 2_166_136_261;
  for (const character of text) hash = Math.imul(hash ^ character.charCodeAt(0), 16_777_619);
  // Texts that differ in their end alone, as those of two days do, would be near each other.
  hash = Math.imul(hash ^ (hash >>> 16), 2_246_822_507);
  hash = Math.imul(hash ^ (hash >>> 13), 3_266_489_909);
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32;
}

function midnight(at: Date): Date {
  return new Date(at.getFullYear(), at.getMonth(), at.getDate());
}

function dayAfter(day: Date, count: number): Date {
  return new Date(day.getFullYear(), day.getMonth(), day.getDate() + count);
}

function localDay(text: string): Date {
  const [year, month, day] = text.split('-').map(Number);
  return new Date(year, month - 1, day);
}
