/*
 * Runs the gateway pages and the touch panel's sorting pages against a simulated home, on a fake
 * clock. Before each test the methods of the toast and navigator services are overwritten, so that
 * notices, alert codes and destinations land in `told` in the order in which they happen, while
 * `handed` and `agree` keep the latest params and the latest confirm action. A test opens a page,
 * taps controls by their text, moves the clock and then compares `told`, the rendered text or the
 * calls that reached the fake cloud. Navigation is recorded but not carried out: a test that
 * follows a flow opens the next page itself, with `handed`.
 */
import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { newThing } from '../../../../simulator/home/new-thing';
import { TestHome } from '../../../test-home';
import { createPage } from '../../../test-page';
import { AddingService } from '../../service/adding/adding.service';
import { CmdService } from '../../service/cmd/cmd.service';
import { type AlertButton, CustomToastService } from '../../service/custom-toast.service';
import { DeviceService } from '../../service/device.service';
import { GatewayService } from '../../service/gateway.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { IntelligentService } from '../../service/intelligent.service';
import { NavigatorService, type PageParams } from '../../service/navigator/navigator.service';
import { WayOut } from '../../service/navigator/way-out';
import { SelectParamComponent } from '../device/select-param/select-param.component';
import { FirstPageSortComponent } from './first-page-sort/first-page-sort.component';
import { GatewayDetailComponent } from './gateway-detail/gateway-detail.component';
import { GatewayManageComponent } from './gateway-manage/gateway-manage.component';
import { GatewayNetworkTypeComponent } from './gateway-network-type/gateway-network-type.component';
import { GatewayResetComponent } from './gateway-reset/gateway-reset.component';
import { Rs485ConfigComponent } from './rs485-config/rs485-config.component';
import { SelectHomeSceneComponent } from './select-home-scene/select-home-scene.component';

/**
 * The hooks are optional, because the tests call them by hand: no router is at work here to do so.
 */
interface Page {
  ionViewWillEnter?(): void;
  ionViewWillLeave?(): void;
  onBack(): void;
}

let at: TestHome;
let fixture: ComponentFixture<Page>;
/** The notices, the titles of alerts, and where the page went. */
let told: string[];
/**
 * The params of the last navigation. It isn't cleared between tests, so it means something only
 * after a navigation of the same test.
 */
let handed: PageParams;
/**
 * Presses the first button of the last alert dialog and lets 600 ms go by. It is set anew by each
 * dialog.
 */
let agree: () => Promise<void>;
/** What the last alert has said. */
let asked: string;

/**
 * Renders, runs the timers that fall due within `ms`, and renders what they have changed. The
 * async form of the clock also lets promises settle between timers, which the pages' awaited steps
 * need.
 */
async function pass(ms = 600): Promise<void> {
  fixture.detectChanges();
  await vi.advanceTimersByTimeAsync(ms);
  fixture.detectChanges();
}

/**
 * Renders once before the entering hook, so that inputs and child components exist when the hook
 * runs.
 */
function open(page: Type<Page>, params: PageParams = {}): Promise<void> {
  fixture = createPage(page, params);
  fixture.detectChanges();
  fixture.componentInstance.ionViewWillEnter?.();
  return pass();
}

/**
 * Searches the whole document and not just the fixture, so that controls of a dialog attached
 * outside the page are found too.
 */
const controls = () => [...document.querySelectorAll<HTMLElement>('button, label')];
/**
 * Of several controls with this text the last in document order is clicked, such as a dialog's
 * button that comes after one of the page. A text that no control has makes the test throw here.
 */
const tap = (text: string) => (
  controls()
    .findLast((it) => it.textContent.includes(text))!
    .click(),
  pass()
);
/**
 * The page's own text only: what an overlay renders elsewhere in the document isn't part of it.
 */
const shown = () => (fixture.nativeElement as HTMLElement).textContent;

beforeEach(() => {
  vi.useFakeTimers();
  at = new TestHome().open().connect();
  told = [];
  Object.assign(TestBed.inject(CustomToastService), {
    // Wait toasts are left out, so that `told` holds results only.
    showToast: ({ message = '', type = '' }) => type !== 'wait' && told.push(message),
    showAlertMessage: (code: string) => told.push(code),
    showAlertDialog: (header: string, message: string, yes: AlertButton) => {
      asked = message;
      // The handler runs first and the clock moves afterwards, so whoever awaits `agree` sees the
      // first effects of the confirmation.
      agree = () => (yes.handler!(), pass());
    },
  });
  const go = (path: string, params: PageParams) => (told.push(path), (handed = params));
  Object.assign(TestBed.inject(NavigatorService), {
    navigateForward: go,
    navigateBack: go,
    navigateRoot: go,
    // Recorded with the number of pages, so `pop(2)` reads "back 2" and a plain `pop()` "back 1".
    pop: (pages = 1) => told.push(`back ${pages}`),
  });
  // By default the user may do everything and nothing counts as offline; a test that needs it
  // otherwise overrides this.
  vi.spyOn(at.home, 'isHomeOwner').mockReturnValue(true);
  vi.spyOn(TestBed.inject(DiscoverHelperService), 'isOffline').mockReturnValue(false);
});

afterEach(() => vi.useRealTimers());

describe('the serial buses', () => {
  // What the simulated gateway itself holds, as opposed to what the page shows.
  const onGateway = () => at.sim.device(at.idOf('Wired gateway'))!.payload!['rs485_configs'];

  /** The user has taken the first port away. */
  beforeEach(async () => {
    // The change goes through the service and isn't saved yet: the gateway still has two configs,
    // the service now one.
    const id = at.idOf('Wired gateway');
    await open(Rs485ConfigComponent, { id });
    const devices = TestBed.inject(DeviceService);
    devices.setRS485Configs(id, devices.getRS485Configs(id).slice(1));
  });

  // Each row makes the save fail in another way, and all of them must end in the same single
  // notice.
  it.each<[string, () => unknown]>([
    ['no road takes them', () => (TestBed.inject(CmdService).send = () => false)],
    ['the gateway is silent', () => (at.sim.faults.silent = true)],
    [
      'the link is local',
      () =>
        vi
          .spyOn(TestBed.inject(DiscoverHelperService), 'getAppState')
          .mockReturnValue({ netModel: 'wss' } as never),
    ],
  ])('are not shown as saved when %s', async (_, spoil) => {
    // Spoiled only now, after the page has loaded, so that nothing but the saving is hit.
    spoil();
    await tap('Save');
    await pass(25_000);
    expect(told).toEqual(['Save failed']);
    // The device of the removed port stays away: a failed save leaves the change pending and
    // doesn't roll it back.
    expect(shown()).not.toContain('Awning');
  });

  it('are saved when only the report of it was lost', async () => {
    // The gateway takes the change and only its report is dropped, so the page can't rest on that
    // report to know of the success.
    at.sim.faults.lost = 'device/cfg';
    await tap('Save');
    await pass(25_000);
    expect(told).toEqual(['Successfully saved', 'back 2']);
  });

  it('take nobody back who has left after saving', async () => {
    await tap('Save');
    // The way back follows some time after the success notice. Leaving in between has to cancel
    // it, or the user would be thrown off the next page; the saved change stays on the gateway.
    fixture.componentInstance.ionViewWillLeave!();
    await pass(3000);
    expect(told).toEqual(['Successfully saved']);
    expect(onGateway()).toHaveLength(1);
  });

  it('keep changes through a reload, but not over what a second phone has saved', async () => {
    const id = at.idOf('Wired gateway');
    // A change of another field doesn't touch the configs, so the pending removal survives the
    // reload.
    at.sim.change(id, { payload: { ipAddress: '10.0.0.2' } });
    at.updates.getThingShadowByHttp();
    await pass();
    expect(shown()).not.toContain('Awning');

    // A config that this phone hasn't seen: the stored list now differs from the one that the
    // pending change was based on. The user is told what was dropped, and both names show again,
    // "Awning" since its removal was never saved.
    const added = { port: 3, lib: 'libcurtain_lib', devices: [{ rs485_addr: '2', name: 'Blind' }] };
    at.sim.change(id, { payload: { rs485_configs: [...(onGateway() as object[]), added] } });
    await pass();
    expect(shown()).toMatch(/were discarded.*Awning.*Blind/);
    // Nothing is left to be saved.
    await tap('Save');
    expect(told).toEqual([]);
  });

  it('ask before changes are left behind, also by a card beside the page', async () => {
    // Plays the card beside the page: its move has to wait for the user's answer just as the
    // page's own way back does.
    const go = vi.fn();
    TestBed.inject(WayOut).leave(go);
    expect(go).not.toHaveBeenCalled();
    fixture.componentInstance.onBack();
    expect(told).toEqual([]);
    // The first button saves the changes, hence the success notice before the two steps back.
    await agree();
    await pass(3000);
    expect(told).toEqual(['Successfully saved', 'back 2']);
  });
});

describe('the hub', () => {
  it('is not called up to date while the cloud has not said so', async () => {
    await open(GatewayDetailComponent);
    expect(shown()).toContain('Failed to get');
    expect(told).toEqual(['Network requests failure']);
  });

  // The columns are: is the user an owner, what the cloud replies, what is told. With "lost" the
  // gateway is really gone though the reply is null, and that has to count as a success.
  it.each([
    [true, { code: 200 }, ['Success to delete device', '/welcome']],
    [true, null, ['Fail to delete device']],
    [true, 'lost', ['Success to delete device', '/welcome']],
    [false, { code: 200 }, ['home_owner']],
  ])('is deleted by an owner (%s) with the reply %j', async (isOwner, reply, expected) => {
    vi.spyOn(at.home, 'isHomeOwner').mockReturnValue(isOwner);
    at.cloud['deleteGateway'] = (_, serialNo: string) => {
      if (reply === 'lost') delete at.sim.things[serialNo];
      // `typeof null` is "object" too, so the second check is needed to keep a null reply null.
      return of(typeof reply === 'object' && reply ? { ...reply, body: {} } : null);
    };
    // Someone who isn't an owner gets no dialog. Without this, `agree` would still press the
    // button of an earlier test's dialog.
    agree = pass;
    await open(GatewayDetailComponent);
    // Opening the page has already brought notices of its own, such as the network failure in the
    // test above; only those of the deletion count here.
    told = [];
    await tap('More');
    await tap('Delete “Gateway”');
    await agree();
    await pass(10_000);
    expect(told).toEqual(expected);
  });

  it('tells what leaves the home with it', async () => {
    at.sim.addThing('GW2', newThing('GW2', 'Gateway'));
    at.updates.getThingShadowByHttp();
    await pass();
    const messages: string[] = [];
    // Without an id the page shows the gateway that leads the home, with one it shows that
    // gateway.
    for (const params of [{}, { id: 'GW2' }]) {
      await open(GatewayDetailComponent, params);
      await tap('More');
      await tap('Delete “Gateway”');
      messages.push(asked);
    }
    // Only the leading gateway takes devices, scenes and timers along, and at least one device is
    // counted. The message for the other one ends after the members.
    expect(messages).toEqual([
      expect.stringMatching(/members\nDevices .*: [1-9]\d*\nScenes, timers/),
      expect.stringMatching(/members$/),
    ]);
  });

  it('has pages of its own when it is not the one that leads the home', async () => {
    at.sim.addThing('GW2', newThing('GW2', 'Gateway'));
    at.updates.getThingShadowByHttp();
    at.sim.setOnline('GW2', false);
    await pass();
    await open(GatewayDetailComponent, { id: 'GW2' });
    expect(shown()).toContain('GW2');
    await tap('Gateway manage');
    // The id has to travel along, or the next page would show the leading gateway instead.
    expect(handed).toEqual({ id: 'GW2' });
    await open(GatewayManageComponent, handed);
    // The other gateways of the home are online.
    expect(shown()).toContain('OFFLINE');
    await tap('Sub gateway');
    expect(shown()).toContain('No Sub gateway');
    await open(GatewayManageComponent);
    expect(shown()).toContain('ONLINE');

    const remove = (at.cloud['deleteGateway'] = vi.fn(() => at.reply(() => undefined)));
    await open(GatewayDetailComponent, { id: 'GW2' });
    await tap('More');
    await tap('Delete “Gateway”');
    await agree();
    // The deletion names the gateway that the page was opened for, not the leading one.
    expect(remove.mock.calls).toEqual([[at.sim.homeId, 'GW2']]);
  });

  it('is replaced, not joined by a second one', async () => {
    // A home that has a gateway admits no second one: the answer is false, and a dialog offers the
    // replacement that `agree` then takes up.
    expect(await TestBed.inject(AddingService).admits('Gateway_COO')).toBe(false);
    await agree();
    expect(told).toEqual(['/manage/gateway/network-type']);
    expect(handed).toEqual({ from: 'replace_gateway', replaces: at.sim.mainGateway });
    await open(GatewayNetworkTypeComponent, handed);
    // The page copies its params into the service, from which the later steps of the set-up read
    // them.
    const { formPage, oldSerialNo } = TestBed.inject(GatewayService);
    expect([formPage, oldSerialNo]).toEqual(['replace_gateway', at.sim.mainGateway]);
  });

  it('gives its place up when it has failed, or is gone without this phone knowing', async () => {
    const from = 'replace_gateway';
    at.sim.addThing('GW2', newThing('GW2', 'Gateway'));
    at.updates.getThingShadowByHttp();
    // With one of two gateways offline, that one is offered for replacement and not the leading
    // one.
    at.sim.setOnline('GW2', false);
    await pass();
    await TestBed.inject(AddingService).admits('Gateway_COO');
    await agree();
    expect(handed).toEqual({ from, replaces: 'GW2' });
    // Removed in the simulator alone, so the phone still lists it. Asking again must find out that
    // it is gone, and then a plain set-up follows, without `replaces`.
    at.sim.removeDevice('GW2');
    await TestBed.inject(AddingService).admits('Gateway_COO');
    await agree();
    expect(handed).toEqual({ from: 'init' });
  });

  it('says so when a reset gets no answer', async () => {
    at.sim.faults.silent = true;
    await open(GatewayResetComponent);
    await tap('Reset when');
    await agree();
    // The reset waits 30 s for its answer. `agree` has already used 600 ms, so the clock stands at
    // 30.6 s, just past the limit.
    await pass(30_000);
    expect(told).toEqual(['Fail to communicate to gateway, please check']);
  });

  it('has its data read back, and the home is then loaded anew', async () => {
    const sync = (at.cloud['syncGatewayData'] = vi.fn(() => at.reply(() => undefined)));
    await open(GatewayResetComponent);
    await tap('Synchronize');
    await agree();
    // The way to the home waits 3 s after the success notice.
    await pass(3000);
    expect(sync).toHaveBeenCalledWith(at.sim.homeId, at.sim.mainGateway);
    expect(told).toEqual(['Set Success', '/welcome']);
  });
});

describe('the screen of a touch panel', () => {
  it('hands the readings of a new panel on to its naming, once they are saved', async () => {
    await open(SelectParamComponent, { id: 'new', name: 'Panel' });
    await tap('Humidity');
    await tap('Next');
    await open(FirstPageSortComponent, handed);
    // The cloud has no method for saving a panel yet, so this first try fails. The page must stay
    // usable, since the same button is tapped again below.
    await tap('Done');
    await pass(10_000);
    at.cloud['configTouchPanelGateway'] = () => at.reply(() => undefined);
    await tap('Done');
    await pass(1500);

    // The first entry is the step from the choice of readings to the sorting page, and is of no
    // interest here.
    expect(told.slice(1)).toEqual([
      'Save failed',
      'Successfully saved',
      '/device/device-detail-wifi',
    ]);
    expect(handed).toMatchObject({ id: 'new', name: 'Panel', type: 'TouchPanelGateway' });
    expect(JSON.parse(handed['mainParams'] as string)).toMatchObject([
      { type: 'AirQualitySensor', payloadKey: 'Humidity' },
    ]);
  });

  it('keeps its readings when the panel is set up anew and they are skipped', async () => {
    await open(SelectParamComponent, { id: at.idOf('Hall panel') });
    await tap('Skip');
    // Skipping hands on the readings that the panel already has, not an empty list.
    expect(JSON.parse(String(handed['mainParams']))).toContainEqual(
      expect.objectContaining({ payloadKey: 'CO2MeasuredValue' }),
    );
  });

  it.each([
    ['keeps a scene that another phone has made and put there', true],
    ['is left as it is while the scenes can’t be read', false],
  ])('%s', async (_, isReadable) => {
    const scenes = TestBed.inject(IntelligentService);
    scenes.getSceneListFromCloud(at.sim.homeId);
    // The list was read before the other phone's scene was made, and is an hour old from here on:
    // it doesn't know "Reading" yet.
    vi.setSystemTime(Date.now() + 3_600_000);
    const { id: reading } = at.sim.addScene({ sceneName: 'Reading' });
    const id = at.idOf('Hall panel');
    const sortScene = JSON.stringify([{ sceneId: reading }]);
    at.sim.change(id, { payload: { sortScene } });
    await open(SelectHomeSceneComponent, { id });
    await tap('Film');
    await tap('Next');
    const save = (at.cloud['configTouchPanelGateway'] = vi.fn(() => at.reply(() => undefined)));
    // Set only after the choice has been made, so that just the last page meets unreadable scenes.
    if (!isReadable) at.cloud['getSceneList'] = () => of(null);
    await open(FirstPageSortComponent, { ...handed, opened: JSON.stringify(handed['opened']) });
    await tap('Done');
    await pass(10_000);
    const film = scenes.getSceneList().find(({ name }) => name === 'Film')!.id;
    // The other phone's scene keeps its place, and the newly chosen one is put behind it.
    const saved = JSON.stringify([{ sceneId: reading }, { sceneId: film }]);
    // Without a readable list nothing at all is sent, as a save could drop scenes that this phone
    // doesn't know.
    expect(save.mock.calls).toEqual(
      isReadable ? [[expect.objectContaining({ sortScene: saved })]] : [],
    );
  });

  it('keeps the tile of a device of which the cloud doesn’t say what it is', async () => {
    const id = at.idOf('Hall panel');
    const [lamp, other] = ['Table light', 'Ceiling light'].map((name) => ({
      deviceId: at.idOf(name),
      keyPosition: 1,
    }));
    const sorted = [lamp, other].map((item, sort) => ({ ...item, sort }));
    at.sim.change(id, { payload: { sortDevice: JSON.stringify(sorted) } });
    // The cloud now names no type for the lamp. The reload below brings this to the phone.
    Object.assign(at.sim.things[at.sim.mainGateway!].devices![lamp.deviceId], { type: null });
    at.updates.getThingShadowByHttp();
    const save = (at.cloud['configTouchPanelGateway'] = vi.fn(() => at.reply(() => undefined)));
    // Only the ceiling light was on show when the page was opened, and the choice is now empty. So
    // that one was taken away by the user, while the lamp was never shown to them and has to stay:
    // of `[lamp, other]` just `[lamp]` is saved.
    const opened = JSON.stringify([other]);
    await open(FirstPageSortComponent, { id, sortType: 'device', sortDevices: '[]', opened });
    await tap('Done');
    await pass(10_000);
    expect(save.mock.calls).toEqual([
      [expect.objectContaining({ sortDevice: JSON.stringify([lamp]) })],
    ]);
  });

  it('keeps the stored order of scenes, without those that are gone', async () => {
    const id = at.idOf('Hall panel');
    const scenes = TestBed.inject(IntelligentService);
    scenes.getSceneListFromCloud(at.sim.homeId);
    const [first, second] = scenes.getSceneList().map((scene) => ({ sceneId: scene.id }));
    // The reverse of the list's own order, with a scene in the middle that doesn't exist:
    // `[second, gone, first]` has to become `[second, first]`.
    at.sim.change(id, {
      payload: { sortScene: JSON.stringify([second, { sceneId: 'gone' }, first]) },
    });
    await open(SelectHomeSceneComponent, { id });
    await tap('Next');
    expect(handed).toMatchObject({ id, sortType: 'scene', sortScenes: [second, first] });
  });
});
