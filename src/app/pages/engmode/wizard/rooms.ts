import { isGateway } from '../../../service/device/type-lists';
import { uniqueElements } from '../../../service/engmode/template-devices';
import type { TemplateDevice, TemplateRoom } from '../../../service/model/template';

// The wizard works on the rooms alone. All other lists of devices follow from them, so none can disagree.

export interface Room extends TemplateRoom {
  floor: string;
  devices: TemplateDevice[];
}

export const DEVICES_PER_GATEWAY = 100;
/** The labels of keys that run no scene. */
export const FREE_KEYS = [1, 2, 3, 4, 5, 6] as const;

export const devicesOf = (rooms: readonly Room[]): TemplateDevice[] =>
  rooms.flatMap(({ devices }) => devices);

export const gatewaysOf = (rooms: readonly Room[]): TemplateDevice[] =>
  devicesOf(rooms).filter(({ type }) => isGateway(type));

export const roomTitle = ({ floor, name }: Room): string => `${floor}·${name}`;

export const changeDevices = (
  rooms: readonly Room[],
  change: (device: TemplateDevice) => TemplateDevice,
): Room[] => rooms.map((room) => ({ ...room, devices: room.devices.map(change) }));

/** The stored rooms on floors that bear their names in the user's language. */
export const wizardRooms = (stored: readonly TemplateRoom[], floors: readonly string[]): Room[] =>
  settled(
    stored.map((room) => ({
      ...room,
      floor: floors[Number.parseInt(room.fullName)] ?? floors.at(-1) ?? '',
      devices: room.devices ?? [],
    })),
    floors,
  );

/** With all that follows from something else made anew. A device whose gateway is gone has none. */
export function settled(rooms: readonly Room[], floors: readonly string[]): Room[] {
  const gateways = new Set(gatewaysOf(rooms).map(({ id }) => id));
  const placed = rooms.map((room) => ({
    ...room,
    fullName: `${floors.indexOf(room.floor)}-${room.name}`,
    devlists: room.devices.map(({ id }) => id),
    devTypeLists: uniqueElements(room.devices),
    devices: room.devices.map(({ gatewayId, ...device }) => ({
      ...device,
      ...(gatewayId !== undefined && { gatewayId: gateways.has(gatewayId) ? gatewayId : '' }),
      roomId: room.id,
      roomName: room.name,
      floor: room.floor,
    })),
  }));
  const served = devicesOf(placed).filter(({ id }) => !gateways.has(id));
  return changeDevices(placed, (device) => {
    if (!gateways.has(device.id)) return device;
    const devices = served.filter(({ gatewayId }) => gatewayId === device.id);
    return { ...device, devices, devIdList: devices.map(({ id }) => id) };
  });
}
