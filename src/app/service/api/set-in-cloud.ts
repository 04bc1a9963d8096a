import { type Observable, catchError, defer, first, of, switchMap, timeout } from 'rxjs';

const ANSWER_MS = 6_000;

/** For a request that sets a value. When its answer is lost it is made once more, which changes nothing else. */
export function setInCloud<Reply>(request: () => Observable<Reply | null>) {
  const ask = (): Observable<Reply | null> =>
    defer(request).pipe(
      catchError(() => of(null)),
      first(undefined, null),
    );
  return ask().pipe(
    timeout({ first: ANSWER_MS, with: () => of(null) }),
    switchMap((reply) => (reply ? of(reply) : ask())),
  );
}
