import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ConfigPush, type PushPeers, type Pushed } from './config-push';

const RUNS_SCENE = [{ type: 'scene', id: '1' }];
const SWITCHES = [{ type: 'device', id: '1' }];

function setUp(action: object[]) {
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
  const gateway = { deafTo: '', sceneId: '7' as string | undefined };
  const sent: unknown[][] = [];
  const told: unknown[] = [];
  const send =
    (name: string) =>
    (...fields: unknown[]) =>
      name !== gateway.deafTo && sent.push([name, ...fields]) > 0;
  const push = new ConfigPush(template, {
    api: new Proxy({} as PushPeers['api'], { get: (_, name: string) => send(name) }),
    sceneId: () => gateway.sceneId,
    onStage: () => undefined,
    onUploaded: () => told.push('uploaded'),
    onEnd: (isDone) => told.push(isDone),
  });
  return { push, gateway, sent, told, names: () => sent.map(([name]) => name) };
}

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

describe('the push of a template to its gateway', () => {
  it('holds back automations that run scenes, and names all as the gateway does', () => {
    const { push, sent, told } = setUp(RUNS_SCENE);
    const device = [{ type: 'device', id: 'A' }];
    push.start();
    push.start();
    vi.advanceTimersByTime(39_999);
    expect(sent.splice(0)).toEqual([
      ['configDeviceIcon', 'A', 'Switch_1gang', '[]'],
      ['addRoom', '2-Hall', ['A', 'B', 'C']],
      ['addScene', 'Back', device, 'home'],
    ]);
    vi.advanceTimersByTime(20_000);
    expect(sent.splice(0)).toEqual([
      ['addAutomation', 'Dusk', device, [{ type: 'scene', id: '7' }], { wholeDay: 1 }, 'or', ''],
    ]);
    vi.advanceTimersByTime(1);
    expect(sent).toEqual([
      ['configDevicePayload', 'B', 'SceneSwitch_6gang', { 6: { mode: 2, sceneId: 7 } }],
    ]);
    expect(told).toEqual(['uploaded', true]);
  });

  const ALL = ['configDeviceIcon', 'addRoom', 'addScene', 'addAutomation', 'configDevicePayload'];

  it.each(ALL)('is not done when %s finds no road, and sends nothing twice', (deafTo) => {
    const { push, gateway, told, names } = setUp(SWITCHES);
    gateway.deafTo = deafTo;
    push.start();
    vi.runAllTimers();
    expect(told).toEqual(deafTo === ALL.at(-1) ? ['uploaded', false] : [false]);
    gateway.deafTo = '';
    push.start();
    vi.advanceTimersByTime(40_000);
    expect([names(), told.at(-1)]).toEqual([ALL, true]);
  });

  it('sends a scene again that an automation has waited for in vain', () => {
    const { push, gateway, told, names } = setUp(RUNS_SCENE);
    gateway.sceneId = undefined;
    push.start();
    vi.runAllTimers();
    expect(told.at(-1)).toBe(false);
    push.start();
    gateway.sceneId = '7';
    vi.runAllTimers();
    expect(names().slice(2)).toEqual(['addScene', ...ALL.slice(2)]);
  });
});
