/*
 * Builds card lists from a simulated home and compares them as short texts of name and state. The
 * saved order and the favourites are plain variables behind spies, which a test fills before it
 * asks for a list. The last two tests look at identity instead of content: a report has to renew
 * single cards inside the same array, while a change in the home's make-up has to give a new
 * array.
 */
import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../test-home';
import type { DeviceRecord } from '../../service/model/device';
import type { FavouriteDevice } from '../../service/model/user-settings';
import { UserInfoService } from '../../service/user/user-info.service';
import { CardList, type LiveCard } from './card-list';

/**
 * Indexed by openStatus: 0 reads "off", 1 "on" and 2 "-".
 */
const STATES = ['off', 'on', '-'];

describe('the cards of the dashboard', () => {
  let test: TestHome;
  let list: CardList;
  let order: string[];
  let favourites: FavouriteDevice[];

  const shown = (cards: readonly LiveCard[]) =>
    cards.map((card) => card()).map(({ name, openStatus }) => `${name}: ${STATES[openStatus]}`);
  // Stored names have a prefix before the visible part, so only the end is compared.
  const room = (name: string) => test.home.getRooms().find((each) => each.name.endsWith(name))!;

  beforeEach(() => {
    // Comes before the home is opened, so that timers set from then on wait until a test moves the
    // clock.
    vi.useFakeTimers();
    test = new TestHome().open();
    [order, favourites] = [[], []];
    const userInfo = TestBed.inject(UserInfoService);
    // The spies read the variables at each call, so a test can assign a new array later. These are
    // no signals, though: a list that is already computed doesn't notice.
    vi.spyOn(userInfo, 'getDeviceOrder').mockImplementation(() => order);
    vi.spyOn(userInfo, 'getCommonDevice').mockImplementation(() => favourites);
    list = TestBed.inject(CardList);
  });

  /** A device that is newer than the app. */
  const addRobot = () => {
    // The cast lets in a type that the union doesn't have. The record has no name; "Robot" is
    // given where the device is placed in a room.
    test.home.addDevice({ id: 'robot', type: 'Robot' as DeviceRecord['type'] });
    test.sim.placeDevice(test.sim.rooms[0], 'robot', 'Robot', '');
    test.home.updateRoomsFromCloud(test.sim.homeId);
  };

  it.each([
    [
      'Dining room',
      [
        'Evening lights: off',
        'Dining room keys: -',
        'Table light: on',
        'Table light Dimmer Switch Scene Panel: -',
        'Blinds: -',
      ],
    ],
    [
      'Hallway',
      [
        'Hall panel: -',
        'Door keys: -',
        'Door contact: -',
        'Stair switch: -',
        'Siren: -',
        'Hall light: off',
        'Stair light: off',
      ],
    ],
    [
      'Children',
      [
        'Night light socket: on',
        'Roller blind: -',
        'Play light: off',
        'Star light: on',
        'Desk lamp: off',
        'Bed switch: -',
      ],
    ],
    [
      'Living room',
      [
        'Front door: -',
        'Air conditioner: on',
        'Curtains: -',
        'Motion sensor: -',
        'Ceiling light: on',
        'Reading lamp: off',
        'Television socket: on',
        'Hall switch: off',
      ],
    ],
  ])('show all of the %s, channels last', (name, expected) => {
    // Without a saved order all devices rank 100, so only the split counts: those whose first card
    // has a switchIndex go last, lights included, and the stable sort keeps the roster's order
    // within both groups.
    expect(shown(list.getEquipments(room(name)))).toEqual(expected);
  });

  it('stand in the user’s order, the channels of a device together', () => {
    // "gone" names no device, so it stays as an id that matches nothing and merely uses up rank 1.
    // The switch gets 0 and the detector 2; the rest share 100 and follow.
    order = ['Kitchen switch', 'gone', 'Sink leak detector'].map(
      (name) => test.sim.deviceNamed(name)?.id ?? name,
    );
    expect(shown(list.getEquipments(room('Kitchen')))).toEqual([
      'Kitchen light: on',
      'Worktop light: off',
      'Sink leak detector: -',
      'Kitchen air: -',
      'Smoke detector: -',
      'Gas detector: -',
      'Coffee machine: on',
    ]);
  });

  it('hold the remotes wherever their hub is', () => {
    // One id is enough: a remote is looked up by its irDeviceId in place of its own id.
    const devlists = [test.idOf('Media remote')];
    expect(list.getEquipments({ id: '-1', devlists })).toHaveLength(7);
  });

  it('show a device that the app doesn’t know as somebody else’s', () => {
    addRobot();
    expect(
      list.getEquipments({ id: '-1', devlists: ['robot'] }).map((card) => card()),
    ).toMatchObject([{ name: 'Robot', type: 'ThirdPartyDevice', openStatus: 2 }]);
  });

  // The columns are device, favourite channel, dashboard and own page. Channel 0 stands for the
  // whole device, so both kitchen lights show, while channel 2 picks just the second. Channel 1 of
  // the ceiling light, which isn't split, counts on the dashboard, where matching is loose, but
  // not on the page. An unknown type becomes ThirdPartyDevice on the dashboard and Switch_1gang on
  // the page, hence "-" and "off" for the robot.
  it.each<[string, number, string[], string[]]>([
    ['Kitchen switch', 2, ['Worktop light: off'], ['Worktop light: off']],
    [
      'Kitchen switch',
      0,
      ['Kitchen light: on', 'Worktop light: off'],
      ['Kitchen light: on', 'Worktop light: off'],
    ],
    ['Curtains', 0, ['Curtains: -'], ['Curtains: -']],
    ['Ceiling light', 1, ['Ceiling light: on'], []],
    ['Ceiling light', 0, ['Ceiling light: on'], ['Ceiling light: -']],
    ['Evening lights', 0, ['Evening lights: off'], ['Evening lights: -']],
    ['Bed switch', 1, ['Bed switch: -'], ['Bed switch: off']],
    [
      'Bedroom climate',
      0,
      ['Bedroom climate: off', 'Bedroom climate: on'],
      ['Bedroom climate: off', 'Bedroom climate: off'],
    ],
    ['Robot', 0, ['Robot: -'], ['Robot: off']],
  ])(
    'show the favourite %s, channel %s, on the dashboard and on its own page',
    (name, switchIndex, dashboard, page) => {
      addRobot();
      const { id } = test.home.getDevices().find((device) => device.name === name)!;
      favourites = [{ deviceId: id, switchIndex }];
      expect(shown(list.getCommonEquipments())).toEqual(dashboard);
      expect(shown(list.getFavouritesPage())).toEqual(page);
    },
  );

  it('are made anew only for the device that reports', () => {
    const devlists = test.home.getDevices().map(({ id }) => id);
    const all = computed(() => list.getEquipments({ id: '-1', devlists }));
    const cards = all();
    // A card signal gives the same object until it is worked out again, so comparing these objects
    // later shows which cards were remade.
    const before = cards.map((card) => card());
    test.sim.change(test.idOf('Kitchen switch'), { payload: { status: { 2: 1 } } });
    vi.advanceTimersByTime(100);

    expect(all()).toBe(cards);
    // The report concerns channel 2 only, yet the kitchen light is remade too, with the same text:
    // both cards are split from one device record.
    expect(shown(cards.filter((card, place) => card() !== before[place]))).toEqual([
      'Kitchen light: on',
      'Worktop light: on',
    ]);
  });

  it.each<[string, (id: string) => void]>([
    ['is gone', (id) => test.home.delDevice(id)],
    ['tells its model late', (id) => test.home.updateDevice({ modelId: '_TZ321A_itzfcbxx' }, id)],
  ])('are all built anew when a device %s', (_, change) => {
    const kitchen = computed(() => list.getEquipments(room('Kitchen')));
    const before = kitchen();
    change(test.idOf('Coffee machine'));
    expect(kitchen()).not.toBe(before);
    // The old list can still be read: when no part with the device's id and type is found, a card
    // falls back on the one it was built with.
    expect(shown(before)).toContain('Coffee machine: on');
  });
});
