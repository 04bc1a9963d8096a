/*
 * Checks arrangeFloors with two floors, of which the second has no saved order in any row.
 */
import type { Floor } from '../../../service/model/home';
import { arrangeFloors } from './floors';

const floors = [
  { name: '1F', rooms: ['hall', 'kitchen', 'bath', 'study'].map((id) => ({ id })) },
  { name: '2F', rooms: ['attic', 'gym'].map((id) => ({ id })) },
] as Floor[];

// In the second row study has rank 1, while hall and bath share rank 3, the length of the order,
// and keep their sequence. Kitchen is ranked first but hidden, so it ends last.
it.each<[string, [string, string[]][], string]>([
  ['in the home’s order', [], 'hall kitchen bath study / attic gym'],
  [
    'in the user’s order, hidden ones last',
    [['1F', ['kitchen', 'study', 'gone']]],
    'study hall bath kitchen / attic gym',
  ],
  [
    'in the home’s order when the floors have other names',
    [['一楼', ['study']]],
    'hall kitchen bath study / attic gym',
  ],
])('the rooms of each floor stand %s', (_, order, expected) => {
  const arranged = arrangeFloors(floors, order, ['kitchen', 'attic']);
  expect(arranged.map(({ rooms }) => rooms.map(({ id }) => id).join(' ')).join(' / ')).toBe(
    expected,
  );
  // Attic is hidden yet stays first, as an unordered floor isn't sorted.
  expect(arranged[1].rooms.map(({ active }) => active)).toEqual([0, 1]);
});
