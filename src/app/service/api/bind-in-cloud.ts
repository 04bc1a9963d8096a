import { type Observable, catchError, defer, first, map, of, repeat } from 'rxjs';
import type { Result } from '../model/result';

/** How long a thing may take to get into the network and the home, before the user is told. */
export const BIND_LIMIT_MS = 180_000;
/** The cloud has not heard from the thing yet. */
export const NOT_YET = 801;
const AGAIN_MS = 3_000;

/**
 * Asks the cloud to take a gateway, socket or lock into the home, again and again until it says yes (200)
 * or no, and tells that code. It ends sooner only when nobody listens any more.
 */
export const bindInCloud = (request: () => Observable<Result | null>): Observable<number> =>
  defer(request).pipe(
    catchError(() => of(null)),
    map((reply) => Number(reply?.code) || NOT_YET),
    repeat({ delay: AGAIN_MS }),
    first((code) => code !== NOT_YET),
  );
