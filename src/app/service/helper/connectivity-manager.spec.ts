/*
 * Plays situations of a phone through DiscoverHelperService and compares the connection it holds
 * after each step. A Situation replaces the sockets, the cloud, the gateway search and fetch;
 * steps change what these answer or raise an event, and fake timers let the pauses pass. The road
 * tests read the result as a short text such as "(phone@broker)". Further tests cover the shown
 * connection type, the reported trouble, replaced transports and stopping, and the last group
 * feeds gateway reports through the event bus.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, delay, of } from 'rxjs';
import { appVersion } from '../../platform/app-life';
import { checkReachable } from '../../platform/network';
import { simulatedPhone } from '../../platform/simulated/phone';
import { wifi } from '../../platform/wifi';
import { CloudClock } from '../api/cloud-clock';
import { HttpApiService } from '../api/http-api.service';
import { BonjourService, type GatewayAnnouncement } from '../bonjour.service';
import { CmdService } from '../cmd/cmd.service';
import { FakeSockets } from '../../../test-sockets';
import { SOCKETS } from '../cmd/sockets';
import { EventBusService } from '../event/event-bus.service';
import { GatewayService } from '../gateway.service';
import { HomeService } from '../home.service';
import { LogService } from '../log.service';
import { CmdBody } from '../model/cmd-body';
import type { MainGateway } from '../model/device';
import { NavigatorService } from '../navigator/navigator.service';
import { StorageService } from '../storage.service';
import { DialogWifiService } from '../wifi-dialog/dialog-wifi.service';
import { CertificateHelperService } from './certificate-helper.service';
import { DiscoverHelperService } from './discover-helper.service';
import { MessageService } from './message.service';

const phone = simulatedPhone();

const GRANTED = { code: 200, body: { endpoint: 'broker' } };
const HOTSPOT = 'Corvant_0001';
const quiet = (): void => undefined;

/** A phone in a home, and all that it depends on. */
class Situation {
  readonly sockets = new FakeSockets();
  readonly manager: DiscoverHelperService;
  /**
   * Stands in for HomeService and keeps the gateway record in a plain field, so that a test can
   * set it beforehand and read afterwards what the manager stored.
   */
  readonly home = {
    gateway: undefined as MainGateway | undefined,
    getGatewayInfo: () => this.home.gateway,
    setGatewayInfo: (gateway: MainGateway) => (this.home.gateway = gateway),
    getHomeGateway: () => null,
    setIotToken: quiet,
  };
  /** What a check of the internet gets. */
  internet: () => Promise<unknown> = async () => 'there';
  /** The cloud's reply to whoever asks for credentials. */
  credentials: Observable<unknown> = of(GRANTED);
  /**
   * The callback of the search under way, or null when none is. Steps call it with "?.", so an
   * announcement that comes while nobody searches goes nowhere.
   */
  found: ((result: GatewayAnnouncement | null) => void) | null = null;

  constructor() {
    const watch = (callback: typeof this.found) => (this.found = callback);
    const unwatch = () => (this.found = null);
    const certificateFiles = async () => ({ certificate: 'p12', authority: 'crt' });
    // The field is read at each request, not once here, so a step can refuse, grant or delay the
    // credentials in the middle of a test.
    const getAWSCredential = () => this.credentials;
    TestBed.configureTestingModule({
      providers: [
        { provide: SOCKETS, useValue: this.sockets },
        { provide: BonjourService, useValue: { watch, unwatch, close: unwatch } },
        { provide: CertificateHelperService, useValue: { certificateFiles } },
        { provide: HttpApiService, useValue: { getAWSCredential } },
        { provide: HomeService, useValue: this.home },
        { provide: LogService, useValue: { log: quiet, warn: quiet, error: quiet } },
        { provide: NavigatorService, useValue: {} },
      ],
    });
    const hotspots = { ok: true, json: async () => [{ ssid: HOTSPOT, address: '10.0.0.5' }] };
    // The list of hotspots is answered even while the internet is lost, because the simulated
    // phone needs it to know its networks. Other requests get what the internet field holds at
    // that moment.
    vi.spyOn(globalThis, 'fetch').mockImplementation(
      async (url) =>
        (String(url).endsWith('/hotspots') ? hotspots : await this.internet()) as Response,
    );
    // This has to be stored before the connection is made: the id is the first half of the
    // expected address "phone@broker".
    TestBed.inject(StorageService).setLocalStorageItem('clientId', 'phone');
    this.manager = TestBed.inject(DiscoverHelperService);
  }

  /** The road in use: its address, in brackets while it is not open. */
  get road(): string {
    // Every held socket is listed, so two at once would read "a and b" and match no expected road.
    // Each step thereby also proves that a replaced connection was let go.
    const held = this.sockets.held.map(({ address, state }) =>
      state === 'open' ? address : `(${address})`,
    );
    return held.join(' and ') || 'none';
  }
}

/** Something that happens. */
type Step = (situation: Situation) => void;

/**
 * The serial number set here is the one that finds() announces by default; an announcement with
 * another number must not lead to a road.
 */
const start: Step = ({ manager }) => {
  manager.init('42');
  manager.setGatewaySerialNo('GW1');
};
/**
 * This just changes what the next check gets. Nothing tells the manager, so the road stays as it
 * is until a network change, a resume, a command or the regular check makes it look.
 */
const online: Step = (it) => (it.internet = async () => 'there');
/**
 * A TypeError is what fetch itself rejects with when the network fails.
 */
const offline: Step = (it) => (it.internet = () => Promise.reject(new TypeError('offline')));
/** The next check takes four seconds to fail. */
const hanging: Step = (it) =>
  (it.internet = () =>
    new Promise((_, reject) => setTimeout(() => reject(new TypeError()), 4_000)));
/**
 * The fake clock supplies the last part of the address. It has moved on by at least 100 ms since
 * the step before, so each call gives a router that differs from the last.
 */
const changeNetwork: Step = () => phone.change({ router: `10.0.0.${Date.now()}` });
const opens: Step = ({ sockets }) => sockets.last.open();
const drops: Step = ({ sockets }) => sockets.last.drop();
const refuseCredentials: Step = (it) => (it.credentials = of({ code: 500, body: {} }));
const grantCredentials: Step = (it) => (it.credentials = of(GRANTED));
const delayCredentials: Step = (it) => (it.credentials = of(GRANTED).pipe(delay(500)));
const reconnect: Step = ({ manager }) => manager.connectToNetwork(true);
/**
 * Asking for the hotspot is separate from being on it: in the table, this step leads nowhere until
 * joins(HOTSPOT) has changed the phone's network, and has to be repeated after that.
 */
const joinHotspot: Step = ({ manager }) => manager.connectAPMode();
const leaveHotspot: Step = ({ manager }) => manager.leaveAPMode();
const setUpGateway: Step = () => (TestBed.inject(GatewayService).isAdding = true);
/**
 * Returns a step instead of acting at once, so that the table can hold it with its argument; the
 * same goes for connectBy, joins and finds.
 */
const holdLink =
  (holds: boolean): Step =>
  () =>
    (TestBed.inject(GatewayService).holdsLink = holds);
const setUpLock: Step = () => (TestBed.inject(DialogWifiService).isLockMode = true);
/**
 * Sets the last sign of life back by an hour without closing the socket. The road still looks open
 * after this, and is replaced when a resume or a command examines it.
 */
const goesDead: Step = ({ sockets }) => (sockets.last.silentSince = Date.now() - 3_600_000);
const resume: Step = () => phone.emit('resume');
const tap: Step = () => TestBed.inject(CmdService).send(new CmdBody('device/ctrl'));
const connectBy =
  (connection: 'cellular' | 'wifi' | 'none'): Step =>
  () =>
    phone.change({ connection });
const joins =
  (ssid: string): Step =>
  () =>
    phone.change({ ssid });
const searchFails: Step = ({ found }) => found?.(null);
/**
 * The mode alone doesn't decide between plain and TLS: "AP" gives the plain address while the
 * phone is on HOTSPOT, but the TLS one after it has joined another network.
 */
const finds =
  (wifi_mode: string, SN = 'GW1'): Step =>
  ({ found }) => {
    const service = { txtRecord: { SN, wifi_mode }, ipv4Addresses: ['10.0.0.5'] };
    found?.({ action: 'resolved', service } as unknown as GatewayAnnouncement);
  };

/**
 * Made up of the stored clientId "phone" and the endpoint "broker" in GRANTED; a change of either
 * has to be made here too.
 */
const CLOUD = 'phone@broker';
const PLAIN = 'ws://10.0.0.5:7681';
const TLS = 'wss://10.0.0.5:7680';

describe('the road to the home', () => {
  let situation: Situation;

  // The simulated phone is loaded when it is first asked, which takes real time.
  beforeAll(() => Promise.all([checkReachable('/'), wifi.getRouterAddress(), appVersion()]));
  // The timers are faked before the Situation is built, so that whatever the manager schedules
  // runs on the fake clock. The phone is shared by all tests and has to be put back to the same
  // network each time.
  beforeEach(() => {
    vi.useFakeTimers();
    phone.kind = 'android';
    phone.change({ connection: 'wifi', ssid: 'Maple Street', router: '10.0.0.1' });
    situation = new Situation();
  });
  // The manager stops while the timers are still fake, so that its own are cleared on the clock
  // that made them.
  afterEach(() => {
    situation.manager.stop();
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  // What happens, or how many milliseconds pass, and the road after it.
  it.each<[string, [Step | number, string][]]>([
    [
      'leads through the cloud, and a lost connection is back at once, then after growing pauses',
      [
        [start, `(${CLOUD})`],
        [opens, CLOUD],
        [drops, `(${CLOUD})`],
        [drops, 'none'],
        [450, `(${CLOUD})`],
        // To open and break again is no success.
        [opens, CLOUD],
        [drops, 'none'],
        [800, 'none'],
        [150, `(${CLOUD})`],
        [opens, CLOUD],
        [10_000, CLOUD],
        [drops, `(${CLOUD})`],
      ],
    ],
    ...Object.entries({ 'the app comes to the front': resume, 'a command is sent': tap }).map(
      ([when, event]): [string, [Step | number, string][]] => [
        `is replaced when it is dead, and looked for when it is gone, as soon as ${when}`,
        [
          [start, `(${CLOUD})`],
          [opens, CLOUD],
          [event, CLOUD],
          [goesDead, CLOUD],
          [event, `(${CLOUD})`],
          [offline, `(${CLOUD})`],
          [drops, 'none'],
          [40_000, 'none'],
          [online, 'none'],
          [event, `(${CLOUD})`],
        ],
      ],
    ),
    [
      'is found when the network wakes up after the app',
      [
        [start, `(${CLOUD})`],
        [opens, CLOUD],
        [offline, CLOUD],
        [resume, 'none'],
        [online, 'none'],
        [500, `(${CLOUD})`],
      ],
    ],
    [
      'moves with the phone from Wi-Fi to the mobile network',
      [
        [start, `(${CLOUD})`],
        [opens, CLOUD],
        [changeNetwork, CLOUD],
        [connectBy('cellular'), `(${CLOUD})`],
      ],
    ],
    [
      'to the gateway is made afresh when the app comes to the front',
      [
        [offline, 'none'],
        [start, 'none'],
        [finds('STA'), `(${TLS})`],
        [opens, TLS],
        [resume, `(${TLS})`],
      ],
    ],
    [
      'leads straight to the gateway while the internet is lost',
      [
        [start, `(${CLOUD})`],
        [opens, CLOUD],
        [offline, CLOUD],
        [changeNetwork, 'none'],
        [finds('STA', 'GW-of-the-neighbour'), 'none'],
        [finds('STA'), `(${TLS})`],
        [opens, TLS],
        [30_000, TLS],
        [online, TLS],
        [changeNetwork, `(${CLOUD})`],
        [1_000, `(${CLOUD})`],
        [opens, CLOUD],
      ],
    ],
    [
      'is plain to a gateway on its own hotspot, and doesn’t go along to another network',
      [
        [joins(HOTSPOT), 'none'],
        [offline, 'none'],
        [start, 'none'],
        [finds('AP'), `(${PLAIN})`],
        [opens, PLAIN],
        [joins('Linden Cafe'), PLAIN],
        [resume, 'none'],
        [1_000, 'none'],
        [finds('AP'), `(${TLS})`],
      ],
    ],
    [
      'is looked for again after a search without result',
      [
        [offline, 'none'],
        [start, 'none'],
        [searchFails, 'none'],
        [30_000, 'none'],
        [finds('STA'), `(${TLS})`],
      ],
    ],
    [
      'is made anew when the cloud still connects at the next check',
      [
        [start, `(${CLOUD})`],
        [30_000, `(${CLOUD})`],
        [30_000, `(${CLOUD})`],
        [opens, CLOUD],
      ],
    ],
    [
      'opens as soon as the cloud grants credentials again',
      [
        [refuseCredentials, 'none'],
        [start, 'none'],
        [grantCredentials, 'none'],
        [30_000, `(${CLOUD})`],
      ],
    ],
    [
      'follows the latest check, not the slowest',
      [
        [hanging, 'none'],
        [start, 'none'],
        [online, 'none'],
        [changeNetwork, `(${CLOUD})`],
        [opens, CLOUD],
        [5_000, CLOUD],
      ],
    ],
    [
      'stays with the cloud when the gateway is found late',
      [
        [offline, 'none'],
        [start, 'none'],
        [online, 'none'],
        [changeNetwork, `(${CLOUD})`],
        [finds('STA'), `(${CLOUD})`],
      ],
    ],
    [
      'is made afresh on request, also while it waits for credentials',
      [
        [delayCredentials, 'none'],
        [start, 'none'],
        [reconnect, 'none'],
        [reconnect, 'none'],
        [500, `(${CLOUD})`],
      ],
    ],
    [
      'is left alone by network changes while a gateway is set up',
      [
        [start, `(${CLOUD})`],
        [opens, CLOUD],
        [setUpGateway, CLOUD],
        [offline, CLOUD],
        [changeNetwork, CLOUD],
        [resume, CLOUD],
        [online, CLOUD],
        [drops, 'none'],
        [tap, 'none'],
      ],
    ],
    [
      'is left alone while the phone is linked to a lock',
      [
        [start, `(${CLOUD})`],
        [opens, CLOUD],
        [setUpLock, CLOUD],
        [offline, CLOUD],
        [30_000, CLOUD],
      ],
    ],
    [
      'leads to the gateway whose hotspot the phone has joined, and stays, but to no router at home',
      [
        [offline, 'none'],
        [start, 'none'],
        [joinHotspot, 'none'],
        [1_000, 'none'],
        [joins(HOTSPOT), 'none'],
        [joinHotspot, 'none'],
        [1_000, `(${PLAIN})`],
        [opens, PLAIN],
        [30_000, PLAIN],
        [leaveHotspot, 'none'],
        [joinHotspot, 'none'],
        [leaveHotspot, 'none'],
        [1_000, 'none'],
      ],
    ],
    [
      'stays on a hotspot while a set-up needs it, though mobile data reaches the internet',
      [
        [start, `(${CLOUD})`],
        [holdLink(true), `(${CLOUD})`],
        [joins(HOTSPOT), `(${CLOUD})`],
        [joinHotspot, `(${CLOUD})`],
        [1_000, `(${PLAIN})`],
        [opens, PLAIN],
        [30_000, PLAIN],
        [holdLink(false), PLAIN],
        [30_000, `(${CLOUD})`],
      ],
    ],
  ])('%s', async (_, steps) => {
    // A number lets time pass, while a step also gets 100 ms to take effect. In the first row, the
    // second drop leaves no road at 100 ms and a new one by 550 ms. That one opens and breaks
    // after 100 ms, so the pause grows: nothing at 900 ms, a road by 1050 ms. After ten seconds
    // open, a drop is made good at once again.
    for (const [step, road] of steps) {
      if (typeof step === 'function') step(situation);
      // A change of the network is acted on after 100 ms.
      await vi.advanceTimersByTimeAsync(typeof step === 'number' ? step : 100);
      // Comparing after each step, and not just at the end, catches a late result. In the row with
      // the hanging check, that check fails during the last 5000 ms, and the cloud road must
      // survive it.
      expect(situation.road).toBe(road);
    }
  });

  it('counts as lost when the gateway or the internet is, not for a moment without connection', async () => {
    const gatewayOffline: Step = ({ manager }) => manager.setGwOnline(false);
    // The type is shown before the road is open: "wss" appears as soon as the gateway is found. A
    // dropped cloud connection keeps "mqtt", whereas an offline gateway empties it although the
    // socket is still open.
    const steps: [Step, string][] = [
      [start, 'mqtt'],
      [opens, 'mqtt'],
      [drops, 'mqtt'],
      [changeNetwork, 'mqtt'],
      [opens, 'mqtt'],
      [gatewayOffline, ''],
      [offline, ''],
      [changeNetwork, ''],
      [finds('STA'), 'wss'],
      [opens, 'wss'],
    ];
    for (const [step, shown] of steps) {
      step(situation);
      await vi.advanceTimersByTimeAsync(100);
      expect(situation.manager.getGwModel()).toBe(shown);
    }
  });

  // The date decides which trouble is named: with a time from the cloud it is "no_road", without
  // one it is "clock".
  it.each([
    ['tells the time', new Date().toUTCString(), 'no_road'],
    ['keeps the time to itself', null, 'clock'],
  ])('is missed aloud when the broker refuses, and the cloud %s', async (_, date, trouble) => {
    const { manager, sockets } = situation;
    // The clock has to hear the date before the road is tried, as the trouble is judged from it
    // later.
    TestBed.inject(CloudClock).hear(date);
    start(situation);
    // Fifty rounds of 100 ms make five seconds. The trouble must still be empty at the start of
    // the last round, at 4900 ms, and be there when the loop has ended.
    for (let waited = 0; waited < 5_000; waited += 100) {
      expect(manager.getRoadTrouble()).toBe('');
      // Between two attempts no socket is held, hence the "?."; every attempt is broken off before
      // it opens.
      sockets.held[0]?.drop();
      await vi.advanceTimersByTimeAsync(100);
    }
    expect(manager.getRoadTrouble()).toBe(trouble);
    // Nothing is dropped any more, so after this wait there is a socket that can open, and opening
    // it must clear the trouble at once.
    await vi.advanceTimersByTimeAsync(10_000);
    opens(situation);
    expect(manager.getRoadTrouble()).toBe('');
  });

  it('ignores a transport that was replaced, whatever still comes from it', async () => {
    start(situation);
    // The first socket never opened, so the check after 30 seconds replaces it; roads then holds
    // the old one and the new one in the order they were made.
    await vi.advanceTimersByTimeAsync(30_000);
    const [replaced, current] = situation.sockets.roads;
    const heard: string[] = [];
    const bus = TestBed.inject(EventBusService);
    bus.subscribe('CmdNetConnected', () => heard.push('connected'));
    bus.subscribe('CmdNetClosed', () => heard.push('closed'));
    bus.subscribe('device/report', () => heard.push('report'));

    // The replaced socket goes through a whole life of opening, receiving and dropping. If any of
    // it were heard, the app would take the current road for connected or closed.
    replaced.open();
    replaced.receive({ topic: 'things/GW1/device/report' });
    replaced.drop();

    expect(heard).toEqual([]);
    current.open();
    current.receive({ topic: 'things/GW1/device/report' });
    // The same calls on the current socket are heard, which shows that the silence before was not
    // due to a wrong topic or subscription.
    expect(heard).toEqual(['connected', 'report']);
  });

  it('ends with everything that was under way when the manager stops', async () => {
    start(situation);
    // Zero milliseconds let the pending promises settle, so that there is a socket to open,
    // without moving the clock.
    await vi.advanceTimersByTimeAsync(0);
    opens(situation);
    // No time passes between these calls and stop(), so the reaction to the network change and the
    // wait for the hotspot are both still pending when the manager stops.
    changeNetwork(situation);
    joinHotspot(situation);
    situation.manager.stop();
    await vi.advanceTimersByTimeAsync(60_000);

    // The one socket is that of the start: a minute later nothing pending has made another, and no
    // timer is left that could.
    expect(situation.sockets.roads).toHaveLength(1);
    expect(situation.road).toBe('none');
    expect(vi.getTimerCount()).toBe(0);
  });
});

describe('a report of a gateway', () => {
  // The record before each report. The expected ones are spread from it, so a row shows just what
  // the report may change.
  const main = { id: 'GW1', type: 'Gateway_COO', alive: 1, ver: '1.0.0' } as const;

  // Each row gives the reported part, the record expected after it, the messages expected, and the
  // sender if it is not GW1. A foreign id "x" must not replace GW1, values of the wrong type are
  // passed over, and a report from GW2 leaves the record alone.
  it.each([
    ['the main one goes offline', { alive: 0 }, { ...main, alive: 0 }, [{ alive: false }]],
    [
      'the main one tells more',
      { id: 'x', ver: '2.0.0' },
      { ...main, ver: '2.0.0' },
      [{ alive: true }],
    ],
    [
      'it is under its serial number',
      { GW1: { alive: 0 } },
      { ...main, alive: 0 },
      [{ alive: false }],
    ],
    ['it is odd', { alive: null, ver: {}, version: null, payload: 7 }, main, [{ alive: true }]],
    ['another one goes offline', { alive: 0 }, main, [{}], 'GW2'],
    [
      'a panel that nobody made the master leads',
      { isMaster: 0 },
      { ...main, isMaster: 0 },
      [{ alive: true }],
    ],
  ])('%s', (_, gateway, record, messages, serial = 'GW1') => {
    // This group has no shared set-up, so each test builds its own Situation and stops the manager
    // itself at the end.
    const { manager, home } = new Situation();
    home.gateway = main;
    const heard: unknown[] = [];
    // The subscription has to exist before the report is published, and drops messages with other
    // actions, so that heard can be compared as a whole.
    TestBed.inject(MessageService)
      .getMessage()
      .subscribe((message) => message.action === 'gateway_update' && heard.push(message));
    manager.init();

    const data = { topic: '', state: { reported: { gateway } } };
    TestBed.inject(EventBusService).publish('shadow/update', { gateway: serial, data });

    expect(home.gateway).toEqual(record);
    // The list must match in length too. For GW2 the row holds one empty object: a message is
    // expected there, but without an alive, as it says nothing about the main gateway.
    expect(heard).toEqual(
      messages.map((more) => ({ source: 'app', action: 'gateway_update', ...more })),
    );
    manager.stop();
  });
});
