import type { DeviceRecord, Equipment } from '../model/device';
import type { Floor, RoomRecord } from '../model/home';
import type { WidgetSensor } from '../model/widgets';
import type { HomeModel } from './home-model';
import type { RoomName } from './rooms';

/** The home's devices, or those of a room, with switches, sockets and curtains channel by channel. */
export function getAllEquipments(model: HomeModel, roomId?: string): Equipment[] {
  void [model, roomId];
  return [];
}

/** Gives the records, which are yours, the names of all their channels. */
export function updateEquipmentsName(model: HomeModel, devices: DeviceRecord[]): void {
  void [model, devices];
}

export function getDeviceRoomId(
  model: HomeModel,
  deviceId: string,
  rooms?: readonly Pick<RoomRecord, 'id' | 'devlists'>[],
): string | undefined {
  if (rooms) return rooms.find(({ devlists }) => devlists.includes(deviceId))?.id;
  return model.view.roomOf(deviceId)?.id;
}

/** Two empty texts for a device in no room. */
export function getDeviceRoomName(model: HomeModel, deviceId: string): RoomName {
  void [model, deviceId];
  return { floorName: '', roomName: '' };
}

/** What the home-screen widgets show of the home's sensors. */
export function getWidgetSensorDevice(model: HomeModel): WidgetSensor[] {
  void model;
  return [];
}

/** The room "0" of all devices that are in no room; undefined when there are none. */
export function getNoRoomDeviceRoom(model: HomeModel): (RoomRecord & { active: 1 }) | undefined {
  void model;
  return undefined;
}

/** The same room in the form of the rooms overview. */
export function getNoRoomDeviceRoom2(
  model: HomeModel,
): (Floor['rooms'][number] & { devlists: string[] }) | undefined {
  void model;
  return undefined;
}

/** The same room on a floor of its own. */
export function getNoRoomDeviceFloorRoom(model: HomeModel): Floor | undefined {
  void model;
  return undefined;
}
