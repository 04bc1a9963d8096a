/*
 * Opens the panel of an auxiliary switch in a simulated home and checks the names of its keys, how
 * they look when pressed, and what they send. open() renders the panel and returns helpers that
 * run change detection before they read it. Device commands and scene ids both land in sent, in
 * the order they were given. The clock is faked, so a report or a timeout comes about when a test
 * moves the time on.
 */
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { IntelligentService } from '../../../service/intelligent.service';
import { AuxiliarySwitchComponent } from './auxiliary-switch.component';

describe('the panel of an auxiliary switch', () => {
  let at: TestHome;
  let sent: unknown[];
  // What the faked command service answers. It is read at the call, so a test may change it after
  // opening the panel.
  let isTaken: boolean;
  const params = { deviceId: '' };

  const open = (name = 'Garage switch') => {
    params.deviceId = at.idOf(name);
    const fixture = createPage(AuxiliarySwitchComponent, params);
    fixture.componentInstance.ionViewWillEnter();
    fixture.detectChanges();
    const view = fixture.nativeElement as HTMLElement;
    const keys = () => {
      fixture.detectChanges();
      return [...view.querySelectorAll<HTMLElement>('app-switch-key button')];
    };
    return {
      press: (index: number) => keys()[index].click(),
      // A key with a bold part is named by that alone, otherwise by its whole text.
      names: () => keys().map((key) => (key.querySelector('b') ?? key).textContent!.trim()),
      isOn: () => keys()[0].getAttribute('aria-pressed'),
      waits: () => {
        fixture.detectChanges();
        return view.querySelector('.queued')?.textContent?.trim();
      },
      run: () => {
        fixture.detectChanges();
        // Searched for in the whole document, as the dialog isn't looked for inside the panel's
        // own element.
        return document.querySelector('base-dialog [role=status]')?.textContent;
      },
    };
  };

  beforeEach(() => {
    vi.useFakeTimers();
    [sent, isTaken] = [[], true];
    const controlDevicePayload = (id: string, _: string, payload: object) => {
      sent.push([id, payload]);
      return isTaken;
    };
    // Has to come before the first inject, after which TestBed takes no more providers.
    TestBed.configureTestingModule({
      providers: [{ provide: CmdApiService, useValue: { controlDevicePayload } }],
    });
    at = new TestHome().open();
    TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'isDeviceOffline').mockReturnValue(false);
    at.cloud['executeScene'] = (sceneId: string) => {
      sent.push(sceneId);
      return at.reply(() => undefined);
    };
  });

  // Only the first key changes between the rows. A scene bound to it hides its channel, and a
  // channel of a device that doesn't exist reads as not bound.
  it.each([
    ['a channel and a scene', {}, ['Path lights', 'Leave']],
    ['a scene before a channel', { sceneBind: { 1: { sceneId: 1 } } }, ['Back', 'Leave']],
    ['nothing that is gone', { 1: { bindDstAddr: 'gone', bindDstEp: 1 } }, ['Not Bind', 'Leave']],
  ])('shows what its keys do: %s', (_, payload, expected) => {
    at.sim.change(at.idOf('Garage switch'), { payload });
    // Gives the changed payload time to reach the app before the panel opens.
    vi.advanceTimersByTime(500);
    expect(open().names()).toEqual(expected);
  });

  it('shows a tap at once, and the truth when the device stays silent', () => {
    const { press, isOn } = open();
    const lights = at.idOf('Garden switch');
    const before = isOn();
    press(0);
    const asked = before === 'true' ? 'false' : 'true';
    const status = { 1: Number(asked === 'true') };
    // The command goes to the garden switch that the key is bound to, not to the auxiliary switch
    // itself. If the key was on, the status sent is 0.
    expect([isOn(), sent]).toEqual([asked, [[lights, { status }]]]);
    vi.advanceTimersByTime(5000);
    expect(isOn()).toBe(before);

    // The key has fallen back, so this press asks for the same state as the first, and this time
    // the device reports it.
    press(0);
    at.sim.operate(lights, { status });
    vi.advanceTimersByTime(500);
    expect(isOn()).toBe(asked);
    // Somebody at the wall.
    at.sim.operate(lights, { status: { 1: 1 - status[1] } });
    // The report turns the status round, 1 to 0 or 0 to 1, and the key has to follow without a
    // press.
    vi.advanceTimersByTime(500);
    expect(isOn()).toBe(before);
  });

  it('leaves a key as it is when nobody took the command', () => {
    const { press, isOn } = open();
    const before = isOn();
    isTaken = false;
    // No time passes after this press, so the key has to be right without waiting for a timeout.
    press(0);
    expect(isOn()).toBe(before);
  });

  it('says that it waits for the road, also to a lamp that came back while it was open', () => {
    const lights = at.idOf('Garden switch');
    at.sim.setOnline(lights, false);
    const { press, waits } = open();
    at.sim.setOnline(lights, true);
    vi.advanceTimersByTime(500);
    const opening = () => TestBed.inject(EventBusService).publish('no_road', true);
    // The comma publishes the event first and then answers false, so the panel hears of the
    // missing road during the call.
    TestBed.inject(CmdApiService).controlDevicePayload = () => (opening(), false);
    press(0);
    expect(waits()).toBe('Connecting to the gateway');
  });

  it.each([
    ['runs a scene', true, 'Done'],
    ['fails with a scene that the cloud does not have', false, 'Failed'],
  ])('%s', async (_, isKnown, expected) => {
    const scenes = TestBed.inject(IntelligentService);
    const known = scenes.getSceneList().find(({ name }) => name === 'Leave')!;
    const { press, run } = open();
    // With the lookup by report id empty, the run has to fail before the cloud is asked, which is
    // why sent stays empty.
    if (!isKnown) vi.spyOn(scenes, 'getSceneByReportId').mockReturnValue(undefined);
    press(1);
    // Moving on by 0 ms lets waiting promises settle without running out any longer timer.
    await vi.advanceTimersByTimeAsync(0);
    expect(run()).toBe(expected);
    expect(sent).toEqual(isKnown ? [known.id] : []);
  });
});
