/*
 * Works out from rooms, floors and device types which radio would hang on which, and tells it as a
 * gateway's neighbour and child tables. Living Zigbee devices become Radio entries, each gets a
 * parent by signal strength, and the links are then sorted by router and cut into short reports.
 * Nothing is stored, so the same home gives the same tables.
 */
import type { Payload } from './records.ts';
import type { SimHome } from './sim-home.ts';

export const HUB = '0000000000000000';
const GROUND_FLOOR = 2;
/**
 * Sixteen lowercase hex digits, not all zeros; other ids, such as VIRTSECURITYNODE, drop out.
 */
const ZIGBEE_ADDRESS = /^(?!0+$)[\da-f]{16}$/;
/** What hangs on the mains passes messages on. */
const ROUTERS = /^(Velta)?(Scene)?(Switch|Socket|Curtain|Dimmer)_/;
/** A longer table comes in several reports. */
const PER_REPORT = 3;

interface Radio {
  id: string;
  room?: string;
  floor: number;
  isRouter: boolean;
}

/** In dBm: walls take some of it, ceilings more, and what runs on a battery sends softly. */
function strength(one: Radio, other: Radio): number {
  const walls = one.room === other.room ? 0 : other.id === HUB ? 8 : 26;
  const soft = one.isRouter || !walls ? 0 : 28;
  // A battery sensor heard by a router in another room one floor up gets -30 - 26 - 28 - 30 =
  // -114. Only the first radio's battery counts, so the order of the arguments matters.
  return -30 - walls - soft - 30 * Math.abs(one.floor - other.floor);
}

/** The tables of a gateway's radios. Each has joined the router before it that it hears best. */
export function netInfoReports(home: SimHome, serial: string): Payload[] {
  const radios = Object.entries(home.things[serial].devices ?? {})
    .filter(([id]) => ZIGBEE_ADDRESS.test(id) && home.device(id)?.alive)
    .map(([id]): Radio => {
      const room = home.rooms.find(({ deviceIds }) => deviceIds.includes(id));
      // Reads the number at the front of the name: `4-Room 3` is floor 4.
      const floor = room ? Number.parseInt(room.roomName, 10) : GROUND_FLOOR;
      return { id, room: room?.roomId, floor, isRouter: ROUTERS.test(home.device(id)?.type ?? '') };
    });
  const hub: Radio = { id: HUB, floor: GROUND_FLOOR, isRouter: true };
  const routers = [hub, ...radios.filter(({ isRouter }) => isRouter)];
  // A router chooses only among those before it, so no loop can arise, and the hub at the front
  // leaves it at least one choice. Others choose among all routers. On a tie the earlier one
  // stays.
  const parentOf = (radio: Radio) =>
    routers
      .slice(0, radio.isRouter ? routers.indexOf(radio) : undefined)
      .reduce((best, other) => (strength(radio, other) > strength(radio, best) ? other : best));
  const links = radios.map((radio) => {
    const parent = parentOf(radio);
    return { radio, parent, lqi: String(strength(radio, parent)) };
  });

  return routers.flatMap((router) => {
    const above = links.filter(({ radio }) => radio === router);
    const below = links.filter(({ parent }) => parent === router);
    // A router lists its own parent and the routers below it here; what is no router goes into
    // Children instead.
    const Neighbors = [
      ...above.map(({ parent, lqi }) => ({ Address: parent.id, LQI: lqi })),
      ...below.flatMap(({ radio, lqi }) => (radio.isRouter ? { Address: radio.id, LQI: lqi } : [])),
    ];
    const Children = below.flatMap(({ radio, lqi }) =>
      radio.isRouter ? [] : { Address: radio.id, ParentLQI: lqi, ZedLQI: lqi },
    );
    // Seven entries make three reports, starting at 0, 3 and 6; an empty table makes none.
    return Object.entries({ Neighbors, Children }).flatMap(([type, table]) =>
      Array.from({ length: Math.ceil(table.length / PER_REPORT) }, (_, part) => ({
        id: router.id,
        type,
        StartIndex: String(part * PER_REPORT),
        [type]: table.slice(part * PER_REPORT, (part + 1) * PER_REPORT),
      })),
    );
  });
}
