/*
 * Drives both room pages against a simulated home and checks which notice stands, where the page
 * went and which rooms are left. Each test starts with fake timers, a toast stub that keeps the
 * current notice in one variable, and a navigator whose calls are collected. The helpers act
 * through the DOM as a user would and then let time run. The first group has the cloud keep the
 * rooms; the second switches to the installer's trial, where the gateway keeps them.
 */
import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { Subscription, delay, of } from 'rxjs';
import { TestHome } from '../../../test-home';
import { createPage } from '../../../test-page';
import { CmdService } from '../../service/cmd/cmd.service';
import { type AlertButton, CustomToastService } from '../../service/custom-toast.service';
import { EngmodeService } from '../../service/engmode.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { HOME_MODEL } from '../../service/home/home-model.token';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { UserService } from '../../service/user.service';
import type { Visit } from '../../utils/visit';
import type { VisitedPage } from '../share/visited-page';
import { RoomDetailComponent } from './room-detail/room-detail.component';
import { RoomComponent } from './room/room.component';

/**
 * Made anew before each test, so tables of cases may reach it only through functions, which run
 * later.
 */
let at: TestHome;
let fixture: ComponentFixture<VisitedPage>;
/** The notice on the screen. */
let notice: unknown;
/**
 * Holds "back" for a pop and the parameters, without the path, for each step forward.
 */
let went: unknown[];

beforeEach(() => {
  // Comes before the home and the pages are made, so that their timers are fake from the start.
  vi.useFakeTimers();
  notice = undefined;
  went = [];
  const show = (code: unknown) => (notice = code);
  const toast = {
    showWaitToast: () => show('waiting'),
    // Gives a real subscription in the visit, as the pages end the wait by unsubscribing or by
    // leaving; both clear the notice.
    waitDuring: (visit: Visit) => {
      show('waiting');
      const waiting = new Subscription(() => show(undefined));
      visit.add(waiting);
      return waiting;
    },
    showWaitMessageToast: () => show('waiting'),
    hideToast: () => show(undefined),
    showErrorToast: show,
    showSuccessMessageToast: show,
    showGwOfflineMessage: () => show('gateway offline'),
    // Presses the first button at once. For a deletion that is the confirmation; the dialog that
    // refuses one has no handler, and nothing follows.
    showAlertDialog: (_: string, __: string, yes: AlertButton) => yes.handler?.(),
  };
  // Must stand before the first inject, after which TestBed takes no more providers.
  TestBed.configureTestingModule({ providers: [{ provide: CustomToastService, useValue: toast }] });
  at = new TestHome().open().connect();
  const navigator = TestBed.inject(NavigatorService);
  vi.spyOn(navigator, 'pop').mockImplementation(() => went.push('back'));
  vi.spyOn(navigator, 'navigateForward').mockImplementation((_, params) => went.push(params));
});

/**
 * The first pass renders what has changed and so starts its work, the clock then runs it, and the
 * second pass shows the result.
 */
async function settle(ms = 1000): Promise<void> {
  fixture.detectChanges();
  await vi.advanceTimersByTimeAsync(ms);
  fixture.detectChanges();
}
async function open(page: Type<VisitedPage>, params = {}): Promise<void> {
  fixture = createPage(page, params);
  fixture.detectChanges();
  // Called by hand, as Ionic does it in the app; the pages refresh their rooms and fields in this
  // hook.
  fixture.componentInstance.ionViewWillEnter();
  await settle();
}
/**
 * Searches the whole document, so that a dialog or sheet outside the page's own element is found
 * too. A missing element makes the test fail here.
 */
async function press(selector: string): Promise<void> {
  document.querySelector<HTMLElement>(selector)!.click();
  await settle();
}
async function type(name: string): Promise<void> {
  const field = document.querySelector<HTMLInputElement>('input[appNameInput]')!;
  field.value = name;
  // Setting the value fires no event, so both are sent: the first brings the text in, the second
  // stands for leaving the field.
  for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event));
  await settle();
}
async function add(name: string): Promise<void> {
  await open(RoomComponent);
  await press('vob-nav-bar .link');
  await type(name);
  await press('.dialog-footer button:last-child');
}
/**
 * Needs no step for the confirmation, which the toast stub gives.
 */
async function removeRoom(roomId: string): Promise<void> {
  await open(RoomDetailComponent, { roomId });
  await press('vob-nav-bar .end button');
  await press('.choices .row');
}
/**
 * Takes the full name with its floor, such as "2-Barn", and gives undefined when there is no such
 * room.
 */
const named = (name: string) => at.sim.rooms.find(({ roomName }) => roomName === name);

it('lists a thermostat of several functions, and a touch panel with its lights, once', async () => {
  const rowsOf = async (name: string) => {
    const room = at.sim.rooms.find(({ deviceNames }) => Object.values(deviceNames).includes(name))!;
    await open(RoomDetailComponent, { roomId: room.roomId });
    const rows = [...document.querySelectorAll('.row-label')].map((row) => row.textContent);
    // As many rows as the room has ids: a part listed by itself would make one too many.
    expect(rows).toHaveLength(room.deviceIds.length);
    return rows;
  };
  expect(await rowsOf('Bedroom climate')).toContainEqual(
    expect.stringMatching(/Thermostat\([23]-in-1\)/),
  );
  // The check is the row count inside rowsOf(); the texts don't matter here.
  await rowsOf('Hall panel');
});

describe('a room for the cloud', () => {
  beforeEach(() => {
    // Without this right the page would neither open the dialog nor send the room.
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'canHomeEdit').mockReturnValue(true);
  });

  it.each([
    [{ code: 1301 }, 'duplicate_room_name_msg'],
    [{ code: 1303 }, 1001],
    [{ code: 1308 }, 'room_max_number'],
    [{ code: 1309 }, 'room_name_length'],
    [{ code: 200 }, 'add_room_failed'],
    [{ code: 200, body: {} }, 'room_not_exist'],
    [null, 'add_room_failed'],
  ])('answered with %j is not opened', async (reply, told) => {
    // The default body lets a bare 200 count as a failure, while a 200 with an empty body is a yes
    // without an id, after which the room is sought in vain. A null reply stays null.
    at.cloud['addRoom'] = () => of(reply && { body: undefined, ...reply });
    await add('Pantry');
    await settle(10_000);
    // The empty list shows that no room was opened.
    expect([notice, went]).toEqual([told, []]);
  });

  it('keeps its name in the dialog until it is there', async () => {
    // Undefined once the dialog is gone.
    const asked = () => document.querySelector<HTMLInputElement>('[role=dialog] input')?.value;
    // The code 500 isn't in the page's table and so gives the general text.
    at.cloud['addRoom'] = () => of({ code: 500, body: undefined });
    await add('Pantry');
    expect([notice, asked()]).toEqual(['add_room_failed', 'Pantry']);
    at.cloud['addRoom'] = (name: string) => at.reply(() => at.sim.addRoom(name));
    await press('.dialog-footer button:last-child');
    // The second try with the same dialog closes it, opens one room and leaves it on the ground
    // floor.
    expect([asked(), went.length, !!named('2-Pantry')]).toEqual([undefined, 1, true]);
  });

  it('is opened also when the cloud is slow to tell its rooms', async () => {
    // Kept first, or the slow version would call itself.
    const rooms = at.cloud['getRooms'];
    at.cloud['getRooms'] = () => rooms().pipe(delay(5000));
    at.cloud['addRoom'] = (name: string) => at.reply(() => at.sim.addRoom(name));
    await add('Pantry');
    // The rooms take five seconds and add() lets just one pass after the last press, so this
    // covers the rest.
    await settle(10_000);
    expect([notice, went]).toEqual([undefined, [{ roomId: named('2-Pantry')!.roomId }]]);
  });

  it('ends its wait when the rooms cannot be read after it', async () => {
    // A yes without an id, which sends the page to read the rooms.
    at.cloud['addRoom'] = () => at.reply(() => ({}));
    at.cloud['getRooms'] = () => of(null);
    await add('Pantry');
    // Success is told, since the cloud took the room and only the reading failed.
    expect(notice).toBe('add');
  });

  it('goes alone when it is deleted', async () => {
    const { roomId } = at.sim.addRoom('2-Shed');
    // A second room, to show that the one call names the right id and no other is made.
    at.sim.addRoom('2-Barn');
    // The simulated rooms reach the home through this reading, and the page couldn't find the new
    // one without it.
    at.home.updateRoomsFromCloud(at.sim.homeId);
    const remove = (at.cloud['deleteRoom'] = vi.fn(() => at.reply(() => undefined)));
    await removeRoom(roomId);
    expect(remove.mock.calls).toEqual([[roomId, at.sim.homeId]]);
  });

  it.each([
    [
      'stays with a hub that another phone has just put there',
      () => at.idOf('Media remote'),
      false,
    ],
    ['stays with a device that this phone has never heard of', () => 'new', false],
    ['goes with a sub-gateway', () => Object.keys(at.home.getSubGateway()!)[0], true],
    ['stays when the cloud doesn’t say what is in it', undefined, false],
  ])('%s', async (_, id, goes) => {
    const room = at.sim.addRoom('2-Shed');
    at.home.updateRoomsFromCloud(at.sim.homeId);
    const remove = (at.cloud['deleteRoom'] = vi.fn(() => at.reply(() => undefined)));
    const ask = vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog');
    // Fills the room at the moment of confirming, when the page has already found it empty. What
    // stops the deletion is thus the check made by the write itself.
    ask.mockImplementation((...[, , yes]) => {
      // A case without an id makes the rooms unreadable instead.
      if (id) at.sim.fillRoom(room, [id()]);
      else at.cloud['getRooms'] = () => of(null);
      yes!.handler?.();
    });
    await removeRoom(room.roomId);
    await settle(10_000);
    // One call if the room goes, none if it stays.
    expect(remove).toHaveBeenCalledTimes(Number(goes));
    expect(notice).toBe(goes ? 'delete' : id ? 'room_holds_devices' : 2013);
  });

  it('tells no number of devices before it knows them', async () => {
    await open(RoomComponent);
    const told = () => fixture.nativeElement.textContent.includes('device(s)');
    expect(told()).toBe(true);
    // Back to a home whose things haven't arrived, for which a count would be wrong.
    TestBed.inject(HOME_MODEL).clearDevices();
    await settle();
    expect(told()).toBe(false);
  });

  it('says that its new name is taken, though the page goes at once', async () => {
    const { roomId } = at.sim.addRoom('2-Shed');
    at.sim.addRoom('2-Barn');
    at.home.updateRoomsFromCloud(at.sim.homeId);
    await open(RoomDetailComponent, { roomId });
    const field = fixture.nativeElement.querySelector('input');
    field.value = 'Barn';
    for (const event of ['input', 'blur']) field.dispatchEvent(new Event(event));
    // No time passes between leaving the field and leaving the page, so the notice must come
    // without waiting for a timer.
    fixture.componentInstance.ionViewWillLeave();
    expect([notice, !!named('2-Shed')]).toEqual(['duplicate_room_name_msg', true]);
  });

  it('is not asked for beyond the fiftieth', async () => {
    // The growing length gives each room a name of its own, and the loop ends at the limit.
    while (at.sim.rooms.length < 50) at.sim.addRoom(`2-Room${at.sim.rooms.length}`);
    await open(RoomComponent);
    await press('vob-nav-bar .link');
    expect([notice, document.querySelector('[role=dialog]')]).toEqual(['room_max_number', null]);
  });
});

describe('the rooms of an installer, who has no internet', () => {
  let roomId: string;

  // Runs after the outer setup. The room is put on the gateway and also told to the trial, so that
  // both know the same id.
  beforeEach(() => {
    ({ roomId } = at.sim.addRoom('2-Shed'));
    const engmode = TestBed.inject(EngmodeService);
    engmode.setIsTrial(true);
    engmode.updateRooms({ [roomId]: { name: '2-Shed', devlists: [] } });
  });

  async function rename(): Promise<void> {
    await open(RoomDetailComponent, { roomId });
    await type('Barn');
  }
  // Reads roomId when called; at this point it has no value yet.
  const remove = () => removeRoom(roomId);

  it('are listed as the gateway has them by now', async () => {
    // The trial isn't told of this one, so it can be listed only if the page asks the gateway.
    at.sim.addRoom('3-Attic');
    await open(RoomComponent);
    expect(fixture.nativeElement.textContent).toContain('Attic');
  });

  it('grow by one that the gateway reports', async () => {
    // The blanks are there to show that the name is trimmed before it is sent.
    await add(' Barn ');
    expect(went).toEqual([{ roomId: named('2-Barn')!.roomId }]);
  });

  it('grow by one when the gateway’s word is lost', async () => {
    // The simulation loses the gateway's word on the new room, and the page must still find it.
    at.sim.faults = { lost: 'room/add' };
    await add('Barn');
    await settle(20_000);
    expect([notice, went]).toEqual([undefined, [{ roomId: named('2-Barn')!.roomId }]]);
  });

  it('get no second one of a name that another phone has just given', async () => {
    await open(RoomComponent);
    // Added after the page has read its rooms, so its own check can't know the name and the write
    // must find it.
    at.sim.rooms.push({ ...at.sim.rooms[0], roomId: '77', roomName: '2-Barn', deviceIds: [] });
    await press('vob-nav-bar .link');
    await type('Barn');
    await press('.dialog-footer button:last-child');
    expect([notice, at.sim.rooms.filter(({ roomName }) => roomName === '2-Barn').length]).toEqual([
      'scene_name_repeat',
      1,
    ]);
  });

  it.each([{}, { lost: 'room/edit' }])('are renamed on the gateway with %j', async (faults) => {
    await open(RoomDetailComponent, { roomId });
    const lamp = at.idOf('Reading lamp');
    // Another phone has just put it there.
    at.sim.fillRoom(named('2-Shed')!, [lamp]);
    // Set after the page has opened, so that it concerns the renaming alone.
    at.sim.faults = faults;
    await type('Barn');
    await settle(20_000);
    // The lamp must still be in the room: the new name goes onto the room as it is now and not as
    // the page first saw it.
    expect([notice, named('2-Barn')]).toMatchObject(['edit', { roomId, deviceIds: [lamp] }]);
  });

  it('don’t take a name that another phone has just given', async () => {
    await open(RoomDetailComponent, { roomId });
    // The page has been opened before this, so the duplicate turns up when the name is to be
    // written.
    at.sim.rooms.push({ ...at.sim.rooms[0], roomId: '77', roomName: '2-Barn', deviceIds: [] });
    await type('Barn');
    const words = fixture.nativeElement.querySelector('.field-error').textContent;
    // The words stand below the field, and the room keeps its old name.
    expect([words, !!named('2-Shed')]).toEqual([expect.stringContaining('Duplicate'), true]);
  });

  it('say below the name when the gateway doesn’t take it', async () => {
    // Nothing can be sent from here on.
    TestBed.inject(CmdService).send = () => false;
    await rename();
    const words = fixture.nativeElement.querySelector('.field-error').textContent;
    const field = fixture.nativeElement.querySelector('input');
    // The typed name stays in the field, so that the user can try again.
    expect([words, field.value]).toEqual([expect.stringContaining('gateway'), 'Barn']);
  });

  it.each([{}, { lost: 'room/del' }])(
    'are deleted there, and hidden no more, with %j',
    async (faults) => {
      at.sim.faults = faults;
      const unhide = vi
        .spyOn(TestBed.inject(UserService), 'setUnHideRoom')
        .mockReturnValue(of(null));
      await remove();
      await settle(20_000);
      // A single "back" shows that the message and the answer together lead away once.
      expect([notice, went, named('2-Shed')]).toEqual(['delete', ['back'], undefined]);
      expect(unhide).toHaveBeenCalledWith(roomId);
    },
  );

  it.each([
    [
      'stay with a device that the trial has not heard of',
      () => at.sim.rooms[0].deviceIds[0],
      true,
    ],
    ['go with the id of a device that is no more', () => 'gone', false],
  ])('%s', async (_, id, stays) => {
    vi.spyOn(TestBed.inject(UserService), 'setUnHideRoom').mockReturnValue(of(null));
    // The trial's list names the id, though the page has no row for it. An id with a device record
    // holds the room; one without doesn't.
    TestBed.inject(EngmodeService).updateRooms({ [roomId]: { name: '2-Shed', devlists: [id()] } });
    await remove();
    expect(!!named('2-Shed')).toBe(stays);
  });

  it.each([
    ['adding', () => add('Barn')],
    ['deleting', remove],
  ])('tell when %s finds no road, or a silent gateway', async (_, attempt) => {
    const road = TestBed.inject(CmdService);
    // First no command can be sent, which is told at once.
    road.send = () => false;
    await attempt();
    expect(notice).toBe(2014);
    // Takes the first page away, so that the second attempt finds its own elements in the
    // document.
    fixture.destroy();
    // Now commands count as sent but no answer comes, so the notice still waits after the first
    // second.
    road.send = () => true;
    await attempt();
    expect(notice).toBe('waiting');
    await settle(20_000);
    // When the wait runs out the outcome is unknown: the page says so, and neither opens a room
    // nor goes back.
    expect([notice, went]).toEqual(['not_known', []]);
  });
});
