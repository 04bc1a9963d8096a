/*
 * Runs HomeGuard on fake timers against a simulated home, with the broker's state, the kind of
 * link and the cloud's answer set by hand. A change in the simulation reaches the app as a report
 * or, inside unheard, only when the cloud is asked. The tests let time pass, then compare isKnown
 * and trouble with the status, which stays readable after it has stopped being known.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Observable, of } from 'rxjs';
import { TestHome } from '../../../test-home';
import { simulatedPhone } from '../../platform/simulated/phone';
import { CmdService } from '../cmd/cmd.service';
import { EventBusService } from '../event/event-bus.service';
import type { NetModel } from '../model/net-status';
import { securityConfig } from '../model/security';
import { SecurityService } from '../security.service';
import { GuardState } from './guard-state';
import { HomeGuard } from './home-guard';

describe('what is known of the home’s guard', () => {
  let at: TestHome;
  let guard: HomeGuard;
  const isConnected = signal(false);
  const road = signal<NetModel>('mqtt');

  // The first tick runs the effects that put a question, so its timers exist before the clock
  // moves; the second lets effects follow what those timers changed.
  const pass = (ms = 1000) => {
    TestBed.tick();
    vi.advanceTimersByTime(ms);
    TestBed.tick();
  };
  const status = () => TestBed.inject(SecurityService).securityStatus;
  const connect = () => {
    isConnected.set(true);
    TestBed.inject(EventBusService).publish('CmdNetConnected' as never);
  };
  const cloudAnswers = () =>
    (at.cloud['getSecurityAlarmAction'] = () => at.reply(() => securityConfig(at.sim.security)));
  // This null comes at once and turns isAnswered to false, unlike a question that hangs.
  const cloudIsSilent = () => (at.cloud['getSecurityAlarmAction'] = () => of(null));
  const unheard = (happens: () => void) => {
    const ear = vi.spyOn(at.sim, 'tellEntry').mockReturnValue();
    happens();
    ear.mockRestore();
  };

  beforeEach(() => {
    vi.useFakeTimers();
    isConnected.set(false);
    road.set('mqtt');
    at = new TestHome().open();
    const cmd = TestBed.inject(CmdService);
    // The mocks read signals, so that the computed values of the guard notice a change of road; a
    // fixed return value would stay cached.
    vi.spyOn(cmd, 'isConnected').mockImplementation(() => isConnected());
    vi.spyOn(cmd, 'model').mockImplementation(() => road());
    cloudIsSilent();
    guard = TestBed.inject(HomeGuard);
    pass();
  });

  it('is only the last that was told, until the gateway is heard', () => {
    expect([guard.isKnown(), guard.trouble()]).toEqual([false, 'home.banner.no_road']);
    connect();
    pass();
    // Connecting raises heardBefore to the present count of reports, so an open road proves
    // nothing until one more report comes.
    expect(guard.isKnown()).toBe(false);
    at.sim.arm(1);
    pass();
    expect([guard.isKnown(), guard.trouble(), status()]).toEqual([true, '', 1]);
  });

  it('is asked of the cloud for as long as the gateway can’t be heard', () => {
    cloudAnswers();
    unheard(() => at.sim.arm(1));
    // Polls fall about 5, 10 and 15 s after the start, of which beforeEach has used 1 s. The steps
    // end at 7, 13 and 19 s, so each holds one poll.
    pass(6000);
    expect([guard.isKnown(), status()]).toEqual([true, 1]);
    unheard(() => at.sim.arm(0));
    pass(6000);
    expect([guard.isKnown(), status()]).toEqual([true, 0]);
    cloudIsSilent();
    pass(6000);
    expect([guard.isKnown(), status()]).toEqual([false, 0]);
  });

  it('is asked no more once the cloud has made up for what nobody reported, and then heard', () => {
    cloudAnswers();
    const questions = vi.spyOn(at.cloud, 'getSecurityAlarmAction');
    connect();
    // Only the answer to a question put 5 s or more after connecting sets isCaughtUp, which ends
    // the polling; 20 s leave room for that.
    pass(20_000);
    const asked = questions.mock.calls.length;
    pass(60_000);
    expect([guard.isKnown(), questions.mock.calls.length - asked]).toEqual([true, 0]);
    at.sim.arm(1);
    pass();
    expect([guard.isKnown(), status()]).toEqual([true, 1]);
    isConnected.set(false);
    pass(20_000);
    expect(questions.mock.calls.length).toBeGreaterThan(asked);
  });

  it('is asked of the cloud once the last gateway has left the home', () => {
    connect();
    pass();
    at.sim.arm(1);
    pass();
    cloudAnswers();
    unheard(() => at.sim.arm(0));
    for (const serial of Object.keys(at.sim.things)) delete at.sim.things[serial];
    at.updates.getThingShadowByHttp();
    pass(6000);
    expect([guard.isKnown(), status()]).toEqual([true, 0]);
  });

  it('is heard also of a cloud that answers late, or that has lost a question', () => {
    const answers: (() => void)[] = [];
    at.cloud['getSecurityAlarmAction'] = () =>
      new Observable((caller) => {
        answers.push(() => caller.next({ code: 200, body: securityConfig(at.sim.security) }));
      });
    unheard(() => at.sim.arm(1));
    pass(6000);
    // The null at the start doubles the patience to 10 s, so questions go out at about 5 and 15 s,
    // and two are open by 18 s. The first keeps its subscription, so its late answer still counts.
    pass(11_000);
    expect([answers.length > 1, guard.isKnown()]).toEqual([true, false]);
    answers[0]();
    expect([guard.isKnown(), status()]).toEqual([true, 1]);
  });

  it('hears of a siren, and of a lost gateway, while the broker is away', () => {
    cloudAnswers();
    // This report has to be heard: watch() renews nothing while no report has come.
    at.sim.arm(1);
    unheard(() => at.sim.operate(at.idOf('Siren'), { startwarning: 1 }));
    pass(6000);
    expect(at.home.getAudibleInAlarm().map(({ name }) => name)).toEqual(['Siren']);
    unheard(() => (at.sim.things[at.sim.mainGateway!].gateway!['alive'] = 0));
    pass(6000);
    expect([guard.isKnown(), guard.trouble()]).toEqual([false, 'gateway.toast_offline']);
  });

  it('is not known of a gateway that is offline, whatever the cloud remembers', () => {
    cloudAnswers();
    pass(6000);
    at.home.setGatewayInfo({ ...at.home.getGatewayInfo()!, alive: 0 });
    pass();
    expect([guard.isKnown(), guard.trouble()]).toEqual([false, 'gateway.toast_offline']);
    // On its own link it has answered already.
    road.set('wss');
    expect(guard.isKnown()).toBe(true);
  });

  it('is doubted after a sleep', async () => {
    connect();
    at.sim.arm(1);
    pass();
    expect(guard.isKnown()).toBe(true);
    // The phone's side is loaded when it is first asked.
    await vi.dynamicImportSettled();
    await vi.advanceTimersByTimeAsync(0);
    simulatedPhone().emit('pause');
    // Moves the clock without running timers, as a sleep does; 60 s exceed the 10 s of absence
    // that raise no doubt.
    vi.setSystemTime(Date.now() + 60_000);
    simulatedPhone().emit('resume');
    expect(guard.isKnown()).toBe(false);
  });

  it('belongs to one home', () => {
    at.sim.arm(1);
    pass();
    const state = TestBed.inject(GuardState);
    const { homeId } = at.sim;
    at.home.setHomeInfo({ homeId: 'other' });
    expect(state.told()).toBeUndefined();
    // The status comes back with its home, but no link is open and the cloud is silent, so it
    // isn't known to hold.
    at.home.setHomeInfo({ homeId });
    expect([state.told()?.status, guard.isKnown()]).toEqual([1, false]);
  });
});
