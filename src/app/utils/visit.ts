import { Subscription } from 'rxjs';

/**
 * One visit to a page: everything that must end when the page is left is added to it
 * (subscriptions, timers, a waiting notice). Ask `closed` before acting on a late answer.
 */
export class Visit extends Subscription {
  /** Runs the work after the time, unless the page was left or the wait ended before. */
  after(ms: number, work: () => void): Subscription {
    const timer = setTimeout(work, ms);
    const wait = new Subscription(() => clearTimeout(timer));
    this.add(wait);
    return wait;
  }

  every(ms: number, work: () => void): void {
    const timer = setInterval(work, ms);
    this.add(() => clearInterval(timer));
  }
}
