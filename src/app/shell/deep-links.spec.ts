/*
 * Sends links into DeepLinks and watches what reaches the touch panel's question and the linked
 * panel, both replaced by mocks. A panel's code is kept until a home is ready and somebody is
 * signed in, then asked about after a delay; other links are followed at once or stay with
 * LaunchTarget. Timers are faked, so each test moves through the delay itself.
 */
import { TestBed } from '@angular/core/testing';
import { simulatedPhone } from '../platform/simulated/phone';
import { EventBusService } from '../service/event/event-bus.service';
import { LaunchTarget } from '../service/home/launch-target';
import { LinkedPanel } from '../service/navigator/linked-panel';
import { LogService } from '../service/log.service';
import { TouchPanelLink } from '../service/touch-panel-link';
import { UserInfoService } from '../service/user/user-info.service';
import { DeepLinks } from './deep-links';

describe('a link that opens the app', () => {
  const ask = vi.fn();
  const follow = vi.fn();
  // Read anew at each call, so a test signs somebody in or out by setting it.
  let token: string | null;
  let links: DeepLinks;

  beforeEach(() => {
    vi.useFakeTimers();
    ask.mockClear();
    follow.mockClear();
    TestBed.configureTestingModule({
      providers: [
        { provide: LogService, useValue: { log: () => undefined } },
        { provide: LinkedPanel, useValue: { follow } },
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
  // First the 5000 ms for which the question is held back, then the import that the timer starts.
  const wait = async () => {
    await vi.advanceTimersByTimeAsync(5000);
    await vi.dynamicImportSettled();
  };

  it('leads to one question about a touch panel, once the home is there', async () => {
    token = 'token';
    scan();
    await wait();
    expect(ask).not.toHaveBeenCalled();
    ready();
    await wait();
    // A second round would bring out a question asked twice; the code is emptied before the first
    // is put.
    await wait();
    expect(ask.mock.calls).toEqual([['UI:1']]);
  });

  it('asks about a touch panel only when somebody has signed in', async () => {
    token = null;
    scan();
    ready();
    await wait();
    expect(ask).not.toHaveBeenCalled();
    token = 'token';
    // The first ready found no token and set no timer, but the code was kept, so the next one
    // leads to the question.
    ready();
    await wait();
    expect(ask.mock.calls).toEqual([['UI:1']]);
  });

  it('waits for the login with what it names, and leaves with the user', async () => {
    const launch = TestBed.inject(LaunchTarget);
    launch.dataExist = true;
    token = null;
    links.open('corvantsh://log?homeId=h1');
    await wait();
    expect(follow).not.toHaveBeenCalled();
    // Without a token nothing is followed, yet the target stays until the user signs out.
    expect(launch.fromQSInfo).toMatchObject({ type: 'log', homeId: 'h1' });
    TestBed.inject(EventBusService).publish('signed_out');
    expect(launch.fromQuickStart).toBe(false);

    token = 'token';
    links.open('corvantsh://log?homeId=h1');
    await wait();
    expect(follow).toHaveBeenCalledOnce();
  });

  it('reaches no app that has ended', async () => {
    await vi.dynamicImportSettled();
    // The listener looks up open on the instance when a link comes, so the spy would see a call
    // even though listening began earlier.
    const open = vi.spyOn(links, 'open');
    TestBed.resetTestingModule();
    simulatedPhone().emit('openUrl', 'corvantsh://log?homeId=h1');
    expect(open).not.toHaveBeenCalled();
  });
});
