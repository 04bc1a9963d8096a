import type { DeviceRecord } from '../model/device';
import { getIRDevices, hasRoomFor, withRemote } from './infrared';

const remote = (rid: string, name = rid) =>
  ({ rid, roomId: '7', id: `${rid}-7`, type: 'tv', name }) as DeviceRecord;
const second = { id: '9', irDevices: [remote('a', 'old a'), remote('c')] };
const hub = {
  icon: JSON.stringify({ rooms: [{ irDevices: [remote('b'), remote('a')] }, second] }),
};
const names = (icon: string) => getIRDevices({ icon }).map(({ name }) => name);

describe('a list of remotes with a second entry', () => {
  it.each([
    ['loses a deleted one for good', withRemote(hub, remote('a'), true), ['b', 'c']],
    [
      'has one with new codes in its place',
      withRemote(hub, remote('x'), false, 'a-7'),
      ['b', 'x', 'c'],
    ],
    [
      'keeps one of two with the same codes',
      withRemote(hub, remote('a', 'B'), false, 'b-7'),
      ['B', 'c'],
    ],
  ])('%s', (_, icon, left) => expect(names(icon)).toEqual(left));

  it('leaves that entry as it is for any other change', () => {
    expect(JSON.parse(withRemote(hub, remote('a', 'new a'))).rooms[1]).toEqual(second);
  });
});

it.each(['IRControl', '{}', '{"rooms":[]}'])(
  'a hub with the icon %s takes its first remote',
  (icon) => {
    expect(names(withRemote({ icon }, remote('a')))).toEqual(['a']);
  },
);

it.each([
  [3583, true],
  [3584, false],
])('a list of %i characters has room: %s', (length, hasRoom) => {
  const name = '扇'.repeat(length - withRemote({}, remote('a', '')).length);
  expect(hasRoomFor({}, remote('a', name))).toBe(hasRoom);
});
