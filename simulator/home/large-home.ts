import type { ThingEntry } from './records.ts';
import type { SimHome } from './sim-home.ts';

/** A home for measuring: as many two-gang switches as asked for, twenty to a room. */
export function furnishLargeHome(home: SimHome, size: number): void {
  const hub = home.nextSerial('GW');
  const devices: ThingEntry['devices'] = {
    '0000000000000000': {
      id: '0000000000000000',
      type: 'Gateway_COO',
      alive: 1,
      version: { DateCode: '41104' },
    },
  };
  let room = home.addRoom('2-Room 1');
  for (let index = 0; index < size; index++) {
    if (index && index % 20 === 0)
      room = home.addRoom(`${2 + (Math.floor(index / 200) % 5)}-Room ${index / 20 + 1}`);
    const id = home.nextZigbeeId();
    devices[id] = {
      id,
      type: 'Switch_2gang',
      modelId: 'ZEL002',
      alive: 1,
      payload: { status: { 1: 0, 2: 0 } },
    };
    home.placeDevice(room, id, `Switch ${index + 1}`, 'Switch_2gang');
  }
  home.addThing(hub, {
    gateway: { id: hub, type: 'Gateway', alive: 1, payload: {} },
    devices,
    subgateway: {},
    automation: {},
    linkage: {},
  });
}
