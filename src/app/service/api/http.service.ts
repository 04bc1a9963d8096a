import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { type Observable, firstValueFrom, from, timeout } from 'rxjs';
import { environment } from '../../../environments/environment';
import { postForm } from '../../platform/native-http';
import { checkReachable, connectionType } from '../../platform/network';
import { isPhone } from '../../platform/phone';
import { hostAddress } from '../../utils/host-address';
import { EventBusService } from '../event/event-bus.service';
import { GlobalService } from '../helper/global.service';
import { LogService } from '../log.service';
import { EMPTY_REPLY, type Result } from '../model/result';
import { SignOut } from '../user/sign-out';
import { UserInfoService } from '../user/user-info.service';
import { CloudClock } from './cloud-clock';
import { ReplyCache } from './reply-cache';

type Verb = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/** Topics of the event bus under which a reply can be published. */
export type ReplyEvent = 'USER_LOGIN' | 'USER_REGISTER';

export const LOGIN_TIMEOUT = 656;
export const REFRESH = 'user-auth-management/refresh-token-service';
/** No login of this phone can be renewed any more, as the interceptor reports it. */
export const REFRESH_TOKEN_FAILED = 'REFRESH_TOKEN_FAILED';

/** A call that has no answer by then has failed. */
const LIMIT_MS = 20_000;
/** Signing in and registering may take 30 s; then their pages give up, in their own words. */
const SLOW: readonly string[] = [
  'user-management/user-login-service',
  'user-management/user-register-service',
];
const SLOW_LIMIT_MS = 31_000;
/** The library of infrared codes takes its time over a brand's candidates. */
const OUTSIDE_LIMIT_MS = 30_000;

/** How the home is guarded is asked also where the test of the internet has failed, which may be wrong. */
const GUARD = 'automation-management/security-service';
const DOUBTFUL_LIMIT_MS = 5_000;

/**
 * Most of their replies are good for one time: an old one would let in whoever repeats the question offline.
 * The certificate's holds a gateway's key, which lies in a file of its own.
 */
const NEVER_KEPT: readonly string[] = [
  'user-management/security-password-service',
  'user-management/user-login-service',
  'user-management/user-wechat-login-service',
  'user-management/verify-message-service',
  'user-management/security-password-reset-service',
  'iot-token-management/generate-iot-token-service',
  'gateway-management/certificate-service',
];

/** Answers with an empty body when it has stored what it got. */
const WIDGETS = 'app-management/widgets/config';

/**
 * The base of every request. A call leaves at once, and its one reply is there for whoever subscribes.
 * A failed call delivers null, or, for a GET, the last good reply, whose `message` then reads "offline".
 */
@Injectable({ providedIn: 'root' })
export class HttpService {
  private readonly http = inject(HttpClient);
  private readonly cache = inject(ReplyCache);
  private readonly clock = inject(CloudClock);
  private readonly userInfo = inject(UserInfoService);
  private readonly signOut = inject(SignOut);
  private readonly global = inject(GlobalService);
  private readonly bus = inject(EventBusService);
  private readonly log = inject(LogService);
  private reachable?: Promise<boolean>;
  private readonly prefix = `${hostAddress(environment.apiBase, 'http')}/${environment.root}/`;

  get(endpoint: string, params?: object, eventName?: ReplyEvent): Observable<unknown> {
    return once(this.call('GET', endpoint, params, eventName));
  }

  /** Is never answered with a kept reply, nor kept. */
  getFresh(endpoint: string, params?: object): Observable<unknown> {
    return once(this.call('GET', endpoint, params, null, false));
  }

  /** What was answered last, without a question to the cloud. */
  getKept(endpoint: string, params?: object): Observable<unknown> {
    return once(this.cache.loadLocalData(this.cache.key(endpoint, params)));
  }

  delete(endpoint: string, params?: object, eventName?: ReplyEvent): Observable<unknown> {
    return once(this.call('DELETE', endpoint, params, eventName));
  }

  put(endpoint: string, body?: object, eventName?: ReplyEvent): Observable<unknown> {
    return once(this.call('PUT', endpoint, body, eventName));
  }

  patch(endpoint: string, body?: object, eventName?: ReplyEvent): Observable<unknown> {
    return once(this.call('PATCH', endpoint, body, eventName));
  }

  /**
   * With `url`, the body goes to that outside address, past the cloud's login and result codes; `infrared` then
   * keeps the reply under the endpoint's name and `storeKeyBody`, and answers from there the next time.
   */
  post(
    endpoint: string,
    body?: object,
    eventName?: ReplyEvent | null,
    options: { headers?: Record<string, string> } = {},
    url?: string,
    infrared = false,
    storeKeyBody: object = {},
  ): Observable<unknown> {
    if (!url) return once(this.call('POST', endpoint, body, eventName));
    const key = this.cache.key(endpoint, storeKeyBody) + url;
    return once(this.callOutside(url, body, options.headers, key, infrared));
  }

  /** True when the internet counts as reachable. The first calls of a run leave together, and share one test. */
  async checkOffline(): Promise<boolean> {
    const known = this.global.isNetworkAvailable();
    if (known !== null) return known;
    return (this.reachable ??= this.isReachable().finally(() => (this.reachable = undefined)));
  }

  /** Whether the internet answers just now: 0 when it doesn't. In a browser it counts as there. */
  async getCurrentNetworkStatus(): Promise<0 | 1> {
    return isPhone() ? checkReachable(environment.netCheckUrl) : 1;
  }

  /** The phone has no connection of any kind. */
  isOffline(): boolean {
    return isPhone() && connectionType() === 'none';
  }

  /**
   * The forced logout.
   * @param code the cloud's for it
   */
  cleanAndLogout(code?: number): void {
    this.signOut.run({ byCloud: { code } });
  }

  private async isReachable(): Promise<boolean> {
    try {
      return Number(await this.getCurrentNetworkStatus()) !== 0;
    } catch (error) {
      this.log.error('HttpService checkOffline', error);
      return false;
    }
  }

  private async call(
    verb: Verb,
    endpoint: string,
    data?: object,
    eventName?: ReplyEvent | null,
    isKept = verb === 'GET' && !NEVER_KEPT.includes(endpoint),
  ): Promise<unknown> {
    const login = this.signOut.login;
    const key = isKept && this.userInfo.getUserId() ? this.cache.key(endpoint, data) : null;
    if (this.isOffline()) return key && this.cache.loadLocalData(key);

    const kept = async () => key && (await this.cache.loadLocalData(key).catch(() => null));
    const online = this.global.isNetworkAvailable();
    const isDoubtful = online === false;
    if (isDoubtful && endpoint !== GUARD) {
      return (await kept()) ?? this.request(verb, endpoint, data);
    }

    const answer = this.request(verb, endpoint, data, isDoubtful ? DOUBTFUL_LIMIT_MS : undefined);
    // The first calls of a run leave before the internet is tested: an alarm must not wait for that.
    if (online === null && key && !(await Promise.race([hasEnded(answer), this.checkOffline()]))) {
      const last = await kept();
      if (last) return last;
    }

    let reply: unknown;
    try {
      reply = await answer;
    } catch (error) {
      this.logFailure(endpoint, error);
      if (login === this.signOut.login && error === REFRESH_TOKEN_FAILED)
        this.cleanAndLogout(LOGIN_TIMEOUT);
      return login === this.signOut.login ? key && this.cache.loadLocalData(key) : null;
    }
    // A renewal that is refused may find another login on the phone.
    const expired =
      endpoint !== REFRESH && Number((reply as Partial<Result>).code) === LOGIN_TIMEOUT;
    // The user who asked has left, and the next one must not get the answer.
    if (login !== this.signOut.login) return expired ? reply : null;
    if (expired) this.cleanAndLogout(LOGIN_TIMEOUT);
    if (eventName) this.bus.publish(eventName, reply);
    if (key) this.cache.saveHttpCache(reply, key);
    return reply;
  }

  private async request(
    verb: Verb,
    endpoint: string,
    data?: object,
    limit = SLOW.includes(endpoint) ? SLOW_LIMIT_MS : LIMIT_MS,
  ): Promise<unknown> {
    const options = verb === 'GET' || verb === 'DELETE' ? { params: query(data) } : { body: data };
    const { body: reply, headers } = await inTime(
      this.http.request<unknown>(verb, this.prefix + endpoint, { ...options, observe: 'response' }),
      limit,
    );
    this.clock.hear(headers.get('Date'));
    if (reply !== null) return reply;
    if (endpoint === WIDGETS) return { code: 200, message: EMPTY_REPLY };
    throw new Error('The reply is empty');
  }

  private async callOutside(
    url: string,
    body: object | undefined,
    headers: Record<string, string> = {},
    key: string,
    keep: boolean,
  ): Promise<unknown> {
    if (this.isOffline()) return this.cache.loadLocalData(key);
    if (isPhone()) {
      return inTime(from(postForm(url, body as Record<string, string>, headers)), OUTSIDE_LIMIT_MS);
    }
    const kept = keep ? await this.cache.loadLocalData(key) : null;
    if (kept !== null) return kept;
    const signedIn = this.userInfo.getUserId();
    const reply = await inTime(this.http.post<unknown>(url, body, { headers }), OUTSIDE_LIMIT_MS);
    if (keep && signedIn) this.cache.saveHttpCache(reply, key);
    return reply;
  }

  /** The address of a request can hold passwords and codes, so it stays out of the log. */
  private logFailure(endpoint: string, error: unknown): void {
    const reason = error instanceof HttpErrorResponse ? error.status : error;
    this.log.warn('HttpService error', endpoint.split('?')[0], reason);
  }
}

/** A field without a value is not sent. */
function query(params: object = {}): Record<string, string> {
  const given = Object.entries(params).filter(([, value]) => value !== undefined && value !== null);
  return Object.fromEntries(given.map(([field, value]) => [field, String(value)]));
}

function inTime<T>(answer: Observable<T>, limit: number): Promise<T> {
  return firstValueFrom(answer.pipe(timeout(limit)));
}

const hasEnded = (work: Promise<unknown>): Promise<true> =>
  work.then(
    () => true,
    () => true,
  );

function once<T>(work: Promise<T>): Observable<T> {
  // Nobody needs to listen, so a failure without a listener is no fault.
  work.catch(() => undefined);
  return from(work);
}
