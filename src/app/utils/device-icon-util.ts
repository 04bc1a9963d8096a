import type { ChannelIcon } from '../service/model/device';
import { parseJson } from './parse-json';
import { isRecord, optional, record, text } from './shape';

const channelIcon = record({ name: optional(text), icon: optional(text) });

/**
 * The names and icons of a device's channels or parts, when its icon field holds such a list.
 * An entry that says nothing is undefined, so that the others keep their places.
 */
export function channelIcons(icon: unknown): (Partial<ChannelIcon> | undefined)[] | undefined {
  // Nearly every icon is a plain name: don't have the parser throw for each.
  const list =
    typeof icon === 'string' && icon.trimStart().startsWith('[') ? parseJson(icon) : icon;
  if (!Array.isArray(list)) return undefined;
  return list.map((entry: unknown) => (isRecord(entry) ? channelIcon(entry) : undefined));
}

/** The name that the icon field holds for a channel (from 0), else for the first one; empty without any. */
export function getNameFromIcon(icon: unknown, channel = 0): string {
  const list = channelIcons(icon);
  return list?.[channel]?.name || list?.[0]?.name || '';
}

/** The name of a device, or of one of its channels (from 0), as its own panel shows it. */
export const getDeviceDisplayName = (
  device?: { name?: string; icon?: unknown } | null,
  channel?: number,
): string => getNameFromIcon(device?.icon, channel) || device?.name || '';
