/*
 * Checks the records that Items builds from a template, then runs a Distribution against a mocked
 * cloud under fake time. The first half compares requests built from fixed fixtures. In the second
 * half, setUp shares one status map between the cloud's answers and its request handlers, so a
 * request that was taken shows as done at the next look. A test reads the state with enter, sets
 * the work going with start, and moves the clock with pass. Faults are queued through the Once
 * variants of the mocks, so they have to be in place before the call that is to meet them.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { BatchInstallProgress, SetupGatewayState } from '../../../service/model/installation';
import type { CloudScene } from '../../../service/model/scene';
import { Visit } from '../../../utils/visit';
import { Distribution, type DistributionPorts, IDLE, type Trouble } from './distribution';
import { Items, type Planned } from './items';

const device = (type: string) => ({ name: 'Planned', type, icon: 'lamp' });
const on = (id: string, type = 'VeltaSwitch_1gang') => ({
  id,
  type: 'device',
  payload: { status: { 1: 1 } },
  device: device(type),
});
/**
 * Has no device, so a scene request takes the branch for classify 'security' and fills in the
 * master's serial number as gateway.
 */
const arm = { id: 'VIRTSECURITYNODE', type: 'security', classify: 'security', gateway: '' };
const timer = { type: 'timer', payload: { time: '22:30', repeat: [1, 0, 0, 0, 0, 0, 0] } };
const monday = { wholeDay: 0, start: '10:00', end: '12:00', repeat: [1, 0, 0, 0, 0, 0, 0] };

/**
 * Ids are unique only within a kind: '2' is a gateway where a device step names it, and the empty
 * scene where a scene step does. Scene '9' isn't planned at all, so both scene steps '2' and '9'
 * have to drop out of the automation.
 */
const PLANNED = {
  devices: ['3', '4'].map((id) => ({ id, ...device('VeltaSwitch_1gang') })),
  scenes: [
    { id: '1', name: 'Back', actionNum: 2, missed: false, lists: [on('3'), on('4'), arm] },
    { id: '2', name: 'Empty', actionNum: 0, lists: [] },
  ],
  automation: [
    {
      id: '7',
      name: 'Night',
      logic: 'or',
      trigger: JSON.stringify([timer, on('3')]),
      action: JSON.stringify([
        on('3'),
        on('4'),
        on('2', 'VeltaSwitch_2gang'),
        { type: 'scene', id: '1' },
        { type: 'scene', id: '2' },
        { type: 'scene', id: '9' },
        { type: 'notification', payload: 'Night has run' },
      ]),
      validTime: JSON.stringify(monday),
    },
  ],
} as unknown as Planned;

/**
 * The master comes second, so it has to be found by isMaster and not by its position.
 */
const GATEWAYS: SetupGatewayState[] = [
  { gatewayId: '2', status: 1, isMaster: 0, serialNo: 'SG', homeId: 'h' },
  { gatewayId: '1', status: 1, isMaster: 1, serialNo: 'TP', homeId: 'h' },
];
const real = { type: 'Switch_1gang', name: 'Real', icon: 'bulb' };
/**
 * Device '3' hangs on gateway '2', which resolves to 'SG'. Device '4' names gateway '9', which
 * isn't among GATEWAYS, so its actions fall back to the master 'TP'.
 */
const JOINED: BatchInstallProgress['finish'] = [
  { ...real, deviceId: '3', serialNo: 'aa', modelId: '_TZ321A_ilwia3d9', gatewayId: '2' },
  { ...real, deviceId: '4', serialNo: 'bb', modelId: 'ZEL001', gatewayId: '9' },
];
const ranges = { getRangeText: () => '', isValidRange: () => true };
const itemsWith = (joined = JOINED, planned = PLANNED) =>
  new Items(planned, GATEWAYS, joined, ranges);

describe('the requests for a template', () => {
  const items = itemsWith();
  const [scene, automation] = items.all;
  // What the cloud has made of the scenes: a step that runs scene '1' must carry 'made-1' instead.
  const created = [{ id: '1', status: 1, sceneId: 'made-1' }];

  it('name the real devices of a scene, and leave out one without actions', () => {
    const entry = { type: 'device', payload: { status: { 1: 1 } }, gateway: 'TP', device: real };
    expect(items.all.map(({ shown }) => shown.name)).toEqual(['Back', 'Night']);
    expect(items.request(scene, [])).toEqual({
      id: '1',
      actionNum: 2,
      homeId: 'h',
      conditions: [{ type: 'manual' }],
      sceneName: 'Back',
      sceneType: 'scene',
      action: [
        { ...entry, id: 'aa', deviceId: '3' },
        { ...entry, id: 'bb', deviceId: '4' },
        { ...arm, gateway: 'TP' },
      ],
    });
    // toMatchObject also compares the length of an array, so this proves that 'bb' gets no
    // command: its modelId isn't one that needs it.
    expect(items.alignments(scene)).toMatchObject([{ id: 'aa', gateway: 'TP' }]);
  });

  it('hand each action of an automation to whoever carries it out', () => {
    // Seven planned actions become five, without scenes '2' and '9'. Step '2' is the gateway
    // itself: it gets the serial number 'SG' but keeps its template type, as a gateway record has
    // none.
    expect(items.request(automation, created)).toMatchObject({
      enable: 1,
      logic: 'or',
      sceneType: 'auto',
      trigger: [timer, { id: 'aa' }],
      action: [
        { id: 'aa', gateway: 'SG', classify: 'device', type: 'Switch_1gang' },
        { id: 'bb', gateway: 'TP' },
        { id: 'SG', gateway: 'TP', type: 'VeltaSwitch_2gang' },
        { id: 'made-1', gateway: 'TP', classify: 'scene' },
        { payload: 'Night has run', gateway: 'TP', classify: 'notification' },
      ],
      validTime: { ...monday, scope: { 1: [{ start: '10:00', end: '12:00' }], 2: [] } },
    });
  });

  it('are not made while an id of the template would be left in them', () => {
    // Scene '1' has actions but no sceneId yet, so the whole request is withheld. Scenes '2' and
    // '9' would not cause that, as they are dropped before the lookup.
    expect(items.request(automation, [])).toBeUndefined();
    expect(itemsWith(JOINED.slice(1)).request(scene, [])).toBeUndefined();
  });
});

describe('the distribution', () => {
  // The fake clock also drives Date.now, by which Distribution measures how long ago a request
  // left.
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  // The async variant lets promises settle between timers. Without that, a look would not get as
  // far as scheduling the next one.
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
  const ok = <T>(body: T) => ({ code: 200, body });

  // made are the scenes that the home already has, for finding outdated ones; keyless are serial
  // numbers of panels for which hasKeys says no.
  function setUp(items = itemsWith(), made: CloudScene[] = [], keyless: string[] = []) {
    const status: Record<string, number> = {};
    const sent: string[] = [];
    const told: Trouble[] = [];
    // The usual outcome of a request: noted in sent and done at once. A test that replaces an
    // implementation bypasses this, so that request doesn't appear in sent.
    const take = (id: string) => {
      sent.push(id);
      status[id] = 1;
      return Promise.resolve(ok(null));
    };
    const entry = (id: string) => ({ id, status: status[id] ?? 0, sceneId: id, failReason: 'No' });
    const special = (deviceId: string, type: string) => ({
      deviceId,
      type,
      name: '',
      status: status[deviceId] ?? 0,
    });
    // The schedule also lists scene '2', which must not become a job. The scene panel comes before
    // the gateway here, so the order of the work can't come from the cloud's list.
    const cloud = {
      checkTplSchedule: vi.fn<DistributionPorts['cloud']['checkTplSchedule']>(async () =>
        ok({ sceneList: [entry('1'), entry('2')], automationList: [entry('7')] }),
      ),
      checkTplSpecialSchedule: vi.fn<DistributionPorts['cloud']['checkTplSpecialSchedule']>(
        async () =>
          ok([special('keys', 'SceneSwitch_4gang'), special('panel', 'TouchPanelGateway')]),
      ),
      remakeScene: vi.fn(async () => ok(null)),
      createTplScene: vi.fn<(record: { id: string }) => Promise<ReturnType<typeof ok> | null>>(
        ({ id }) => take(id),
      ),
      setupTplSpecialSchedule: vi.fn<
        (entry: { deviceId: string }) => Promise<ReturnType<typeof ok> | null>
      >(({ deviceId }) => take(deviceId)),
    };
    const readItems = vi.fn<DistributionPorts['readItems']>(async () => ({
      items,
      outdated: items.outdated(made),
    }));
    const hasKeys = (serialNo: string) => Promise.resolve(!keyless.includes(serialNo));
    const visit = new Visit();
    const tell = (trouble: Trouble) => told.push(trouble);
    const work = new Distribution(
      { cloud, readItems, hasKeys, labelOf: String, align: vi.fn(), tell },
      visit,
    );
    // Reads everything anew before starting, like a tap of the installer. After a failure this is
    // required, since fail drops the items and start does nothing without them.
    const start = async () => {
      await work.enter();
      work.start();
    };
    return { work, cloud, readItems, visit, status, sent, told, start };
  }

  it('makes scenes, automations, gateways and panels, each once and without delay', async () => {
    const { work, sent, start } = setUp();
    await start();
    await pass(2.9);
    // The devices of the first scene are still on their way to its state.
    expect([sent, work.jobs().length]).toEqual([[], 4]);
    // Scene '1' leaves at 3 s, '7' at 4 s, the gateway at 5 s and the panel at 6 s; the look at 7
    // s finds all done. No timer may remain after that.
    await pass(5);
    expect(sent).toEqual(['1', '7', 'panel', 'keys']);
    expect([work.isFinished(), vi.getTimerCount()]).toEqual([true, 0]);
  });

  it.each(['readItems', 'schedule'])('is not finished when %s could not be read', async (what) => {
    const { work, cloud, readItems, status, told, start } = setUp();
    // With the gateway and the panel done, nothing but the unread scenes stands between this state
    // and a false finish.
    Object.assign(status, { keys: 1, panel: 1 });
    if (what === 'schedule') cloud.checkTplSchedule.mockResolvedValueOnce(null);
    else readItems.mockResolvedValueOnce({ reply: null });
    await start();
    await pass(60);
    expect([work.isFinished(), work.isRunning(), told]).toEqual([false, false, [{ reply: null }]]);
    await start();
    await pass(60);
    expect(work.isFinished()).toBe(true);
  });

  it.each([
    'checkTplSchedule',
    'createTplScene',
    'checkTplSpecialSchedule',
    'setupTplSpecialSchedule',
  ] as const)('goes on after a while in which %s has no answer', async (call) => {
    const { work, cloud, told } = setUp();
    await work.enter();
    // Queued after enter, so that the silence meets the running work. For createTplScene, the
    // unanswered requests leave at 3, 18, 31, 44 and 57 s, and the sixth at 70 s is taken. The
    // installer still hears of it once, because an order that isn't taken keeps the trouble open.
    for (let times = 0; times < 5; times++) cloud[call].mockResolvedValueOnce(null);
    work.start();
    await pass(120);
    expect([work.isFinished(), told]).toEqual([true, [{ reply: null }]]);
  });

  it('stops at a failed scene, and sends it once more on any number of taps', async () => {
    const { work, cloud, status, sent, told, start } = setUp();
    // The cloud accepts the request and fails the scene afterwards, so the failure comes to light
    // at the look one second later.
    cloud.createTplScene.mockImplementationOnce(async () => ok((status['1'] = 2)));
    await start();
    await pass(5);
    expect([work.isRunning(), work.current()?.status, told]).toEqual([false, 2, [{ text: 'No' }]]);
    await start();
    await pass(1);
    // A tap while the work is running reads again but must not start a second run, which would
    // send the scene twice.
    await start();
    await pass(2.5);
    expect([sent, told.length]).toEqual([['1'], 1]);
  });

  it.each([
    ['is lost', 0, null, 2],
    ['arrives without an answer, and shows late', 3, null, 1],
    ['is accepted, and shows late', 0, ok(null), 1],
  ])('sends a scene whose request %s again only if it must', async (_, after, reply, times) => {
    const { cloud, status, start } = setUp();
    cloud.createTplScene.mockImplementationOnce(async () => {
      setTimeout(() => (status['1'] = after), 5000);
      return reply;
    });
    await start();
    // Just past the earliest repeat: the request leaves at 3 s, the look at 15 s is the first
    // beyond the ten seconds of grace, and aligning the devices takes until 18 s.
    await pass(18.5);
    expect(cloud.createTplScene).toHaveBeenCalledTimes(times);
  });

  it('does not take a stored schedule as proof that a request was lost', async () => {
    const { work, cloud, status, sent, start } = setUp();
    // The request arrives but its answer is lost, so sending it again would make the scene twice.
    cloud.createTplScene.mockImplementationOnce(async () => ((status['1'] = 1), null));
    const before = await cloud.checkTplSchedule();
    await start();
    // start has already made its first look by now, so this outdated answer meets the look at 4 s,
    // right after the request. It still shows scene '1' as not made, and its message marks it as
    // not fresh.
    cloud.checkTplSchedule.mockResolvedValueOnce({ ...before!, message: 'offline' });
    await pass(120);
    expect([sent, work.isFinished()]).toEqual([['7', 'panel', 'keys'], true]);
  });

  it.each([
    ['createTplScene', 400, '7', { code: 400 }],
    ['setupTplSpecialSchedule', 590, 'panel', { text: 'engmode.gw_error' }],
  ] as const)('stops when %s is refused, and goes on from there', async (call, code, id, why) => {
    const { work, cloud, status, told, start } = setUp();
    // With scene '1' done, the first request to createTplScene is that for automation '7'.
    status['1'] = 1;
    cloud[call].mockResolvedValueOnce({ code, body: null });
    await start();
    await pass(120);
    // The status 2 is set by Distribution itself, as the cloud still reports 0 for this job. On
    // the next start it therefore counts as pending and is sent again.
    expect([work.current(), told]).toMatchObject([{ id, status: 2 }, [why]]);
    await start();
    await pass(120);
    expect(work.isFinished()).toBe(true);
  });

  it('sends nothing for a device that is not there, and reads anew what is', async () => {
    const { work, readItems, sent, told, start } = setUp();
    readItems.mockResolvedValueOnce({ items: itemsWith([]), outdated: new Map() });
    await start();
    await pass(60);
    expect([sent, told]).toEqual([[], [{ text: 'engmode.miss_device' }]]);
    // The items are dropped with the failure, which forces the next try to read what has joined
    // since.
    expect(work.isEntered).toBe(false);
    await start();
    await pass(60);
    expect(work.isFinished()).toBe(true);
  });

  it('makes anew only what still names a switch that was swapped', async () => {
    const madeFor = (sceneName: string, sceneType: string, ...ids: string[]) => {
      const action = JSON.stringify(ids.map((id) => ({ id, type: 'Switch_1gang', device: real })));
      return { id: `home-${sceneName}`, sceneName, sceneType, icon: '', action };
    };
    // 'Back' lacks 'bb' and names a serial number that isn't installed, so it is outdated. 'Night'
    // names all its own devices, so the unknown 'added' alone doesn't make it so.
    const { work, cloud, status, sent, start } = setUp(itemsWith(), [
      madeFor('Back', 'scene', 'aa', 'removed'),
      // The installer has put another lamp into it.
      madeFor('Night', 'auto', 'aa', 'bb', 'SG', 'added'),
    ]);
    Object.assign(status, { 1: 1, 7: 1, keys: 1, panel: 1 });
    await work.enter();
    // The cloud calls everything done, but an outdated scene counts as pending until it has been
    // remade.
    expect(work.isFinished()).toBe(false);
    await start();
    await pass(10);
    expect(cloud.remakeScene.mock.calls).toMatchObject([
      ['home-Back', { sceneName: 'Back', action: [{ id: 'aa' }, { id: 'bb' }, {}] }],
    ]);
    expect([sent, work.isFinished()]).toEqual([[], true]);
  });

  it.each([
    ['at once', false],
    ['also after the cloud was silent at first', true],
  ])('gives a swapped scene panel its keys before it is finished, %s', async (_, isSilent) => {
    const items = itemsWith();
    vi.spyOn(items, 'keyPanels').mockReturnValue(new Map([['keys', 'cc']]));
    const { work, cloud, status, sent, start } = setUp(items, [], ['cc']);
    if (isSilent) cloud.checkTplSpecialSchedule.mockResolvedValueOnce(null);
    Object.assign(status, { 1: 1, 7: 1, keys: 1, panel: 1 });
    await start();
    // The cloud said done before the request as well, so its status proves nothing within the ten
    // seconds of grace.
    await pass(5);
    expect([sent, work.isFinished()]).toEqual([['keys'], false]);
    // The look at 12 s, past the grace, stops overriding the cloud's status for this panel, and
    // the one at 22 s finishes.
    await pass(30);
    expect([sent, work.isFinished()]).toEqual([['keys'], true]);
  });

  it('leaves out an automation whose only scene was deleted, and says so', async () => {
    const action = JSON.stringify([{ type: 'scene', id: '9' }]);
    const automation = PLANNED.automation.map((each) => ({ ...each, action }));
    const { work, sent, start } = setUp(itemsWith(JOINED, { ...PLANNED, automation }));
    await start();
    await pass(10);
    expect([sent, work.isFinished()]).toEqual([['1', 'panel', 'keys'], true]);
    // The job stays in the list with its own status, so it can be shown as left out without
    // holding up the finish.
    expect(work.jobs().find(({ id }) => id === '7')?.status).toBe(IDLE);
  });

  it('sends nothing once the page is left', async () => {
    const { visit, sent, start } = setUp();
    await start();
    // One second in, the work is still waiting for the devices to align, so leaving must also
    // cancel a request that was about to go out at 3 s.
    await pass(1);
    visit.unsubscribe();
    await pass(60);
    expect(sent).toEqual([]);
  });
});
