import { splitChannels } from '../../../../service/device/channels';
import { rowOf } from '../../../../service/device/device-types';
import { getThermostatMultiEquipmentName } from '../../../../service/device/show-type';
import { isPanelGateway } from '../../../../service/device/type-lists';
import { hasChannels } from '../../../../service/home/channel-view';
import type { DeviceRecord, Equipment } from '../../../../service/model/device';
import type { RoomRecord } from '../../../../service/model/home';
import type { WidgetCardType, WidgetItem } from '../../../../service/model/widgets';
import { channelIcons } from '../../../../utils/device-icon-util';

export interface CardKind {
  type: WidgetCardType;
  /** How many keys the phone's widget has. */
  capacity: number;
  /** Its heading, in keys of the "center.widget" texts. */
  heading: readonly string[];
}

export const CARD_KINDS: Record<'android_os' | 'ios', readonly CardKind[]> = {
  android_os: [
    { type: 'android_device_1', capacity: 4, heading: ['device_ctl', 'key4'] },
    { type: 'android_device_2', capacity: 8, heading: ['device_ctl', 'key8'] },
    { type: 'android_scene_1', capacity: 5, heading: ['scene_quick_start'] },
  ],
  ios: [
    { type: 'ios_device', capacity: 8, heading: ['device_ctl'] },
    { type: 'ios_scene', capacity: 8, heading: ['scene_quick_start'] },
  ],
};

/** What can be put on a card, under the name by which it is offered. */
export interface Offer {
  label: string;
  item: WidgetItem;
  roomId?: string;
}

/** Channels differ by their number, the parts of a thermostat by their type, remotes by their hub. */
export function isSameItem(one: WidgetItem, other: WidgetItem): boolean {
  if (one.id !== other.id || one.type !== other.type) return false;
  if (other.irDeviceId) return one.irDeviceId === other.irDeviceId;
  return one.switchIndex === undefined || one.switchIndex === other.switchIndex;
}

/** Where the icon is a list of parts, name and icon are those of the item's own part. */
export function deviceItem(device: Partial<WidgetItem> & Pick<WidgetItem, 'id'>): WidgetItem {
  const { id, type, switchIndex, irDeviceId } = device;
  const parts = channelIcons(device.icon);
  const part = parts?.find((each) => each?.icon === type);
  const icon = (parts ? type : device.icon) || undefined;
  return { id, name: part?.name || device.name || '', icon, type, switchIndex, irDeviceId };
}

export const sceneItem = ({ id, name = '', icon }: Partial<WidgetItem>): WidgetItem => ({
  id: id ?? '',
  name,
  icon: icon || 'at-home',
});

/** The devices that are in a room, then their channels. Of two rooms that list one, the later has it. */
export function deviceOffers(
  devices: readonly Readonly<DeviceRecord>[],
  rooms: readonly Pick<RoomRecord, 'id' | 'devlists'>[],
): Offer[] {
  const roomOf = new Map(rooms.flatMap(({ id, devlists }) => devlists.map((each) => [each, id])));
  const usable = devices
    .filter(({ id, name, type }) => name && roomOf.has(id) && !isPanelGateway(type))
    .map((device): Equipment => {
      if (!rowOf(device.type)) return { ...device, type: 'Switch_1gang' };
      return device.type === 'IRControl' ? { ...device, icon: 'IRControl' } : device;
    });
  return [
    ...usable.filter((device) => !hasChannels(device)),
    ...usable.filter(hasChannels).flatMap(splitChannels),
  ].map((entry) => ({
    label: getThermostatMultiEquipmentName(entry) ?? '',
    item: deviceItem(entry),
    roomId: roomOf.get(entry.id),
  }));
}
