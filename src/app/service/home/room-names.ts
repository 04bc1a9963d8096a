import { lengthRules, removeForbidden, textLength } from '../../utils/input-rules';

export const MOST_ROOMS = 50;
/** Places in the list of floors. */
export const GROUND_FLOOR = 2;
const OTHER_FLOOR = 7;

/** What the room of the devices without a room is called, in either language. */
const RESERVED = ['Default room', '默认房间'];

/** The name as cloud and gateway keep it: "2-Kitchen". */
export const fullRoomName = (floor: number, name: string): string => `${floor}-${name}`;

/** A name that tells no floor lies on "Other". */
export function splitRoomName(fullName: string): { floor: number; name: string } {
  return /^[0-7]-/.test(fullName)
    ? { floor: Number(fullName[0]), name: fullName.slice(2) }
    : { floor: OTHER_FLOOR, name: fullName };
}

/** What is wrong with a trimmed name, as a text of "errors". */
export function roomNameFault(name: string, language: string): string | undefined {
  if (!name) return 'no_room_name';
  if (textLength(name) > lengthRules.room_name) return 'room_name_length';
  if (removeForbidden(name, language) !== name) return 'name_special_char';
  return RESERVED.includes(name) ? 'name_no_default' : undefined;
}

/** "New Room3": numbered on from the rooms that are called so, and free on every floor. */
export function proposedRoomName(stem: string, rooms: readonly { name: string }[]): string {
  const alike = rooms.map(({ name }) => splitRoomName(name).name).filter((it) => it.includes(stem));
  let number = alike.length + 1;
  while (alike.includes(stem + number)) number++;
  return stem + number;
}
