/*
 * Follows links into the app and records where they lead, against a fake home and a fake
 * navigator. Links either go straight to `open`, or are left with the launch target by `ask` and
 * picked up by `follow`. Whatever the fakes are told to open lands in `opened`, which the
 * expectations compare.
 */
import { TestBed } from '@angular/core/testing';
import { parseLink } from '../../shell/parse-link';
import { Visit } from '../../utils/visit';
import { type AlertButton, CustomToastService } from '../custom-toast.service';
import { EngmodeService } from '../engmode.service';
import { EventBusService } from '../event/event-bus.service';
import { HomeService } from '../home.service';
import { HomeKnowledge } from '../home/home-knowledge';
import { LaunchTarget } from '../home/launch-target';
import { LinkedPanel } from './linked-panel';
import { NavigatorService } from './navigator.service';
import { WayOut } from './way-out';

const DEVICES = [
  { id: 'lock', type: 'Lock_K481' },
  { id: 'curtain', type: 'Curtain_1gang' },
  { id: 'panel', type: 'SwitchGateway' },
  { id: 'smoke', type: 'SmokeSensor' },
  { id: 'dimmer', type: 'Dimmer_Switch_1gang' },
  { id: 'breaker', type: 'MODBUS' },
  { id: 'lamps', type: 'group' },
  { id: 'powerline', type: 'PLC_CurtainMotor' },
];
/**
 * The link names its own origin, "elsewhere", yet the expected pages are given "welcome": what a
 * link says of its origin must not reach them.
 */
const link = (id: string, type: string, more = '') =>
  parseLink(`corvantsh://panel?route=${type}&deviceId=${id}&from=elsewhere${more}`);

/**
 * Pairs of path and `from`; the test with a mocked dialog also puts the dialog's words here.
 */
let opened: unknown[];
let next: string;

beforeEach(() => {
  opened = [];
  next = '/myHome';
  // `navigateRoot` passes no parameters to it, so a page opened that way is recorded with `from`
  // undefined.
  const open = (path: string, { from }: { from?: string } = {}) => opened.push([path, from]);
  const getDeviceById = (wanted: string) => DEVICES.find(({ id }) => id === wanted);
  TestBed.configureTestingModule({
    providers: [
      {
        provide: HomeService,
        useValue: {
          ...{ getDeviceById, getDevices: () => DEVICES, getHomeId: () => '' },
          // The empty id is the current home and "other" a second one of the user's; any other id,
          // such as "x", is a stranger's.
          isOwnHome: (homeId: string) => ['', 'other'].includes(homeId),
          wordsForMissing: () => 'device.not_in_home',
        },
      },
      {
        provide: NavigatorService,
        useValue: {
          here: new Visit(),
          getCurrentUrl: () => next,
          isActive: () => false,
          isChanging: () => false,
          leadsTo: (url: string) => url === next,
          navigateForward: open,
          // The address changes at once, so a later `getCurrentUrl` or `leadsTo` already sees the
          // new page. `navigateForward` leaves it as it was.
          navigateRoot: (url: string) => open((next = url)),
        },
      },
    ],
  });
});

// The home knows the device as a lock, so calling it a curtain must not get round the gate.
// Without a subscriber `open` returns false; with one it returns true and hands over the path in
// the event, and in neither case does it navigate.
it.each(['Lock', 'Curtain_1gang'])('opens a lock only through its gate, called %s', (type) => {
  const panel = TestBed.inject(LinkedPanel);
  expect(panel.open(link('lock', type))).toBe(false);

  const asked = vi.fn();
  TestBed.inject(EventBusService).subscribe('lock_panel_clicked', asked);
  expect(panel.open(link('lock', type))).toBe(true);
  const data = { deviceId: 'lock', from: 'welcome', path: '/device/lock' };
  expect(asked).toHaveBeenCalledExactlyOnceWith({
    from: 'link',
    data: expect.objectContaining(data),
  });
  expect(opened).toEqual([]);
});

// A wrong type in the link doesn't win: the smoke sensor called a light gets the detail page. The
// panel's channel is the exception, as there the link's type and `switchIndex` pick the switch
// page. Paths are compared with their leading slash.
it.each([
  ['curtain', 'Curtain_1gang', '', 'device/curtain'],
  ['curtain', 'Lock', '', '/device/curtain'],
  ['panel', 'Switch_1gang', '&switchIndex=2', 'device/switch-1gang'],
  ['smoke', 'Light_1gang', '', '/manage/equip/detail'],
])('opens what the home knows a device as: %s, called %s', (id, type, more, path) => {
  TestBed.inject(LinkedPanel).open(link(id, type, more));
  expect(opened).toEqual([[path, 'welcome']]);
});

// Here the link carries the type that the home has, looked up in the list, so only the choice of
// page is tested.
it.each([
  ['dimmer', 'device/light'],
  ['breaker', 'device/circuit-breaker'],
  ['lamps', 'device/light'],
  ['powerline', '/manage/equip/detail'],
])('opens for %s what its card does', (id, path) => {
  const launch = TestBed.inject(LaunchTarget);
  launch.dataExist = true;
  launch.ask(link(id, DEVICES.find((device) => device.id === id)!.type));
  TestBed.inject(LinkedPanel).follow();
  expect(opened).toEqual([[path, 'welcome']]);
});

// "new" isn't in the home at first, so `follow` has to wait for `ensure`. Only a home that was
// read can prove the device gone; after a failed read nothing is opened or said here.
it.each([
  ['opens a device that another phone has just added', true, true, [['device/curtain', 'welcome']]],
  ['says that a device is gone', true, false, ['device.not_in_home']],
  ['leaves it at the word that the home can’t be read', false, false, []],
])('%s', async (_, isRead, isThere, expected) => {
  const launch = TestBed.inject(LaunchTarget);
  launch.dataExist = true;
  launch.ask(link('new', 'Curtain_1gang'));
  vi.spyOn(TestBed.inject(HomeKnowledge), 'ensure').mockImplementation(async () => {
    if (isThere) DEVICES.push({ id: 'new', type: 'Curtain_1gang' });
    return isRead;
  });
  const say = (words: string) => opened.push(words);
  vi.spyOn(TestBed.inject(CustomToastService), 'showAlertDialog').mockImplementation(say);
  TestBed.inject(LinkedPanel).follow();
  // Let the mocked `ensure` resolve and the code that waits for it go on before the result is
  // compared.
  await Promise.resolve();
  await Promise.resolve();
  expect(opened).toEqual(expected);
  // The list is shared by all tests in this file, so the added device is taken off again.
  if (isThere) DEVICES.pop();
});

// The smoke sensor would open the detail page, so the single curtain entry shows that the second
// link replaced the first and that the second `follow` found nothing left to open.
it('opens the later of two links that come in the same instant, and nothing else', () => {
  const launch = TestBed.inject(LaunchTarget);
  launch.dataExist = true;
  for (const id of ['smoke', 'curtain']) launch.ask(link(id, 'Curtain_1gang'));
  const panel = TestBed.inject(LinkedPanel);
  panel.follow();
  panel.follow();
  expect(opened).toEqual([['device/curtain', 'welcome']]);
});

// The curtain is in the home and would otherwise open directly; in these modes the link goes to
// the welcome page first.
it.each(['setInEngmode', 'setIsTrial'] as const)('leaves the installer’s modes: %s', (begin) => {
  const launch = TestBed.inject(LaunchTarget);
  launch.dataExist = true;
  launch.ask(link('curtain', 'Curtain_1gang'));
  TestBed.inject(EngmodeService)[begin](true);
  TestBed.inject(LinkedPanel).follow();
  expect(opened).toEqual([['/welcome', undefined]]);
});

// Cancel gives up the changes and goes; confirm saves and stays. A "log" link skips the question
// only if its home is one of the user's: "other" is, "x" isn't.
it.each([
  ['asks, and goes', 'panel', 'other', 'alert.cancel', true],
  ['asks, and stays to save', 'panel', 'other', 'alert.confirm', false],
  ['asks nothing in an alarm', 'log', 'other', undefined, true],
  ['asks when the home is not his, whatever the link says', 'log', 'x', 'alert.confirm', false],
])('leads from unsaved work to another home: %s', (_, kind, homeId, answer, goes) => {
  const launch = TestBed.inject(LaunchTarget);
  launch.dataExist = true;
  launch.ask(parseLink(`corvantsh://${kind}?homeId=${homeId}&deviceId=curtain`));
  const save = vi.fn();
  TestBed.inject(WayOut).watch({ isChanged: () => true, save });
  // The dialog is never shown: its buttons are caught here, and the test presses one by its text.
  // With no question the list stays empty and no handler runs.
  let answers: AlertButton[] = [];
  TestBed.inject(CustomToastService).showAlertDialog = (__, ___, ...buttons) =>
    void (answers = buttons as AlertButton[]);
  TestBed.inject(LinkedPanel).follow();
  expect(answers.length).toBe(answer ? 2 : 0);
  answers.find(({ text }) => text === answer)?.handler?.();
  expect([opened.length, launch.fromQuickStart, save.mock.calls.length]).toEqual(
    goes ? [1, true, 0] : [0, false, 1],
  );
});

// The first link goes to the welcome page to change to "other". The second names no home and could
// open its curtain at once, but must wait there: `opened` gains no second entry, and the launch
// target now holds the second link.
it('leaves a link to the welcome page while another one changes the home', () => {
  const launch = TestBed.inject(LaunchTarget);
  launch.dataExist = true;
  const panel = TestBed.inject(LinkedPanel);
  for (const homeId of ['&homeId=other', '']) {
    launch.ask(link('curtain', 'Curtain_1gang', homeId));
    panel.follow();
  }
  expect(opened).toEqual([['/welcome', undefined]]);
  expect(launch.fromQSInfo).toMatchObject({ homeId: '', deviceId: 'curtain' });
});
