/*
 * Drives the installation pages against scripted cloud answers and fake timers. Before each test
 * the demo template is loaded into the engmode service, and toasts and navigation are replaced by
 * recorders. A test scripts its answers, opens a page, taps or lets time pass, and then compares
 * the errors told, the pages opened and the requests made. Pages opened within one test share the
 * same services, which is how one page prepares the next or a second installer is played.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DEMO_TEMPLATE } from '../../../../../simulator/cloud/demo-template';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EngmodeService } from '../../../service/engmode.service';
import { EventBusService } from '../../../service/event/event-bus.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { type MessageAction, MessageService } from '../../../service/helper/message.service';
import { HomeService } from '../../../service/home.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import type { DeviceRecord } from '../../../service/model/device';
import { templateContent } from '../../../service/model/template';
import { NavigatorService, type PageParams } from '../../../service/navigator/navigator.service';
import type { VisitedPage } from '../../share/visited-page';
import { BatchAddDeviceComponent } from '../batch-add-device/batch-add-device.component';
import { BindConfirmDeivceComponent } from '../bind-confirm-deivce/bind-confirm-deivce.component';
import { ConnectDeviceTipComponent } from '../connect-device-tip/connect-device-tip.component';
import { DistributeSceneComponent } from '../distribute-scene/distribute-scene.component';
import { GatewayInstallComponent } from '../gateway-install/gateway-install.component';
import { InstallationHome } from './installation-home';

/**
 * gatewayId is the place in the template, serialNo the gateway bound to it. The master has the
 * second place, so an order by place differs from one that puts the master first.
 */
const MASTER = { gatewayId: '2', status: 1, isMaster: 1, serialNo: 'SG' };
const SUB = { gatewayId: '1', status: 1, isMaster: 0, serialNo: 'TP' };

/**
 * Set anew before each test. told collects the arguments of showErrorToast, opened the targets of
 * navigation, and isWaiting follows the last showing or hiding of the waiting notice.
 */
let engmode: EngmodeService;
let toast: CustomToastService;
let told: unknown[];
let opened: string[];
let isWaiting: boolean;

/**
 * With the message "offline", the tests stand for a kept answer: its code is 200, but the pages
 * must treat it as no answer.
 */
const ok = (body: unknown, message?: string) => ({ code: 200, body, message });
/**
 * Replaces one call on the shared service, so a later answers() for the same call takes over at
 * the next request, and its spy counts from there. Each request gets its own clone; otherwise a
 * page that changes a reply would change the constants for later ones.
 */
const answers = (call: keyof EngmodeService, reply: object | null) => {
  const spy = vi.fn(() => Promise.resolve(structuredClone(reply)));
  Object.assign(engmode, { [call]: spy });
  return spy;
};
const nothing = { confirm: [], finish: [], uninstall: [], gateways: [] };
/**
 * Devices 3, 4 and 5 still wait, and gateway TP is online; progress(0) is the same with TP
 * offline.
 */
const progress = (alive = 1) =>
  ok({
    confirm: [],
    finish: [],
    uninstall: ['3', '4', '5'].map((deviceId) => ({ deviceId })),
    gateways: [{ id: 'TP', alive }],
  });

/**
 * Renders, enters the page as the router would, then lets the first answers arrive. The inputs are
 * in place before ionViewWillEnter runs, as pages read them there.
 */
async function open(type: Type<VisitedPage>, params?: PageParams) {
  const fixture = createPage(type, params);
  // Even with 0 ms this lets settled promises run their handlers, and then renders what they
  // changed.
  const pass = async (ms = 0) => {
    await vi.advanceTimersByTimeAsync(ms);
    fixture.detectChanges();
  };
  const find = (selector: string): HTMLElement => fixture.nativeElement.querySelector(selector);
  fixture.detectChanges();
  fixture.componentInstance.ionViewWillEnter();
  await pass();
  return {
    page: fixture.componentInstance,
    pass,
    all: (selector: string): HTMLElement[] => [...fixture.nativeElement.querySelectorAll(selector)],
    text: (selector: string) => find(selector).textContent.trim(),
    // Clicks first, then returns the promise of pass(), so that awaiting a tap also awaits the
    // answers it caused.
    tap: (selector: string) => (find(selector).click(), pass()),
  };
}

beforeEach(() => {
  // Comes first, so that timers started while the home opens are fake ones, too.
  vi.useFakeTimers();
  new TestHome().open();
  engmode = TestBed.inject(EngmodeService);
  toast = TestBed.inject(CustomToastService);
  [told, opened, isWaiting] = [[], [], false];
  vi.spyOn(toast, 'showErrorToast').mockImplementation((code) => told.push(code));
  vi.spyOn(toast, 'showWaitToast').mockImplementation(() => (isWaiting = true));
  vi.spyOn(toast, 'hideToast').mockImplementation(() => (isWaiting = false));
  // Keeps a bound gateway from switching the home of the test; installation-home.spec.ts covers
  // that part.
  vi.spyOn(TestBed.inject(InstallationHome), 'enter').mockReturnValue();
  // Both directions land in one list, so opened tells where a page led, but not whether it went
  // forward or back.
  for (const way of ['navigateForward', 'navigateBack'] as const) {
    vi.spyOn(TestBed.inject(NavigatorService), way).mockImplementation((url) => opened.push(url));
  }
  const { rooms, devices, scenes, automation } = engmode.reconfigTplData(
    templateContent(DEMO_TEMPLATE.content),
  );
  engmode.setToInstallAllData(rooms, devices, scenes, automation);
  engmode.setSetupId('s1');
});
afterEach(() => vi.useRealTimers());

describe('the gateways of an installation', () => {
  it('binds no second master, though the progress of the first could not be read', async () => {
    // The list already shows a master at place 2, while the progress stays unread. A tap on the
    // main gate may only ask to wait and must open nothing.
    answers('getGatewaysProcess', ok([{ gatewayId: '1', status: 0 }, MASTER]));
    answers('getBatchInstallProgress', null);
    const bind = answers('installGateway', ok(null));
    const { tap, pass } = await open(GatewayInstallComponent);
    await tap('.gate.main');
    expect([told.includes('wait_data_load'), opened]).toEqual([true, []]);

    // Plays a finished scan for place 1, without the scanner page. As a master is known, the
    // request must say isMaster 0; of "x?qrCode=UI:7" only "UI:7" is sent.
    engmode.installingGateway = engmode.toInstallGateWays[0];
    TestBed.inject(EventBusService).publish('engmode_scan_success', { qrcode: 'x?qrCode=UI:7' });
    await pass();
    expect(bind.mock.calls).toEqual([
      [{ setupId: 's1', gatewayId: '1', isMaster: 0, qrCode: 'UI:7' }],
    ]);
  });

  // Silence and a kept list count alike: the number of bound gateways is unknown, hence the dash,
  // though the template has two places. A tap on plus then chooses no gateway, tells 549 and
  // leaves no waiting notice up.
  it.each([null, ok([], 'offline')])('begins none while the list is %j', async (reply) => {
    answers('getGatewaysProcess', reply);
    const { tap, text } = await open(GatewayInstallComponent);
    expect(text('.dock .count')).toBe('–/2');
    await tap('.plus');
    expect([engmode.installingGateway, told.at(-1), isWaiting]).toEqual([undefined, 549, false]);
  });

  it.each([
    ['page', (page: VisitedPage) => page.ionViewWillEnter()],
    ['app', () => TestBed.inject(HomeKnowledge).reload()],
  ])(
    'offers the place of a gateway that has left the home to another, back on the %s',
    async (_, comeBack) => {
      answers('getGatewaysProcess', ok([SUB, MASTER]));
      answers('getBatchInstallProgress', progress());
      const { page, pass, text } = await open(GatewayInstallComponent);
      // The reply still names TP as serialNo, but status 0 says that it is no longer bound. The
      // place must lose its serial number, and the count falls from 2/2 to 1/2.
      answers('getGatewaysProcess', ok([{ ...SUB, status: 0 }, MASTER]));
      comeBack(page);
      await pass();
      expect(text('.dock .count')).toBe('1/2');
      expect(engmode.toInstallGateWays.map(({ serialNo }) => serialNo)).toEqual([undefined, 'SG']);
    },
  );

  it('shows the master first', async () => {
    answers('getGatewaysProcess', ok([SUB, MASTER]));
    answers('getBatchInstallProgress', progress());
    const { text } = await open(GatewayInstallComponent);
    // The s flag lets the pattern run across line breaks between the room's name and its count.
    expect(text('.gate.main')).toMatch(/Bedroom.*0\/3/s);
  });
});

describe('the joining of a batch', () => {
  // Opens the gateway page first, because the batch page finds the master in what that page has
  // loaded, and leaves it so that it doesn't go on beside the batch. isSent is what the send
  // command returns.
  async function openBatch(gateways = [SUB, MASTER], isSent = true) {
    answers('getGatewaysProcess', ok(gateways));
    answers('getBatchInstallProgress', progress());
    (await open(GatewayInstallComponent)).page.ionViewWillLeave();
    const send = vi.spyOn(TestBed.inject(CmdApiService), 'batchAddDevice').mockReturnValue(isSent);
    const batch = await open(BatchAddDeviceComponent, { currGatewayId: 'TP' });
    // Read before the tap: the batch counts as startable whenever the button shows this first text
    // again.
    const start = batch.text('.dock button');
    await batch.tap('.dock button');
    return { ...batch, send, canStart: () => batch.text('.dock button') === start };
  }

  it('goes through the master, and can be begun again when its time is over', async () => {
    const { send, canStart, pass } = await openBatch();
    // The command goes to the master SG and names TP as the gateway to join through. Its last
    // argument is 540: after 535 s the batch still runs, after 545 s it can be started again.
    expect(send.mock.calls).toEqual([['engineeringDevice', 0, 'SG', 'TP', 1, '540']]);
    await pass(535_000);
    expect(canStart()).toBe(false);
    await pass(10_000);
    expect(canStart()).toBe(true);
  });

  // Two starts that fail: without a master in the list there is nobody to send to, and an unsent
  // command tells 2014. Each must tell its reason once and leave the button as it was.
  it.each([
    [[SUB], true, 'wait_data_load'],
    [[SUB, MASTER], false, 2014],
  ])('has not begun with the gateways %j, or unsent', async (gateways, isSent, why) => {
    const { canStart } = await openBatch(gateways, isSent);
    expect([canStart(), told]).toEqual([true, [why]]);
  });

  it('is closed by who has opened it, and ends when a colleague closes it', async () => {
    const close = vi.spyOn(TestBed.inject(CmdApiService), 'cancelAddDevice').mockReturnValue(true);
    const { page } = await openBatch();
    // A second page on the same gateway that has started nothing. Going back from it must not
    // close the batch of the first, whose own way back sends the one cancel, to the master.
    const colleague = await open(BatchAddDeviceComponent, { currGatewayId: 'TP' });
    colleague.page.onBack();
    expect(close.mock.calls).toEqual([]);
    page.onBack();
    expect(close.mock.calls).toEqual([['SG']]);

    const { pass, canStart } = await openBatch();
    // The network was closed by someone else: this report alone must end the batch, without a tap
    // on this phone.
    TestBed.inject(EventBusService).publish('device/zigbeeNet/rsp', { data: { error: 0 } });
    await pass(5_000);
    expect(canStart()).toBe(true);
  });

  it('ends for a single device, too, when its installer gives up', async () => {
    const close = vi.spyOn(TestBed.inject(CmdApiService), 'cancelAddDevice').mockReturnValue(true);
    const params = { source: 'connect', type: 'WaterDetector', masterGatewayId: 'TP' };
    const { page, tap } = await open(ConnectDeviceTipComponent, params);
    page.onBack();
    // Before the button is tapped nothing has been opened, so going back sends no cancel. After
    // the tap it goes to the gateway given as masterGatewayId.
    expect(close.mock.calls).toEqual([]);
    await tap('.button');
    page.onBack();
    expect(close.mock.calls).toEqual([['TP']]);
  });

  it('ends with one alert when the gateway goes offline', async () => {
    const alert = vi.spyOn(toast, 'showAlertDialog').mockReturnValue();
    const { canStart, pass } = await openBatch();
    // Set after the start, so the spy counts only later polls. One call within 60 s shows that the
    // offline answer ends the polling as well as the batch; otherwise alerts would pile up.
    const poll = answers('getBatchInstallProgress', progress(0));
    await pass(60_000);
    expect([canStart(), alert.mock.calls.length, poll.mock.calls.length]).toEqual([true, 1, 1]);
  });

  it('tells of each silence of the cloud once', async () => {
    answers('getBatchInstallProgress', null);
    const { pass, text } = await open(BatchAddDeviceComponent, { currGatewayId: 'TP' });
    // Many polls fail in this minute, but only one 549 may be told.
    await pass(60_000);
    expect(text('.count')).toBe('–/0');
    // A good answer ends the first silence, so the next one is told again: two 549 in all. The
    // kept answer that follows must not alter the count, which stays at the 0/0 of the good one.
    answers('getBatchInstallProgress', progress());
    await pass(5_000);
    answers('getBatchInstallProgress', { ...progress(0), message: 'offline' });
    await pass(60_000);
    expect([told, text('.count')]).toEqual([[549, 549], '0/0']);
  });

  it('lifts its waiting notice when a poll is refused', async () => {
    answers('getBatchInstallProgress', { code: 400 });
    await open(BatchAddDeviceComponent, { currGatewayId: 'TP' });
    expect(isWaiting).toBe(false);
  });
});

describe('equal devices, of which two installers choose', () => {
  // The switch states as the home knows them. device() reads them at each call, so changing an
  // entry changes what the page sees next.
  const status: Record<string, object> = {};
  const device = (id: string) => ({ id, type: 'Switch_1gang', payload: { status: status[id] } });

  async function openRows(...ids: string[]) {
    for (const id of ids) status[id] = { 1: 0 };
    vi.spyOn(TestBed.inject(HomeService), 'getDeviceById').mockImplementation(
      (id) => device(id!) as DeviceRecord,
    );
    vi.spyOn(TestBed.inject(GlobalUpdateService), 'readThings').mockResolvedValue(true);
    // Gives elements an empty scrollIntoView where the test's DOM has none, and leaves an existing
    // one alone.
    Element.prototype.scrollIntoView ??= () => undefined;
    const filterDevices = JSON.stringify(ids.map(device));
    const params = { type: 'Switch_1gang', deviceTplId: '3', currGatewayId: 'TP', filterDevices };
    const rows = await open(BindConfirmDeivceComponent, params);
    await rows.pass(20_000);
    // Takes the id from the row's position, which holds only while the rows keep the order of ids
    // and none has gone.
    const marked = (what: string) =>
      rows.all('li').flatMap((row, at) => (row.matches(what) ? ids[at] : []));
    return { ...rows, marked };
  }

  it('marks a switch that was pressed on the wall, and both when two were, but chooses none', async () => {
    answers('getBatchInstallProgress', null);
    const { pass, marked } = await openRows('a1', 'a2', 'a3');
    const press = async (action: MessageAction, id: string, after = 0) => {
      await pass(after);
      // Flips the first channel between 0 and 1, before the message that makes the page look at
      // it.
      status[id] = { 1: 1 - (status[id] as number[])[1] };
      TestBed.inject(MessageService).sendMessage({ source: 'app', action });
      await pass();
      return marked('.pressed');
    };
    // The calls run in this order and build on each other. A change that comes with things_update
    // marks nothing, one with update_device does. a3 follows a1 by 5 s, so both stay marked; 15 s
    // later their marks are gone and only a2 has one. None of it chooses a row.
    expect([
      await press('things_update', 'a2'),
      await press('update_device', 'a1'),
      await press('update_device', 'a3', 5_000),
      await press('update_device', 'a2', 15_000),
      marked('.chosen'),
    ]).toEqual([[], ['a1'], ['a1', 'a3'], ['a2'], []]);
  });

  it('drops what has got its place meanwhile, and all once this place has its device', async () => {
    // finish holds places of the template that have their device, confirm the joined devices that
    // still wait for a place.
    const joined = (finish: string[], ...confirm: string[]) =>
      answers(
        'getBatchInstallProgress',
        ok({
          ...nothing,
          confirm: confirm.map(device),
          finish: finish.map((deviceId) => ({ deviceId })),
        }),
      );
    joined([], 'a1', 'a2');
    const { pass, tap, all } = await openRows('a1', 'a2');
    const bind = answers('bindUnConfirmDevice', ok(null));
    await tap('li input');
    // a1, chosen just before, is no longer among the waiting devices. Its row must go and the
    // choice with it, so that the button binds nothing.
    joined(['4'], 'a2');
    await pass(5_000);
    await tap('.dock button');
    expect([all('li').length, bind.mock.calls]).toEqual([1, []]);
    // Place 3 is the one this page was opened for, by its deviceTplId.
    joined(['3', '4']);
    await pass(5_000);
    expect(all('li')).toEqual([]);
  });
});

it('binds a confirmed device once, and leads back without delay', async () => {
  const bind = answers('bindUnConfirmDevice', ok(null));
  const filterDevices = JSON.stringify([{ id: 'a1', type: 'Switch_1gang' }]);
  const params = { type: 'Switch_1gang', deviceTplId: '3', currGatewayId: 'TP', filterDevices };
  const { tap } = await open(BindConfirmDeivceComponent, params);
  // The first tap comes with nothing chosen and must send nothing. After the choice, two taps make
  // one request. No time passes beyond the answers, so the way back can't hang on a timer.
  for (const selector of ['.dock button', 'input', '.dock button', '.dock button']) {
    await tap(selector);
  }
  expect(bind.mock.calls).toEqual([
    [{ setupId: 's1', progressGateway: 'TP', deviceId: '3', serialNo: 'a1' }],
  ]);
  expect(opened).toEqual(['/engmode/batch-add-device']);
});

it('reads again what it could not, and is over only when the cloud says so', async () => {
  // Without scenes and automations to make, only the reading of the progress and the finish are
  // left to test.
  engmode.setToInstallScenes([]);
  engmode.setToInstallAutoList([]);
  answers('getGatewaysProcess', ok([SUB, MASTER]));
  answers('getBatchInstallProgress', null);
  answers('checkTplSchedule', ok({ sceneList: [], automationList: [] }));
  answers('checkTplSpecialSchedule', ok([]));
  const finish = answers('finishInstalledTpl', ok(null, 'offline'));
  answers('getUnfinishedTplList', ok([{ setupId: 's1' }]));
  const { tap, pass } = await open(DistributeSceneComponent);
  await tap('.dock button');
  // Opening and the first tap each tell 549. Finishing must not be asked for while the progress is
  // unknown.
  expect([told, finish.mock.calls]).toEqual([[549, 549], []]);

  answers('getBatchInstallProgress', ok(nothing));
  await tap('.dock button');
  await tap('.dock button');
  await pass(20_000);
  // The answer to the finish was a kept one, and s1 is still in the unfinished list. So the
  // installation stays open, with one more error told.
  expect([told.length, opened, engmode.currSetupId]).toEqual([3, [], 's1']);

  // The yes was lost, and a second request is refused.
  answers('finishInstalledTpl', { code: 654 });
  // s1 is gone from the list, which proves the end although the request itself is refused with
  // 654. No further error is told, and the page leads to the start.
  answers('getUnfinishedTplList', ok([]));
  await tap('.dock button');
  await pass(20_000);
  expect([told.length, opened, engmode.currSetupId]).toEqual([3, ['/engmode'], '']);
});

it.each([
  ['refuses the special settings', { code: 654 }, ok({})],
  ['is silent on the keys of a panel', ok([{ deviceId: '4', status: 1 }]), null],
])('makes the scenes also when the cloud %s', async (_, specials, keys) => {
  // All places from 3 to 8 have their device, such as a3 at place 3, so nothing missing holds the
  // scenes back.
  const finish = ['3', '4', '5', '6', '7', '8'].map((id) => ({ deviceId: id, serialNo: `a${id}` }));
  answers('getGatewaysProcess', ok([SUB, MASTER]));
  answers('getBatchInstallProgress', ok({ ...nothing, finish }));
  // No scene has been made yet, so there is still one to create.
  answers('getMadeScenes', ok([]));
  answers('checkTplSchedule', ok({ sceneList: [], automationList: [] }));
  answers('checkTplSpecialSchedule', specials);
  answers('getSceneKeys', keys);
  const create = answers('createTplScene', ok(null));
  const { tap, pass } = await open(DistributeSceneComponent);
  await tap('.dock button');
  await pass(5000);
  expect(create).toHaveBeenCalledOnce();
});

// Each row holds the gateway list and then the progress. In the first, three devices are waiting
// again; in the second, the gateway at place 1 is no longer bound.
it.each([
  ['a device', [SUB, MASTER], progress()],
  ['a gateway', [{ ...SUB, status: 0 }, MASTER], ok(nothing)],
])('leads back to where devices join, when %s has left the home since', async (_, ...replies) => {
  answers('getGatewaysProcess', ok(replies[0]));
  answers('getBatchInstallProgress', replies[1]);
  const alert = vi.spyOn(toast, 'showAlertDialog').mockReturnValue();
  await open(DistributeSceneComponent);
  // Presses the alert's button by hand: the third argument holds its handler. Only this may open
  // the gateway page.
  alert.mock.calls[0][2]?.handler?.();
  expect(opened).toEqual(['/engmode/gateway-install']);
});
