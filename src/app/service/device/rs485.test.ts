/*
 * Checks the pure functions behind the serial buses: withEntry for adding and changing a device,
 * readConfigs for a gateway's report and mapConfigsToRooms for grouping. They return new lists, so
 * the cases can share BUSES. The helper brief turns a result into one line such as "3 curtain ab,
 * 1 heat c", and passes an error key through unchanged.
 */
import type { RS485Config } from '../model/device';
import { mapConfigsToRooms, readConfigs, withEntry } from './rs485';

const device = (rs485_addr: string, room_id = 'unassigned') => ({
  rs485_addr,
  type: 'curtain',
  name: '',
  icon: null,
  room_id,
});
const brief = (configs: readonly RS485Config[] | string) =>
  typeof configs === 'string'
    ? configs
    : configs
        .map(
          ({ port, lib, devices }) =>
            `${port} ${lib} ${devices.map((it) => it.rs485_addr).join('')}`,
        )
        .join(', ');

const BUSES = [
  { port: 3, lib: 'curtain', devices: [device('a'), device('b')] },
  { port: 1, lib: 'heat', devices: [device('c')] },
];

// The columns are the new entry, the old place if a device is changed, and the result. The old
// device is taken out before the new one is added: changing "1 c" to curtain empties port 1, which
// is forgotten and comes back with the new protocol, whereas on port 3 the remaining b still holds
// it to curtain.
it.each([
  ['a new device at the end of its port', '3 curtain d', '', '3 curtain abd, 1 heat c'],
  ['an address that another port has', '2 heat a', '', '3 curtain ab, 1 heat c, 2 heat a'],
  ['no address twice on a port', '3 curtain a', '', 'rs485_address_taken'],
  ['no second protocol on a port', '3 heat d', '', 'rs485_other_protocol'],
  ['no other protocol for one of two', '3 heat a', '3 a', 'rs485_other_protocol'],
  ['a changed device last', '3 curtain a', '3 a', '3 curtain ba, 1 heat c'],
  ['another protocol for the only one', '1 curtain c', '1 c', '3 curtain ab, 1 curtain c'],
  ['a move that frees a port', '3 curtain c', '1 c', '3 curtain abc'],
  ['a changed device that is gone as a new one', '1 heat x', '1 x', '3 curtain ab, 1 heat cx'],
])('the serial buses take %s', (_, added, was, expected) => {
  const [port, lib, address] = added.split(' ');
  // Read by position, so port and address must be one character each here.
  const old = was ? { port: Number(was[0]), address: was[2] } : undefined;
  expect(brief(withEntry(BUSES, { port: Number(port), lib, device: device(address) }, old))).toBe(
    expected,
  );
});

it('changes no device that has the same address on another port', () => {
  const buses = [BUSES[0], { port: 1, lib: 'heat', devices: [device('a'), device('c')] }];
  const entry = { port: 1, lib: 'heat', device: device('d') };
  expect(brief(withEntry(buses, entry, { port: 1, address: 'a' }))).toBe('3 curtain ab, 1 heat cd');
});

// The second entry for port 2 is refused because the port already speaks curtain; the third agrees
// with it and its device joins the first. An empty icon becomes null and an empty room
// "unassigned".
it('reads what a gateway reports, as far as it can be addressed', () => {
  const configs = readConfigs([
    {
      port: 2,
      lib: 'curtain',
      devices: [{ rs485_addr: '7', type: 'curtain', icon: '', room_id: '' }, {}, null],
    },
    { port: 4, devices: [device('8')] },
    { port: 2, lib: 'heat', devices: [device('6')] },
    { port: 2, lib: 'curtain', devices: [device('9')] },
    null,
  ]);
  expect(configs).toEqual([{ port: 2, lib: 'curtain', devices: [device('7'), device('9')] }]);
  expect(readConfigs(undefined)).toEqual([]);
});

// The address stays the number 5 and is compared as text. With a strict comparison nothing would
// be removed, and the result would be "1 heat 56".
it('finds a device whose address was reported as a number', () => {
  const configs = readConfigs([{ port: 1, lib: 'heat', devices: [{ rs485_addr: 5 }] }]);
  const entry = { port: 1, lib: 'heat', device: device('6') };
  expect(brief(withEntry(configs, entry, { port: 1, address: '5' }))).toBe('1 heat 6');
});

// Sorted as texts, "30" would come before "7". The two rooms without a number rank equal and keep
// the order in which they appear.
it('lists rooms by their numbers, and the others after them', () => {
  const devices = ['unassigned', '30', 'gone', '7', '30'].map((room) => device('a', room));
  const rooms = mapConfigsToRooms([{ port: 1, lib: 'heat', devices }]);
  expect(rooms.map(({ roomId, entries }) => `${roomId} ${entries.length}`)).toEqual([
    '7 1',
    '30 2',
    'unassigned 1',
    'gone 1',
  ]);
});
