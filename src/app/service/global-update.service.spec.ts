/*
 * Feeds the loading and following of a home from outside, through the cloud's answers, the copy on
 * the phone and messages on the event bus, and compares what the home and the services around it
 * hold afterwards. `at` is a new TestHome for each test, with the simulator, cloud calls that a
 * test can replace, and a record of the updates that were published; `heard` collects the
 * callbacks in their order. Time is faked, so whatever waits for a timer goes on when a test moves
 * the clock. A replaced cloud call must be in place before the load that is to use it.
 */
import { TestBed } from '@angular/core/testing';
import { Subject, of, tap } from 'rxjs';
import { APPLIANCES } from '../../../simulator/infrared/catalogue';
import { TestHome } from '../../test-home';
import { CmdApiService } from './cmd/cmd-api.service';
import { DeviceService } from './device.service';
import { EngmodeService } from './engmode.service';
import { CmdShadowEvent } from './event/cmd-events';
import { EventBusService } from './event/event-bus.service';
import { GatewayService } from './gateway.service';
import { HomeKnowledge } from './home/home-knowledge';
import { IntelligentService } from './intelligent.service';
import { thingShadow } from './model/home';
import type { Result } from './model/result';
import type { HomeSettings, UserSettings } from './model/user-settings';
import type { WidgetCard, WidgetConfig } from './model/widgets';
import { CertificateHelperService } from './helper/certificate-helper.service';
import { SecurityService } from './security.service';
import { StorageService } from './storage.service';
import { UserService } from './user.service';

let at: TestHome;
let heard: string[];
const done = () => void heard.push('done');
const fail = () => void heard.push('fail');
const hide = () => void heard.push('hide');

beforeEach(() => {
  // Comes before TestHome is built, so that timers and dates used while it is being set up belong
  // to the fake clock as well.
  vi.useFakeTimers();
  at = new TestHome();
  heard = [];
});

/**
 * Reads the record at the time of the call. A test can therefore empty it with `at.heard.length =
 * 0` and see just what came later.
 */
const actions = () => at.heard.map(({ action }) => action);
/**
 * Keeps the order in which the home holds its devices, so the comparisons below check that order,
 * too.
 */
const listed = () => at.home.getDevices().map(({ id, type }) => `${id} ${type}`);

describe('loading the things of a home', () => {
  it('fills the home, and all who keep something of it', () => {
    at.updates.getThingShadowByHttp(done, fail, hide);

    // The notice goes away before the success is told; toEqual on a list would fail the other way
    // round.
    expect(heard).toEqual(['hide', 'done']);
    expect(actions()).toEqual(['things_update']);
    const hub = at.sim.mainGateway;
    expect(at.home.getGatewayInfo()).toMatchObject({
      id: hub,
      type: 'Gateway_COO',
      version: { DateCode: '41104' },
    });
    expect(at.home.getHomeGateway()?.serialNo).toBe(hub);
    expect(Object.keys(at.home.getSubGateway()!)).toHaveLength(1);
    expect(TestBed.inject(DeviceService).getRS485Configs(at.idOf('Wired gateway'))).toHaveLength(2);
    expect(TestBed.inject(SecurityService).getSecurityRange()).toHaveLength(2);
    const scenes = TestBed.inject(IntelligentService);
    expect(scenes.getLinkageList().map(({ id }) => id)).toEqual(['1']);
    expect(scenes.getLightGroupList().map(({ id }) => id)).toEqual(['2']);
    // 999 is the automation that carries the state of the security: a later test switches it on
    // and reads it back through getCurrentSecurityEnable.
    expect(scenes.getAutoList(true, true).map(({ id }) => id)).toEqual(['999', '1']);
    expect(scenes.getAutoList(false)).toEqual([]);
  });

  // Each row gives a raw answer and the list that must come of it. Under two gateways the first
  // entry counts: `a` stays a light though S2 calls it a tv. T2 appears twice, as a gateway and as
  // a switch, while T1, a master without devices, gives nothing. In the last row the empty lock is
  // the one entry that yields something.
  it.each<[string, object, string[]]>([
    [
      'a lock without a type',
      { L1: { lock: { alive: 1 } }, L2: { lock: { type: 'Lock_K481' } } },
      ['L1 Lock', 'L2 Lock_K481'],
    ],
    [
      'a device that two gateways list, as the first one knows it',
      {
        S1: {
          gateway: { type: 'BlemeshGateway' },
          devices: { a: { reported: { type: 'light' } } },
        },
        S2: { gateway: { type: 'BlemeshGateway' }, devices: { a: { reported: { type: 'tv' } } } },
      },
      ['S1 BlemeshGateway', 'a light', 'S2 BlemeshGateway'],
    ],
    [
      'a second panel, but no master that has no devices yet',
      {
        T1: { gateway: { type: 'TouchPanelGateway', isMaster: 1 } },
        T2: { gateway: { type: 'TouchPanelGateway', isMaster: 0 } },
      },
      ['T2 TouchPanelGateway', 'T2 VeltaSwitch_2gang'],
    ],
    [
      'whatever makes sense among things that do not',
      { a: null, b: {}, c: { gateway: { type: 'new' } }, d: { devices: [] }, e: { lock: {} } },
      ['e Lock'],
    ],
  ])('shows %s', (_, things, expected) => {
    at.sim.shadow = () => things as never;
    at.updates.getThingShadowByHttp();
    expect(listed()).toEqual(expected);
  });

  it('renews the certificate of a gateway once for loads that come in a row', () => {
    // Holds the callback of the latest request. The mock just stores it, so a request stays open
    // until the test answers it.
    let answer = (isThere: boolean): unknown => isThere;
    const load = vi
      .spyOn(TestBed.inject(CertificateHelperService), 'loadCertificate')
      .mockImplementation((_, __, callback) => void (answer = callback!));
    at.sim.shadow = () => ({ G1: { gateway: { type: 'Gateway' }, devices: {} } }) as never;
    const asked = () => {
      at.updates.getThingShadowByHttp();
      return load.mock.calls.length;
    };

    // The counts are totals: the second load adds no request while the first is still open.
    expect([asked(), asked()]).toEqual([1, 1]);
    // A failed request no longer holds the next one back, so the following load raises the total
    // to 2.
    answer(false);
    expect(asked()).toBe(2);
    // The second request has had no answer. After a minute it stops blocking, and the next load
    // asks a third time.
    vi.advanceTimersByTime(60_000);
    expect(asked()).toBe(3);
  });

  it('leaves nothing of a home that has lost everything', () => {
    // Fills the home first; without that, the empty lists below would prove nothing.
    at.open();
    at.sim.shadow = () => ({});
    at.updates.getThingShadowByHttp(done);

    expect(heard).toEqual(['done']);
    expect([listed(), at.home.getGatewayInfo(), at.home.getHomeGateway()]).toEqual([
      [],
      undefined,
      undefined,
    ]);
    expect(TestBed.inject(IntelligentService).getLinkageList()).toEqual([]);
  });

  it('changes nothing when the answer comes to another home, but takes the notice away', () => {
    const answer = new Subject<Result>();
    at.cloud['getAllShadow'] = () => answer;
    at.updates.getThingShadowByHttp(done, fail, hide);
    // The home changes between the question and its answer. Neither `done` nor `fail` runs then,
    // and nothing of the lock L1 may show up in the new home.
    at.home.setHomeInfo({ homeId: 'next' });
    answer.next({ code: 200, body: { L1: { lock: {} } } });

    expect(heard).toEqual(['hide']);
    expect([listed(), actions()]).toEqual([[], []]);
    // That this fails shows that the late answer wasn't kept as a copy for the new home either.
    at.updates.getShadowFromCache(done, fail);
    expect(heard).toEqual(['hide', 'fail']);
  });

  it.each([
    ['no reply', null, true],
    ['a refusal', { code: 500, body: {} }, true],
    ['the word that the home is not the user’s', { code: 547, body: {} }, false],
  ])('after %s, starts with what the phone has kept: %s', (_, reply, isKept) => {
    at.updates.getThingShadowByHttp();
    // Finishes whatever the first load has left to a timer before the cloud's answers turn bad.
    vi.runAllTimers();
    const before = listed();
    at.cloud['getAllShadow'] = () => of(reply);
    at.updates.getThingShadowByHttp(done, fail);
    at.updates.getThingShadowByHttp();
    expect(listed()).toEqual(before);
    // Code 547 is the one case here that is published as an error and costs the kept copy. No
    // reply and code 500 leave both the shown home and the copy as they were.
    expect(actions().includes('things_error')).toBe(!isKept);

    // With the devices gone from memory, a list that comes back can stem from nothing but the
    // copy.
    at.home.clearDeviceInfo();
    at.updates.getShadowFromCache(done, fail);
    // The first 'fail' is that of the load above; the second load was given no callbacks and adds
    // nothing.
    expect(heard).toEqual(['fail', isKept ? 'done' : 'fail']);
    if (isKept) expect(listed()).toEqual(before);
  });

  it('shows nothing of the home before while the next one loads', () => {
    at.open();
    at.home.setHomeInfo({ homeId: 'next' });
    at.updates.getShadowFromCache();
    expect([listed(), at.home.getRooms(), at.home.getGatewayInfo()]).toEqual([[], [], undefined]);
  });

  it('forgets what the gateway of the home before has kept', () => {
    at.updates.getThingShadowByHttp();
    at.home.setHomeInfo({ homeId: 'next' });
    // The next home has a lock but no gateway, so no new automations replace the old ones.
    // Anything left in the list would be the former gateway's.
    at.sim.shadow = () => ({ L1: { lock: {} } });
    at.updates.getThingShadowByHttp();
    expect(TestBed.inject(IntelligentService).getAutoList(true, true)).toEqual([]);
  });
});

describe('an older state of the home', () => {
  const lamp = () => at.device('Reading lamp')?.payload?.status;
  const press = (on: number) => {
    // Goes through the simulator, as a press on the real switch would; the half second lets its
    // report arrive at the home.
    at.sim.operate(at.idOf('Reading lamp'), { status: { 1: on } });
    vi.advanceTimersByTime(500);
  };
  /** Asks the cloud, whose answer tells the home as it is now, and comes when the test says. */
  function ask(message?: string): () => void {
    const answer = new Subject<Result>();
    // Copied when the question is put. Without the clone, later presses could change the body as
    // well, and the answer would no longer be an old one.
    const body = thingShadow(structuredClone(at.sim.shadow()));
    const usual = at.cloud['getAllShadow'];
    at.cloud['getAllShadow'] = () => answer;
    at.updates.getThingShadowByHttp(done, fail);
    // Puts the usual call back at once, so that this single question stays open and later loads
    // are answered normally.
    at.cloud['getAllShadow'] = usual;
    return () => answer.next({ code: 200, message, body });
  }

  beforeEach(() => {
    at.open();
    // Starts with the lamp off: a 1 later on can come from a newer report, but not from the state
    // that was copied by ask.
    press(0);
  });

  it('loses to the reports that have overtaken it, which nobody hears twice', () => {
    const answer = ask();
    press(1);
    TestBed.inject(EventBusService).publish(CmdShadowEvent.UpdateAccepted, {
      gatewayType: 'gateway',
      gateway: at.sim.mainGateway,
      data: {
        topic: '',
        state: { reported: { gateway: { alive: 0 }, automation: { 999: { enable: 1 } } } },
      },
    });
    // The reports have been published by now. Clearing the record here makes a second telling by
    // the answer visible.
    at.heard.length = 0;
    answer();

    // The answer still says 0 for the lamp, but the report with 1 came after the question and
    // wins.
    expect(lamp()).toEqual({ 1: 1 });
    expect(at.home.getGatewayInfo()?.alive).toBe(0);
    expect(TestBed.inject(SecurityService).getCurrentSecurityEnable()).toBe(1);
    expect(actions()).toEqual(['things_update']);
  });

  it('loses to the answer to a later question', () => {
    const answer = ask();
    at.sim.shadow = () => ({ L1: { lock: {} } });
    at.updates.getThingShadowByHttp();
    answer();
    // The `done` belongs to the first question, as the second had no callbacks. Its caller is told
    // although the content is passed over in favour of the newer lock.
    expect([listed(), heard]).toEqual([['L1 Lock'], ['done']]);
  });

  it('that was kept fills an empty home only, and the cloud is asked again', () => {
    const kept = {
      code: 200,
      message: 'offline',
      body: thingShadow(structuredClone(at.sim.shadow())),
    };
    const usual = at.cloud['getAllShadow'];
    at.cloud['getAllShadow'] = () => of(kept);
    press(1);
    at.updates.getThingShadowByHttp(done, fail);
    at.updates.getShadowFromCache();
    // Neither the old answer nor the copy may overwrite a home that is filled, so the lamp stays
    // on and the load counts as failed.
    expect([lamp(), heard]).toEqual([{ 1: 1 }, ['fail']]);

    at.home.clearData();
    at.updates.getThingShadowByHttp(done, fail);
    // Now the home is empty, and the old state with the lamp off is better than nothing: it is
    // shown, and the load succeeds.
    expect([lamp(), heard]).toEqual([{ 1: 0 }, ['fail', 'done']]);
    at.cloud['getAllShadow'] = usual;
    // The test doesn't load again itself. Within these two seconds the cloud is asked anew, and
    // its current answer turns the lamp back to 1.
    vi.advanceTimersByTime(2000);
    expect(lamp()).toEqual({ 1: 1 });
  });

  it('is fresh only as the cloud has told it just now, of the home that is still shown', async () => {
    const body = thingShadow(structuredClone(at.sim.shadow()));
    at.home.clearData();
    at.cloud['getAllShadow'] = () => of({ code: 200, message: 'offline', body });
    // The list is built from left to right, so the devices are counted after the reading. False
    // with devices present means: shown, but not fresh.
    expect([await at.updates.readThings(), at.home.getDevices().length > 0]).toEqual([false, true]);
    at.cloud['getAllShadow'] = () => of({ code: 200, body });
    expect(await at.updates.readThings()).toBe(true);
    at.home.setHomeInfo(undefined);
    expect(await at.updates.readThings()).toBe(false);
  });
});

it('asks the cloud once about a row of commands that nobody has confirmed', () => {
  // May name `answer` ahead of its declaration, since the function runs only when the cloud is
  // asked.
  const ask = vi.fn(() => answer);
  const answer = new Subject<Result>();
  at.cloud['getAllShadow'] = ask;
  // The looks come at 0, 500 and 1000 ms and share one open question; their callbacks wait for its
  // answer.
  for (const ms of [0, 500, 500]) {
    vi.advanceTimersByTime(ms);
    at.updates.lookAtHome(done);
  }
  expect(heard).toEqual([]);
  answer.next({ code: 200, body: thingShadow(at.sim.shadow()) });
  // So soon after an answer no new question is put: the callback comes at once, as the fourth, and
  // the count stays at 1.
  at.updates.lookAtHome(done);
  expect([heard.length, ask.mock.calls.length]).toEqual([4, 1]);

  vi.advanceTimersByTime(3000);
  at.updates.lookAtHome(done);
  expect(ask).toHaveBeenCalledTimes(2);
});

describe('one odd record', () => {
  const type = 'Switch_1gang';
  const payload = { status: { 1: 1 } };
  /** What comes in, and what the home holds of it. */
  const ODD: [string, unknown, object | undefined][] = [
    ['a text', 'on', undefined],
    ['a list', [null], undefined],
    ['no type', { alive: 1, payload }, undefined],
    ['a number for the type', { type: 7 }, undefined],
    ['a type that every table seems to know', { type: 'constructor' }, undefined],
    ['a type of the future', { type: 'Robot' }, { type: 'Robot' }],
    ['no status', { type, payload: { status: null } }, { type, payload: {} }],
    [
      'texts for what is on',
      { type, payload: { status: { 1: '1' }, FreshAir: { status: '0' } } },
      { type, payload: { status: { 1: 1 }, FreshAir: { status: 0 } } },
    ],
    ['a text for the payload', { type, payload: 'on' }, { type }],
    ['a number for the model', { type, modelId: 16 }, { type, modelId: '16' }],
    ['a record for the model', { type, modelId: {} }, { type }],
    ['no version', { type, version: null }, { type }],
    [
      'a number for the firmware',
      { type, version: { DateCode: 4 } },
      { type, version: { DateCode: '4' } },
    ],
    ['a text for "alive"', { type, alive: '0' }, { type, alive: 0 }],
    ['a list with null', { type, signalList: [null] }, { type, signalList: [] }],
  ];
  const report = (devices: object) =>
    TestBed.inject(EventBusService).publish('device/report', {
      gatewayType: 'gateway',
      data: { topic: 'device/report', data: devices },
    });
  // The ways by which devices get into the home. The same records go down each of them and must
  // come out alike, whether they were told by the cloud, kept as text or reported by the gateway.
  const ROADS: Record<string, (devices: object) => void> = {
    cloud: (devices) => {
      at.sim.shadow = () => ({ G1: { gateway: { type: 'Gateway' }, devices } }) as never;
      at.updates.getThingShadowByHttp();
    },
    store: (devices) => {
      // The copy is a JSON text with the things under `body`, stored under the home's id, so it
      // passes through parsing before it is checked.
      const copy = JSON.stringify({ body: { G1: { gateway: { type: 'Gateway' }, devices } } });
      TestBed.inject(StorageService).setLocalStorageItem(`${at.sim.homeId}_shadow`, copy);
      at.updates.getShadowFromCache();
    },
    gateway: report,
  };

  describe.each(Object.keys(ROADS))('from the %s', (road) => {
    it.each(ODD)('%s', (_, odd, expected) => {
      // Subscribes to the bus; without it a report from the gateway would reach nobody.
      at.updates.init();
      // The sound device travels beside the odd one to show that a bad record doesn't cost its
      // neighbours.
      ROADS[road]({ odd, sound: { type, payload } });

      const {
        type: held,
        modelId,
        alive,
        version,
        signalList,
        payload: state,
      } = at.home.getDeviceById('odd') ?? {};
      // toEqual treats an undefined field like a missing one. So a record that was refused equals
      // {}, and a model 16 must be held as the text '16'.
      expect({ type: held, modelId, alive, version, signalList, payload: state }).toEqual(
        expected ?? {},
      );
      expect(at.home.getDeviceById('sound')).toMatchObject({ payload });
    });
  });

  it.each(ODD)('takes nothing from a device that is there: %s', (_, odd) => {
    at.updates.init();
    report({ odd: { type, payload } });
    report({ odd });
    // Looks at the payload alone, and lets it have more in it: a row may change the type or add a
    // status, but switch 1 must still be on.
    expect(at.home.getDeviceById('odd')).toMatchObject({ payload });
  });
});

/** A remote of the demo home. */
const TELEVISION = `${APPLIANCES['tv'].rid}-9`;

describe('what the user has made', () => {
  /** Gone is one that the home no longer has; the remote comes with the rooms. */
  const GONE = { deviceId: 'gone', switchIndex: 0 };
  const REMOTE = { deviceId: TELEVISION, switchIndex: 0 };
  const NEW = { deviceId: 'new', switchIndex: 0 };
  // Code 200 alone doesn't make an answer fresh: the message 'offline' marks one that was kept
  // from before.
  const offline = (body: unknown) => () => of({ code: 200, message: 'offline', body });

  // The last column is what the cloud holds in the end. GONE may go only when rooms and things
  // were both told fresh and in full; in doubt it stays, as a star that is removed would be lost
  // on the user's other phones, too.
  it.each<[string, (add: (star: object) => void) => void, object[]]>([
    ['loses what is gone from a home of which all is known', () => undefined, [REMOTE]],
    [
      'keeps what another phone has added since the rooms were told',
      () => {
        const rooms = at.cloud['getRooms'];
        at.cloud['getRooms'] = () => {
          // Only the first question gets an empty list; this one puts the usual call back. REMOTE
          // can then be found by asking again, and has to survive.
          at.cloud['getRooms'] = rooms;
          return at.reply(() => []);
        };
      },
      [REMOTE],
    ],
    [
      'keeps what another phone adds while the things are told',
      (add) => {
        const things = at.cloud['getAllShadow'];
        // The star is added while the answer is on its way, so the things don't know NEW. That
        // mustn't count as proof that it is gone.
        at.cloud['getAllShadow'] = () => things().pipe(tap(() => add(NEW)));
      },
      [REMOTE, NEW],
    ],
    [
      'stays while the rooms are not known',
      () => (at.cloud['getRooms'] = () => of(null)),
      [GONE, REMOTE],
    ],
    [
      'stays when the rooms are old ones',
      () => (at.cloud['getRooms'] = offline([])),
      [GONE, REMOTE],
    ],
    [
      'stays when a device, or the hub of a remote, was passed over',
      () => {
        // Records without a type aren't shown, yet they were told. What is missing from the list
        // may therefore still exist, and so may a remote whose hub was passed over.
        const devices = { gone: { alive: 1 }, [at.idOf('Media remote')]: { alive: 1 } };
        at.sim.shadow = () => ({ G1: { devices } }) as never;
      },
      [GONE, REMOTE],
    ],
    [
      'stays when the things are old ones',
      () => (at.cloud['getAllShadow'] = offline({})),
      [GONE, REMOTE],
    ],
  ])('%s: favourites', async (_, prepare, expected) => {
    const { homeId } = at.sim;
    let stars: object[] = [GONE, REMOTE];
    at.cloud['getRawDataService'] = () =>
      at.reply(() => ({ info: { [homeId]: { commonDevice: stars }, other: { x: 1 } } }));
    at.cloud['setRawDataService'] = ({ info }: { info: UserSettings }) =>
      at.reply(() => {
        // What is saved covers several homes at once, so the part of the other one has to go along
        // unchanged.
        expect(info['other']).toEqual({ x: 1 });
        stars = (info[homeId] as HomeSettings).commonDevice!;
      });
    // The phone knows the stars from before.
    await TestBed.inject(HomeKnowledge).renew('settings');
    // Adds the star once, however often the things are asked for, and makes a new list, so that
    // one handed out before doesn't change afterwards.
    prepare((star) => stars.includes(star) || (stars = [...stars, star]));
    at.open();
    // Moves no time, but lets the promises that are waiting run on.
    await vi.advanceTimersByTimeAsync(0);

    expect(stars).toEqual(expected);
  });
});

describe('the home-screen widgets', () => {
  const item = (id: string) => ({ id, name: '', icon: '' });
  const cards = (scene: string): WidgetCard[] => [
    { type: 'android_device_1', items: [item('gone'), item(TELEVISION)] },
    { type: 'android_scene_1', items: [item('gone'), item(scene)] },
  ];

  // The last column lists the ids left on the device card and on the scene card. Each card is
  // judged by its own source: unread scenes keep the lost scene, but the lost device still goes,
  // and the other way round with the rooms.
  it.each<[string, () => void, [device: string[], scene: string[]]]>([
    ['nothing was read for an hour', () => undefined, [[TELEVISION], ['home']]],
    [
      'the scenes can’t be read',
      () => (at.cloud['getSceneList'] = () => of({ code: 500, body: [] })),
      [[TELEVISION], ['gone', 'home']],
    ],
    [
      'the rooms can’t be read',
      () => (at.cloud['getRooms'] = () => of(null)),
      [['gone', TELEVISION], ['home']],
    ],
  ])('lose only what is surely gone when %s', async (_, prepare, expected) => {
    const user = TestBed.inject(UserService);
    const save = vi.spyOn(user, 'setWidgetData').mockReturnValue(of({ code: 200, body: null }));
    at.open();
    // Changes the date without firing timers, so what was read on opening is simply an hour old.
    vi.setSystemTime(Date.now() + 3_600_000);
    // On another phone, which has put them on the widgets, too.
    const home = at.sim.addScene({ sceneName: 'New' }).id;
    // The scene was made in the simulator after the home was opened. The phone must read the
    // scenes again, or it would take this one for gone.
    const stored = { homeId: at.sim.homeId, android_os: { cards: cards(home) } } as WidgetConfig;
    user.currentWidgetsData = stored;
    prepare();

    const left = await at.updates.widgetCompareAndUpdate(cards(home));

    const ids = left.map(({ items }) => items.map(({ id }) => (id === home ? 'home' : id)));
    expect(ids).toEqual(expected);
    // setWidgetData gets a function that turns the stored settings into new ones. Applied here, it
    // must give the same cards as were returned, and a single call may have been made.
    expect(save.mock.calls.map(([change]) => change(stored)!.android_os.cards)).toEqual([left]);
    expect(await at.updates.widgetCompareAndUpdate([])).toEqual([]);
  });
});

describe('following a home', () => {
  const publish = (topic: `${string}/${string}`, data: object) =>
    TestBed.inject(EventBusService).publish(topic, {
      topic,
      gatewayType: 'gateway',
      data: { topic, data },
    });
  const report = (id: string) => ({
    [id]: { type: 'Switch_1gang', payload: { status: { 1: 1 } } },
  });

  it('hears each report once, however often it starts', () => {
    at.open();
    at.updates.init();
    publish('device/report', report(at.idOf('Reading lamp')));
    // A second subscription by the repeated init would show here as a second 'update_device'.
    expect(actions()).toEqual(['update_device']);
    expect(at.device('Reading lamp')?.payload?.status).toEqual({ 1: 1 });
  });

  it('loads all anew through the cloud, and gives a gateway near by the time', () => {
    const sent: unknown[] = [];
    // A time between two full seconds: 1_754_000_001_600 ms is sent as 1_754_000_002 s, so it is
    // rounded and not cut off.
    vi.setSystemTime(1_754_000_001_600);
    const commands = TestBed.inject(CmdApiService);
    // `push` returns the new length, which `!!` turns into true, as if the command had gone out.
    vi.spyOn(commands, 'updateUTC').mockImplementation((time) => !!sent.push(time));
    vi.spyOn(commands, 'gatewayInfo').mockImplementation(() => !!sent.push('info'));
    at.updates.init();
    const bus = TestBed.inject(EventBusService);
    bus.publish('WssConnected');
    bus.publish('WsConnected');
    // Which one it is that is being set up isn't known yet.
    TestBed.inject(GatewayService).holdsLink = true;
    bus.publish('WsConnected');
    // Both kinds of connection send the time and then ask who is there. While the link of a set-up
    // is held, the time is left out and the question remains.
    expect(sent).toEqual([1_754_000_002, 'info', 1_754_000_002, 'info', 'info']);
    // A gateway near by doesn't make the things load; that starts with MqttConnected.
    expect(listed()).toEqual([]);

    bus.publish('MqttConnected');
    expect(listed().length).toBeGreaterThan(90);
  });

  it('knows the gateway near by, if it has one, by its serial number and version', () => {
    at.updates.init();
    publish('gateway/info/rsp', { sn: 'GW1', ver: '1.7.2', more: 1 });
    // The home has no gateway yet, and a reply alone mustn't give it one.
    expect(at.home.getGatewayInfo()).toBeUndefined();

    at.home.setGatewayInfo({ id: 'GW1', type: 'Gateway_COO' });
    publish('gateway/info/rsp', { sn: 'GW1', ver: '1.7.2', more: 1 });
    const known = { sn: 'GW1', ver: '1.7.2' };
    // The type is carried over from before and `alive` becomes 1, while `more` and the former `id`
    // are not in the result.
    expect(at.home.getGatewayInfo()).toEqual({ ...known, type: 'Gateway_COO', alive: 1 });
    expect(TestBed.inject(EngmodeService).getGatewayInfo()).toEqual(known);
  });

  it("doesn't take a gateway that is being set up for the home's", () => {
    at.updates.init();
    at.home.setGatewayInfo({ id: 'GW1', type: 'Gateway_COO', alive: 0 });
    TestBed.inject(GatewayService).holdsLink = true;
    publish('gateway/info/rsp', { sn: 'GW2', ver: '1.7.2' });
    expect(at.home.getGatewayInfo()).toEqual({ id: 'GW1', type: 'Gateway_COO', alive: 0 });
    // The reply isn't lost: the installer's service learns of GW2 although the home keeps GW1,
    // with `alive` still 0.
    expect(TestBed.inject(EngmodeService).getGatewayInfo().sn).toBe('GW2');
  });

  it('shows an installer what the gateway near by tells', () => {
    at.updates.init();
    const engmode = TestBed.inject(EngmodeService);
    publish('device/report', report('a'));
    publish('scene/report', { 1: { name: 'Home' } });
    // Outside the installer's mode reported devices are not collected, but scenes are.
    expect([engmode.getDevices(), engmode.getScenes().length]).toEqual([[], 1]);

    engmode.setInEngmode();
    at.heard.length = 0;
    publish('device/report', { ...report('a'), VIRTSECURITYNODE: { type: 'x' } });
    // Has no type and another switch, so it must be merged into the device that is known: { 1: 1 }
    // and { 2: 1 } give both.
    publish('device/report', { a: { payload: { status: { 2: 1 } } } });
    // Null takes a scene away: scene 1, known since the first report, is gone and scene 2 remains.
    publish('scene/report', { 1: null, 2: { name: 'Leave' } });
    publish('room/report', { 7: { name: '2-Hall' } });

    expect(engmode.getDevices()).toMatchObject([{ id: 'a', payload: { status: { 1: 1, 2: 1 } } }]);
    expect(engmode.getScenes()).toMatchObject([{ id: '2', name: 'Leave' }]);
    expect(engmode.getRooms()).toMatchObject([{ id: '7', name: '2-Hall' }]);
    // The home's own updates can land in the same record, hence the filter by source. The scenes
    // changed without an entry of their own.
    const told = at.heard.filter(({ source }) => source === 'engmode').map(({ action }) => action);
    expect(told).toEqual(['add_device', 'update_device', 'add_room']);
  });
});
