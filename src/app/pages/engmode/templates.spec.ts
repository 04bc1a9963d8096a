/*
 * Tests the installer's pages, the draft, the trial home and the resuming of an installation
 * against the real EngmodeService, with its calls to the cloud replaced by prepared replies. Error
 * toasts and page changes are caught in two lists, which the tests compare with what they expect.
 * Time is faked, so an answer that never comes costs no waiting, but nothing that hangs on a timer
 * goes on until a test moves the clock. The replies must therefore be set before the page acts,
 * and the clock moved before the outcome is read.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DEMO_TEMPLATE } from '../../../../simulator/cloud/demo-template';
import { TestHome } from '../../../test-home';
import { createPage } from '../../../test-page';
import { CmdProxyService } from '../../service/cmd/cmd-proxy.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { EngmodeService } from '../../service/engmode.service';
import { InstallResume } from '../../service/engmode/install-resume';
import { EventBusService } from '../../service/event/event-bus.service';
import { templateContent } from '../../service/model/template';
import { NavigatorService, type PageParams } from '../../service/navigator/navigator.service';
import { UserInfoService } from '../../service/user/user-info.service';
import type { VisitedPage } from '../share/visited-page';
import { EngmodePage } from './main/engmode.page';
import { TemplateTabsComponent } from './view-template/template-tabs.component';
import { ViewTemplateComponent } from './view-template/view-template.component';

const content = templateContent(DEMO_TEMPLATE.content);
/**
 * A cloud that says no. A reply of null stands for the other kind of failure, an answer that never
 * came, and the pages tell the two apart.
 */
const REFUSED = { code: 547, message: 'No', body: {} };
/**
 * The content is JSON text here, not an object, and the process decides at which page the
 * installation goes on.
 */
const SETUP = {
  setupId: 's1',
  templateName: 'Flat',
  homeName: 'Lily',
  templateContent: JSON.stringify(content),
  process: 'device',
};

let engmode: EngmodeService;
let toast: CustomToastService;
/** The failures that the installer was told of. */
let told: unknown[];
/**
 * Addresses of the pages gone to, forward or back alike; the hotspot tests add the headers of
 * dialogs.
 */
let opened: string[];

/**
 * Puts the spy on the injected instance itself, which the pages share. Calling it again for the
 * same method replaces the reply, so a test can change what the cloud says after the page has
 * loaded.
 */
const answers = (call: keyof EngmodeService, reply: object | null) => {
  const spy = vi.fn(() => Promise.resolve(reply));
  Object.assign(engmode, { [call]: spy });
  return spy;
};
/**
 * The message "offline" marks a reply as a kept copy: its code is still 200, yet the pages must
 * not take it for fresh.
 */
const ok = (body: unknown, message?: string) => ({ code: 200, body, message });
/**
 * Moving the clock by nothing still runs the timers that are due and lets settled promises call
 * back.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
/** An answer that never came is looked for. */
const waitForAnswer = () => vi.advanceTimersByTimeAsync(10_000);

/**
 * Ionic's router outlet calls the entering hook, and there is none here, so it is called by hand.
 * What the page loads on entering has arrived when this returns.
 */
async function open<Page extends VisitedPage>(type: Type<Page>, params?: PageParams) {
  const page = createPage(type, params).componentInstance;
  page.ionViewWillEnter();
  await settle();
  return page;
}

/** The wizard has changed something at step 4. */
function leaveDraft(temId?: string): void {
  // With an id the draft is of an edited template, without one it is of a new template.
  engmode.setOnUpload(!!temId);
  engmode.setTemId(temId);
  engmode.setNewTemplateName('Draft');
  // The scenes are set after the saving, and the tests expect them in the draft: changes made
  // after this call must still reach it.
  engmode.saveTmpData('add-scene');
  engmode.setToInstallScenes(content.scenes);
  engmode.closeTemplate();
}

beforeEach(() => {
  // Comes before the home is opened and the services are made, so that timers they start are fake
  // as well.
  vi.useFakeTimers();
  new TestHome().open();
  engmode = TestBed.inject(EngmodeService);
  toast = TestBed.inject(CustomToastService);
  told = [];
  opened = [];
  vi.spyOn(toast, 'showErrorToast').mockImplementation((code) => told.push(code));
  // The module is dropped, so the list of failures mixes numeric codes with bare text keys.
  vi.spyOn(toast, 'showModuleErrorToast').mockImplementation((_, code) => told.push(code));
  const navigator = TestBed.inject(NavigatorService);
  for (const way of ['navigateForward', 'navigateBack'] as const) {
    vi.spyOn(navigator, way).mockImplementation((url) => opened.push(url));
  }
  // The defaults for the tests: one template t1, one unfinished installation s1, and readable
  // content. A test overrides what it needs otherwise.
  answers('getAllTplList', ok([{ temId: 't1', name: 'Flat' }]));
  answers('getUnfinishedTplList', ok([SETUP]));
  answers('getTplData', ok({ content }));
});
afterEach(() => {
  // A draft outlives even a sign-out, so it is removed by hand, or it could turn up in the next
  // test.
  engmode.clearTmpData();
  vi.useRealTimers();
});

describe("the installer's first page", () => {
  it('makes a new template, whatever was being edited before', async () => {
    const page = await open(EngmodePage);
    // Leftovers of an earlier edit. Confirming must reset both, or the new template would be
    // written over t1.
    engmode.setOnUpload(true);
    engmode.setTemId('t1');
    expect(page.templateName()).toMatch(/-2$/);
    page.onConfirm();
    expect([engmode.getOnUpload(), engmode.getTemId()]).toEqual([false, undefined]);
    expect(engmode.getToInstallScenes()).toHaveLength(6);
    expect(opened).toEqual(['/engmode/create-template']);
  });

  // Twenty characters pass even with a space on either side, so the outer spaces do not count;
  // twenty-one fail, and blanks alone are an empty name.
  it.each([
    ['  ', ['empty_tpl_name']],
    ['房'.repeat(21), ['tpl_name_length']],
    [` ${'房'.repeat(20)} `, []],
  ])('checks the name "%s"', async (name, faults) => {
    const page = await open(EngmodePage);
    page.templateName.set(name);
    page.onConfirm();
    // A page opens exactly when there is no fault: 1 - 0 = 1 opened, 1 - 1 = 0.
    expect([told, opened.length]).toEqual([faults, 1 - faults.length]);
  });

  // The last row has code 200 and a list, but is a kept copy, so it counts as a failure with the
  // general code 549.
  it.each([
    [null, 549],
    [REFUSED, 547],
    [{ ...ok([{ temId: 't1' }]), message: 'offline' }, 549],
  ])('keeps its list, and says so, when the cloud answers %j', async (reply, code) => {
    const page = await open(EngmodePage);
    // Changed after the first entry has filled the list; entering again then fails, and the one
    // template must still be there.
    answers('getAllTplList', reply);
    page.ionViewWillEnter();
    await settle();
    expect([page.tplList().length, page.state(), told]).toEqual([1, 'failed', [code]]);
  });

  // t1 is in the list already, so it is turned down as existing although the cloud would have
  // agreed.
  it.each([
    ['t1', ok({}), 'exist'],
    ['t2', null, 'add_share_fail'],
    ['t2', REFUSED, 547],
  ])('adds no shared template %s on %j', async (temId, reply, fault) => {
    const success = vi.spyOn(toast, 'showSuccessMessageToast');
    answers('addSharedTpl', reply);
    // Not awaited: without an answer it settles only after the fake clock has moved, which happens
    // on the next line.
    void (await open(EngmodePage)).addTpl(temId);
    await waitForAnswer();
    expect([told, success.mock.calls]).toEqual([[fault], []]);
  });

  // An unknown process and broken JSON must leave no trace: no page, no setup id and no gateways.
  // The two good rows bring in the two gateways of the demo template.
  it.each([
    [{ process: 'device' }, ['/engmode/gateway-install'], 's1'],
    [{ process: 'automation' }, ['/engmode/distribute-scene'], 's1'],
    [{ process: 'later' }, [], ''],
    [{ templateContent: '{' }, [], ''],
  ])('takes up an installation with %j', async (change, pages, setupId) => {
    (await open(EngmodePage)).goToUnfinishedTpl({ ...SETUP, ...change });
    expect([opened, engmode.currSetupId]).toEqual([pages, setupId]);
    expect(engmode.getToInstallGateWays()).toHaveLength(setupId ? 2 : 0);
  });

  // Of two installations just the confirmed one may go. After a refusal or a lost answer both
  // stay, and the dialog remains open for another try.
  it.each([
    [ok({}), [], ['s0'], false],
    [{ code: 654 }, [1001], ['s0', 's1'], true],
    [null, ['fail_del'], ['s0', 's1'], true],
  ])('deletes an installation, or not, on %j', async (reply, faults, left, isAsking) => {
    vi.spyOn(toast, 'showAlertMessage').mockReturnValue();
    answers('getUnfinishedTplList', ok([{ ...SETUP, setupId: 's0' }, SETUP]));
    const call = answers('delUnfinishedTpl', reply);
    const page = await open(EngmodePage);
    page.confirmDelUnfinishedTpl(SETUP);
    // The home's name has to be typed in, and goes to the cloud together with the id.
    page.inputHomeName.set('Lily');
    void page.onConfimReInstall();
    await waitForAnswer();
    expect(call).toHaveBeenCalledWith('s1', 'Lily');
    const ids = page.unfinishedTpl().map(({ setupId }) => setupId);
    expect([told, ids, page.reInstallDialog()]).toEqual([faults, left, isAsking]);
  });
});

describe('the page of a template', () => {
  const view = () => open(ViewTemplateComponent, { id: 't1', name: 'Flat' });

  it('shows all rooms under the stored names of their floors, though the floors themselves are lost', () => {
    // The rooms of the demo name their floor by key, such as "1F". Here the key is swapped for a
    // stored name, and the list of constructed rooms, which would explain it, is emptied.
    const floors: Record<string, string> = { '1F': '一楼', '2F': '二楼' };
    const rooms = content.rooms.map((room) => ({ ...room, floor: floors[room.floor!] }));
    const fixture = TestBed.createComponent(TemplateTabsComponent);
    const shown = engmode.reconfigTplData({ ...content, rooms, constructedRooms: [] });
    fixture.componentRef.setInput('content', shown);
    fixture.detectChanges();
    // The query gives the headings in document order, so the comparison also proves that the rooms
    // stand below their own floor.
    const titles = [...document.querySelectorAll('.storey :is(h2, h3)')];
    expect(titles.map((it) => it.textContent)).toEqual([
      ...['一楼', 'Living room', 'Kitchen'],
      ...['二楼', 'Bedroom'],
    ]);
  });

  // In neither case may a page open, or the service be set to editing or to installing.
  it.each([
    ['has not come', null, []],
    ['is only a kept copy', ok({ content }, 'offline'), [549, 549]],
  ])('hands over nothing while the content %s', async (_, reply, faults) => {
    answers('getTplData', reply);
    const page = await view();
    page.editTpl();
    page.goToInstall();
    await settle();
    expect([opened, told, engmode.getOnUpload(), engmode.patchInstall]).toEqual([
      [],
      faults,
      false,
      false,
    ]);
  });

  // A rename may bring a new id, which the page and the draft take over; an empty one keeps t1.
  // Refused or unanswered, id and name stay as they were.
  it.each([
    [ok({ temId: 't2' }), { id: 't2', name: 'Loft' }, []],
    [ok({ temId: '' }), { id: 't1', name: 'Loft' }, []],
    [REFUSED, { id: 't1', name: 'Flat' }, [547]],
    [null, { id: 't1', name: 'Flat' }, ['config']],
  ])('is renamed, or not, on %j; its draft follows', async (reply, template, faults) => {
    // The draft belongs to the template shown, so its id has to change along with the page's.
    leaveDraft('t1');
    answers('configTpl', reply);
    const page = await view();
    page.newName.set('Loft');
    void page.onConfimRename();
    await waitForAnswer();
    expect([page.template(), told]).toEqual([template, faults]);
    expect(engmode.getTmpData()?.temId).toBe(template.id);
  });

  it('is renamed once, and deleted, though the answers are lost', async () => {
    // The cloud does the work but its answer is lost: the call itself changes the list that is
    // looked at afterwards, then replies null.
    const leaves = (list: object[]) =>
      vi.fn(() => {
        answers('getAllTplList', ok(list));
        return Promise.resolve(null);
      });
    const rename = leaves([{ temId: 't2', name: 'Loft' }]);
    Object.assign(engmode, { configTpl: rename, delTpl: leaves([]) });
    const page = await view();
    // Both rounds start from t1 as "Flat". In the second the list already holds "Loft" as t2, so
    // the page takes that over without calling the cloud again.
    for (const id of ['t1', 't1']) {
      page.template.set({ id, name: 'Flat' });
      page.newName.set('Loft');
      void page.onConfimRename();
      await waitForAnswer();
      expect(page.template()).toEqual({ id: 't2', name: 'Loft' });
    }
    expect(rename).toHaveBeenCalledOnce();
    void page.onDelete();
    await waitForAnswer();
    expect([opened, told]).toEqual([['/engmode'], []]);
  });

  it('stays when the cloud refuses to delete it', async () => {
    const remove = answers('delTpl', REFUSED);
    void (await view()).onDelete();
    await waitForAnswer();
    // Unlike when adding a template, the refusal is told by the text for deleting and not by the
    // code 547.
    expect([remove.mock.calls, opened, told]).toEqual([[['t1']], [], ['fail_del']]);
  });

  it('asks before it is edited over a draft, and goes on with that', async () => {
    // The draft is of t0 while the page shows t1, so the ids at the end tell which of the two is
    // being edited.
    leaveDraft('t0');
    const ask = vi.spyOn(toast, 'showAlertDialog').mockReturnValue();
    (await view()).editTpl();
    expect(opened).toEqual([]);
    // The third argument is the button that continues. Its handler opens the page under which the
    // draft was saved.
    ask.mock.calls[0][2]!.handler!();
    expect(opened).toEqual(['/engmode/add-scene']);
    expect([engmode.getTemId(), engmode.newTemplateName]).toEqual(['t0', 'Draft']);
    expect(engmode.getToInstallScenes()).toEqual(content.scenes);
  });
});

describe('a draft', () => {
  // A draft counts from the first real change on; saving the place and setting rooms that are as
  // empty as before leaves none.
  it('is not left by a look at a template', () => {
    engmode.saveTmpData('create-template');
    engmode.setToInstallRooms([]);
    engmode.closeTemplate();
    expect(engmode.getTmpData()).toBeUndefined();
  });

  it("outlives a sign-out, but is no other user's", () => {
    leaveDraft();
    TestBed.inject(EventBusService).publish('signed_out');
    const user = vi.spyOn(TestBed.inject(UserInfoService), 'getUserId').mockReturnValue('other');
    expect(engmode.getTmpData()).toBeUndefined();
    // Back to the first user: the draft was merely hidden from the other one, not deleted.
    user.mockRestore();
    expect(engmode.getTmpData()?.content.scenes).toEqual(content.scenes);
  });
});

describe('the home that is tried out', () => {
  it('lives in trial mode alone, whichever is reported first, and goes with its home', () => {
    // The second has the same codes as another hub's.
    const irDevices = ['1', '1-2'].map((roomId) => ({ rid: '9', roomId }));
    // The hub's remotes are stored as JSON in its icon. From rid "9" and the room ids "1" and
    // "1-2" come the ids "9-1" and "9-1-2", which are to follow the hub in its room.
    const remotes = { rooms: [{ irDevices }] };
    engmode.setIsTrial(true);
    // The rooms come before the devices they name. "gone" never gets a device and drops out, and a
    // list of null counts as empty.
    engmode.updateRooms({
      1: { name: '2-Hall', devlists: ['hub', 'gone'] },
      2: { devlists: null },
    });
    engmode.updateDevices({ hub: { type: 'IRControl', icon: JSON.stringify(remotes) } });
    expect(engmode.getRooms().map(({ devlists }) => devlists)).toEqual([
      ['hub', '9-1', '9-1-2'],
      [],
    ]);
    TestBed.inject(EventBusService).publish('home_changed');
    expect([engmode.getDevices(), engmode.getRooms()]).toEqual([[], []]);
  });

  // Outside of a trial, device 1 is updated, 2 is removed by its null, and 3 is not taken in
  // because it was unknown before.
  it('follows its devices between two trials, and takes in no others', () => {
    const lamp = { type: 'Switch_1gang', alive: 1 };
    engmode.setIsTrial(true);
    engmode.updateDevices({ 1: lamp, 2: lamp });
    engmode.setIsTrial(false);
    engmode.clearInEngmode();
    engmode.updateDevices({ 1: { alive: 0 }, 2: null, 3: lamp });
    expect(engmode.getDevices()).toMatchObject([{ id: '1', alive: 0 }]);
  });
});

describe("an installation over a gateway's hotspot", () => {
  // A status of null is a gateway that does not reply. In that row alone the installation is given
  // up; in the others it is kept, even when a dialog is shown instead of a page.
  it.each([
    ['that has met no gateway', undefined, true, { status: 0 }, '/engmode/install', true],
    ['outside of the hotspot', 'G1', false, { status: 0 }, '/manage/gateway-get-wlan', true],
    ['at another gateway', 'G2', true, { status: 0 }, 'gateway.not_original', true],
    ['while devices join', 'G1', true, { status: 1 }, '/engmode/wait-complete', true],
    ['at an idle gateway', 'G1', true, { status: 0 }, '/engmode/install', true],
    ['at a silent gateway', 'G1', true, null, '/engmode', false],
  ])('is taken up %s', async (_, sn, isInHotspot, status, next, isKept) => {
    const resume = TestBed.inject(InstallResume);
    const proxy = TestBed.inject(CmdProxyService);
    vi.spyOn(resume, 'connectAPMode').mockReturnValue(isInHotspot);
    vi.spyOn(proxy, 'getMassiveStatus').mockResolvedValue(status ? 1 : 0);
    // Its header goes into the same list as the addresses, so one column of the table can expect
    // either a page or a dialog.
    vi.spyOn(toast, 'showAlertDialog').mockImplementation((header) => opened.push(header));
    proxy.massiveStatusInfo = status;
    // The order matters: the installation is stored with the first serial number, and only then
    // does G1 become the present gateway. With G2 stored the two differ, and the installer is told
    // so.
    engmode.setGatewayInfo({ sn });
    engmode.setUnfinishedTplByType('all');
    engmode.setGatewayInfo({ sn: 'G1' });
    await resume.unFinishProgress();
    expect([opened, !!engmode.getUnfinishedInstall()]).toEqual([[next], isKept]);
  });
});
