import { Injectable } from '@angular/core';

/** The time by the cloud's answers. The broker refuses what a phone with a wrong clock signs by its own. */
@Injectable({ providedIn: 'root' })
export class CloudClock {
  /** By how many milliseconds the cloud is ahead of the phone; NaN when its last answer didn't tell. */
  private ahead = NaN;

  /** @param date the "Date" header of an answer that has just come */
  hear(date: string | null): void {
    this.ahead = Date.parse(date ?? '') - Date.now();
  }

  isKnown(): boolean {
    return !Number.isNaN(this.ahead);
  }

  /** The phone's own time, as long as no better one is known. */
  now(): Date {
    return new Date(Date.now() + (this.ahead || 0));
  }
}
