import { type Observable, catchError, map, of } from 'rxjs';
import type { LoginRecord } from '../../../../service/model/login';
import type { Result } from '../../../../service/model/result';

export type Reply<T> = Observable<Result<T> | null>;

/** A call that fails is one without a reply. */
export const reply = <T>(call: Reply<T>): Reply<T> => call.pipe(catchError(() => of(null)));

/** So is a success that signs nobody in. */
export const sessionReply = (login: Reply<LoginRecord>): Reply<LoginRecord> =>
  login.pipe(map((it) => (it?.code === 200 && !it.body.accessToken ? null : it)));
