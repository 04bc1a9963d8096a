import { parseJson } from '../../utils/parse-json';
import { isRecord } from '../../utils/shape';
import type { DeviceRecord } from '../model/device';

/** What the icon text of an infrared hub holds. */
interface HubIcon {
  rooms?: unknown;
  [other: string]: unknown;
}

export const remoteId = (rid: unknown, roomId: unknown): string => `${rid}-${roomId}`;
const idOf = ({ rid, roomId }: Record<string, unknown>) => remoteId(rid, roomId);

/** The remotes that an infrared hub keeps. The cloud stores them as the hub's icon text. */
export function getIRDevices(hub?: Pick<DeviceRecord, 'icon'> | null): DeviceRecord[] {
  const icon = readIcon(hub?.icon);
  const rooms = icon && Array.isArray(icon.rooms) ? icon.rooms.filter(isRecord) : [];
  const remotes = new Map<string, DeviceRecord>();
  for (const remote of rooms.flatMap((room) => room['irDevices']).filter(isRecord)) {
    const id = idOf(remote);
    if (!remotes.has(id)) remotes.set(id, { ...(remote as unknown as DeviceRecord), id });
  }
  return [...remotes.values()];
}

/**
 * The hub's icon text with one remote put in, replaced or taken out. The first entry holds the whole list.
 * @param formerId the id under which it stands there, when it has got another
 */
export function withRemote(
  hub: Pick<DeviceRecord, 'icon'>,
  remote?: DeviceRecord,
  isDelete = false,
  formerId = remote?.id,
): string {
  const held = getIRDevices(hub).filter(({ id }) => id === formerId || id !== remote?.id);
  const place = held.findIndex(({ id }) => id === formerId);
  const put = remote && !isDelete ? [remote] : [];
  const irDevices = place < 0 ? [...held, ...put] : held.toSpliced(place, 1, ...put);

  const icon = readIcon(hub.icon);
  if (!icon || !Array.isArray(icon.rooms) || !icon.rooms.length) {
    return JSON.stringify({ rooms: [{ irDevices }] });
  }
  const [first, ...others] = icon.rooms as object[];
  const goneId = isDelete || formerId !== remote?.id ? formerId : undefined;
  const rest = others.map((room) => withoutRemote(room, goneId));
  return JSON.stringify({ ...icon, rooms: [{ ...first, irDevices }, ...rest] });
}

/** Left in a later entry, it would come back with the next reading. */
function withoutRemote(room: unknown, id: string | undefined): unknown {
  if (!isRecord(room) || !Array.isArray(room['irDevices'])) return room;
  const stays = (remote: unknown) => !isRecord(remote) || idOf(remote) !== id;
  return { ...room, irDevices: room['irDevices'].filter(stays) };
}

/** The cloud keeps 4096 characters; the rest is for names and learned keys. */
const LIST_LIMIT = 4096 - 512;

export const hasRoomFor = (hub: Pick<DeviceRecord, 'icon'>, remote: DeviceRecord): boolean =>
  withRemote(hub, remote).length < LIST_LIMIT;

/**
 * The hub's icon text with all its remotes in another room; nothing for a hub that keeps none.
 * @param devices all of the home, or its hubs
 */
export function movedHub(
  hub: Pick<DeviceRecord, 'id' | 'icon'>,
  roomId: string,
  devices: readonly Pick<DeviceRecord, 'id' | 'icon'>[],
): string | undefined {
  const icon = readIcon(hub.icon);
  if (!icon || !Array.isArray(icon.rooms)) return undefined;
  const places = placesIn(roomId, hub, devices);
  const rooms = icon.rooms.filter(isRecord).map(({ irDevices, ...room }) => ({
    ...room,
    id: roomId,
    irDevices: Array.isArray(irDevices)
      ? irDevices
          .filter(isRecord)
          .map((remote) => ({ ...remote, roomId: places.get(idOf(remote)) }))
      : irDevices,
  }));
  return JSON.stringify({ ...icon, rooms });
}

/**
 * The new `roomId` of each remote, by its id. Two with the same codes must not get one id, in one hub or in two: it
 * has a number then.
 */
function placesIn(
  roomId: string,
  hub: Pick<DeviceRecord, 'id' | 'icon'>,
  devices: readonly Pick<DeviceRecord, 'id' | 'icon'>[],
): Map<string, string> {
  const own = getIRDevices(hub);
  const others = devices.filter(({ id }) => id !== hub.id).flatMap((other) => getIRDevices(other));
  const taken = new Set(others.map(({ id }) => id));
  const places = new Map<string, string>();
  for (const { id, rid } of own) {
    const isTaken = (now: string) =>
      taken.has(now) || own.some((other) => other.id === now && now !== id);
    let place = roomId;
    for (let number = 2; isTaken(remoteId(rid, place)); number++) place = `${roomId}-${number}`;
    taken.add(remoteId(rid, place));
    places.set(id, place);
  }
  return places;
}

/** Most hubs have no remotes, and the name of an icon: don't have the parser throw for each. */
const readIcon = (icon: string | undefined): HubIcon | false =>
  !!icon?.trimStart().startsWith('{') && (parseJson(icon) as HubIcon | false);
