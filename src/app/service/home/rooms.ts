import type { DeviceRecord } from '../model/device';
import type { Floor, RoomRecord } from '../model/home';
import type { HomeModel } from './home-model';

/** A room's place in words: its floor, and its own name. */
export interface RoomName {
  floorName: string;
  roomName: string;
}

/** A room's name holds its floor: "2-Kitchen" lies on the third floor of the list. */
const floorIndex = (name: string): string => name.split('-')[0];
const ownName = (name: string): string => name.slice(2);

/** The names of the floors, lowest first, in the user's language. */
export const getFloorList = ({ text }: HomeModel): readonly string[] =>
  text.list('add_room.floors');

export const getFormatRoomName = (model: HomeModel, name: string, floor?: string): RoomName =>
  placeOf(getFloorList(model), name, floor);

/** @param floor its name, where it is known */
function placeOf(floors: readonly string[], name: string, floor?: string): RoomName {
  const index = floorIndex(name);
  return { floorName: floor ?? floors[Number(index)] ?? index, roomName: ownName(name) };
}

export const getRoomById = ({ view }: HomeModel, roomId: string | null | undefined) =>
  view.rooms.find(({ id }) => id === roomId);

export const getRoomByName = ({ view }: HomeModel, roomName: string) =>
  view.rooms.find(({ name }) => name === roomName);

export const isDeviceInRoom = (model: HomeModel, deviceId: string, roomId: string): boolean =>
  getRoomById(model, roomId)?.devlists.includes(deviceId) ?? false;

export function getRoomDevices(model: HomeModel, roomId: string): Readonly<DeviceRecord>[] {
  const ids = new Set(getRoomById(model, roomId)?.devlists);
  const { view } = model;
  return ids.size
    ? view.roster.flatMap(({ id }, place) => (ids.has(id) ? view.at(place) : []))
    : [];
}

export function getRoomNameById(model: HomeModel, roomId: string): RoomName | undefined {
  const name = getRoomById(model, roomId)?.name;
  return name ? getFormatRoomName(model, name) : undefined;
}

const onFloors = (rooms: readonly RoomRecord[]) => rooms.filter(({ name }) => name.includes('-'));

/** The rooms by floor, lowest first. */
export function getConstructedRooms(model: HomeModel): Floor[] {
  const isDevice = (id: string) => model.view.has(id);
  return roomsByFloor(
    getFloorList(model),
    model.view.rooms.map((room) => ({ ...room, devlists: room.devlists.filter(isDevice) })),
  );
}

/** Floors come in the order in which the rooms name them. */
export function roomsByFloor(floors: readonly string[], rooms: readonly RoomRecord[]): Floor[] {
  const built = new Map<string, Floor>();
  for (const { id, name, devlists, image } of onFloors(rooms)) {
    const { floorName, roomName } = placeOf(floors, name);
    const floor = built.get(floorName) ?? { name: floorName, rooms: [] };
    built.set(floorName, floor);
    const devices = [...new Set(devlists)];
    floor.rooms.push({
      id,
      name: roomName,
      floor: floorName,
      devices,
      number: devices.length,
      active: 1,
      image,
    });
  }
  return [...built.values()];
}

/** Each room with its infrared hubs. */
export function getInfraredRoom(model: HomeModel) {
  return onFloors(model.view.rooms).map((room) => {
    const { floorName, roomName } = getFormatRoomName(model, room.name);
    const infrareds = room.devlists.filter((id) => model.view.device(id)?.type === 'IRControl');
    return { id: room.id, name: roomName, floor: floorName, infrareds, num: infrareds.length };
  });
}

/** Whether another room bears this name, on this floor. */
export const duplicateRoomName = (
  roomId: string,
  roomName: string,
  rooms: readonly Pick<RoomRecord, 'id' | 'name'>[],
): boolean => rooms.some(({ id, name }) => id !== roomId && name === roomName);
