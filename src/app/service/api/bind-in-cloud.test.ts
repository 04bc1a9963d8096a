/*
 * Runs `bindInCloud` on fake timers against scripted replies, checking which code ends the
 * polling, when, and after how many requests.
 */
import { EMPTY, type Observable, of, throwError } from 'rxjs';
import type { Result } from '../model/result';
import { bindInCloud } from './bind-in-cloud';

const code = (code: unknown) => of({ code, body: null } as Result);

describe('binding in the cloud', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it.each<[string, Observable<Result | null>[], number]>([
    ['waits for a thing that is late', [code(801), code('801'), code('200')], 200],
    ['outlasts a bad line', [of(null), EMPTY, throwError(() => new Error()), code(200)], 200],
    ['ends at a refusal', [code(801), code(802)], 802],
  ])('%s', (_, replies, expected) => {
    const told = vi.fn();
    let asked = 0;
    bindInCloud(() => replies[asked++]).subscribe(told);
    // Three replies mean two pauses: the last request goes out at 6,000 ms, so at 5,999 nothing
    // may be told.
    vi.advanceTimersByTime((replies.length - 1) * 3_000 - 1);
    expect(told).not.toHaveBeenCalled();
    // The further minute would show up any request made after the final answer.
    vi.advanceTimersByTime(60_000);
    expect([told.mock.calls, asked]).toEqual([[[expected]], replies.length]);
  });
});
