/*
 * Checks which sensor reports raise the alarm and how it ends, with a fresh home and fake timers
 * for each test, reading the security state and the siren's SilentFlag together.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { MINUTE } from './clock.ts';
import type { SimHome } from './sim-home.ts';
import { World } from './world.ts';

let home: SimHome;

beforeEach(() => {
  vi.useFakeTimers();
  home = new World().createHome('demo', { name: 'Maple Street' });
});
afterEach(() => vi.useRealTimers());

const trip = (name: string) => home.operate(home.deviceNamed(name)!.id!, { firstAlarm: 1 });
const isSounding = () => home.deviceNamed('Siren')!.payload!.SilentFlag === 0;

describe('the security mode', () => {
  // Range 999 watches by device type, other ranges by their device list. The fall detector stays
  // quiet because trip sends 1, and it alarms only on 2.
  it.each([
    [0, 999, 'Door contact', false],
    [1, 999, 'Smoke detector', true],
    [1, 999, 'Fall detector', false],
    [1, 2, 'Door contact', true],
    [1, 2, 'Motion sensor', false],
  ])('in state %i with range %i goes off for %s: %s', (enable, range, sensor, goesOff) => {
    home.arm(enable, range);
    trip(sensor);
    expect([home.security.enable === 2, isSounding()]).toEqual([goesOff, goesOff]);
  });

  // Ten minutes just reaches the guard's limit; only disarming leaves state 0.
  it.each([
    ['the app', () => home.clearAlarm(), 1, 0],
    ['time', () => home.clock.goTo(home.clock.now + 10 * MINUTE), 1, 2],
    ['disarming', () => home.arm(0), 0, 3],
  ])('falls silent by %s, and logs it', (_, end, state, reason) => {
    home.arm(1);
    trip('Door contact');
    end();
    expect([home.security.enable, isSounding()]).toEqual([state, false]);
    // Newest first, so the end precedes its alarm.
    expect(home.guard.log).toMatchObject([
      { alarm: 0, reason },
      { alarm: 1, trigger: '2-Door contact' },
    ]);
  });
});
