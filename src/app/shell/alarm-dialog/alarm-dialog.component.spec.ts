import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { TestHome } from '../../../test-home';
import { simulatedPhone } from '../../platform/simulated/phone';
import { statusBarHeight } from '../../platform/status-bar';
import { AlarmRule } from '../../shell/alarm-rule';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { EventBusService } from '../../service/event/event-bus.service';
import { MessageService } from '../../service/helper/message.service';
import { securityConfig } from '../../service/model/security';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { SecurityService } from '../../service/security.service';
import { AlarmDialogComponent } from './alarm-dialog.component';

describe('the alarm', () => {
  let at: TestHome;
  let fixture: ComponentFixture<AlarmDialogComponent>;
  let rule: AlarmRule;
  /** What the app has asked of the home. */
  let asked: string[];
  let isReachable: boolean;
  let url: string;

  beforeEach(() => {
    vi.useFakeTimers();
    at = new TestHome().open();
    // The tests sound the siren themselves.
    at.sim.security.action = [];
    isReachable = true;
    asked = [];
    url = '/device/light;deviceId=1';
    vi.spyOn(TestBed.inject(NavigatorService), 'getCurrentUrl').mockImplementation(() => url);
    const commands = TestBed.inject(CmdApiService);
    vi.spyOn(commands, 'clearSecurityAlarm').mockImplementation(() => take('clear'));
    vi.spyOn(commands, 'controlDevicePayload').mockImplementation((id, _type, payload) =>
      take(`${at.device('Siren')?.id === id ? 'Siren' : id} ${JSON.stringify(payload)}`),
    );

    rule = TestBed.inject(AlarmRule);
    TestBed.inject(EventBusService).subscribe('updateDevice', (device) =>
      rule.audibleAlarmPanelShow(device),
    );
    TestBed.inject(MessageService)
      .getMessage()
      .subscribe(({ action, audibleInAlarms }) => {
        if (/update_(security|audible_alarm)$/.test(action)) rule.checkSecurity(audibleInAlarms);
      });
    fixture = TestBed.createComponent(AlarmDialogComponent);
  });

  const take = (command: string) => {
    if (isReachable) asked.push(command);
    return isReachable;
  };
  const dialog = () => {
    vi.advanceTimersByTime(10_000);
    fixture.detectChanges();
    TestBed.tick();
    return document.querySelector<HTMLElement>('[role=dialog]');
  };
  const shown = () => dialog()?.textContent?.replace(/\s+/g, ' ').trim();
  const press = (name: string) =>
    [...dialog()!.querySelectorAll('button')]
      .find(({ textContent }) => textContent?.trim() === name)!
      .click();
  const hasLook = () => document.body.classList.contains('security-alarm');

  const raise = () => at.sim.raiseAlarm(at.idOf('Motion sensor'));
  const sound = () => at.sim.operate(at.idOf('Siren'), { startwarning: 1 });
  const silence = () => at.sim.operate(at.idOf('Siren'), { Silence: 1 });
  /** The app has read how the home is armed. */
  const armed = (rangeId: number) => {
    at.sim.arm(1, rangeId);
    at.cloud['getSecurityAlarmAction'] = () => at.reply(() => securityConfig(at.sim.security));
    TestBed.inject(SecurityService).getSecurityConfig();
    vi.advanceTimersByTime(10_000);
  };

  it('names what the sensor of an armed home has seen, and is stopped', () => {
    raise();
    expect(shown()).toContain('Detected someone From 1F·Living room Motion sensor');
    expect(hasLook()).toBe(true);

    press('Stop alarm');
    expect(asked).toEqual(['clear']);
    raise();
    expect(shown()).toBeUndefined();

    at.sim.clearAlarm();
    expect([shown(), hasLook()]).toEqual([undefined, false]);
    raise();
    expect(shown()).toBeDefined();
  });

  it('of another home is shown, too', () => {
    raise();
    press('Stop alarm');
    vi.spyOn(at.home, 'getHomeGateway').mockReturnValue({ homeId: 'other', serialNo: 'gateway' });
    raise();
    expect(shown()).toBeDefined();
  });

  it('leaves with the user', () => {
    raise();
    expect(shown()).toBeDefined();
    rule.closeSecurity();
    expect([shown(), hasLook()]).toEqual([undefined, false]);
  });

  it('comes back after it was ignored', () => {
    raise();
    press('Ignore');
    expect([shown(), hasLook()]).toEqual([undefined, true]);
    raise();
    expect(shown()).toBeDefined();
  });

  it('names the sirens that an automation has set off, until they are silent', () => {
    sound();
    expect(shown()).toContain('From 1F·Hallway Siren');
    press('Stop alarm');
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

  it('comes back when the home has not heard the stop', () => {
    raise();
    press('Stop alarm');
    expect(shown()).toBeUndefined();
    expect(shown()).toBeDefined();
  });

  it('stays when the home can not be reached', () => {
    raise();
    isReachable = false;
    press('Stop alarm');
    expect(shown()).toBeDefined();
  });

  it.each([
    [
      'every siren, before the app knows which belong to the alarm',
      undefined,
      ['clear', 'Siren {"Silence":1}'],
    ],
    ['no siren that falls silent with the alarm', ['Siren'], ['clear']],
  ])('silences %s', (_, own, expected) => {
    if (own)
      TestBed.inject(SecurityService).audibleAlarmDeviceList = own.map((name) => at.idOf(name));
    sound();
    raise();
    press('Stop alarm');
    expect(asked).toEqual(expected);
  });

  it.each([
    ['the whole house', 999, 'Motion sensor', true],
    ['the whole house', 999, 'Reading lamp', false],
    ['a range with it', 1, 'Door contact', true],
    ['a range without it', 2, 'Motion sensor', false],
  ])('of a home armed for %s (%i) waits for %s: %s', (_, range, name, waits) => {
    armed(range);
    at.sim.change(at.idOf(name), { payload: { batteryLevel: 90 } });
    sound();
    expect(shown() === undefined).toBe(waits);
  });

  it.each([
    ['/device/light;deviceId=1', ['DARK', 'LIGHT']],
    ['/myHome;from=welcome', []],
    ['/myHome/init', []],
  ])('turns the status bar on %s', async (address, styles) => {
    url = address;
    simulatedPhone().kind = 'ios';
    raise();
    at.sim.clearAlarm();
    vi.advanceTimersByTime(10_000);
    // The plug-in is loaded when it is first asked, and answers in the order of the questions.
    await statusBarHeight();
    const done = simulatedPhone().done.filter(([what]) => what === 'statusBarStyle');
    expect(done.map(([, how]) => (how as { style: string }).style)).toEqual(styles);
  });
});
