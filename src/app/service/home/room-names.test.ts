/*
 * Checks the rules for a room's name, the numbering of proposed names and the splitting off of the
 * floor.
 */
import { describe, expect, it } from 'vitest';
import { proposedRoomName, roomNameFault, splitRoomName } from './room-names';

describe('the name of a room', () => {
  // The limit is 20, and a Chinese character counts as two: ten fit, eleven do not. Reserved names
  // are matched by case.
  it.each([
    ['', 'en', 'no_room_name'],
    ['a'.repeat(20), 'en', undefined],
    ['a'.repeat(21), 'en', 'room_name_length'],
    ['厅'.repeat(10), 'zh', undefined],
    ['厅'.repeat(11), 'zh', 'room_name_length'],
    ['Walk-in', 'en', 'name_special_char'],
    ['Guest room', 'zh', 'name_special_char'],
    ['Default room', 'en', 'name_no_default'],
    ['默认房间', 'en', 'name_no_default'],
    ['default room', 'en', undefined],
  ])('"%s" in %s: %s', (name, language, fault) => {
    expect(roomNameFault(name, language)).toBe(fault);
  });

  // Second row: one alike gives 2, which is taken, so 3. Third: three alike give 4, also taken, so
  // 5.
  it.each([
    [[], 'New Room1'],
    [['2-New Room2', '5-Hall'], 'New Room3'],
    [['2-My New Room', '3-New Room3', '4-New Room4'], 'New Room5'],
  ])('beside %j is proposed as %s', (names, proposed) => {
    const rooms = names.map((name) => ({ name }));
    expect(proposedRoomName('New Room', rooms)).toBe(proposed);
  });

  it('loses no letter where it tells no floor', () => {
    expect(splitRoomName('0-Cellar')).toEqual({ floor: 0, name: 'Cellar' });
    expect(splitRoomName('Shed')).toEqual({ floor: 7, name: 'Shed' });
  });
});
