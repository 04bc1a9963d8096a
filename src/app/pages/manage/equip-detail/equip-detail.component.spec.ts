/*
 * Drives the detail page against a simulated home. Commands that the page sends are executed by
 * the simulator and their answers come back over the event bus, while cloud calls are functions in
 * a table that a test may replace. Toasts, questions and navigation are caught in variables shared
 * by the tests and set anew before each one. The clock is fake, so nothing that waits goes on
 * until a test lets time pass. A test usually prepares the home, opens the page, acts on it, and
 * then compares what is shown with what the simulator holds.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { Subject, map, mergeMap, of, timer } from 'rxjs';
import { answerMessage, commandIn } from '../../../../../simulator/broker/cloud-messages';
import { execute } from '../../../../../simulator/home/commands';
import type { Answer } from '../../../../../simulator/home/messages';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { readMessage, writeMessage } from '../../../service/cmd/cloud-message';
import { CmdService } from '../../../service/cmd/cmd.service';
import { type AlertButton, CustomToastService } from '../../../service/custom-toast.service';
import { EngmodeService } from '../../../service/engmode.service';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { IntelligentService } from '../../../service/intelligent.service';
import type { CurtainMotorMode } from '../../../service/model/device';
import type { Result } from '../../../service/model/result';
import { securityConfig } from '../../../service/model/security';
import { NavigatorService, type PageParams } from '../../../service/navigator/navigator.service';
import { TextService } from '../../../service/text.service';
import { EquipDetailComponent } from './equip-detail.component';

const UNREACHED = 'Fail to communicate to gateway, please check';

/** An answer that never came is looked for. */
const LOOKING_MS = 10_000;

describe('the detail page of a device', () => {
  let at: TestHome;
  let fixture: ComponentFixture<EquipDetailComponent>;
  let page: EquipDetailComponent;
  // While false, sending reports failure and the simulator never sees the command. With isDeaf the
  // command is carried out and only its answer is dropped, so the page has to find out by waiting.
  let isConnected: boolean;
  /** No answer comes back. */
  let isDeaf: boolean;
  /** The notice on the screen: "…" while it waits, empty without one. */
  let notice: string;
  // Without "yes" there was only a message, or a question that can't be agreed to; several tests
  // tell a refusal from a question by this.
  let alert: { text: string; yes?: AlertButton };
  let went: unknown[];

  // Moves the fake clock, lets promises settle on the way, and renders afterwards. Without the
  // rendering the assertions on the page would read its state from before the wait.
  const pass = async (ms = 600) => {
    await vi.advanceTimersByTimeAsync(ms);
    fixture.detectChanges();
  };
  const all = <T extends HTMLElement>(selector: string) => [
    ...(fixture.nativeElement as HTMLElement).querySelectorAll<T>(selector),
  ];
  // Takes the first row whose text contains the label. The "!" is only a promise to the type
  // checker: a row that isn't shown comes out as undefined, which one test below relies on, and
  // tapping it would throw.
  const row = (label: string) => all('.row').find((it) => it.textContent!.includes(label))!;
  const tap = (label: string) => (row(label).click(), pass());
  const isOn = (label: string) => row(label).querySelector('input')!.checked;
  const names = () => all<HTMLTextAreaElement>('textarea').map(({ value }) => value);
  const marks = () => all('.marks')[0].textContent;
  // What has arrived at the simulator since the test began, in order, cut down to the topic and
  // the payload, or the whole data where there is no payload.
  const sent = () => at.sim.received.map(({ topic, data }) => [topic, data['payload'] ?? data]);
  // Looks into the simulator's own rooms, not into what the page has loaded, so it tells what was
  // really stored.
  const roomOf = (id: string) => at.sim.rooms.find(({ deviceIds }) => deviceIds.includes(id));
  const roomNamed = (name: string) => at.sim.rooms.find(({ roomName }) => roomName.endsWith(name))!;
  // Presses the confirming button of the last question; it throws if that alert had no handler, so
  // a test can't agree to a refusal by accident.
  const agree = () => (alert.yes!.handler!(), pass());

  // An id in the parameters wins, and the name isn't looked up then, so it may be empty. The
  // fixture doesn't run Ionic's lifecycle, hence the call to ionViewWillEnter. Opening again
  // within a test replaces fixture and page, and the helpers follow to the new one.
  async function open(name: string, params: PageParams = {}): Promise<string> {
    const id = String(params['id'] ?? at.idOf(name));
    fixture = createPage(EquipDetailComponent, { id, ...params });
    page = fixture.componentInstance;
    fixture.detectChanges();
    page.ionViewWillEnter();
    await pass();
    return id;
  }

  // Types and then leaves the field, as a user would. Rendering between the two events lets the
  // page take in the text before the blur is handled.
  async function rename(index: number, name: string): Promise<void> {
    const field = all<HTMLTextAreaElement>('textarea')[index];
    field.value = name;
    field.dispatchEvent(new Event('input'));
    fixture.detectChanges();
    field.dispatchEvent(new Event('blur'));
    await pass();
  }

  /** The installer sees what the gateway itself tells. */
  function beInstaller(): void {
    // Copies the devices and rooms as they are at this moment, so a test must prepare the
    // simulator before calling this, and call this before it opens the page. The ids are spread
    // into a new array, so that a later change of a simulated room doesn't slip into the
    // installer's list unnoticed.
    const engmode = TestBed.inject(EngmodeService);
    engmode.setInEngmode();
    engmode.setIsTrial(true);
    engmode.updateDevices(at.sim.shadow()[at.sim.mainGateway!].devices);
    for (const { roomId, roomName: name, deviceIds } of at.sim.rooms) {
      engmode.updateRooms({ [roomId]: { name, devlists: [...deviceIds] } });
    }
  }

  beforeEach(() => {
    // The fake clock has to run before the home is opened; timers started earlier would stay on
    // the real one and pass() could not move them.
    vi.useFakeTimers();
    at = new TestHome().open();
    [isConnected, isDeaf, notice, went] = [true, false, '', []];
    alert = { text: '' };
    vi.spyOn(at.home, 'isHomeOwner').mockReturnValue(true);
    TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);

    const texts = TestBed.inject(TextService);
    // Each replacement keeps only the last thing shown. An empty message becomes "…", so waiting
    // can be told from no notice at all. A plain alert keeps its code, a dialog its translated
    // header and message with the button.
    Object.assign(TestBed.inject(CustomToastService), {
      showToast: ({ message = '' }) => (notice = message || '…'),
      hideToast: () => (notice = ''),
      showAlertMessage: (code: string) => (alert = { text: code }),
      showAlertDialog: (header: string, message: string, yes: AlertButton) =>
        (alert = { text: `${texts.get(header)} | ${texts.get(message)}`, yes }),
    });
    // Keeps the arguments of each navigation as one entry, so went shows both the target and its
    // parameters, and an empty list proves that the page stayed.
    const go = (...where: unknown[]) => void went.push(where);
    Object.assign(TestBed.inject(NavigatorService), {
      open: go,
      navigateForward: go,
      navigateBack: go,
      pop: () => go('back'),
    });
    const discover = TestBed.inject(DiscoverHelperService);
    vi.spyOn(discover, 'isOffline').mockReturnValue(false);
    vi.spyOn(discover, 'isDeviceOffline').mockImplementation(({ alive }) => alive === 0);
    // The command is written to text and read again before the simulator executes it, and the
    // answer takes the same way back, so both directions of the message format are exercised.
    // isDeaf is looked at when the answer arrives, not when the command leaves: setting it later
    // still silences an answer under way. The returned value tells the caller whether the command
    // has left.
    vi.spyOn(TestBed.inject(CmdService), 'send').mockImplementation((command) => {
      const sender = { homeId: at.sim.homeId, serialNo: at.sim.mainGateway!, clientToken: 'APP' };
      const { text } = writeMessage(command, sender)!;
      const answered = (answer: Answer) => {
        const { name, event } = readMessage(JSON.stringify(answerMessage(at.sim, answer)))!;
        if (!isDeaf) TestBed.inject(EventBusService).publish(name as `${string}/rsp`, event);
      };
      if (isConnected) execute(at.sim, commandIn(text)!, answered);
      return isConnected;
    });
    // Only the third, fifth and sixth arguments matter to the simulator: the id, the icon and the
    // name.
    at.cloud['renameDeviceInRoom'] = (...[, , id, , icon, name]: string[]) =>
      at.reply(() => at.sim.renameDevice(id, name, icon));
    at.cloud['deleteDeviceInSps'] = (_, id: string) => at.reply(() => at.sim.removeDevice(id));
    at.cloud['getSecurityAlarmAction'] = () => at.reply(() => securityConfig(at.sim.security));
  });
  afterEach(() => {
    at.sim.close();
    vi.useRealTimers();
  });

  describe('finds its device', () => {
    it('as the part of a thermostat that was asked for, also after a report', async () => {
      // The type in the parameters picks one part of the device. The report then changes the
      // record behind the page, which must not lose that choice.
      const id = await open('Study climate', { type: 'VeltaFloorHeating' });
      at.sim.change(id, { payload: { childLock: 1 } });
      await pass();
      expect(page.device().type).toBe('VeltaFloorHeating');
    });

    it('as the gateway whose light was asked for', async () => {
      await open('Garage gateway', { type: 'VeltaSwitch_2gang' });
      await tap('Reboot & Reset');
      expect(went).toEqual([['/manage/gateway-reset', { gatewayType: 'SwitchGateway' }]]);
    });

    it('and opens only some pages while it is offline', async () => {
      at.sim.setOnline(at.idOf('Fall detector'), false);
      const id = await open('Fall detector');
      // The first tap leaves no trace in went, the second does: of these two pages only the alert
      // settings open without the device being online.
      await tap('Installation');
      await tap('Fall Detection Alert');
      expect(went).toEqual([['/manage/fall-detector-alert', { id }]]);
    });
  });

  describe('names', () => {
    it('one channel, and keeps what another phone has called the other meanwhile', async () => {
      const id = await open('Kitchen switch');
      // Changes the stored names behind the page's back after it has loaded them. If renaming
      // wrote back the list it had loaded, "Counter" would turn into "Worktop light" again.
      roomOf(id)!.icons[id] = roomOf(id)!.icons[id].replace('Worktop light', 'Counter');
      await rename(0, 'Big light');
      expect([names(), notice]).toEqual([['Big light', 'Counter'], 'Success to edit']);
    });

    // The first name belongs to the other channel of the same switch, the second to another device
    // in the room. A refused name gets a mark beside the field and no notice, and the stored one
    // stays.
    it.each([
      ['Worktop light', 'Duplicate name in this room'],
      ['Smoke detector', 'Duplicate name in this room'],
      ['Light!', 'The name must not contain special characters'],
      ['', 'Please enter device name'],
    ])('no channel "%s"', async (name, mark) => {
      const id = await open('Kitchen switch');
      await rename(0, name);
      expect([marks(), notice]).toEqual([mark, '']);
      expect(roomOf(id)!.icons[id]).toContain('Kitchen light');
    });

    it('one channel while the next is being typed', async () => {
      await open('Kitchen switch');
      // Holds the answer back until the test gives it, so that the second field is half typed when
      // the first name is confirmed. The refresh that follows must not replace the unfinished
      // text.
      const answer = new Subject<Result>();
      at.cloud['setDeviceIconInRoom'] = () => answer;
      await rename(0, 'Big light');
      page.naming.inputName(1, 'Coun', false);
      answer.next({ code: 200, body: undefined });
      await pass();
      expect(names()[1]).toBe('Coun');
    });

    it('two channels after each other', async () => {
      const id = await open('Kitchen switch');
      // Swaps the two names. The first one is still taken by the second channel at this point,
      // which the table above shows to be refused. Once the second channel is given "Kitchen
      // light" the conflict is gone, so both names are stored and the mark disappears.
      await rename(0, 'Worktop light');
      await rename(1, 'Kitchen light');
      expect(roomOf(id)!.icons[id]).toMatch(/Worktop light.*Kitchen light/);
      expect(marks()).toBe('');
    });

    // Fails at reading the rooms, by an empty answer to the save, and by an error code. In all
    // three cases the old name comes back and the reason stands in the mark.
    it.each([
      ['getRooms', null, 'Network request failure'],
      ['renameDeviceInRoom', null, 'Fail to edit'],
      ['renameDeviceInRoom', { code: 4711 }, 'Operation failed, error code 4711'],
    ])('nothing when %s answers %o', async (call, reply, told) => {
      await open('Ceiling light');
      at.cloud[call] = () => of(reply as Result | null);
      await rename(0, 'Chandelier');
      // An empty answer doesn't prove a failure, so the page first looks whether the name has
      // arrived; the verdict is only due after that time.
      await pass(LOOKING_MS);
      expect([names(), marks(), notice]).toEqual([['Ceiling light'], told, '']);
    });

    it('and takes an icon that is chosen while the name is still on its way', async () => {
      const { cloud } = at;
      const save = cloud['renameDeviceInRoom'];
      // The name reaches the room after 2000 ms, but the icon is chosen after 600 ms. Both go
      // through the same record, so saving the icon with the old name, or the late name with the
      // old icon, would undo one of them.
      cloud['renameDeviceInRoom'] = (...args) => timer(2000).pipe(mergeMap(() => save(...args)));
      const id = await open('Ceiling light');
      await rename(0, 'Chandelier');
      page.naming.onCheckIcon('Light_1gang', 0);
      await pass(4000);
      const { deviceNames, icons } = roomOf(id)!;
      expect([deviceNames[id], icons[id]]).toEqual(['Chandelier', 'Light_1gang']);
    });

    it('one whose answer is lost', async () => {
      const { cloud } = at;
      const save = cloud['renameDeviceInRoom'];
      // Here the name is really saved and only the answer becomes null, unlike in the table above,
      // where nothing was stored. The page must discover the new name in the home and treat the
      // save as done, without a mark.
      cloud['renameDeviceInRoom'] = (...args) => save(...args).pipe(map(() => null));
      await open('Ceiling light');
      await rename(0, 'Chandelier');
      await pass(LOOKING_MS);
      expect([names(), marks()]).toEqual([['Chandelier'], '']);
    });

    it('while the user goes on, who hears of a refusal on the next page', async () => {
      await open('Ceiling light');
      const answer = new Subject<Result | null>();
      at.cloud['renameDeviceInRoom'] = () => answer;
      await rename(0, 'Chandelier');
      // The new name is shown before the answer is there. When the refusal comes the page has been
      // left, so a mark on it would be seen by nobody and a notice has to tell instead.
      expect([names(), notice]).toEqual([['Chandelier'], '']);
      page.ionViewWillLeave();
      answer.next(null);
      await pass(LOOKING_MS);
      expect(notice).toBe('Fail to edit');
    });

    it('an infrared remote in the list of its hub, and leaves it in its room', async () => {
      const hub = at.idOf('Media remote');
      // Read anew at each call, because the remotes are kept within the hub's record and renaming
      // one rewrites that list. Comparing all names shows that the neighbours and their order
      // survive, and that the blanks around the typed name are cut off.
      const remotes = () => at.home.getIRDevices(at.home.getDeviceById(hub));
      const names = remotes().map(({ name }) => name!);
      await open('', { id: remotes()[1].id });
      await rename(0, ' Big screen ');
      expect(remotes().map(({ name }) => name)).toEqual(names.with(1, 'Big screen'));
      await tap('Device Room');
      expect(notice).toContain('cannot be modified');
    });

    it('the second key of a free-location switch that has no list yet', async () => {
      // The cloud answers with an empty object, so there is no entry for any key. Naming the
      // second must work nevertheless and leave the first with the name of the device.
      at.cloud['getBleFreeLocationBindDevices'] = () => at.reply(() => ({}));
      await open('Bed switch');
      page.naming.changeDeviceName('Stars', 1);
      await pass();
      expect([0, 1].map((key) => page.naming.getDeviceName(key))).toEqual(['Bed switch', 'Stars']);
    });

    it('in a dialog that keeps what was typed until it is saved', async () => {
      await open('Bed switch');
      const field = () => document.querySelector<HTMLInputElement>('[role=dialog] input');
      const confirm = () => {
        document.querySelector<HTMLElement>('[role=dialog] [type=submit]')!.click();
        return pass();
      };
      await tap('Device name');
      field()!.value = 'Stars';
      field()!.dispatchEvent(new Event('input'));
      const usual = at.cloud['setDeviceIconInRoom'];
      // The first save is refused by a code. The dialog has to stay open with the typed text, so
      // that the same confirmation succeeds without typing again once the cloud accepts it; only
      // then is the field gone.
      at.cloud['setDeviceIconInRoom'] = () => of({ code: 1309, body: undefined });
      await confirm();
      expect([notice, field()?.value]).toEqual(['User name is too long', 'Stars']);
      at.cloud['setDeviceIconInRoom'] = usual;
      await confirm();
      expect([notice, field()]).toEqual(['Success to edit', null]);
    });

    it('on the gateway for an installer', async () => {
      // The name then goes to the gateway as a command instead of to the cloud. Arrays are matched
      // with their length, so this also proves that it is sent once.
      beInstaller();
      const id = await open('Motion sensor');
      await rename(0, 'Sofa');
      expect(sent()).toMatchObject([['device/cfgname', { id, name: 'Sofa' }]]);
      expect([names(), notice]).toEqual([['Sofa'], 'Success to edit']);
    });
  });

  describe('moves', () => {
    it('nothing into a room that has the name', async () => {
      await open('Ceiling light');
      // The new name is free in the light's own room but taken in the kitchen, so only the move is
      // refused. No time passes before the check: the refusal comes before anything is sent and
      // waited for.
      await rename(0, 'Smoke detector');
      page.placing.onCheckRoom(roomNamed('Kitchen').roomId);
      expect(notice).toContain('is duplicated');
    });

    it('an infrared hub, whose remotes get the ids of the new room', async () => {
      const id = await open('Media remote');
      const [source, target] = [roomOf(id)!, roomNamed('Kitchen')];
      // The simulated cloud moves the hub with its old icon, in which the remotes still carry the
      // id of the old room. The page has to write the new id into them, and the set of one room
      // below shows that none was forgotten.
      at.cloud['moveDeviceToAnotherRoom'] = () =>
        at.reply(() => at.sim.placeDevice(target, id, 'Media remote', source.icons[id]));
      page.placing.onCheckRoom(target.roomId);
      await pass(5_000);
      const remotes = at.home.getIRDevices({ icon: target.icons[id] });
      expect([...new Set(remotes.map(({ roomId }) => roomId)), notice]).toEqual([
        target.roomId,
        '',
      ]);
    });

    it('an installer’s infrared hub with its remotes, into the new room first', async () => {
      const id = at.idOf('Media remote');
      const [source, target] = [roomOf(id)!, roomNamed('Kitchen')];
      // The gateway's record must hold the remotes before beInstaller copies it, or the page would
      // find a hub without any.
      at.sim.device(id)!.icon = source.icons[id];
      beInstaller();
      await open('Media remote');
      // This gateway leaves it in the old room, too.
      vi.spyOn(at.sim, 'fillRoom').mockImplementation((room, ids) => void (room.deviceIds = ids));
      const others = [...target.deviceIds, at.idOf('Reading lamp')];
      // Another phone has just put one there.
      target.deviceIds = others;
      // With the answers to the room edits lost, the page has to find out for itself whether they
      // took effect, hence the long wait below.
      at.sim.faults = { lost: 'room/edit' };
      page.placing.onCheckRoom(target.roomId);
      await pass(20_000);
      // The order matters: the remotes get their new room first, then the hub enters the target,
      // and only then it leaves the source. An interruption in between leaves it in two rooms
      // rather than in none. The list for the target must contain the lamp added meanwhile, so it
      // can't be built from what the page loaded. Queries are left out, since their number doesn't
      // matter here.
      expect(sent().filter(([topic]) => topic !== 'room/query')).toMatchObject([
        ['device/cfgicon', { icon: expect.stringContaining(`"roomId":"${target.roomId}"`) }],
        ['room/edit', { id: +target.roomId, devlists: [...others, id] }],
        ['room/edit', { id: +source.roomId, devlists: expect.not.arrayContaining([id]) }],
      ]);
      expect([row('Device Room').textContent, notice]).toEqual([
        expect.stringContaining('Kitchen'),
        '',
      ]);
    });
  });

  describe('deletes', () => {
    // Passing 0 ms lets the pending promises settle without moving the clock, so the waits that
    // follow can be counted from here.
    const ask = () => (page.removal.deviceDeleteVerification(), pass(0));
    // With range 1 armed, the door contact can't be deleted at all, while the terrace detector
    // only brings up the question about its range. The other rows cover a scene, sub-devices and
    // plain questions; a switch with two channels is asked about by its type, since its channels
    // have names of their own.
    it.each([
      ['Door contact', 1, 'under armed'],
      ['Terrace detector', 1, 'deployment range'],
      ['Door contact', 0, 'deployment range'],
      ['Bedroom presence', 0, 'used in scene: “Nobody in bed”'],
      ['Night light socket', 0, 'delete the sub-devices first'],
      ['Car charger', 0, 'Confirm to delete “Car charger”？ | This action affects all'],
      ['Reading lamp', 0, 'Confirm to delete “Reading lamp”？'],
      ['Kitchen switch', 0, 'Confirm to delete “Switch 2 Gang”？'],
      ['Hall panel', 0, 'Confirm to delete “Hall panel”？'],
    ])('"%s", armed %i, only after "%s"', async (name, securityStatus, question) => {
      await open(name);
      // Another phone has armed the home a moment ago.
      Object.assign(at.sim.security, { enable: securityStatus, rangeId: 1 });
      await ask();
      expect(alert.text).toContain(question);
      expect(!!alert.yes?.handler).toBe(question !== 'under armed');
    });

    it('and resets nothing of which it can’t be known whether it is used', async () => {
      await open('Car charger');
      // Sets the clock on by a minute without firing timers, and then lets the scene list fail. An
      // empty answer means "not known" and not "no scenes", so both deletion and reset must stop
      // without a button to go on.
      vi.setSystemTime(Date.now() + 60_000);
      at.cloud['getSceneList'] = () => of(null);
      await ask();
      expect(alert.text).toContain('Can’t check right now');
      page.removal.DeviceRestoreFactorySettings();
      await pass(0);
      expect([alert.text, alert.yes?.handler]).toEqual([
        expect.stringContaining('Can’t check right now'),
        undefined,
      ]);
    });

    it('nothing for somebody who only lives there', async () => {
      // Overrides the owner that beforeEach has set up. The alert is a plain message with a code,
      // so nothing can be agreed to.
      vi.spyOn(at.home, 'isHomeOwner').mockReturnValue(false);
      await open('Car charger');
      await ask();
      expect(alert).toEqual({ text: 'home_owner' });
    });

    it.each([
      ['/myHome/room_detail', ['/myHome/room_detail', { roomId: expect.any(String) }]],
      ['/myHome', ['/myHome']],
      ['', ['back']],
    ])('a device whose gateway takes 12 s, and returns to "%s"', async (from, way) => {
      await open('Car charger', { from });
      // The answer comes 12 s after agreeing. Agreeing passes 0.6 s and the next wait 11 s, so at
      // 11.6 s the page still waits; at 12.6 s it reports success but stays, and by 14.6 s it has
      // gone back. The pause gives time to read the notice.
      at.sim.faults = { lateBy: 12_000 };
      await ask();
      await agree();
      await pass(11_000);
      expect(notice).toBe('…');
      await pass(1000);
      expect([notice, names(), went]).toEqual(['Success to delete device', ['Car charger'], []]);
      await pass(2000);
      expect(went).toEqual([way]);
    });

    it('a light group, which is no more under Scenes then', async () => {
      const groups = () => TestBed.inject(IntelligentService).getLightGroupList();
      await open('Evening lights');
      expect(groups()).toHaveLength(1);
      await ask();
      await agree();
      expect([groups(), notice]).toEqual([[], 'Success to delete device']);
    });

    it('the picked remote of a hub', async () => {
      const remotes = () => at.home.getIRDevices(at.device('Media remote'));
      const before = remotes();
      await open('', { id: before[1].id });
      await ask();
      await agree();
      expect(remotes()).toEqual(before.toSpliced(1, 1));
    });

    it('a Bluetooth device from the list, although the page was left and nothing reloads', async () => {
      const id = await open('Desk lamp');
      const answer = new Subject<Result>();
      // The answer is held back until the page has been left, and neither the shadows nor the
      // rooms can be loaded again. The device must therefore be taken from the local list by the
      // deletion itself, and the page that was left may neither show a notice nor navigate.
      const remove = (at.cloud['deleteDeviceInSps'] = vi.fn(() => answer));
      at.cloud['getAllShadow'] = at.cloud['getRooms'] = () => of(null);
      await ask();
      await agree();
      page.ionViewWillLeave();
      answer.next({ code: 200, body: undefined });
      await pass(3000);
      expect(remove).toHaveBeenCalledWith(at.sim.homeId, id, roomOf(id)!.roomId);
      expect([at.home.getDeviceById(id), notice, went]).toEqual([undefined, '', []]);
    });

    it('and moves nothing once another phone has deleted the device', async () => {
      const id = await open('Car charger');
      const place = (at.cloud['createDeviceInRoom'] = vi.fn(() => of(null)));
      await ask();
      // The device vanishes between the question and the agreement. Agreeing must then send
      // nothing, and a later move must not create the device again in the kitchen; it fails with a
      // notice instead.
      at.sim.removeDevice(id);
      await pass();
      await agree();
      expect([sent(), notice, all('button[bar]')]).toEqual([[], '', []]);
      page.placing.onCheckRoom(roomNamed('Kitchen').roomId);
      await pass();
      expect([place.mock.calls, notice]).toEqual([[], 'Fail to edit']);
    });

    it('nothing that the cloud keeps without an answer', async () => {
      const id = await open('Front door');
      await ask();
      await agree();
      await pass(10_000);
      expect([notice, at.home.getDeviceById(id)?.id]).toEqual(['Fail to delete device', id]);
    });

    it('and leaves an installer’s device in its room when that fails', async () => {
      beInstaller();
      const id = await open('Car charger');
      const room = roomOf(id);
      // The gateway goes on listing the device although it was told to delete it. The room is
      // compared right after agreeing and again at the end, because taking the device out of its
      // room early would leave it without one when the deletion fails.
      vi.spyOn(at.sim, 'removeDevice').mockImplementation(() => undefined);
      await ask();
      await agree();
      expect(roomOf(id)).toBe(room);
      await pass(20_000);
      expect([notice, roomOf(id)]).toEqual([UNREACHED, room]);
    });
  });

  // A linkage blocks the first reset, so that alert has no button. The single command seen at the
  // end belongs to the floor heating and thereby also proves that the blocked reset has sent
  // nothing.
  it('resets only a device that nothing uses, not even a linkage', async () => {
    await open('Bathroom switch');
    await tap('Restore Factory Settings');
    expect([alert.text, alert.yes?.handler]).toEqual([
      expect.stringContaining('“Air with the mirror”\nBefore restoring'),
      undefined,
    ]);

    const id = await open('Floor heating');
    await tap('Clear Network Info');
    await agree();
    expect(sent()).toMatchObject([['device/del', { id, leaveNetwork: 1 }]]);
    expect(notice).toBe('The device has cleared network information');
  });

  it('frees a key of its scene, and offers to bind it anew', async () => {
    const deviceId = await open('Garage switch');
    // Presses the second button of its kind; the page counts keys from 1 when it navigates, hence
    // index 2 below. The failed attempt must leave both bindings in place, and the same press on
    // the key leads to the binding page only after it was freed.
    const press = (selector: string) => (all(selector)[1].click(), pass());
    await press('.key');
    isConnected = false;
    await press('.unbind');
    expect([notice, all('.unbind').length]).toEqual([UNREACHED, 2]);
    isConnected = true;
    await press('.unbind');
    expect(all('.key').map(({ textContent }) => textContent)).toEqual([
      expect.stringContaining('Path lights'),
      expect.stringContaining('Not Bind'),
    ]);
    await press('.key');
    expect(went).toEqual([['/manage/bind-device', { deviceId, index: 2 }]]);
  });

  it('shows what the cloud has bound a free-location key to, and frees it there', async () => {
    const deviceId = at.idOf('Play lights');
    await open('Bed switch');
    expect([page.keys.isLoading(), notice]).toEqual([true, expect.stringContaining('request')]);
    // The cloud function reads this variable at each call, so changing it later changes what the
    // next query finds. Key 2 is bound to elements 1 and 2 of one device, shown as "Play
    // light,Star light"; the page addresses the same key by index 1.
    let bound: object = { 2: [1, 2].map((deviceElement) => ({ deviceId, deviceElement })) };
    at.cloud['getBleFreeLocationBindDevices'] = () => at.reply(() => bound);
    await open('Bed switch');
    const second = () => all('.key')[1].textContent;
    expect(second()).toContain('Play light,Star light');

    page.keys.onUnbindDevice(1);
    await pass(LOOKING_MS);
    expect(notice).toContain('Unbinding failed');
    // Done, but the answer is lost.
    at.cloud['unbindDevicesForBleFreeLocation'] = () => {
      bound = {};
      return of(null);
    };
    // The empty answer is followed by another look at the bindings. As the list is empty by now,
    // the key counts as freed and no failure is told, in contrast to the first attempt.
    page.keys.onUnbindDevice(1);
    await pass(LOOKING_MS);
    expect([second(), notice]).toEqual([expect.stringContaining('Not Bind'), '']);
  });

  it('says that a wired gateway belongs to the main one, not to itself', async () => {
    await open('Wired gateway');
    expect(row('Owning gateway').textContent).toContain('Home hub');
    // Makes the wired gateway the main one. It has no other gateway to belong to then, so the row
    // disappears.
    at.home.setGatewayInfo(at.device('Wired gateway'));
    await open('Wired gateway');
    expect(row('Owning gateway')).toBeUndefined();
  });

  it('has a detector check itself, after a warning that scenes will run', async () => {
    await open('Smoke detector');
    await tap('self inspection');
    // The warning comes first: until the user agrees, no command may have reached the detector.
    expect([alert.text, sent()]).toEqual([expect.stringContaining('alarm, and scene'), []]);
    await agree();
    expect(sent()).toEqual([['device/ctrl', { selfTest: 1 }]]);
  });

  it('opens of an offline lock only what the cloud keeps', async () => {
    at.sim.setOnline(at.idOf('Front door'), false);
    const id = await open('Front door');
    await tap('Volume settings');
    await tap('Safety settings');
    expect(went).toEqual([['/manage/lock-security', { id }]]);
  });

  describe.each([
    ['Curtains', 'Motor reverse'],
    ['Roller blind', 'Motor reverse'],
    ['Blinds', 'Motor reverse'],
    ['Curtains', 'Manual assist'],
    ['Garden gate', 'Stay Warning'],
  ])('of "%s" switches "%s"', (name, label) => {
    // Taken from the page rather than fixed in the table, so the tests hold for switches that
    // start on as well as off.
    let before: boolean;
    beforeEach(async () => {
      await open(name);
      before = isOn(label);
    });

    it('when the device says so', async () => {
      await tap(label);
      await pass(10_000);
      expect([isOn(label), notice]).toEqual([!before, '']);
    });

    it('not for another device’s report, and gives up after 10 s', async () => {
      // The command seems to have left but is never executed, so the only report is the one from
      // other curtains. It must not count as the confirmation. After 0.6 s and 9 s the page still
      // waits; another 0.6 s brings it past 10 s, and the switch falls back to its former
      // position.
      vi.spyOn(TestBed.inject(CmdService), 'send').mockReturnValue(true);
      await tap(label);
      at.sim.change(at.idOf('Guest curtains'), { payload: { Mode: { 1: { RunMode: '1' } } } });
      await pass(9000);
      expect(notice).toBe('…');
      await pass();
      expect([isOn(label), notice]).toEqual([before, UNREACHED]);
    });
  });

  // Lists the modes sent after opening the dialog and after each of the two steps. The garage gate
  // starts with "1" on opening, the blinds only with the first step; both end with "0" in the
  // second.
  it.each([
    ['Garage gate', [['1'], ['1'], ['1', '0']]],
    ['Blinds', [[], ['1'], ['1', '0']]],
  ])('calibrates "%s" in two steps', async (name, byStep) => {
    await open(name);
    const modes = () =>
      sent().map(([, payload]) => (payload as { 1: CurtainMotorMode })[1].CalibrateMode);
    await tap('Calibration Mode');
    const seen = [modes()];
    for (let step = 1; step <= 2; step++) {
      page.curtain.onFinishCalibration();
      await pass();
      seen.push(modes());
    }
    expect([seen, notice]).toEqual([byStep, 'Calibration complete']);
  });

  it.each([
    ['hasn’t left', () => (isConnected = false)],
    ['nobody answers', () => (isDeaf = true)],
  ])('calls no calibration complete whose end %s', async (_, fail) => {
    await open('Garage gate');
    await tap('Calibration Mode');
    page.curtain.onFinishCalibration();
    // Must come between the two steps: the calibration has begun properly and only the command
    // that ends it fails. The dialog then stays at "closing" instead of announcing completion.
    fail();
    page.curtain.onFinishCalibration();
    await pass(10_000);
    expect([notice, page.curtain.dialog()]).toEqual([UNREACHED, 'closing']);
  });

  it.each(['Curtains', 'Guest curtains'])('has "%s" calibrate once it answers', async (name) => {
    await open(name);
    const calibrate = async (seconds: number) => {
      await tap('Calibration Mode');
      page.curtain.onCurtainMotorCalibration();
      await pass(seconds * 1000);
      return notice;
    };
    expect(await calibrate(0.1)).toBe('Curtain calibrating');
    await pass(6000);
    // The second calibration still leaves the phone, but no answer comes, so "Curtain calibrating"
    // may not be shown on the strength of sending alone.
    isDeaf = true;
    expect(await calibrate(10)).toBe(UNREACHED);
  });

  it.each([
    ['Garage gate', () => page.ionViewWillLeave()],
    ['Blinds', () => page.curtain.onCancelCalibration()],
  ])('leaves "%s" in no calibration', async (name, leave) => {
    await open(name);
    await tap('Calibration Mode');
    page.curtain.onFinishCalibration();
    await pass();
    // Called twice on purpose: the end must be sent once, and a second leaving must not repeat it.
    leave();
    leave();
    const modes = sent().map(
      ([, payload]) => (payload as { 1: CurtainMotorMode })[1].CalibrateMode,
    );
    expect(modes).toEqual(['1', '0']);
  });

  it('tells who leaves without a road that a switch goes on counting', async () => {
    await open('Garage gate');
    await tap('Calibration Mode');
    // The calibration is running when the connection goes. The "0" that leaving would send can't
    // get out, and the user has to hear of it although the page is closing.
    isConnected = false;
    page.ionViewWillLeave();
    expect(notice).toBe(UNREACHED);
  });

  it('ends no calibration that never began', async () => {
    await open('Garage gate');
    // The start is refused here, so nothing runs that would need an end. The connection is back
    // before the page is left, so a needless "0" would get through and show up in sent().
    isConnected = false;
    await tap('Calibration Mode');
    expect(notice).toBe(UNREACHED);
    isConnected = true;
    page.ionViewWillLeave();
    expect(sent()).toEqual([]);
  });

  it('ends the calibration of the very channel at which it is left', async () => {
    const { id } = at.home.getDevicesOfType('Curtain_2gang')[0];
    await open('', { id });
    page.curtain.onCurtainCalibration(1);
    // Two steps complete the calibration of channel 1. Channel 2 is then opened and left at once,
    // and the last command must be addressed to it; a channel remembered from the first round
    // would end the wrong one.
    for (let step = 1; step <= 2; step++) {
      await pass();
      page.curtain.onFinishCalibration();
    }
    await pass();
    page.curtain.onCurtainCalibration(2);
    page.ionViewWillLeave();
    expect(sent().at(-1)?.[1]).toEqual({ 2: { CalibrateMode: '0' } });
  });

  describe('of a touch panel', () => {
    const answer = (status: number) =>
      TestBed.inject(EventBusService).publish('ui/discover/result', {
        gatewayType: 'gateway',
        data: { status },
      });
    beforeEach(async () => {
      await open('Hall panel');
      await tap('Scan third-party device');
    });

    it('tells what its scan has found, once', async () => {
      answer(1);
      // Three minutes leave room for whatever the scan might still have scheduled, so that a later
      // notice would replace this one.
      await pass(180_000);
      expect(notice).toBe('Fail to add device');
    });

    it('ends the scan when it is left', async () => {
      // Nothing has been found by the time the page is left. The same long wait shows that no late
      // result of the scan turns up on the next page.
      page.ionViewWillLeave();
      await pass(180_000);
      expect(notice).toBe('');
    });
  });
});
