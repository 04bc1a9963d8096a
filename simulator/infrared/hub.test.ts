/*
 * Drives the demo home's hub through its public calls, and reads the appliances' state to see
 * which codes got through. Fake timers are set before the home is made, so that the wait of a
 * learning can be skipped.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { SimHome } from '../home/sim-home.ts';
import { World } from '../home/world.ts';
import { APPLIANCES, MODELS, type Model, codeSet } from './catalogue.ts';

let home: SimHome;
let id: string;

beforeEach(() => {
  vi.useFakeTimers();
  home = new World().createHome('demo', { name: 'Maple Street' });
  id = home.deviceNamed('Media remote')!.id!;
});
afterEach(() => vi.useRealTimers());

const send = (model: Model, key: string) =>
  home.operate(id, { code: `01${codeSet(model, 'en').rc_command[key].src}` });

describe('an infrared hub', () => {
  const { tv } = APPLIANCES;
  // Power is coded with the gid and ch+ with the rid, so this one switches the television on but
  // leaves it on channel 1.
  const sibling = MODELS.find(({ gid, rid }) => gid === tv.gid && rid !== tv.rid)!;
  const stranger = MODELS.find(({ t, gid }) => t === tv.t && gid !== tv.gid)!;

  it.each([
    ['its own remote', tv, { isOn: true, channel: 2 }],
    ['one of its group', sibling, { isOn: true, channel: 1 }],
    ['another make', stranger, { isOn: false, channel: 1 }],
  ])('works the television with %s', (_, model, state) => {
    for (const key of ['power', 'ch+']) send(model, key);
    expect(home.infrared(id).appliances.tv).toMatchObject(state);
  });

  it('sends none of the library’s codes before it is activated', () => {
    home.change(id, { payload: { Key: '' } });
    send(tv, 'power');
    expect(home.infrared(id).appliances.tv.isOn).toBe(false);
  });

  it('learns nothing once it is called off', () => {
    const tell = vi.fn();
    // The first learning would end with an Id after 1500 ms; the second, of 1000 ms, takes its
    // place and ends with nothing seen.
    for (const learn of [60, 1]) home.infrared(id).configure({ learn }, tell);
    vi.advanceTimersByTime(60_000);
    expect(tell.mock.calls).toEqual([[{ Status: '17' }]]);
  });
});
