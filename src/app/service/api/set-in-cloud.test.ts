/*
 * Feeds setInCloud a scripted list of answers under fake timers; each row checks the final reply
 * and, through the emptied list, that the second request was made.
 */
import { NEVER, type Observable, lastValueFrom, of, throwError } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setInCloud } from './set-in-cloud';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it.each<[string, Observable<string | null>[], string | null]>([
  ['is made once with an answer, whatever it is', [of('no')], 'no'],
  ['is made again when its answer is lost', [of(null), of('yes')], 'yes'],
  ['… or fails', [throwError(() => new Error()), of('yes')], 'yes'],
  ['… or doesn’t come', [NEVER, of('yes')], 'yes'],
  ['has no answer after the second', [of(null), of(null)], null],
])('a value for the cloud %s', async (_, answers, expected) => {
  const left = [...answers];
  const answer = lastValueFrom(setInCloud(() => left.shift()!));
  // Exactly the wait for a first answer, so the NEVER row gets to its second request here.
  await vi.advanceTimersByTimeAsync(6_000);
  expect([await answer, left]).toEqual([expected, []]);
});
