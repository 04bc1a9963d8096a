import { channelName, channelNames, splitChannels } from '../device/channels';
import { getDeviceType } from '../device/type-lists';
import type { DeviceRecord, Equipment, KeyBinding } from '../model/device';
import { DEFAULT_ROOM_IMAGE, type Floor, type RoomRecord } from '../model/home';
import type { WidgetSensor } from '../model/widgets';
import { isUnclear } from './devices';
import type { HomeModel } from './home-model';
import {
  type RoomName,
  getFloorList,
  getFormatRoomName,
  getRoomDevices,
  roomsByFloor,
} from './rooms';

/** Switches, sockets and curtain switches: each of their channels has a name and an icon. */
export const hasChannels = (device: Pick<DeviceRecord, 'type'>): boolean =>
  ['switch', 'socket', 'curtain'].includes(getDeviceType(device));

/** The home's devices, or those of a room, and after them the channels of its switches, sockets and curtains. */
export function getAllEquipments(model: HomeModel, roomId?: string): Readonly<Equipment>[] {
  const devices = roomId === undefined ? model.view.devices : getRoomDevices(model, roomId);
  return [
    ...devices.filter((device) => !hasChannels(device)),
    ...devices.filter(hasChannels).flatMap(splitChannels),
  ];
}

/** Names the devices of your list after all their channels. The records themselves stay as they are. */
export function updateEquipmentsName(devices: Readonly<DeviceRecord>[]): void {
  devices.forEach((device, place) => (devices[place] = { ...device, name: fullName(device) }));
}

function fullName(device: Readonly<DeviceRecord>): string | undefined {
  if (hasChannels(device)) return channelNames(device);
  if (getDeviceType(device) !== 'auxiliary') return device.name;
  const keys = Object.values(device.payload ?? {}) as (KeyBinding | undefined)[];
  const names = keys.map((key) => key?.bindDstAddr && channelName(device, key.bindDstEp ?? 1));
  return names.filter(Boolean).join(' ') || device.name;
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
  const room = model.view.roomOf(deviceId);
  return room ? getFormatRoomName(model, room.name) : { floorName: '', roomName: '' };
}

/**
 * What the home-screen widgets show of the home's sensors.
 * @param stored what they were told before, which holds of a device of which the cloud doesn't say what it is
 */
export function getWidgetSensorDevice(
  model: HomeModel,
  stored: readonly WidgetSensor[] = [],
): WidgetSensor[] {
  const shown = model.view.devices
    .filter((device) => getDeviceType(device) === 'sensor')
    .map(({ id, name = '', icon = '', type }) => {
      const floor = parseInt(model.view.roomOf(id)?.name ?? '', 10) || 0;
      return { id, name, icon, type, floor, room: getDeviceRoomName(model, id).roomName };
    });
  return [...shown, ...stored.filter(({ id }) => isUnclear(model, id))];
}

/** The room "0" of all devices that are in no room; undefined when there are none. */
export function getNoRoomDeviceRoom(model: HomeModel): (RoomRecord & { active: 1 }) | undefined {
  if (!model.knowsRooms()) return undefined;
  const ids = model.view.roster
    .filter(({ id, type }) => type !== 'Gateway_COO' && !model.view.roomOf(id))
    .map(({ id }) => id);
  if (!ids.length) return undefined;
  return {
    id: '0',
    name: `7-${model.text.get('manage.default_room')}`,
    // Parts of one device share its id.
    devlists: [...new Set(ids)],
    image: DEFAULT_ROOM_IMAGE,
    active: 1,
  };
}

/** The same room in the form of the rooms overview. */
export const getNoRoomDeviceRoom2 = (model: HomeModel): Floor['rooms'][number] | undefined =>
  getNoRoomDeviceFloorRoom(model)?.rooms[0];

/** The same room on a floor of its own. */
export function getNoRoomDeviceFloorRoom(model: HomeModel): Floor | undefined {
  const room = getNoRoomDeviceRoom(model);
  return room && roomsByFloor(getFloorList(model), [room])[0];
}
