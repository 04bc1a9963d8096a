/*
 * Checks a demo home from the outside: a test operates a device or sends the gateway a command,
 * lets fake time pass, and compares the reports, the answers or the state left behind. Each test
 * gets a fresh world, so it may rebind keys or set faults freely. Devices are found by their names
 * in the demo home, so renaming one there breaks the tests that use it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { execute } from './commands.ts';
import { energyReply } from './energy.ts';
import type { Answer, Report } from './messages.ts';
import type { Payload, SceneRecord } from './records.ts';
import type { SimHome } from './sim-home.ts';
import { World } from './world.ts';

let home: SimHome;
let reports: Report[];

beforeEach(() => {
  // Fake timers come before the world, so that whatever the home starts while it is being made
  // runs on them too.
  vi.useFakeTimers();
  home = new World().createHome('demo', { name: 'Maple Street' });
  reports = [];
  // Listening starts once the home stands, so the list holds only what is told from then on.
  home.listen((report) => reports.push(report));
});
afterEach(() => vi.useRealTimers());

const idOf = (name: string) => home.deviceNamed(name)!.id!;

/** What a device reports of itself, in order, once everything has calmed down. */
function told(name: string): Payload[] {
  // Also fires timers that are set meanwhile, until none is left; a device that kept setting new
  // ones would make this throw.
  vi.runAllTimers();
  const id = idOf(name);
  return reports.flatMap((report) => {
    // Reports without `reported`, such as gateway lists, and those about other devices or parts
    // are passed over.
    const devices = 'reported' in report && (report.reported.devices as Record<string, Payload>);
    return devices && devices[id] ? [devices[id]] : [];
  });
}

describe('a device', () => {
  // Each row gives a title, a device, what is asked of it and all it should report, in order. The
  // guest heating reports 21.00 and then 21.50, half a degree a step, and stops at its target; a
  // missing or an extra report fails the row.
  it.each<[string, string, Payload, Payload[]]>([
    [
      'tells what a light scene made of it, not the number of the scene',
      'Ceiling light',
      { lightScene: { 1: 1 } },
      [{ payload: { status: { 1: 1 }, lightLevel: { 1: 25 }, lightTemp: { 1: 20 } } }],
    ],
    [
      'tells where its curtain is on the way',
      'Curtains',
      { Level: '50' },
      [
        { type: 'CurtainMotor', payload: { status: { 1: 1 } } },
        ...['80', '60', '50'].map((Level) => ({
          type: 'CurtainMotor',
          payload: { Mode: { 1: expect.objectContaining({ Level }) as unknown } },
        })),
      ],
    ],
    [
      'keeps the child lock of a thermostat beside its parts',
      'Bedroom climate',
      { AirCondition: { childLock: 1 } },
      [{ payload: { childLock: 1 } }],
    ],
    [
      'warms its room slowly, up to the target',
      'Guest heating',
      { status: 1, targetTemperature: '21.50' },
      [
        { payload: { status: 1, targetTemperature: '21.50' } },
        { payload: { roomTemperature: '21.00' } },
        { payload: { roomTemperature: '21.50' } },
      ],
    ],
    [
      'does not warm a room by cooling it',
      'Guest cooling',
      { status: 1 },
      [{ payload: { status: 1 } }],
    ],
    [
      'takes linked channels along',
      'Bathroom switch',
      { status: { 2: 1 } },
      [{ payload: { status: { 2: 1 } } }, { payload: { status: { 2: 1, 3: 1 } } }],
    ],
    ['says nothing while it is offline', 'Hall switch', { status: { 1: 1 } }, []],
  ])('%s', (_, name, asked, expected) => {
    home.operate(idOf(name), asked);
    expect(told(name)).toEqual(expected);
  });

  // The lamp drives the group and the group contains the lamp, so each change could set off the
  // next without end.
  it('comes to rest when its key drives a group that it belongs to', () => {
    const id = idOf('Table light');
    const [group] = Object.entries(home.linkages).find(([, { type }]) => type === 'group')!;
    home.linkages[group].devlists = { [id]: [1] };
    home.change(id, {
      payload: { 1: { bindDstMode: 3, bindDstAddr: group }, workMode: { 1: 1 } },
    });
    for (const value of [1, 0]) {
      // The states are read without running any timer, so lamp and group must both have switched
      // by the time this returns. Going on and then off proves it in both directions.
      home.operate(id, { status: { 1: value } });
      expect([id, group].map((each) => home.device(each)!.payload!.status)).toEqual([
        { 1: value },
        { 1: value },
      ]);
    }
  });

  // Three ways to bind key 2: by the cloud's scene id, by the scene's number on the gateway, and
  // by an automation that is triggered by the key's status. The last ignores the scene it is given
  // and adds its own.
  it.each<[string, (id: string, scene: SceneRecord) => void]>([
    ['Scene remote', (id, scene) => (home.sceneKeys[id][2] = { autoId: scene.id })],
    [
      'Garage switch',
      (id, scene) =>
        home.change(id, { payload: { sceneBind: { 2: { sceneId: scene.reportId } } } }),
    ],
    [
      'Bed switch',
      (id) => {
        const [trigger, type] = [[{ id, payload: { status: { 2: 5 } } }], 'notification'];
        home.addScene({ sceneType: 'auto', logic: 'or', trigger, action: [{ type }] });
      },
    ],
  ])('runs what is bound to a key of the %s at each press', (name, bind) => {
    const id = idOf(name);
    bind(id, home.addScene({ action: [{ type: 'notification' }] }));
    // Key 2 is pressed twice, and the second press must count although it repeats the first. Key 1
    // has nothing bound to it here, so two notices remain.
    for (const press of [2, 2, 1]) home.operate(id, { press });
    expect(home.notices).toHaveLength(2);
  });

  it('switches over all channels of a free-location key that is pressed', () => {
    const id = idOf('Bed switch');
    const lamps = [
      { deviceId: idOf('Desk lamp'), deviceElement: 1 },
      { deviceId: idOf('Play lights'), deviceElement: 2 },
    ];
    home.channelKeys[id] = { 1: lamps };
    const lit = () =>
      lamps.map(({ deviceId, deviceElement }) => {
        const status = home.device(deviceId)!.payload!.status as Payload;
        return Number(status[deviceElement]);
      });
    // Taken before the press, because each channel should go to the opposite of its own state: [1,
    // 0] would become [0, 1], not two equal values.
    const before = lit();
    home.operate(id, { press: 1 });
    expect(lit()).toEqual(before.map((value) => 1 - value));
  });

  it('falls silent as a siren whose time is up', () => {
    // `payload` is fetched only once, so the later checks rely on changes being written into this
    // same object.
    const { id, payload } = home.deviceNamed('Siren')!;
    home.change(id!, { payload: { maxDuration: 30 } });
    home.operate(id!, { startwarning: 1 });
    // Stops one second short of the 30 to show that the siren isn't silent too early; running all
    // timers would skip past that moment.
    vi.advanceTimersByTime(29_000);
    expect(payload!.SilentFlag).toBe(0);
    vi.advanceTimersByTime(1000);
    expect(payload!.SilentFlag).toBe(1);
  });

  it('stays open as a breaker that was tripped by hand', () => {
    const id = idOf('Heat pump breaker');
    home.operate(id, { reg: 8, value: 2, byHand: true });
    // The same register is written again, now without `byHand`, and the breaker must stay as the
    // hand left it.
    home.operate(id, { reg: 8, value: 1 });
    expect(home.device(id)?.['translate']).toMatchObject({
      Status: { Closed: 0, Tripped: 1, Manual_Trip_Status: 1 },
    });
  });
});

describe('a gateway', () => {
  // Gives the main gateway a command and returns its answers, the delayed ones included, since all
  // timers run first. What it tells unasked goes to `reports` instead.
  function send(topic: string, data: Payload): Answer[] {
    const answers: Answer[] = [];
    execute(home, { serial: home.mainGateway!, topic, data }, (answer) => answers.push(answer));
    vi.runAllTimers();
    return answers;
  }

  it('takes a new device in and tells its result and its state', () => {
    const answers = send('device/add', { installcode: '1', id: '00124b00ffff0001', name: 'x' });
    expect(answers.map(({ topic, payload }) => [topic, payload.data])).toEqual([
      ['device/add/rsp', undefined],
      ['device/add/result', { result: 1, id: '00124b00ffff0001' }],
    ]);
    expect(reports).toHaveLength(1);
    expect(home.device('00124b00ffff0001')?.alive).toBe(1);
  });

  it('names what was deleted, in the entry and in the new list', () => {
    // The number 1 has to find the entry kept under the key "1". Two reports follow, as from
    // tellEntry: the entry set to null, then the whole list, in which the null stays beside the
    // remaining group.
    send('linkage/del', { id: 1 });
    expect(reports).toEqual([
      { serial: home.mainGateway, reported: { linkage: { 1: null } } },
      {
        serial: home.mainGateway,
        topic: 'linkage/report',
        list: { 1: null, 2: expect.objectContaining({ type: 'group' }) as unknown },
      },
    ]);
  });

  it.each([
    ['linkage/add', { devlists: {} }],
    ['linkage/add', { devlists: {}, type: 'group' }],
    ['automation/add', { trigger: [{ type: 'timer', deviceTimer: 1 }] }],
  ])('refuses %s of %j when it holds 50', (topic, data) => {
    // The demo home has one of each.
    const errors = Array.from({ length: 50 }, () => send(topic, data)[0].payload.error);
    // With one there already, 49 more make 50, so the fiftieth try, index 49, is the first
    // refused. Linkages and groups must be counted apart: together they would start at two and
    // fail at index 48.
    expect(errors.indexOf(1)).toBe(49);
  });

  it('moves a device to another room with its name', () => {
    const [living, kitchen] = home.rooms;
    const [moved, ...rest] = living.deviceIds;
    // After this first edit the device stands in no room, so its name has to outlast the gap until
    // the kitchen takes it in. The ids go out as numbers, though the home keeps them as text.
    send('room/edit', { id: Number(living.roomId), name: living.roomName, devlists: rest });
    const devlists = [...kitchen.deviceIds, moved];
    send('room/edit', { id: Number(kitchen.roomId), name: kitchen.roomName, devlists });
    expect(kitchen.deviceNames[moved]).toBe('Ceiling light');
  });

  it.each([
    ['answers nothing while it is silent', { silent: true }, 0],
    ['answers twice when everything is doubled', { doubled: true }, 2],
  ])('%s', (_, faults, count) => {
    // Replaces all the faults at once, so only the one under test is in force.
    home.faults = faults;
    expect(send('gateway/info', {})).toHaveLength(count);
  });
});

describe('a meter', () => {
  it.each([
    ['a week', { startDate: '2026-03-04', endDate: '2026-03-10' }, 7],
    ['a month', { date: '2026-03' }, 30],
    ['a year', { date: '2026' }, 12],
  ])('knows %s', (_, query, count) => {
    // Months count from zero, so 2 is March. The week includes both its ends: from the 4th to the
    // 10th makes seven values.
    const now = new Date(2026, 2, 10, 12);
    const values = JSON.parse(energyReply('socket', query, now).energy) as number[];
    expect(values).toHaveLength(count);
    expect(Math.min(...values)).toBeGreaterThan(0);
  });
});

it('lets a leak detector sound until it is silenced, again while it stays wet, and no more once it is dry', () => {
  const id = idOf('Sink leak detector');
  // Asks something of the detector, lets the minutes pass and only then looks, so the result
  // describes the end of the wait.
  const sounds = (asked: Payload, minutes = 0) => {
    home.operate(id, asked);
    vi.advanceTimersByTime(minutes * 60_000);
    return home.device(id)!.payload!.SilentFlag === 0;
  };
  expect(sounds({ firstAlarm: 1 })).toBe(true);
  expect(sounds({ Silence: 1 }, 9)).toBe(false);
  // Asks for nothing and just waits: the 9 minutes before and this one make ten since the
  // silencing, and the detector, still wet, sounds again.
  expect(sounds({}, 1)).toBe(true);
  expect(sounds({ Silence: 1 })).toBe(false);
  // The same ten minutes pass, but it is dry now, so it stays quiet.
  expect(sounds({ firstAlarm: 0 }, 10)).toBe(false);
  home.reportState(id);
  // Newest first: dry, then wet. Silencing, waiting and reporting the state add no record, since
  // only a changed alarm value is noted.
  expect(home.sensorRecords[id].map(({ firstAlarm }) => firstAlarm)).toEqual([0, 1]);
});
