import { provideHttpClient, withInterceptors } from '@angular/common/http';
import {
  HttpTestingController,
  type TestRequest,
  provideHttpClientTesting,
} from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { LogService } from './app/service/log.service';
import { NavigatorService } from './app/service/navigator/navigator.service';
import { StorageService } from './app/service/storage.service';
import { UserInfoService } from './app/service/user/user-info.service';
import { cloudInterceptor } from './app/service/api/my-http-interceptor';

/** The app's services, and a cloud that answers as the test says. */
export class TestCloud {
  readonly navigateRoot = vi.fn();
  readonly log = { version: '1.2.0', log: vi.fn(), warn: vi.fn(), error: vi.fn() };
  private readonly requests: HttpTestingController;

  constructor() {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(withInterceptors([cloudInterceptor])),
        provideHttpClientTesting(),
        { provide: NavigatorService, useValue: { navigateRoot: this.navigateRoot } },
        { provide: LogService, useValue: this.log },
      ],
    });
    this.requests = TestBed.inject(HttpTestingController);
  }

  async signIn(userId = 'anna'): Promise<void> {
    await TestBed.inject(StorageService).clear();
    const userInfo = TestBed.inject(UserInfoService);
    userInfo.setUserInfo({ accessToken: 'a1', refreshToken: 'r1', tokenType: 'Bearer' });
    userInfo.setUserId(userId);
    userInfo.setClientId('phone');
  }

  /** The requests that have come in since the last question, once there are any. */
  next(): Promise<TestRequest[]> {
    return vi.waitFor(() => {
      const requests = this.requests.match(() => true);
      if (!requests.length) throw new Error('No request has come in');
      return requests;
    });
  }

  /** Answers the one request that comes next. */
  async answer(reply: object | null): Promise<TestRequest> {
    const requests = await this.next();
    expect(requests).toHaveLength(1);
    requests[0].flush(reply);
    return requests[0];
  }

  /** Lets all that is under way come to its end, and tells that nothing more was sent. */
  async silent(): Promise<void> {
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(this.requests.match(() => true).map(({ request }) => request.url)).toEqual([]);
  }
}

export const refuse = (request: TestRequest, status = 401) =>
  request.flush('', { status, statusText: 'refused' });

/** The path and parameters of a request, as the cloud sees them. */
export const pathOf = ({ request }: TestRequest) => request.urlWithParams.split('/SH-App/')[1];
