/*
 * Opens remote panels on a simulated home, taps their buttons by label and compares the keys that
 * the appliance has seen. The timers are fake, so delayed work runs only when a test lets time
 * pass. The home and the library switch are set anew before each test, and tests replace single
 * service methods to bring about a failure or an answer. The last group follows the learning of a
 * key, up to the scenes that send it.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { APPLIANCES, codeSet, keyIn } from '../../../../../simulator/infrared/catalogue';
import { createPage } from '../../../../test-page';
import { TestPanels } from '../../../../test-panels';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { EventBusService } from '../../../service/event/event-bus.service';
import { InfraredService } from '../../../service/infrared.service';
import { getPayload, irCodeSet } from '../../../service/infrared/key-payload';
import { IntelligentService } from '../../../service/intelligent.service';
import { NavigatorService, type PageParams } from '../../../service/navigator/navigator.service';
import { InfraredLearnComponent } from '../../device/infrared/infrared-learn/infrared-learn.component';
import type { VisitedPage } from '../../share/visited-page';
import { AirConditionerInfraredComponent } from '../air-conditioner-infrared/air-conditioner-infrared.component';
import { MideaFanComponent } from '../midea-fan/midea-fan.component';
import { NetworkSetboxComponent } from '../network-setbox/network-setbox.component';
import { SetboxComponent } from '../setbox/setbox.component';
import { TelevisionComponent } from '../television/television.component';

type Kind = keyof typeof APPLIANCES;

let test: TestPanels;
/**
 * Read at each request for codes, so a test can open a panel without them and let them come later.
 */
let hasLibrary: boolean;

/**
 * Even 0 milliseconds are of use: timers that are due run, and waiting promises get their turn.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
/** The keys that the appliance has seen. */
const seen = (kind: Kind) =>
  test.sent.map(([, sent]) => keyIn((sent as { code: string }).code, APPLIANCES[kind]));

/**
 * Takes the first device of the type, draws the page once and calls its enter hook by hand, then
 * waits so that the codes requested there have come before the first tap.
 */
async function open<T extends VisitedPage>(panel: Type<T>, type: string, params: PageParams = {}) {
  const [{ id }] = test.at.home.getDevicesOfType(type);
  const fixture = createPage(panel, { deviceId: id, ...params });
  const page = fixture.componentInstance;
  fixture.detectChanges();
  page.ionViewWillEnter();
  await pass();
  const key = (name: string) => {
    // Drawn anew before each lookup, so a tap finds what the one before it brought out, such as
    // the digits after "Number".
    fixture.detectChanges();
    // The aria-label counts before the text, and the first button whose label begins with the name
    // is taken. If there is none, the result is undefined in spite of the assertion, and the click
    // throws.
    return [...(fixture.nativeElement as HTMLElement).querySelectorAll('button')].find((button) =>
      (button.getAttribute('aria-label') ?? button.textContent).trim().startsWith(name),
    )!;
  };
  return { page, key, tap: (...names: string[]) => names.forEach((name) => key(name).click()) };
}

beforeEach(() => {
  vi.useFakeTimers();
  test = new TestPanels();
  hasLibrary = true;
  // The set is chosen by the rid asked for. The undefined answer leaves the panel's list as it
  // was, so its keys stay without codes.
  TestBed.inject(InfraredService).getCodeList = async (_, rid) => {
    const model = Object.values(APPLIANCES).find((each) => each.rid === rid)!;
    return hasLibrary ? [irCodeSet(codeSet(model, 'en'))] : undefined;
  };
});
afterEach(() => vi.useRealTimers());

describe('the remote of an air conditioner', () => {
  // The air conditioner starts at 26 degrees, so three taps on "Warmer" are expected as a single
  // key with 29, not as 27, 28 and 29. A swing is a key of its own: the changed degrees must go
  // out before it, which makes two keys of the last row.
  it.each([
    ['one key for a run of taps', ['Warmer', 'Warmer', 'Warmer'], ['w_s1_29_u0_l0_p0']],
    ['nothing after "off" that would start it again', ['Warmer', 'Power', 'Mode'], ['off']],
    ['the whole state to start it', ['Power', 'Power'], ['off', 'w_s1_26___p0']],
    [
      'the degrees before a swing',
      ['Cooler', 'Horizontal'],
      ['w_s1_25_u0_l0_p0', 'w_s1_25_u0_l1_p0'],
    ],
  ])('sends %s', async (_, taps, keys) => {
    const { page, tap } = await open(AirConditionerInfraredComponent, 'a_c');
    tap(...taps);
    // The page is left before the 500 milliseconds have passed, so a key that is still held back
    // must go out without it.
    page.ionViewWillLeave();
    await pass(500);
    expect(seen('a_c')).toEqual(keys);
  });

  it('goes on from what it has sent last, also when it is opened anew', async () => {
    const first = await open(AirConditionerInfraredComponent, 'a_c');
    first.tap('Mode', 'Mode', 'Cooler');
    await pass(500);
    // This is a new component. It can reach 24 with one tap on "Cooler" only if it starts from the
    // 25 that the first one sent, so the state has to outlive the page.
    const again = await open(AirConditionerInfraredComponent, 'a_c');
    again.tap('Cooler');
    await pass(500);
    expect(seen('a_c').slice(-2)).toEqual(['r_s0_25_u0_l0_p0', 'r_s0_24_u0_l0_p0']);
  });

  it('goes back to what it has sent when a key doesn’t leave', async () => {
    const { page, tap } = await open(AirConditionerInfraredComponent, 'a_c');
    // The road is cut only after the panel has opened. Both taps are undone, back to on and 26
    // degrees, and the user is told once, not once for each tap.
    test.hasRoad = false;
    tap('Power', 'Warmer');
    await pass(500);
    expect([page.isOn(), page.state().degrees, test.said]).toEqual([true, 26, [2014]]);
  });

  it('goes back to what it has sent when the road doesn’t open in time', async () => {
    const { page, tap } = await open(AirConditionerInfraredComponent, 'a_c');
    const { api, bus } = {
      api: TestBed.inject(CmdApiService),
      bus: TestBed.inject(EventBusService),
    };
    // The command reports the missing road on the bus and returns false at once, so the outcome is
    // known only after a wait.
    api.controlDevicePayload = () => (bus.publish('no_road', true), false);
    tap('Mode', 'Power');
    // The tap shows at once, before its key has got through. Only after the three seconds do the
    // power and the mode return to what they were.
    expect(page.isOn()).toBe(false);
    await pass(3_000);
    expect([page.isOn(), page.state().mode, test.said]).toEqual([true, 'w', [2018]]);
  });

  it('asks again for codes that did not come, when a key needs them', async () => {
    hasLibrary = false;
    const { tap } = await open(AirConditionerInfraredComponent, 'a_c');
    hasLibrary = true;
    // The first tap finds no codes and only fetches them; the second one sends. Two counted taps
    // on "Mode" lead to r, as in the test above, so the h expected here shows that the first did
    // not change the mode.
    tap('Mode');
    await pass();
    tap('Mode');
    expect(seen('a_c')).toEqual(['h_s0_28_u0_l0_p0']);
  });
});

describe('the remote of a screen', () => {
  // "Number" and "Other" only switch the pane, so they are among the taps but have no key in the
  // expected list. The "Home" of a network box sends boot.
  it.each([
    [
      TelevisionComponent,
      'tv',
      ['Source', 'Up', 'Number', '信息', 'Other', 'child lock'],
      ['source', 'up', 'info', 'child_lock'],
    ],
    [
      SetboxComponent,
      'setbox',
      ['Mute', 'Next channel', 'Number', '-/--'],
      ['mute', 'ch+', '-/--'],
    ],
    [NetworkSetboxComponent, 'internet_box', ['Home', 'OK', 'Return'], ['boot', 'ok', 'back']],
  ] as const)('%#: sends the keys of its own kind', async (panel, type, taps, keys) => {
    (await open<VisitedPage>(panel, type)).tap(...taps);
    expect(seen(type)).toEqual(keys);
  });

  it('draws a key unavailable that its codes lack', async () => {
    const { key, tap } = await open(TelevisionComponent, 'tv');
    tap('Number');
    const isMissing = (name: string) => key(name).classList.contains('infrared-forbidden');
    // The zero is the counterpart: without it, a pane that marks all its keys would pass as well.
    expect(['-/--', '0'].map(isMissing)).toEqual([true, false]);
  });
});

describe('the second stage of a trial', () => {
  it('keeps a fan’s keys while the next candidate has no codes, and sends none of the last one’s', async () => {
    const whole = irCodeSet(codeSet(APPLIANCES.fan, 'en'));
    const { library } = TestBed.inject(InfraredService);
    // The gid is needed for "Yes": onConfirmUse doesn't ask for the second stage without one.
    library.getControllerList = async () => [{ ...whole, gid: '1' }];
    library.getSecControllerList = async () => ['1', '2'].map((rid) => irCodeSet({ rid }));
    // Only the first candidate of the group gets its codes; the second stays as it came, with no
    // more than a rid.
    library.getSecCode = async (_, { rid }) => (rid === '1' ? whole : undefined);
    TestBed.inject(DiscoverHelperService).canDeviceEdit = () => true;
    const { page, tap } = await open(MideaFanComponent, 'fan', { isTestRC: true });
    // "Yes" opens the second stage and "Swing" goes out with the codes of candidate 1. After "Next
    // remote", "Low" is still drawn because shownCodes keeps the former keys, but the controller
    // is now candidate 2, so nothing is sent.
    for (const name of ['Yes', 'Swing', 'Next remote', 'Low']) {
      tap(name);
      await pass();
    }
    expect([page.currentIdx(), seen('fan')]).toEqual([2, ['swing']]);
  });
});

describe('learning a key', () => {
  let asked: object[];
  const openFor = async (params: PageParams = {}) => {
    const irDeviceId = test.at.idOf('Media remote');
    return (await open(InfraredLearnComponent, 'customize', { irDeviceId, ...params })).page;
  };

  beforeEach(() => {
    asked = [];
    // Records the third argument, the payload. The push returns the new length, which is never 0,
    // so the command counts as sent.
    TestBed.inject(CmdApiService).configDevicePayload = (...[, , payload]) => !!asked.push(payload);
    TestBed.inject(DiscoverHelperService).canDeviceEdit = () => true;
    TestBed.inject(NavigatorService).pop = vi.fn();
  });

  // Spaces around a name don't count, so two of them are an empty name and " Lens " is taken. Case
  // does count, so "lens" is free. Command 2 may be given "Lens", which a new key may not.
  it.each([
    ['  ', undefined, ['Button name cannot be empty']],
    [' Lens ', undefined, ['Button name cannot be repeated']],
    ['lens', undefined, []],
    ['Lens', '2', []],
  ])('with the name "%s" in the place of %s', async (name, commandId, said) => {
    const page = await openFor({ commandId });
    page.name.set(name);
    page.onSubmit();
    // Learning has begun exactly when there was no complaint about the name.
    expect([test.said, page.isLearning()]).toEqual([said, !said.length]);
  });

  describe('that a scene sends', () => {
    const HUB_SAYS = { id: '', payload: { Id: '105' } };
    let written: unknown[][];

    // Call it once the page is learning. It adds the scenes, lets the hub report 105 and returns
    // the steps expected of "Film", where only the first has changed. "Dinner" holds just the
    // other steps, so it must not be written at all.
    const learned = async (sent: object) => {
      const { at } = test;
      const id = at.idOf('Media remote');
      const step = { type: 'IRControl', classify: 'device', delay: 5 };
      // These steps must stay as they are: another key of the same remote, a step without a
      // payload, and the same key number on another hub.
      const others = [
        { ...step, id, payload: { selfcode: '99' } },
        { ...step, id: 'lamp' },
        // By the same number, another hub knows another key.
        { ...step, id: 'hub-2', payload: { ...sent, device: {} } },
      ];
      const [{ type, rid }] = at.home.getDevicesOfType('tv');
      const device = { type, rid, irDeviceId: id };
      const action = [{ ...step, id, payload: { ...sent, device: {} }, device }, ...others];
      const { id: sceneId } = at.sim.addScene({ sceneName: 'Film', action });
      at.sim.addScene({ sceneName: 'Dinner', action: others });
      // Keeps the arguments of each call for the comparison and answers it as done.
      at.cloud['editScene'] = (...args: unknown[]) => (written.push(args), at.reply(() => null));
      TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);
      TestBed.inject(EventBusService).publish('device/cfg/result', { data: HUB_SAYS });
      await pass(5000);
      const now = [{ ...action[0], payload: { selfcode: '105', device: {} } }, ...others];
      return { sceneId, now };
    };
    beforeEach(() => void (written = []));

    it('is sent by it as it was learned anew', async () => {
      const page = await openFor({ commandId: '1' });
      page.onSubmit();
      const { sceneId, now } = await learned({ selfcode: '1' });
      expect(written).toEqual([
        [1, '', test.at.sim.homeId, sceneId, 'Film', now, 'scene', undefined, undefined, undefined],
      ]);
    });

    it('… also in the place of the library’s', async () => {
      const codes = irCodeSet(codeSet(APPLIANCES.tv, 'en'));
      // The panel and the scene's step must draw on the same code set, so that the step's payload
      // is the one of the key being learned.
      TestBed.inject(InfraredService).library.knownCodeList = () => [codes];
      const { page } = await open(TelevisionComponent, 'tv', { isRepairKey: true });
      // With isRepairKey set, this starts the learning of the power key and does not send it.
      page.sendPowerKey();
      const { now } = await learned(getPayload({}, codes, 'power')!);
      // Places 4 and 5 of the arguments are the scene's name and its steps.
      expect(written.map((call) => call.slice(4, 6))).toEqual([['Film', now]]);
    });
  });

  it('gives up on a silent hub, and calls off one that is left waiting', async () => {
    const page = await openFor({ commandId: '1' });
    page.onSubmit();
    // The hub is asked to learn for 60 seconds, so after 70 its silence counts as a timeout.
    await pass(70_000);
    expect([test.said, page.isLearning()]).toEqual([['Learning timeout'], false]);
    page.onSubmit();
    page.onBack();
    // The first attempt ran out by itself and needs no further command. The second is still
    // waiting when the page is left, which adds the closing 1.
    expect(asked).toEqual([{ learn: 60 }, { learn: 60 }, { learn: 1 }]);
  });
});
