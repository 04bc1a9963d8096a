import { channelIcons } from '../../../utils/device-icon-util';
import { hasChannels } from '../../home/channel-view';
import { getIRDevices } from '../../home/infrared';
import type { ChannelIcon, DeviceRecord } from '../../model/device';

/** What is being named, so that it doesn't stand in its own way. */
export interface Named {
  deviceId: string;
  /** From 1. */
  channel: number;
  /** The device's channels as the screen has them, not yet saved. */
  channels?: readonly Partial<ChannelIcon>[];
}

/** Devices without channels whose names stand in such a list all the same. */
const LISTS_ITS_NAMES: readonly string[] = [
  'TouchPanelGateway',
  'SwitchGateway',
  'VeltaAirCondition',
  'FloorHeating',
  'FreshAir',
];

/** Whether the device, a channel of it or a remote on it bears the name. */
export function bearsName(device: Readonly<DeviceRecord>, name: string, named: Named): boolean {
  const isItself = device.id === named.deviceId;
  if (hasChannels(device) || LISTS_ITS_NAMES.includes(device.type)) {
    const channels = (isItself && named.channels) || channelIcons(device.icon) || [];
    return channels.some(
      (channel, index) => channel?.name === name && !(isItself && index + 1 === named.channel),
    );
  }
  if (device.type === 'IRControl') {
    return getIRDevices(device).some(
      (remote) => remote.name === name && remote.id !== named.deviceId,
    );
  }
  return device.name === name;
}
