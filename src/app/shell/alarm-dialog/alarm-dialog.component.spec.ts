/*
 * Tries the alarm dialog against a simulated home on a faked clock. A test raises, sounds or
 * clears an alarm in at.sim, and reads what the dialog says through shown. The commands to the
 * gateway go no further than take, which notes them, so the simulated home keeps its alarm until
 * the test itself has it cleared. shown moves the clock by 5.3 seconds and press by 1.3, and the
 * waits in the tests add to that.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { NEVER } from 'rxjs';
import { TestHome } from '../../../test-home';
import { simulatedPhone } from '../../platform/simulated/phone';
import { setStatusBarText, statusBarHeight } from '../../platform/status-bar';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { CmdService } from '../../service/cmd/cmd.service';
import { EventBusService } from '../../service/event/event-bus.service';
import { securityConfig } from '../../service/model/security';
import { HomeAlarm } from '../../service/security/home-alarm';
import { SecurityService } from '../../service/security.service';
import { AlarmRule } from '../alarm-rule';
import { AlarmDialogComponent } from './alarm-dialog.component';

/** By then a report has arrived. */
const REPORT_MS = 300;

describe('the alarm', () => {
  let at: TestHome;
  let fixture: ComponentFixture<AlarmDialogComponent>;
  /** What the app has asked of the home. */
  let asked: string[];
  let isReachable: boolean;

  beforeEach(() => {
    vi.useFakeTimers();
    at = new TestHome().open();
    // The tests sound the siren themselves.
    at.sim.security.action = [];
    isReachable = true;
    asked = [];
    const commands = TestBed.inject(CmdApiService);
    vi.spyOn(commands, 'clearSecurityAlarm').mockImplementation(() => take('clear'));
    vi.spyOn(commands, 'controlDevicePayload').mockImplementation((id, _type, payload) =>
      take(`${at.device('Siren')?.id === id ? 'Siren' : id} ${JSON.stringify(payload)}`),
    );
    TestBed.inject(AlarmRule);
    fixture = TestBed.createComponent(AlarmDialogComponent);
    fixture.autoDetectChanges();
    pass(0);
  });

  // Gives what the command calls give: false for a gateway that can't be told. Such a command
  // isn't noted in asked.
  const take = (command: string) => {
    if (isReachable) asked.push(command);
    return isReachable;
  };
  /** As the app draws after each event. */
  const draw = () => TestBed.tick();
  // Draws first so that timers started by drawing count from before the step, and again so that
  // what the timers did is on the page.
  const pass = (ms: number) => {
    draw();
    vi.advanceTimersByTime(ms);
    draw();
  };
  const frame = () => (fixture.nativeElement as HTMLElement).querySelector('dialog')!;
  /** What can be read after some seconds; undefined without an alarm. */
  const shown = () => {
    pass(REPORT_MS);
    pass(5000);
    return frame().open ? frame().textContent?.replace(/\s+/g, ' ').trim() : undefined;
  };
  const button = (name: string) =>
    [...frame().querySelectorAll('button')].find(
      ({ textContent }) => textContent?.trim() === name,
    )!;
  const press = (name: string) => {
    // It is told, and then the finger comes.
    pass(REPORT_MS);
    // Without this wait the click would be lost: the buttons are still disabled 300 ms after the
    // alarm, and a disabled button takes no click.
    pass(1000);
    button(name).click();
  };
  // Belongs to the alarm, not to the dialog: it stays after Ignore, when the dialog has gone.
  const hasLook = () => document.body.classList.contains('security-alarm');

  const raise = (sensor = 'Motion sensor') => at.sim.raiseAlarm(at.idOf(sensor));
  const sound = () => at.sim.operate(at.idOf('Siren'), { startwarning: 1 });
  const silence = () => at.sim.operate(at.idOf('Siren'), { Silence: 1 });
  /** Nothing of this reaches the phone before the home is read anew. */
  const unheard = (happens: () => void) => {
    const ear = vi.spyOn(at.sim, 'tellEntry').mockReturnValue();
    happens();
    ear.mockRestore();
  };

  it('names what the sensor of an armed home has seen, and is stopped', () => {
    raise();
    expect(shown()).toContain('Detected someone From 1F·Living room Motion sensor');
    expect(hasLook()).toBe(true);

    press('Stop alarm');
    expect(asked).toEqual(['clear']);
    // The stop was noted but the home still has its alarm, so this is the same one told again and
    // stays hidden. After clearAlarm the next one is new and shows.
    raise();
    expect(shown()).toBeUndefined();

    at.sim.clearAlarm();
    expect([shown(), hasLook()]).toEqual([undefined, false]);
    raise();
    expect(shown()).toBeDefined();
  });

  it('is heard at once when it comes from the same sensor while the phone sleeps', () => {
    raise();
    press('Stop alarm');
    unheard(() => {
      at.sim.clearAlarm();
      raise();
    });
    // No timer has run meanwhile.
    vi.setSystemTime(Date.now() + 3_600_000);
    at.updates.getThingShadowByHttp();
    pass(REPORT_MS);
    // Open alone proves little, as the dialog stays open for a moment after an alarm has ended.
    expect(frame().open && !frame().classList.contains('over')).toBe(true);
  });

  it('leaves with the user', () => {
    raise();
    expect(shown()).toBeDefined();
    TestBed.inject(EventBusService).publish('signed_out');
    expect([shown(), hasLook()]).toEqual([undefined, false]);
  });

  it('comes back after it was ignored', () => {
    raise();
    press('Ignore');
    expect([shown(), hasLook()]).toEqual([undefined, true]);
    // Unlike after a stop, the same sensor's next report brings the dialog back.
    raise();
    expect(shown()).toBeDefined();
  });

  it.each(['Ignore', 'Stop alarm'])('hides no other one after "%s"', (answer) => {
    raise('Door contact');
    press(answer);
    raise('Smoke detector');
    expect(shown()).toContain('Smoke detected');
  });

  it('that began while nobody listened is shown with the home, and named rightly', () => {
    raise('Door contact');
    press('Ignore');
    unheard(() => raise('Smoke detector'));
    expect(shown()).toBeUndefined();
    at.updates.getThingShadowByHttp();
    expect(shown()).toContain('From 1F·Kitchen Smoke detector');

    // The earlier Ignore for this sensor must not hide it now that another alarm has come between.
    unheard(() => raise('Door contact'));
    at.updates.getThingShadowByHttp();
    expect(shown()).toContain('From 1F·Hallway Door contact');
  });

  it('that was ignored some time ago is told again when the home is looked at anew', () => {
    const alarm = TestBed.inject(HomeAlarm);
    raise();
    press('Ignore');
    // Straight after Ignore a reminder changes nothing. The second one comes 15.3 seconds after
    // it: 5.3 from shown and 10 from pass.
    alarm.remind();
    expect(shown()).toBeUndefined();
    pass(10_000);
    alarm.remind();
    expect(shown()).toBeDefined();
  });

  it('names the sirens that an automation has set off, until they are silent', () => {
    sound();
    expect(shown()).toContain('From 1F·Hallway Siren');
    press('Stop alarm');
    // No sensor has raised anything, so there is no alarm to clear and just the siren is silenced.
    expect(asked).toEqual(['Siren {"Silence":1}']);
    sound();
    expect(shown()).toBeUndefined();

    silence();
    expect([shown(), hasLook()]).toEqual([undefined, false]);
    sound();
    expect(shown()).toBeDefined();
    silence();
    expect(shown()).toBeUndefined();
  });

  it('is shown when sirens sound in an armed home, whatever a sensor has reported before', () => {
    at.sim.arm(1, 999);
    at.sim.change(at.idOf('Motion sensor'), { payload: { batteryLevel: 90 } });
    sound();
    expect(shown()).toContain('Siren');
  });

  it('of another day is told only when nobody can say whether it has ended', () => {
    raise();
    expect(shown()).toContain('Detected someone');
    const { homeId } = at.sim;
    at.home.setHomeInfo({ homeId: 'other' });
    expect(shown()).toBeUndefined();
    // The cloud never answers on the return to the first home. After 300 ms the old alarm is still
    // held back; 5.3 seconds later it is shown, but marked as last known.
    at.cloud['getSecurityAlarmAction'] = () => NEVER;
    at.home.setHomeInfo({ homeId });
    pass(REPORT_MS);
    expect(frame().textContent).not.toContain('Detected someone');
    expect(shown()).toMatch(/Last known.*Detected someone/);
  });

  it('comes back when the home has not heard the stop', () => {
    raise();
    press('Stop alarm');
    expect(shown()).toBeUndefined();
    // The command went out, yet the home keeps its alarm. Hidden at 5.3 seconds after the stop, it
    // is back at the next look, 25.6 seconds after it, with the reason.
    pass(15_000);
    expect(shown()).toContain('Fail to communicate to gateway');
  });

  it.each([
    ['Stop alarm', 15_000],
    ['Ignore', 60_000],
  ])('is over after "%s" when only the cloud has heard so', (answer, ms) => {
    // While reports can come, nobody else asks it.
    vi.spyOn(TestBed.inject(CmdService), 'isConnected').mockReturnValue(true);
    TestBed.inject(EventBusService).publish('CmdNetConnected' as never);
    pass(0);
    raise();
    press(answer);
    unheard(() => at.sim.clearAlarm());
    // Set after the press, so it counts just the questions from then on. shown runs before the
    // count is read, so its 5.3 seconds are covered too: one question and no more.
    const ask = (at.cloud['getSecurityAlarmAction'] = vi.fn(() =>
      at.reply(() => securityConfig(at.sim.security)),
    ));
    pass(ms);
    expect([shown(), hasLook(), ask.mock.calls.length]).toEqual([undefined, false, 1]);
  });

  it('tells nothing of an earlier one that could not be stopped', () => {
    isReachable = false;
    raise('Door contact');
    press('Stop alarm');
    expect(shown()).toContain('Fail to communicate to gateway');
    at.sim.clearAlarm();
    pass(REPORT_MS);
    raise('Door contact');
    expect(shown()).not.toContain('Fail to communicate to gateway');
  });

  it('is stopped through the cloud where the gateway can not be told', () => {
    isReachable = false;
    // The gateway command gives false, and this call then ends the alarm in the simulated home,
    // which takes away both the dialog and the look.
    at.cloud['clearSecurity'] = () => at.reply(() => at.sim.clearAlarm());
    raise();
    press('Stop alarm');
    expect([shown(), hasLook()]).toEqual([undefined, false]);
  });

  it('stays, and says why, when nobody can be told', () => {
    isReachable = false;
    raise();
    press('Stop alarm');
    expect(shown()).toContain('Fail to communicate to gateway');
  });

  it.each([
    [
      'every siren, before the app knows which belong to the alarm',
      undefined,
      ['clear', 'Siren {"Silence":1}'],
    ],
    ['no siren that falls silent with the alarm', ['Siren'], ['clear']],
  ])('silences %s', (_, own, expected) => {
    // Left unset, the list says nothing yet about the siren, so Silence goes to it besides the
    // clear. With the siren's id in the list, clear alone is enough.
    if (own)
      TestBed.inject(SecurityService).audibleAlarmDeviceList = own.map((name) => at.idOf(name));
    sound();
    raise();
    press('Stop alarm');
    expect(asked).toEqual(expected);
  });

  it('takes no tap that was meant for something else', () => {
    raise('Door contact');
    pass(REPORT_MS);
    expect(button('Ignore').disabled).toBe(true);
    pass(500);
    const before = button('Ignore');
    expect(before.disabled).toBe(false);
    raise('Smoke detector');
    pass(REPORT_MS);
    // A new alarm gets new buttons, disabled anew: the one that was free after 800 ms doesn't
    // carry over to the Smoke detector.
    expect(button('Ignore')).not.toBe(before);
    expect(button('Ignore').disabled).toBe(true);

    at.sim.clearAlarm();
    pass(REPORT_MS);
    // At 1.2 seconds after the end the dialog is still open, but blank; at 1.4 it has closed.
    pass(900);
    // Modal, it keeps the page under it from the finger.
    expect([frame().open, frame().textContent]).toEqual([true, '']);
    pass(200);
    expect(frame().open).toBe(false);
  });

  it('is known from the cloud while the gateway can not be heard', () => {
    unheard(() => raise('Smoke detector'));
    at.cloud['getSecurityAlarmAction'] = () => at.reply(() => securityConfig(at.sim.security));
    expect(shown()).toContain('Smoke detected');
  });

  // The style names the background: DARK stands for light text. The four entries follow the steps:
  // the page's wish, the alarm, the next page's wish while the siren still sounds, and the end.
  // For 'dark' the third is therefore still DARK, and LIGHT returns after the silence.
  it.each([
    ['dark', ['LIGHT', 'DARK', 'DARK', 'LIGHT']],
    ['light', ['DARK', 'DARK', 'DARK', 'DARK']],
  ] as const)('has the clock light on every page, and %s again after it', async (text, styles) => {
    simulatedPhone().kind = 'ios';
    setStatusBarText(text);
    sound();
    press('Ignore');
    // The next page wants it as the last.
    setStatusBarText(text);
    silence();
    pass(10_000);
    // The plug-in is loaded when it is first asked, and answers in the order of the questions.
    await statusBarHeight();
    const done = simulatedPhone().done.filter(([what]) => what === 'statusBarStyle');
    expect(done.map(([, how]) => (how as { style: string }).style)).toEqual(styles);
  });
});
