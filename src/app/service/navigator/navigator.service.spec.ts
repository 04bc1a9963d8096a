/*
 * Checks the navigator by the addresses it sends to a small in-memory router, which takes the
 * place of both Angular's `Router` and Ionic's `NavController`. A test opens some pages, waits
 * until the stack has followed, acts, waits again and compares the results. The waiting matters:
 * the navigator works out the pages below from its present stack, and that moves only after the
 * controller's promise has settled.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { EventBusService } from '../event/event-bus.service';
import { NavigatorService, type PageParams } from './navigator.service';

type Commands = [url: string, param: PageParams];

/** A router that goes where it is told, unless a guard refuses. */
class FakeRouter {
  url = '/';
  /**
   * Acts as a guard that says no: the address stays, and the controller's promise gives false.
   */
  refuse = false;
  changes: string[] = [];

  readonly controller = {
    navigateForward: (commands: Commands) => this.go('forward', commands),
    navigateBack: (commands: Commands) => this.go('back', commands),
    navigateRoot: (commands: Commands) => this.go('root', commands),
  };

  createUrlTree = (commands: Commands) => commands;

  serializeUrl = ([url, param]: Commands) =>
    url + Object.entries(param).reduce((rest, [name, value]) => `${rest};${name}=${value}`, '');

  private async go(how: string, commands: Commands): Promise<boolean> {
    const address = this.serializeUrl(commands);
    // Also false for the address that is already open. The navigator calls a false a refusal only
    // if `url` differs from the address it wanted, so both cases must look alike here.
    if (this.refuse || address === this.url) return false;
    this.url = address;
    this.changes.push(`${how} ${address}`);
    return true;
  }
}

describe('the navigator', () => {
  let router: FakeRouter;
  let navigator: NavigatorService;
  // A timer fires after all waiting promise callbacks, so by then the stack has followed.
  const settled = () => new Promise((resolve) => setTimeout(resolve));

  async function open(...pages: (string | Commands)[]): Promise<void> {
    for (const page of pages) {
      const [url, param] = typeof page === 'string' ? [page, {}] : page;
      navigator.navigateForward(url, param);
      await settled();
    }
    router.changes = [];
  }

  beforeEach(() => {
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    router = new FakeRouter();
    TestBed.configureTestingModule({
      providers: [
        { provide: Router, useValue: router },
        { provide: NavController, useValue: router.controller },
      ],
    });
    navigator = TestBed.inject(NavigatorService);
    navigator.offerPane(['curtain', 'socket', 'subHome/led-level']);
  });

  // Each row holds a name, the pages to open, the act and the changes expected. With /a, /b, /a,
  // /c open, the search from the end finds index 2, whose n=2 stays while m=3 becomes 4. For
  // `pop(2)` on two pages the index is 2 - 1 - 2 = -1, so the home is asked for; as it was never
  // opened, it becomes the root.
  it.each<[string, (string | Commands)[], () => void, string[]]>([
    [
      'replaces the page on top, and passes none of its parameters on',
      ['/myHome', ['/device/lock', { deviceId: 1 }]],
      () =>
        navigator.navigateForward('/device/lock', {
          from: '/myHome/sps;from=x',
          roomId: undefined,
        }),
      ['forward /device/lock;from=/myHome/sps'],
    ],
    [
      'does nothing when the page on top has these parameters already',
      [['/device/lock', { deviceId: 1, key: { id: [1] } }]],
      () => navigator.navigateForward('/device/lock', { deviceId: 1, key: { id: [1] } }),
      [],
    ],
    [
      'returns to the upper of two pages of one path, with its parameters',
      [['/a', { n: 1 }], '/b', ['/a', { n: 2, m: 3 }], '/c'],
      () => navigator.navigateBack('/a', { m: 4 }),
      ['back /a;n=2;m=4'],
    ],
    [
      'makes a page the root when it was never opened',
      ['/a', '/b'],
      () => navigator.navigateBack('/c'),
      ['root /c'],
    ],
    ['goes back three pages', ['/a', '/b', '/c', '/d', '/e'], () => navigator.pop(3), ['back /b']],
    [
      'ends at home when it goes back past the first page',
      ['/a', '/b'],
      () => navigator.pop(2),
      ['root /myHome'],
    ],
    [
      'leaves a panel in the pane for the bare home page',
      ['/myHome', '/myHome/curtain', '/myHome/socket'],
      () => navigator.pop(),
      ['back /myHome'],
    ],
    [
      'leaves a settings page in the pane for its panel',
      ['/myHome', ['/myHome/curtain', { deviceId: 1 }], '/myHome/subHome/led-level'],
      () => navigator.pop(),
      ['back /myHome/curtain;deviceId=1'],
    ],
    [
      'returns to a page by its address over the screen when it stands in the pane',
      ['/myHome', ['/myHome/curtain', { deviceId: 1 }], '/scene/panel_timer'],
      () => navigator.navigateBack('/device/curtain'),
      ['back /myHome/curtain;deviceId=1'],
    ],
    [
      'keeps the parameters of a page that refreshes itself',
      [['/a', { n: 1, m: 2 }]],
      () => navigator.freshCurrtentPage('', { m: 3 }),
      ['forward /a;n=1;m=3'],
    ],
    ['stays when no page is open', [], () => navigator.pop(), []],
    [
      'does later only what was meant for the page in front',
      ['/a'],
      () => {
        // The timer belongs to the visit of /a. The change to /b ends that visit in a promise
        // callback, before the timer is due.
        navigator.here.after(0, () => navigator.navigateForward('/late'));
        navigator.navigateForward('/b');
      },
      ['forward /b'],
    ],
  ])('%s', async (_, pages, act, changes) => {
    await open(...pages);
    act();
    await settled();
    expect(router.changes).toEqual(changes);
  });

  it('leads home from a page over the screen to what stands beside it, and from there to the home', async () => {
    await open('/myHome', '/myHome/curtain', '/myHome/subHome/led-level', '/scene');
    // The last page in the pane has index 2 and /scene, at 3, covers it, so this call stops at 2.
    // After that nothing covers the pane, and the same call goes on to index 0.
    navigator.navigateBack('/myHome');
    await settled();
    navigator.navigateBack('/myHome');
    await settled();
    expect(router.changes).toEqual(['back /myHome/subHome/led-level', 'back /myHome']);
  });

  it('keeps its stack when a guard refuses, so that back still works', async () => {
    await open('/a', '/b');
    router.refuse = true;
    // Had the stack become just /login, `pop` would find nothing below it and make /myHome the
    // root.
    navigator.navigateRoot('/login');
    await settled();
    router.refuse = false;
    navigator.pop();
    await settled();
    expect(router.changes).toEqual(['back /a']);
  });

  // /device/type was not offered a place, so it covers the screen even with two panes.
  it.each([
    [true, '/device/curtain', '/myHome/curtain'],
    [true, '/manage/led-level', '/myHome/subHome/led-level'],
    [true, '/device/type', '/device/type'],
    [false, '/device/curtain', '/device/curtain'],
  ])('with two panes %s, opens %s at %s and knows it there', async (matches, page, place) => {
    vi.stubGlobal('matchMedia', () => ({ matches }));
    onTestFinished(() => void vi.unstubAllGlobals());
    await open('/myHome');
    navigator.open(page, { id: 1 });
    await settled();
    expect(router.url).toBe(`${place};id=1`);
    // The page is asked for by its address over the screen, wherever it stands. The parameters
    // must agree, and a longer name that begins the same is no match.
    expect(navigator.isShown(page, { id: 1 })).toBe(true);
    expect(navigator.isShown(page, { id: 2 })).toBe(false);
    expect(navigator.isShown(`${page}-video`)).toBe(false);
  });

  it('sends the secure keyboard away after a change, not after a refusal', async () => {
    const heard: unknown[] = [];
    TestBed.inject(EventBusService).subscribe('keyboard_event', (event) => heard.push(event));
    navigator.navigateForward('/a');
    await settled();
    router.refuse = true;
    navigator.navigateForward('/b');
    await settled();
    // One event for two attempts: the refused one returns before it publishes.
    expect(heard).toEqual([{ action: 'hide' }]);
  });
});
