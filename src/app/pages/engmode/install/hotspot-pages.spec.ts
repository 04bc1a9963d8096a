/*
 * Tests the way from scanning a template's devices, through waiting for them, to the result, with
 * real pages and services on a test home. Time is faked, and toasts and navigation are replaced by
 * recorders, so a test drives a page through `open` and then compares `told` and `opened`.
 * `scanAll` and `report` stand in for the earlier steps and for the gateway. All tests share the
 * variables below, which `beforeEach` fills anew.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CmdProxyService } from '../../../service/cmd/cmd-proxy.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EngmodeService } from '../../../service/engmode.service';
import { InstallResume } from '../../../service/engmode/install-resume';
import { HomeService } from '../../../service/home.service';
import type { TemplateDevice } from '../../../service/model/template';
import { NavigatorService, type PageParams } from '../../../service/navigator/navigator.service';
import { PermissionService } from '../../../service/permission.service';
import type { VisitedPage } from '../../share/visited-page';
import { CompleteComponent } from '../complete/complete.component';
import { WaitCompleteComponent } from '../wait-complete/wait-complete.component';
import { getDeviceModelIdByType } from '../../../service/device/type-derivation';
import { InstallComponent } from './install.component';

let engmode: EngmodeService;
let home: HomeService;
/**
 * Codes of toasts and alerts, in the order in which they were shown.
 */
let told: unknown[];
let opened: string[];

/**
 * Holds only some of a device's fields, hence the cast. `parts` become the channels, as for the
 * two functions of the thermostat.
 */
const planned = (id: string, type: string, parts: string[] = []) =>
  ({
    id,
    name: `Device ${id}`,
    type,
    realType: type,
    iconDevice: parts.map((part) => ({ name: part, icon: part, type: part })),
  }) as TemplateDevice;

/**
 * The third one gets no label in these tests. It keeps its planned id "3" until a device is
 * reported under its name.
 */
const DEVICES = [
  planned('1', 'ThermostatDual', ['VeltaAirCondition', 'VeltaFloorHeating']),
  planned('2', 'VeltaSwitch_1gang'),
  planned('3', 'SceneController'),
];

/**
 * Creates a page and enters it as the app would. The helpers it returns must be awaited, because
 * timers and promises run only while `pass` moves the clock.
 */
async function open(type: Type<VisitedPage>, params?: PageParams) {
  const fixture = createPage(type, params);
  const pass = async (ms = 0) => {
    // Even 0 ms lets pending promises settle. The view is refreshed afterwards, so that texts read
    // next are up to date.
    await vi.advanceTimersByTimeAsync(ms);
    fixture.detectChanges();
  };
  // Queried anew at each call, so elements drawn since the last step are found.
  const all = (selector: string): HTMLElement[] => fixture.nativeElement.querySelectorAll(selector);
  const tap = (selector: string, at = 0) => (all(selector)[at].click(), pass());
  fixture.detectChanges();
  // Called by hand, as no Ionic outlet is there to do it.
  fixture.componentInstance.ionViewWillEnter();
  await pass();
  return {
    pass,
    tap,
    text: (selector: string) => all(selector)[0].textContent.trim(),
    scan(row: number, mac: string, type: string = DEVICES[row].realType) {
      // The model id is made from `type`, by default that of the planned device. Passing another
      // type gives a label that doesn't fit the row.
      const code = `mac=${mac}installCode=${'0'.repeat(32)}modelId=${getDeviceModelIdByType(type)}CORVANT`;
      // Takes the place of the camera, and must be set before the tap that asks for a code.
      Object.assign(fixture.componentInstance, { scanCode: () => Promise.resolve(code) });
      return tap('.row', row);
    },
  };
}

/**
 * Tells both the home and the engmode service about a device, as the pages under test depend on
 * the two together.
 */
function report(id: string, type: string, name?: string): void {
  home.updateDevice({ type } as never, id);
  engmode.updateDevices({ [id]: { type, name } });
}

/**
 * Gives the first two devices their scanned ids without opening the install page.
 */
function scanAll(): void {
  engmode.updateDeviceId('AA', 'Device 1');
  engmode.updateDeviceId('BB', 'Device 2');
}

beforeEach(() => {
  // Comes before the services are created, so that timers they start are faked as well.
  vi.useFakeTimers();
  home = new TestHome().home;
  engmode = TestBed.inject(EngmodeService);
  engmode.setInEngmode();
  const toast = TestBed.inject(CustomToastService);
  [told, opened] = [[], []];
  vi.spyOn(toast, 'showErrorToast').mockImplementation((code) => told.push(code));
  // The code is the second argument here, unlike in the other two.
  vi.spyOn(toast, 'showModuleErrorToast').mockImplementation((_, code) => told.push(code));
  vi.spyOn(toast, 'showAlertMessage').mockImplementation((code) => told.push(code));
  // Grants the permission at once by calling the callback.
  vi.spyOn(TestBed.inject(PermissionService), 'checkCameraPermission').mockImplementation((yes) =>
    yes(),
  );
  // Records the address without leaving, so the page under test stays open.
  vi.spyOn(TestBed.inject(NavigatorService), 'navigateForward').mockImplementation((url) =>
    opened.push(url),
  );
  const room = { id: '1', name: 'Hall', fullName: '2-Hall', devlists: ['1', '2', '3'] };
  engmode.setToInstallAllData([{ ...room, devices: DEVICES }], DEVICES);
});
afterEach(() => vi.useRealTimers());

describe('scanning the devices of a template', () => {
  it('takes one label for all functions of a thermostat, and each label once', async () => {
    const page = await open(InstallComponent);
    await page.scan(0, 'AA');
    // The first label again, now for another device: refused as a duplicate. The next label is new
    // but of a two-gang switch, and is refused for its type.
    await page.scan(1, 'AA');
    await page.scan(1, 'BB', 'VeltaSwitch_2gang');
    await page.tap('.dock .button');
    expect([page.text('.count'), told, opened]).toEqual([
      '2/3',
      ['duplicate_device', 'invalid_type'],
      [],
    ]);
    await page.scan(1, 'BB');
    await page.tap('.dock .button');
    expect(opened).toEqual(['/manage/gateway-get-wlan']);
    // The scanned ids have replaced the planned ones in the room, while the third device, without
    // a label, doesn't hold up the way on.
    expect(engmode.toInstallRooms[0].devlists).toEqual(['AA', 'BB', '3']);
  });

  it('has what was scanned again after a restart', async () => {
    await (await open(InstallComponent)).scan(0, 'AA');
    // Drops the open template, so what the page shows afterwards must come from what
    // `InstallResume` brings back.
    engmode.closeTemplate();
    await TestBed.inject(InstallResume).unFinishProgress();
    expect((await open(InstallComponent)).text('.count')).toBe('2/3');
  });

  it('names each device once to the gateway', async () => {
    const send = vi.spyOn(TestBed.inject(CmdApiService), 'patchInstall');
    scanAll();
    await (await open(InstallComponent, { from: 'gateway' })).pass(5000);
    // Five seconds pass, yet there is one call. The thermostat has two functions but is named
    // once, and the unscanned device is left out.
    expect(send).toHaveBeenCalledExactlyOnceWith([
      { id: 'AA', name: 'Device 1' },
      { id: 'BB', name: 'Device 2' },
    ]);
    expect(opened).toEqual(['/engmode/wait-complete']);
  });
});

describe('waiting for the devices', () => {
  beforeEach(scanAll);

  it('counts only what is reported from now on, and with its type', async () => {
    // Reported before the page opens, so it must not count. AA comes later and does, which leaves
    // BB to wait for.
    report('BB', 'Switch_1gang');
    const page = await open(WaitCompleteComponent);
    report('AA', 'Switch_1gang');
    await page.pass(5000);
    // A report without a usable type doesn't end the waiting either. After twice 5 s the timer has
    // gone from 10 min to 9 min 50 s.
    report('BB', 'UNKNOW');
    await page.pass(5000);
    expect([page.text('[role=timer]'), opened]).toEqual(['Need to wait 9 min 50s', []]);
    report('BB', 'Switch_1gang');
    await page.pass(20_000);
    expect(opened).toEqual(['/engmode/complete']);
  });

  it('fails when the gateway’s time is up and it has told nothing, and looks again', async () => {
    // Set before the page opens, so that it starts from the 125 s the gateway still has. The 135 s
    // passed below go beyond that.
    TestBed.inject(CmdProxyService).massiveStatusInfo = { status: 1, restTime: 125 };
    const page = await open(WaitCompleteComponent, { from: 'unFinished' });
    await page.pass(135_000);
    expect(page.text('h2')).toBe('Timeout to query gateway status');
    report('AA', 'Switch_1gang');
    // The button of the failed page starts another look, which now finds the reported device.
    await page.tap('.dock .button');
    await page.pass(10_000);
    expect(opened).toEqual(['/engmode/complete']);
  });
});

describe('the result', () => {
  it('waits for the battery device by its name, and is not finished without a road', async () => {
    scanAll();
    engmode.setUnfinishedTplByType('all');
    report('AA', 'Switch_1gang');
    report('BB', 'Switch_1gang');
    const page = await open(CompleteComponent);
    // With Device 3 still missing, the button asks for confirmation instead of finishing.
    await page.tap('.dock .button');
    expect([page.text('.result'), told]).toEqual(['1 device not installed', ['confirm_device']]);
    // The id CC was not scanned; only the name links this report to the planned device, whose id
    // "3" it then replaces in the room.
    report('CC', 'SceneSwitch_6gang', 'Device 3');
    await page.pass(5000);
    await page.tap('.dock .button');
    await page.pass(60_000);
    expect([page.text('.result'), told.at(-1)]).toEqual(['All device installed', 2014]);
    expect(engmode.toInstallRooms[0].devlists).toEqual(['AA', 'BB', 'CC']);
    // All devices are there, but finishing has failed, so the installation must remain available
    // to be resumed.
    expect(engmode.getUnfinishedInstall()).toBeDefined();
  });
});
