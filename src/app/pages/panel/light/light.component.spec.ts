import { TestBed } from '@angular/core/testing';
import { ActivatedRoute } from '@angular/router';
import { TestHome } from '../../../../test-home';
import type { SliderComponent } from '../../../components/slider/slider.component';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { LightComponent } from './light.component';

describe('the panel of a light', () => {
  let at: TestHome;
  let page: LightComponent;
  let sent: object[];
  /** Whether the house hears what is sent. */
  let isHeard: boolean;
  let canEdit: boolean;
  const reset = vi.fn();
  const slider = { reset } as unknown as SliderComponent;
  const wait = (ms: number) => vi.advanceTimersByTime(ms);
  const state = () => [page.isOn(), page.lightLevel(), page.lightTemp()];

  const params = {};
  const open = (name: string, switchIndex = 1) => {
    Object.assign(params, { deviceId: at.idOf(name), switchIndex });
    page = TestBed.createComponent(LightComponent).componentInstance;
    page.ionViewWillEnter();
  };

  beforeEach(() => {
    vi.useFakeTimers();
    [sent, isHeard, canEdit] = [[], true, true];
    const controlDevicePayload = (id: string, _: string, payload: object) => {
      sent.push(structuredClone(payload));
      if (isHeard) at.sim.operate(id, payload as Record<string, unknown>);
      return true;
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: ActivatedRoute, useValue: { snapshot: { params } } },
        { provide: CmdApiService, useValue: { controlDevicePayload } },
      ],
    });
    at = new TestHome().open();
    const discover = TestBed.inject(DiscoverHelperService);
    vi.spyOn(discover, 'isDeviceOffline').mockReturnValue(false);
    vi.spyOn(discover, 'canDeviceEdit').mockImplementation(() => canEdit);
  });

  it('shows a tap at once, and hears the light again after two seconds', () => {
    open('Ceiling light');
    isHeard = false;
    page.onToggleStatus();
    expect([page.isOn(), sent]).toEqual([false, [{ status: { 1: 0 } }]]);
    const dim = (level: number) => {
      at.sim.operate(at.idOf('Ceiling light'), { lightLevel: { 1: level } });
      wait(500);
    };
    dim(60);
    expect(state()).toEqual([false, 70, 35]);
    wait(1500);
    dim(50);
    expect(state()).toEqual([true, 50, 35]);
  });

  it('sends a value once, and none that the light has told', () => {
    open('Study lights', 2);
    page.onChangeLevel('lightLevel', 60, slider);
    page.onChangeLevel('lightLevel', 80, slider);
    page.onChangeLevel('lightLevel', 80, slider);
    page.onChangeLevel('lightTemp', 20, slider);
    expect(sent).toEqual([{ lightLevel: { 2: 80 } }, { lightTemp: { 2: 20 } }]);
  });

  it('puts a slider back when the light can not be reached', () => {
    open('Ceiling light');
    canEdit = false;
    page.onChangeLevel('lightLevel', 10, slider);
    expect([state(), sent, reset.mock.calls.length]).toEqual([[true, 70, 35], [], 1]);
  });

  describe('a scene', () => {
    const choose = (index: number) => page.onSelectMode(page.scenes()[index]);
    const scene = { lightScene: { 1: 0 } };
    const on = { status: { 1: 1 } };

    beforeEach(() => {
      at.sim.operate(at.idOf('Ceiling light'), { status: { 1: 0 } });
      wait(500);
      open('Ceiling light');
    });

    it('shows in the sliders', () => {
      page.onSliderTouchStart();
      choose(0);
      wait(1000);
      expect([state(), sent]).toEqual([[true, 10, 10], [scene]]);
    });

    it('switches a light on that does not do it by itself, also when the panel was left', () => {
      isHeard = false;
      choose(0);
      page.ionViewWillLeave();
      wait(999);
      expect(sent).toEqual([scene]);
      wait(1);
      expect([page.isOn(), sent]).toEqual([true, [scene, on]]);
    });

    it('leaves a light off that was switched off right after it', () => {
      choose(0);
      wait(500);
      page.onToggleStatus();
      wait(1000);
      expect([page.isOn(), sent]).toEqual([false, [scene, { status: { 1: 0 } }]]);
    });
  });
});
