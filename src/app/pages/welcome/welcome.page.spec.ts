/*
 * Tests what the welcome page opens, and when, with the clock in the test's hand. setUp gives the
 * page a home service and a cloud made of plain functions, and records each navigation as text, so
 * that the order of pages can be compared as a list. A test calls ionViewWillEnter and then lets
 * time pass, sends messages, or calls the callbacks that the page has handed over. The link to be
 * opened waits in a LaunchTarget that page and test share.
 */
import { TestBed } from '@angular/core/testing';
import { HttpApiService } from '../../service/api/http-api.service';
import { HttpService } from '../../service/api/http.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { PhoneInfoService } from '../../service/device/phone-info.service';
import { EngmodeService } from '../../service/engmode.service';
import { EventBusService } from '../../service/event/event-bus.service';
import { GlobalUpdateService } from '../../service/global-update.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { MessageService } from '../../service/helper/message.service';
import { HomeService } from '../../service/home.service';
import { HomeKnowledge } from '../../service/home/home-knowledge';
import { LaunchTarget } from '../../service/home/launch-target';
import { IntelligentService } from '../../service/intelligent.service';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { HomeGuard } from '../../service/security/home-guard';
import { WelcomePage } from './welcome.page';

const nothing = () => undefined;

/** A user's phone and cloud: what is stored of the home, and how the cloud answers. */
function setUp({ storedHome = true, storedThings = true, storedRooms = true, devices = 1 } = {}) {
  const opened: string[] = [];
  // Both do nothing until the page asks for the things' state; then they become the callbacks it
  // passed.
  const cloud = { fail: nothing, answer: nothing } as Record<'fail' | 'answer', () => void>;
  const ready = vi.fn();
  // Gives 'root /myHome' without parameters, or with an empty object, and 'root
  // /myHome{"from":"welcome"}' with some.
  const open = (how: string) => (path: string, params?: object) =>
    opened.push(
      `${how} ${path}${params && Object.keys(params).length ? JSON.stringify(params) : ''}`,
    );
  const launch = Object.assign(new LaunchTarget(), { dataExist: true });
  let current = storedHome ? 'h1' : null;
  const home = {
    ...{ clearData: nothing, clearGatewayInfo: nothing, cleanHomeGateway: nothing },
    ...{ saveDataToWidget: vi.fn(), initCurrentHome: vi.fn(), signInToLockPlatform: nothing },
    getHomeId: () => current,
    setHomeInfo: vi.fn((home?: { homeId: string }) => (current = home?.homeId ?? null)),
    getHomeListFromStorage: () => [{ homeId: 'h1' }, { homeId: 'h2' }],
    // Asks for the list through home, so a test that replaces getHomeListFromStorage changes this
    // answer too.
    isOwnHome: (homeId: string) => home.getHomeListFromStorage().some((it) => it.homeId === homeId),
    // Calls back at once, within the page's own call.
    initHomeListFromCache: (done: () => void, none: () => void) => (storedHome ? done : none)(),
    // Calls back only when the rooms are missing.
    getRoomsFromCache: (_: string, __: unknown, none: () => void) => storedRooms || none(),
    getRooms: () => [],
    getDevices: () => Array.from({ length: devices }, () => ({ id: 'd1', type: 'Curtain_1gang' })),
    getDeviceById: (): unknown => undefined,
    wordsForMissing: () => 'device.not_in_home',
    getGatewayInfo: (): unknown => undefined,
    clearFromQSInfo: () => launch.clearFromQSInfo(),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: PhoneInfoService, useValue: { initDevice: nothing } },
      {
        provide: DiscoverHelperService,
        useValue: { stop: nothing, init: nothing, startCheckNetwork: nothing },
      },
      {
        provide: GlobalUpdateService,
        useValue: {
          init: nothing,
          getShadowFromCache: (_: unknown, none: () => void) => storedThings || none(),
          // Answers nothing by itself: the test decides when the cloud succeeds or fails.
          getThingShadowByHttp: (answer: () => void, fail: () => void) =>
            Object.assign(cloud, { answer, fail }),
        },
      },
      { provide: HomeService, useValue: home },
      { provide: HttpApiService, useValue: {} },
      { provide: HttpService, useValue: { getCurrentNetworkStatus: async () => 0 } },
      {
        provide: IntelligentService,
        useValue: { setIsEngMode: nothing, cleanScene: nothing, getSceneListFromCloud: nothing },
      },
      { provide: LaunchTarget, useValue: launch },
      {
        provide: NavigatorService,
        useValue: {
          navigateRoot: open('root'),
          navigateForward: open('forward'),
          isActive: () => true,
        },
      },
      {
        provide: HomeGuard,
        useValue: {},
      },
    ],
  });
  // Subscribed before the page exists, so that no app_ready can be missed.
  TestBed.inject(EventBusService).subscribe('app_ready', ready);
  // Nothing is rendered, and the tests call the page's Ionic hooks themselves.
  const page = TestBed.runInInjectionContext(() => new WelcomePage());
  const tell = (action: 'things_update' | 'update_room' | 'things_error' | 'home_error') =>
    TestBed.inject(MessageService).sendMessage({ source: 'app', action });
  return { page, opened, cloud, home, launch, ready, tell };
}

describe('the welcome page', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    vi.spyOn(console, 'log').mockImplementation(nothing);
  });
  afterEach(() => vi.useRealTimers());

  // The cloud's failure arrives at 1,000 ms. At 1,499 nothing is open, at 1,500 the home is, and
  // the message has stayed the default one: what is stored outweighs the failure.
  it.each([
    ['', true],
    [', also without its rooms', false],
  ])('opens a stored home%s after 1.5 s, whatever the cloud says meanwhile', (_, storedRooms) => {
    const { page, opened, cloud, tell } = setUp({ storedRooms });
    page.ionViewWillEnter();
    vi.advanceTimersByTime(1000);
    cloud.fail();
    tell('things_error');
    vi.advanceTimersByTime(499);
    expect(opened).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(opened).toEqual(['root /myHome']);
    expect(page.message()).toBe('default');
  });

  it("ends an installation, so that the next home isn't made from its template", () => {
    const { page } = setUp();
    const engmode = TestBed.inject(EngmodeService);
    engmode.patchInstall = engmode.inUnFinishProgress = true;
    page.ionViewWillEnter();
    expect([engmode.patchInstall, engmode.inUnFinishProgress]).toEqual([false, false]);
  });

  // The usual 1.5 s are long over when the state comes after 5 s, so a step of 0 ms is enough to
  // open the home.
  it('waits for the cloud when nothing is stored, then opens the home at once, and once', () => {
    const { page, opened, ready, tell, home } = setUp({ storedThings: false });
    page.ionViewWillEnter();
    vi.advanceTimersByTime(5000);
    expect(opened).toEqual([]);
    // Forgets earlier calls, so that the count below belongs to the update alone.
    home.saveDataToWidget.mockClear();
    home.getGatewayInfo = () => ({ id: 'G1' });
    tell('things_update');
    // The gateway has come with them.
    expect(home.saveDataToWidget).toHaveBeenCalledExactlyOnceWith('h1');
    // A second update must neither open the home again nor announce app_ready twice.
    tell('things_update');
    vi.advanceTimersByTime(0);
    expect(opened).toEqual(['root /myHome']);
    expect(ready).toHaveBeenCalledOnce();
  });

  // The times count from things_update, not from entering. In the first row the rooms come after
  // 2,999 ms and open the home within the next 10. In the second none come, and the home opens
  // after 10,000 ms all the same.
  it.each([
    ['when they come', 3000],
    ['after a while without them', 10_000],
  ])('opens a home whose rooms are unknown %s', (_, ms) => {
    const { page, opened, tell } = setUp({ storedThings: false, storedRooms: false });
    page.ionViewWillEnter();
    vi.advanceTimersByTime(2000);
    tell('things_update');
    vi.advanceTimersByTime(ms - 1);
    expect(opened).toEqual([]);
    // Only the first row gets its rooms.
    if (ms < 10_000) tell('update_room');
    vi.advanceTimersByTime(10);
    expect(opened).toEqual(['root /myHome']);
  });

  // The failure is only a message; it doesn't end the waiting for the state.
  it('says that the home can’t be loaded, and still opens it when its state comes', () => {
    const { page, opened, cloud, tell } = setUp({ storedThings: false });
    page.ionViewWillEnter();
    cloud.fail();
    expect(page.message()).toBe('no_gateway_info');
    tell('things_update');
    vi.advanceTimersByTime(1500);
    expect(opened).toEqual(['root /myHome']);
  });

  it('offers another try at once when there is no internet', async () => {
    const { page, tell } = setUp({ storedHome: false });
    page.ionViewWillEnter();
    tell('home_error');
    expect(page.message()).toBe('network_error');
    // The clock stands still here, so the retry has to finish without waiting for a timer.
    await page.onRetry();
    expect(page.showLoading()).toBe(false);
  });

  // getRooms gives an empty list in all these tests, so it is the missing device that makes the
  // difference.
  it('shows a home without rooms and devices how to begin', () => {
    const { page, opened } = setUp({ devices: 0 });
    page.ionViewWillEnter();
    vi.advanceTimersByTime(1500);
    expect(opened).toEqual(['root /myHome/init']);
  });

  it('opens nothing any more when it is left', () => {
    const { page, opened } = setUp();
    page.ionViewWillEnter();
    page.ionViewWillLeave();
    vi.advanceTimersByTime(2000);
    expect(opened).toEqual([]);
  });

  describe('with a link', () => {
    // Only the overload opens without delay, and only it uses the route and device id of the link.
    // The other two have fixed targets, though they are given the same link.
    it.each([
      ['log', 1500, 'forward /security/alarm-log'],
      ['setting', 1500, 'forward /userCenter/widgets'],
      ['sps_overload', 0, 'forward /overloads{"id":"d9","from":"welcome"}'],
    ])('opens the target of "%s" over itself, and the home after it', (type, ms, target) => {
      const { page, opened, launch } = setUp();
      launch.ask({ type, route: '/overloads', deviceId: 'd9' });
      page.ionViewWillEnter();
      vi.advanceTimersByTime(ms);
      expect(opened).toEqual([target]);

      // Leaving and entering again is what happens when the user comes back from the target. The
      // link is used up by then, so the home follows.
      page.ionViewWillLeave();
      page.ionViewWillEnter();
      vi.advanceTimersByTime(1500);
      expect(opened).toEqual([target, 'root /myHome']);
    });

    // The stored list holds h1 and h2. h3 isn't in it, so the current home must not be changed.
    it.each([
      ['opens the home that it names', 'h2', [{ homeId: 'h2' }]],
      ['stays in the open home when its own is gone', 'h3', []],
    ])('%s', (_, homeId, chosen) => {
      const { page, launch, home } = setUp();
      launch.ask({ homeId });
      page.ionViewWillEnter();
      expect(home.setHomeInfo.mock.calls.flat()).toEqual(chosen);
    });

    // Neither h3 nor h4 is in the list at first, so the page waits for a fresh one. That brings h4
    // but not h3: the page then switches to h4, or stays in h1 and says why.
    it.each([
      ['opens the home at once when the user belongs to another', 'h3', ['root /myHome'], 'h1'],
      ['waits for a home that he has just joined', 'h4', [], 'h4'],
    ])('%s', (_, homeId, pages, shown) => {
      const { page, opened, launch, home } = setUp();
      const said = vi
        .spyOn(TestBed.inject(CustomToastService), 'showAlertDialog')
        .mockImplementation(nothing);
      launch.ask({ type: 'lock_event', route: 'device/lock', deviceId: 'd9', homeId });
      page.ionViewWillEnter();
      vi.advanceTimersByTime(2000);
      expect(opened).toEqual([]);
      home.getHomeListFromStorage = () => [{ homeId: 'h1' }, { homeId: 'h4' }];
      // This is the callback that the page gave with its first call; running it tells the page
      // that the homes have been loaded.
      home.initCurrentHome.mock.calls[0][0]();
      vi.advanceTimersByTime(0);
      expect([opened, home.getHomeId()]).toEqual([pages, shown]);
      expect(said.mock.calls.map(([words]) => words)).toEqual(
        pages.length ? ['errors.not_your_home'] : [],
      );
    });

    // A device that comes at 2,100 ms is opened at 2,500 and not a millisecond before. Infinity
    // means that it never comes, and then the home opens after 15 s.
    it.each([
      ['once the home has it', 2100, 2500, /^forward device\/curtain.*"deviceId":"d1"/],
      ['and the home after 15 s without it', Infinity, 15_000, /^root \/myHome\{"from":"welcome"/],
    ])('opens the device %s', (_, comesAt, opensAt, target) => {
      const { page, opened, launch, home } = setUp();
      launch.ask({ type: 'panel', route: 'device/curtain', deviceId: 'd1' });
      const start = Date.now();
      // Date.now follows the fake clock, so the device turns up as the test advances the time.
      home.getDeviceById = () => (Date.now() - start >= comesAt ? home.getDevices()[0] : undefined);
      page.ionViewWillEnter();
      vi.advanceTimersByTime(opensAt - 1);
      expect(opened).toEqual([]);
      vi.advanceTimersByTime(1);
      expect(opened).toEqual([expect.stringMatching(target)]);
      // Long enough for a leftover timer to show itself by opening a second page.
      vi.advanceTimersByTime(20_000);
      expect(opened).toHaveLength(1);
    });

    // After the same 15 s the words depend on whether the home's devices are known for certain: if
    // so, they come from wordsForMissing, otherwise the network is blamed.
    it.each([
      [true, 'device.not_in_home'],
      [false, 'errors.network_error'],
    ])('says why it has no device; the cloud has told all: %s', (isTold, words) => {
      const { page, launch } = setUp();
      vi.spyOn(TestBed.inject(HomeKnowledge), 'has').mockReturnValue(isTold);
      const say = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog');
      launch.ask({ type: 'panel', route: 'device/curtain', deviceId: 'd1' });
      page.ionViewWillEnter();
      vi.advanceTimersByTime(15_000);
      expect(say.mock.calls.map(([said]) => said)).toEqual([words]);
    });

    // The list is never refreshed here, as initCurrentHome calls nothing back. The page gives up
    // after 3 s, not after the 15 it allows a missing device.
    it.each(['panel', 'log'])(
      'doesn’t wait long for the homes when a "%s" of an unknown one is asked for, and says so',
      (type) => {
        const { page, opened, launch } = setUp();
        const say = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog');
        launch.ask({ type, route: 'device/curtain', deviceId: 'd1', homeId: 'h3' });
        page.ionViewWillEnter();
        vi.advanceTimersByTime(3000);
        expect(opened).toEqual(['root /myHome{"from":"welcome"}']);
        expect(say.mock.calls.map(([words]) => words)).toEqual(['errors.network_error']);
      },
    );

    it('goes to its home also right after a sign-in, as soon as the phone hears of that', () => {
      const { page, opened, launch, home } = setUp();
      // The page isn't made by the router, so where it was opened from is set by hand.
      Object.assign(page, { from: () => 'login' });
      home.getHomeListFromStorage = () => [{ homeId: 'h1' }];
      launch.ask({ type: 'log', homeId: 'h3' });
      page.ionViewWillEnter();
      // The joined home appears in the list only after the page has entered; the callback on the
      // next line makes the page look again.
      home.getHomeListFromStorage = () => [{ homeId: 'h1' }, { homeId: 'h3' }];
      home.initCurrentHome.mock.calls[0][0]();
      vi.advanceTimersByTime(1500);
      expect([home.getHomeId(), opened]).toEqual(['h3', ['forward /security/alarm-log']]);
    });

    // Without a device id there is nothing to wait for: the home opens after the usual 1.5 s,
    // without parameters, and the link is cleared.
    it('opens the home for a panel of no device', () => {
      const { page, opened, launch } = setUp();
      launch.ask({ type: 'panel', route: '', deviceId: '' });
      page.ionViewWillEnter();
      vi.advanceTimersByTime(1500);
      expect(opened).toEqual(['root /myHome']);
      expect(launch.fromQuickStart).toBe(false);
    });

    it('waits for a missing device only while it is shown', () => {
      const { page, opened, launch } = setUp();
      launch.ask({ type: 'panel', route: 'device/curtain', deviceId: 'gone' });
      page.ionViewWillEnter();
      page.ionViewWillLeave();
      // Longer than the 15 s after which a page still shown would give up and open the home.
      vi.advanceTimersByTime(20_000);
      expect(opened).toEqual([]);
    });

    it.each([
      ['h1', []],
      ['h2', [{ homeId: 'h2' }]],
    ])(
      'takes up one for home %s that comes while it is shown, and none after',
      (homeId, chosen) => {
        const { page, opened, launch, home } = setUp();
        page.ionViewWillEnter();
        // One millisecond before the home would open. The link has to replace that opening, since
        // the list below holds the log alone and no '/myHome'.
        vi.advanceTimersByTime(1499);
        expect(launch.ask({ type: 'log', homeId })).toBe(true);
        vi.advanceTimersByTime(1500);
        expect(home.setHomeInfo.mock.calls.flat()).toEqual(chosen);
        expect(opened).toEqual(['forward /security/alarm-log']);
        // ask tells whether somebody takes the link up. The page has opened its target by now, so
        // it no longer does.
        expect(launch.ask({ type: 'log', homeId })).toBe(false);
      },
    );
  });
});
