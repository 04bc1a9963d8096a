/*
 * Drives the dashboard class without its template: tests read its signals and call its methods
 * directly. The room chosen last is kept in the home service, not in the component, so a second
 * opening within a test continues from the first. Saving goes through the simulated cloud, whose
 * answer a test can replace, and needs the fake timers to run on.
 */
import { ElementRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { TestHome } from '../../../../test-home';
import { GlobalService } from '../../../service/helper/global.service';
import { MessageService } from '../../../service/helper/message.service';
import { HOME_MODEL } from '../../../service/home/home-model.token';
import type { HomeSettings } from '../../../service/model/user-settings';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import { DashboardComponent } from './dashboard.component';

describe('the dashboard', () => {
  let test: TestHome;
  let twoPanes: boolean;

  const open = (settings: HomeSettings = {}) => {
    // The settings go in first, because ngOnInit reads the default room only once.
    TestBed.inject(UserInfoService).setUserSetting({ [test.sim.homeId]: settings });
    const dashboard = TestBed.runInInjectionContext(() => new DashboardComponent());
    dashboard.ngOnInit();
    return dashboard;
  };
  const idOf = (room: string) => test.home.getRooms().find(({ name }) => name.endsWith(room))!.id;
  // Cuts off the two characters before the visible name, such as the "7-" of "All Devices".
  const nameOf = (dashboard: DashboardComponent) => dashboard.current().name.slice(2);
  const names = (dashboard: DashboardComponent) =>
    dashboard.equipments().map((card) => card().name);
  const turnRound = (dashboard: DashboardComponent) => {
    dashboard.onSort();
    // toReversed makes a copy, so the computed list itself keeps its order.
    dashboard.moved.set(dashboard.equipments().toReversed());
  };
  const report = (device: string) => {
    test.sim.change(test.idOf(device), { payload: { status: { 1: 0 } } });
    vi.advanceTimersByTime(100);
  };

  beforeEach(() => {
    vi.useFakeTimers();
    twoPanes = false;
    // Answers with the value that twoPanes has at the time of the call. No change event is ever
    // sent from here, so a test that turns the phone dispatches a resize itself.
    vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: twoPanes }));
    // Built without a view, the dashboard has no host element, so an ElementRef must be provided.
    // This has to precede the opening of the home, as TestBed takes no providers once something
    // was injected.
    TestBed.configureTestingModule({
      providers: [
        { provide: NavigatorService, useValue: { getCurrentUrl: () => '/myHome' } },
        { provide: ElementRef, useValue: new ElementRef(document.body) },
      ],
    });
    test = new TestHome().open();
    TestBed.inject(GlobalService).setNetworkAvailable(true);
  });

  it('opens with the first room, then where the user was last', () => {
    expect(nameOf(open())).toBe('Living room');
    test.home.currentRoomId = idOf('Kitchen');
    expect(nameOf(open())).toBe('Kitchen');
  });

  it('opens with the favourites if the user wants it, unless they have a page beside it', () => {
    expect(open({ defaultRoomId: 'common_device' }).current().id).toBe('-2');
    // The first opening left "-2" as the current room. With two panes no slide has that id, so the
    // first room is taken.
    twoPanes = true;
    expect(nameOf(open({ defaultRoomId: 'common_device' }))).toBe('Living room');
  });

  it('opens with the overview if the user wants it, until a room is chosen', () => {
    expect(open({ defaultRoomId: 'dashboard' }).isOverview()).toBe(true);
    // The first opening has selected a room by now, and a chosen room keeps the overview shut.
    expect(open({ defaultRoomId: 'dashboard' }).isOverview()).toBe(false);
  });

  it.each([
    ['goes to the user’s first room', undefined, 'Kitchen'],
    ['stays where the user has gone', 0, 'All Devices'],
  ])('%s when the rooms come late', (_, tapped, shown) => {
    const defaultRoomId = idOf('Kitchen');
    test.sim.rooms[0].deviceIds.pop();
    const model = TestBed.inject(HOME_MODEL);
    model.rooms = [];
    model.toldRooms.forget();
    // With no rooms yet, ngOnInit selects nothing. The current room stays undefined, so the first
    // room can still take over when the rooms arrive.
    const dashboard = open({ defaultRoomId });
    expect(nameOf(dashboard)).toBe('All Devices');
    // Place 0 is a real choice, so the check is for undefined and not for a falsy value.
    if (tapped !== undefined) dashboard.onSelectRoom(dashboard.rooms()[tapped]);
    test.home.updateRoomsFromCloud(test.sim.homeId);
    expect(nameOf(dashboard)).toBe(shown);
  });

  it('goes on to the first room when the one it shows is hidden', async () => {
    test.home.currentRoomId = idOf('Kitchen');
    const dashboard = open();
    dashboard.hiddenRoom();
    // The room drops out of the slides only when the setting has been saved, which takes timers
    // and promises.
    await vi.runAllTimersAsync();
    expect(nameOf(dashboard)).toBe('Living room');
  });

  it('saves the order of the cards, device by device', async () => {
    const saved = vi.fn(() => test.reply(() => undefined));
    test.cloud['setRawDataService'] = saved;
    const dashboard = open();
    turnRound(dashboard);
    const order = dashboard.equipments().map(({ deviceId }) => deviceId);
    dashboard.onConfirmSort();
    await vi.runAllTimersAsync();
    expect(saved).toHaveBeenCalledWith({
      info: { [test.sim.homeId]: { deviceOrder: { [idOf('Living room')]: order } } },
    });
    // The moves are dropped once the saving ends, so this order comes from the list built anew
    // with the saved setting.
    expect(dashboard.equipments().map(({ deviceId }) => deviceId)).toEqual(order);
  });

  // Sorting is tied to a text of the room's id and the sorted card keys. Neither a report nor
  // loading the same home again changes that text, so the moves stay, while each moved card still
  // shows its new state.
  it('goes on sorting while devices report and the home is loaded anew', () => {
    const dashboard = open();
    turnRound(dashboard);
    const moved = names(dashboard);
    test.open();
    report('Ceiling light');
    const light = dashboard.equipments()[moved.indexOf('Ceiling light')];
    expect([dashboard.isSorting(), names(dashboard), light().openStatus]).toEqual([true, moved, 0]);
  });

  it('goes on sorting the favourites when the phone is turned, and then leaves them', () => {
    const dashboard = open({ defaultRoomId: 'common_device' });
    turnRound(dashboard);
    const moved = names(dashboard);
    twoPanes = true;
    dispatchEvent(new Event('resize'));
    expect([dashboard.isSorting(), names(dashboard)]).toEqual([true, moved]);
    dashboard.onCancelSort();
    // While favourites are sorted, the new screen layout is held back. Cancelling lets the effect
    // take it up, but without rendering it runs only on a tick.
    TestBed.tick();
    expect(nameOf(dashboard)).toBe('Living room');
  });

  // The third column names the device that is missing afterwards. Its deletion changes the card
  // keys, which resets both the sorting and the moves; a failed save drops the moves when the
  // request ends.
  it.each<[string, (dashboard: DashboardComponent) => void, string?]>([
    ['the user cancels', (dashboard) => dashboard.onCancelSort()],
    ['they can not be saved', (dashboard) => dashboard.onConfirmSort()],
    ['a device leaves the room', () => test.home.delDevice(test.idOf('Curtains')), 'Curtains'],
  ])('forgets the moves when %s', async (_, end, gone) => {
    test.cloud['setRawDataService'] = () => of(null);
    const dashboard = open();
    const before = names(dashboard).filter((name) => name !== gone);
    turnRound(dashboard);
    end(dashboard);
    await vi.runAllTimersAsync();
    expect([dashboard.isSorting(), names(dashboard)]).toEqual([false, before]);
  });

  it('shows the room that was chosen in the overview', () => {
    const dashboard = open();
    dashboard.onViewRoom();
    test.home.currentRoomId = idOf('Bathroom');
    const messages = TestBed.inject(MessageService);
    // The message only closes the overview; which room shows follows from currentRoomId, set just
    // before.
    messages.sendMessage({ source: 'app', action: 'view_room' });
    expect([nameOf(dashboard), dashboard.isOverview()]).toEqual(['Bathroom', false]);
  });
});
