/*
 * Runs the lock pages against a simulated home, cloud and phone, with fake timers in place of
 * waiting. The shared setup collects what the user is told in one list and counts the steps back,
 * so most tests drive a page by its own methods, let a lock or the cloud answer, move the clock
 * and compare that list. The groups cover unlocking from afar, a visitor's ring, the work mode,
 * the history and the live view. The order of steps within a test matters, because many cases
 * differ only in which answer comes first.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { Subject, of } from 'rxjs';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { simulatedPhone } from '../../../platform/simulated/phone';
import { tuya } from '../../../platform/tuya';
import { BiometricsService } from '../../../service/biometrics/biometrics.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { GlobalService } from '../../../service/helper/global.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import { UnlockRequests } from '../../../service/lock/unlock-requests';
import type { Result } from '../../../service/model/result';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { WebrtcService } from '../../../service/webrtc.service';
import type { DevicePage } from '../../share/device-page';
import { LockEventHistoryComponent } from '../lock-event-history/lock-event-history.component';
import type { SignallingMessage } from '../lock-video/lock-call';
import { LockVideoComponent } from '../lock-video/lock-video.component';
import { LockWorkModeComponent } from '../lock-work-mode/lock-work-mode.component';
import { LockComponent } from './lock.component';

let at: TestHome;
/**
 * Codes of toasts and headers of alerts in the order shown, so a test can prove both that a
 * message came and that no second one followed.
 */
let said: unknown[];
let left: number;

// The plug-in's simulated side loads with its first call.
beforeAll(() => tuya.getLockInfo({ iotId: 'any' }));
beforeEach(() => {
  // Set before the home and the pages exist, so that the timers they start and the times they read
  // belong to the fake clock.
  vi.useFakeTimers();
  TestBed.configureTestingModule({ providers: [{ provide: ModalController, useValue: {} }] });
  at = new TestHome().open();
  said = [];
  left = 0;
  const toast = TestBed.inject(CustomToastService);
  toast.showErrorToast = toast.showSuccessMessageToast = (code) => void said.push(code);
  // The stub presses no button, so whatever an alert asks stays unanswered unless a test puts its
  // own stub in place.
  toast.showAlertDialog = (header) => void said.push(header);
  TestBed.inject(NavigatorService).pop = () => void left++;
  TestBed.inject(DiscoverHelperService).isOffline = () => false;
});
afterEach(() => {
  // The simulated phone outlives a single test, so faults of locks and a cut connection must be
  // put back here or they would leak into the next one.
  simulatedPhone().change({ tuyaLocks: {}, connection: 'wifi' });
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Enters the page by hand after its first change detection. Most pages start their work in
 * ionViewWillEnter, so creating the component alone would leave it idle.
 */
function open<T extends DevicePage>(type: Type<T>, name: string): T {
  const fixture = createPage(type, { deviceId: at.idOf(name) });
  fixture.detectChanges();
  fixture.componentInstance.ionViewWillEnter();
  return fixture.componentInstance;
}

/**
 * Publishes a lock's message as the bus delivers it: the short topic picks the subscribers, while
 * the full topic inside the data names the lock. With another name, the same message comes from a
 * different lock.
 */
function answer(name: string, topic: `${string}/${string}`, data: object): void {
  const event = { gatewayType: 'lock', data: { ...data, topic: `lock/${at.idOf(name)}/${topic}` } };
  TestBed.inject(EventBusService).publish(topic, event);
}

it.each([
  [
    'offers to delete a lock that has left its platform',
    '',
    ['security.mobile_alarm.no_contact_title'],
  ],
  ['keeps one that another phone has added anew', 'new', []],
])('%s', async (_, iotId, words) => {
  const name = 'Guest room door';
  const { id, iotId: before = '' } = at.device(name)!;
  simulatedPhone().change({ tuyaLocks: { [before]: { fault: 'unbound' } } });
  TestBed.inject(GlobalService).setNetworkAvailable(true);
  await vi.advanceTimersByTimeAsync(10_000);
  // The fault was set for the earlier number, so under the new one the simulated platform knows of
  // no fault and the lock is not taken for lost.
  if (iotId) at.sim.things[id].lock!['iotId'] = iotId;
  const panel = open(LockComponent, name);
  await vi.advanceTimersByTimeAsync(1000);
  // Plain 'locked' instead of 'locked_remote' shows that this lock doesn't count as one that opens
  // at a tap.
  expect([said, panel.doorStatus()]).toEqual([words, iotId ? 'locked' : 'door_unknown']);
});

describe('unlocking from afar', () => {
  let cloud: Subject<Result | null>;
  let panel: LockComponent;
  const accept = () => cloud.next({ code: 200, body: undefined });
  const lockSays = (error: number, name = 'Garden gate') =>
    answer(name, 'app/remote/ctrl/rsp', { error });

  beforeEach(() => {
    // Every request gets a subject of its own, and the variable holds the latest. In the case with
    // a second try, the second accept therefore answers the second request.
    at.cloud['remoteUnlock'] = () => (cloud = new Subject());
    // The finger is accepted at once, so the command is already on its way when a case begins its
    // steps.
    TestBed.inject(BiometricsService).startVerify = (success) => success();
    panel = open(LockComponent, 'Garden gate');
    panel.onUnlockConfirmed();
  });

  // Each row lists steps and then everything the user may be told. A refusal by the cloud is shown
  // with its code, but a null leaves the door's state open, so the lock can still settle it. A
  // lock that opens just after the 15 seconds adds a second message; after 50 seconds its answer
  // is no longer tied to the request.
  it.each<[string, (() => void)[], unknown[]]>([
    ['the lock opens', [accept, () => lockSays(0)], []],
    ['the lock is quicker than the cloud', [() => lockSays(0), accept], []],
    ['the lock refuses', [accept, () => lockSays(773)], ['remote_unlock_fail']],
    [
      'only another lock answers',
      [accept, () => lockSays(0, 'Front door')],
      ['remote_unlock_unanswered'],
    ],
    [
      'the lock opens after its time',
      [accept, () => vi.advanceTimersByTime(15_000), () => lockSays(0)],
      ['remote_unlock_unanswered', 'remote_unlock'],
    ],
    [
      'somebody else opens the door after that',
      [accept, () => vi.advanceTimersByTime(50_000), () => lockSays(0)],
      ['remote_unlock_unanswered'],
    ],
    ['the cloud refuses', [() => cloud.next({ code: 403, body: undefined })], [403]],
    ['the cloud is silent', [() => cloud.next(null)], ['remote_unlock_unanswered']],
    ['only the cloud’s answer is lost', [() => cloud.next(null), () => lockSays(0)], []],
    [
      'the lock’s answer is lost, but its door opens',
      [accept, () => at.sim.change(at.idOf('Garden gate'), { doorState: 0 })],
      [],
    ],
    [
      'the phone is in flight mode by now',
      [() => simulatedPhone().change({ connection: 'none' }), () => panel.onUnlockConfirmed()],
      ['network_error'],
    ],
    ['the panel is left', [accept, () => panel.ionViewWillLeave()], []],
    [
      'a second try opens',
      [accept, () => panel.onUnlockConfirmed(), accept, () => lockSays(0)],
      [],
    ],
  ])('%s', (_, steps, words) => {
    for (const step of steps) step();
    // As long as the panel waits for the lock, so an overdue complaint has time to appear, and the
    // rows with an empty list prove that none does.
    vi.advanceTimersByTime(15_000);
    expect(said).toEqual(words);
  });
});

describe('a lock that asks to be opened', () => {
  const NAME = 'Guest room door';
  let panel: LockComponent;
  let verify: () => void;
  // Counts the commands that really reached the simulated lock, apart from what the page shows.
  const sent = () => simulatedPhone().done.filter(([what]) => what === 'remoteLock').length;

  beforeEach(() => {
    simulatedPhone().done.length = 0;
    TestBed.inject(GlobalService).setNetworkAvailable(true);
    // Keeps the callback instead of calling it, so a test decides when the finger is recognised,
    // or that it never is.
    TestBed.inject(BiometricsService).startVerify = (success) => (verify = success);
    panel = open(LockComponent, NAME);
    const { iotId = '' } = at.device(NAME)!;
    // The ring stays open for 20 seconds, and the times in the tests below are measured against
    // that.
    TestBed.inject(EventBusService).publish('remote_unlock_event', { iotId, seconds: 20 });
  });

  it('is asked about on the way to its panel, until it has its answer', () => {
    // Leaving closes the question on the page but not the request, which is kept outside it. After
    // 5 of 20 seconds a new panel must ask again; only the refusal ends the request, so the third
    // panel stays quiet.
    panel.ionViewWillLeave();
    vi.advanceTimersByTime(5000);
    panel = open(LockComponent, NAME);
    expect(panel.isAsking()).toBe(true);
    panel.onUnlockCancelled();
    panel = open(LockComponent, NAME);
    expect(panel.isAsking()).toBe(false);
  });

  // The number counts single steps back. Only the room's own address leads to the home instead; an
  // address that merely starts like the home's, as in the second row, must not.
  it.each([
    ['/scene/detail;id=1', 1],
    ['/myHome/subHome/add-password-success', 1],
    ['welcome', 1],
    ['/myHome/room_detail', 0],
  ])('leads back to %s, from where the ring had called the user', (from, pages) => {
    TestBed.inject(NavigatorService).navigateBack = () => undefined;
    const fixture = createPage(LockComponent, { deviceId: at.idOf(NAME), from });
    fixture.componentInstance.onBack();
    expect(left).toBe(pages);
  });

  // Confirming alone doesn't end the request, since the finger may still fail to come. It is over
  // only once the command has gone out after the check.
  it('waits for the finger as for an answer', async () => {
    const requests = TestBed.inject(UnlockRequests);
    const { iotId = '' } = at.device(NAME)!;
    panel.onUnlockConfirmed();
    expect(requests.openUntil(iotId)).toBeGreaterThan(0);
    verify();
    await vi.advanceTimersByTimeAsync(0);
    expect(requests.openUntil(iotId)).toBe(0);
  });

  it('is asked about again when it has rung once more and the answer fails', () => {
    const { iotId = '' } = at.device(NAME)!;
    simulatedPhone().change({ tuyaLocks: { [iotId]: { fault: 'silent' } } });
    panel.onUnlockConfirmed();
    verify();
    vi.advanceTimersByTime(10_000);
    // This second ring comes while the first answer is still being waited for, so the page can't
    // ask yet. At 15 seconds the wait ends without an answer, and the effect on isBusy brings the
    // question back.
    TestBed.inject(EventBusService).publish('remote_unlock_event', { iotId, seconds: 20 });
    // Effects run only when Angular ticks, which the fake timers alone don't cause.
    TestBed.tick();
    expect(panel.isAsking()).toBe(false);
    vi.advanceTimersByTime(5000);
    TestBed.tick();
    expect([panel.isAsking(), said]).toEqual([true, ['remote_unlock_unanswered']]);
    // The silent lock has let him in after all.
    TestBed.inject(UnlockRequests).end(iotId);
    vi.advanceTimersByTime(1000);
    // The request ended before its time, so the question closes without a message, and the single
    // entry is still the one about the silent lock.
    expect([panel.isAsking(), said.length]).toEqual([false, 1]);
  });

  it('is asked about only as long as it waits', () => {
    vi.advanceTimersByTime(19_000);
    expect(panel.isAsking()).toBe(true);
    vi.advanceTimersByTime(1000);
    expect([panel.isAsking(), said]).toEqual([false, ['remote_unlock_late']]);
  });

  // Measured against the 20 seconds of the ring: a finger at 15 still sends the command, one at 21
  // sends none. The question is closed by then, so the message comes from the unlocking and not
  // from the panel's own check.
  it.each([
    [15_000, 1, []],
    [21_000, 0, ['remote_unlock_late']],
  ])('and a finger is known after %d ms', async (ms, commands, words) => {
    panel.onUnlockConfirmed();
    vi.advanceTimersByTime(ms);
    verify();
    await vi.advanceTimersByTimeAsync(0);
    expect([sent(), said]).toEqual([commands, words]);
  });

  // Covers both places that must look at the clock: the open question on its next tick, and the
  // confirmed one when the finger is finally given.
  it.each([
    ['open', () => undefined],
    ['answered', () => panel.onUnlockConfirmed()],
  ])('waits for nobody whose phone has slept, with the question %s', async (_, answer) => {
    answer();
    // No timer has run meanwhile.
    vi.setSystemTime(Date.now() + 60_000);
    if (panel.isAsking()) vi.advanceTimersByTime(1000);
    else verify();
    await vi.advanceTimersByTimeAsync(0);
    expect([panel.isAsking(), sent(), said]).toEqual([false, 0, ['remote_unlock_late']]);
  });
});

describe('the work mode', () => {
  let page: LockWorkModeComponent;
  const report = (name: string, change: object) => {
    // Changes the lock's record in the simulated home, then gives the report half a second to
    // reach the page.
    at.sim.change(at.idOf(name), change);
    vi.advanceTimersByTime(500);
  };

  beforeEach(() => {
    // The command is taken without any effect, so only the reports that a test sends can confirm
    // the mode.
    TestBed.inject(CmdApiService).deviceConfig = () => true;
    page = open(LockWorkModeComponent, 'Veranda door');
  });

  // Only the first row confirms. A report of 0 contradicts the request, while one about the
  // battery or from another lock says nothing of it and lets the time run out; the user sees the
  // same code in all three.
  it.each([
    ['Veranda door', { security: 1 }, 'change', true],
    ['Veranda door', { security: 0 }, 2009, false],
    ['Veranda door', { battery: 50 }, 2009, false],
    ['Front door', { security: 1 }, 2009, false],
  ])('after %s reports %j says %s', (name, change, word, isOn) => {
    page.security.set(true);
    // Before any report the page already shows the wanted mode, while the lock's own word is still
    // off.
    expect([page.security(), page.isOn('security')]).toEqual([true, false]);
    report(name, change);
    vi.advanceTimersByTime(20_000);
    expect([said, page.security()]).toEqual([[word], isOn]);
  });

  // Only a password that is still valid leads to the warning. Nobody confirms it here, so the mode
  // isn't even marked as asked; with the expired one the command goes out at once.
  it.each([
    ['2999-01-01 00:00:00', ['errors.temp_password_useless_tip'], false],
    ['2001-01-01 00:00:00', [], true],
  ])('with a temporary password until %s warns %j', (end_time, words, isAsked) => {
    at.cloud['getTemporaryPasswordList'] = () => at.reply(() => [{ end_time }]);
    page.doubleCheck.set(true);
    expect([said, page.doubleCheck()]).toEqual([words, isAsked]);
  });
});

describe('the history', () => {
  const page = (userName: string, lastEvaluatedKey?: object): Result => ({
    code: 200,
    body: JSON.stringify({ payload: [{ eventType: '2', userName }], lastEvaluatedKey }),
  });

  it('asks for a failed page again, and drops the answer for another day', () => {
    const late = new Subject<Result>();
    const replies = [of(page('a', { at: 1 })), of(null), late, of(page('c'))];
    const keys: unknown[] = [];
    // The push returns the new length, so the first call takes reply 0, the second reply 1, and
    // each call's key is noted on the way.
    at.cloud['getLockLogList'] = (...args) => replies[keys.push(args[6]) - 1];
    const history = open(LockEventHistoryComponent, 'Front door');
    history.loadMore();
    expect([history.state(), history.historys().length]).toEqual(['failed', 1]);

    history.loadMore();
    // The day changes while the repeated page is still on its way, so its answer 'b' belongs to
    // the old day and must not be added.
    history.onDateChange('2020-05-20');
    late.next(page('b'));
    // The failed page is asked for again with the same key, the URI-encoded JSON of the last one,
    // and the new day starts without a key.
    expect(keys).toEqual(['', '%7B%22at%22:1%7D', '%7B%22at%22:1%7D', '']);
    expect(history.historys().map(({ content }) => content[0])).toEqual(['c']);
    // The last page came without a key for the next, so there is nothing more to load.
    expect(history.state()).toBe('ended');
  });
});

it('puts what a lock has noticed meanwhile before what was read of its history', () => {
  // The minute serves as the user's name too, so the joined names show which entries are kept and
  // in which order.
  const page = (...minutes: number[]) => {
    const payload = minutes.map((minute) => ({
      eventType: '2',
      userName: minute,
      historyTime: `2026-05-16 08:0${minute}:00`,
    }));
    return of({ code: 200, body: JSON.stringify({ payload, lastEvaluatedKey: { at: 1 } }) });
  };
  // The first two pages fill the list with 5432. The next, 7 6 5, overlaps at 5, so only 7 and 6
  // go in front. A failed reading keeps the list and marks it old. The last, 9 8, doesn't touch 7,
  // so entries between them could be missing, and the list starts anew.
  const replies = [page(5, 4), page(3, 2), page(7, 6, 5), of(null), page(9, 8)];
  at.cloud['getLockLogList'] = () => replies.shift()!;
  const history = open(LockEventHistoryComponent, 'Front door');
  history.loadMore();
  const after = () => {
    TestBed.inject(HomeKnowledge).reload();
    return (
      history
        .historys()
        .map(({ content }) => content[0])
        .join('') + (history.isOld() ? ', old' : '')
    );
  };
  // The calls run from left to right and each uses up one reply, so their order is part of the
  // test.
  expect([after(), after(), after()]).toEqual(['765432', '765432, old', '98']);
});

describe('the live view', () => {
  let connections: FakeConnection[];
  let sent: SignallingMessage[];
  let keeps: number;
  let microphones: { enabled: boolean; stop: ReturnType<typeof vi.fn> }[];
  let view: LockVideoComponent;

  // Stands in for the browser's connection and only notes what the page does with it. It begins as
  // if the offer had been set, so an answer can be accepted at any moment.
  class FakeConnection extends EventTarget {
    signalingState = 'have-local-offer';
    iceConnectionState = 'new';
    localDescription = {};
    remoteDescription?: unknown;
    candidates: unknown[] = [];
    lines: string[] = [];
    addTransceiver = (kind: string) => {
      // A connection is listed with its first media line, so the list counts calls that were
      // really set up.
      if (!this.lines.length) connections.push(this);
      this.lines.push(kind);
      return { sender: { replaceTrack: async () => undefined } };
    };
    addTrack = () => ({});
    createOffer = async () => undefined;
    setLocalDescription = async () => undefined;
    setRemoteDescription = async (it: unknown) => (this.remoteDescription = it);
    addIceCandidate = async (it: unknown) => this.candidates.push(it);
    close = () => (this.signalingState = 'closed');

    /**
     * The state is set before the event goes out, because a listener reads it from the connection
     * and not from the event.
     */
    become(state: string): void {
      this.iceConnectionState = state;
      this.dispatchEvent(new Event('iceconnectionstatechange'));
    }
  }

  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  // Packs the content as base64 of JSON. The call's number tells answers to the present call from
  // late ones to an earlier call.
  const lockSays = (messageType: string, content: string, call: unknown, name = 'Garden gate') =>
    answer(name, 'setting/webrtc/cfg/rsp', {
      messageType,
      messagePayload: btoa(JSON.stringify(content)),
      correlationId: call,
    });

  beforeEach(async () => {
    simulatedPhone().kind = 'web';
    [connections, sent, microphones, keeps] = [[], [], [], 0];
    const streamOf = (tracks: unknown[]) => ({
      getTracks: () => tracks,
      getAudioTracks: () => tracks,
    });
    const getUserMedia = async () => {
      // Starts switched on, so a test that finds it off knows that the page has silenced it.
      microphones.push({ enabled: true, stop: vi.fn() });
      return streamOf(microphones.slice(-1));
    };
    Object.assign(navigator, { mediaDevices: { getUserMedia } });
    vi.stubGlobal('RTCPeerConnection', FakeConnection);
    // A plain function, since an arrow function can't be called with new; the object it returns
    // takes the place of the new instance.
    vi.stubGlobal('MediaStream', function () {
      return streamOf([]);
    });
    TestBed.inject(WebrtcService).iceSetup = async () => ({
      iceServers: [],
      iceServerConfig: { IceServerList: [] },
    });
    const api = TestBed.inject(CmdApiService);
    api.webRtcSendMessage = (_, message) => !!sent.push(message);
    // Counts the settings sent to the lock, which in the live view are the ones that keep it
    // awake.
    api.deviceConfig = () => !!++keeps;
    view = open(LockVideoComponent, 'Garden gate');
    // Lets the chain of promises finish, so the offer is out before a test begins.
    await pass(0);
  });
  // The property was set on navigator directly, so undoing the stubbed globals would not remove
  // it.
  afterEach(() => Reflect.deleteProperty(navigator, 'mediaDevices'));

  it('offers with a silent microphone, and passes on only what leads through the internet', () => {
    // Of the three candidates only the relay is sent; the host address and the one over TCP are
    // held back.
    for (const candidate of ['1 udp typ host', '2 tcp typ srflx', '3 udp typ relay']) {
      connections[0].dispatchEvent(
        Object.assign(new Event('icecandidate'), { candidate: { candidate } }),
      );
    }
    expect(sent.map(({ action }) => action)).toEqual([
      'ICE_SERVER_CONFIG',
      'SDP_OFFER',
      'ICE_CANDIDATE',
    ]);
    expect(atob(String(sent[2].messagePayload))).toContain('relay');
    expect(microphones[0].enabled).toBe(false);
  });

  it('takes after a retry only this lock’s answer to the new call, in any order', async () => {
    connections[0].become('connected');
    connections[0].become('disconnected');
    view.retryConnect();
    // Two taps in a row must still lead to one new call, which the list of exactly two connections
    // proves below.
    view.retryConnect();
    await pass(1000);
    const [old, call] = [sent[0].correlationId, sent.at(-1)!.correlationId];
    lockSays('SDP_ANSWER', 'late', old);
    lockSays('SDP_ANSWER', 'of another lock', undefined, 'Front door');
    expect(connections[1].remoteDescription).toBeUndefined();
    // Arrives before the answer, when a connection can't use it yet, and must nevertheless end up
    // in the new connection.
    lockSays('ICE_CANDIDATE', 'early', call);
    lockSays('SDP_ANSWER', 'right', call);
    await pass(0);
    expect(connections).toMatchObject([
      { signalingState: 'closed' },
      { remoteDescription: 'right', candidates: ['early'] },
    ]);
    expect(microphones[0].stop).toHaveBeenCalled();
  });

  // After 20 seconds without a picture the call is closed and the user told. The step back follows
  // later, and must not happen if he has left meanwhile, as it would close some other page.
  it.each([
    [false, 1],
    [true, 0],
  ])('gives up after 20 s, and goes back unless it was left (%s)', async (isLeft, pages) => {
    await pass(20_000);
    expect([said, connections[0].signalingState]).toEqual([['get_stream_fail'], 'closed']);
    if (isLeft) view.ionViewWillLeave();
    await pass(60_000);
    expect(left).toBe(pages);
  });

  it('asks for the finger once, however often "Unlock" is tapped', () => {
    // The stub never reports a result, so the first check is still open at the second tap.
    const verify = vi.spyOn(TestBed.inject(BiometricsService), 'startVerify').mockReturnValue();
    view.remoteUnlock();
    view.remoteUnlock();
    expect(verify).toHaveBeenCalledOnce();
  });

  it.each([
    ['closes the explanation of the microphone', 'android'],
    ['refuses it', 'ios'],
  ] as const)('shows the picture to a user who %s, and lets him talk later', async (_, kind) => {
    // The view from the setup already has its microphone, so it is left and entered anew without
    // the permission.
    view.ionViewWillLeave();
    const phone = simulatedPhone();
    phone.kind = kind;
    phone.change({ permissions: [], answers: { microphone: 'never' } });
    // The fourth argument is the cancelling button, and its handler is run at once, as if the user
    // had closed the explanation.
    const asked = vi.fn((_, __, ___, cancel) => void cancel?.handler?.());
    TestBed.inject(CustomToastService).showAlertDialog = asked;
    sent.length = 0;
    view.ionViewWillEnter();
    // With fake timers in use, waitFor moves them on between its checks, so the page's own delays
    // pass too.
    await vi.waitFor(() => expect(sent.at(-1)).toMatchObject({ action: 'SDP_OFFER' }), 4000);
    connections[1].become('connected');
    // The audio line is offered even without a microphone, so that one can be added later. The
    // single microphone is the one from the setup.
    expect([connections[1].lines, microphones.length]).toEqual([['video', 'audio'], 1]);
    view.mic();
    await pass(1000);
    expect([view.isTalking(), asked.mock.calls.length]).toEqual([false, 2]);

    phone.change({ permissions: ['microphone', 'android.permission.RECORD_AUDIO'] });
    view.mic();
    await vi.waitFor(() => expect(view.isTalking()).toBe(true), 4000);
    expect([microphones.length, microphones[1].enabled, left]).toEqual([2, true, 0]);
  });

  // While the user talks, the lock is kept awake twice in 50 seconds without a question. Once
  // muted, the question appears, with 4 seconds left after 26. Nobody answers it, so the page goes
  // back, no further command is sent and the microphone is stopped.
  it('keeps the lock awake while the user talks, else asks, and then leaves', async () => {
    connections[0].become('connected');
    view.mic();
    await pass(50_000);
    expect([keeps, view.asksToStay(), view.isMute()]).toEqual([2, false, false]);
    view.mic();
    await pass(26_000);
    expect([view.asksToStay(), view.secondsLeft()]).toEqual([true, 4]);
    await pass(60_000);
    expect([keeps, left]).toEqual([2, 1]);
    expect(microphones[0].stop).toHaveBeenCalled();
  });
});
