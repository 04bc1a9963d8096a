/*
 * Drives the pages for firmware, key binding and the removal of devices against a simulated home,
 * by tapping on texts that a user would see. Before each test a new home is connected, and toasts,
 * alerts and navigation are replaced by functions that push into one array, told, so that their
 * order can be compared. Cloud methods are swapped within a test to delay, refuse or lose an
 * answer. The timers are fake: whatever waits for one goes on only when the test moves the clock,
 * mostly through pass.
 */
import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { Subject, of } from 'rxjs';
import { newDevice } from '../../../../simulator/home/device-kinds';
import { newThing } from '../../../../simulator/home/new-thing';
import { environment } from '../../../environments/environment';
import { TestHome } from '../../../test-home';
import { createPage } from '../../../test-page';
import { simulatedPhone } from '../../platform/simulated/phone';
import { type AlertButton, CustomToastService } from '../../service/custom-toast.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { MessageService } from '../../service/helper/message.service';
import { IntelligentService } from '../../service/intelligent.service';
import { firmwareJob, firmwareReport } from '../../service/model/firmware';
import type { Result } from '../../service/model/result';
import { NavigatorService, type PageParams } from '../../service/navigator/navigator.service';
import { UpgradeOTABLEService } from '../../service/upgrade-ota-ble.service';
import { BindDeviceComponent } from './bind-device/bind-device.component';
import { EquipChildrenComponent } from './equip-children/equip-children.component';
import { EquipmentComponent } from './equipment/equipment.component';
import { EquipDetailComponent } from './equip-detail/equip-detail.component';

/**
 * The tests call these hooks themselves, so entering and leaving happen exactly where a test says.
 */
interface Page {
  ionViewWillEnter(): void;
  ionViewWillLeave(): void;
  onBack(): void;
}

let at: TestHome;
let fixture: ComponentFixture<Page>;
/** The notices, the titles of alerts, and where the page went. */
let told: string[];
/**
 * Presses yes in the alert that was shown last. The replaced showAlertDialog sets it, so an alert
 * has to come before a test calls it.
 */
let agree: () => Promise<void>;

/**
 * Renders first so that a click takes effect in the view, then runs the timers due within the
 * given time along with the promises between them, and renders again to show what they changed.
 */
async function pass(ms = 600): Promise<void> {
  fixture.detectChanges();
  await vi.advanceTimersByTimeAsync(ms);
  fixture.detectChanges();
}

function open(page: Type<Page>, params: PageParams): Promise<void> {
  fixture = createPage(page, params);
  fixture.detectChanges();
  return enter();
}

/**
 * The comma runs the hook and then returns the promise of pass, so that callers can wait for the
 * page to settle.
 */
const enter = () => (fixture.componentInstance.ionViewWillEnter(), pass());
const leave = () => fixture.componentInstance.ionViewWillLeave();
/**
 * Takes the first button or label that contains the text, so a short text may match an earlier
 * one. It gives undefined when there is none, in spite of the type, and the tests use that to
 * check what isn't offered.
 */
const find = (text: string) =>
  [...(fixture.nativeElement as HTMLElement).querySelectorAll<HTMLElement>('button, label')].find(
    (it) => it.textContent.includes(text),
  )!;
const tap = (text: string) => (find(text).click(), pass());

beforeEach(() => {
  // Comes before the home is made, so that timers set while it opens and connects are fake
  // already.
  vi.useFakeTimers();
  at = new TestHome().open().connect();
  told = [];
  TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);
  Object.assign(TestBed.inject(CustomToastService), {
    // A toast without a message leaves no entry.
    showToast: ({ message = '' }) => message && told.push(message),
    showAlertDialog: (header: string, message: string, yes: AlertButton) => {
      told.push(header || message);
      agree = () => (yes.handler!(), pass());
    },
  });
  Object.assign(TestBed.inject(NavigatorService), {
    navigateForward: (path: string) => told.push(path),
    pop: () => told.push('back'),
  });
  // The user owns the home and both offline checks say no, whatever the simulated home holds.
  vi.spyOn(at.home, 'isHomeOwner').mockReturnValue(true);
  const discover = TestBed.inject(DiscoverHelperService);
  vi.spyOn(discover, 'isOffline').mockReturnValue(false);
  vi.spyOn(discover, 'isDeviceOffline').mockReturnValue(false);
});

afterEach(() => at.sim.close());

describe('the firmware on a device’s page', () => {
  const ROW = 'Firmware Version';
  // What the row shows beside its own title. Runs of white space become one space, so that
  // patterns can be tied to the start and the end.
  const shown = () => find(ROW).textContent.replace(ROW, '').replace(/\s+/g, ' ').trim();
  const openDetail = (name: string) => open(EquipDetailComponent, { id: at.idOf(name) });
  // Plays a device that is woken by hand: the message comes between leaving and entering, while
  // the page isn't in view.
  const wake = () => {
    leave();
    TestBed.inject(MessageService).sendMessage({ source: 'app', action: 'ota_start' });
    return enter();
  };

  describe('from the cloud', () => {
    /** The questions about the job, which the test answers. */
    let polls: Subject<Result>[];
    // Reports version 1 with 2 as the newer one and opens the page. With the default job status,
    // which is empty, the row of a device within reach waits to be tapped.
    const offer = (name: string, jobStatus = '') => {
      const devices = { [at.idOf(name)]: { version: '1', latestVersion: '2' } };
      at.cloud['getOTAVersion'] = () => at.reply(() => firmwareReport({ jobStatus, devices }));
      return openDetail(name);
    };
    // Answers one question by its place in polls, so that replies can come out of order. The
    // progress is JSON text within JSON text, hence the two calls of stringify.
    const answer = (poll: number, jobStatus: string, percent = 0, message?: string) => {
      const devices = { [at.idOf('Reading lamp')]: { progress: percent } };
      const progress = JSON.stringify({ progress: JSON.stringify({ devices }) });
      const body = firmwareJob({ device: 'all', jobStatus, progress });
      polls[poll].next({ code: 200, message, body });
      // Lets the reply through without moving the clock towards the next question.
      return pass(0);
    };

    beforeEach(() => {
      polls = [];
      // The new length less one is the place of the subject just added. It stays silent until
      // answer is called for it.
      at.cloud['getOTAUpgradeStatus'] = () => polls[polls.push(new Subject()) - 1];
      at.cloud['upgradeOTA'] = () => at.reply(() => firmwareJob({ jobStatus: 'QUEUED' }));
    });

    it('takes up a job that runs, and believes no late or kept reply', async () => {
      await offer('Reading lamp', 'IN_PROGRESS');
      // The questions go on although none is answered, so several wait at once.
      await pass(24_000);
      await answer(1, 'IN_PROGRESS', 60);
      // Older than the reply just taken, so its 30 must not replace the 60.
      await answer(0, 'IN_PROGRESS', 30);
      // This question is newer, but the message marks its reply as a kept one. Were it believed,
      // the row would say Latest instead of 60%.
      await answer(2, 'SUCCEEDED', 0, 'offline');
      expect(shown()).toMatch(/Updating ?60%$/);
      await answer(4, 'SUCCEEDED');
      // Asked before the one that told of the success, so it must not bring the job back. The 20
      // seconds that follow show that nothing more is asked.
      await answer(3, 'IN_PROGRESS', 90);
      await pass(20_000);
      expect(shown()).toMatch(/^V 2 ?Latest$/);
      expect([polls.length, ...told]).toEqual([5, 'Firmware upgrade succeeded']);
    });

    it('stays to be tapped again when the start is refused', async () => {
      at.cloud['upgradeOTA'] = () => of({ code: 1111, body: undefined });
      await offer('Reading lamp');
      await tap(ROW);
      expect(shown()).toContain('Click to update');
      // A refused start is followed by no question about a job, only by one notice.
      expect([polls.length, ...told]).toEqual([0, expect.stringContaining('being upgraded')]);
    });

    it('takes a double tap for one, and asks nothing', async () => {
      at.cloud['upgradeOTA'] = () => new Subject();
      await offer('Reading lamp');
      // Not waited for, so the second tap comes while the start is still unanswered. Only the
      // third, after the clock has moved, brings the question whether to cancel.
      find(ROW).click();
      await tap(ROW);
      expect(told).toEqual([]);
      await tap(ROW);
      expect(told).toEqual(['gateway_detail.device_ota_cancel']);
    });

    it('asks nothing after the page was left, and shows the job on no other device', async () => {
      await offer('Reading lamp');
      await tap(ROW);
      leave();
      await offer('Bedside lamp');
      expect(shown()).toContain('Click to update');
      await pass(20_000);
      // Only the question that came before leaving. Neither the left page nor the second one adds
      // another in 20 seconds.
      expect(polls).toHaveLength(1);
    });

    it('offers nothing to a device that is offline', async () => {
      await offer('Hall switch');
      // The offer names version 2 here as well, yet only the present version is shown.
      expect(shown()).toBe('V 1');
    });

    it('has a water detector woken, and follows its job from there', async () => {
      await offer('Sink leak detector');
      await tap(ROW);
      await wake();
      expect([polls.length, ...told]).toEqual([2, '/manage/equip-ota-tip']);
      // No question about the job was answered, so Pending rests on the start alone.
      expect(shown()).toContain('Pending');
    });

    it('follows a lock on its own platform, once its bell was pressed', async () => {
      simulatedPhone().kind = 'android';
      await openDetail('Garage door');
      // The fake clock has no hold on a dynamic import, so it is awaited apart before pass renders
      // what it brought.
      await vi.dynamicImportSettled();
      await pass();
      await tap(ROW);
      await agree();
      await pass(2000);
      expect(shown()).toContain('Pending');
      await pass(18_000);
      expect(shown()).toMatch(/^Wi-Fi: 1.7.0 ?Latest$/);
    });
  });

  describe('over Bluetooth', () => {
    const NEW = { newVersion: '1.3.0', url: 'https://example.com/a.bin' };
    // The arguments of each call to startOTA. The tests call item 4 to report progress or the end,
    // and item 5 to report a failure.
    let runs: Parameters<UpgradeOTABLEService['startOTA']>[];

    beforeEach(() => {
      runs = [];
      // Only notes the call, so a run stays open until a test reports on it.
      TestBed.inject(UpgradeOTABLEService).startOTA = (...run) => void runs.push(run);
      at.cloud['getLatestDeviceVersion'] = () => at.reply(() => NEW);
    });

    // The last column is the word beside the version. Latest needs a good reply that names nothing
    // newer; an error or a missing address leaves the row without a word, since neither tells that
    // the device is up to date.
    it.each([
      ['nothing newer', { code: 200, body: { newVersion: '' } }, 'Latest'],
      ['the same', { code: 200, body: { ...NEW, newVersion: '1.2.0' } }, 'Latest'],
      ['an error', { code: 500, body: {} }, ''],
      ['a version without an address', { code: 200, body: { ...NEW, url: '' } }, ''],
    ])('offers no upgrade for %s', async (_, reply, word) => {
      at.cloud['getLatestDeviceVersion'] = () => of(reply);
      await openDetail('Sauna switch');
      expect(shown().replace('V 1.2.0', '').trim()).toBe(word);
    });

    it('begins for a device on batteries only when it was woken', async () => {
      await openDetail('Guest switch');
      await tap(ROW);
      leave();
      // Coming back without the ota_start message doesn't count as waking, so no run has begun.
      await enter();
      expect(runs).toEqual([]);
      await tap(ROW);
      await wake();
      expect(runs).toHaveLength(1);
    });

    it('says why it has failed, begins again, and asks before it is left', async () => {
      await openDetail('Sauna switch');
      await tap(ROW);
      runs[0][5]('gateway_detail.device_auth_failed');
      await pass();
      expect(document.body.textContent).toContain('Device authentication failed!');
      expect(document.body.textContent).not.toContain('Upgrade Tip');
      await tap(ROW);
      // The second run is under way by now, so going back asks first. After the yes the page goes
      // back and the row can be tapped again.
      fixture.componentInstance.onBack();
      await agree();
      expect([runs.length, ...told]).toEqual([2, 'gateway_detail.device_ota_cancel', 'back']);
      expect(shown()).toContain('Click to update');
    });

    it('ends with the device, so that another can begin', async () => {
      // The simulated home loses the device as the cloud is told to delete it. If its run didn't
      // end with it, the start for the second device would be refused.
      at.cloud['deleteDeviceInSps'] = (_, id: string) => at.reply(() => at.sim.removeDevice(id));
      await openDetail('Sauna switch');
      await tap(ROW);
      (fixture.componentInstance as EquipDetailComponent).removal.deviceDeleteVerification();
      await pass(0);
      await agree();
      fixture.destroy();
      await openDetail('Guest switch');
      await tap(ROW);
      await wake();
      expect(runs).toHaveLength(2);
    });

    it('takes no image from a plain address in the published app', async () => {
      vi.spyOn(environment, 'production', 'get').mockReturnValue(true);
      // The same image with http in place of https: version 1.3.0 isn't offered, and the row shows
      // the present version alone.
      const url = NEW.url.replace('https', 'http');
      at.cloud['getLatestDeviceVersion'] = () => at.reply(() => ({ ...NEW, url }));
      await openDetail('Sauna switch');
      expect(shown()).toBe('V 1.2.0');
    });

    it('outlives its page, and lets no second device begin', async () => {
      // Answers null each time, as if the reply were lost, so that the report has to be sent
      // again.
      const report = (at.cloud['reportLatestDeviceVersion'] = vi.fn(() => of(null)));
      await openDetail('Sauna switch');
      await tap(ROW);
      fixture.destroy();
      // No page is open when this comes, and the next one shows it all the same, with 2.5 cut to
      // 2%.
      runs[0][4]({ status: 'progress', progress: 2.5 });
      await openDetail('Sauna switch');
      expect(shown()).toMatch(/Updating ?2%$/);
      fixture.destroy();
      await openDetail('Guest switch');
      await tap(ROW);
      // Ends the first device's run while the second one's page is open. The success is told
      // there, and the second device still waits for a tap, as its own start was refused.
      runs[0][4]({ status: 'finish' });
      await pass();
      expect(shown()).toMatch(/^V 1.2.0 ?Click to update$/);
      expect(told).toEqual([
        expect.stringContaining('being upgraded'),
        'Firmware upgrade succeeded',
      ]);
      const { version, pid, mac, gateway } = at.device('Sauna switch')!;
      // The cloud hasn't answered the first time.
      const reported = [pid, mac, '1.3.0', gateway];
      expect([version, ...report.mock.calls]).toEqual(['1.3.0', reported, reported]);
    });
  });
});

describe('binding a key', () => {
  // The index is the number of the key, the same that press takes in the simulated home.
  async function bind(name: string, index: number, ...taps: string[]): Promise<void> {
    await open(BindDeviceComponent, { deviceId: at.idOf(name), index });
    for (const text of [...taps, 'Save']) await tap(text);
  }

  it('to a scene, which the key then runs', async () => {
    await bind('Light keys', 3, 'Scene', 'Leave');
    expect(told).toEqual(['Bind Success', 'back']);
    // Watched only once the binding is saved, so the first call is the one that the key press sets
    // off.
    const run = vi.spyOn(at.sim, 'runScene');
    at.sim.operate(at.idOf('Light keys'), { press: 3 });
    expect(at.sim.scene(run.mock.calls[0][0])?.sceneName).toBe('Leave');
  });

  it('to a channel, although it still holds a scene that is no more', async () => {
    // Key 1 holds scene 99, which the home doesn't have. The new binding has to win over it when
    // the key is pressed.
    at.sim.change(at.idOf('Light keys'), { payload: { sceneBind: { 1: { sceneId: 99 } } } });
    // The clock doesn't move by itself, so the change gets this time to arrive before the page
    // opens.
    vi.advanceTimersByTime(100);
    await bind('Light keys', 1, 'Starry ceiling');
    at.sim.operate(at.idOf('Light keys'), { press: 1 });
    expect(at.sim.deviceNamed('Cinema switch')!.payload!['status']).toMatchObject({ 3: 1 });
    expect(told).toEqual(['Bind Success', 'back']);
  });

  it('offers nothing that hangs on another hub, nor scenes to a key there', async () => {
    at.sim.addThing('GW2', newThing('GW2', 'Gateway'));
    at.sim.addDevice('GW2', { ...newDevice('attic', 'Switch_1gang'), name: 'Attic' });
    at.sim.addDevice('GW2', newDevice('attic keys', 'AuxiliarySwitch_1gang'));
    // The second hub was added after the app had connected, so the things are read again.
    at.updates.getThingShadowByHttp();
    const { name = '' } = at.home.getDeviceById('attic')!;
    const offered = async (deviceId: string) => {
      await open(BindDeviceComponent, { deviceId, index: 1 });
      return ['Reading lamp', name, 'Scene'].map((text) => !!find(text));
    };
    // Each triple stands for a device on the first hub, one on the second, and scenes. Keys on the
    // first hub get the first and the third, keys on the second only the second.
    expect(await offered(at.idOf('Light keys'))).toEqual([true, false, true]);
    expect(await offered('attic keys')).toEqual([false, true, false]);
  });

  it('is asked for when it was only chosen', async () => {
    await open(BindDeviceComponent, { deviceId: at.idOf('Light keys'), index: 1 });
    await tap('Reading lamp');
    // Going back with an unsaved choice asks first. The yes saves it and then leaves, which gives
    // the three entries in this order.
    fixture.componentInstance.onBack();
    await agree();
    expect(told).toEqual(['alert.unsave_change', 'Bind Success', 'back']);
  });

  it('stays on the page when the switch doesn’t confirm', async () => {
    // The simulated switch confirms nothing. Once the wait has run out the failure is told, and no
    // "back" follows.
    at.sim.faults = { silent: true };
    await bind('Light keys', 1, 'Reading lamp');
    await pass(20_000);
    expect(told).toEqual(['Binding failed']);
  });

  it('takes no sixth key for one channel', async () => {
    const key = { bindDstAddr: at.idOf('Reading lamp'), bindDstEp: 1 };
    at.sim.change(at.idOf('Light keys'), { payload: { 1: key, 2: key, 3: key } });
    // A null under sceneBind is no scene, so key 2 counts as bound to the channel. With the three
    // keys above that makes 3 + 2 = 5.
    at.sim.change(at.idOf('Garage switch'), {
      payload: { 1: key, 2: key, sceneBind: { 2: null } },
    });
    vi.advanceTimersByTime(100);
    await bind('Stair switch', 1, 'Reading lamp');
    // The refusal comes before anything is sent: the simulated home has received nothing.
    expect([at.sim.received.length, ...told]).toEqual([0, expect.stringContaining('five keys')]);
  });

  it('of a free-location switch in the cloud, only to the mesh, and once although the answer is lost', async () => {
    const [own, target] = [at.idOf('Veranda switch'), at.idOf('Sauna switch')];
    let bound = {};
    at.cloud['getBleFreeLocationBindDevices'] = () => at.reply(() => bound);
    // Stores the binding but answers null, as if the reply were lost. Reading the bindings again
    // shows that it was kept, so success can be told.
    const save = vi.fn(() => {
      bound = { 1: [{ deviceId: target, deviceElement: 2 }] };
      return of(null);
    });
    at.cloud['bindDevicesForBleFreeLocation'] = save;
    for (let taps = 0; taps < 2; taps++) {
      await bind('Veranda switch', 1, 'Shower light');
      expect([find('Reading lamp'), find('Scene')]).toEqual([undefined, undefined]);
      await pass(10_000);
    }
    // One call for two rounds: the second round finds the binding in place and writes nothing.
    expect(save.mock.calls).toEqual([[at.sim.homeId, 1, own, target, 2]]);
    expect(told).toEqual(['Bind Success', 'back', 'Bind Success', 'back']);
  });
});

it('all devices show what the keys of a switch are bound to now', async () => {
  const id = at.idOf('Garage switch');
  at.sim.renameDevice(id, undefined, JSON.stringify([{ name: 'Drive' }, { name: 'Porch' }]));
  at.home.updateRoomsFromCloud(at.sim.homeId);
  await open(EquipmentComponent, {});
  const bind = async (bindDstEp: number) => {
    at.sim.change(id, { payload: { 1: { bindDstAddr: at.idOf('Kitchen switch'), bindDstEp } } });
    await pass();
    return [!!find('Drive'), !!find('Porch')];
  };
  // The same key is pointed at channel 1 and then at channel 2 while the page stays open, so the
  // view has to follow the change.
  expect([await bind(1), await bind(2)]).toEqual([
    [true, false],
    [false, true],
  ]);
});

describe('the devices that keep a smart socket in the home', () => {
  it('go one by one, but not when the cloud refuses; the page goes with the last', async () => {
    const children = ['Sauna switch', 'Guest switch'].map((name) => ({ id: at.idOf(name) }));
    await open(EquipChildrenComponent, { sub_devices: JSON.stringify(children) });
    // The code picks the outcome: 500 keeps the device, 200 removes it, and none removes it but
    // answers null.
    const remove = async (name: string, code?: number) => {
      at.cloud['deleteDeviceInSps'] = (_, id: string) => {
        if (code !== 500) at.sim.removeDevice(id);
        return of(code ? { code, body: undefined } : null);
      };
      await tap(name);
      await agree();
    };
    // Moves only the date and fires no timers. What the app has read of the home is then an hour
    // old.
    vi.setSystemTime(Date.now() + 3_600_000);
    const ask = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog');
    // Another phone has put it to use meanwhile.
    const action = JSON.stringify([{ type: 'device', id: at.idOf('Guest switch'), payload: {} }]);
    at.sim.addScene({ sceneName: 'Guests', action });
    await remove('Guest light', 500);
    // The scene was added after the page had opened, so its name can stand in the question only if
    // the scenes are read again before asking.
    expect(ask.mock.calls[0][1]).toContain('used in scene: “Guests”');
    await remove('Sauna light', 200);
    expect([!!find('Sauna light'), !!find('Guest light')]).toEqual([false, true]);
    expect(told).not.toContain('back');
    // Its answer is lost.
    await remove('Guest light');
    expect(told.at(-1)).toBe('back');
  });
});
