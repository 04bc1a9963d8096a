/*
 * Checks that a code leads to the right place text, also when it is a number, stands twice or is
 * unknown.
 */
import { describe, expect, it } from 'vitest';
import { placeOfCode, places } from './places';

/**
 * Town shares 101 with its city, and the city wins; 301 stands in two provinces, and the later
 * wins.
 */
const provinces = places([
  null,
  {
    n: 'Zhejiang',
    c: [
      { n: 'Hangzhou', a: 101, c: [{ n: 'Town', a: 101 }, { n: 'Xihu', a: '102' }, { n: 'Old' }] },
      { n: 'Ningbo', a: '201' },
      { n: 'Twice', a: '301' },
    ],
  },
  { n: 'Anhui', c: [{ n: 'Twice', a: '301', c: [] }] },
]);

describe('the place of an area code', () => {
  it.each([
    ['101', 'Zhejiang·Hangzhou'],
    ['102', 'Zhejiang·Hangzhou·Xihu'],
    ['201', 'Zhejiang·Ningbo'],
    ['301', 'Anhui·Twice'],
    ['999', undefined],
    ['', undefined],
  ])('"%s" is %s', (code, place) => expect(placeOfCode(provinces, code)).toBe(place));
});
