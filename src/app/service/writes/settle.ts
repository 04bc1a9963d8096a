import { Subscription, interval, take } from 'rxjs';
import { connectionType } from '../../platform/network';
import { isPhone } from '../../platform/phone';
import type { Result } from '../model/result';
import type { Sent } from './records';

/** A write without an answer by then is looked for. */
const ANSWER_MS = 6_000;
/** How long one look may take, and the pause before the next. */
const LOOK_MS = 4_000;
const PAUSE_MS = 2_000;
const LOOKS = 3;
/** All of it: a call that has no answer by then has failed. */
const LIMIT_MS = 20_000;
export const REPORT_MS = 500;

/**
 * "undone": a fresh read shows that it hasn't happened. "unknown": nobody could be asked, or it may still happen.
 * "unread": it was to be made on a fresh read, which failed, so nothing was sent. "gone": its record is deleted.
 * "taken": another record bears the name.
 */
export type Failure = 'refused' | 'undone' | 'unknown' | 'unread' | 'gone' | 'taken';
export type Outcome<T> = { done: T; failure?: never } | Failed<T>;
interface Failed<T> {
  done?: never;
  failure: Failure;
  code?: number;
  /** The cloud's own words for it. */
  message?: string;
  /** It may show after all. */
  late?(): T | null;
}

/** Where a write shows. Null is no; from a fresh read nothing, when nobody could be asked. */
export interface Sight<T> {
  /** In what the app holds, which follows the reports. */
  held(): T | null;
  fresh(): Promise<T | null | undefined>;
}

export const within = <T>(work: Promise<T>, ms: number): Promise<T | undefined> =>
  Promise.race([work, new Promise<undefined>((end) => setTimeout(end, ms))]);

/** A fresh look may take its time, but not for ever. */
export const look = <T>({ fresh }: Sight<T>): Promise<T | null | undefined> =>
  within(fresh(), LOOK_MS);

/** Finds out how a write has ended, whatever becomes of its answer. A yes that shows nowhere is done as `asked`. */
export async function settle<T>(
  sent: Sent,
  sight: Sight<T>,
  asked: T,
  started = Date.now(),
): Promise<Outcome<T>> {
  const hasLeft = !isPhone() || connectionType() !== 'none';
  let reply: Result | null | undefined;
  let wake = (): void => undefined;
  const listening = new Subscription();
  const hear = (answer: Result | null) => {
    reply = answer;
    wake();
  };
  listening.add(sent.pipe(take(1)).subscribe({ next: hear, error: () => hear(null) }));
  listening.add(interval(REPORT_MS).subscribe(() => sight.held() !== null && wake()));
  /** Ends sooner with an answer, or with a report that shows the write. */
  const pause = (ms: number) =>
    new Promise<void>((resolve) => {
      wake = resolve;
      setTimeout(resolve, ms);
    });
  const isShown = () => sight.held() !== null;

  if (reply === undefined) await pause(ANSWER_MS);
  if (reply === null && !hasLeft) {
    listening.unsubscribe();
    return { failure: 'undone' };
  }
  let seen: T | null | undefined;
  for (let looks = 0; !reply && !isShown(); looks++) {
    const isOver = (looks >= LOOKS && reply === null) || Date.now() - started >= LIMIT_MS;
    if (isOver) break;
    seen = await look(sight);
    if (!seen && !reply) await pause(PAUSE_MS);
  }
  listening.unsubscribe();
  if (isShown()) return { done: sight.held()! };
  if (reply?.code === 200) return { done: (await look(sight)) ?? asked };
  if (reply) return { failure: 'refused', code: reply.code, message: reply.message };
  const failure = reply === null && seen === null ? 'undone' : 'unknown';
  return { failure, late: sight.held };
}
