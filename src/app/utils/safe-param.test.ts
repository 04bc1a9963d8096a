/*
 * Checks which source a parameter comes from, and when the default, here 1, takes its place.
 */
import { getSafeParam } from './safe-param';

describe('a parameter of the address', () => {
  // The text "undefined" or an empty one in the path still hides the query's 3, as the key's
  // presence decides.
  it.each<[string, object, object, unknown]>([
    ['comes from the path first', { at: '2' }, { at: '3' }, 2],
    ['comes from the query else', {}, { at: '3' }, 3],
    ['is missing', {}, {}, 1],
    ['is written out by an opener without a value', { at: 'undefined' }, { at: '3' }, 1],
    ['is empty', { at: '' }, { at: '3' }, 1],
  ])('%s', (_, params, queryParams, expected) => {
    const route = { snapshot: { params, queryParams } } as Parameters<typeof getSafeParam>[0];
    expect(getSafeParam(route, 'at', 1, true)).toBe(expected);
  });
});
