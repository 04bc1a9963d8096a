/*
 * Checks what `UIDataService` answers in a simulated home and in the modes of an installer. A
 * fresh `TestHome` is opened before each test, under fake timers so that a test can move the
 * clock. Tests of the home look up ids by name and change `test.sim` where they need another
 * state, which shows up only after the next load. Tests of an installer fill `EngmodeService`
 * instead, and its two flags decide which source the service reads.
 */
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../test-home';
import { EngmodeService } from '../engmode.service';
import { IntelligentService } from '../intelligent.service';
import { NavigatorService } from '../navigator/navigator.service';
import { UIDataService } from './ui-data.service';

describe('the data of the mode that the app is in', () => {
  let test: TestHome;
  let data: UIDataService;
  let engmode: EngmodeService;
  // The tests read the lists right after this call without awaiting anything, and call it again
  // after a change to `test.sim`.
  const loadScenes = () =>
    TestBed.inject(IntelligentService).getSceneListFromCloud(test.sim.homeId);
  const names = (list: readonly { name?: string }[]) => list.map(({ name }) => name);

  beforeEach(() => {
    vi.useFakeTimers();
    test = new TestHome().open();
    data = TestBed.inject(UIDataService);
    engmode = TestBed.inject(EngmodeService);
  });

  describe('for an installer', () => {
    beforeEach(() => {
      // Reported and planned data are both filled in, with different names, so that each answer
      // below shows which of the two sources it came from.
      engmode.setInEngmode();
      engmode.updateDevices({ real: { type: 'PIRSensor', name: 'Found' } });
      engmode.updateRooms({ 1: { name: '3-Attic', devlists: ['real'] }, 2: { name: '3-Bath' } });
      const type = 'Switch_1gang';
      engmode.toInstallDevices = [
        { id: '7', type, realType: type, name: 'Planned', iconDevice: [] },
      ];
      engmode.toInstallRooms = [{ id: 'p', name: 'Hall', fullName: '2-Hall', devlists: ['7'] }];
    });

    // The columns after the title are the two flags, then the expected devices, rooms and first
    // floor. With both flags on the trial's data wins, because the service asks `getIsTrial`
    // first.
    it.each([
      ['builds a template', true, false, ['Planned'], ['2-Hall'], { name: '1F', room: 'Hall' }],
      [
        'tries out a home',
        false,
        true,
        ['Found'],
        ['3-Attic', '3-Bath'],
        { name: '2F', room: 'Attic' },
      ],
      ['does both', true, true, ['Found'], ['3-Attic', '3-Bath'], { name: '2F', room: 'Attic' }],
    ])('who %s', (_, inEngmode, isTrial, devices, rooms, floor) => {
      // `beforeEach` has switched engineering mode on, so only the row without it has to undo
      // that. What was reported stays readable for the trial afterwards.
      if (!inEngmode) engmode.clearInEngmode();
      engmode.setIsTrial(isTrial);

      expect([data.isNormalMode(), data.keeper()]).toEqual([
        false,
        isTrial ? 'gateway' : 'template',
      ]);
      expect(names(data.getDevices())).toEqual(devices);
      expect(names(data.getRooms())).toEqual(rooms);
      const [first] = data.getConstructedRooms();
      // The number in a stored room name is one above its floor's label: `3-Attic` is the room
      // Attic on 2F, and `2-Hall` is Hall on 1F.
      expect([first.name, first.rooms[0].name]).toEqual([floor.name, floor.room]);
      expect(data.getRoomNameById(data.getRooms()[0].id)).toEqual({
        floorName: floor.name,
        roomName: floor.room,
      });
      // Single devices are looked up among the reports even while a template is built. The planned
      // device `7` therefore has no record here, though `getDevices` lists it in the first row.
      expect(data.getDeviceById('real')?.name).toBe('Found');
      expect(data.getDeviceById('7')).toBeUndefined();
      expect(data.getSubGateway()).toBeUndefined();
    });

    // With both flags off the service reads the home again, and the installer's reported device
    // can no longer be found by its id.
    it('who has left again, is the home’s', () => {
      engmode.clearInEngmode();
      expect(data.getDevices()).toEqual(test.home.getDevices());
      expect(data.getDeviceById('real')).toBeUndefined();
      expect(data.getSubGateway()).toBe(test.home.getSubGateway());
    });
  });

  it.each([
    ['Kitchen switch', '1F', 'Kitchen'],
    ['Television', '3F', 'Home cinema'],
    ['nothing of the home', '', ''],
  ])('finds the room of %s', (name, floorName, roomName) => {
    // The last row matches no device, so it asks for an id that is in no room and must get two
    // empty texts, not undefined.
    const id = data.getDevices().find((device) => device.name === name)?.id ?? 'gone';
    expect(data.getDeviceRoomName(id)).toEqual({ floorName, roomName });
  });

  // A floor number without a label of its own stays as it is. The empty name must come back empty,
  // not as a lone dash.
  it.each([
    ['2-Kitchen', '1F-Kitchen'],
    ['9-Den', '9-Den'],
    ['', ''],
  ])('says %s as %s', (name, expected) => expect(data.getNameWithFloor(name)).toBe(expected));

  // The optional pair names the device and channel being renamed. `Worktop light` is channel 2 of
  // the kitchen switch, so it is free for channel 2 itself but taken for channel 1.
  it.each<[string, string, string, [device?: string, channel?: number], boolean]>([
    ['a free name', 'Dishwasher', 'Kitchen', [], false],
    ['a device', 'Smoke detector', 'Kitchen', [], true],
    ['a device of another room', 'Smoke detector', 'Bedroom', [], false],
    ['a channel', 'Worktop light', 'Kitchen', [], true],
    ['the channel itself', 'Worktop light', 'Kitchen', ['Kitchen switch', 2], false],
    ['its other channel', 'Worktop light', 'Kitchen', ['Kitchen switch', 1], true],
    ['a touch panel’s light', 'Stair light', 'Hallway', [], true],
    ['a part of a thermostat', 'Bedroom fresh air', 'Bedroom', [], true],
    ['a remote', 'Projector', 'Home cinema', [], true],
    ['no name', '', 'Kitchen', [], false],
  ])('tells whether a name is taken: %s', (_, name, roomName, [device, channel], expected) => {
    // Stored room names begin with their floor number, as in `2-Kitchen`, so only the end is
    // compared.
    const room = data.getRooms().find((each) => each.name.endsWith(roomName))!;
    const deviceId = device && test.idOf(device);
    expect(data.duplicateDeviceName(name, room.id, deviceId, channel)).toBe(expected);
  });

  it('judges a device by the names on the screen while it is edited', () => {
    const kitchen = data.getDeviceRoomId(test.idOf('Kitchen switch'))!;
    // Channel 1 is being named, and the screen shows channel 2 as `Sink light`. That name counts
    // as taken, while channel 2's saved name, `Worktop light`, is free again.
    const isTaken = (name: string) =>
      data.duplicateDeviceName(name, kitchen, test.idOf('Kitchen switch'), 1, [
        { name },
        { name: 'Sink light' },
      ]);
    expect(isTaken('Sink light')).toBe(true);
    expect(isTaken('Worktop light')).toBe(false);
  });

  it('names the devices of a list after their channels and parts', () => {
    const list = ['Kitchen switch', 'Bedroom climate', 'Smoke detector'].map((name) =>
      test.device(name)!,
    );
    // The method returns nothing: it puts the renamed records into the list it is given, so the
    // same list is checked afterwards.
    data.updateEquipmentsName(list);

    expect(names(list)).toEqual([
      'Kitchen light Worktop light',
      'Bedroom air Bedroom fresh air',
      'Smoke detector',
    ]);
  });

  it.each([
    ['Stair switch', 0, { name: 'Wall lights', icon: 'wall-lamp', roomName: '3F·Home cinema' }],
    ['Garage switch', 1, undefined],
  ])('knows what the keys of %s switch', (name, key, expected) => {
    // Keys count from 0 but the payload from 1, so key 0 finds its binding under `payload[1]`. The
    // `switchIndex` expected below is the channel of the target, not the key.
    const { payload } = test.device(name)!;
    const bound = payload?.[key + 1]?.bindDstAddr ?? '';
    const found = data.getAuxSwithDeviceInfo(payload, String(bound), key);
    if (expected) expect(found).toMatchObject({ ...expected, switchIndex: 1 });
    else expect(found).toBeUndefined();
  });

  it('tells the lights of a touch panel from the panel itself', () => {
    expect(data.getBleDeviceInfo(test.idOf('Hall panel'), 1)?.name).toBe('Hall light');
  });

  it('knows which scene a key runs', () => {
    loadScenes();
    const [scene] = data.getScenes();
    // The id is passed as text and comes back as a number, since both sides are converted before
    // they are compared.
    expect(data.getAuxSceneDeviceInfo(`${scene.reportId}`)).toEqual({
      id: scene.reportId,
      name: 'Back',
      icon: 'at-home',
      type: 'scene',
    });
    // Zero means a free key. 99 is in no list, and as the scenes have just been loaded it counts
    // as gone.
    expect(data.getAuxSceneDeviceInfo(0)).toBeUndefined();
    expect(data.getAuxSceneDeviceInfo(99)).toBeUndefined();
    // An hour later the loaded lists no longer prove that an unknown id is gone. The service then
    // answers with a general name, `Scene` or `Device`, instead of undefined.
    vi.setSystemTime(Date.now() + 3_600_000);
    expect(data.getAuxSceneDeviceInfo(98)).toMatchObject({ id: 98, name: 'Scene' });
    expect(data.getBleDeviceInfo('new', 1)).toMatchObject({ id: 'new', name: 'Device' });
  });

  it('lists what a device takes part in', () => {
    const id = test.idOf('Bedside lamp');
    loadScenes();
    expect(names(data.getDeviceScenes(id))).toEqual(['Good night', 'Nobody in bed']);

    // A disabled automation drops out of `getDeviceScenes` but stays in `getDeviceSettings`, which
    // has to list whatever would change if the device were gone.
    test.sim.scenes.find(({ sceneName }) => sceneName === 'Nobody in bed')!.enable = 0;
    loadScenes();
    expect(names(data.getDeviceScenes(id))).toEqual(['Good night']);
    expect(names(data.getDeviceSettings(id))).toEqual(['Good night', 'Nobody in bed']);
  });

  it('finds what the gateway itself keeps for a device, and for the alarm', () => {
    // A timer is found only if one of its actions matches both the id and the type of the device.
    const timers = data.getDeviceTimerList(test.idOf('Air conditioner'), 'VeltaAirCondition');
    expect(timers.map(({ id }) => id)).toEqual(['1']);
    expect(data.getDeviceTimerList(test.idOf('Kitchen switch'), 'Switch_2gang')).toEqual([]);
    expect(names(data.getDeviceSettings(test.idOf('Bathroom switch')))).toEqual([
      'Air with the mirror',
    ]);
    expect(data.getSecurityAutomation()?.id).toBe('999');
  });

  it('passes over what is odd in the reports that an installer gets', () => {
    engmode.setInEngmode();
    engmode.setIsTrial(true);
    engmode.updateDevices({ 1: { type: 'Switch_1gang', payload: { status: { 1: 1 } } } });
    // The second report has a number as type and null as status. Neither may overwrite the good
    // values of device 1, and device 2, which never had a usable type, must not appear at all.
    engmode.updateDevices({ 1: { type: 7, payload: { status: null } }, 2: { type: {} } });
    expect(data.getDevices()).toMatchObject([
      { id: '1', type: 'Switch_1gang', payload: { status: { 1: 1 } } },
    ]);
  });

  it('counts as bound to a gateway what takes a place there', () => {
    engmode.setInEngmode();
    // Without the trial flag `getDevices` would list the template's devices, not the reported
    // ones.
    engmode.setIsTrial(true);
    const bound = { type: 'Switch_1gang', name: 'Lamp', gatewayId: 'hub' };
    engmode.updateDevices({
      1: bound,
      2: { ...bound, gatewayId: 'other' },
      3: { ...bound, name: '' },
      4: { ...bound, type: 'SubGateway_COO' },
      5: { ...bound, type: 'VeltaSwitch_2gang', payload: { mainParams: '[]' } },
      6: { ...bound, type: 'VeltaSwitch_2gang' },
    });
    // Left out are 2 on another gateway, 3 without a name, 4 as a sub-gateway and 5 as a panel's
    // own light. For 5 the text `[]` is enough, since any non-empty text counts as `mainParams`; 6
    // has none and takes a place.
    expect(data.getGatewayEquipments({ id: 'hub' }).map(({ id }) => id)).toEqual(['1', '6']);
  });

  it.each([
    ['Good night', 'another', true],
    ['Nobody in bed', 'another', true],
    ['Nobody in bed', 'its own', false],
    ['Breakfast', 'another', false],
  ])('lets scenes and automations share no name: %s for %s', (name, owner, expected) => {
    loadScenes();
    const own = data.getAutomations().find((automation) => automation.name === name);
    // An undefined id stands for a new entry and excludes nothing. With its own id an automation
    // doesn't collide with itself.
    const id = owner === 'its own' ? own?.id : undefined;
    expect(!!data.checkDuplicateScenesName(name, id)).toBe(expected);
  });

  it.each([
    ['/myHome/curtain;id=1', true, true],
    ['/myHome', false, false],
    ['/manage/room', true, false],
  ])('at %s with two panes %s, has pages beside the home page: %s', (url, matches, isBeside) => {
    // The answer depends on screen width and address together: `/manage/room` gets no second pane
    // even where the media query matches.
    vi.stubGlobal('matchMedia', () => ({ matches }));
    vi.spyOn(TestBed.inject(NavigatorService), 'getCurrentUrl').mockReturnValue(url);
    expect(data.isSideModePage()).toBe(isBeside);
  });
});
