/*
 * Runs small homes through `mainGatewayOf`, each with the gateway known so far and the id that
 * should lead. The order of a home's keys matters, since it decides between equal candidates.
 */
import { mainGatewayOf } from './main-gateway';

/**
 * Empty `devices` still count as told; without them a hub leads only where it is already the known
 * one.
 */
const hub = { gateway: { type: 'Gateway' }, devices: {} };
const panel = (isMaster: number) => ({
  gateway: { type: 'TouchPanelGateway', isMaster },
  devices: {},
});
/**
 * Has no `devices`, as the rule for this type doesn't ask for them.
 */
const wired = { gateway: { type: 'HalvoGateway_KQ4', isMaster: 0 } };
const lock = { lock: { type: 'Lock' } };

// Letters as ids keep the order in which they are written; keys like '2' and '1' would be sorted.
it.each<[string, object, string | undefined, string | undefined]>([
  ['the one that has led so far, whichever the cloud tells last', { a: hub, b: hub }, 'a', 'a'],
  ['… or first', { b: hub, a: hub }, 'a', 'a'],
  ['… also while it has told no devices', { a: { ...hub, devices: undefined }, b: hub }, 'a', 'a'],
  ['another one, when the cloud no longer has it', { b: hub, c: hub }, 'a', 'b'],
  ['on a new phone the first', { a: hub, b: hub }, undefined, 'a'],
  ['a hub before a panel', { a: panel(1), b: hub }, undefined, 'b'],
  ['a panel before the wired gateway that stood in for it', { a: wired, b: panel(1) }, 'a', 'b'],
  ['the first panel, when nobody made one the master', { a: panel(0), b: panel(0) }, 'gone', 'a'],
  ['the master, once there is one', { a: panel(0), b: panel(1) }, 'a', 'b'],
  ['a wired gateway alone', { l: lock, a: wired }, undefined, 'a'],
  ['nobody in a home without gateways', { l: lock }, 'a', undefined],
])('leads a home: %s', (_, things, known, expected) => {
  expect(mainGatewayOf(things as never, known)).toBe(expected);
});
