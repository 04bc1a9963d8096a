/*
 * Drives whole thermostat panels in a simulated home: a test reports device values, taps keys by
 * their labels, then compares the commands sent and the messages shown. Time is faked, so gathered
 * taps and late answers happen only when a test lets them. Between them the floor heating, air
 * conditioner and fresh-air panels exercise the base class they share, alone and as part of a
 * split device.
 */
import { Subject } from 'rxjs';
import { newDevice } from '../../../../../simulator/home/device-kinds';
import { newThing } from '../../../../../simulator/home/new-thing';
import { TestPanels } from '../../../../test-panels';
import type { Result } from '../../../service/model/result';
import { AirConditionerComponent } from '../air-conditioner/air-conditioner.component';
import { FloorHeatingComponent } from '../floor-heating/floor-heating.component';
import { FreshAirComponent } from '../fresh-air/fresh-air.component';

describe('a thermostat', () => {
  let home: TestPanels;

  beforeEach(() => {
    vi.useFakeTimers();
    home = new TestPanels();
  });

  // Each tap moves the target by 0.5 and is held within 10 to 35: 9.00 would become 9.5 and is
  // raised to 10.00, while 35.00 stays and is still sent. An empty target counts as none, so the
  // last row starts from the room's 20.5.
  it.each([
    ['gathers a burst of taps', '24.00', ['Warmer', 'Warmer', 'Warmer'], ['25.50']],
    ['sends the end of its range again', '35.00', ['Warmer'], ['35.00']],
    ['comes back into its range', '9.00', ['Warmer'], ['10.00']],
    ['begins at what the room has, if it has told no target', '', ['Cooler'], ['20.00']],
  ])('%s, also when it is left at once', (_, targetTemperature, taps, expected) => {
    home.report('Guest heating', { status: 1, targetTemperature });
    const { page, key } = home.open(FloorHeatingComponent, 'Guest heating');
    for (const tap of taps) key(tap)!.click();
    // Leaves within the 500 ms in which taps are gathered. The waiting value must still go out,
    // and only once, however far the clock then runs.
    page.ionViewWillLeave();
    vi.advanceTimersByTime(10_000);
    expect(home.sent).toEqual(expected.map((to) => ['FloorHeating', { targetTemperature: to }]));
    expect(home.said).toEqual([]);
  });

  it('is one part of a split one, whose child lock is that of the whole', () => {
    home.report('Study climate', { FloorHeating: { status: 1 } });
    const { key, text } = home.open(FloorHeatingComponent, 'Study climate');
    expect(text()).toMatch(/Study heating.*22℃\.0 IndoorTemp 20\.5℃/);
    key('Child Lock')!.click();
    vi.advanceTimersByTime(100);
    home.at.sim.faults = { silent: true };
    key('Child Lock')!.click();
    home.at.sim.faults = {};
    // This report says nothing of the child lock, so it must not pass for an answer to the second
    // tap: both commands are sent, but only the first one is announced.
    home.report('Study climate', { temperature: '20.00' });
    // The lock is read from the top level of the device's values, yet sent inside the part's own
    // object.
    expect(home.sent).toEqual(
      [1, 0].map((childLock) => ['ThermostatDual', { FloorHeating: { childLock } }]),
    );
    expect(home.said).toEqual(['Child lock opened']);
  });

  it('offers no timer on a second hub, which the keeper of timers cannot command', () => {
    const { sim, updates } = home.at;
    sim.addThing('GW2', newThing('GW2', 'Gateway'));
    sim.addDevice('GW2', newDevice('attic', 'FloorHeating'));
    sim.placeDevice(sim.rooms[0], 'attic', 'Attic heating', '');
    updates.getThingShadowByHttp();
    // The timer key is left out of the row, not disabled, so looking it up finds nothing.
    const hasTimer = (name: string) => !!home.open(FloorHeatingComponent, name).key('Timer');
    expect(['Guest heating', 'Attic heating'].map(hasTimer)).toEqual([true, false]);
  });

  it.each([
    ['off', { status: 0 }, ['Fan Mode', 'Mode', 'Energy'], false],
    ['ventilating', { status: 1, workMode: 7 }, ['Energy'], false],
    ['drying', { status: 1, workMode: 8 }, ['Fan Mode'], true],
  ])('lets some keys rest while it is %s', (_, state, resting, hasSteps) => {
    home.report('Guest cooling', state);
    const { key } = home.open(AirConditionerComponent, 'Guest cooling');
    expect(['Fan Mode', 'Mode', 'Energy'].filter((name) => key(name)!.disabled)).toEqual(resting);
    // The step keys are absent, not disabled, where the temperature plays no part. Drying keeps
    // them, though its fan key rests.
    expect(!!key('Warmer')).toBe(hasSteps);
  });

  it('changes the mode, and with it the range, only where it has the right', () => {
    home.report('Guest cooling', { status: 1 });
    const { page, key } = home.open(AirConditionerComponent, 'Guest cooling');
    expect(page.range().min).toBe(18);
    key('Mode')!.click();
    // Takes away the right to switch after one change has gone through. The second tap then sends
    // nothing and gives a message instead, and the range keeps the minimum of 16 that came with
    // mode 4.
    home.report('Guest cooling', { HCSwitchingRight: 0 });
    key('Mode')!.click();
    expect([page.range().min, home.sent, home.said]).toEqual([
      16,
      [['AirCondition', { workMode: 4 }]],
      ['child_air_condition'],
    ]);
  });

  it('sets neither fan nor bypass while the air goes round inside', () => {
    const { key, text } = home.open(FreshAirComponent, 'Bedroom climate');
    // The order matters: the first Bypass is sent, Mode then turns to inside circulation, and the
    // Bypass and Fan Mode after it must send nothing.
    for (const name of ['Bypass', 'Mode', 'Bypass', 'Fan Mode']) key(name)!.click();
    expect(home.sent.map(([, payload]) => payload)).toEqual([
      { FreshAir: { bypassStatus: 1 } },
      { FreshAir: { systemMode: 1 } },
    ]);
    expect(text()).toMatch(/Internal circulation ?24℃\.5/);
  });

  it('explains the fault that it shows, and no earlier one', () => {
    const answers: Record<string, Subject<Result | null>> = {};
    // Each question gets a Subject of its own under its code, so the test decides when the cloud
    // replies. Answering a code that the panel never asked about would throw.
    home.at.cloud['getVRFErroeCode'] = (_: never, code: string) => (answers[code] = new Subject());
    const answer = (code: string, ...codeInfoList: object[]) =>
      answers[code].next({ code: 200, body: { codeInfoList } });
    const { key } = home.open(AirConditionerComponent, 'Air conditioner');
    expect([key('Error'), answers]).toEqual([undefined, {}]);

    home.report('Air conditioner', { errorCode: 'E1' });
    const first = key('Error #E1')!;
    answer('E1', { errorInfo: 'A', scheme: 'X' });
    first.click();
    home.report('Air conditioner', { errorCode: 'E2' });
    const second = key('Error #E2')!;
    // A reply for E1 while E2 is shown: the panel has dropped that subscription, so the next
    // dialog has empty texts and not "late".
    answer('E1', { errorInfo: 'late' });
    second.click();
    answer('E2', { errorInfo: 'B', scheme: 'Y' }, { errorInfo: 'C', scheme: ' ' });
    second.click();
    // A single cause has no end mark. Of two, the first ends in a semicolon and the last in a full
    // stop; the blank second fix vanishes, but Y keeps its semicolon.
    expect(home.said).toEqual([
      'Error  #E1 Description：A\nFix：X',
      'Error  #E2 Description：\nFix：',
      'Error  #E2 Description：B;C。\nFix：Y;',
    ]);
  });
});
