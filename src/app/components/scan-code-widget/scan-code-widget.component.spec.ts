/*
 * Drives the scan widget, and the touch panel link behind it, against a simulated home and phone,
 * with single cloud calls replaced where a test needs another answer. `scan` sets the inputs, puts
 * a code on the phone, opens the widget's dialog, clicks its first button and waits until
 * something stands in `done`. The stubs for navigation and messages write to that list, so it
 * holds the outcome of a scan in order. Tests about binding itself call `TouchPanelLink` directly
 * and watch the navigator or the toasts instead.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { NEVER, Subject, delay, of } from 'rxjs';
import { newThing } from '../../../../simulator/home/new-thing';
import { TestHome } from '../../../test-home';
import { simulatedPhone } from '../../platform/simulated/phone';
import { AddingService } from '../../service/adding/adding.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { EngmodeService } from '../../service/engmode.service';
import { EventBusService } from '../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { GlobalService } from '../../service/helper/global.service';
import { thingShadow } from '../../service/model/home';
import type { Result } from '../../service/model/result';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { TouchPanelLink } from '../../service/touch-panel-link';
import { WayOut } from '../../service/navigator/way-out';
import { ScanCodeWidgetComponent } from './scan-code-widget.component';

const INSTALL = '83FED3407A939723A5C639B26916D505';
/**
 * With a product of two characters the label has 36 + 32 + 2 + 7 = 77, one of the two lengths that
 * `isDeviceCode` accepts. A change to any part must keep that sum, or the widget refuses the label
 * before it looks at the product.
 */
const zigbee = (product: string) =>
  `SecurityCode20Chars000124B00A1B2C3D4${INSTALL}${product}CORVANT`;
/**
 * Has the 8-4-4-4-12 shape that `isInvitation` asks for. Behind `UI:` the same text serves as a
 * touch panel's code.
 */
const INVITATION = '1b9d6bcd-bbfd-4b2d-9b5d-ab8dfbbd4bed';

describe('scanning a code', () => {
  let fixture: ComponentFixture<ScanCodeWidgetComponent>;
  let at: TestHome;
  const done: string[] = [];

  async function scan(qrCode: string, supports: string[]): Promise<void> {
    for (const input of supports) fixture.componentRef.setInput(input, true);
    simulatedPhone().change({ qrCode });
    fixture.componentInstance.scanAction();
    await fixture.whenStable();
    document.querySelector<HTMLElement>('[role=dialog] button')?.click();
    // Ends with the first entry. A test whose path reaches none of the noting stubs has to push an
    // entry beforehand, or this runs into its timeout.
    await vi.waitFor(() => expect(done).not.toEqual([]));
  }

  /** Neither the cloud nor the app has anything in the home. */
  function empty(): void {
    at.cloud['getAllShadow'] = () => at.reply(() => thingShadow({}));
    at.home.clearDeviceInfo();
    at.home.clearGatewayInfo();
  }

  beforeEach(() => {
    // Put back to `web` after each test, as the simulated phone isn't made anew with the fixture.
    simulatedPhone().kind = 'ios';
    at = new TestHome().open();
    // Emptied in place: the stubs and `scan` share this one array.
    done.length = 0;
    TestBed.inject(GlobalService).setNetworkAvailable(true);
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'canZigbeeDeviceAdd').mockReturnValue(true);
    const tell = (what: string) => void done.push(what);
    vi.spyOn(TestBed.inject(NavigatorService), 'navigateForward').mockImplementation(tell);
    const toast = TestBed.inject(CustomToastService);
    vi.spyOn(toast, 'showModuleErrorToast').mockImplementation((_, code) => tell(String(code)));
    // Notes the question and never answers it, so a scan stops there. Tests that need a yes
    // replace this stub with one that calls the handler.
    vi.spyOn(toast, 'showAlertDialog').mockImplementation(tell);
    fixture = TestBed.createComponent(ScanCodeWidgetComponent);
    fixture.autoDetectChanges();
  });
  afterEach(() => {
    fixture.destroy();
    simulatedPhone().kind = 'web';
  });

  // A row has the test's name, the scanned text, the inputs to switch on and the one entry
  // expected in `done`. Inputs that aren't named stay false, which is how a row shows that a code
  // is refused on the wrong page. The label with product `99` is 77 long too, so it passes
  // `isDeviceCode` and fails later, when no type is found for it.
  it.each([
    ['adds a device', zigbee('02'), ['supportDevice'], '/device/bind'],
    ['knows no such product', zigbee('99'), ['supportDevice'], 'invalid_qr_code'],
    [
      'takes no device where only homes are meant',
      zigbee('02'),
      ['supportHome'],
      'invalid_qr_code',
    ],
    ['asks before it joins a home', INVITATION, ['supportHome'], 'scan.sure_join_home'],
    [
      'takes no home where only devices are meant',
      INVITATION,
      ['supportDevice'],
      'invalid_qr_code',
    ],
    [
      'refuses any other text',
      'https://corvant.example/a-page-of-ours',
      ['supportDevice'],
      'invalid_qr_code',
    ],
  ])('%s', async (_, code, supports, outcome) => {
    await scan(code, supports);
    expect(done).toEqual([outcome]);
  });

  it.each([
    ['opens a joined home', false, ['/welcome']],
    ['leaves who has gone on meanwhile where he is', true, []],
  ])('%s', async (_, hasGone, pages) => {
    // Held back by the test, so that the user can leave between the joining and the opening of the
    // home.
    const gateways = new Subject<Result>();
    at.cloud['scanCodeJoinHome'] = () => at.reply(() => ({ homeId: 'joined' }));
    at.cloud['getGatewayList'] = () => gateways;
    const navigator = TestBed.inject(NavigatorService);
    const open = vi.spyOn(navigator, 'navigateRoot').mockReturnValue();
    const toast = TestBed.inject(CustomToastService);
    // Says yes at once, so `join` runs without a second click.
    vi.spyOn(toast, 'showAlertDialog').mockImplementation((_text, _more, yes) => yes?.handler?.());
    // This toast comes just before the gateways are asked for, so it is the sign for `scan` that
    // the home is joined and the subject is about to be heard.
    vi.spyOn(toast, 'showSuccessMessageToast').mockImplementation((code) => {
      if (code === 'join_home') done.push(code);
    });
    await scan(INVITATION, ['supportHome']);
    // Closes the very visit that `join` took hold of before its request; `goWelcome` looks at it
    // last.
    if (hasGone) navigator.here.unsubscribe();
    gateways.next({ code: 200, body: '' });
    expect(open.mock.calls.map(([path]) => path)).toEqual(pages);
  });

  // After the name come the gateway that the home already has, whether the box gets ticked, and
  // the number the cloud must receive: 2 for the master, 1 for below it. An undefined `tick` means
  // that no box may be offered at all.
  it.each([
    ['as the master when that is ticked', { isMaster: 1 }, true, 2],
    ['below the master when it isn’t', { isMaster: 1 }, false, 1],
    ['as the master when it is the first, without a choice', undefined, undefined, 2],
  ])('binds a touch panel by its plain code, %s', async (_, main, tick, keep) => {
    const bind = vi.fn(() => at.reply(() => ({})));
    empty();
    at.home.setGatewayInfo(main && { ...main, id: 'TP1', type: 'TouchPanelGateway' });
    // With a gateway already known to the app, the reading of the home never answers: the dialog
    // has to come without it.
    if (main) at.cloud['getAllShadow'] = () => NEVER;
    at.cloud['bindTouchPanelGatewayWithQRCode'] = bind;
    // `push` returns the new length, which is at least 1, so the expression goes on to the body.
    // `checkKeep: 1` says that the panel may be the master, in all three rows; whether the box
    // appears then depends on the gateway the home has.
    at.cloud['httpRequest'] = () => at.reply(() => done.push('offered') && { checkKeep: 1 });
    await scan(`qrCode=UI:${INVITATION}`, ['supportDevice']);
    await fixture.whenStable();
    const box = document.querySelector<HTMLElement>('[role=dialog] input');
    expect(!!box).toBe(tick !== undefined);
    // The box starts unticked when it is offered, so the row with `false` confirms without
    // touching it and expects 1.
    if (tick) box!.click();
    document.querySelector<HTMLElement>('.dialog-footer button:last-child')!.click();
    await vi.waitFor(() =>
      expect(bind).toHaveBeenCalledWith(at.sim.homeId, `UI:${INVITATION}`, keep),
    );
  });

  // The app's own copy of the home is cleared, so the refusal can come only from a new reading,
  // made before anything is bound.
  it('binds no touch panel where another phone has just added a hub', async () => {
    const bind = (at.cloud['bindTouchPanelGatewayWithQRCode'] = vi.fn(() => of(null)));
    const say = vi.spyOn(TestBed.inject(CustomToastService), 'showErrorToast');
    // Heard of long ago, when the home had none.
    at.home.clearData();
    TestBed.inject(TouchPanelLink).add(`UI:${INVITATION}`);
    await vi.waitFor(() => expect(say.mock.calls).toEqual([['diff_type_gateway']]));
    expect(bind).not.toHaveBeenCalled();
  });

  it("hands a touch panel's code to the installation that is under way, and binds nothing", async () => {
    const qrcode = `qrCode=UI:${INVITATION}`;
    const [heard, bind] = [vi.fn(), vi.fn()];
    at.cloud['bindTouchPanelGatewayWithQRCode'] = bind;
    // Makes `askForPanel` skip the cloud's check and `onConfirm` publish the code instead of
    // binding.
    TestBed.inject(EngmodeService).inUnFinishProgress = true;
    TestBed.inject(EventBusService).subscribe('engmode_scan_success', heard);
    // No stub is reached on this path, so this entry ends the wait in `scan`.
    done.push('nothing to wait for');
    await scan(qrcode, ['supportDevice']);
    // While the button isn't rendered yet, the click throws, and `waitFor` tries again.
    await vi.waitFor(() =>
      document.querySelector<HTMLElement>('.dialog-footer button:last-child')!.click(),
    );
    // The installation gets the whole scanned text, with `qrCode=` in front, unlike the link,
    // which gets the part from `UI:` on.
    expect([heard.mock.calls, bind.mock.calls]).toEqual([[[{ qrcode }]], []]);
  });

  it.each(['add', 'replace'] as const)('names the code of an unknown refusal: %s', async (way) => {
    // The number is one the app has no text for. The toast must carry it, so that the user can
    // pass it on.
    const refuse = () => of({ code: 4711, message: 'NullPointerException', body: {} });
    empty();
    at.cloud['bindTouchPanelGatewayWithQRCode'] = refuse;
    at.cloud['replaceTouchPanelGatewayWithQRCode'] = refuse;
    const shown = vi.spyOn(TestBed.inject(CustomToastService), 'showToast');
    TestBed.inject(TouchPanelLink)[way](`UI:${INVITATION}`);
    await vi.waitFor(() => expect(shown.mock.lastCall?.[0]?.message).toContain('4711'));
  });

  // Both ways in must say the same. The scan switches on `supportHome` alone, which is enough, as
  // a panel's code is recognised before the inputs are looked at.
  it.each([
    ['scanned', () => scan(`qrCode=UI:${INVITATION}`, ['supportHome'])],
    ['linked', async () => TestBed.inject(TouchPanelLink).add(`UI:${INVITATION}`)],
  ])('says that a touch panel needs a home first: %s', async (_, add) => {
    at.home.setHomeInfo();
    const say = vi.spyOn(TestBed.inject(CustomToastService), 'showErrorToast');
    done.push('nothing to wait for');
    await add();
    await vi.waitFor(() => expect(say.mock.calls).toEqual([['home_not_found']]));
  });

  it.each([null, { code: 802, body: {} }])(
    'finds the touch panel that was bound, though the cloud answers %j',
    async (reply) => {
      const go = vi.spyOn(TestBed.inject(NavigatorService), 'navigateForward');
      // The panel gets into the simulated home first, and then the answer looks like a failure.
      // Only a reading of the home can show that the binding worked.
      at.cloud['bindTouchPanelGatewayWithQRCode'] = () => {
        at.sim.addThing('TP9', newThing('TP9', 'TouchPanelGateway'));
        return of(reply);
      };
      vi.spyOn(TestBed.inject(AddingService), 'refusalOf').mockReturnValue(undefined);
      vi.useFakeTimers();
      TestBed.inject(TouchPanelLink).add(`UI:${INVITATION}`);
      // The link waits between its steps, so the clock is moved on by 15 seconds. The async form
      // also lets promises settle between the timers.
      await vi.advanceTimersByTimeAsync(15_000);
      vi.useRealTimers();
      // Exactly once: finding the panel in more than one reading mustn't open its page again.
      expect(go).toHaveBeenCalledExactlyOnceWith(
        '/manage/select-param',
        expect.objectContaining({ id: 'TP9' }),
      );
    },
  );

  it('goes on with a touch panel whose adding was broken off, also in a full home and a new run', async () => {
    const go = vi.spyOn(TestBed.inject(NavigatorService), 'navigateForward');
    const refusal = vi.spyOn(TestBed.inject(AddingService), 'refusalOf').mockReturnValue(undefined);
    at.cloud['bindTouchPanelGatewayWithQRCode'] = () => {
      at.sim.addThing('TP9', newThing('TP9', 'TouchPanelGateway'));
      return at.reply(() => ({ serialNo: 'TP9' }));
    };
    // The second round makes a new `TouchPanelLink`, as a new run of the app would, so nothing
    // kept in the first one's fields can help it find the panel.
    for (const times of [1, 2]) {
      TestBed.runInInjectionContext(() => new TouchPanelLink()).add(`UI:${INVITATION}`);
      // Runs on the real clock, and the link may take longer than the second that `waitFor` grants
      // by default.
      await vi.waitFor(() => expect(go).toHaveBeenCalledTimes(times), 3000);
      expect(go.mock.lastCall?.[1]).toMatchObject({ id: 'TP9' });
      // From now on the home counts as full. The panel that is in it already must be opened all
      // the same.
      refusal.mockReturnValue('touch_panel_gateway_max_num');
    }
  });

  // The cloud answers 802 in each row; what differs is what the app can learn of its own home.
  // Read and empty, the home rules itself out; read with a gateway in it, it doesn't; unreadable,
  // it leaves the matter open.
  it.each([
    ['another home has, as this one has none', empty, '802_gateway'],
    ['this home or another one has', () => undefined, '802_panel'],
    [
      'some home has while this one can’t be read',
      () => (at.cloud['getAllShadow'] = () => of(null)),
      'not_known',
    ],
  ])('says no more than it knows of a touch panel that %s', async (_, prepare, told) => {
    const say = vi.spyOn(TestBed.inject(CustomToastService), 'showErrorToast');
    // Passed by the stub, so that the row with an unreadable home gets as far as the binding too.
    vi.spyOn(TestBed.inject(AddingService), 'isSure').mockResolvedValue(true);
    vi.spyOn(TestBed.inject(AddingService), 'refusalOf').mockReturnValue(undefined);
    at.cloud['bindTouchPanelGatewayWithQRCode'] = () => of({ code: 802, body: {} });
    prepare();
    TestBed.inject(TouchPanelLink).add(`UI:${INVITATION}`);
    await vi.waitFor(() => expect(say.mock.calls).toEqual([[told]]));
  });

  it('opens the touch panel that the cloud names late, while the home can’t be read', async () => {
    const go = vi.spyOn(TestBed.inject(NavigatorService), 'navigateForward');
    vi.spyOn(TestBed.inject(AddingService), 'isSure').mockResolvedValue(true);
    vi.spyOn(TestBed.inject(AddingService), 'refusalOf').mockReturnValue(undefined);
    // Readings of the home fail after 2 seconds and the binding answers after 7. `TP9` is never
    // put into the simulated home, so its id can come only from that late answer.
    at.cloud['getAllShadow'] = () => of(null).pipe(delay(2000));
    at.cloud['bindTouchPanelGatewayWithQRCode'] = () =>
      at.reply(() => ({ serialNo: 'TP9' })).pipe(delay(7000));
    vi.useFakeTimers();
    TestBed.inject(TouchPanelLink).add(`UI:${INVITATION}`);
    await vi.advanceTimersByTimeAsync(20_000);
    vi.useRealTimers();
    expect(go.mock.lastCall?.[1]).toMatchObject({ id: 'TP9' });
  });

  // Three tries with one code: the first is refused, before the second another phone's `TP8` turns
  // up, and in the third the cloud names `TP9`. What the second try found mustn't be remembered as
  // this code's panel, or the third would open `TP8` again.
  it('keeps no panel of another phone for the one whose code was refused before', async () => {
    const go = vi.spyOn(TestBed.inject(NavigatorService), 'navigateForward');
    const say = vi.spyOn(TestBed.inject(CustomToastService), 'showErrorToast');
    vi.spyOn(TestBed.inject(AddingService), 'refusalOf').mockReturnValue(undefined);
    const add = () => TestBed.inject(TouchPanelLink).add(`UI:${INVITATION}`);
    at.cloud['bindTouchPanelGatewayWithQRCode'] = () => of({ code: 802, body: {} });
    add();
    await vi.waitFor(() => expect(say).toHaveBeenCalled());
    at.sim.addThing('TP8', newThing('TP8', 'TouchPanelGateway'));
    add();
    await vi.waitFor(() => expect(go).toHaveBeenCalledTimes(1), 3000);
    // Its old home has let it go.
    at.cloud['bindTouchPanelGatewayWithQRCode'] = () => at.reply(() => ({ serialNo: 'TP9' }));
    add();
    await vi.waitFor(() => expect(go).toHaveBeenCalledTimes(2), 3000);
    expect(go.mock.lastCall?.[1]).toMatchObject({ id: 'TP9' });
  });

  it('takes no touch panel for the new one that another phone has added before', async () => {
    const go = vi.spyOn(TestBed.inject(NavigatorService), 'navigateForward');
    vi.spyOn(TestBed.inject(AddingService), 'refusalOf').mockReturnValue(undefined);
    const toast = TestBed.inject(CustomToastService);
    // Answers yes after a second, so there is time between the question and the binding, as with a
    // real user.
    vi.spyOn(toast, 'showAlertDialog').mockImplementation((_text, _more, yes) => {
      setTimeout(() => yes!.handler!(), 1000);
    });
    // The home was read some time ago.
    vi.useFakeTimers({ now: Date.now() + 60_000 });
    at.sim.addThing('TP8', newThing('TP8', 'TouchPanelGateway'));
    // The panel appears and the answer comes 9 seconds after the request. Until then `TP8` is the
    // one panel the app hasn't seen before, and it mustn't be taken for the new one. With the
    // second before the yes that makes 10 seconds, well within the 20 below.
    at.cloud['bindTouchPanelGatewayWithQRCode'] = () => {
      setTimeout(() => at.sim.addThing('TP9', newThing('TP9', 'TouchPanelGateway')), 9000);
      return at.reply(() => ({ serialNo: 'TP9' })).pipe(delay(9000));
    };
    TestBed.inject(TouchPanelLink).ask(`UI:${INVITATION}`);
    await vi.advanceTimersByTimeAsync(20_000);
    vi.useRealTimers();
    expect(go.mock.calls.map(([, params]) => params)).toEqual([
      expect.objectContaining({ id: 'TP9' }),
    ]);
  });

  it('opens the home anew for who goes back while it says that a touch panel was replaced', async () => {
    const open = vi.spyOn(TestBed.inject(NavigatorService), 'navigateRoot').mockReturnValue();
    at.cloud['replaceTouchPanelGatewayWithQRCode'] = () => at.reply(() => undefined);
    const goBack = vi.fn();
    vi.useFakeTimers();
    void TestBed.inject(TouchPanelLink).replace(`UI:${INVITATION}`);
    await vi.advanceTimersByTimeAsync(1000);
    // Goes back while the message about the replacement still stands. The way back must lead to
    // the reopened home, so the ordinary step back, `goBack`, isn't run.
    TestBed.inject(WayOut).back(goBack);
    await vi.advanceTimersByTimeAsync(1000);
    expect(open).toHaveBeenCalledExactlyOnceWith('/welcome', { homeId: at.sim.homeId });
    expect(goBack).not.toHaveBeenCalled();
  });

  it('asks for a room first', async () => {
    at.home.setRooms();
    await scan(zigbee('02'), ['supportDevice']);
    // The single entry also shows that the page for binding wasn't opened.
    expect(done).toEqual(['scan.no_room']);
  });
});
