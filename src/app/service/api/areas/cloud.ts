import { type Observable, catchError, map, of } from 'rxjs';
import { anything, isRecord, number, optional, type Shape, text } from '../../../utils/shape';
import type { LogService } from '../../log.service';
import type { Result } from '../../model/result';
import type { HttpService, ReplyEvent } from '../http.service';

/** One reply; null is a call that failed, or was made without a network, with no earlier reply to show instead. */
export type Reply<T = unknown> = Observable<Result<T> | null>;

const envelope =
  <T>(body: Shape<T>) =>
  (reply: unknown): Result<T> => {
    const { code, message, body: content } = isRecord(reply) ? reply : {};
    return { code: number(code), message: optional(text)(message), body: body(content) };
  };

/**
 * What the areas of the cloud's interface send their calls with. `params` is the query of `get` and `delete`,
 * else the JSON body; a field that is undefined is not sent. `body` reads what the reply carries.
 */
export class Cloud {
  constructor(
    private readonly http: HttpService,
    readonly log: LogService,
  ) {}

  get<T = unknown>(endpoint: string, params?: object, body = anything as Shape<T>): Reply<T> {
    return read(this.http.get(endpoint, params), envelope(body));
  }

  /** Null in place of a kept reply. */
  getFresh<T>(endpoint: string, params: object, body: Shape<T>): Reply<T> {
    return read(this.http.getFresh(endpoint, params), envelope(body));
  }

  /** Only a kept reply. */
  getKept<T>(endpoint: string, params: object, body: Shape<T>): Reply<T> {
    return read(this.http.getKept(endpoint, params), envelope(body));
  }

  /**
   * For a reply that comes without the envelope; only a refusal has one. Nothing tells such a reply from
   * a kept one: with `freshOnly`, there is null in place of that.
   */
  getBare<T>(endpoint: string, shape: Shape<T>, freshOnly = false): Observable<T | null> {
    return read(freshOnly ? this.http.getFresh(endpoint) : this.http.get(endpoint), (reply) =>
      isRecord(reply) && 'code' in reply ? null : shape(reply),
    );
  }

  /** `event` is the topic under which the reply is published. */
  post<T = unknown>(
    endpoint: string,
    params?: object,
    body = anything as Shape<T>,
    event?: ReplyEvent,
  ): Reply<T> {
    return read(this.http.post(endpoint, params, event), envelope(body));
  }

  put<T = unknown>(endpoint: string, params?: object, body = anything as Shape<T>): Reply<T> {
    return read(this.http.put(endpoint, params), envelope(body));
  }

  patch<T = unknown>(endpoint: string, params?: object, body = anything as Shape<T>): Reply<T> {
    return read(this.http.patch(endpoint, params), envelope(body));
  }

  delete<T = unknown>(endpoint: string, params?: object, body = anything as Shape<T>): Reply<T> {
    return read(this.http.delete(endpoint, params), envelope(body));
  }
}

const read = <T>(reply: Observable<unknown>, shape: Shape<T>): Observable<T | null> =>
  reply.pipe(
    // Without the internet a call may fail outright. Pages wait for an answer, whatever it is.
    catchError(() => of(null)),
    map((value) => (value === null ? null : shape(value))),
  );
