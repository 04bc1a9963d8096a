/*
 * Runs the set-up pages against a simulated phone, a test home with its own cloud, and a fake
 * clock that lets minutes pass at once. Before each test the home is made anew and the phone and
 * the stubs are set back. A test opens a page through show, changes what the phone or the cloud
 * answers, passes time to just before or after a limit, and then reads the notice, the buttons and
 * the calls to the navigator.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { newThing } from '../../../../../simulator/home/new-thing';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { lockModule } from '../../../platform/lock-module';
import { permissions } from '../../../platform/permissions';
import { simulatedPhone } from '../../../platform/simulated/phone';
import { tuya } from '../../../platform/tuya';
import { wifi } from '../../../platform/wifi';
import { wifiProvisioning } from '../../../platform/wifi-provisioning';
import { AnalysisService } from '../../../service/analysis.service';
import { BleService } from '../../../service/ble/ble.service';
import { BonjourService } from '../../../service/bonjour.service';
import { CmdService } from '../../../service/cmd/cmd.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EventBusService } from '../../../service/event/event-bus.service';
import { GatewayService } from '../../../service/gateway.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { GlobalService } from '../../../service/helper/global.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { StorageService } from '../../../service/storage.service';
import { DialogWifiService } from '../../../service/wifi-dialog/dialog-wifi.service';
import { LockScanCodeComponent } from '../../manage/lock-scan-code/lock-scan-code.component';
import { DeviceApListComponent } from '../device-ap-list/device-ap-list.component';
import { DeviceConfigApComponent } from '../device-config-ap/device-config-ap.component';
import { DeviceConfigSPSComponent } from '../device-config-sps/device-config-sps.component';
import { DeviceScanApComponent } from '../device-scan-ap/device-scan-ap.component';
import { DeviceScanSPSComponent } from '../device-scan-sps/device-scan-sps.component';
import { SearchOxaGatewayComponent } from '../search-oxa-gateway/search-oxa-gateway.component';
import { passwordOf } from '../../../service/adding/remembered-wifi';
import type { SetUpPage } from './set-up-page';

const NAMING = '/device/device-detail-wifi';
const TIP = '/device/device-config-tip';
/**
 * Looked for in the text of the whole body, since the doubt stands in a dialog and never reaches
 * told.
 */
const DOUBT = /the Wi-Fi password is wrong/;

describe('setting up a device', () => {
  // One phone serves all tests here, so whatever a test changes on it has to be set back in
  // beforeEach.
  const phone = simulatedPhone();
  const navigator = { navigateForward: vi.fn(), navigateBack: vi.fn(), pop: vi.fn() };
  const connectivity = { stop: vi.fn(), init: vi.fn(), connectToNetwork: vi.fn() };
  const bonjour = { watch: vi.fn(), unwatch: vi.fn(), close: vi.fn() };
  // Kept outside the home so that a test can change the cloud's answer while a page is still
  // asking.
  const bind = vi.fn();
  let house: TestHome;
  /** The notice or alert that stands now. */
  let told: string | undefined;

  beforeEach(async () => {
    // Forgets the calls and also the return values that a test has set, which is why bind is given
    // its answer again further down.
    vi.resetAllMocks();
    phone.kind = 'android';
    phone.change({
      ssid: 'Maple Street',
      internet: true,
      answers: {},
      lockSerial: '',
      devicesInReach: true,
      permissions: ['android.permission.ACCESS_FINE_LOCATION'],
    });
    // Plug-ins load with their first call, which fake time doesn't wait for.
    await Promise.all([
      wifi.startScan(),
      lockModule.close(),
      tuya.logout(),
      permissions.check({ permission: 'camera' }),
      wifiProvisioning.connect({ device: 'A4:C1:38:10:00:01' }),
    ]);
    // The calls above were recorded too, and asked would count them as the page's own.
    phone.done.length = 0;
    // Has to come before the home and the pages are made, or their timers would run on the real
    // clock.
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [
        {
          provide: NavigatorService,
          useValue: { ...navigator, getCurrentUrl: () => '', hasPane: () => false },
        },
        { provide: BonjourService, useValue: bonjour },
        { provide: AnalysisService, useValue: { onEvent: vi.fn() } },
      ],
    });
    house = new TestHome();
    // TestBed takes no more providers after the first injection, so real services are patched from
    // here on, and these methods before the home opens.
    Object.assign(TestBed.inject(DiscoverHelperService), connectivity);
    house.open();
    // With this code the pages go on asking. A test that wants the bind to succeed switches to
    // 200, if need be in the middle of the wait.
    house.cloud['bindGateway'] = bind.mockReturnValue(of({ code: 801 }));
    TestBed.inject(GlobalService).setNetworkAvailable(true);
    // Storage in memory with one remembered network, the one that the phone is on. A key that is
    // missing reads as null.
    const kept = new Map<string, unknown>([
      ['wifi_cache_key', [{ ssid: 'Maple Street', password: 'corvant1' }]],
    ]);
    Object.assign(TestBed.inject(StorageService), {
      getItem: async (key: string) => kept.get(key) ?? null,
      setItem: async (key: string, value: unknown) => void kept.set(key, value),
    });
    told = undefined;
    // Notices and alerts end in the same variable, so a test sees the latest of them, without an
    // alert's header. Hiding empties it: undefined means that nothing stands. No notice goes by
    // its own timer here, and an alert's button is never pressed.
    Object.assign(TestBed.inject(CustomToastService), {
      showToast: ({ message }: { message: string }) => (told = message),
      showAlertDialog: (_: string, message: string) => (told = message),
      hideToast: () => (told = undefined),
    });
  });

  // Opens a page as the router would and returns what a user can do with it: wait, look for a
  // button, tap and leave.
  async function show(page: Type<SetUpPage>, params: Record<string, unknown>) {
    const fixture = createPage(page, params);
    const pass = async (seconds: number) => {
      // The async variant also lets promises settle between timers, so that pass(0) is enough to
      // get an answer that is due at once onto the page.
      await vi.advanceTimersByTimeAsync(seconds * 1000);
      fixture.detectChanges();
    };
    // Searches the whole document and not just the fixture, so a button is found wherever a dialog
    // puts it. The first one that contains the text wins, even if disabled; undefined means that
    // there is none.
    const button = (text: string) =>
      [...document.querySelectorAll('button')].find((it) => it.textContent.includes(text));
    // Rendering comes first because a page may read a required view child as soon as its work
    // begins. The Ionic hook is called by hand, as no outlet is there to do it.
    fixture.detectChanges();
    fixture.componentInstance.ionViewWillEnter();
    await pass(0);
    return {
      pass,
      button,
      // The component is not destroyed by this, so whatever stops afterwards has stopped because
      // the visit ended.
      leave: () => fixture.componentInstance.ionViewWillLeave(),
      // Throws when the button is missing, so each tap also checks that it is there.
      tap: (text: string) => (button(text)!.click(), pass(0)),
    };
  }
  // What the phone was told to do under one name, as the list of arguments: its length is the
  // number of calls. One request to join a network makes asked('ask') equal to ['joinWifi'].
  const asked = (what: string) => phone.done.filter(([it]) => it === what).map(([, how]) => how);
  // Plays a message from a gateway on the bus, with the topic's prefix added. The bus calls its
  // listeners at once, so told can be read right after it.
  const reply = (topic: string, data: object, gateway?: string) =>
    TestBed.inject(EventBusService).publish(`device/${topic}`, { gateway, data });

  describe('over a hotspot', () => {
    // An open network: the lock is to be configured with an empty password and security 0.
    const CAFE = { name: 'Linden Cafe', security: 0, level: 1 };
    // Puts the phone on the lock's hotspot and opens the connection before a page is shown, for
    // pages that expect to find it open.
    const connect = async () => {
      phone.change({ ssid: 'Corvant_Lock' });
      TestBed.inject(DialogWifiService).connectSocket('Corvant_Lock', vi.fn(), vi.fn());
      await vi.advanceTimersByTimeAsync(0);
    };

    it('asks Android twice to join, and then the user', async () => {
      phone.change({ answers: { joinWifi: 'no' } });
      const page = await show(DeviceScanApComponent, { type: 'Lock' });
      // The first try lasts 11 seconds. At 10.9 one request has been made and the notice still
      // stands; a tenth later the second has gone out, the notice is gone and the user is offered
      // the way by hand.
      await page.pass(10.9);
      expect([told, asked('ask')]).toEqual(['Connecting to device', ['joinWifi']]);
      await page.pass(0.1);
      expect([told, asked('ask').length]).toEqual([undefined, 2]);
      expect(page.button('I have connected')).toBeDefined();
    });

    it('joins nothing once the page is left', async () => {
      const page = await show(DeviceScanApComponent, { type: 'Lock' });
      page.leave();
      await page.pass(90);
      // The network is checked besides the notice, as a join that went on in silence would show
      // there.
      expect([told, phone.state.ssid]).toEqual([undefined, 'Maple Street']);
    });

    it('goes back to the tip when the lock is lost over its list', async () => {
      await connect();
      const page = await show(DeviceApListComponent, { type: 'Lock' });
      expect(page.button('Garden House')).toBeDefined();
      // Back on the home's network, the phone has lost the lock. Three seconds must do for the
      // notice and for the way back.
      phone.change({ ssid: 'Maple Street' });
      await page.pass(3);
      expect(told).toBe('Disconnected from device, please retry!');
      expect(navigator.navigateBack).toHaveBeenCalledWith(TIP);
      expect(TestBed.inject(DialogWifiService).isLockMode).toBe(false);
    });

    it('tells the causes after three minutes, and still takes a late bind', async () => {
      await connect();
      const page = await show(DeviceConfigApComponent, {
        type: 'Lock',
        wifi: CAFE,
        roomId: 'gone',
      });
      await page.tap('Start connecting');
      // One second short of the three minutes, so that the next step shows the causes coming
      // exactly at the limit and not earlier.
      await page.pass(179);
      expect(asked('lockModule.configure')).toMatchObject([{ password: '', security: 0, bind: 0 }]);
      expect(page.button('Reconnect')).toBeUndefined();
      await page.pass(1);
      expect(page.button('Reconnect')).toBeDefined();
      // The causes are on the screen by now, but the page still asks the cloud behind them. Six
      // seconds leave time for another request and for the success notice to be read.
      bind.mockReturnValue(of({ code: 200 }));
      await page.pass(6);
      expect(page.button('Reconnect')).toBeUndefined();
      // No room has the id 'gone', so openNaming passes roomId as undefined, and toEqual takes an
      // undefined key as absent.
      expect(navigator.navigateForward.mock.calls).toEqual([
        [NAMING, { id: expect.stringMatching(/^LK/), name: 'Smart Lock', type: 'Lock' }],
      ]);
    });

    it('binds nothing when a lock changes its Wi-Fi, and waits for it to be online anew', async () => {
      const { id } = house.sim.devices().find(({ type }) => type?.startsWith('Lock'))!;
      // The phone is on the hotspot, and doesn't hear that the lock has left its network.
      const deaf = vi.spyOn(TestBed.inject(EventBusService), 'publish').mockReturnValue();
      // Goes unheard while publish does nothing: the lock is offline in the simulation, but the
      // home still takes it for online.
      house.sim.setOnline(id, false);
      // The lock on the hotspot answers with the id that the page is opened for, so it counts as
      // the right one.
      phone.change({ lockSerial: id });
      await connect();
      deaf.mockRestore();
      house.connect();
      // Makes sure of the starting point: a page that trusted this stale state would call the
      // change done at once.
      expect(house.home.getDeviceById(id)?.alive).toBe(1);
      const page = await show(DeviceConfigApComponent, { wifi: CAFE, action: 'change_wifi', id });
      await page.tap('Start connecting');
      // Past the 25 seconds after which the password is doubted. No success may have been told,
      // although the home has shown the lock as online all along.
      await page.pass(40);
      expect([told, document.body.textContent]).toEqual([undefined, expect.stringMatching(DOUBT)]);
      // Swallows a single event, so the page can't count on hearing that the lock is back and has
      // to find out in another way.
      vi.spyOn(TestBed.inject(EventBusService), 'publish').mockReturnValueOnce();
      house.sim.setOnline(id, true);
      await page.pass(7);
      expect(navigator.navigateBack.mock.calls).toEqual([['/manage/lock-network', { id }]]);
      expect(bind).not.toHaveBeenCalled();
    });

    it('calls no lock changed when another one has answered', async () => {
      // The hotspot's lock gives LK2 as its serial, while the page is to change LK1.
      phone.change({ lockSerial: 'LK2' });
      await connect();
      const params = { wifi: CAFE, action: 'change_wifi', id: 'LK1' };
      const page = await show(DeviceConfigApComponent, params);
      await page.tap('Start connecting');
      await page.pass(1);
      expect(told).toMatch(/^That was another lock/);
      // A long wait after the refusal shows that nothing goes on behind it: there is one step
      // back, to the tip, and none to the lock's network page.
      await page.pass(100);
      expect(navigator.navigateBack.mock.calls).toEqual([[TIP]]);
    });

    it.each([
      ['sends an iPhone to the hotspot that is on another network', 'yes', 0],
      ['believes one that may not tell where it is', 'no', 1],
    ] as const)('%s', async (_, location, goesOn) => {
      phone.kind = 'ios';
      phone.change({ permissions: [], answers: { location } });
      // Reports success at once while the phone stays on Maple Street. With location allowed, the
      // page can see that this isn't the hotspot and sends the user there; without it the
      // network's name is hidden, so the page goes by the connection and moves on.
      const connected = (_name: string, success: () => void) => success();
      vi.spyOn(TestBed.inject(DialogWifiService), 'connectSocket').mockImplementation(connected);
      const page = await show(DeviceScanApComponent, { type: 'Lock' });
      await page.pass(11);
      expect(navigator.navigateForward).toHaveBeenCalledTimes(goesOn);
      // The table's 0 and 1 serve twice: as the number of steps forward and, negated, as whether
      // the button for joining by hand is there.
      expect(!!page.button('I have connected')).toBe(!goesOn);
    });
  });

  describe('over Bluetooth', () => {
    it('refuses a 5 GHz network, and lets the user try another', async () => {
      phone.change({ ssid: 'Maple Street 5G' });
      const page = await show(DeviceConfigSPSComponent, { type: 'BlemeshGateway' });
      document.querySelector<HTMLElement>('.switch')!.click();
      await page.tap('Confirm');
      expect(document.body.textContent).toContain('5G Wi-Fi and networks that need');
      await page.tap('Reconnect');
      // Longer than the three minutes of a real attempt. If the refused one had left its limit
      // running, the causes would show up now.
      await page.pass(200);
      expect(page.button('Reconnect')).toBeUndefined();
      expect(page.button('Confirm')!.disabled).toBe(false);
    });

    it('tells early that the password may be wrong, takes another, and keeps only the right one', async () => {
      // No password is remembered for this network, so it has to be typed, and what is stored
      // later can only come from this test.
      phone.change({ ssid: 'Garden House' });
      const page = await show(DeviceConfigSPSComponent, { type: 'BlemeshGateway' });
      const enter = async (value: string) => {
        document.querySelector<HTMLElement>('app-secret-field input')!.click();
        const slice: [string, string] = [value, ''];
        // The field takes its text from the app's own keyboard over the bus, so setting the value
        // of the input element would not do.
        TestBed.inject(EventBusService).publish('keyboard_value_change', { value, slice });
        await page.pass(0);
        await page.tap('Confirm');
      };
      await enter('forgotten');
      // At 20 seconds the page is still silent, at 30 the doubt is there: the 25 seconds lie
      // between them.
      await page.pass(20);
      expect(document.body.textContent).not.toMatch(DOUBT);
      await page.pass(10);
      expect(document.body.textContent).toMatch(DOUBT);
      await page.tap('Cancel');
      const kept = (ssid: string) => passwordOf(TestBed.inject(StorageService), ssid);
      // The attempt was given up without success, so its password must not have been stored.
      expect(await kept('Garden House')).toBe('');

      await enter('corvant1');
      // The right password is kept within these seconds, and the one of the other network is still
      // there beside it.
      await page.pass(10);
      expect([await kept('Garden House'), await kept('Maple Street')]).toEqual([
        'corvant1',
        'corvant1',
      ]);
      expect(bind).toHaveBeenCalled();
      // Three minutes less the 10 seconds since the second try: the count began anew and did not
      // go on from the 30 seconds of the first.
      expect(document.body.textContent).toContain('2:50');
    });

    it.each([
      ['Lock_K481', 'smart lock'],
      ['TrackSocket', 'socket'],
    ])('tells why a %s may not join, and takes one that joins later', async (type, thing) => {
      const status = vi.spyOn(TestBed.inject(BleService), 'requstDeviceStatus');
      // The device keeps saying that it is not connected, so the attempt runs into its limit.
      status.mockImplementation((tell) => tell({ connected: false }));
      const page = await show(DeviceConfigSPSComponent, { type });
      await page.tap('Confirm');
      await page.pass(180);
      expect(page.button('Reconnect')).toBeDefined();
      expect(document.body.textContent).toContain(`3 The ${thing} is too far away`);
      // The causes still stand when the device comes online and the cloud agrees. The page must
      // take that without another tap.
      status.mockRestore();
      bind.mockReturnValue(of({ code: 200 }));
      await page.pass(10);
      expect(page.button('Reconnect')).toBeUndefined();
      expect(navigator.navigateForward.mock.calls).toMatchObject([[NAMING, { type }]]);
    });

    it('asks nobody to wait for a lock that its platform has given up', async () => {
      // No device answers, so the pairing on the lock's own platform ends in failure instead of
      // staying open.
      phone.change({ devicesInReach: false });
      const page = await show(DeviceConfigSPSComponent, { type: 'Lock_M137' });
      await page.tap('Confirm');
      await page.pass(30);
      expect(document.body.textContent).toMatch(DOUBT);
      // This makes 110 seconds in all, well below the three minutes. The page gives up as soon as
      // the platform does and offers no further wait.
      await page.pass(80);
      expect(document.body.textContent).toContain('Could not connect to Maple Street');
      expect(document.body.textContent).not.toContain('continue to wait');
    });

    it('uses the remembered password, and has words for any refusal', async () => {
      // The texts have no entry for this code, so presentAlertMessage falls back on the general
      // sentence with the code behind it. The home's devices can be fetched here, which keeps the
      // code from being replaced by 'not_known'.
      bind.mockReturnValue(of({ code: 8999 }));
      const page = await show(DeviceConfigSPSComponent, { type: 'BlemeshGateway' });
      await page.tap('Confirm');
      await page.pass(10);
      expect(told).toBe('Operation failed, error code 8999');
    });

    it('keeps the remembered password to its own network', async () => {
      const page = await show(DeviceConfigSPSComponent, { type: 'BlemeshGateway' });
      const name = document.querySelector<HTMLInputElement>('set-wireless input')!;
      // First a part of the remembered name, then another name, as when someone types. Neither may
      // bring the password along, so Confirm has to ask for one. Angular hears of the change
      // through the event, not through the value.
      for (const ssid of ['Maple', 'Linden Cafe']) {
        name.value = ssid;
        name.dispatchEvent(new Event('input'));
        await page.pass(0);
      }
      await page.tap('Confirm');
      expect(told).toBe('Please enter WiFi password');
    });

    it('ends the bind and the connection when the page is left', async () => {
      const page = await show(DeviceConfigSPSComponent, { type: 'BlemeshGateway' });
      await page.tap('Confirm');
      // Time for one request to the cloud. The minute after leaving must add none, and the
      // Bluetooth connection is to be closed once, not twice.
      await page.pass(5);
      page.leave();
      await page.pass(60);
      expect([bind.mock.calls.length, asked('provisioning.disconnect').length]).toEqual([1, 1]);
    });

    it.each([
      ['says that another home has it', false, /^This smart lock .* another home/, []],
      ['has it already', true, /^Bind Success$/, [NAMING]],
      ['tells no more whose it is', null, /^We can’t tell yet/, []],
    ])('says at once what becomes of a lock when the cloud %s', async (_, isThere, word, pages) => {
      // A refusal makes the page fetch the home's devices before it decides, and the three rows
      // differ in what that brings: no such lock, the lock itself, or no answer at all.
      house.cloud['bindTuyaIPCLock'] = () => of({ code: 802, body: null });
      if (isThere === null) house.cloud['getAllShadow'] = () => of(null);
      const page = await show(DeviceConfigSPSComponent, { type: 'Lock_M137' });
      const id = `tuya${phone.state.uuid}`;
      // Added in the simulation after the page has opened, as if an earlier request had succeeded
      // and its answer had been lost.
      if (isThere) house.sim.addThing(id, newThing(id, 'Lock_K591'));
      await page.tap('Confirm');
      await page.pass(0);
      expect(told).toMatch(word);
      // The success notice stands for 3 seconds before the naming page opens. In the other two
      // rows the alert stays and no page follows.
      await page.pass(3);
      expect(navigator.navigateForward.mock.calls.map(([path]) => path)).toEqual(pages);
    });

    it('registers a lock of the other platform', async () => {
      house.cloud['bindTuyaIPCLock'] = () => of({ code: 200, body: null });
      const page = await show(DeviceConfigSPSComponent, { type: 'Lock_M137' });
      await page.tap('Confirm');
      await page.pass(3);
      // The id is the lock's uuid behind the prefix tuya, and the type is the one that the page
      // was opened with.
      expect(navigator.navigateForward.mock.calls).toEqual([
        [NAMING, { id: `tuya${phone.state.uuid}`, name: 'Smart Lock', type: 'Lock_M137' }],
      ]);
    });
  });

  it.each([
    ['BlemeshGateway', 'smart socket'],
    ['TrackSocket', 'track socket'],
    ['Lock_K481', 'smart lock'],
  ])('names what it could not connect to: %s', async (type, thing) => {
    const ble = TestBed.inject(BleService);
    // The scan reports a find at once and every connection fails at once, so the notice is there
    // right after the tap.
    vi.spyOn(ble, 'scan').mockImplementation((found) => found());
    vi.spyOn(ble, 'getDevices').mockReturnValue([{ id: '1', name: 'Corvant' }]);
    vi.spyOn(ble, 'connectTo').mockImplementation((_, __, failed) => failed());
    const page = await show(DeviceScanSPSComponent, { type });
    await page.tap('Corvant');
    expect(told).toContain(thing);
  });

  it('rests when it has found nothing, and searches again for who asks', async () => {
    const scan = vi.spyOn(TestBed.inject(BleService), 'scan');
    // The scan starts but never finds anything, so the 30 seconds run out. The second call below
    // comes from the user's tap and not from a repetition.
    scan.mockImplementation((_, started) => started());
    const page = await show(DeviceScanSPSComponent, { type: 'BlemeshGateway' });
    const isTurning = () => !!document.querySelector('.beam');
    expect(isTurning()).toBe(true);
    await page.pass(30);
    expect([isTurning(), document.body.textContent]).toEqual([
      false,
      expect.stringContaining('The search has ended'),
    ]);
    await page.tap('Search again');
    expect([isTurning(), scan.mock.calls.length]).toEqual([true, 2]);
  });

  it('takes only the word on the mesh device that was tapped', async () => {
    const type = 'auxSwitch_1gang';
    // Commands count as sent without a connection; the answers come from reply.
    TestBed.inject(CmdService).send = () => true;
    const page = await show(DeviceScanSPSComponent, { type });
    reply('discovery/result', { data: [{ type, mac: 'a4c11B00', gateway: 'S1' }] }, 'S1');
    // Another gateway that has found nothing must not wipe out what S1 has found: the device is
    // tapped below.
    reply('discovery/result', { data: [] }, 'S2');
    await page.pass(0);
    await page.tap('1B00');
    // Word on a device that wasn't tapped changes nothing, so the notice stays. The same topic
    // with the tapped mac and an error ends the attempt.
    reply('confirm/result', { mac: 'another', error: 0 }, 'S1');
    expect(told).toBe('Configuring device ...');
    reply('confirm/result', { mac: 'a4c11B00', error: 1 }, 'S1');
    expect(told).toMatch(/^Operation failed/);
    expect(navigator.navigateForward).not.toHaveBeenCalled();

    await page.tap('1B00');
    await page.pass(120);
    expect(told).toBe('Operation timeout');
    // The confirmation comes after the timeout has been told, and carries no error. The device has
    // joined all the same, so the page leads on to its naming.
    reply('confirm/result', { mac: 'a4c11B00' }, 'S1');
    expect(navigator.navigateForward.mock.calls).toMatchObject([[NAMING, { id: 'a4c11B00' }]]);
  });

  it.each([
    ['the home has', 10, true],
    ['only the cloud knows of when the time is up', 120, false],
  ])('takes a mesh device that %s, though the word on it was lost', async (_, until, isTold) => {
    const type = 'auxSwitch_1gang';
    TestBed.inject(CmdService).send = () => true;
    const page = await show(DeviceScanSPSComponent, { type });
    reply('discovery/result', { data: [{ type, mac: 'a4c11B00', gateway: 'S1' }] }, 'S1');
    await page.pass(0);
    await page.tap('1B00');
    // From this call on the home has the device, whichever way it got there.
    const find = () =>
      void vi.spyOn(house.home, 'getDeviceById').mockReturnValue({ id: 'a4c11B00', type });
    vi.spyOn(house.updates, 'getThingShadowByHttp').mockImplementation((onDone) => {
      find();
      onDone?.(true);
    });
    // In the first row the home gets the device at 9 seconds, and the page must have noticed by
    // 10. In the second nobody tells it anything; at 120 it fetches the devices once more, and the
    // stub above lets that bring the device in.
    await page.pass(until - 1);
    expect(told).toBe('Configuring device ...');
    expect(navigator.navigateForward).not.toHaveBeenCalled();
    if (isTold) find();
    await page.pass(1);
    expect(navigator.navigateForward.mock.calls).toMatchObject([[NAMING, { id: 'a4c11B00' }]]);
  });

  it.each([
    ['another one answers', 'HW2', 'Failed to bind the gateway, please try again'],
    ['the cloud never hears of it', 'HW1', 'Invalid gateway verification code'],
  ])('gives a wired gateway up when %s', async (_, serialNo, notice) => {
    const link = { create: vi.fn(), isConnected: () => true, send: () => true };
    Object.assign(TestBed.inject(CmdService), link);
    const page = await show(SearchOxaGatewayComponent, {});
    await page.pass(2);
    const service = { name: 'Cellar', txtRecord: { SN: 'HW1' }, ipv4Addresses: [] };
    // Calls the listener that the page gave to the Bonjour service, as if a gateway with the
    // serial HW1 had been found on the network.
    bonjour.watch.mock.calls[0][0]({ action: 'resolved', service });
    await page.pass(0);
    await page.tap('Cellar');
    await page.pass(1);
    // HW2 is not the gateway that was tapped, so its answer can't be used. HW1 is, but the cloud
    // keeps to its first answer until the page gives up.
    const data = { data: { serialNo, randomNo: '123456' } };
    TestBed.inject(EventBusService).publish('gateway/bind/rsp', { data });
    await page.pass(180);
    expect(told).toBe(notice);
    page.leave();
    // Leaving the page must start the home's usual connection again, even after a failure.
    expect(connectivity.init).toHaveBeenCalledWith(house.sim.homeId);
  });

  it('takes a lock into the home that has read the QR code', async () => {
    // The page reads the network and its password from this service, so they have to be there
    // before it opens.
    Object.assign(TestBed.inject(GatewayService), { ssid: 'Maple Street', key: 'corvant1' });
    const register = vi.fn(() => of({ code: 200, body: null }));
    house.cloud['bindTuyaIPCLock'] = register;
    const page = await show(LockScanCodeComponent, {});
    await page.tap('I have scanned');
    // One second more than the minute that the pairing may take, so success and the step to naming
    // both lie behind.
    await page.pass(61);
    const id = `tuya${phone.state.uuid}`;
    expect(register.mock.calls).toEqual([
      [house.sim.homeId, id, `iot-${id}`, 'TuyaCloud', 'Lock', ''],
    ]);
    // The phone's pairing mode is ended once, also when it has succeeded.
    expect([told, asked('stopConfigNetwork').length]).toEqual(['Bind Success', 1]);
    expect(navigator.navigateForward.mock.calls).toEqual([
      [NAMING, { id, name: 'Lock', type: 'Lock_K591' }],
    ]);
  });

  it('doubts the password of a lock that doesn’t pair by its QR code, and gives up', async () => {
    Object.assign(TestBed.inject(GatewayService), { ssid: 'Maple Street', key: 'forgotten' });
    const page = await show(LockScanCodeComponent, {});
    await page.tap('I have scanned');
    // Half of the minute is over: past the 25 seconds of the doubt, with 0:30 left on the count.
    // The next 30 use it up.
    await page.pass(30);
    expect(document.body.textContent).toMatch(DOUBT);
    expect(document.body.textContent).toContain('0:30');
    await page.pass(30);
    expect(told).toBe('WiFi configuration failed, Please retry');
    expect(page.button('Cancel')).toBeUndefined();
  });

  it('stops the pairing by QR code when its page is left', async () => {
    const page = await show(LockScanCodeComponent, {});
    // Clicked without waiting, so the page is left while the pairing is only starting. It must
    // still be stopped, once, and no result may be told when the minute is over.
    page.button('I have scanned')!.click();
    page.leave();
    await page.pass(61);
    expect([told, asked('stopConfigNetwork').length]).toEqual([undefined, 1]);
  });
});
