/*
 * Checks on 200 rooms that looks differ between neighbours and outlast changes to the list.
 */
import { roomLooks } from './room-looks';

describe('the looks of rooms', () => {
  const ids = Array.from({ length: 200 }, (_, index) => `room-${index}`);
  const given = roomLooks(ids);

  // A room put in between has six neighbours, three on each side, which leaves at least one of the
  // seven cuts free.
  const inMiddle = ids.toSpliced(100, 0, 'new');
  it.each([
    ['hour', ids],
    ['cut', ids],
    ['hour', inMiddle],
    ['cut', inMiddle],
  ] as const)('differ in their %s among any four in a row', (aspect, rooms) => {
    const looks = roomLooks(rooms, given);
    const all = rooms.map((id) => looks[id]![aspect]);
    const alike = all.filter((each, at) => all.slice(at + 1, at + 4).includes(each));
    expect(alike).toEqual([]);
  });

  it('stay as they are when a room comes or goes', () => {
    expect(roomLooks(inMiddle, given)).toMatchObject(given);
    expect(given).toMatchObject(roomLooks(ids.toSpliced(100, 1), given));
  });
});
