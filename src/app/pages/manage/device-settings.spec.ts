/*
 * Runs the settings pages against a simulated home and compares what the inputs show, what the
 * simulator received and what the user was told. `open` builds a page from the route table, `use`
 * and `press` act on it and let a second of fake time pass, and `shown` and `sent` read the
 * results. The home and the list `told` are new for each test, while `fixture` is replaced at each
 * `open`, so the helpers work on the page opened last.
 */
import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { newDevice } from '../../../../simulator/home/device-kinds';
import { TestHome } from '../../../test-home';
import { CustomToastService } from '../../service/custom-toast.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { TextService } from '../../service/text.service';
import { deviceSettings } from './device-settings.routes';
import type { SettingsPage } from './settings-frame/settings-page';

let at: TestHome;
let fixture: ComponentFixture<SettingsPage>;
/** What the user was told, and "back" when the page went. */
let told: unknown[];

// The first page brings in all the widgets, which takes longer than a test may.
beforeAll(() => deviceSettings['power-off']().then(() => undefined), 60_000);

beforeEach(() => {
  // Comes first, so that timers started from here on run only when a test advances them.
  vi.useFakeTimers();
  told = [];
  // Errors, messages and successes land in one list, so tests see their codes and order but not
  // their kind.
  const tell = (code: unknown) => told.push(code);
  const toast = {
    showWaitToast: vi.fn(),
    hideToast: vi.fn(),
    showErrorToast: tell,
    showMessageToast: tell,
    showSuccessMessageToast: tell,
  };
  // TestBed can't be configured any more once something has been injected, so the toast is
  // replaced before the spies below ask for services.
  TestBed.configureTestingModule({ providers: [{ provide: CustomToastService, useValue: toast }] });
  at = new TestHome().open().connect();
  // Without this, pages that ask for the right to edit could return before they send anything.
  vi.spyOn(TestBed.inject(DiscoverHelperService), 'canDeviceEdit').mockReturnValue(true);
  vi.spyOn(TestBed.inject(NavigatorService), 'pop').mockImplementation(() => tell('back'));
});

/** @param address the page and its parameters but the device: "indicator-status;mode=silentMode" */
async function open(address: string, device: string): Promise<void> {
  // "indicator-status;mode=silentMode" gives the path "indicator-status" and one parameter,
  // "mode=silentMode".
  const [path, ...params] = address.split(';');
  // Relies on the component being the first value that the page's module exports.
  const [page] = Object.values(await deviceSettings[path]()) as Type<SettingsPage>[];
  fixture = TestBed.createComponent(page);
  // Inputs are set before the first detectChanges, so the first rendering already knows its device
  // and parameters.
  fixture.componentRef.setInput('id', at.idOf(device));
  for (const [name, value] of params.map((it) => it.split('=')))
    fixture.componentRef.setInput(name, value);
  fixture.detectChanges();
  // Ionic's router outlet calls this hook in the app; TestBed doesn't, so it is called by hand.
  fixture.componentInstance.ionViewWillEnter();
  fixture.detectChanges();
}

/**
 * Searches only inside the page's own element. Dialogs and option lists are therefore looked up
 * through `document` in the tests.
 */
const all = <T extends HTMLElement = HTMLInputElement>(selector: string) => [
  ...(fixture.nativeElement as HTMLElement).querySelectorAll<T>(selector),
];
/**
 * The first pass renders what the tap changed, the second what the timers brought.
 */
const settle = () => {
  fixture.detectChanges();
  vi.advanceTimersByTime(1000);
  fixture.detectChanges();
};
/** Taps the input at this place, or moves it to a value. */
function use(place: number, value?: number): void {
  const input = all('input')[place];
  if (value === undefined) input.click();
  else {
    // Setting a value from code fires no event, so the page learns of it only through the one
    // dispatched here.
    input.valueAsNumber = value;
    input.dispatchEvent(new Event('input'));
  }
  settle();
}
function press(selector: string, place = 0): void {
  all(selector)[place].click();
  settle();
}
/** Each input: a slider's value, else 1 for what is marked. */
const shown = () =>
  all('input').map((it) => (it.type === 'range' ? it.valueAsNumber : +it.checked));
/**
 * toEqual passes over keys that are undefined, so commands compare equal whatever token they
 * carried.
 */
const sent = () =>
  at.sim.received.map(({ data }): Record<string, unknown> => ({ ...data, clientToken: undefined }));

// A row holds the inputs before, the move, the payload sent and the inputs after. For led-level of
// the Kitchen switch the sliders stand at 80 and 20; [1, 0] moves the second to 0, and both values
// go out, as day 80 and night 0.
describe('a page of one value', () => {
  // prettier-ignore
  it.each<[string, string, before: number[], act: [number, number?], sends: object, after: number[]]>([
    ['power-off', 'Ceiling light', [0], [0], { noDisturbMode: { 1: 1 } }, [1]],
    ['fade-in-out', 'Ceiling light', [1, 1], [1, 10], { offGradient: { 1: 10_000 } }, [1, 10]],
    ['fall-detector;enterType=installation', 'Fall detector', [1, 0, 0], [2], { installationMethod: 2 }, [0, 0, 1]],
    ['fall-detector;enterType=led_status', 'Fall detector', [0, 1], [1], { ledStatus: 1 }, [0, 1]],
    ['led-level', 'Kitchen switch', [80, 20], [1, 0], { day: 80, night: 0 }, [80, 0]],
    ['led-level', 'Garage gateway', [80, 20], [0, 50], { day: 50, night: 20 }, [50, 20]],
    ['led-level', 'Night light socket', [60, 20], [0, 50], { day: 50, night: 20 }, [50, 20]],
    ['thermostat-led-level', 'Bedroom climate', [30], [0, 70], { standbyLevel: 70 }, [70]],
    ['indicator-status', 'Smoke detector', [1], [0], { ledStatus: 0 }, [0]],
    ['indicator-status;mode=silentMode', 'Kitchen air', [0], [0], { silentMode: 1 }, [1]],
    ['power-on-behavior', 'Kitchen switch', [0, 0, 1], [0], { powerOnBehavior: 0 }, [1, 0, 0]],
    ['smart-lighting-mode', 'Kitchen switch', [0, 0], [1], { workMode: { 2: 1 } }, [0, 1]],
    ['smart-lighting-mode;switchIndex=2', 'Kitchen switch', [0], [0], { workMode: { 2: 1 } }, [1]],
    ['alarm-threshold-set', 'Kitchen air', [2000, 150, 5, 35, 20, 80], [2, -5], { TemperatureLower: -5 }, [2000, 150, -5, 35, 20, 80]],
    ['audible-alarm-duration', 'Siren', [0, 0, 1, 0, 0], [0], { maxDuration: 30 }, [1, 0, 0, 0, 0]],
    ['audible-alarm-type', 'Siren', [1, 0, 0], [1], { warningMode: 2 }, [0, 1, 0]],
    ['sensor-sensitivity', 'Bedroom presence', [1, 0], [1], { sensitivity: 2 }, [0, 1]],
    ['sensor-sensitivity', 'Track socket', [1, 0], [1], { waveSensitivity: 2 }, [0, 1]],
    ['sensor-light-intensity', 'Terrace detector', [300], [0, 40], { lightThreshold: 40 }, [40]],
    ['curtain-motor-voltage;type=low', 'Curtains', [1, 0, 0, 0], [3], { WeakSwitchMode: '4' }, [0, 0, 0, 1]],
    ['curtain-motor-voltage;type=high', 'Guest curtains', [1, 0, 0], [2], { StrongSwitchMode: '3' }, [0, 0, 1]],
  ])('%s sets it in the house for %s', async (address, device, before, act, sends, after) => {
    await open(address, device);
    expect(shown()).toEqual(before);
    use(...act);
    // Some commands wrap their fields in `payload` and some don't, so both forms are brought to
    // one. Exactly one command may have been sent.
    expect([sent().map((data) => data['payload'] ?? data), told]).toEqual([[sends], ['set']]);
    // A new instance of the page shows that the value outlives the page on which it was set.
    await open(address, device);
    expect(shown()).toEqual(after);
  });

  it('takes 2.5 s of fading for 3', async () => {
    at.sim.change(at.idOf('Ceiling light'), { payload: { onGradient: { 1: 2500 } } });
    await open('fade-in-out', 'Ceiling light');
    settle();
    // 2500 ms is already shown as 3, so this move changes nothing. Only the next one, to 2, is
    // sent, as 2000 ms.
    use(0, 3);
    use(0, 2);
    expect(sent()).toMatchObject([{ payload: { onGradient: { 1: 2000 } } }]);
  });

  it('switches fall detection off and on, and then raises its level', async () => {
    await open('fall-detector-sensitivity', 'Fall detector');
    // The row is missing while detection is off, which gives undefined.
    const level = () => all('.row-value')[0]?.textContent;
    const levels = [level()];
    // Detection is on at first, so the first tap sends nothing. Place 0 then sends 0 and removes
    // the level row, and place 1 sends 1, which shows as low.
    for (const place of [1, 0, 1]) {
      use(place);
      levels.push(level());
    }
    press('button.row');
    // The second option is high, and the second button of the dialog confirms it, which sends 2.
    document.querySelectorAll<HTMLElement>('[role=option]')[1].click();
    document.querySelectorAll<HTMLElement>('.dialog-footer button')[1].click();
    settle();
    const [low, high] = ['device_setting.low', 'device_setting.high'].map((key) =>
      TestBed.inject(TextService).get(key),
    );
    expect([...levels, level()]).toEqual([high, high, undefined, low, high]);
    expect(sent()).toMatchObject([0, 1, 2].map((sensitivity) => ({ payload: { sensitivity } })));
  });

  it('refuses a range that nothing lies in', async () => {
    await open('alarm-threshold-set', 'Kitchen air');
    // The lower bound 20 is moved up to its upper bound 80, and then the upper bound 35 down to
    // its lower bound 5. Equal bounds already count as empty, so nothing is sent and the inputs
    // keep their old values.
    use(4, 80);
    use(3, 5);
    expect([shown().slice(2), sent(), told]).toEqual([
      [5, 35, 20, 80],
      [],
      ['empty_range', 'empty_range'],
    ]);
  });

  it('sets a curtain’s limit, and deletes it', async () => {
    await open('curtain-limit-setting;status=lower', 'Curtains');
    // The three moves are sent but not announced: `told` holds only the two changes of the limit.
    for (const place of [0, 1, 2]) press('.moves button', place);
    press('.button');
    press('.danger');
    expect([sent().flatMap((data) => data['payload'] ?? []), told]).toEqual([
      [
        ...[0, 2, 1].map((way) => ({ status: { 1: way } })),
        { LowerLimit: '1' },
        { LowerLimit: '0' },
      ],
      ['set', 'delete'],
    ]);
  });
});

describe('a value that the cloud keeps', () => {
  // Puts a mock in the simulated cloud under this name and returns it, so that a test can count
  // its calls.
  const saved = (name: string) => (at.cloud[name] = vi.fn(() => at.reply(() => ({}))));

  it.each([
    ['1', [0, 1, 0]],
    ['soon', [1, 0, 0]],
  ])('marks the fall alert’s duration at place %j, and saves another', async (place, marks) => {
    const save = saved('postFallDetectorTime');
    await open(
      `fall-detector;enterType=fall_detector_time;fallDetectorDelayTimeIndex=${place}`,
      'Fall detector',
    );
    // "soon" is no place in the list, so the first choice is marked instead.
    expect(shown()).toEqual(marks);
    use(2);
    expect(save).toHaveBeenCalledExactlyOnceWith(
      600,
      true,
      at.idOf('Fall detector'),
      at.sim.homeId,
    );
    expect([shown(), told]).toEqual([[0, 0, 1], ['change']]);
  });

  it.each([
    [
      'Track socket',
      ['getTrackSocketNotification', 'trackSocketSetting', 'configTrackSocketNotification'],
      (homeId: string, deviceId: string) => [homeId, deviceId, false],
    ],
    [
      'Sink leak detector',
      ['getDeviceConfig', 'waterDetectorAppNotify', 'postDeviceConfig'],
      (homeId: string, deviceId: string) => [{ homeId, deviceId, waterDetectorAppNotify: false }],
    ],
  ])('switches the notices of %s only after a fresh read', async (device, calls, off) => {
    const [read, field, write] = calls;
    const save = saved(write);
    // The reply has a value but is marked offline. The page must not take it as current, so the
    // tap leaves the switch off and saves nothing.
    at.cloud[read] = () => of({ code: 200, message: 'offline', body: { [field]: true } });
    await open('track-socket-notification', device);
    use(0);
    expect([shown(), save.mock.calls]).toEqual([[0], []]);

    // Now the read succeeds; the button asks again, the switch shows the true value, and a tap may
    // save false.
    at.cloud[read] = () => at.reply(() => ({ [field]: true }));
    press('.button');
    expect(shown()).toEqual([1]);
    use(0);
    expect(save.mock.calls).toEqual([off(at.sim.homeId, at.idOf(device))]);
    expect([shown(), told]).toEqual([[0], ['set']]);
  });
});

describe('a key', () => {
  // Pairs the bind mode with the payload, since both depend on how many targets a key has.
  const keys = () => sent().map(({ bindMode, payload }) => [bindMode, payload]);
  const unbind = (place: number) => {
    press('.button.small', place);
    document.querySelector<HTMLElement>('.dialog-footer .danger')!.click();
    settle();
  };

  it('drives up to three motors, and lets one go', async () => {
    // Finds the thing in the simulator that holds Curtains, so that the new motors are added
    // beside it.
    const [serial] = Object.entries(at.sim.things).find(
      ([, it]) => it.devices?.[at.idOf('Curtains')],
    )!;
    // With Curtains that makes four motors, one more than a key takes.
    for (const id of ['m2', 'm3', 'm4']) at.sim.addDevice(serial, newDevice(id, 'CurtainMotor'));
    vi.advanceTimersByTime(1000);
    const first = at.idOf('Curtains');
    const key = { bindDstEp: 1, bindFunc: 102, action: 'Bind' };

    await open('curtain-motor-bind;switchIndex=2', 'Shutters');
    use(0);
    press('[bar]');
    await open('curtain-motor-bind;switchIndex=2', 'Shutters');
    // Curtains is still marked from the first visit, so the third tap here asks for a fourth motor
    // and is refused with 'switch_over_limit'.
    [1, 2, 3].forEach((place) => use(place));
    expect(shown()).toEqual([1, 1, 1, 0]);
    press('[bar]');
    await open('curtain-motor-bound;switchIndex=2', 'Shutters');
    // With three motors bound the page has no link row; it is back once one has gone.
    expect(all('.row.link')).toHaveLength(0);
    unbind(1);

    // A single motor goes out as Device with mode 3, several as Group with mode 1. The second
    // binding names the whole set, the unbinding only the motor that leaves.
    expect(keys()).toEqual([
      ['Device', { 2: { ...key, bindDstMode: 3, bindDstAddr: [first] } }],
      ['Group', { 2: { ...key, bindDstMode: 1, bindDstAddr: [first, 'm2', 'm3'] } }],
      ['Group', { 2: { ...key, action: 'Unbind', bindDstMode: 1, bindDstAddr: ['m2'] } }],
    ]);
    expect(told).toEqual(['bind', 'back', 'switch_over_limit', 'bind', 'back', 'unbind']);
    expect([all('.button.small').length, all('.row.link').length]).toEqual([2, 1]);

    // Works the key itself: m2 was let go and stays at 0, while m3 runs up to 100.
    at.sim.operate(at.idOf('Shutters'), { status: { 2: 0 } });
    vi.advanceTimersByTime(10_000);
    const levels = ['m2', 'm3'].map((id) => at.home.getDeviceById(id)?.payload?.Mode?.[1]?.Level);
    expect(levels).toEqual(['0', '100']);
  });

  it('keeps a motor that another phone has just added to the home', async () => {
    vi.setSystemTime(Date.now() + 3_600_000);
    at.cloud['getAllShadow'] = () => of(null);
    // No device of this name was added to the simulator; only the key's own binding mentions it.
    const bindDstAddr = ['new'];
    at.sim.change(at.idOf('Shutters'), { payload: { 2: { bindDstAddr, bindDstMode: 3 } } });
    vi.advanceTimersByTime(1000);
    await open('curtain-motor-bind;switchIndex=2', 'Shutters');
    use(0);
    press('[bar]');
    // Marking Curtains has to extend the binding, not replace it. With 'new' kept there are two
    // targets, so it turns into a Group with mode 1.
    const asked = { 2: { bindDstMode: 1, bindDstAddr: [at.idOf('Curtains'), 'new'] } };
    expect(keys()).toMatchObject([['Group', asked]]);
  });

  it.each([
    ['Kitchen switch', 0, { bindFunc: 6, bindDstMode: 1 }, () => '2'],
    ['Table light', 1, { bindFunc: 8, bindDstMode: 3 }, () => at.idOf('Ceiling light')],
  ])('of %s takes a light or a group, and lets it go', async (device, place, fields, target) => {
    // `target` is a function because the table is built before beforeEach has set `at`.
    const key = { bindDstEp: 1, bindDstAddr: target(), ...fields };
    await open('light-group-bind;switchIndex=1', device);
    // The other row is tapped first, yet only the second tap is bound: this page holds one choice
    // at a time.
    use(1 - place);
    use(place);
    press('[bar]');
    await open('light-group-bound', device);
    unbind(0);
    expect(keys()).toEqual([
      [undefined, { 1: { ...key, action: 'Bind' } }],
      [undefined, { 1: { ...key, action: 'Unbind' } }],
    ]);
    expect([told, all('.button.small')]).toEqual([['bind', 'back', 'unbind'], []]);
  });

  it('stays on its page when the binding isn’t confirmed', async () => {
    await open('light-group-bind;switchIndex=1', 'Kitchen switch');
    // The simulator stays silent, so after the wait there is a failure and no 'back'.
    at.sim.faults = { silent: true };
    use(0);
    press('[bar]');
    vi.advanceTimersByTime(20_000);
    expect(told).toEqual(['bind_failed']);
  });
});
