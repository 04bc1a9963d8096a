/*
 * Runs `roomLooks` over two hundred made-up ids and checks that near neighbours differ and that an
 * id added at the end changes no earlier look.
 */
import { roomLooks } from './room-looks';

describe('the looks of rooms', () => {
  const ids = Array.from({ length: 200 }, (_, index) => `room-${index}`);

  it.each(['hour', 'cut'] as const)('differ in their %s among any four in a row', (aspect) => {
    const all = [...roomLooks(ids).values()].map((look) => look[aspect]);
    // Looking ahead is enough, as a pair is met from its earlier member.
    const alike = all.filter((each, at) => all.slice(at + 1, at + 4).includes(each));
    expect(alike).toEqual([]);
  });

  it('stay as they are when a room is added', () => {
    expect([...roomLooks([...ids, 'new'])].slice(0, -1)).toEqual([...roomLooks(ids)]);
  });
});
