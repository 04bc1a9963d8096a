import { type Observable, catchError, defer, first, map, of, repeat, timer } from 'rxjs';
import type { Result } from '../model/result';

/** How long a thing may take to get into the network and the home, before the user is told. */
export const BIND_LIMIT_MS = 180_000;
/** The cloud has not heard from the thing yet. */
export const NOT_YET = 801;
/** Another home has the thing. */
export const BOUND_ELSEWHERE = 802;
const AGAIN_MS = 3_000;

/**
 * Asks the cloud to take a gateway, socket or lock into the home, again and again until it says yes (200)
 * or no. It ends sooner only when nobody listens any more.
 */
export const untilHeard = <T>(
  request: () => Observable<Result<T> | null>,
  pauseMs = () => AGAIN_MS,
): Observable<Result<T>> =>
  defer(request).pipe(
    catchError(() => of(null)),
    map((reply) => reply && { ...reply, code: Number(reply.code) || NOT_YET }),
    repeat({ delay: () => timer(pauseMs()) }),
    first((reply): reply is Result<T> => !!reply && reply.code !== NOT_YET),
  );

/** The code of that answer. */
export const bindInCloud = (request: () => Observable<Result | null>): Observable<number> =>
  untilHeard(request).pipe(map(({ code }) => code));
