/*
 * Holds the home to two rules: an answer to a query is taken in without a message, while a later
 * change sends just one; and what such an answer lacks is dropped, except for devices.
 */
import { describe, expect, it, vi } from 'vitest';
import { TrialHome } from './trial-home';

describe('a home that is tried out', () => {
  it('takes a list that was asked for in silence, and tells of the next change once', () => {
    const tell = vi.fn();
    const home = new TrialHome(tell, vi.fn());
    home.takeList('room', { 1: { name: '2-Hall' } });
    expect(home.rooms).toMatchObject([{ id: '1', name: '2-Hall' }]);
    home.updateRooms({ 1: { name: '2-Porch' } });
    home.updateRooms({ 1: { name: '2-Porch' } });
    expect(tell.mock.calls).toEqual([[{ source: 'engmode', action: 'update_room', id: '1' }]]);
  });

  // All start from the entries 1 and 2. An empty record empties the list, but undefined is no list
  // at all and leaves both.
  it.each([
    ['room', { 2: { name: 'b' } }, ['2']],
    ['scene', {}, []],
    ['automation', { 1: { name: 'a' } }, ['1']],
    ['linkage', undefined, ['1', '2']],
    ['device', { 2: { name: 'b' } }, ['1', '2']],
  ] as const)('after the answer to a %s query with %j holds %j', (kind, answer, ids) => {
    const home = new TrialHome(vi.fn(), vi.fn());
    const type = 'Switch_1gang';
    home.takeList(kind, { 1: { name: 'a', type }, 2: { name: 'b', type } });
    home.takeList(kind, answer);
    expect(home[`${kind}s`].map(({ id }) => id).sort()).toEqual(ids);
  });
});
