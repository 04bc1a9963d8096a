/*
 * Checks how the lists of rooms are put together, with one shared home whose settings each case
 * overrides in part. The page list is compared as a string of ids, so that the order and the gaps
 * are seen at once.
 */
import { DEFAULT_ROOM_IMAGE } from '../../../service/model/home';
import { homeEntries, roomEntries } from './room-entries';

const room = (id: string) => ({ id, name: id, devlists: [], image: DEFAULT_ROOM_IMAGE });
const home = {
  rooms: ['hall', 'kitchen', 'bath', 'study'].map(room),
  noRoom: room('0'),
  all: room('-1'),
  order: [],
  hidden: [],
  first: '',
};

// "gone" is in the order but not among the rooms, so it drops out. "hall" is both hidden and
// first: hiding comes earlier, so it doesn't return at the front.
it.each<[string, Partial<typeof home> & object, string]>([
  ['as the home has them', {}, '-1 0 hall kitchen bath study'],
  [
    'in the user’s order, the others last',
    {
      order: [
        ['2F', ['bath']],
        ['1F', ['gone', 'kitchen']],
      ] as never,
    },
    '-1 0 bath kitchen hall study',
  ],
  [
    'with the room that the user starts with first',
    { first: 'bath' },
    '-1 bath 0 hall kitchen study',
  ],
  [
    'without hidden ones',
    { hidden: ['0', 'hall'] as never, first: 'hall' },
    '-1 kitchen bath study',
  ],
])('the home page has the rooms %s', (_, change, expected) => {
  const ids = homeEntries({ ...home, ...change }).map(({ id }) => id);
  expect(ids.join(' ')).toBe(expected);
});

it('knows which rooms are hidden', () => {
  const entries = roomEntries({ rooms: home.rooms, order: [], hidden: ['bath'] });
  expect(entries.map(({ active }) => active)).toEqual([1, 1, 0, 1]);
});
