import { TestBed } from '@angular/core/testing';
import { EventBusService } from '../service/event/event-bus.service';
import { LogService } from '../service/log.service';
import { TouchPanelLink } from '../service/touch-panel-link';
import { UserInfoService } from '../service/user/user-info.service';
import { DeepLinks } from './deep-links';

describe('the code of a touch panel that the phone’s camera has read', () => {
  const ask = vi.fn();
  let token: string | null;
  let links: DeepLinks;

  beforeEach(() => {
    vi.useFakeTimers();
    ask.mockClear();
    TestBed.configureTestingModule({
      providers: [
        { provide: LogService, useValue: { log: () => undefined } },
        { provide: TouchPanelLink, useValue: { ask } },
        { provide: UserInfoService, useValue: { getAccessToken: () => token } },
      ],
    });
    links = TestBed.inject(DeepLinks);
    links.listen();
  });
  const scan = () => links.open('corvantsh://touchpanel?qrCode=UI:1');
  /** Comes with the login page, and with each home that has loaded. */
  const ready = () => TestBed.inject(EventBusService).publish('app_ready');
  const wait = async () => {
    await vi.advanceTimersByTimeAsync(5000);
    await vi.dynamicImportSettled();
  };

  it('leads to one question, once the home is there', async () => {
    token = 'token';
    scan();
    await wait();
    expect(ask).not.toHaveBeenCalled();
    ready();
    await wait();
    await wait();
    expect(ask.mock.calls).toEqual([['UI:1']]);
  });

  it('waits until somebody has signed in', async () => {
    token = null;
    scan();
    ready();
    await wait();
    expect(ask).not.toHaveBeenCalled();
    token = 'token';
    ready();
    await wait();
    expect(ask.mock.calls).toEqual([['UI:1']]);
  });
});
