/*
 * Plays notices to `PushMessages` through a simulated phone and compares what the app did, in
 * words and in order. `setUp` replaces the services around it with stubs that write into `done`,
 * and catches the receivers that the phone is given. `arrives` then hands a notice to one of them
 * and lets the fake clock run. The state is shared by all tests and made anew by `setUp`, which
 * therefore comes first in each; a test bends the stubs only after it.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AlertController } from '@ionic/angular/alert-controller';
import { simulatedPhone } from '../platform/simulated/phone';
import { EventBusService } from '../service/event/event-bus.service';
import { UIDataService } from '../service/helper/ui-data.service';
import { HomeService } from '../service/home.service';
import { HomeKnowledge } from '../service/home/home-knowledge';
import { HomeList } from '../service/home/home-list';
import { LaunchTarget } from '../service/home/launch-target';
import { UnlockRequests } from '../service/lock/unlock-requests';
import { NavigatorService } from '../service/navigator/navigator.service';
import { WayOut } from '../service/navigator/way-out';
import { UserService } from '../service/user.service';
import { Visit } from '../utils/visit';
import { PushMessages } from './push-messages';

/** What the app did, in words. */
let done: string[];
/** The home is there. */
const isLoaded = signal(true);
/** The user hasn't lost it. */
let isOwn: boolean;
/**
 * One phone for the whole file: `setUp` gives it a kind, and `afterEach` makes it `web` again.
 */
const phone = simulatedPhone();
/**
 * By the name of the event. The parameter is `never` so that a receiver of whatever type fits,
 * which is why `arrives` has to cast its notice.
 */
let receivers: Record<string, (notice: never) => void>;

function setUp(kind: 'android' | 'ios') {
  phone.kind = kind;
  receivers = {};
  // Keeps the receiver instead of listening. The function returned stands for the way to stop
  // listening, and does nothing.
  vi.spyOn(phone, 'on').mockImplementation((event, receiver) => {
    receivers[event] = receiver;
    return () => undefined;
  });
  done = [];
  isLoaded.set(true);
  isOwn = true;
  // Makes a stub that notes its call: `open('root')('/welcome')` writes "root /welcome {}", as
  // missing parameters count as an empty object.
  const open = (how: string) => (path: string, params?: object) =>
    done.push(`${how} ${path} ${JSON.stringify(params ?? {})}`);
  const alert = {
    present: async () => undefined,
    // Never resolves, so an alert stays open to the end of its test and `PushMessages` shows no
    // second one.
    onDidDismiss: () => new Promise(() => undefined),
  };
  TestBed.configureTestingModule({
    providers: [
      {
        provide: AlertController,
        useValue: {
          create: async ({ header, subHeader = '', message }: Record<string, string>) => {
            // An alert without a subheader leaves nothing between the colon and the space, as in
            // "alert Low: Lamp"; with one it reads "alert Low:Cabin Lamp".
            done.push(`alert ${header}:${subHeader} ${message}`);
            return alert;
          },
        },
      },
      {
        provide: HomeService,
        useValue: {
          getHomeId: () => 'h1',
          // Read at each call, so a test can take the home away halfway.
          isOwnHome: () => isOwn,
          getHomeListFromStorage: () => [
            { homeId: 'h1', homeName: 'Home' },
            { homeId: 'h2', homeName: 'Cabin' },
          ],
          // Notices name a lock by `iotId`, while pages and events use `id`: a notice for "iot"
          // has to end at "lock". Before the home has loaded there is no device at all.
          getDevices: () =>
            isLoaded()
              ? [
                  { id: 'lock', iotId: 'iot' },
                  { id: 'gate', iotId: 'iot2' },
                ]
              : [],
          getDeviceById: (id: string) => ({ id, type: 'Lock_K481' }),
        },
      },
      { provide: HomeKnowledge, useValue: { isGone: isLoaded } },
      {
        provide: NavigatorService,
        useValue: {
          navigateRoot: open('root'),
          navigateForward: open('forward'),
          getCurrentUrl: () => '/myHome',
          isActive: () => false,
          isChanging: () => false,
          leadsTo: () => false,
          // With the lock's page never in front, a notice has to open it rather than find it
          // there.
          isShown: () => false,
          here: new Visit(),
        },
      },
      {
        provide: UserService,
        useValue: {
          // Without a token every notice would be dropped before it is read.
          getAccessToken: () => 'token',
          initXGPush: async () => undefined,
          setUserLanguage: async () => undefined,
          loginOut: () => done.push('sign out'),
        },
      },
    ],
  });
  TestBed.inject(LaunchTarget).dataExist = true;
  TestBed.inject(EventBusService).subscribe('lock_panel_clicked', ({ data }) =>
    done.push(`${data['path']} ${data['deviceId']}`),
  );
  // Comes last, since it leads to the receivers being registered, and the spy and the stubs must
  // be there by then.
  TestBed.inject(PushMessages).init();
}

const arrives = async (event: 'push' | 'openPush', notice: object) => {
  // The phone's side is loaded with its first use.
  await vi.waitFor(() => expect(receivers[event]).toBeDefined());
  receivers[event](notice as never);
  // As long as the longer of the two waits for the lock platform, so both a lock's panel and its
  // live view have had their turn when this returns.
  await vi.advanceTimersByTimeAsync(3000);
};

describe('a notification', () => {
  beforeEach(() => {
    // The waits at a lock are real timers of one, three and sixty seconds.
    vi.useFakeTimers();
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
  });
  afterEach(() => {
    vi.useRealTimers();
    phone.kind = 'web';
  });

  it.each<[string, 'push' | 'openPush', Record<string, string>, string[]]>([
    ['signs out', 'push', { action_type: 'logout' }, ['sign out']],
    ['starts the app anew', 'push', { action_type: 'exit' }, ['root /welcome {}']],
    [
      'of another home’s gateway says nothing',
      'push',
      { action_type: 'unbindGateway', home: 'h2' },
      [],
    ],
    ['of a lock opens nothing by itself', 'push', { action_type: 'lock_event', home: 'h1' }, []],
    [
      'of a lock opens its history',
      'openPush',
      { action_type: 'lock_event', home: 'h1', deviceId: 'd1' },
      ['/device/lock-event-history d1'],
    ],
    [
      'of another home’s lock opens that home first',
      'openPush',
      { action_type: 'lock_event', home: 'h2', deviceId: 'd1' },
      ['root /welcome {"homeId":"h2"}'],
    ],
    [
      'of an overloaded socket opens its history',
      'openPush',
      { action_type: 'sps_overload', home: 'h1', spsId: 's1' },
      ['forward /device/sps-overload-history {"id":"s1"}'],
    ],
    ['of no socket does nothing', 'openPush', { action_type: 'sps_overload', home: 'h1' }, []],
    [
      'of the lock platform opens the lock after a while',
      'push',
      { categoryCode: 'jtmspro', devId: 'iot' },
      ['/device/lock lock'],
    ],
    ['of an unknown lock opens nothing', 'push', { categoryCode: 'jtmspro', devId: 'other' }, []],
  ])('%s', async (_, event, customContent, expected) => {
    // On Android the fields stand in `customContent` itself, without the JSON text that an iPhone
    // gets.
    setUp('android');
    await arrives(event, { customContent });
    expect(done).toEqual(expected);
  });

  it.each([
    ['push', []],
    ['openPush', ['root /welcome {"homeId":"h1"}']],
  ] as const)(
    'of a lock at home, by %s, while an installer works elsewhere',
    async (event, led) => {
      setUp('android');
      // Makes `openLockPanel` ask whether the user tapped. A mere arrival then does nothing, while
      // a tap goes on with the open home's id, h1.
      vi.spyOn(TestBed.inject(UIDataService), 'isNormalMode').mockReturnValue(false);
      await arrives(event, { customContent: { categoryCode: 'jtmspro', devId: 'iot' } });
      expect(done).toEqual(led);
    },
  );

  it.each([
    ['iot', [['lock']]],
    ['of a home that he has left', []],
  ])('of a ring at "%s" shows the door once the home has told of it', async (devId, doors) => {
    setUp('android');
    const rung = vi.fn();
    TestBed.inject(EventBusService).subscribe('lock_panel_clicked', ({ data }) =>
      rung(data['deviceId']),
    );
    // Without devices, and with `isGone` false, nothing is known of the lock yet, so the ring has
    // to wait.
    isLoaded.set(false);
    await arrives('openPush', { customContent: { categoryCode: 'videolock', devId } });
    expect(rung).not.toHaveBeenCalled();
    isLoaded.set(true);
    // Some four seconds after the ring, far from the minute after which waiting ends: it is the
    // loaded home that decides. An id that it doesn't hold counts as gone, and no door is shown.
    await vi.advanceTimersByTimeAsync(1000);
    expect(rung.mock.calls).toEqual(doors);
  });

  it('of a lost home ends the right to its doors before the user has saved his work', async () => {
    setUp('android');
    // Unsaved work: the way to the welcome page first leads through a question, which nobody
    // answers here.
    TestBed.inject(WayOut).watch({ isChanged: () => true, save: vi.fn() });
    // Stands for the cloud's answer that the home is lost.
    vi.spyOn(TestBed.inject(HomeList), 'askWhetherLeft').mockImplementation(() => (isOwn = false));
    await arrives('push', { customContent: { action_type: 'exit' } });
    expect(isOwn).toBe(false);
    // The lock is still among the devices, so only the check of `isOwnHome` keeps its panel shut.
    await arrives('push', { customContent: { categoryCode: 'jtmspro', devId: 'iot' } });
    expect(done).toEqual([expect.stringContaining('alert Do you need to save')]);
  });

  it('of a second lock waits until the visitor at the first has his answer', async () => {
    setUp('android');
    // True for the gate alone, so the app seems to lead to the first lock's page and not to the
    // second's.
    TestBed.inject(NavigatorService).leadsTo = (_, param) => param?.['deviceId'] === 'gate';
    // "iot2" is the gate. Its thirty seconds outlast the three that `arrives` takes, so the
    // request is still open when the other lock's notice has waited.
    TestBed.inject(EventBusService).publish('remote_unlock_event', { iotId: 'iot2', seconds: 30 });
    await arrives('push', { customContent: { categoryCode: 'jtmspro', devId: 'iot' } });
    expect(done).toEqual([]);
    TestBed.inject(UnlockRequests).end('iot2');
    await vi.advanceTimersByTimeAsync(1000);
    expect(done).toEqual(['/device/lock lock']);
  });

  it.each([
    ['h1', 'alert Low: Lamp battery is low, please replace it in time。'],
    ['h2', 'alert Low:Cabin Lamp battery is low, please replace it in time。'],
  ])('names the home of a low battery unless that is open: %s', async (home, expected) => {
    // h1 is the open home, so its name is left out; h2 is looked up in the list and found as
    // "Cabin".
    setUp('android');
    const customContent = { action_type: 'lowBattery', home };
    await arrives('push', { customContent, title: 'Low', content: 'Lamp' });
    expect(done).toEqual([expected]);
  });

  it('tells of one low battery at a time', async () => {
    setUp('ios');
    // An iPhone gets the fields as JSON text. No home is named here, so none is found in the list
    // and the subheader stays empty.
    const customContent = { custom: JSON.stringify({ action_type: 'lowBattery' }) };
    await arrives('push', { customContent });
    // The first alert is still open, so this one is dropped, not kept for later.
    await arrives('push', { customContent, title: 'Another' });
    expect(done).toEqual(['alert Low Battery: Device battery is low, please replace it in time。']);
  });

  it('without the app’s own fields is none of its business', async () => {
    setUp('ios');
    // Broken JSON counts as no content.
    await arrives('openPush', { customContent: { custom: '{' } });
    // This text would parse and start the app anew, but the silent kind is turned away before its
    // content is read.
    await arrives('openPush', {
      actionType: 2,
      customContent: { custom: '{"action_type":"exit"}' },
    });
    expect(done).toEqual([]);
  });
});
