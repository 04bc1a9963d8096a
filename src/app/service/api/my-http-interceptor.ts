import {
  type HttpEvent,
  type HttpHandler,
  HttpErrorResponse,
  type HttpInterceptor,
  type HttpInterceptorFn,
  type HttpRequest,
  HttpResponse,
} from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import {
  type Observable,
  Subject,
  catchError,
  firstValueFrom,
  from,
  switchMap,
  take,
  tap,
  throwError,
  timer,
} from 'rxjs';
import { environment } from '../../../environments/environment';
import type { WidgetShare } from '../../platform/widget-share';
import { hostAddress } from '../../utils/host-address';
import { PhoneInfoService } from '../device/phone-info.service';
import { FileService } from '../file.service';
import { LogService } from '../log.service';
import type { Result } from '../model/result';
import { UserService } from '../user.service';
import { SignOut } from '../user/sign-out';
import { LOGIN_TIMEOUT, REFRESH, REFRESH_TOKEN_FAILED } from './http.service';
import { PUBLIC_FILES } from './public-files';

const LOGIN = 'user-management/user-login-service';

/** Calls that are made without a login. */
const WITHOUT_LOGIN = [
  LOGIN,
  REFRESH,
  'user-auth-management/verification-code-service',
  'user-management/user-register-service',
  'app-management/upgrade-service',
];

/** Calls that tell the cloud which phone and which version of the app it talks to. */
const WITH_PHONE = ['user-management/user-update-password-service', LOGIN, REFRESH];

/** A widget that was quicker by a moment writes its login down once it has its answer: one looks for that so often. */
const LOOKS = 5;
const LOOK_MS = 1_000;

const CLOUD = `${hostAddress(environment.apiBase, 'http')}/`;
const matches = (address: string, entries: readonly string[]) =>
  entries.some((entry) => address.includes(entry));

/** The cloud and the app's own files. Nobody else gets to see the login or the key. */
const isOurs = (address: string) =>
  address.startsWith(CLOUD) || !/^(?:[a-z][a-z\d+.-]*:|\/\/)/i.test(address);

/**
 * Adds the app's headers to what goes to the cloud. When the cloud refuses the access token, the login is
 * renewed once, however many requests are waiting for it, and then each of them is sent once more.
 */
@Injectable({ providedIn: 'root' })
export class MyHttpInterceptor implements HttpInterceptor {
  private readonly user = inject(UserService);
  private readonly signOut = inject(SignOut);
  private readonly files = inject(FileService);
  private readonly phone = inject(PhoneInfoService);
  private readonly log = inject(LogService);

  /** The running renewal of a login, which brings the new token to the requests that wait for it. */
  private renewal?: { login: number; tokenSubject: Subject<string> };
  /** Refresh tokens that the cloud has refused. */
  private readonly spent = new Set<string>();

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (PUBLIC_FILES.includes(request.url)) return next.handle(withKey(request));
    if (!isOurs(request.url)) return next.handle(request);

    const token = this.user.getAccessToken();
    this.log.log('MyHttpInterceptor getExtBody', request.url);
    if (this.isSkipAuth(request.url)) return next.handle(this.addToken(request, token));
    return this.send(request, next, token);
  }

  addToken(request: HttpRequest<unknown>, token: string | null): HttpRequest<unknown> {
    const headers = this.getExtBody(request.url);
    if (!this.isSkipAuth(request.url)) headers['Authorization'] = `Bearer ${token}`;
    return withKey(request).clone({ setHeaders: headers });
  }

  isSkipAuth(address: string): boolean {
    return matches(address, WITHOUT_LOGIN);
  }

  getExtBody(address: string): Record<string, string> {
    if (!matches(address, WITH_PHONE)) return {};
    const { isPad, manufacturer, model, platform, version } = this.phone.deviceInfo;
    return {
      'x-app-version': this.log.version,
      'x-app-platform': asciiJson({ isPad, manufacturer, model, platform, version }),
    };
  }

  private send(
    request: HttpRequest<unknown>,
    next: HttpHandler,
    token: string | null,
  ): Observable<HttpEvent<unknown>> {
    const login = this.signOut.login;
    return next.handle(this.addToken(request, token)).pipe(
      tap((event) => {
        // That login was taken over, and the phone's own may still be good.
        if (isEnd(event) && this.user.getUserInfo().replaced) throw REFUSAL;
      }),
      catchError((error: unknown) =>
        // Without a login there is nothing to renew, and under another the request would act for the wrong user.
        isRefusal(error) && login === this.signOut.login && this.user.getAccessToken()
          ? this.handle401Error(request, next, token)
          : throwError(() => error),
      ),
    );
  }

  private handle401Error(
    request: HttpRequest<unknown>,
    next: HttpHandler,
    refused: string | null,
  ): Observable<HttpEvent<unknown>> {
    this.log.log('MyHttpInterceptor handle401Error');
    const login = this.signOut.login;
    if (this.renewal?.login === login) {
      return this.tryRequestLater(request, next, this.renewal.tokenSubject);
    }

    const tokenSubject = new Subject<string>();
    const renewal = (this.renewal = { login, tokenSubject });
    // A promise, so that it runs to its end also when the request that started it is given up: others wait for it.
    const token = this.renewToken(refused).finally(() => {
      if (this.renewal === renewal) this.renewal = undefined;
    });
    token.then(
      (renewed) => tokenSubject.next(renewed),
      (failure: unknown) => tokenSubject.error(failure),
    );
    return from(token).pipe(switchMap((renewed) => this.tryRequestAgain(request, next, renewed)));
  }

  private tryRequestLater(
    request: HttpRequest<unknown>,
    next: HttpHandler,
    renewed: Observable<string>,
  ): Observable<HttpEvent<unknown>> {
    return renewed.pipe(
      take(1),
      switchMap((token) => this.tryRequestAgain(request, next, token)),
    );
  }

  private tryRequestAgain(
    request: HttpRequest<unknown>,
    next: HttpHandler,
    token: string,
  ): Observable<HttpEvent<unknown>> {
    // That of the widgets was taken over, and they may have renewed it hours ago.
    if (this.user.getUserInfo().replaced) return this.send(request, next, token);
    return next.handle(this.addToken(request, token));
  }

  /**
   * The home-screen widgets renew the login on their own, so the phone may hold two, and nobody knows which is the
   * newer one. The user is signed out once the cloud has refused both.
   */
  private async renewToken(refused: string | null, looks = LOOKS): Promise<string> {
    const login = this.signOut.login;
    const shared = await this.files.loadWidgetSharedData();
    this.log.log('MyHttpInterceptor loadWidgetSharedData', !!shared && !!shared.refreshToken);
    if (login !== this.signOut.login) throw REFRESH_TOKEN_FAILED;

    const stored = this.user.getUserInfo();
    const { accessToken = '', refreshToken = '', replaced } = stored;
    if (accessToken && accessToken !== refused) return accessToken;
    const isOver = this.spent.has(refreshToken);
    const other = [loginIn(shared || {}), isOver ? replaced : undefined].find(
      (each) => each && each.refreshToken !== refreshToken && !this.spent.has(each.refreshToken),
    );
    if (other) {
      this.user.setUserInfo({
        ...stored,
        ...other,
        replaced: isOver ? replaced : { accessToken, refreshToken },
      });
      return other.accessToken;
    }

    if (isOver) {
      if (!shared || !looks) throw REFRESH_TOKEN_FAILED;
      await firstValueFrom(timer(LOOK_MS));
    } else {
      const renewed = await firstValueFrom(this.user.refreshTokenTest());
      this.log.log('MyHttpInterceptor RefreshTokenTest', renewed ? 'renewed' : 'Invalid token.');
      if (renewed) return renewed;
      this.spent.add(refreshToken);
    }
    if (login !== this.signOut.login) throw REFRESH_TOKEN_FAILED;
    return this.renewToken(refused, isOver ? looks - 1 : looks);
  }
}

/** Looked up for each request: the services that renew a login send requests themselves. */
export const cloudInterceptor: HttpInterceptorFn = (request, next) =>
  inject(MyHttpInterceptor).intercept(request, { handle: next });

const REFUSAL = new HttpErrorResponse({ status: 401 });
const isEnd = (event: HttpEvent<unknown>): boolean =>
  event instanceof HttpResponse && Number((event.body as Partial<Result>)?.code) === LOGIN_TIMEOUT;

const isRefusal = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && (error.status === 401 || error.status === 403);

const loginIn = ({ token, refreshToken }: Partial<WidgetShare>) =>
  token && refreshToken ? { accessToken: token, refreshToken } : undefined;

const withKey = (request: HttpRequest<unknown>): HttpRequest<unknown> =>
  request.clone({ setHeaders: { 'x-api-key': environment.xApiKey } });

/** JSON for a header, which may hold ASCII only; a phone's name may be written in any script. */
const asciiJson = (value: unknown): string =>
  JSON.stringify(value).replace(
    /[^\x20-\x7e]/g,
    (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
