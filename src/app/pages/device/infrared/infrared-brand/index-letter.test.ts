/*
 * Checks getFirstEnChar with Latin names, Chinese names and names that belong under no letter.
 */
import { getFirstEnChar } from './index-letter';

it.each([
  ['Solvik', 'S'],
  ['solvik', 'S'],
  ['海风', 'H'],
  ['安达', 'A'],
  ['远山', 'Y'],
  ['紫光', 'Z'],
  ['长河', 'C'],
  ['3Point', undefined],
  ['Élan', undefined],
  ['', undefined],
])('lists the brand "%s" under %s', (name, letter) => expect(getFirstEnChar(name)).toBe(letter));
