/*
 * Drives `ControlService` together with the real `ConfirmCommandService` and event bus on a fake
 * clock; the toast and the look at the home are replaced by stubs. `device` makes a control over a
 * signal that stands for the home's value, and `play` runs a script of steps against it, reading
 * the control after each. What was sent, what the user was told and whether a road exists are
 * shared variables that `beforeEach` resets before a control is made.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CustomToastService } from '../custom-toast.service';
import { EventBusService } from '../event/event-bus.service';
import { GlobalUpdateService } from '../global-update.service';
import { MessageService } from '../helper/message.service';
import { type ControlOptions, ControlService } from './control.service';

describe('a value that the finger sets', () => {
  let said: unknown[];
  let sent: number[];
  let hasRoad: boolean;
  // Looked up at each call through a wrapper, so a test can replace it after the providers are
  // set.
  let lookAtHome: (done: () => void) => void;

  function device(options: Partial<ControlOptions<number>> = {}) {
    const told = signal(20);
    const control = TestBed.inject(ControlService).create({
      told,
      deviceId: () => 'd1',
      // `push` returns the new length, so the result is that of `hasRoad`; a value counts as sent
      // here even when no road took it.
      send: (value) => sent.push(value) > 0 && hasRoad,
      ...options,
    });
    // The value must change before the message goes out, because the control compares `told()` at
    // the moment the message arrives.
    const report = (value: number) => {
      told.set(value);
      const device = { id: 'd1', type: 'Light_1gang' } as const;
      TestBed.inject(MessageService).sendMessage({
        source: 'app',
        action: 'update_device',
        device,
      });
    };
    return { control, report };
  }

  /** "set 21, 500 ms, report 21, refuse d1": what is shown after each step. */
  function play(steps: string, options?: Partial<ControlOptions<number>>): string {
    const { control, report } = device(options);
    const shown = steps.split(', ').map((step) => {
      const [verb, what] = step.split(' ');
      if (verb === 'set') control.set(Number(what));
      else if (verb === 'report') report(Number(what));
      else if (verb === 'refuse') refuse(what);
      else vi.advanceTimersByTime(Number(verb));
      return control();
    });
    // Runs after the values were read, so waits still open can add their words to `said` without
    // altering what is returned.
    vi.runAllTimers();
    return shown.join(' ');
  }

  const refuse = (id?: string) =>
    TestBed.inject(EventBusService).publish('device/ctrl/rsp', { data: { error: 1, id } });

  beforeEach(() => {
    vi.useFakeTimers();
    [said, sent, hasRoad] = [[], [], true];
    const showErrorToast = (code: unknown) => said.push(code);
    // Ends the look at once by default, so an unanswered tap fails at exactly 5000 ms rather than
    // up to 4 s later.
    lookAtHome = (done) => done();
    const updates = { lookAtHome: (done: () => void) => lookAtHome(done) };
    TestBed.configureTestingModule({
      providers: [
        { provide: CustomToastService, useValue: { showErrorToast } },
        { provide: GlobalUpdateService, useValue: updates },
      ],
    });
  });

  // Each row holds a name, the steps, the values shown and the number of error words. For "set 21,
  // set 20, report 21, report 20, report 25" the open orders go from [21, 20] to [20] to none, and
  // only then does 25 show. A report of 32 after "set 33" matches no order, so it counts as the
  // device's own way: the wait runs out, but no word follows.
  it.each([
    ['is confirmed, and follows the device again', 'set 21, report 21, report 25', '21 21 25', 0],
    ['springs back when nothing comes', 'set 21, 4999 ms, 1 ms', '21 21 20', 1],
    ['springs back at its own refusal', 'set 21, refuse d2, refuse, refuse d1', '21 21 21 20', 1],
    [
      'outlasts the echo of an earlier tap',
      'set 21, set 20, report 21, report 20, report 25',
      '21 20 20 20 25',
      0,
    ],
    [
      'goes back to the last tap that came through',
      'set 21, set 22, report 21, 5000 ms',
      '21 22 22 21',
      1,
    ],
    ['waits anew for each tap', 'set 21, 4000 ms, set 22, 4000 ms, report 22', '21 21 22 22 22', 0],
    ['lets the device round', 'set 33, report 32, 5000 ms', '33 33 32', 0],
    ['doubts two taps that cancel out in silence', 'set 21, set 20, 5000 ms', '21 20 20', 1],
    ['takes one report for both', 'set 21, set 20, report 20, 5000 ms', '21 20 20 20', 0],
    ['needs no report of what is so already', 'set 20, 5000 ms', '20 20', 0],
  ])('%s', (_, steps, shown, words) => {
    expect([play(steps), said]).toEqual([shown, Array(words).fill('control_failed')]);
  });

  // The first answer reports 21 before calling `done`, which then finds the wait closed. The
  // second never calls it, so the 4 s limit on the look ends the wait.
  it.each([
    ['has done it', (report: () => void, done: () => void) => (report(), done()), 21, 0],
    ['can’t tell, either', () => undefined, 20, 1],
  ])('asks once after a silence, and the cloud %s', (_, answer, shown, words) => {
    const { control, report } = device();
    const look = (lookAtHome = vi.fn((done) => answer(() => report(21), done)));
    control.set(21);
    vi.advanceTimersByTime(4999);
    expect(look).not.toHaveBeenCalled();
    vi.runAllTimers();
    expect([control(), said.length, look.mock.calls.length]).toEqual([shown, words, 1]);
  });

  it('sends one command for a burst of taps, whatever is reported meanwhile', () => {
    const done = vi.fn();
    // The second tap restarts the 500 ms, so 22 leaves at 999 ms. The report of 19 comes before
    // that and becomes the value the order is compared with.
    const steps = 'set 21, 499 ms, set 22, report 19, 500 ms, report 22';
    expect(play(steps, { gatherMs: 500, done })).toBe('21 21 22 22 22 22');
    expect([sent, said, done.mock.calls]).toEqual([[22], [], [[22]]]);
  });

  it('holds against what follows its confirmation, but not against a failure', () => {
    // The hold counts from the tap, not from the confirmation: 25 stays hidden until the 2000 ms
    // are over.
    expect(play('set 21, report 21, report 25, 2000 ms', { holdMs: 2000 })).toBe('21 21 21 25');
    expect(play('set 21, 5000 ms', { holdMs: 10_000 })).toBe('21 20');
  });

  it('stays as it is when it may not be set, or no road leads to the device', () => {
    expect([play('set 21', { allowed: () => false }), sent, said]).toEqual(['20', [], []]);
    // Nothing publishes `no_road` here, so the command fails at once with 2014 instead of waiting,
    // and the failure ends the hold as well.
    hasRoad = false;
    expect([play('set 21', { holdMs: 2000 }), said]).toEqual(['20', [2014]]);
  });

  it('shows that it waits for the road, and sends only the last tap', () => {
    hasRoad = false;
    const bus = TestBed.inject(EventBusService);
    // `deliver` listens for `no_road` only while `send` runs, so it must be published from inside;
    // `true` means that the road is being opened.
    const send = (value: number) => {
      if (hasRoad) return sent.push(value) > 0;
      bus.publish('no_road', true);
      return false;
    };
    const { control, report } = device({ send });
    control.set(21);
    control.set(22);
    report(23);
    expect([control(), control.isQueued()]).toEqual([22, true]);
    // Stays below the 3 s for which a command waits for the road.
    vi.advanceTimersByTime(2_400);
    hasRoad = true;
    bus.publish('CmdNetConnected', { status: 1 });
    expect([control(), control.isQueued(), sent]).toEqual([22, false, [22]]);
    report(22);
    report(25);
    expect([control(), said]).toEqual([25, []]);
  });

  it('keeps an order for each control until the road is open, and gathers nothing through a sleep', () => {
    const bus = TestBed.inject(EventBusService);
    const orders: string[] = [];
    hasRoad = false;
    const order = (control: string, name: string) =>
      TestBed.inject(ControlService).send({
        control,
        send: () => {
          if (hasRoad) orders.push(name);
          else bus.publish('no_road', true);
          return hasRoad;
        },
      });
    order('siren', 'silence');
    order('light', 'reading');
    // Takes the place of "reading", which has the same control; "silence" has another key and
    // keeps its turn.
    order('light', 'film');
    hasRoad = true;
    bus.publish('CmdNetConnected', { status: 1 });
    expect(orders).toEqual(['silence', 'film']);

    device({ gatherMs: 500 }).control.set(21);
    // Moves the clock without firing timers, as a sleep does. When the gathering ends, the tap is
    // older than 5 s, so it fails with 2014 although there is a road.
    vi.setSystemTime(Date.now() + 600_000);
    vi.runAllTimers();
    expect([sent, said]).toEqual([[], [2014]]);
  });

  // With a road, taps at 0 to 4 s fail at 5 to 9 s. Only the first failure speaks: the other taps
  // were made before that word and fail within 5 s of it. Without a road each tap fails at once,
  // and the 3 s of the notice cover the row.
  it.each([
    [false, 500, 2014],
    [true, 1000, 'control_failed'],
  ])('says why once for a row of taps, and again for the next (road: %s)', (road, pause, word) => {
    hasRoad = road;
    for (const words of [[word], [word, word]]) {
      for (let tap = 0; tap < 5; tap++) {
        device().control.set(21);
        vi.advanceTimersByTime(pause);
      }
      vi.advanceTimersByTime(10_000);
      expect(said).toEqual(words);
    }
  });

  it('shows in all its places what was set in one, until the device has answered', () => {
    const place = () => device({ switch: () => 'd1 on' });
    const [card, panel, other] = [place(), place(), device()];
    const shown = () => [card, panel, other].map(({ control }) => control());
    card.control.set(1);
    expect(shown()).toEqual([1, 1, 20]);
    // Ends only the panel's own hold. The shared entry belongs to the card and stays until the
    // panel's `set` makes the card give way.
    panel.control.hold(0);
    panel.control.set(0);
    expect(shown()).toEqual([0, 0, 20]);
    vi.runAllTimers();
    expect(shown()).toEqual([20, 20, 20]);
  });

  it('sends only the last of what was set in several places while the road was opening', () => {
    hasRoad = false;
    const bus = TestBed.inject(EventBusService);
    const place = () =>
      device({
        switch: () => 'd1 on',
        send: (value) => (hasRoad ? sent.push(value) > 0 : (bus.publish('no_road', true), false)),
      });
    const [card, panel] = [place(), place()];
    card.control.set(1);
    // Makes the card give up its queued wait, so only the panel still listens when the road opens.
    panel.control.set(0);
    hasRoad = true;
    bus.publish('CmdNetConnected', { status: 1 });
    expect([sent, card.control(), panel.control()]).toEqual([[0], 0, 0]);
  });

  // The second tap was made at 1 s, before the word at 5 s, but fails at 31 s. That is beyond the
  // 5 s for which a row stays silent.
  it('says why also for a slow device, when the word about another is long gone', () => {
    device().control.set(21);
    vi.advanceTimersByTime(1_000);
    device({ patienceMs: 30_000 }).control.set(21);
    vi.runAllTimers();
    expect(said).toEqual(['control_failed', 'control_failed']);
  });

  // One tap is already sent and one still gathers. Both waits hang on the same visit, which the
  // event closes, so 22 never leaves and neither tap brings a word.
  it.each(['signed_out', 'home_changed'] as const)('ends with “%s”', (event) => {
    device().control.set(21);
    device({ gatherMs: 500 }).control.set(22);
    TestBed.inject(EventBusService).publish(event);
    vi.runAllTimers();
    expect([sent, said]).toEqual([[21], []]);
  });
});
