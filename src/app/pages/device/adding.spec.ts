/*
 * Drives the pages that add a device, from choosing a type through joining to naming and saving,
 * against a simulated home and a faked clock. The tests share three variables that are set afresh
 * before each test: the home, the failures shown to the user and the pages opened. A test opens a
 * page with parameters, changes the simulated home or publishes a message, lets fake seconds pass,
 * and then compares what was told and opened. Navigation is recorded, not carried out, so a flow
 * is checked one page at a time. What the phone holds and what the simulator or cloud holds are
 * changed separately, because many cases turn on the difference between them.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { type Observable, delay, of } from 'rxjs';
import { newDevice } from '../../../../simulator/home/device-kinds';
import { newThing } from '../../../../simulator/home/new-thing';
import { TestHome } from '../../../test-home';
import { createPage } from '../../../test-page';
import { simulatedPhone } from '../../platform/simulated/phone';
import { CmdApiService } from '../../service/cmd/cmd-api.service';
import { CmdService } from '../../service/cmd/cmd.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { EngmodeService } from '../../service/engmode.service';
import { EventBusService } from '../../service/event/event-bus.service';
import { GlobalService } from '../../service/helper/global.service';
import { HOME_MODEL } from '../../service/home/home-model.token';
import { HomeNews } from '../../service/home/home-news';
import { getIRDevices } from '../../service/home/infrared';
import type { DeviceRecord } from '../../service/model/device';
import type { Result } from '../../service/model/result';
import { NavigatorService, type PageParams } from '../../service/navigator/navigator.service';
import { WayOut } from '../../service/navigator/way-out';
import { StorageService } from '../../service/storage.service';
import { TextService } from '../../service/text.service';
import type { VisitedPage } from '../share/visited-page';
import { BindComponent } from './bind/bind.component';
import { DeviceDetailComponent } from './detail/device-detail.component';
import { DeviceDetailWifiComponent } from './device-detail-wifi/device-detail-wifi.component';
import { InfraredCustomizeComponent } from './infrared/infrared-customize/infrared-customize.component';
import { InfraredMainComponent } from './infrared/infrared-main/infrared-main.component';
import { EquipmentComponent } from '../manage/equipment/equipment.component';
import { IrControllerComponent } from '../panel/ir-controller/ir-controller.component';
import { ScanCodeComponent } from './scan-code/scan-code.component';
import { SelectGatewayComponent } from './select-gateway/select-gateway.component';
import { TypeComponent } from './type/type.component';

const ID = '00124b00ffff0001';
/**
 * Stands for a device whose id is known before it joins. Tests that pass just a name and a type
 * take the other path, where the page has to learn the id from the gateway or the home.
 */
const LABEL = { deviceId: ID, installCode: 'c0de', deviceName: 'Light', type: 'Switch_2gang' };
/**
 * Where a joined device is expected to be handed on for naming, outside the installer's mode.
 */
const NAMING = '/device/device-detail-wifi';

let at: TestHome;
/** The failures that the user was told of. */
let told: unknown[];
/**
 * Path and parameters in order of navigation. Forward and back land in the same list, so a test
 * can tell where the user ends up but not in which direction.
 */
let opened: [string, PageParams?][];

// The clock is faked before the home is built, so that timers started while it opens and connects
// already obey it. With the real clock there, pass() could not move them.
beforeEach(() => {
  vi.useFakeTimers();
  at = new TestHome().open().connect();
  told = [];
  opened = [];
  const toast = TestBed.inject(CustomToastService);
  // Records the bare code or text key, so expectations compare 2003 or 'room_not_exist' and not a
  // translated sentence.
  vi.spyOn(toast, 'showErrorToast').mockImplementation((code) => told.push(code));
  const navigator = TestBed.inject(NavigatorService);
  for (const way of ['navigateForward', 'navigateBack'] as const) {
    vi.spyOn(navigator, way).mockImplementation((...page) => opened.push(page));
  }
});
afterEach(() => vi.useRealTimers());

/**
 * Renders first and then calls ionViewWillEnter by hand, so a page is initialised with its
 * parameters before it is entered. No time passes in here: what the page has started
 * asynchronously goes on once the test awaits something.
 */
function open<Page extends VisitedPage>(page: Type<Page>, params: PageParams): Page {
  const fixture = createPage(page, params);
  fixture.detectChanges();
  fixture.componentInstance.ionViewWillEnter();
  return fixture.componentInstance;
}

/**
 * The async variant also lets promises settle between timers, which chains of requests and waits
 * need. pass(10) moves the clock by 10,000 ms.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
/**
 * Puts a gateway message straight on the event bus, past the simulator. The simulated home
 * therefore doesn't change, and a message can name a device that it doesn't have.
 */
const hear = (topic: `${string}/${string}`, data: object) =>
  TestBed.inject(EventBusService).publish(topic, { gatewayType: 'gateway', data });

it("routes a type out of a brand's sheet like any other", async () => {
  // Without a gateway, and without devices of a type, choosing the gateway has to lead to its
  // setup.
  vi.spyOn(at.home, 'getGatewayInfo').mockReturnValue(undefined);
  vi.spyOn(at.home, 'getDevicesOfType').mockReturnValue([]);
  const fixture = createPage(TypeComponent);
  // Renders before it looks for the element, because the second tap aims at a dialog that exists
  // only after the first tap has been rendered.
  const tap = (selector: string) => {
    fixture.detectChanges();
    document.querySelector<HTMLElement>(selector)!.click();
  };
  fixture.componentInstance.showsBrands.set(true);
  tap('[aria-label=Corvant]');
  tap('[role=dialog] [aria-label=Gateway]');
  await pass(1);
  expect(opened).toEqual([['/manage/gateway/network-type', { from: 'init' }]]);
});

it.each([
  ['Switch_1gang', 'bind Gateway', '/manage/gateway/network-type'],
  ['auxSwitch_1gang', 'bind Smart Socket', '/manage/gateway-get-wlan'],
])('leads from %s to what the home must have first', async (type, question, page) => {
  TestBed.inject(GlobalService).setNetworkAvailable(true);
  vi.spyOn(at.home, 'getGatewayInfo').mockReturnValue(undefined);
  vi.spyOn(at.home, 'getDevicesOfType').mockReturnValue([]);
  const ask = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog').mockReturnValue();
  await open(TypeComponent, {}).checkDevice(type);
  // Takes the text key and the third argument, the positive button, from the first question.
  // Running its handler below stands for the user's yes, since the mocked dialog shows nothing.
  const [text, , positive] = ask.mock.calls[0];
  expect(TestBed.inject(TextService).get(text)).toContain(question);
  positive!.handler!();
  expect(opened.map(([path]) => path)).toEqual([page]);
});

it('finds the gateway of which this phone hasn’t heard yet before it asks for one', async () => {
  const ask = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog').mockReturnValue();
  at.home.clearGatewayInfo();
  // Gives the connected phone time after its gateway info was cleared. The check must then go
  // straight to joining, with no question asked.
  await pass(10);
  await open(TypeComponent, {}).checkDevice('Switch_1gang');
  expect([ask.mock.calls, opened]).toEqual([[], [['/device/bind', expect.anything()]]]);
});

// Both the devices and the gateway info are emptied, so a decision made on the cleared state alone
// would let the switch gateway through. The refusal has to come with no page opened.
it('refuses a switch gateway to a home whose hub this phone hasn’t heard of yet', async () => {
  at.home.clearDeviceInfo();
  at.home.clearGatewayInfo();
  await pass(10);
  await open(TypeComponent, {}).checkDevice('SwitchGateway');
  expect([told, opened]).toEqual([['diff_type_gateway'], []]);
});

it.each<[string, Type<VisitedPage>, PageParams?]>([
  ['a room', InfraredMainComponent],
  ['an infrared hub', IrControllerComponent, { deviceId: 'hub' }],
  ['a remote', InfraredCustomizeComponent, { deviceId: 'fan' }],
  ['a device', EquipmentComponent],
])('misses %s only once the home has been read', (_, page, params = {}) => {
  // A new home id and an emptied model give the state before the first reading. The text is
  // checked right after opening, with no time passed, because that is when an empty model could be
  // mistaken for an empty home.
  at.home.setHomeInfo({ homeId: 'next' });
  TestBed.inject(HOME_MODEL).clear();
  open(page, params);
  expect(document.body.textContent).not.toMatch(/no (room|device)|not in the home/i);
});

it('adds a remote to a hub that another phone has just put into a room', async () => {
  const deviceId = at.idOf('Media remote');
  // The room id is looked up while the model still has the room. Next the room is dropped from the
  // phone's model alone; the simulator keeps it, as if another phone had made it.
  const roomId = at.home.getDeviceRoomId(deviceId);
  const model = TestBed.inject(HOME_MODEL);
  model.rooms = model.rooms.filter(({ id }) => id !== roomId);
  await pass(10);
  await open(IrControllerComponent, { deviceId }).onAddDevice();
  expect([told, opened]).toEqual([[], [['/device/infrared/type', { roomId }]]]);
});

describe('joining through the gateway', () => {
  it('waits for its own device, and hands it on once', async () => {
    open(BindComponent, LABEL).addDevice();
    // Neither message may end the wait: the first reports success for another device, the second a
    // failure for another id. The list compared at the end has a single entry, so a later repeat
    // of the own result must not open the naming page again.
    hear('device/add/result', { result: 1, id: at.idOf('Hall panel') });
    hear('device/add/result', { result: 0, id: 'of another phone' });
    await pass(200);
    expect(opened).toEqual([[NAMING, expect.objectContaining({ id: ID, type: 'Switch_2gang' })]]);
  });

  it.each([
    [2, 3, 'bind_device.not_on_the_whitelist'],
    [0, 3, 'errors.2007'],
    ['never', 180, 'errors.2006'],
  ] as const)('offers another try after the result %s', async (result, seconds, failure) => {
    at.sim.joinResults.set(ID, result);
    const page = open(BindComponent, LABEL);
    page.addDevice();
    // Checks both sides of the moment at which the try ends. For 'never' the page still waits at
    // 178 seconds and has given up by 180; for the results 2 and 0 it waits at 1 second and is
    // ready by 3.
    await pass(seconds - 2);
    expect(page.state()).toBe('waiting');
    await pass(2);
    expect([page.state(), page.failure(), opened]).toEqual(['ready', failure, []]);
  });

  it.each([
    ['by its label', LABEL, [NAMING, expect.objectContaining({ id: ID })]],
    ['without one', { deviceName: 'Light', type: 'Switch_2gang' }, [NAMING, expect.anything()]],
  ])('finds a device %s whose result the phone has slept through', async (_, params, page) => {
    // Has the phone take its copy of the home for current, so that a device turning up later
    // counts as new. The next test leaves this out and expects the opposite outcome.
    vi.spyOn(TestBed.inject(HomeNews), 'isUpToDate').mockReturnValue(true);
    at.sim.joinResults.set(ID, 'never');
    at.sim.nearby.set(ID, 'Switch_2gang');
    open(BindComponent, params).addDevice();
    await pass(10);
    expect(opened).toEqual([]);
    // The device enters the simulated home without any result being sent. The page can find it
    // only by looking at the home: by its id if it has a label, otherwise as a newcomer.
    at.sim.addDevice(at.sim.mainGateway!, newDevice(ID, 'Switch_2gang'));
    await pass(10);
    expect(opened).toEqual([page]);
  });

  it('takes no device for new that only the kept copy of the home lacked', async () => {
    at.sim.joinResults.set(ID, 'never');
    at.sim.nearby.set(ID, 'Switch_2gang');
    open(BindComponent, { deviceName: 'Light', type: 'Switch_2gang' }).addDevice();
    // The device is in the home before any time has passed since the try began, but not in the
    // copy that the phone holds. Being absent from that copy is no proof of having just joined, so
    // nothing may open.
    at.sim.addDevice(at.sim.mainGateway!, newDevice(ID, 'Switch_2gang'));
    await pass(10);
    expect(opened).toEqual([]);
  });

  it('says at once that the command has not left', () => {
    // A false from send means that the command was not sent. The state is compared without letting
    // time pass, so the page must not wait for an answer that can't come.
    TestBed.inject(CmdService).send = () => false;
    const page = open(BindComponent, LABEL);
    page.addDevice();
    expect([page.state(), page.failure()]).toEqual(['ready', 'errors.2014']);
  });

  it('forgets the id of an earlier try without a label', async () => {
    const page = open(BindComponent, { deviceName: 'Light', type: 'Switch_2gang' });
    page.addDevice();
    // The first try gets an id that no device follows up, and then runs out after 180 seconds. If
    // the page kept that id, the second try would wait for it and pass over the door sensor that
    // joins next.
    hear('device/add/result', { result: 1, id: 'never reports' });
    await pass(180);
    at.sim.nearby.set(ID, 'DoorSensor');
    page.addDevice();
    await pass(10);
    expect(opened).toEqual([[NAMING, expect.objectContaining({ id: ID, type: 'DoorSensor' })]]);
  });

  // The two tries differ only in fastNetMode. One refusal, 2003, and one way home are expected: a
  // known device isn't added twice, but may be led through joining again.
  it('takes a device that the home has only to reconnect it', async () => {
    const known = { ...LABEL, deviceId: at.home.getDevicesOfType('DoorSensor')[0].id };
    open(BindComponent, known).addDevice();
    open(BindComponent, { ...known, fastNetMode: true }).addDevice();
    await pass(10);
    expect([told, opened]).toEqual([[2003], [['/myHome']]]);
  });

  it('lets a device of a second hub join again there', async () => {
    at.sim.addThing('GW2', newThing('GW2', 'Gateway'));
    // The device belongs to the second hub and is offline there. The phone has to read the shadows
    // next, or it would know of neither.
    at.sim.addDevice('GW2', { ...newDevice(ID, 'Switch_2gang'), alive: 0 });
    at.updates.getThingShadowByHttp();
    // The shared setup records forward and back but leaves pop alone, so going back is silenced
    // here.
    vi.spyOn(TestBed.inject(NavigatorService), 'pop').mockReturnValue();
    const page = open(BindComponent, { ...LABEL, gateway: 1, fastNetMode: true });
    page.addDevice();
    page.onBack();
    // Compares serial and topic in the order of arrival. The command sent on going back must reach
    // the same hub as the one that began joining, not the main one.
    expect(at.sim.received.map(({ serial, topic }) => [serial, topic])).toEqual([
      ['GW2', 'device/add'],
      ['GW2', 'device/zigbeeNet'],
    ]);
  });

  // Tries the edges of the address range: an empty text, 0 and 256 are refused with a message,
  // while 255, the highest one allowed, brings none.
  it.each([
    ['', false],
    ['0', false],
    ['256', false],
    ['255', true],
  ])('with the breaker address "%s"', (address, isSent) => {
    const page = open(BindComponent, { deviceName: 'Breaker', type: 'MODBUS' });
    page.modeBusAddress.set(address);
    page.addDevice();
    expect(told).toEqual(isSent ? [] : ['set_device_address']);
  });

  it.each([
    ['a switch', 'Switch_2gang', true],
    ['no breaker, whose bus is the main one’s', 'MODBUS', false],
  ])('offers another gateway to %s', (_, type, offers) => {
    open(BindComponent, { deviceName: 'New', type });
    expect(document.body.textContent.includes('Select Gateway')).toBe(offers);
  });

  it('through the master of the touch panels doesn’t fall back to the hub', async () => {
    const panel = at.home.getGateways().find(({ type }) => type === 'TouchPanelGateway')!;
    // Leaves the master panel as the sole gateway in the list. The expected parameters carry
    // gateway 0 together with the panel's id, and it is that id which keeps the choice from
    // meaning the hub.
    vi.spyOn(at.home, 'getGateways').mockReturnValue([{ ...panel, isMaster: 1, alive: 1 }]);
    open(SelectGatewayComponent, LABEL);
    document.querySelectorAll<HTMLElement>('.choice')[1].click();
    await pass(2);
    expect(opened).toEqual([['/device/bind', { gateway: 0, subgatewayid: panel.id }]]);
  });

  it('does nothing after the page was left', async () => {
    const page = open(BindComponent, LABEL);
    page.addDevice();
    page.ionViewWillLeave();
    // 200 seconds is longer than the 180 after which a waiting page gives up. So neither a result
    // nor the time limit may act on a page that was left.
    await pass(200);
    expect([opened, page.failure()]).toEqual([[], '']);
  });
});

describe("in the installer's mode", () => {
  let engmode: EngmodeService;
  beforeEach(() => (engmode = TestBed.inject(EngmodeService)).setInEngmode());
  // One test below turns the phone into an iOS one. Resetting the kind here keeps that from
  // reaching the tests that follow.
  afterEach(() => (simulatedPhone().kind = 'web'));

  it.each([
    ['keeps it in the unfinished installation', '{"sn":"G1"}', true],
    ['begins no record of its own', null, false],
  ])('hands the joined id back to the template, and %s', async (_, before, isKept) => {
    const storage = TestBed.inject(StorageService);
    // Builds fresh objects at each call, with one device array used both in the flat list and in
    // the room. With { deviceId: ID } the light carries the id in both places and the fan in
    // neither, which is what the stored record must show.
    const template = (joined: object) => {
      const devices = [{ name: 'Light', ...joined }, { name: 'Fan' }] as DeviceRecord[];
      const room = { id: '1', name: 'Hall', fullName: '2-Hall', devlists: [], devices };
      return { toInstallDevices: devices, toInstallRooms: [room] };
    };
    storage.setLocalStorageItem('inprogress_tpl', before);
    Object.assign(engmode, template({}));
    open(BindComponent, LABEL).addDevice();
    await pass(200);
    expect(opened).toEqual([['/engmode/complete', { installedId: ID, installedName: 'Light' }]]);
    // Parsing null gives null, so the row without a record passes only if none was begun. In the
    // other row sn has to survive beside the updated devices and rooms.
    expect(JSON.parse(storage.getLocalStorageItem('inprogress_tpl')!)).toEqual(
      isKept ? { sn: 'G1', ...template({ deviceId: ID }) } : null,
    );
  });

  it('leads back to the gateways of an installation, which are reached by a label, too', async () => {
    // The page was opened with a label, as for any device, so the parameters alone don't tell
    // where it came from. The unfinished installation has to decide the way back.
    engmode.inUnFinishProgress = true;
    open(BindComponent, LABEL).onBack();
    expect(opened).toEqual([['/engmode/gateway-install', {}]]);
  });

  it('names the device of a trial on the gateway, not in the cloud', async () => {
    engmode.setIsTrial(true);
    open(BindComponent, LABEL).addDevice();
    // The result announces the joined device, and the update after it makes the device known to
    // the installer's service. The expected page is the detail page, not the one that saves in the
    // cloud.
    hear('device/add/result', { result: 1, id: ID });
    engmode.updateDevices({ [ID]: { type: 'Switch_2gang', name: 'Light' } });
    await pass(10);
    expect(opened).toEqual([['/device/detail', expect.objectContaining({ id: ID })]]);
  });

  it.each([
    ['Switch_2gang', [['/device/bind', expect.objectContaining({ deviceName: 'Hall lamp' })]], []],
    ['Switch_1gang', [], [['engmode', 'invalid_type']]],
  ])('takes the label of a switch with two keys only for one: %s', async (type, pages, faults) => {
    const refused = vi.spyOn(TestBed.inject(CustomToastService), 'showModuleErrorToast');
    simulatedPhone().kind = 'ios';
    // Places the 16 characters of the id after a prefix of 20 and before a filler of 32. Shifting
    // any of these lengths would move the id away from where it is read.
    simulatedPhone().change({ qrCode: `SecurityCode20Chars0${ID}${'A'.repeat(32)}02CORVANT` });
    open(ScanCodeComponent, { engmode: true, type, name: 'Hall lamp' }).openScanQR();
    // The scan isn't awaited, so the outcome is polled. Under fake timers vi.waitFor moves the
    // clock itself between its checks.
    await vi.waitFor(() => expect([opened, refused.mock.calls]).toEqual([pages, faults]));
  });
});

describe('naming what was added', () => {
  // A function and not a constant, because the home exists only once the setup has run, not while
  // the tests are being declared.
  const sensor = () => ({ id: ID, type: 'DoorSensor', name: 'Shed', roomId: room() });
  const room = () => at.home.getRooms()[0].id;

  // Columns are the cloud's code, the code told to the user, and where going back leads
  // afterwards. So 500 is told as 1100 and lets the user go home, whereas 1305 is told as it is
  // and keeps the user on the page.
  it.each([
    [1303, 1303, [['/myHome']]],
    [1305, 1305, []],
    [500, 1100, [['/myHome']]],
  ])(
    'stays when the cloud answers %i, and lets go who can’t mend that',
    async (code, heard, left) => {
      at.cloud['createDeviceInRoom'] = () => of({ code, body: null });
      const page = open(DeviceDetailWifiComponent, sensor());
      await page.confirmAdd(false);
      expect([told, opened]).toEqual([[heard], []]);
      page.onBack();
      expect(opened).toEqual(left);
    },
  );

  it('has another room chosen when somebody has deleted the one that was', async () => {
    const page = open(DeviceDetailWifiComponent, sensor());
    at.cloud['createDeviceInRoom'] = () => of({ code: 400, body: null });
    // Removes the room from the simulated home after the page has taken it as its choice. The
    // first save reports the lost room and drops the choice, so the second asks for one instead of
    // failing in the same way.
    at.sim.rooms.shift();
    await page.confirmAdd(false);
    await page.confirmAdd(false);
    expect([told, opened]).toEqual([['room_not_exist', 'please_select_room'], []]);
  });

  it('offers the rooms that the home has now, and lets go who finds none any more', async () => {
    const { home, cloud } = at;
    const page = open(DeviceDetailWifiComponent, sensor());
    // Opens the room list, notes the rooms offered and picks the first, if there is one. The 5
    // seconds after the tap outlast the read delayed by 300 ms but not the one delayed by 10
    // seconds, so both a fresh and a held list can be observed.
    const choose = async () => {
      await pass(10);
      document.querySelector<HTMLElement>('app-name-form .row')!.click();
      await pass(5);
      TestBed.tick();
      const offered = [...document.querySelectorAll<HTMLElement>('.floors button')];
      offered[0]?.click();
      TestBed.tick();
      return offered.map(({ textContent }) => textContent.trim());
    };
    const wait = vi.spyOn(TestBed.inject(CustomToastService), 'showWaitToast');
    // Added in the simulator alone, so it can be offered only after the rooms are read again. The
    // list shows the name without the '2-' in front.
    at.sim.addRoom('2-Nursery');
    const getRooms = cloud['getRooms'];
    cloud['getRooms'] = () => getRooms().pipe(delay(300));
    expect(await choose()).toContain('Nursery');
    // It would hide what is wrong with a name.
    expect(wait).not.toHaveBeenCalled();
    // What can't be read anew is offered as it is held.
    cloud['getRooms'] = () => of(null).pipe(delay(10_000));
    expect(await choose()).toContain('Nursery');
    expect(wait).toHaveBeenCalledOnce();
    page.onBack();
    expect(opened).toEqual([]);
    // From here the cloud answers with an empty list, which is an answer, unlike the null before.
    // The home then has no rooms, and going back leads out where it did nothing a moment ago.
    cloud['getRooms'] = () => at.reply(() => []);
    expect([await choose(), home.getRooms()]).toEqual([[], []]);
    page.onBack();
    expect(opened).toEqual([['/myHome']]);
  });

  it('leaves an infrared hub that has joined anew the remotes of another phone', async () => {
    const id = at.idOf('Media remote');
    const page = open(DeviceDetailWifiComponent, { id, type: 'IRControl', name: 'Hub' });
    const { icons } = at.sim.rooms.find(({ deviceIds }) => deviceIds.includes(id))!;
    // Changes the hub's icon text in the simulated home after the page was opened, as another
    // phone would. Saving has to send this text and not the one that was there at the opening.
    const icon = (icons[id] = icons[id].replace('Television', 'Projector'));
    const save = (at.cloud['createDeviceInRoom'] = vi.fn(() => at.reply(() => null)));
    await pass(10);
    void page.confirmAdd(false);
    await pass(5);
    expect(save).toHaveBeenCalledWith(expect.objectContaining({ icon }));
  });

  it('can be left once the cloud can’t be reached', async () => {
    const page = open(DeviceDetailWifiComponent, sensor());
    // Before a save has failed, going back opens nothing. The same call after the failure below
    // leads home, so it is the failed save that unlocks the way out.
    page.onBack();
    at.cloud['getRooms'] = () => of(null);
    // Not awaited, because the promise may settle only when fake time passes, which the next line
    // sees to.
    void page.confirmAdd(false);
    await pass(30);
    expect([told, opened]).toEqual([['not_known'], []]);
    page.onBack();
    expect(opened).toEqual([['/myHome']]);
  });

  it('a remote asks before a card takes its place', () => {
    const ask = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog').mockReturnValue();
    const go = vi.fn();
    open(DeviceDetailWifiComponent, { ...sensor(), type: 'fan' });
    // Another part of the app asks to leave. The question must come first, and since the mocked
    // dialog is never answered, go must not run.
    TestBed.inject(WayOut).leave(go);
    expect([ask.mock.calls[0][0], go.mock.calls]).toEqual(['alert.unsave_change', []]);
  });

  it('leaves once it is saved, even if nothing can be read again', async () => {
    at.cloud['createDeviceInRoom'] = () => at.reply(() => null);
    // The save succeeds, but rooms and shadows can't be read afterwards. That must not count as a
    // failed save or hold the user on the page.
    at.cloud['getRooms'] = at.cloud['getAllShadow'] = () => of(null);
    await open(DeviceDetailWifiComponent, sensor()).confirmAdd(false);
    expect(opened).toEqual([['/myHome', { from: 'device_add' }]]);
  });

  it.each(['Front door', 'Ceiling light'])(
    'keeps names, icons and room of what was there already: %s',
    async (name) => {
      const id = at.idOf(name);
      const { type, name: whole, icon } = at.home.getDeviceById(id)!;
      const save = vi.fn<(device: object) => Observable<Result>>(() => at.reply(() => null));
      at.cloud['createDeviceInRoom'] = save;
      // Offers a different name and the home's last room for a device that is there already. The
      // save must still carry the name, icon and room it had.
      const params = { id, type, name: 'Smart thing', roomId: at.home.getRooms().at(-1)!.id };
      await open(DeviceDetailWifiComponent, params).confirmAdd(false);
      const roomId = at.home.getDeviceRoomId(id);
      expect(save.mock.calls).toMatchObject([[{ deviceId: id, roomId, icon, deviceName: whole }]]);
    },
  );

  it.each([
    ['that the phone knows', true],
    ['of which the phone hasn’t heard yet', false],
  ])('is saved when only the answer is lost, for a device %s', async (_, isKnown) => {
    const id = at.idOf('Front door');
    const room = at.sim.rooms.find(({ deviceIds }) => deviceIds.includes(id))!;
    // Carries out the change in the simulated home and then returns null, as when the answer gets
    // lost. The page can find out that the save worked only by looking at the home again.
    at.cloud['createDeviceInRoom'] = ({ icon, deviceName }: Record<string, string>) => {
      at.sim.renameDevice(id, deviceName, icon);
      return of(null);
    };
    const { type, name } = at.home.getDeviceById(id)!;
    // Removed from the phone's model after type and name were read from it. The simulated home
    // still has the device.
    if (!isKnown) TestBed.inject(HOME_MODEL).removeDevice(id);
    void open(DeviceDetailWifiComponent, { id, type, name, roomId: room.roomId }).confirmAdd(false);
    await pass(1);
    expect([told, opened.length]).toEqual([[], 1]);
  });

  it.each([
    [
      'and says that its readings are not on its screen yet',
      undefined,
      ['errors.panel_screen_not_set'],
    ],
    ['and keeps quiet when they are there from before', 'payload', []],
  ])('adds a touch panel whose screen the cloud refuses, %s', async (_, field, heard) => {
    const mainParams = JSON.stringify([{ id: 'air', payloadKey: 'Humidity' }]);
    const panel = newThing(ID, 'TouchPanelGateway');
    // Gives the panel the same readings that the page wants to set. The cloud's refusal then makes
    // no difference to the user, so no message is expected; without them it is told.
    if (field) panel.gateway!.payload = { ...panel.gateway!.payload, mainParams };
    at.sim.addThing(ID, panel);
    at.cloud['createDeviceInRoom'] = () => at.reply(() => null);
    at.cloud['configTouchPanelGateway'] = () => of({ code: 500, body: null });
    const alert = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog');
    alert.mockImplementation((_, text) => told.push(text));
    const params = { ...sensor(), type: 'TouchPanelGateway', mainParams };
    await open(DeviceDetailWifiComponent, params).confirmAdd(false);
    expect([told, opened.length]).toEqual([heard, 1]);
  });

  it("adds a remote to the hub's list as it is now, not as the phone had it", async () => {
    const { id: irDeviceId } = at.home.getDevicesOfType('IRControl')[0];
    const roomId = at.home.getDeviceRoomId(irDeviceId)!;
    const device = { rid: '77', roomId, type: 'fan' };
    const params = { id: '77', type: 'fan', name: 'Breeze', roomId, irDeviceId, device };
    const page = open(DeviceDetailWifiComponent, params);
    const irDevices = [{ rid: '5', roomId, type: 'tv', name: 'Of another phone' }];
    const { icons } = at.sim.rooms.find(({ deviceIds }) => deviceIds.includes(irDeviceId))!;
    // Puts another phone's remote into the hub's list once the page is open. Writing the list held
    // since the opening would erase that remote, so the new one must be appended to a list read
    // just before the write.
    icons[irDeviceId] = JSON.stringify({ rooms: [{ irDevices }] });
    const write = vi.fn<(...args: string[]) => Observable<Result>>(() => at.reply(() => null));
    at.cloud['setDeviceIconInRoom'] = write;
    await page.confirmAdd(true);
    // The fifth argument of the write is the icon text in which the hub's remotes are kept.
    const saved = getIRDevices({ icon: write.mock.calls[0][4] });
    expect(saved.map(({ name }) => name)).toEqual(['Of another phone', 'Breeze']);
  });
});

describe('naming on the gateway', () => {
  function save(): { page: DeviceDetailComponent; id: string; sent: string[] } {
    const { id } = at.home.getDevicesOfType('DoorSensor')[0];
    const sent: string[] = [];
    // Pushing returns the new length, which is at least 1, so the command counts as sent while its
    // topic is noted. No answer follows by itself; the tests publish it with hear().
    TestBed.inject(CmdService).send = ({ topic }) => !!sent.push(topic);
    const roomId = at.home.getDeviceRoomId(id);
    const page = open(DeviceDetailComponent, { id, name: 'Shed', roomId });
    page.confirmAdd(true);
    return { page, id, sent };
  }

  it.each([
    ['moves it to the room that was chosen', 'target', [[], 1]],
    ['leaves it in its old room when the gateway can’t be reached', 'old', [[2014], 0]],
  ] as const)('%s', async (_, place, end) => {
    const engmode = TestBed.inject(EngmodeService);
    engmode.setIsTrial(true);
    const { id, type } = at.home.getDevicesOfType('DoorSensor')[0];
    engmode.updateDevices({ [id]: { type } });
    // Has the rooms read from the gateway before the page opens, so that there is a room to move
    // the device from and one to move it to.
    TestBed.inject(CmdApiService).queryRoom();
    await pass(1);
    const old = at.sim.rooms.find(({ deviceIds }) => deviceIds.includes(id))!;
    const target = at.sim.rooms.find((room) => room !== old)!;
    // Refusing the room command stands for an unreachable gateway. The device must then stay in
    // its old room, with 2014 told and the page kept open.
    if (place === 'old') vi.spyOn(TestBed.inject(CmdApiService), 'editRoom').mockReturnValue(false);
    open(DeviceDetailComponent, { id, name: 'Shed', roomId: target.roomId }).confirmAdd(true);
    await pass(5);
    // Picks the room in which the device must be found: the chosen one after a success, the former
    // one after a failure.
    expect({ old, target }[place].deviceIds).toContain(id);
    expect([told, opened.length]).toEqual(end);
  });

  it("is not confirmed by another device's report, nor after a refusal", async () => {
    const { id } = save();
    hear('device/report', { data: { other: { alive: 1 } } });
    hear('device/cfgname/rsp', { error: 1 });
    // Comes after the refusal and names the right device, yet must not turn it into a success. One
    // failure, 2009, is expected after 40 seconds, and no page.
    hear('device/report', { data: { [id]: { alive: 1 } } });
    await pass(40);
    expect([told, opened]).toEqual([[2009], []]);
  });

  it('takes only the new names of its channels for a yes', async () => {
    const { id } = at.home.getDevicesOfType('Switch_2gang')[0];
    const send = vi.spyOn(TestBed.inject(CmdApiService), 'configDeviceIcon').mockReturnValue(true);
    const page = open(DeviceDetailComponent, {
      id,
      name: 'Shed',
      roomId: at.home.getDeviceRoomId(id),
    });
    page.confirmAdd(true);
    // A report with the device's name alone says nothing of its channels, so the page has to go on
    // waiting. The second report returns the icon text that was sent, taken from the command's
    // third argument, and that confirms the save.
    hear('device/report', { data: { [id]: { name: 'Shed' } } });
    await pass(5);
    expect(opened).toEqual([]);
    hear('device/report', { data: { [id]: { icon: send.mock.calls[0][2] } } });
    await pass(5);
    expect([told, opened.length]).toEqual([[], 1]);
  });

  it.each([
    [0, ['device/cfgname']],
    [1, ['device/cfgname', 'device/del']],
  ])('going back deletes only what was not saved: error %i', (error, commands) => {
    const { page, sent } = save();
    // Error 0 confirms the save, so going back sends nothing more. Error 1 leaves the device
    // unsaved, and going back adds device/del after the device/cfgname that save() has already
    // caused.
    hear('device/cfgname/rsp', { error });
    page.onBack();
    expect(sent).toEqual(commands);
  });
});
