/*
 * Checks that numbers and null give false, just as broken text does.
 */
import { parseJson } from './parse-json';

it.each([
  ['[]', []],
  ['{"a":1}', { a: 1 }],
  ['3', false],
  ['null', false],
  ['Hall', false],
  [3, false],
])('reads %o as %o', (text, expected) => {
  expect(parseJson(text)).toEqual(expected);
});
