import type { HomeService } from '../../service/home.service';
import type { DeviceRecord } from '../../service/model/device';
import type { ForcedUpgradeItem } from '../../service/upgrade-ota.service';

/** One device of the firmware dialog. */
export interface FirmwareEntry {
  id: string;
  /** "1FKitchen - Ceiling light" */
  title: string;
  /** What is new, line by line. */
  info: readonly string[];
}

type Home = Pick<
  HomeService,
  | 'getDeviceById'
  | 'getDeviceDefaultName'
  | 'getDeviceRoomId'
  | 'getRoomNameById'
  | 'updateEquipmentsName'
>;

/** Gateways first. A device that is offline, or gone, can't be upgraded and is left out. */
export function firmwareEntries(items: readonly ForcedUpgradeItem[], home: Home): FirmwareEntry[] {
  const isGateway = ({ type }: ForcedUpgradeItem) => type.includes('Gateway');
  const gateways = items
    .filter(isGateway)
    .map((item) => entry(item, home.getDeviceDefaultName(item.type) ?? item.type, home));

  const upgradable = items.filter((item) => !isGateway(item) && home.getDeviceById(item.id)?.alive);
  const devices = upgradable.map(({ id }): DeviceRecord => home.getDeviceById(id)!);
  home.updateEquipmentsName(devices);
  return [
    ...gateways,
    ...upgradable.map((item, place) => entry(item, devices[place].name ?? item.type, home)),
  ];
}

function entry({ id, info }: ForcedUpgradeItem, name: string, home: Home): FirmwareEntry {
  const room = home.getRoomNameById(home.getDeviceRoomId(id) ?? '');
  return { id, info, title: room ? `${room.floorName}${room.roomName} - ${name}` : name };
}
