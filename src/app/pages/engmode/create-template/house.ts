/*
 * Holds the rules of a template's house: which ids are free, how floors are sorted and what keeps
 * a house from being built. The functions work on the rooms they are given and return new values;
 * nothing given is changed.
 */
import { steps } from '../../../service/intelligent/stored-steps';
import type {
  TemplateAutomation,
  TemplateDevice,
  TemplateScene,
} from '../../../service/model/template';
import { type NameFault, nameFault } from '../wizard/name-faults';
import { DEVICES_PER_GATEWAY, type Room, devicesOf, gatewaysOf } from '../wizard/rooms';

export const MAX_ROOMS = 50;
const MAX_GATEWAYS = 4;

/**
 * An id that isn't a number counts as 0, and so does an empty list, which makes 1 the first id.
 */
const highest = (records: readonly { id: string }[]): number =>
  Math.max(0, ...records.map(({ id }) => Number(id) || 0));

export const newRoom = (id: number, name: string, floor: string): Room => ({
  id: String(id),
  name,
  floor,
  type: 'living',
  fullName: '',
  devlists: [],
  devices: [],
});

export const nextRoomId = (rooms: readonly Room[]): number => highest(rooms) + 1;

/** The ids that a new device must not inherit, because something still means an old one by them. */
export function namedIds(
  rooms: readonly Room[],
  scenes: readonly TemplateScene[],
  automations: readonly TemplateAutomation[],
): ReadonlySet<string> {
  const lists = [
    ...scenes.map(({ lists }) => lists),
    ...automations.flatMap(({ trigger, action }) => [trigger, action]),
    ...gatewaysOf(rooms).map(({ payload }) => payload?.mainParams),
  ];
  const named = lists.flatMap((list) => steps(list)).filter(({ type }) => type !== 'scene');
  return new Set(named.map(({ id }) => String(id)));
}

export function nextDeviceId(
  devices: readonly TemplateDevice[],
  named: ReadonlySet<string>,
): string {
  let id = highest(devices) + 1;
  while (named.has(String(id))) id++;
  return String(id);
}

/** From the roof down; "Other", the last of the labels, lies as low as the first. */
export function withFloor(
  floors: readonly string[],
  added: string,
  labels: readonly string[],
): string[] {
  // With five labels the last has index 4, and 4 % 4 is 0, the height of the first. The sort is
  // stable, so the added floor goes before another of its height.
  const height = (floor: string) => labels.indexOf(floor) % (labels.length - 1);
  return [added, ...floors].sort((a, b) => height(b) - height(a));
}

export function roomFault(room: Room, rooms: readonly Room[]): NameFault | undefined {
  // Names need to differ only within a floor; another floor may repeat them.
  const neighbours = rooms.filter(({ floor }) => floor === room.floor);
  const names = neighbours.map(({ name }) => name);
  return nameFault(names, neighbours.indexOf(room));
}

/** Why the house can't be built, as the code of a text under "engmode.". */
export function houseFault(rooms: readonly Room[]): string | undefined {
  const gateways = gatewaysOf(rooms).length;
  if (rooms.some((room) => roomFault(room, rooms))) return 'exist_invalid_room';
  if (!gateways) return 'add_gateway_tip';
  if (gateways > MAX_GATEWAYS) return 'gateway_limit';
  // Gateways don't use up places: two of them allow twice DEVICES_PER_GATEWAY other devices in the
  // house, however these are spread over the rooms.
  const others = devicesOf(rooms).length - gateways;
  return others > DEVICES_PER_GATEWAY * gateways ? 'device_limit' : undefined;
}
