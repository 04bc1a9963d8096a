import { type Observable, map } from 'rxjs';
import type { LoginRecord } from '../../../../service/model/login';
import type { Result } from '../../../../service/model/result';

export type Reply<T> = Observable<Result<T> | null>;

/** The cloud doesn't know this user name, or not with this password. */
export const WRONG_LOGIN: readonly number[] = [501, 652];

/** A success that signs nobody in is a call without a reply. */
export const sessionReply = (login: Reply<LoginRecord>): Reply<LoginRecord> =>
  login.pipe(map((it) => (it?.code === 200 && !it.body.accessToken ? null : it)));
