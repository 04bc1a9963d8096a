import type { Timers } from './timers.ts';

export const MINUTE = 60_000;
export const DAY = 24 * 60 * MINUTE;

/** On the home's own clock, all year round. */
const SUN: Record<string, string> = { sunrise: '06:00', sunset: '18:00' };

/** Milliseconds since midnight. */
export function ofDay(time: string): number {
  const [hours, minutes] = time.split(':').map(Number);
  return (hours * 60 + minutes) * MINUTE;
}

/** Monday is 0. */
export const weekdayOf = (moment: number) => (new Date(moment).getUTCDay() + 6) % 7;

/** The time of a home. It goes like the machine's, but can be put forward: what is due then happens at once. */
export class Clock {
  /** Milliseconds by which the home's time is ahead of UTC. */
  zone = -new Date().getTimezoneOffset() * MINUTE;

  private ahead = 0;
  private made = 0;
  private readonly waiting = new Map<string, { at: number; act: () => void }>();

  /** @param onMinute is told each full minute that the clock passes */
  constructor(
    private readonly timers: Timers,
    private readonly onMinute: (moment: number) => void,
  ) {}

  get now(): number {
    return Date.now() + this.ahead;
  }

  /** A newer wait of the same name takes the older's place. */
  after(delay: number, act: () => void, name = `wait ${++this.made}`): void {
    this.waiting.set(name, { at: this.now + delay, act });
    this.timers.laterFor(name, delay, () => this.end(name));
  }

  isWaiting(name: string): boolean {
    return this.waiting.has(name);
  }

  cancel(name: string): void {
    this.waiting.delete(name);
    this.timers.cancel(name);
  }

  /** When "HH:mm" in UTC, "sunrise" or "sunset" comes, in milliseconds since midnight in UTC. */
  timeOf(time: string, offsetMinutes = 0): number {
    const at = time in SUN ? ofDay(SUN[time]) + offsetMinutes * MINUTE - this.zone : ofDay(time);
    return (at + DAY) % DAY;
  }

  /** Goes forward to when that time comes next. */
  reach(time: string): void {
    const { now } = this;
    this.goTo(now + ((this.timeOf(time) - (now % DAY) + DAY) % DAY || DAY));
  }

  /** Nothing happens on the way: for a test that needs a certain day. */
  set(moment: number): void {
    const by = moment - this.now;
    this.ahead += by;
    for (const wait of this.waiting.values()) wait.at += by;
  }

  goTo(end: number): void {
    let minute = nextMinute(this.now);
    for (;;) {
      const [name, due] = [...this.waiting].sort(([, a], [, b]) => a.at - b.at)[0] ?? [];
      const at = Math.min(minute, due?.at ?? Infinity);
      if (at > end) break;
      this.ahead = at - Date.now();
      if (at === due?.at) this.end(name);
      else {
        this.onMinute(minute);
        minute += MINUTE;
      }
    }
    this.ahead = end - Date.now();
    for (const [name, { at, act }] of [...this.waiting]) this.after(at - end, act, name);
  }

  /** From now on the minutes pass by themselves. */
  start(): void {
    const minute = nextMinute(this.now);
    this.timers.laterFor('minutes', minute - this.now, () => {
      // Unless it was put forward meanwhile, which has told that minute.
      if (Math.abs(this.now - minute) < MINUTE / 2) this.onMinute(minute);
      this.timers.laterFor('minutes', 1000, () => this.start());
    });
  }

  stop(): void {
    this.timers.cancel('minutes');
  }

  private end(name: string): void {
    const wait = this.waiting.get(name);
    this.cancel(name);
    wait?.act();
  }
}

const nextMinute = (moment: number) => moment - (moment % MINUTE) + MINUTE;
