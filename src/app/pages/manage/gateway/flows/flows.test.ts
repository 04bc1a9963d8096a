/*
 * Plays whole gateway set-ups in a `Scene`, which acts as gateway, cloud, phone and pages at once.
 * The calls and page effects that matter pass through `note`, which writes them with their second
 * into `story` and keeps their arguments in `details`. A test prepares `answers`, `replies` and
 * the flags, starts a flow, moves the fake clock with `pass` and reads the story. The expected
 * seconds thus pin down the flows' retries and limits: whoever changes an interval there will see
 * these numbers move.
 */
import { Subscription, of } from 'rxjs';
import { Visit } from '../../../../utils/visit';
import { HotspotSearch } from './hotspot-search';
import { OnboardingFlow } from './onboarding-flow';
import { SetUpRun } from './set-up-run';
import type { SetUpServices } from './set-up-services';
import type { Progress } from './steps';
import { WiredFlow } from './wired-flow';

/**
 * Null is a request that got no reply at all, as opposed to a refusal with a code.
 */
type Reply = { code: number; body?: object; message?: string } | null;

const BACKUP = { time: '2026-03-02 04:00:00', bucketName: 'b', pathName: 'p' };
const OK: Reply = { code: 200, body: {} };

/** A gateway, a cloud and a phone that do as a test has set them, and a record of all that happens. */
class Scene {
  /** "12 bind": the second, and what happened in it. */
  readonly story: string[] = [];
  /**
   * The arguments of the latest call by name; an earlier call of the same name is overwritten.
   */
  readonly details: Record<string, unknown[]> = {};
  readonly visit = new Visit();
  progress: Progress = {};
  /**
   * Whether the phone gets a link to the gateway when it asks for one. Leaving the link clears it.
   */
  isLinked = true;
  /** The network whose password is offered again. */
  remembered?: object;
  /** The gateway that leads the home. */
  main = 'GW1';
  /** The gateway that the cloud has alive. */
  online = '';
  /** Tells the home when it is asked. */
  hasCloud = true;
  /**
   * Whether commands can be sent. Without it they are still noted, but return false and get no
   * answer.
   */
  hasRoad = true;
  /** The user wants to leave a page that is done. */
  back: () => void = () => undefined;
  /**
   * The network that the phone is on now. A test changes it to move the phone off the hotspot.
   */
  ssid = 'Maple Street';
  networks: string[] = [];
  /** The gateway's answers; it is deaf to what is missing. */
  readonly answers: Record<string, object | undefined> = {
    'gateway/info': { data: { sn: 'GW2' } },
    'gateway/bind': { data: { randomNo: '4711', serialNo: 'GW2' } },
    'gateway/cfg/sys': {},
    'gateway/cfg/Wi-Fi': {},
    'gateway/replace': { error: 0 },
  };
  /** The cloud's; the last one is repeated. */
  readonly replies: Record<string, Reply[]> = {
    backups: [{ code: 200, body: { backupList: [BACKUP, { ...BACKUP, pathName: 'older' }] } }],
  };
  /**
   * The state that the steps share. GW1 is the gateway to be replaced, GW2 the one being set up.
   */
  readonly record = {
    formPage: '',
    connectType: 'wireless',
    ssid: 'Maple Street',
    key: 'corvant1',
    encryption: 'psk2',
    oldSerialNo: 'GW1',
    serialNo: 'GW2',
    randomNo: '4711',
    isAdding: false,
    holdsLink: false,
    searchesAnew: false,
    refused: [] as string[],
    setNumber: (randomNo: string, serialNo: string) =>
      Object.assign(this.record, { randomNo, serialNo }),
    getCheckKeepVal: () => of(this.reply('keep?')),
  };
  /**
   * The installer's side. `installingGateway` names the place "b", which the new gateway is to
   * take.
   */
  readonly engmode = {
    inUnFinishProgress: false,
    currSetupId: 'S1',
    installingGateway: { id: 'b' },
    getGatewaysProcess: async () => this.reply('places'),
    installGateway: async (binding: object) => this.reply('install', binding),
  };
  /**
   * Read from the fake clock, so the timers have to be faked before a scene is made.
   */
  private readonly start = Date.now();
  private readonly receivers = new Set<{ topic: string; hear(event: unknown): void }>();

  /**
   * Has to stay below the fields above: they are initialised in order, and `services()` reads
   * `record` and `engmode` at once.
   */
  readonly run = new SetUpRun(this.services(), {
    visit: this.visit,
    isInFront: () => true,
    show: (dialog) => this.note(`show ${dialog}`),
    // The user reads each alert immediately, so what follows an alert falls into the same second.
    alert: (code, onRead) => {
      this.note(`alert ${code}`);
      onRead?.();
    },
  });

  /**
   * Returns the scene, so that a test can go on to change it once the flow has begun.
   */
  onboard(type = 'Gateway_COO'): this {
    const view = {
      showProgress: (progress: Progress) => (this.progress = progress),
      setRunning: () => undefined,
      openNaming: (serialNo: string) => this.note(`name ${serialNo}`),
    };
    new OnboardingFlow(this.run, view, type).start();
    return this;
  }

  wire(): this {
    new WiredFlow(this.run, () => this.note('timeout')).start();
    return this;
  }

  search(): HotspotSearch {
    const search = new HotspotSearch(this.run, {
      // The names are joined by commas, as in "offer A,B".
      offer: (names) => this.note(`offer ${names}`),
      giveUp: () => this.note('by hand'),
      onJoined: () => this.note('joined'),
    });
    search.start();
    return search;
  }

  publish(topic: string, data?: object): void {
    // Goes over a copy, since a receiver may unsubscribe itself or add another while it hears the
    // event.
    for (const it of [...this.receivers]) if (it.topic === topic) it.hear({ data });
  }

  /** The seconds in which this happened. */
  times(what: string): number[] {
    // The space before the name keeps "bind" from also matching "gateway/bind". `parseInt` then
    // reads the number in front: "12 bind" gives 12.
    return this.story.filter((line) => line.endsWith(` ${what}`)).map((line) => parseInt(line));
  }

  private note(what: string, ...details: unknown[]): void {
    // Rounded down to whole seconds, so the 10 ms that an answer takes don't show in the story.
    this.story.push(`${Math.floor((Date.now() - this.start) / 1000)} ${what}`);
    this.details[what] = details;
  }

  private reply(call: string, ...details: unknown[]): Reply {
    this.note(call, ...details);
    // A call without prepared replies succeeds. Prepared ones are used up in order until one is
    // left, which then stays: `[null, OK]` fails once and succeeds from then on.
    const replies = this.replies[call] ?? [OK];
    return replies.length > 1 ? replies.shift()! : replies[0];
  }

  private services(): SetUpServices {
    const command =
      (topic: string) =>
      (...details: unknown[]) => {
        // Noted before anything can fail, so the story also counts commands that never got out.
        this.note(topic, ...details);
        const answer = this.answers[topic];
        // Answered 10 ms later and not at once, so that a flow may also subscribe after it has
        // sent. The road counts at the time of sending.
        if (answer && this.hasRoad) setTimeout(() => this.publish(`${topic}/rsp`, answer), 10);
        return this.hasRoad;
      };
    const call =
      (name: string) =>
      (...details: unknown[]) =>
        of(this.reply(name, ...details));
    // For the services whose first argument says it all, such as a path or an alert's code; the
    // rest goes into `details`.
    const tell = (what: unknown, ...details: unknown[]) => this.note(String(what), ...details);
    const quiet = () => undefined;
    return {
      record: this.record,
      engmode: this.engmode,
      api: { bindGateway: call('bind'), syncGatewayData: call('restore') },
      home: {
        getHomeId: () => 'H',
        // Only the gateway in `online` is known, and then it is alive; for any other the home has
        // nothing.
        getDeviceById: (id: string) => (id === this.online ? { alive: 1 } : undefined),
        replaceGateway: call('replace'),
        getGatewayBackUp: call('backups'),
        setHomeGateway: (_: string, serialNo: string) => this.note(`store ${serialNo}`),
        getHomeGateway: () => ({ serialNo: this.main }),
        isLed: () => !!this.main,
      },
      commands: {
        gatewayInfo: command('gateway/info'),
        bindGateway: command('gateway/bind'),
        useWireless: command('gateway/cfg/sys'),
        useEthernet: command('gateway/cfg/sys'),
        configWifi: command('gateway/cfg/Wi-Fi'),
        updateUTC: command('gateway/updateUTC'),
        exitAPMode: command('gateway/exitAP'),
        replaceGateway: command('gateway/replace'),
      },
      bus: {
        subscribe: (topic: string, hear: () => void) => {
          const receiver = { topic, hear };
          this.receivers.add(receiver);
          return () => this.receivers.delete(receiver);
        },
      },
      connectivity: {
        connectAPMode: () => this.isLinked,
        leaveAPMode: () => (this.isLinked = false),
        checkCurrentNetAvailable: (online: () => void) => online(),
      },
      transport: {
        close: quiet,
        create: (...details: unknown[]) => this.note('link', ...details),
        // The connection is reported later over the bus, like an answer, not by the call itself.
        connect: () => setTimeout(() => this.publish('MqttConnected'), 10),
      },
      wifi: {
        getCurrentWifi: (told: (name: string) => void) => told(this.ssid),
        getWifiList: (told: (list: object[]) => void) =>
          told(this.networks.map((SSID) => ({ SSID }))),
        // The pattern skips three arguments after the name; the fourth and fifth are the callbacks
        // for success and failure.
        connectToWifi: (ssid: string, ...[, , , joined, failed]: (() => void)[]) => {
          this.note(`join ${ssid}`);
          // A name that ends in "far" is a network out of reach: joining it fails each time.
          (ssid.endsWith('far') ? failed : joined)();
        },
        leaveHotspot: () => this.note('leave'),
      },
      wayOut: {
        // Lets a test go back before the wait is over: the wait is dropped first, so `go` runs
        // once and not again later.
        leadOn: (visit: Visit, ms: number, go: () => void) => {
          const wait = visit.after(ms, go);
          this.back = () => {
            wait.unsubscribe();
            go();
          };
        },
      },
      isBoundToWifi: () => true,
      certificates: { loadCertificate: (...[, , done]: (() => void)[]) => done() },
      updates: {
        // `done` learns whether the home could really be read, which decides how a refusal is
        // explained.
        getThingShadowByHttp: (done?: (isFresh: boolean) => void) => (
          tell('reload'),
          done?.(this.hasCloud)
        ),
      },
      navigator: {
        navigateRoot: tell,
        navigateForward: tell,
        navigateBack: tell,
        pop: () => tell('back'),
        // Looks at the last noted navigation, recognised by the space and slash in its line.
        leadsTo: (url: string) => this.story.findLast((line) => line.includes(' /'))?.endsWith(url),
      },
      toast: {
        showErrorToast: tell,
        showMessageToast: tell,
        showAlertDialog: tell,
        showSuccessMessageToast: quiet,
        showWaitToast: quiet,
        hideToast: quiet,
      },
      references: {
        gatewayLeaves: (...serials: string[]) => {
          this.note('leaves', ...serials);
          // Ending the subscription is noted as well, so a test can see that nobody waits for the
          // successor any more.
          return new Subscription(() => this.note(`stops waiting for ${serials[1]}`));
        },
      },
      storage: {
        getItem: async () => null,
        // Keeps the first network of the stored list.
        setItem: async (_: string, [network]: object[]) => void (this.remembered = network),
      },
      texts: { get: String },
      log: { log: quiet },
    } as unknown as SetUpServices;
  }
}

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
let scene: Scene;

beforeEach(() => {
  // Comes first, as the scene takes its starting time from the clock.
  vi.useFakeTimers();
  scene = new Scene();
});
afterEach(() => void vi.useRealTimers());

describe("finding a gateway's hotspot", () => {
  const far = '0 join Corvant_far';
  // In the first row the doubled name counts once, and neither the lower-case name nor the lock's
  // is taken for a gateway, so just one is left to join. The join is followed by five seconds
  // before it is reported.
  it.each<[string, string[], string[]]>([
    [
      'joins the only one',
      ['Corvant_1', 'Corvant_1', 'corvant_2', 'Corvant_Lock'],
      ['0 join Corvant_1', '5 joined'],
    ],
    ['has the user choose among two', ['Corvant_1', 'Corvant_2'], ['0 offer Corvant_1,Corvant_2']],
    ['tries to join four times', ['Corvant_far'], [far, far, far, far, '0 by hand']],
    [
      'passes over another gateway’s',
      ['Corvant_other', 'Corvant_1'],
      ['0 join Corvant_1', '5 joined'],
    ],
    [
      'waits for another than the one that was refused',
      ['Corvant_other'],
      ['120 scan_not_found', '120 by hand'],
    ],
    ['gives up after two minutes', ['Linden Cafe'], ['120 scan_not_found', '120 by hand']],
  ])('%s', async (_, networks, story) => {
    scene.networks = networks;
    // Refused in every row, though only two of them have this network in reach.
    scene.record.refused = ['Corvant_other'];
    scene.search();
    // Far beyond the limit of two minutes, to show that nothing follows after the end.
    await pass(600);
    expect(scene.story).toEqual(story);
  });

  // The first row joins nothing, as the phone is already on a gateway's hotspot. In the others
  // that one can't be used, and the only network in reach is joined instead.
  it.each([
    ["doesn't look for the one that the phone is on", 'Corvant_1', false, ['5 joined']],
    ['unless that has led nowhere', 'Corvant_1', true, ['0 join Corvant_2', '5 joined']],
    ['or was refused', 'Corvant_other', false, ['0 join Corvant_2', '5 joined']],
    ["doesn't take a lock's for one", 'Corvant_Lock', false, ['0 join Corvant_2', '5 joined']],
  ])('%s', async (_, ssid, searchesAnew, story) => {
    Object.assign(scene, { ssid, networks: ['Corvant_2'] });
    Object.assign(scene.record, { searchesAnew, refused: ['Corvant_other'] });
    scene.search();
    await pass(600);
    expect(scene.story).toEqual(story);
  });
});

describe('a set-up over the hotspot', () => {
  it('binds a hub once the phone is off the hotspot and the cloud has heard of it', async () => {
    // The phone is still on the hotspot when the gateway has its settings, so the cloud can't be
    // asked yet. The first request comes at 10 s, after the name has changed at 8 s.
    scene.ssid = 'Corvant_1';
    // No reply and 801 both mean to ask again, here every three seconds: 10, 13 and 16. The
    // `engineering` mark in the yes leads to the restore, and the home opens after 15 s instead of
    // the 5 s of a plain binding.
    scene.replies['bind'] = [null, { code: 801 }, { code: 200, body: { engineering: 1 } }];
    scene.onboard();
    await pass(8);
    // The link to the gateway is already given up while the adding still runs.
    expect(scene.record).toMatchObject({ isAdding: true, holdsLink: false });
    scene.ssid = 'Maple Street';
    await pass(60);
    expect(scene.story.filter((line) => !line.includes('show'))).toEqual([
      '0 gateway/bind',
      '0 gateway/cfg/sys',
      '0 gateway/cfg/Wi-Fi',
      '1 gateway/updateUTC',
      '1 gateway/exitAP',
      '10 bind',
      '13 bind',
      '16 bind',
      '16 restore',
      '31 reload',
      '31 /welcome',
    ]);
    // The last argument is undefined, as a hub isn't asked about what to keep.
    expect(scene.details['bind']).toEqual(['H', 'GW2', '4711', undefined]);
    expect(scene.remembered).toEqual({ ssid: 'Maple Street', password: 'corvant1' });
    expect(Object.values(scene.progress)).toEqual(Array(5).fill('success'));
    expect(scene.record.isAdding).toBe(false);
  });

  it('reads the home anew also for who goes back while it says that the gateway is bound', async () => {
    scene.wire();
    // The binding succeeded at 5 s and the home would open at 10 s; at 7 s the flow is within that
    // wait.
    await pass(7);
    scene.back();
    expect(scene.story.slice(-2)).toEqual(['7 reload', '7 /welcome']);
  });

  it('calls a network without a password unencrypted', async () => {
    scene.record.key = '';
    scene.onboard();
    await pass(1);
    // The record still says "psk2", but an empty password overrules it.
    expect(scene.details['gateway/cfg/Wi-Fi']).toEqual(['none', 'Maple Street', '']);
  });

  // Each command is given 33 s. The request for the identity is sent twice and so ends at 66 s,
  // the others once. Only silence after the Wi-Fi command leads to the help, as the link itself
  // has proved good by then.
  it.each<[string, keyof Progress, number[], string]>([
    ['gateway/bind', 'connect_gateway', [0, 33], '66 alert please_retry'],
    ['gateway/cfg/sys', 'connect_gateway', [0], '33 alert please_retry'],
    ['gateway/cfg/Wi-Fi', 'config_wifi', [0], '33 show help'],
  ])(
    'blames the Wi-Fi only once it is known when %s gets no answer',
    async (topic, step, sent, end) => {
      delete scene.answers[topic];
      scene.onboard();
      await pass(100);
      // An answer long after the end must not revive the flow: the last line of the story stays
      // the same.
      scene.publish(`${topic}/rsp`, { data: { randomNo: '1', serialNo: 'late' } });
      await pass(100);
      expect([scene.times(topic), scene.story.at(-1)]).toEqual([sent, end]);
      expect(scene.progress[step]).toBe('fail');
    },
  );

  it('tries the link twice, and counts the restart after a deaf gateway', async () => {
    scene.isLinked = false;
    scene.onboard();
    await pass(11);
    // The event alone is no link, as the phone still gets none when it asks. Each of the two tries
    // lasts 13 s, so the end comes at 26 s.
    scene.publish('CmdNetConnected');
    expect(scene.progress).toEqual({ init_gateway: 'retry' });
    await pass(60);
    expect(scene.story).toEqual([
      '0 show progress',
      '13 show progress',
      '26 show none',
      '26 alert please_retry',
    ]);
    // Tells the next search not to settle for the hotspot that the phone is on.
    expect(scene.record.searchesAnew).toBe(true);

    scene = new Scene();
    delete scene.answers['gateway/bind'];
    // The link is there at the start and gone by the second try: 33 s of silence and 13 s without
    // a link make 46 s.
    scene.onboard().isLinked = false;
    await pass(100);
    expect(scene.times('alert please_retry')).toEqual([46]);
  });

  it('waits on after an answer without an identity', async () => {
    // The answer comes but names no gateway. The user is told, and the flow keeps listening until
    // a complete answer arrives at 5 s.
    scene.answers['gateway/bind'] = {};
    scene.onboard();
    await pass(5);
    scene.publish('gateway/bind/rsp', { data: { randomNo: '1', serialNo: 'GW3' } });
    expect(scene.story.slice(-2)).toEqual(['0 sn_empty', '5 gateway/cfg/sys']);
  });

  it('asks on behind the help, half as often, and still succeeds', async () => {
    // The requests start at 4 s and come every 3 s, so the 41st falls at 124 s, just before the
    // help opens at 125 s. One more follows at 127 s, then the gap is six seconds: the 44th, at
    // 139 s, gets the yes.
    scene.replies['bind'] = [...Array<Reply>(43).fill({ code: 801 }), OK];
    scene.onboard();
    await pass(200);
    expect(scene.times('show help')).toEqual([125]);
    expect(scene.times('bind').slice(-4)).toEqual([124, 127, 133, 139]);
    // The help gives way to the progress again as soon as the late yes arrives.
    expect(scene.times('show progress')).toEqual([0, 139]);
    expect(scene.times('/welcome')).toEqual([144]);
  });

  it('offers the help when the phone never leaves the hotspot', async () => {
    scene.ssid = 'Corvant_1';
    scene.onboard();
    await pass(600);
    // The cloud is never asked: without another network there is no way to it. The password isn't
    // remembered either, as it hasn't proved right.
    expect(scene.story.slice(-2)).toEqual(['1 gateway/exitAP', '122 show help']);
    expect(scene.remembered).toBeUndefined();
  });

  it.each([
    ['gives its reason', true, '4 alert 802'],
    ['doesn’t when nobody can tell whether the home has the gateway', false, '4 alert not_known'],
  ])('ends at a refusal, and %s', async (_, hasCloud, end) => {
    // After a refusal the home is read again, since the gateway may already be in it. If that
    // reading fails too, the code would claim more than is known, so "not_known" is shown instead.
    scene.replies['bind'] = [{ code: 802 }];
    scene.hasCloud = hasCloud;
    scene.onboard();
    await pass(600);
    expect(scene.story.slice(-4)).toEqual(['4 bind', '4 reload', '4 show none', end]);
    expect(scene.record.isAdding).toBe(false);
  });

  it('takes no refusal for one when the home has the gateway: only the yes was lost', async () => {
    // The reply to the first request is lost, the second one is refused at 7 s. As the home has
    // GW2 alive, this counts as bound, and the home opens 5 s later.
    scene.replies['bind'] = [null, { code: 802 }];
    scene.online = 'GW2';
    scene.onboard();
    await pass(600);
    expect(scene.story.at(-1)).toBe('12 /welcome');
  });

  it.each([
    [1, 2],
    [2, 1],
  ])("binds a switch gateway as the user's answer says", async (button, keep) => {
    scene.replies['keep?'] = [{ code: 200, body: { checkKeep: 1 } }];
    scene.replies['bind'] = [{ code: 200, body: { engineering: 1 } }];
    scene.onboard('SwitchGateway');
    await pass(20);
    // The details leave out the title: index 0 is the message, 1 and 2 are the two buttons. The
    // first button binds with 2, the second with 1.
    (scene.details['gateway.new_identity_tip'][button] as { handler(): void }).handler();
    await pass(20);
    expect(scene.details['bind'].at(-1)).toBe(keep);
    // Unlike with a hub, the `engineering` mark leads to no restore here, and the flow ends at the
    // naming.
    expect([scene.times('restore'), scene.story.at(-1)]).toEqual([[], '25 name GW2']);
  });

  it("makes a home's first switch gateway its master without a question", async () => {
    // `checkKeep` would call for the question, but a home that no gateway leads leaves no choice:
    // it is bound with 2.
    scene.main = '';
    scene.replies['keep?'] = [{ code: 200, body: { checkKeep: 1 } }];
    scene.onboard('SwitchGateway');
    await pass(20);
    expect(scene.details['bind'].at(-1)).toBe(2);
  });

  describe("an installer's gateway", () => {
    const master = { gatewayId: 'a', status: 1, isMaster: 1, serialNo: 'GW0' };
    // The master is in each list; without an argument the place "b" is still free.
    const places = (...bound: object[]) => ({ code: 200, body: [master, ...bound] });
    const at = (serialNo: string) => places({ gatewayId: 'b', status: 1, isMaster: 0, serialNo });

    // A request without a reply is settled by reading the places again: GW2 in place "b" means
    // that only the yes was lost, and GW9 there that the place is taken, so the flow ends with
    // 2021. While the place stays free, the request is repeated every three seconds.
    it.each<[string, Reply[], Reply[], string]>([
      [
        'once the cloud answers',
        [{ code: 500 }, null, OK],
        [places()],
        '10 /engmode/gateway-install',
      ],
      ['though the yes was lost', [null], [places(), at('GW2')], '4 /engmode/gateway-install'],
      [
        'not when another has come to its place',
        [null],
        [places(), places(), at('GW9')],
        '7 alert 2021',
      ],
      ['not when it has devices', [{ code: 1406 }], [places()], '7 back'],
      ["not when it is another home's", [{ code: 802 }], [places()], '4 alert 802'],
    ])('is bound, %s', async (_, replies, seen, end) => {
      scene.engmode.inUnFinishProgress = true;
      Object.assign(scene.replies, { install: replies, places: seen });
      scene.onboard('SwitchGateway');
      await pass(600);
      expect(scene.details['install']).toEqual([
        { setupId: 'S1', gatewayId: 'b', isMaster: 0, serialNo: 'GW2', randomNo: '4711' },
      ]);
      expect([scene.times('keep?'), scene.story.at(-1)]).toEqual([[], end]);
    });
  });

  it("changes a bound gateway's Wi-Fi, and waits for it also behind the help", async () => {
    scene.record.formPage = 'change_con_type';
    scene.onboard();
    // The old gateway being alive proves nothing. The flow waits for GW2, which comes at 191 s,
    // long after the help has opened.
    scene.online = 'GW1';
    await pass(191);
    scene.online = 'GW2';
    await pass(60);
    // The gateway is already bound, so its identity isn't asked for again.
    expect(scene.times('gateway/bind')).toEqual([]);
    expect(scene.story.slice(-3)).toEqual(['192 reload', '192 show progress', '194 /welcome']);
  });

  // The moments lie between different steps: while the commands run, before the gateway leaves its
  // hotspot mode at 1 s, before the first request to the cloud at 4 s, and between that and the
  // next at 7 s.
  it.each([0, 0.5, 2, 5])('does nothing more when it is left after %d s', async (seconds) => {
    scene.replies['bind'] = [{ code: 801 }];
    scene.onboard();
    await pass(seconds);
    scene.visit.unsubscribe();
    const story = [...scene.story];
    await pass(600);
    expect(scene.story).toEqual(story);
    // Leaving also gives back the shared flags and the link, or the next set-up would find them
    // taken.
    expect(scene.record).toMatchObject({ isAdding: false, holdsLink: false });
    expect(scene.isLinked).toBe(false);
  });
});

describe('another gateway that answers', () => {
  it.each<[string, string, (scene: Scene) => unknown]>([
    ['change_con_type', 'is_other_gateway', (it) => it.onboard()],
    ['change_con_type', 'is_other_gateway', (it) => it.wire()],
    ['init', 'is_other_gateway', (it) => it.wire()],
    ['replace_gateway', 'is_other_gateway', (it) => it.wire()],
    ['replace_gateway', 'is_old_gateway', (it) => it.onboard()],
  ])('is told nothing: %s, %s', async (formPage, code, start) => {
    // Holds the number under both names, as the two commands report it in different fields. GW1 is
    // the old gateway, while GW2 is expected.
    const data = { randomNo: '1', serialNo: 'GW1', sn: 'GW1' };
    Object.assign(scene.answers, { 'gateway/bind': { data }, 'gateway/info': { data } });
    Object.assign(scene, { ssid: 'Corvant_1' });
    scene.record.formPage = formPage;
    start(scene);
    await pass(600);
    // None of the commands that would change the gateway may have gone out before it was
    // recognised.
    expect(scene.story.filter((line) => /cfg|UTC|exitAP/.test(line))).toEqual([]);
    expect(scene.story.at(-1)).toBe(`0 alert ${code}`);
    // The hotspot is put on the list that the search passes over, so it isn't joined again.
    expect(scene.record.refused).toEqual(['Corvant_1']);
  });
});

describe('a replacement', () => {
  beforeEach(() => void (scene.record.formPage = 'replace_gateway'));

  it('hands the newest backup to the new gateway', async () => {
    scene.replies['replace'] = [null, OK];
    scene.onboard();
    await pass(7);
    // A second answer, one second after the first, repeats nothing: "replaced" stays at 6 s, and
    // the home opens 6 s after it, at 12 s.
    scene.publish('gateway/replace/rsp', {});
    await pass(600);
    expect(scene.details['leaves']).toEqual(['GW1', 'GW2']);
    expect(scene.details['replace']).toEqual(['GW1', 'H', '4711', 'GW2']);
    expect(scene.details['link']).toEqual(['H', 'mqtt', 'GW2']);
    // Takes the first backup of the list and only the day of its time: "2026-03-02 04:00:00"
    // becomes "2026-03-02".
    expect(scene.details['gateway/replace']).toEqual(['GW1', 'GW2', '2026-03-02', 'b', 'p']);
    // The first request at 1 s gets no reply, the second one three seconds later does. Only then
    // is GW2 stored as the leading gateway.
    expect(scene.times('store GW2')).toEqual([4]);
    expect(scene.story.slice(-4)).toEqual([
      '6 gateway/replace',
      '6 reload',
      '6 show replaced',
      '12 /welcome',
    ]);
  });

  it('opens the home anew also for who goes back while it says that it is done', async () => {
    scene.onboard();
    await pass(7);
    // It is done at 3 s and would open the home at 9 s; going back opens it at 7 s.
    scene.back();
    expect(scene.story.slice(-2)).toEqual(['3 show replaced', '7 /welcome']);
  });

  it.each([
    ['goes on where an earlier try has failed', 'GW2', '/welcome'],
    ['ends at a refusal', '', 'alert 400'],
    ['waits for no successor after it', '', 'stops waiting for GW2'],
  ])('%s', async (_, online, end) => {
    // The same refusal ends in two ways. If the home already has GW2, an earlier try got through
    // and the flow goes on; if not, the user sees the code, and the wait for the successor is
    // ended as well.
    scene.replies['replace'] = [{ code: 400 }];
    scene.replies['backups'] = [null, ...scene.replies['backups']];
    scene.online = online;
    scene.onboard();
    await pass(600);
    expect(scene.times(end)).toHaveLength(1);
  });

  it('of another gateway leaves the lead where it is', async () => {
    // The home is led by a third gateway, so replacing GW1 must not store GW2 as its leader.
    scene.main = 'GW0';
    scene.onboard();
    await pass(7);
    scene.publish('gateway/replace/rsp', {});
    await pass(600);
    expect([scene.times('store GW2'), scene.times('/welcome')]).toEqual([[], [9]]);
  });

  // An empty list and a refusal end at once, whereas no reply is asked for again for a minute. A
  // reply marked "offline" counts as none, even though it lists a backup.
  it.each<[Reply, ...string[]]>([
    [{ code: 200, body: { backupList: [] } }, '1 alert bk_is_empty', '1 /welcome'],
    [{ code: 547 }, '1 alert 547'],
    [null, '61 alert network_error'],
    [{ code: 200, message: 'offline', body: { backupList: [BACKUP] } }, '61 alert network_error'],
  ])('leads on without a backup: %j', async (reply, ...end) => {
    scene.replies['backups'] = [reply];
    scene.onboard();
    await pass(600);
    expect(scene.story.slice(-end.length)).toEqual(end);
    scene.visit.unsubscribe();
    // Leaving after a failed replacement reads the home anew, here at 600 s and not before.
    expect(scene.times('reload')).toEqual([600]);
  });

  // The error may lie in the answer or in its data: an outer 0 doesn't hide an inner 3.
  it.each([{ error: 3 }, { error: 0, data: { error: 3 } }])('fails with %j', async (answer) => {
    scene.answers['gateway/replace'] = answer;
    scene.onboard();
    await pass(600);
    expect(scene.story.slice(-3)).toEqual(['3 gateway/replace', '3 show none', '3 alert 3']);
  });

  it('sends seven times, also over a broken road, and takes a late answer', async () => {
    delete scene.answers['gateway/replace'];
    scene.onboard();
    await pass(20);
    // From here on the sendings at 23 s and later don't get out, but they count among the seven
    // all the same.
    scene.hasRoad = false;
    await pass(80);
    // Comes at 100 s, well after the alert at 73 s, and is still taken as success: the home opens
    // 6 s later.
    scene.publish('gateway/replace/rsp', {});
    await pass(6);
    expect(scene.times('gateway/replace')).toEqual([3, 13, 23, 33, 43, 53, 63]);
    expect([scene.times('alert gateway_timeout'), scene.times('/welcome')]).toEqual([[73], [106]]);
  });

  it('gives up after a minute without a road', async () => {
    scene.onboard();
    await pass(2);
    // Gone before the first sending, which would be at 3 s. The flow then gives up sooner, at 61 s
    // instead of 73 s.
    scene.hasRoad = false;
    await pass(600);
    expect(scene.story.at(-1)).toBe('61 alert gateway_timeout');
  });
});

describe('a set-up by cable', () => {
  // A wired set-up goes on over the same hotspot, so the phone stays on it when the page changes.
  // If the user has gone back to the configuration by then, or the set-up is wireless, the phone
  // has to leave it.
  it.each([
    ['wired', '', false],
    ['wired', '/manage/gateway-config', true],
    ['wireless', '', true],
  ])(
    'takes over the hotspot, unless the user is faster: %s %s',
    async (connectType, back, leaves) => {
      Object.assign(scene.record, { connectType, formPage: 'change_con_type' });
      scene.onboard();
      await pass(0.5);
      if (back) scene.run.app.navigator.navigateBack(back);
      scene.visit.unsubscribe();
      expect(scene.story.includes('0 leave')).toBe(leaves);
    },
  );

  // A binding succeeds at 5 s and opens the home at 10 s. Whatever stays without result ends at
  // 181 s, while a refusal or a lost link ends at once.
  it.each<[string, (scene: Scene) => unknown, string]>([
    ['binds', () => undefined, '10 /welcome'],
    ['replaces', (it) => (it.record.formPage = 'replace_gateway'), '10 /welcome'],
    ['has lost its link', (it) => (it.isLinked = false), '0 alert please_retry'],
    ['gets no answer', (it) => delete it.answers['gateway/cfg/sys'], '181 timeout'],
    [
      'is asked only what one without a home answers',
      (it) => delete it.answers['gateway/info'],
      '10 /welcome',
    ],
    ['is never heard of', (it) => (it.replies['bind'] = [{ code: 801 }]), '181 timeout'],
    ['is refused', (it) => (it.replies['bind'] = [{ code: 802 }]), '5 alert 802'],
    ['never comes back', (it) => (it.record.formPage = 'change_con_type'), '181 timeout'],
  ])('%s', async (_, prepare, end) => {
    prepare(scene);
    scene.wire();
    await pass(190);
    // Appears only after the limit of 181 s, so a flow that has timed out must not take it for a
    // late success.
    scene.online = 'GW2';
    await pass(600);
    expect(scene.story.at(-1)).toBe(end);
  });
});
