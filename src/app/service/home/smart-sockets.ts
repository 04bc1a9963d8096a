import { givenNames } from '../device/channels';
import { isSpsDevice } from '../device/type-lists';
import type { DeviceRecord } from '../model/device';
import { getDeviceRoomName } from './channel-view';
import type { HomeModel } from './home-model';

/** As many Bluetooth devices, smart sockets among them, as a home can have. */
const MOST_BLUETOOTH_DEVICES = 30;

const isSmartSocket = (device?: Pick<DeviceRecord, 'type'>) => device?.type === 'BlemeshGateway';

/** The Bluetooth devices that need a smart socket, with all their names, and their rooms. */
export function getSPSChilds(
  model: HomeModel,
  device?: Pick<DeviceRecord, 'type'>,
): (DeviceRecord & { roomName?: string })[] {
  if (!isSmartSocket(device)) return [];
  // Any of the sockets reaches them all.
  return model.view.devices
    .filter(({ type }) => isSpsDevice(type))
    .map((child) => {
      const { floorName, roomName } = getDeviceRoomName(model, child.id);
      const name = givenNames(child) || child.name;
      return { ...child, name, ...(floorName && { roomName: `${floorName}-${roomName}` }) };
    });
}

/** The home has as many Bluetooth devices as it can have. */
export const isBleDeviceOverLimited = ({ view }: HomeModel): boolean =>
  view.devices.filter((device) => isSmartSocket(device) || isSpsDevice(device.type)).length >=
  MOST_BLUETOOTH_DEVICES;
