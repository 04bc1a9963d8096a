/** The envelope of every reply of the cloud. */
export interface Result<T = unknown> {
  /** 200 is success; other codes have texts "errors.<code>". */
  code: number;
  /** "offline" for a reply that was kept from an earlier call: ask `isFresh`. */
  message?: string;
  body: T;
}

/**
 * The cloud has said so just now. A read that fails is answered with the last good reply, code 200 and
 * all: that may be shown where there is nothing newer, but proves nothing, and is never written back.
 */
export const isFresh = <T>(reply: Result<T> | null | undefined): reply is Fresh<T> =>
  reply?.code === 200 && reply.message !== 'offline';

type Fresh<T> = Result<T> & { code: 200 };

/** The `message` of a success that the cloud has told by an empty body. */
export const EMPTY_REPLY = 'empty';

/** No such user, no such home, or not a member of it. */
const NO_RIGHT: readonly number[] = [547, 652, 654, 1001, 1303];

/** The only refusals after which the phone forgets what it has kept. */
export const hasNoRight = (reply: Result | null | undefined): boolean =>
  !!reply && NO_RIGHT.includes(reply.code);
