/*
 * Plays the cloud, the phone and the finger around LockGateComponent, and records which pages open
 * and which errors are told. Taps are published on the event bus; each request to the cloud is
 * kept as a subject that the test answers when it likes. That makes late, repeated and overlapping
 * answers possible. As timers are faked, a page opens only once a test has moved the clock on.
 */
import { signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { Subject, of } from 'rxjs';
import { newThing } from '../../../../simulator/home/new-thing';
import { TestHome } from '../../../test-home';
import { BIOMETRIC_ERRORS, BiometricsService } from '../../service/biometrics/biometrics.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { EventBusService } from '../../service/event/event-bus.service';
import { UnlockRequests } from '../../service/lock/unlock-requests';
import type { Result } from '../../service/model/result';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { LockGateComponent } from './lock-gate.component';

let at: TestHome;
let fixture: ComponentFixture<LockGateComponent>;
/**
 * Both uses of the same call land here: empty digits ask whether a password is set, four digits
 * ask whether it is right.
 */
let questions: { digits: string; reply: Subject<Result | null> }[];
let opened: unknown[];
let said: unknown[];

beforeEach(() => {
  vi.useFakeTimers();
  at = new TestHome().open();
  [questions, opened, said] = [[], [], []];
  at.cloud['checkSecondPsw'] = (digits: string) => {
    const reply = new Subject<Result | null>();
    questions.push({ digits, reply });
    return reply;
  };
  const navigator = TestBed.inject(NavigatorService);
  navigator.open = (_, param) => void opened.push(param?.['deviceId']);
  TestBed.inject(CustomToastService).showErrorToast = (code) => void said.push(code);
  fixture = TestBed.createComponent(LockGateComponent);
});
afterEach(() => {
  fixture.destroy();
  vi.useRealTimers();
});

const SET = { exist: true, enable: true };
const dialog = () => {
  fixture.detectChanges();
  return document.querySelector('[role=dialog]');
};
const press = (button: string) => dialog()!.querySelector<HTMLElement>(button)!.click();
const tapLock = (name: string, open?: () => void) => ask(at.idOf(name), open);
/**
 * With open given, the gate calls it in place of the navigator, so such a tap leaves no trace in
 * opened.
 */
const ask = (deviceId: string, open?: () => void) =>
  TestBed.inject(EventBusService).publish('lock_panel_clicked', {
    from: 'equip-card',
    data: { deviceId, path: '/device/lock' },
    open,
  });
/**
 * Answers the latest request only, then lets the 500 ms pass that lie between a yes and the open
 * page. Fields in more win over the code 200.
 */
function cloudSays(body: unknown, more: object = {}): void {
  questions.at(-1)!.reply.next({ code: 200, body, ...more });
  vi.advanceTimersByTime(500);
}
function type(digits: string): void {
  const input = dialog()!.querySelector('input')!;
  input.value = digits;
  input.dispatchEvent(new Event('input'));
  press('.dialog-body .button');
}

// Only a fresh answer that says no password exists or is enabled opens the page. An answer marked
// offline, an empty one or a failed one must not count as that, even when its body says there is
// none.
it.each<[string, unknown, object, string]>([
  ['there is none', { exist: false, enable: false }, {}, 'opens'],
  ['it is switched off', { exist: true, enable: false }, {}, 'opens'],
  ['it is set', SET, {}, 'asks'],
  ['there was none', { exist: false, enable: false }, { message: 'offline' }, 'refuses'],
  ['nothing of it', {}, {}, 'refuses'],
  ['no', { exist: false }, { code: 590 }, 'refuses'],
])('when the cloud says of the second password: %s', (_, body, more, outcome) => {
  tapLock('Front door');
  cloudSays(body, more);
  expect([opened.length > 0, !!dialog(), said.length > 0]).toEqual(
    ['opens', 'asks', 'refuses'].map((each) => each === outcome),
  );
});

// While the cloud gives null, the gate asks again every 500 ms for 3000 ms. A network back after
// 1000 ms is met by the third try; one that needs 5000 ms is too late, so the error is told and no
// request is left to answer.
it.each([
  [1000, 1, []],
  [5000, 0, ['network_error']],
])('when the phone finds its network %d ms after a ring', (ms, pages, words) => {
  const ring = vi.fn();
  const answer = at.cloud['checkSecondPsw'];
  const wakesAt = Date.now() + ms;
  at.cloud['checkSecondPsw'] = (...digits) => (Date.now() < wakesAt ? of(null) : answer(...digits));
  tapLock('Garage door', ring);
  vi.advanceTimersByTime(ms + 1000);
  questions.at(-1)?.reply.next({ code: 200, body: { exist: false } });
  vi.advanceTimersByTime(500);
  expect([ring.mock.calls.length, said]).toEqual([pages, words]);
});

it('opens for the right password only, and only what it names', () => {
  tapLock('Front door');
  cloudSays(SET);
  expect(dialog()!.textContent).toContain('Front door');
  type('1357');
  cloudSays({ correct: false });
  expect([opened, !!dialog()]).toEqual([[], true]);

  // The garage's bell rings while the password for the front door is being typed.
  const liveView = vi.fn();
  // A question is open, so this ring is put in the queue and must neither replace the lock asked
  // about nor clear the digits.
  tapLock('Garage door', liveView);
  type('2468');
  expect(questions.at(-1)!.digits).toBe('2468');
  cloudSays({ correct: true });
  expect([opened, liveView.mock.calls]).toEqual([[at.idOf('Front door')], []]);
  // Opening the first page ended its question and put the garage's, so this answers a new request,
  // and the front door's password does not count for it.
  cloudSays(SET);
  expect(dialog()!.textContent).toContain('Garage door');
  expect(liveView).not.toHaveBeenCalled();
});

it('opens the second door that rings once the visitor at the first has his answer', () => {
  for (const door of ['A', 'B']) at.sim.addThing(door, newThing(door, 'Lock_K591'));
  at.updates.getThingShadowByHttp();
  TestBed.inject(NavigatorService).leadsTo = (_, param) => param?.['deviceId'] === opened.at(-1);
  const visitors = TestBed.inject(UnlockRequests);
  TestBed.inject(EventBusService).publish('remote_unlock_event', { iotId: 'iot-A', seconds: 30 });
  for (const door of ['A', 'B']) ask(door);
  cloudSays({ exist: false });
  // The gate looks again each second whether the first visitor is still waiting; after five looks
  // the second door has still sent no request.
  vi.advanceTimersByTime(5000);
  expect([opened, questions.length]).toEqual([['A'], 1]);
  visitors.end('iot-A');
  vi.advanceTimersByTime(1000);
  cloudSays({ exist: false });
  expect(opened).toEqual(['A', 'B']);
});

it('asks once for a ring that comes by two roads', () => {
  const liveView = vi.fn();
  for (let road = 0; road < 2; road++) tapLock('Garage door', liveView);
  cloudSays({ exist: false });
  expect([questions.length, liveView.mock.calls.length]).toEqual([1, 1]);
});

// Each way drops the running check: closing and a change of home end the whole question, while
// typing cancels the check alone. The single digit is too short to be sent, so the late yes still
// goes to the request for 2468.
it.each([
  ['closed', () => press('.dialog-header button')],
  ['another password is typed', () => type('1')],
  ['the home changes', () => TestBed.inject(EventBusService).publish('home_changed')],
])('opens nothing by a late yes: %s', (_, interrupt) => {
  tapLock('Front door');
  cloudSays(SET);
  type('2468');
  interrupt();
  cloudSays({ correct: true });
  expect(opened).toEqual([]);
});

it('opens nothing by a yes that had to wait until its question was closed', () => {
  tapLock('Front door');
  // Answered directly, not through cloudSays, as the hold has to be in place before the 500 ms are
  // over.
  questions[0].reply.next({ code: 200, body: { exist: false } });
  const isHolding = signal(true);
  TestBed.inject(CustomToastService).isHolding = isHolding;
  vi.advanceTimersByTime(500);
  TestBed.inject(EventBusService).publish('home_changed');
  isHolding.set(false);
  TestBed.tick();
  expect(opened).toEqual([]);
});

it('lets the phone’s back button end a question that the cloud is slow to answer', () => {
  tapLock('Front door');
  // Runs the handler at once, as if no other had a higher priority.
  const register = (priority: number, handler: () => void) => priority > 0 && handler();
  document.dispatchEvent(new CustomEvent('ionBackButton', { detail: { register } }));
  cloudSays({ exist: false });
  expect(opened).toEqual([]);
});

// Cancelling ends the question; an error without a reason of its own falls back to the four
// digits.
it.each([
  ['cancelled', false],
  ['other', true],
] as const)('after the check of the finger has ended with "%s"', (error, isAsked) => {
  const biometrics = TestBed.inject(BiometricsService);
  biometrics.isBiometricsAvailable = (tell) => tell(true);
  biometrics.isFingerprintEnabled = () => true;
  biometrics.startVerify = (_, fail) => fail({ code: BIOMETRIC_ERRORS[error], message: '' });
  tapLock('Front door');
  cloudSays(SET);
  expect([opened, !!dialog()]).toEqual([[], isAsked]);
});

it('opens no lock by a finger that was asked for at another', () => {
  const known: (() => void)[] = [];
  const biometrics = TestBed.inject(BiometricsService);
  biometrics.isBiometricsAvailable = (tell) => tell(true);
  biometrics.isFingerprintEnabled = () => true;
  biometrics.startVerify = (success) => void known.push(success);
  tapLock('Front door');
  cloudSays(SET);
  TestBed.inject(EventBusService).publish('home_changed');
  tapLock('Garage door');
  cloudSays(SET);
  // The first check succeeds after its question was closed, while the garage's is open. Were
  // closed not looked at, this finger would open the garage.
  known[0]();
  vi.advanceTimersByTime(1000);
  expect([known.length, opened]).toEqual([2, []]);
});
