import type { ChannelIcon } from '../model/device';
import { parseJson } from '../../utils/parse-json';

/**
 * The names and icons of a device's channels or parts, when its icon field holds such a list.
 * An entry that says nothing is undefined, so that the others keep their places.
 */
export function channelIcons(icon: unknown): (Partial<ChannelIcon> | undefined)[] | undefined {
  // Nearly every icon is a plain name: don't have the parser throw for each.
  const list = typeof icon === 'string' && icon.trimStart().startsWith('[') && parseJson(icon);
  if (!Array.isArray(list)) return undefined;
  return list.map((entry: unknown) => (entry && typeof entry === 'object' ? entry : undefined));
}
