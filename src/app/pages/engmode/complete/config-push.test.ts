/*
 * Runs ConfigPush against a small gateway made of plain lists, under fake timers. setUp gives one
 * template, a gateway whose behaviour a test can switch, and the log of commands and outcomes.
 * Commands change the gateway's lists, and the push reads these back, so a test can show what
 * happens when a command is refused, lost or already carried out. Most cases run the push, mend
 * the gateway and start again, then count what was sent in both runs.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ConfigPush, type PushPeers, type Pushed } from './config-push';

/**
 * The ids here are the template's. On the gateway the device is 'A', and the scene gets a number
 * of its own.
 */
const RUNS_SCENE = [{ type: 'scene', id: '1' }];
const SWITCHES = [{ type: 'device', id: '1' }];

/**
 * In the order in which the automation commands pass these fields after the name.
 */
const AUTOMATION = ['trigger', 'action', 'validTime', 'logic'];
type Kept = ReturnType<PushPeers['kept']>[number];

function setUp(action: object[]) {
  // Device B has scene 1 on key 6, while key 2 names scene 0, which the template lacks, so only
  // key 6 may be sent. C bears a type that is not among the push's scene switches and must get no
  // key command.
  const template = {
    rooms: [{ id: '1', fullName: '2-Hall', devlists: ['A', 'B', 'C'] }],
    devices: [
      { id: '1', deviceId: 'A', type: 'Switch_1gang', icon: '[]' },
      {
        id: '2',
        deviceId: 'B',
        type: 'SceneController',
        payload: { 6: { sceneId: 1 }, 2: { sceneId: 0 } },
      },
      { id: '3', deviceId: 'C', type: 'VeltaSceneSwitch_2gang', payload: { 1: { sceneId: 1 } } },
    ],
    scenes: [{ id: '1', name: 'Back', icon: 'home', lists: SWITCHES }],
    automation: [
      {
        id: '2',
        name: 'Dusk',
        logic: 'or',
        trigger: JSON.stringify(SWITCHES),
        action: JSON.stringify(action),
        validTime: '{"wholeDay":1}',
      },
    ],
  } as unknown as Pushed;
  // The command in deafTo is refused and returns false. The one in isLosing is accepted and
  // logged, but changes nothing. With isReadable false the lists can't be renewed.
  const gateway = {
    deafTo: '',
    isLosing: '',
    isReadable: true,
    room: [] as { id: string; name: string; devlists?: string[] }[],
    scene: [{ id: '6', name: 'Leave' }] as Kept[],
    automation: [] as Kept[],
  };
  const sent: unknown[][] = [];
  const told: unknown[] = [];
  const send = (command: string, ...fields: unknown[]) => {
    // Refused commands stay out of the log, so it holds only what has left.
    if (command === gateway.deafTo) return false;
    // Logged as a copy, since an edit takes its number out of the fields further down.
    sent.push([command, ...fields]);

    const kind = /^(?:add|edit)(Room|Scene|Automation)$/.exec(command)?.[1].toLowerCase();
    // Icon and key commands have no kind. They are logged but not kept in a list.
    if (kind && command !== gateway.isLosing) {
      const list: Kept[] = gateway[kind as 'room'];
      // An edit brings the id as its first field, and once that is shifted out the others stand as
      // in an add.
      const id = command.startsWith('edit') ? String(fields.shift()) : `${list.length + 6}`;
      const names = { room: ['devlists'], scene: ['lists'] }[kind] ?? AUTOMATION;
      // Pairs fields with names by position. What has no name here, such as the icon, is dropped.
      const told = ['name', ...names].map((name, index) => [name, fields[index]]);
      // An edited record replaces the one with the same id, and an added one is appended.
      gateway[kind as 'scene'] = [
        ...list.filter((each) => each.id !== id),
        { id, ...Object.fromEntries(told) },
      ];
    }
    return true;
  };
  // Another push on the same template and gateway has an empty memory, like an app that was
  // started again.
  const newPush = () =>
    new ConfigPush(template, {
      api: new Proxy({} as PushPeers['api'], {
        // Whatever method the push calls on the api becomes a command with the method's name.
        get:
          (_, name: string) =>
          (...fields: unknown[]) =>
            send(name, ...fields),
      }),
      read: async () => gateway.isReadable,
      kept: (kind) => gateway[kind],
      onStage: () => undefined,
      onEnd: (isDone) => told.push(isDone),
    });
  return { push: newPush(), newPush, gateway, sent, told, names: () => sent.map(([name]) => name) };
}

// The fake timers replace the clock too, which the push uses to tell whether a command has had its
// time.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

describe('the push of a template to its gateway', () => {
  it('holds back automations that run scenes, and names all as the gateway does', async () => {
    const { push, sent, told } = setUp(RUNS_SCENE);
    const device = [{ type: 'device', id: 'A' }];
    push.start();
    // The second start must do nothing while the first runs, or the commands below would show up
    // twice.
    push.start();
    // One millisecond before the double pause of 40 seconds ends. The automation runs a scene, so
    // it must still be held back.
    await vi.advanceTimersByTimeAsync(39_999);
    expect(sent.splice(0)).toEqual([
      ['configDeviceIcon', 'A', 'Switch_1gang', '[]'],
      ['addRoom', '2-Hall', ['A', 'B', 'C']],
      ['addScene', 'Back', device, 'home'],
    ]);
    // Now at 59 999 ms. The automation went out at 40 000 with the scene's number on the gateway,
    // and the keys wait another 20 seconds.
    await vi.advanceTimersByTimeAsync(20_000);
    expect(sent.splice(0)).toEqual([
      ['addAutomation', 'Dusk', device, [{ type: 'scene', id: '7' }], { wholeDay: 1 }, 'or', ''],
    ]);
    await vi.advanceTimersByTimeAsync(1);
    expect(sent).toEqual([
      ['configDevicePayload', 'B', 'SceneSwitch_6gang', { 6: { mode: 2, sceneId: 7 } }],
    ]);
    expect(told).toEqual([true]);
  });

  // In sending order for an automation that runs no scene, which therefore goes out in the first
  // lot.
  const ALL = ['configDeviceIcon', 'addRoom', 'addScene', 'addAutomation', 'configDevicePayload'];

  it.each(ALL)('is not done when %s finds no road, and sends nothing twice', async (deafTo) => {
    const { push, gateway, told, names } = setUp(SWITCHES);
    gateway.deafTo = deafTo;
    push.start();
    await vi.runAllTimersAsync();
    expect(told).toEqual([false]);
    gateway.deafTo = '';
    push.start();
    await vi.advanceTimersByTimeAsync(40_000);
    // The log spans both runs, so a command that got through in the first may not appear again in
    // the second.
    expect([names(), told.at(-1)]).toEqual([ALL, true]);
  });

  // After 1 ms the first lot is out, after 20 001 the wait is half over, after 40 001 the
  // automation is out but the keys are not.
  it.each([1, 20_001, 40_001])(
    'adds nothing twice when the app is killed after %i ms',
    async (ms) => {
      const { push, newPush, told, names } = setUp(RUNS_SCENE);
      push.start();
      await vi.advanceTimersByTimeAsync(ms);
      push.stop();
      // It can only know from the gateway's lists what is there already.
      newPush().start();
      await vi.runAllTimersAsync();
      // Only adds are counted, since the icon is sent again: no list of the gateway shows it.
      const added = names().filter((name) => String(name).startsWith('add'));
      // The single true comes from the second push, as a stopped one reports no end.
      expect([added, told]).toEqual([['addRoom', 'addScene', 'addAutomation'], [true]]);
    },
  );

  it.each([
    ['editScene', [6, 'Back', [{ type: 'device', id: 'A' }], 'home']],
    ['editAutomation', [6, 'Dusk', [{ type: 'device', id: 'A' }]]],
  ])('does not take what only bears the name for its own: %s', async (command, fields) => {
    const { push, gateway, sent, told } = setUp(SWITCHES);
    // The same names as in the template, but with other content, so they must be edited and not
    // taken as done.
    gateway.scene = [{ id: '6', name: 'Back', lists: [{ type: 'device', id: 'old' }] }];
    gateway.automation = [{ id: '6', name: 'Dusk', trigger: '[]', action: '[]' }];
    gateway.isLosing = command;
    push.start();
    await vi.runAllTimersAsync();
    gateway.isLosing = '';
    push.start();
    await vi.runAllTimersAsync();
    const edits = sent.filter(([name]) => name === command);
    // The lost edit goes out in both runs with the gateway's number 6. Only as many fields are
    // compared as the case lists.
    expect(edits.map((edit) => edit.slice(1, fields.length + 1))).toEqual([fields, fields]);
    expect([told, sent.some(([name]) => /^add(Scene|Automation)/.test(String(name)))]).toEqual([
      [false, true],
      false,
    ]);
  });

  it('ends, though an earlier run has written all and the gateway puts it in its own way', async () => {
    const { push, gateway, told } = setUp(SWITCHES);
    // The content is right, but the empty payload makes it look different from the template's.
    gateway.scene = [{ id: '6', name: 'Back', lists: [{ type: 'device', id: 'A', payload: {} }] }];
    // Stays set for both runs, so the record never changes. After the second edit the push takes
    // an unchanged record as its own, else it would fail for good.
    gateway.isLosing = 'editScene';
    push.start();
    await vi.runAllTimersAsync();
    push.start();
    await vi.runAllTimersAsync();
    expect(told).toEqual([false, true]);
  });

  it('puts the devices into a room that the gateway has already', async () => {
    const { push, gateway, sent } = setUp(SWITCHES);
    gateway.room = [{ id: '4', name: '2-Hall', devlists: ['lock', 'A'] }];
    push.start();
    // No pause comes before the rooms, so they are out at once, right after the icon.
    await vi.advanceTimersByTimeAsync(1);
    // Devices already in the room stay and come first, also the lock that the template doesn't
    // know. A is not repeated.
    expect(sent[1]).toEqual(['editRoom', 4, '2-Hall', ['lock', 'A', 'B', 'C']]);
  });

  it.each([
    ['addScene', RUNS_SCENE],
    ['addRoom', SWITCHES],
    ['addAutomation', SWITCHES],
  ])('is not done when %s was lost on the way, and sends it again', async (isLosing, action) => {
    const { push, gateway, told, names } = setUp(action);
    gateway.isLosing = isLosing;
    push.start();
    await vi.runAllTimersAsync();
    gateway.isLosing = '';
    push.start();
    await vi.runAllTimersAsync();
    // Over 20 seconds have passed since the first sending and the gateway still doesn't show the
    // record, so it counts as lost and is sent once more.
    expect([names().filter((name) => name === isLosing).length, told]).toEqual([2, [false, true]]);
  });

  it('sends nothing while the gateway can’t say what it has', async () => {
    const { push, gateway, sent, told } = setUp(SWITCHES);
    gateway.isReadable = false;
    push.start();
    await vi.runAllTimersAsync();
    // Without current lists the push couldn't tell what is already there, so not even the icons go
    // out.
    expect([sent, told]).toEqual([[], [false]]);
  });
});
