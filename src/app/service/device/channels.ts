import { channelIcons } from '../../utils/device-icon-util';
import type { ChannelIcon, DeviceRecord, Equipment } from '../model/device';
import { getDeviceDefaultIcon } from './icons';
import { VELTA_FIVE_PIN_SOCKET } from './type-derivation';
import { isFreeLocationDevice, isPanelGateway } from './type-lists';

// Channels count from 1 here, as they do in commands and reports.

type Named = Pick<DeviceRecord, 'type' | 'modelId' | 'name' | 'icon'>;

/** The keys that a switch has by its type; 0 for a type that doesn't tell. */
export const keyCount = (type: string): number => Number(/(\d)gang$/.exec(type)?.[1] ?? 0);

function channelCount({ type, modelId }: Named): number {
  if (isFreeLocationDevice(type) || modelId === VELTA_FIVE_PIN_SOCKET) return 1;
  return keyCount(type);
}

/** What the user calls the channels. A panel's list names the panel itself before its two lights. */
function ownChannels({ icon }: Named): (Partial<ChannelIcon> | undefined)[] | undefined {
  const list = channelIcons(icon);
  const first = list?.length === 3 && list[0]?.icon;
  return first && isPanelGateway(first) ? list?.slice(1) : list;
}

export const ownChannel = (device: Named, channel: number): Partial<ChannelIcon> | undefined =>
  ownChannels(device)?.[channel - 1];

/** The channel's own name, else that of the device with the channel's number. */
export function channelName(device: Named, channel: number): string {
  const { name = '' } = device;
  const numbered = channelCount(device) === 1 ? name : `${name}${channel}`;
  return ownChannel(device, channel)?.name || numbered;
}

/** The names that the user gave to the channels or parts, in one text; empty without any. */
export const givenNames = (device: Named): string =>
  (ownChannels(device) ?? []).flatMap((channel) => channel?.name || []).join(' ');

/** The names of all channels in one text. */
export function channelNames(device: Named): string {
  const numbers = Array.from({ length: channelCount(device) }, (_, index) => index + 1);
  const names = numbers.map((channel) => channelName(device, channel)).join(' ');
  return givenNames(device) || names || device.name || '';
}

/** One channel as a device of its own. */
export const channelEntry = (device: Readonly<DeviceRecord>, switchIndex: number): Equipment => ({
  ...device,
  switchIndex,
  name: channelName(device, switchIndex),
  icon: ownChannel(device, switchIndex)?.icon || getDeviceDefaultIcon(device, switchIndex),
});

/** Each channel as a device of its own. A switch that sticks anywhere stays whole. */
export function splitChannels(device: Readonly<DeviceRecord>): Equipment[] {
  if (isFreeLocationDevice(device.type)) {
    return [{ ...channelEntry(device, 1), name: channelNames(device) }];
  }
  return Array.from({ length: channelCount(device) }, (_, index) =>
    channelEntry(device, index + 1),
  );
}

/** The keys of a switch with their names; of these only the one that is named, if any is. */
export const keysOf = (device: Named, only?: number): { channel: number; name: string }[] =>
  Array.from({ length: keyCount(device.type) }, (_, index) => index + 1)
    .filter((channel) => !only || channel === only)
    .map((channel) => ({ channel, name: channelName(device, channel) }));
