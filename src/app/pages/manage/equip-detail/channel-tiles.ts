import { channelName, keyCount } from '../../../service/device/channels';
import { canDeviceChangeIcon, getDeviceDefaultIcon } from '../../../service/device/icons';
import { VELTA_FIVE_PIN_SOCKET } from '../../../service/device/type-derivation';
import {
  getDeviceType,
  isFreeLocationDevice,
  isPanelGateway,
  isThermostatMultiDevice,
  isWifiDevice,
} from '../../../service/device/type-lists';
import { hasChannels } from '../../../service/home/channel-view';
import type { ChannelIcon, DeviceRecord } from '../../../service/model/device';
import type { Texts } from '../../../service/text.service';
import { channelIcons } from '../../../utils/device-icon-util';

type Device = Readonly<DeviceRecord>;

/** An entry of the list in a device's icon field. What else it holds is written back with it. */
export interface ChannelTile extends ChannelIcon {
  supportIcon?: boolean;
  switchIndex?: number;
}

/** What stands at the top of the page, and says who the device is. */
export type Identity =
  /** One name and icon. */
  | 'card'
  /** A name and an icon for each channel or part. */
  | 'channels'
  /** What each key is bound to. */
  | 'keys'
  | 'sceneKeys';

export function identityOf(device: Device): Identity {
  const group = getDeviceType(device);
  if (group === 'scene') return 'sceneKeys';
  if (group === 'auxiliary' || device.type.startsWith('BlemeshFreeLocationSwitch')) return 'keys';
  const isSplit = isPanelGateway(device.type) || isThermostatMultiDevice(device);
  return isSplit || hasChannels(device) ? 'channels' : 'card';
}

/** @param channel from 0; none for the card */
export function canChooseIcon(device: Device, channel?: number): boolean {
  const { type } = device;
  if (isPanelGateway(type)) return !!channel;
  const isFixed =
    isWifiDevice(type) || isThermostatMultiDevice(device) || getDeviceType(device) === 'curtain';
  return !isFixed && canDeviceChangeIcon(type);
}

/**
 * The channels as they are stored, else as the cards show those of a device that has no list.
 * @param parts all records with the device's id
 */
export function getSubDeviceIconInfo(
  device: Device,
  parts: readonly Device[],
  texts: Texts,
): ChannelTile[] {
  const usual = defaultTiles(device, parts, texts);
  const stored = channelIcons(device.icon);
  if (!stored?.length) return usual;
  return stored.map((tile, index) => ({
    ...tile,
    name: String(tile?.name ?? usual[index]?.name ?? ''),
    icon: tile?.icon || usual[index]?.icon || 'VeltaSwitch_1gang',
  }));
}

/** What a gateway on the wall is called at first: in English, one word. */
export const gatewayName = (type: string, texts: Texts): string =>
  texts.get(`device_type.${type}`).replaceAll(' ', '');

function defaultTiles(device: Device, parts: readonly Device[], texts: Texts): ChannelTile[] {
  const { type, modelId } = device;
  if (isPanelGateway(type)) {
    const light = (switchIndex: number) => ({
      name: `${texts.get('device_type.light')}${switchIndex}`,
      icon: 'VeltaSwitch_1gang',
      switchIndex,
      supportIcon: true,
    });
    return [{ name: gatewayName(type, texts), icon: type, supportIcon: false }, light(1), light(2)];
  }
  if (isThermostatMultiDevice(device)) {
    return parts.map(({ name = '', type: icon }) => ({ name, icon }));
  }
  const isOne = modelId === VELTA_FIVE_PIN_SOCKET || isFreeLocationDevice(type);
  return Array.from({ length: isOne ? 1 : keyCount(type) }, (_, index) => ({
    name: channelName({ ...device, icon: '' }, index + 1),
    icon: getDeviceDefaultIcon(device, index + 1),
  }));
}
