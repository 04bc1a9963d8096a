/*
 * Drives the three transports through `CmdService`, with fake sockets, credentials and
 * certificates in place of the outside world. A test creates a transport, connects it, lets
 * pending promises settle, and then plays the far side by opening, dropping or feeding the last
 * socket. What the app would notice is collected from the event bus in `heard`, in order. Time is
 * faked, so intervals of many minutes run at once.
 */
import { TestBed } from '@angular/core/testing';
import { type Observable, of, throwError } from 'rxjs';
import { HttpApiService } from '../api/http-api.service';
import { EventBusService } from '../event/event-bus.service';
import { CertificateHelperService } from '../helper/certificate-helper.service';
import { HomeService } from '../home.service';
import { LogService } from '../log.service';
import { CmdBody, type CmdRecord } from '../model/cmd-body';
import { StorageService } from '../storage.service';
import { CmdService } from './cmd.service';
import { FakeSockets } from '../../../test-sockets';
import { SOCKETS } from './sockets';

const MINUTE = 60_000;

describe('a transport', () => {
  let sockets: FakeSockets;
  let cmd: CmdService;
  let heard: string[];
  let certificates: Promise<{ certificate: string; authority: string } | null>;
  let credentials: Observable<unknown>;
  const setIotToken = vi.fn();
  const log = { log: vi.fn(), warn: vi.fn(), error: vi.fn() };

  beforeEach(() => {
    // Set up before any transport exists, so that its intervals land on the fake clock.
    vi.useFakeTimers();
    sockets = new FakeSockets();
    credentials = of({ code: 200, body: { endpoint: 'broker', sessionToken: 'first' } });
    certificates = Promise.resolve({ certificate: '/GW1.p12', authority: '/GW1.crt' });
    TestBed.configureTestingModule({
      providers: [
        { provide: SOCKETS, useValue: sockets },
        { provide: LogService, useValue: log },
        { provide: HomeService, useValue: { setIotToken } },
        { provide: HttpApiService, useValue: { getAWSCredential: () => credentials } },
        {
          provide: CertificateHelperService,
          useValue: { certificateFiles: () => certificates },
        },
      ],
    });
    // The cloud transport won't connect without this id, and both kinds of link build their token
    // from it: APP-phone.
    TestBed.inject(StorageService).setLocalStorageItem('clientId', 'phone');
    cmd = TestBed.inject(CmdService);
    heard = [];
    const bus = TestBed.inject(EventBusService);
    for (const name of [
      'CmdNetConnecting',
      'CmdNetConnected',
      'CmdNetClosing',
      'CmdNetClosed',
    ] as const) {
      // Records whether the status was already in force when the event arrived. A transport that
      // published first and changed its status afterwards would give "false".
      bus.subscribe(name, ({ status }) => heard.push(`${name} ${status === cmd.status()}`));
    }
    for (const name of ['MqttConnected', 'WsConnected', 'WssConnected', 'CmdNetError'] as const) {
      bus.subscribe(name, () => heard.push(name));
    }
  });
  afterEach(() => {
    // Comes before the real clock returns, so that running intervals are cleared on the clock that
    // made them.
    cmd.close();
    vi.useRealTimers();
  });

  it('through the cloud is connected only when it hears the home', async () => {
    // Delays the broker's consent to the subscription by 100 ms, which separates an open socket
    // from a home that can be heard.
    sockets.agree = (onHearing) => void setTimeout(onHearing, 100);
    cmd.create('42', 'mqtt', 'GW1');
    cmd.connect();
    // Moves no time, but lets the promises for credentials and broker client settle; only then is
    // there a socket to open.
    await vi.advanceTimersByTimeAsync(0);
    sockets.last.open();
    expect(heard).not.toContain('MqttConnected');
    await vi.advanceTimersByTimeAsync(100);
    expect(heard).toContain('MqttConnected');
  });

  it.each([
    ['mqtt', 'MqttConnected'],
    ['ws', 'WsConnected'],
    ['wss', 'WssConnected'],
  ] as const)('by %s tells how far it is, after it is that far', async (model, connected) => {
    expect([cmd.model(), cmd.status()]).toEqual(['none', 0]);
    cmd.create('42', model, 'GW1', '10.0.0.5');
    cmd.connect();
    // The second call must do nothing, as the status has already left closed; hence the single
    // road below.
    cmd.connect();
    await vi.advanceTimersByTimeAsync(0);
    expect(sockets.roads).toHaveLength(1);
    // Refused while connecting: a command kept until the link opens could be carried out when
    // nobody expects it any more.
    expect(cmd.send(new CmdBody('gateway/info'))).toBe(false);
    sockets.last.open();
    cmd.close();
    expect(cmd.send(new CmdBody('gateway/info'))).toBe(false);
    // The closed event may come some time after `close`, so the fake sockets get time to report
    // it.
    await vi.advanceTimersByTimeAsync(100);

    expect(heard).toEqual([
      'CmdNetConnecting true',
      'CmdNetConnected true',
      connected,
      'CmdNetClosing true',
      'CmdNetClosed true',
    ]);
  });

  it('that is closed before it has opened anything never opens it', async () => {
    // The plain link is left out because it opens its socket within `connect`. These two first
    // wait for credentials or certificate files, and must look at the status again once they have
    // them.
    for (const model of ['mqtt', 'wss'] as const) {
      cmd.create('42', model, 'GW1', '10.0.0.5');
      cmd.connect();
      cmd.close();
      expect(cmd.status()).toBe(0);
    }
    await vi.advanceTimersByTimeAsync(100);
    expect(sockets.roads).toEqual([]);
  });

  it.each<[string, () => void]>([
    ['the cloud refuses credentials', () => (credentials = of({ code: 500, body: {} }))],
    ['the cloud does not answer', () => (credentials = throwError(() => new Error('timeout')))],
    [
      'nobody is signed in',
      () => TestBed.inject(StorageService).removeLocalStorageItem('clientId'),
    ],
  ])('by the cloud is closed when %s', async (_, happens) => {
    happens();
    cmd.create('42', 'mqtt', 'GW1');
    cmd.connect();
    await vi.advanceTimersByTimeAsync(0);
    // Closed follows connecting just once, and without an error event, whichever way the attempt
    // fails.
    expect(heard).toEqual(['CmdNetConnecting true', 'CmdNetClosed true']);
  });

  it('by the cloud listens first, keeps the home awake and its credentials fresh', async () => {
    cmd.create('42', 'mqtt', 'GW1');
    cmd.connect();
    await vi.advanceTimersByTimeAsync(0);
    const road = sockets.last;
    road.open();
    // The order matters: with the request ahead of the subscription, the home's first answer could
    // be missed.
    expect(road.sent).toEqual([
      { topic: 'tarnel/42/rsp', text: 'subscribe' },
      { topic: 'tarnel/42/req', text: '' },
    ]);

    credentials = of({ code: 200, body: { endpoint: 'broker', sessionToken: 'second' } });
    await vi.advanceTimersByTimeAsync(20 * MINUTE);
    // Two messages from opening plus the heartbeats: one every 3 minutes makes 6 in 20 minutes,
    // the last at minute 18. The renewal falls due at minute 20 exactly and sends nothing on this
    // road.
    expect(road.sent).toHaveLength(2 + 6);
    expect(setIotToken).toHaveBeenLastCalledWith({ endpoint: 'broker', sessionToken: 'second' });

    road.drop();
    // Both the renewal and the heartbeat must end with the connection, or they would go on for a
    // transport that is no longer in use.
    expect(vi.getTimerCount()).toBe(0);
  });

  it.each(['ws', 'wss'] as const)(
    'by %s carries commands for the gateway only, and its replies',
    async (model) => {
      // A local link needs no home id, whereas the cloud transport closes at once without one.
      cmd.create(null, model, 'GW1', '10.0.0.5');
      cmd.connect();
      await vi.advanceTimersByTimeAsync(0);
      expect(cmd.send(new CmdBody('gateway/info'))).toBe(false);
      sockets.last.open();
      const record: CmdRecord = {
        topic: 'lock/L1/device/cfg',
        type: 'lock',
        serialNo: 'L1',
        payload: {},
      };

      // Records for locks and the like are turned down even on an open link, since those things
      // listen to the cloud only.
      expect(cmd.send(record)).toBe(false);
      expect(cmd.send(new CmdBody('gateway/info'))).toBe(true);
      expect(sockets.last.sent.map(({ text }) => JSON.parse(text))).toEqual([
        { topic: 'gateway/info', serialNo: 'GW1', data: { clientToken: 'APP-phone' } },
      ]);
    },
  );

  it('lets no gateway speak for the app', async () => {
    const opened = vi.fn();
    TestBed.inject(EventBusService).subscribe('app_ready', opened);
    // Both messages try to raise the app's own event `app_ready`: one by its bare name, the other
    // as the last part of a longer cloud topic. Names without a "/" are dropped before they reach
    // the bus.
    for (const [model, topic] of [
      ['ws', 'app_ready'],
      ['mqtt', 'things/GW1/app_ready'],
    ] as const) {
      cmd.create('42', model, 'GW1', '10.0.0.5');
      cmd.connect();
      await vi.advanceTimersByTimeAsync(0);
      sockets.last.open();
      sockets.last.receive({ topic });
    }
    expect(opened).not.toHaveBeenCalled();
  });

  it('keeps what it carries out of the log', async () => {
    // The end of the serial number opens the certificate.
    for (const model of ['ws', 'mqtt', 'wss'] as const) {
      // The last six characters, SECRET, become the password of the certificate files on the wss
      // link.
      cmd.create('42', model, 'SERIAL-SECRET', '10.0.0.5');
      cmd.connect();
      await vi.advanceTimersByTimeAsync(0);
      sockets.last.open();
      cmd.send(new CmdBody('gateway/cfg/Wi-Fi', null, { key: 'wifi-password' }));
      sockets.last.receive({ topic: 'a/b/gateway/bind/rsp', payload: { randomNo: 'one-time' } });
    }
    const lines = JSON.stringify(
      [log.log, log.warn, log.error].flatMap((level) => level.mock.calls),
    );
    expect(lines).toContain('gateway/cfg/Wi-Fi');
    // SECRET is sought in quotes because the whole serial number may be logged, but its end alone
    // may not. "first" is the session token of the cloud credentials.
    expect(lines).not.toMatch(/wifi-password|one-time|"SECRET"|first/);
  });
});
