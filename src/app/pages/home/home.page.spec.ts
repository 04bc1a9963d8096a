/*
 * Drives a bare HomePage without its template: `show` builds it against a simulated home and calls
 * the Ionic hooks by hand, in the order of a real visit. The cases then look at its signals, at
 * the addresses collected in `opened` and at calls to spied services. Timers are faked, so a case
 * has to move time on itself before it can expect what the page does after its first paint or by a
 * poll.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { TestHome } from '../../../test-home';
import { ToastWidgetComponent } from '../../components/toast-widget/toast-widget.component';
import { CustomToastService } from '../../service/custom-toast.service';
import { EngmodeService } from '../../service/engmode.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { MessageService } from '../../service/helper/message.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeChoiceService } from '../../service/home-choice.service';
import { IntelligentService } from '../../service/intelligent.service';
import type { HomeRecord } from '../../service/model/home';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { SecurityService } from '../../service/security.service';
import { UserInfoService } from '../../service/user/user-info.service';
import { HomePage } from './home.page';

describe('the home page', () => {
  let at: TestHome;
  let opened: string[];
  const record = (homeId: string) => ({ homeId, homeName: homeId }) as HomeRecord;

  function show(from?: string): HomePage {
    at.open();
    // Emptied after the home is opened, so that only the page's own navigation is counted.
    opened = [];
    const open = (path: string) => void opened.push(path);
    const navigator = TestBed.inject(NavigatorService);
    vi.spyOn(navigator, 'navigateRoot').mockImplementation(open);
    vi.spyOn(navigator, 'navigateForward').mockImplementation(open);
    const page = TestBed.runInInjectionContext(() => new HomePage());
    // No router binds the input here, so a plain function takes its place. This has to happen
    // before the hooks, which read `from()`.
    Object.assign(page, { from: () => from });
    page.ionViewWillEnter();
    page.ionViewDidEnter();
    return page;
  }

  beforeEach(() => {
    // The page asks about the width of the screen as it is built. This answer fits no media query
    // and still takes listeners.
    vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: false }));
    vi.useFakeTimers();
    // A route without `routeConfig` makes the constructor skip the offer of its pane.
    TestBed.configureTestingModule({ providers: [{ provide: ActivatedRoute, useValue: {} }] });
    at = new TestHome();
  });
  afterEach(() => vi.useRealTimers());

  it('shows the first eight scenes as the user has ordered them, after those to begin with', () => {
    at.sim.scenes.length = 0;
    for (let number = 1; number <= 10; number++) at.sim.addScene({ sceneName: `Scene ${number}` });
    at.sim.addScene({ sceneName: 'Leave' });
    const idOf = (number: number) => at.sim.scenes[number - 1].id;
    at.home.setHomeList([record(at.sim.homeId)]);
    // "gone" is the id of no scene and takes up no place. The order starts with 9 and 2, and the
    // rest follow as they were added: 1, 3, 4, 5, 6, 7 make eight, so 8, 10 and "Leave" are cut
    // off.
    TestBed.inject(UserInfoService).setSceneOrder([idOf(9), 'gone', idOf(2)], true);
    TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);

    const page = show();
    expect(page.scenes().map(({ name }) => name)).toEqual([
      'Back',
      ...[9, 2, 1, 3, 4, 5, 6, 7].map((number) => `Scene ${number}`),
    ]);
    // The first entry is a template, which opens its details. Another scene would need the dialog,
    // and without a template in the page there is none to find.
    page.onSelectScene(page.scenes()[0]);
    expect(opened).toEqual(['/scene/detail']);
  });

  it('loads another home when the user has left the one that is shown', () => {
    // The simulated home is not in this list, so the record found for it has another id, "b", and
    // `initCurrentHome` stops after replacing the home. That is why "/welcome" is the one address
    // opened.
    at.home.setHomeList([record('a'), { ...record('b'), default: true }, record('c')]);
    show();
    expect(at.home.getHomeId()).toBe('b');
    expect(opened).toEqual(['/welcome']);
  });

  it('lets the user read why the page before has led here', () => {
    const notices = TestBed.createComponent(ToastWidgetComponent);
    TestBed.inject(CustomToastService).showFailToast('Removed');
    at.home.setHomeList([record(at.sim.homeId)]);
    show();
    // The failure has to outlast `hideUnlessFailure`, which the page calls on entering.
    vi.advanceTimersByTime(1000);
    notices.detectChanges();
    expect((notices.nativeElement as HTMLElement).textContent).toContain('Removed');
  });

  it('ends whatever an installer was doing', () => {
    const engmode = TestBed.inject(EngmodeService);
    engmode.setInEngmode();
    engmode.setIsTrial(true);
    at.home.setHomeList([record(at.sim.homeId)]);
    show();
    expect(TestBed.inject(UIDataService).isNormalMode()).toBe(true);
  });

  it('asks the cloud about the home once it is on the screen, and after each reload', async () => {
    let homeName = 'Villa';
    // The reply reads `homeName` when it is asked, so changing the variable below changes what the
    // cloud says next.
    at.cloud['getHomeList'] = () => at.reply(() => [{ homeId: at.sim.homeId, homeName }]);
    const names = () => at.home.getHomeListFromStorage().map((home) => home.homeName);
    at.home.setHomeList([record(at.sim.homeId)]);
    show();
    expect(names()).toEqual([at.sim.homeId]);
    // 200 ms are enough for the paint and the 100 ms of idling that `firstPaint` waits for. Until
    // then the name is still the one from storage.
    await vi.advanceTimersByTimeAsync(200);
    expect(names()).toEqual(['Villa']);
    homeName = 'Cottage';
    at.updates.getThingShadowByHttp();
    // `firstPaint` has been fulfilled by now, so no time has to pass, only the promises have to
    // run.
    await vi.advanceTimersByTimeAsync(0);
    expect(names()).toEqual(['Cottage']);
  });

  // The number is how often each question is asked: once by a visit that goes on, not at all when
  // the visit is closed or the home id has changed before the paint.
  it.each<[string, (page: HomePage) => void, number]>([
    ['stays', () => undefined, 1],
    ['is left', (page) => page.ionViewWillLeave(), 0],
    ['loses its home to a link', () => at.home.setHomeInfo({ homeId: 'other' }), 0],
    ['loses its user', () => TestBed.inject(UserInfoService).clearLocalStorage(), 0],
  ])('asks only for its own visit when it %s before it is painted', async (_, happen, times) => {
    at.home.setHomeList([record(at.sim.homeId)]);
    const asked = [
      vi.spyOn(TestBed.inject(SecurityService), 'getSecurityConfig').mockReturnValue(),
      vi.spyOn(TestBed.inject(HomeChoiceService), 'check').mockReturnValue(),
    ];
    const page = show();
    // Spied on only after `show`, which is early enough because "check_ota" also waits for the
    // first paint.
    const told = vi.spyOn(TestBed.inject(MessageService), 'sendMessage');
    happen(page);
    await vi.advanceTimersByTimeAsync(200);
    for (const question of asked) expect(question).toHaveBeenCalledTimes(times);
    expect(told.mock.calls.filter(([{ action }]) => action === 'check_ota')).toHaveLength(times);
  });

  it('keeps the second tap on Back from the account, which stands in its place', () => {
    at.home.setHomeList([record(at.sim.homeId)]);
    const page = show();
    page.ionViewWillLeave();
    // The tap at 30, 40 is the last one before the page returns. The cover is centred on it: 48 px
    // wide and high, it starts 24 px further up and left, at top 16 and left 6.
    document.body.dispatchEvent(
      new MouseEvent('click', { clientX: 30, clientY: 40, bubbles: true }),
    );
    page.ionViewWillEnter();
    const cover = document.body.lastElementChild as HTMLElement;
    const { top, left, width, height } = cover.style;
    expect([top, left, width, height]).toEqual(['16px', '6px', '48px', '48px']);
    vi.advanceTimersByTime(350);
    expect(cover.isConnected).toBe(false);
  });

  it('lets the user read on why a gateway may be lost while the home is loaded anew', () => {
    at.home.setHomeList([record(at.sim.homeId)]);
    const page = show();
    page.onShowGatewayDialog();
    // A reload runs `initCurrentHome` again but not `ionViewDidEnter`, the one place in the page
    // that closes the dialog.
    at.updates.getThingShadowByHttp();
    expect(page.gateWayDialogVisible()).toBe(true);
  });

  it('gives the gateways time after the start of the app', () => {
    const isLost = vi.spyOn(TestBed.inject(DiscoverHelperService), 'getGwModel');
    isLost.mockReturnValue('wss');
    at.home.setHomeList([record(at.sim.homeId)]);
    // Nor are there smart sockets.
    vi.spyOn(at.home, 'getDevicesOfType').mockReturnValue([]);
    // The gateway is dead and the road is "wss". The first look leaves the road out and says
    // "offline"; a later one takes it in and says "lan".
    at.sim.things[at.sim.mainGateway!].gateway!.alive = 0;
    const page = show('welcome');
    // The patience of 15,000 ms comes first and then one full interval of 3,000 ms, so the first
    // poll falls at 18,000 ms.
    vi.advanceTimersByTime(17_999);
    expect(page.gateWayErrorText()).toBe('offline');
    vi.advanceTimersByTime(1);
    expect(page.gateWayErrorText()).toBe('lan');
    page.ionViewWillLeave();
    // Leaving must also stop the poll, or it would go on for a page that is no longer seen.
    expect(vi.getTimerCount()).toBe(0);
  });
});
