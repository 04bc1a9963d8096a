/*
 * Checks openStatus with a table of cards, where the first value of a row is the expected status.
 */
import type { Equipment } from '../../service/model/device';
import { openStatus } from './open-status';

// The dimmer with status 2 counts as off, since that type is on at exactly 1. SwitchGateway gives
// its channel's state with a switchIndex, and 2 without one. For VeltaFreshAir, the truthy support
// leads to FreshAir.status, so the outer 0 is passed over.
it.each<[0 | 1 | 2, Omit<Equipment, 'id'>]>([
  [1, { type: 'Switch_2gang', switchIndex: 2, payload: { status: { 1: 0, 2: 1 } } }],
  [0, { type: 'Switch_2gang', switchIndex: 2, payload: { status: { 1: 1 } } }],
  [0, { type: 'Socket_1gang' }],
  [0, { type: 'Dimmer_Switch_1gang', switchIndex: 1, payload: { status: { 1: 2 } } }],
  [1, { type: 'group', payload: { status: { 1: 1 } } }],
  [1, { type: 'SwitchGateway', switchIndex: 2, payload: { status: { 2: 1 } } }],
  [2, { type: 'SwitchGateway', payload: { status: { 1: 1 } } }],
  [0, { type: 'BlemeshGateway', payload: { status: 0 } }],
  [2, { type: 'curtainMotor_battery', payload: { status: 1 } }],
  [1, { type: 'VeltaFreshAir', payload: { support: 4, status: 0, FreshAir: { status: 1 } } }],
  [1, { type: 'FreshAir', payload: { status: 1 } }],
  [2, { type: 'Curtain_2gang', switchIndex: 1, payload: { status: { 1: 1 } } }],
])('a card shows %s for %o', (expected, card) => {
  expect(openStatus({ id: '1', ...card })).toBe(expected);
});
