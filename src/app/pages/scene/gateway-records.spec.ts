import { newDevice } from '../../../../simulator/home/device-kinds';
import { newThing } from '../../../../simulator/home/new-thing';
import { TestHome } from '../../../test-home';
import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { createPage } from '../../../test-page';
import { CmdService } from '../../service/cmd/cmd.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { UIDataService } from '../../service/helper/ui-data.service';
import { InfraredService } from '../../service/infrared.service';
import { IntelligentService } from '../../service/intelligent.service';
import { Enabling } from '../../service/intelligent/enabling';
import { NavigatorService, type PageParams } from '../../service/navigator/navigator.service';
import type { GatewayEditor } from './gateway-editor';
import { LightGroupComponent } from './light-group/light-group.component';
import { LinkageDetailComponent } from './linkage-detail/linkage-detail.component';
import { PanelTimerDetailComponent } from './panel-timer-detail/panel-timer-detail.component';

let at: TestHome;
let uiData: UIDataService;
let fixture: ComponentFixture<GatewayEditor> | undefined;
/** What the user was told, and where the app went. */
let seen: string[];

beforeEach(() => {
  vi.useFakeTimers();
  [seen, fixture] = [[], undefined];
  at = new TestHome().open().connect();
  uiData = TestBed.inject(UIDataService);
  const toast = TestBed.inject(CustomToastService);
  vi.spyOn(toast, 'showToast').mockImplementation(({ type, message }) => {
    if (type !== 'wait') seen.push(message!);
  });
  vi.spyOn(toast, 'showAlertMessage').mockImplementation((code) => seen.push(String(code)));
  vi.spyOn(toast, 'showAlertDialog').mockImplementation((_, __, yes) => yes!.handler!());
  const navigator = TestBed.inject(NavigatorService);
  vi.spyOn(navigator, 'pop').mockImplementation(() => seen.push('back'));
  vi.spyOn(navigator, 'navigateBack').mockImplementation((url) => seen.push(url));
  vi.spyOn(navigator, 'navigateForward').mockImplementation((url, params) =>
    seen.push(`${url} ${JSON.stringify(params)}`),
  );
  const discover = TestBed.inject(DiscoverHelperService);
  vi.spyOn(discover, 'canHomeEdit').mockReturnValue(true);
  vi.spyOn(discover, 'isZigbeeOffline').mockReturnValue(false);
});
afterEach(() => {
  fixture?.destroy();
  vi.useRealTimers();
});

function open(page: Type<GatewayEditor>, params?: PageParams): void {
  fixture = createPage(page, params);
  fixture.componentInstance.ionViewWillEnter();
  fixture.detectChanges();
}
async function pass(ms: number): Promise<void> {
  await vi.advanceTimersByTimeAsync(ms);
  fixture?.detectChanges();
}
async function tap(text: string): Promise<void> {
  [...document.querySelectorAll('button')].find((it) => it.textContent.trim() === text)!.click();
  await pass(0);
}
async function pick(...names: string[]): Promise<void> {
  for (const name of names) {
    await tap('Select Device');
    for (let frame = 0; frame < 4; frame++) await pass(20);
    await tap(name);
  }
}
/** Commands are on their way until the returned function is called. */
function holdCommands(): () => void {
  const service = TestBed.inject(CmdService);
  const send = service.send.bind(service);
  const held: Parameters<typeof send>[] = [];
  service.send = (...command) => !!held.push(command);
  return () => held.forEach((command) => send(...command));
}

describe('linkages and light groups', () => {
  it('takes a new light group on to its room', async () => {
    open(LightGroupComponent);
    await pick('Table light', 'Ceiling light');
    await tap('Save');
    await pass(3000);
    expect(at.sim.linkages[3]).toMatchObject({
      name: 'Light Group 1',
      type: 'group',
      icon: 'icon-linkage_def',
      devlists: { [at.idOf('Table light')]: [1], [at.idOf('Ceiling light')]: [1] },
    });
    expect(seen).toEqual([
      'Success to add',
      '/device/device-detail-wifi {"id":"3","name":"Light Group 1","type":"group"}',
    ]);
  });

  it('links no switch with nothing, and no more than a gateway holds', async () => {
    open(LinkageDetailComponent);
    await pick('Reading lamp');
    await tap('Save');
    const fifty = Array.from({ length: 50 }, (_, id) => ({ id: String(id) }));
    TestBed.inject(IntelligentService).setLinkageList(fifty);
    await pick('Worktop light');
    await tap('Save');
    expect(seen).toEqual([expect.stringContaining('two'), expect.stringContaining('(50)')]);
    expect(at.sim.received).toEqual([]);
  });

  it('link nothing that hangs on another hub', async () => {
    at.sim.addThing('GW2', newThing('GW2', 'Gateway'));
    at.sim.addDevice('GW2', newDevice('attic', 'Switch_1gang'));
    at.updates.getThingShadowByHttp();
    open(LinkageDetailComponent);
    await tap('Select Device');
    const { offered } = fixture!.componentInstance as LinkageDetailComponent;
    const ids = offered()!.flatMap(({ entries }) => entries.map(({ id }) => id));
    expect(['attic', at.idOf('Reading lamp')].map((id) => ids.includes(id))).toEqual([false, true]);
  });

  it('offer the devices also in a home whose rooms are unread', async () => {
    at.home.changeHomeClean();
    at.updates.getThingShadowByHttp();
    open(LinkageDetailComponent);
    await pick('Reading lamp');
    expect(document.body.textContent).toContain('Reading lamp');
  });

  it('is not content with the report of another, and hears a gateway that is late', async () => {
    const release = holdCommands();
    open(LinkageDetailComponent);
    await pick('Reading lamp', 'Worktop light');
    await tap('Save');
    at.sim.tellEntry(at.sim.mainGateway!, 'linkage', { 7: at.sim.linkages[1] });
    await pass(20_000);
    expect(seen).toEqual(['Fail to add']);
    release();
    await pass(3000);
    expect(seen).toEqual(['Fail to add', 'Success to add', '/scene']);
  });

  it('leaves off what another phone has switched off, and drops a device that is gone', async () => {
    open(LinkageDetailComponent, { id: '1' });
    await pick('Reading lamp', 'Worktop light');
    at.sim.linkages[1].enable = 0;
    at.sim.tellEntry(at.sim.mainGateway!, 'linkage', { 1: { enable: 0 } });
    at.sim.removeDevice(at.idOf('Bathroom switch'));
    await pass(1000);
    expect(document.querySelectorAll('li.gone')).toHaveLength(2);
    await tap('Save');
    await pass(3000);
    const { enable, devlists } = at.sim.linkages[1];
    expect([enable, devlists]).toEqual([
      0,
      { [at.idOf('Reading lamp')]: [1], [at.idOf('Kitchen switch')]: [2] },
    ]);
    expect(seen).toEqual(['Success to edit', 'back']);
  });

  it('keeps a lamp that this phone doesn’t know yet', async () => {
    const devlists = { ...at.sim.linkages[1].devlists, new: [1] };
    at.sim.tellEntry(at.sim.mainGateway!, 'linkage', { 1: { ...at.sim.linkages[1], devlists } });
    Object.assign(at.sim.linkages[1], { devlists });
    await pass(6000);
    at.cloud['getAllShadow'] = () => of(null);
    open(LinkageDetailComponent, { id: '1' });
    await pick('Reading lamp');
    expect(document.querySelectorAll('li.gone')).toHaveLength(0);
    await tap('Save');
    await pass(3000);
    expect(at.sim.linkages[1].devlists).toMatchObject({ new: [1], [at.idOf('Reading lamp')]: [1] });
  });

  it('go alone when they are deleted', async () => {
    const [hall] = Object.values(at.sim.linkages);
    const others = { 7: { ...hall, name: 'Stairs' }, 8: { ...hall, name: 'Porch' } };
    Object.assign(at.sim.linkages, others);
    at.sim.tellEntry(at.sim.mainGateway!, 'linkage', others);
    await pass(1000);
    open(LinkageDetailComponent, { id: '7' });
    await tap('Delete');
    await pass(3000);
    expect([Object.keys(at.sim.linkages), seen]).toEqual([
      ['1', '2', '8'],
      ['Success to delete', 'back'],
    ]);
  });

  it('goes home when the group of a panel is deleted', async () => {
    open(LightGroupComponent, { id: '2', enterType: 'home' });
    await tap('Delete');
    await pass(3000);
    expect(seen).toEqual(['Success to delete', '/myHome']);
    expect(uiData.getDeviceById('2')).toBeUndefined();
  });
});

describe('what a gateway does without a word', () => {
  const climate = () => ({ deviceId: at.idOf('Study climate'), type: 'VeltaFloorHeating' });
  const timers = () => Object.keys(at.sim.things[at.sim.mainGateway!].automation ?? {}).length;
  const linkages = () => Object.keys(at.sim.linkages).length;

  it.each<[string, Type<GatewayEditor>, () => PageParams, string[], string, () => number, number]>([
    [
      'a linkage is made',
      LinkageDetailComponent,
      () => ({}),
      ['Reading lamp', 'Worktop light'],
      'linkage/add',
      linkages,
      1,
    ],
    [
      'a light group is made',
      LightGroupComponent,
      () => ({}),
      ['Table light', 'Ceiling light'],
      'linkage/add',
      linkages,
      1,
    ],
    ['a timer is made', PanelTimerDetailComponent, climate, [], 'automation/add', timers, 1],
    [
      'a linkage is deleted',
      LinkageDetailComponent,
      () => ({ id: '1' }),
      [],
      'linkage/del',
      linkages,
      -1,
    ],
    [
      'a light group is deleted',
      LightGroupComponent,
      () => ({ id: '2' }),
      [],
      'linkage/del',
      linkages,
      -1,
    ],
  ])('%s once, and the user hears so', async (_, page, params, members, topic, count, change) => {
    const before = count();
    at.sim.faults = { lost: topic };
    open(page, params());
    await pick(...members);
    await tap(change > 0 ? 'Save' : 'Delete');
    await pass(15_000);
    expect(seen[0]).toBe(change > 0 ? 'Success to add' : 'Success to delete');
    expect(count() - before).toBe(change);
  });

  it('another phone’s change outlives the user’s', async () => {
    open(LinkageDetailComponent, { id: '1' });
    await pick('Reading lamp');
    at.sim.linkages[1].name = 'Stairs';
    await tap('Save');
    await pass(3000);
    const { name, devlists } = at.sim.linkages[1];
    expect([name, devlists[at.idOf('Reading lamp')]]).toEqual(['Stairs', [1]]);
  });

  it('another phone’s change outlives a linkage’s switch', async () => {
    const [linkage] = uiData.getLinkages();
    at.sim.linkages[1].name = 'Stairs';
    TestBed.inject(Enabling).toggleLinkage(linkage);
    await pass(3000);
    const { name, enable } = at.sim.linkages[1];
    expect([name, enable]).toEqual(['Stairs', 1 - linkage.enable!]);
  });
});

describe('the timer of a device', () => {
  it('belongs to one part of a thermostat, and is changed in its place', async () => {
    const deviceId = at.idOf('Study climate');
    const params = { deviceId, type: 'VeltaFloorHeating' };
    const timers = (type = params.type) => uiData.getDeviceTimerList(deviceId, type);
    open(PanelTimerDetailComponent, params);
    await tap('Save');
    await pass(3000);
    expect(timers('VeltaAirCondition')).toEqual([]);

    fixture!.destroy();
    TestBed.inject(IntelligentService).setCurrentScene(timers()[0]);
    open(PanelTimerDetailComponent, params);
    await tap('Add');
    await tap('Save');
    await pass(3000);
    const payload = { FloorHeating: { status: 1, targetTemperature: '30.00' } };
    expect(timers()).toMatchObject([
      { name: 'Device Timer 1', actions: [{ payload }, { payload, delay: 3600 }] },
    ]);
    expect(seen).toEqual(['Success to add', 'back', 'Success to edit', 'back']);
  });

  it('of a remote goes to its hub, and only with the code of its state', async () => {
    const { id: deviceId, irDeviceId } = at.home.getDevicesOfType('a_c')[0];
    const library = vi.spyOn(TestBed.inject(InfraredService), 'getCodeList');
    open(PanelTimerDetailComponent, { deviceId, type: 'a_c' });
    library.mockResolvedValue(undefined);
    await tap('Save');
    expect(at.sim.received).toEqual([]);

    const rc_command = { r_s0_26_u0_l0_p0: { src: 'AB' } };
    library.mockResolvedValue([{ rid: '', zip: '1', rc_command }]);
    await tap('Save');
    await pass(3000);
    expect(at.sim.received).toMatchObject([
      { data: { action: [{ id: irDeviceId, payload: { code: '01AB' } }] } },
    ]);
    expect(seen).toEqual(['Success to add', 'back']);
  });
});

describe('switching on and off', () => {
  const automation = () => uiData.getAutomations(false)[0];
  const loadLists = () => TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);

  it.each([
    [{ code: 1314 }, 'Automatic opening failed'],
    [{ code: 4711 }, 'network'],
    [null, 'network'],
  ])('springs back when the cloud answers %j', async (reply, word) => {
    loadLists();
    at.cloud['enableAuto'] = () => of(reply && { ...reply, body: null });
    TestBed.inject(Enabling).toggleAuto(automation());
    expect(TestBed.inject(Enabling).isOn(automation())).toBe(true);
    expect(seen).toEqual([expect.stringMatching(new RegExp(word, 'i'))]);
  });

  it('believes the lists when the cloud’s answer is lost', () => {
    loadLists();
    const { id } = automation();
    at.cloud['enableAuto'] = () => {
      at.sim.scene(id)!.enable = 0;
      return of(null);
    };
    TestBed.inject(Enabling).toggleAuto(automation());
    expect([TestBed.inject(Enabling).isOn(automation()), seen]).toEqual([false, []]);
  });

  it('believes the cloud also when the lists can’t be read again', () => {
    loadLists();
    at.cloud['enableAuto'] = () => at.reply(() => null);
    at.cloud['getSceneList'] = () => of(null);
    TestBed.inject(Enabling).toggleAuto(automation());
    expect([TestBed.inject(Enabling).isOn(automation()), seen]).toEqual([false, []]);
  });

  it('springs back when the gateway is silent', async () => {
    const enabling = TestBed.inject(Enabling);
    const [linkage] = uiData.getLinkages();
    holdCommands();
    enabling.toggleLinkage(linkage);
    await pass(9000);
    expect(enabling.isOn(linkage)).toBe(false);
    await pass(1000);
    expect([enabling.isOn(linkage), seen]).toEqual([true, ['Gateway response timeout']]);
  });

  it('leaves a linkage alone that has lost a device', async () => {
    at.sim.removeDevice(at.idOf('Bathroom switch'));
    await pass(1000);
    TestBed.inject(Enabling).toggleLinkage(uiData.getLinkages()[0]);
    expect([seen, at.sim.received]).toEqual([['linkage_error_tip'], []]);
  });
});
