import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import type { DeviceRecord } from '../model/device';

/** What the icon text of an infrared hub holds. */
interface HubIcon {
  rooms?: unknown;
  [other: string]: unknown;
}

/** The remotes that an infrared hub keeps. The cloud stores them as the hub's icon text. */
export function getIRDevices(hub?: Pick<DeviceRecord, 'icon'> | null): DeviceRecord[] {
  const icon = readIcon(hub?.icon);
  const rooms = icon && Array.isArray(icon.rooms) ? icon.rooms.filter(isRecord) : [];
  const remotes = new Map<string, DeviceRecord>();
  for (const remote of rooms.flatMap((room) => room['irDevices']).filter(isRecord)) {
    const id = `${remote['rid']}-${remote['roomId']}`;
    if (!remotes.has(id)) remotes.set(id, { ...(remote as unknown as DeviceRecord), id });
  }
  return [...remotes.values()];
}

/** The hub's icon text with one remote put in, replaced or taken out. */
export function withRemote(
  hub: Pick<DeviceRecord, 'icon'>,
  remote?: DeviceRecord,
  isDelete = false,
): string {
  const remotes = getIRDevices(hub);
  if (remote) {
    const place = remotes.findIndex(({ id }) => id === remote.id);
    const replaced = isDelete ? [] : [remote];
    remotes.splice(place < 0 ? remotes.length : place, place < 0 ? 0 : 1, ...replaced);
  }
  const icon = readIcon(hub.icon);
  if (!icon) return JSON.stringify({ rooms: [{ irDevices: remotes }] });
  if (!Array.isArray(icon.rooms) || !icon.rooms.length) return JSON.stringify(icon);
  const [first, ...others] = icon.rooms as object[];
  return JSON.stringify({ ...icon, rooms: [{ ...first, irDevices: remotes }, ...others] });
}

/** The hub's icon text with all its remotes in another room; nothing for a hub that keeps none. */
export function movedHub(hub: Pick<DeviceRecord, 'icon'>, roomId: string): string | undefined {
  const icon = readIcon(hub.icon);
  if (!icon || !Array.isArray(icon.rooms)) return undefined;
  const rooms = icon.rooms.filter(isRecord).map(({ irDevices, ...room }) => ({
    ...room,
    id: roomId,
    irDevices: Array.isArray(irDevices)
      ? irDevices.filter(isRecord).map((remote) => ({ ...remote, roomId }))
      : irDevices,
  }));
  return JSON.stringify({ ...icon, rooms });
}

/** Most hubs have no remotes, and the name of an icon: don't have the parser throw for each. */
const readIcon = (icon: string | undefined): HubIcon | false =>
  !!icon?.trimStart().startsWith('{') && (parseJson(icon) as HubIcon | false);
