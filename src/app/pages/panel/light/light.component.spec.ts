/*
 * Drives the light panel against a simulated home under fake timers. The replaced API records each
 * payload and, unless `isHeard` is false, passes it to the simulator, so a test decides whether
 * the light reacts. The cases cover values shown before the light confirms them, the channel used,
 * error replies, refused edits and the delayed switching on after a scene.
 */
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { LightComponent } from './light.component';

describe('the panel of a light', () => {
  let at: TestHome;
  let page: LightComponent;
  let sent: object[];
  /** Whether the house hears what is sent. */
  let isHeard: boolean;
  let canEdit: boolean;
  const wait = (ms: number) => vi.advanceTimersByTime(ms);
  // In this order in the expectations: on or off, brightness, colour temperature.
  const state = () => [page.isOn(), page.lightLevel(), page.lightTemp()];

  const params = {};
  const open = (name: string, switchIndex = 1) => {
    Object.assign(params, { deviceId: at.idOf(name), switchIndex });
    page = createPage(LightComponent, params).componentInstance;
    page.ionViewWillEnter();
  };

  beforeEach(() => {
    vi.useFakeTimers();
    [sent, isHeard, canEdit] = [[], true, true];
    const controlDevicePayload = (id: string, _: string, payload: object) => {
      // Copied because the simulator gets the same object next, and the record must stay as it was
      // sent.
      sent.push(structuredClone(payload));
      if (isHeard) at.sim.operate(id, payload as Record<string, unknown>);
      return true;
    };
    TestBed.configureTestingModule({
      providers: [{ provide: CmdApiService, useValue: { controlDevicePayload } }],
    });
    at = new TestHome().open();
    const discover = TestBed.inject(DiscoverHelperService);
    vi.spyOn(discover, 'isDeviceOffline').mockReturnValue(false);
    vi.spyOn(discover, 'canDeviceEdit').mockImplementation(() => canEdit);
  });

  it('shows what the finger has set at once, and the truth when the light never hears of it', () => {
    open('Ceiling light');
    isHeard = false;
    page.lightLevel.set(20);
    page.onToggleStatus();
    expect(sent).toEqual([{ lightLevel: { 1: 20 } }, { status: { 1: 0 } }]);
    at.sim.change(at.idOf('Ceiling light'), { payload: { lightTemp: { 1: 60 } } });
    // What was set holds for 5000 ms: a millisecond earlier it still shows, then on and 70 return.
    // The colour temperature was not set by hand, so the reported 60 shows throughout.
    wait(4999);
    expect(state()).toEqual([false, 20, 60]);
    wait(1);
    expect(state()).toEqual([true, 70, 60]);
  });

  it('sends the values of its own channel', () => {
    open('Study lights', 2);
    page.lightLevel.set(80);
    page.lightTemp.set(20);
    expect(sent).toEqual([{ lightLevel: { 2: 80 } }, { lightTemp: { 2: 20 } }]);
  });

  it('tells of what went wrong with its own settings, not with those of another device', () => {
    open('Ceiling light');
    const said: unknown[] = [];
    TestBed.inject(CustomToastService).showErrorToast = (code) => void said.push(code);
    const refuse = (id: string, error: number) =>
      TestBed.inject(EventBusService).publish('device/cfg/rsp', { data: { id, error } });
    // Only the last of these three may be told: the first names another device, and the second
    // carries error 0, which counts as none.
    refuse(at.idOf('Study lights'), 2009);
    refuse(at.idOf('Ceiling light'), 0);
    refuse(at.idOf('Ceiling light'), 2009);
    expect(said).toEqual([2009]);
  });

  it('sets nothing when the light can not be reached', () => {
    open('Ceiling light');
    canEdit = false;
    expect([page.lightLevel.set(10), state(), sent]).toEqual([false, [true, 70, 35], []]);
  });

  describe('a scene', () => {
    const choose = (index: number) => page.onSelectMode(page.scenes()[index]);
    const scene = { lightScene: { 1: 0 } };
    const on = { status: { 1: 1 } };

    beforeEach(() => {
      // Goes straight to the simulator and not through the API, so `sent` is still empty when the
      // test begins.
      at.sim.operate(at.idOf('Ceiling light'), { status: { 1: 0 } });
      wait(500);
      open('Ceiling light');
    });

    it('shows in the sliders', () => {
      // The touch starts a hold of 2000 ms. Choosing the scene has to end it, or the 10 and 10 of
      // the scene would not show after 1000 ms.
      page.onSliderTouchStart();
      choose(0);
      wait(1000);
      expect([state(), sent]).toEqual([[true, 10, 10], [scene]]);
    });

    it('switches a light on that does not do it by itself, also when the panel was left', () => {
      isHeard = false;
      choose(0);
      page.ionViewWillLeave();
      // The switching on is due 1000 ms after the choice: at 999 only the scene has been sent, and
      // leaving the panel in between does not cancel it.
      wait(999);
      expect(sent).toEqual([scene]);
      wait(1);
      expect([page.isOn(), sent]).toEqual([true, [scene, on]]);
    });

    it('leaves a light off that somebody else has switched off since', () => {
      choose(0);
      wait(500);
      // The light had already come on by itself, which ended the pending switching on, so nothing
      // turns it on again.
      at.sim.operate(at.idOf('Ceiling light'), { status: { 1: 0 } });
      wait(2000);
      expect([page.isOn(), sent]).toEqual([false, [scene]]);
    });

    it('leaves a light off that was switched off right after it', () => {
      choose(0);
      wait(500);
      // The toggle sends 0 because the light is on by now, and it also cancels the pending
      // switching on.
      page.onToggleStatus();
      wait(1000);
      expect([page.isOn(), sent]).toEqual([false, [scene, { status: { 1: 0 } }]]);
    });
  });
});
