import { toldRecords } from '../../utils/changed-list';
import { isRecord, text } from '../../utils/shape';
import { type OnOdd, checkedDevice } from '../home/checked-device';
import type { ThingEntry, ThingShadow } from '../model/home';

type Told = Record<string, unknown>;

/** What `HomeRebuild` takes in. */
const GATEWAYS = [
  'BlemeshGateway',
  'TouchPanelGateway',
  'SwitchGateway',
  'HalvoGateway_KQ4',
  'Gateway',
] as const;
export type GatewayThing = (typeof GATEWAYS)[number];

/**
 * The things of a home with each device checked. One that has no type is passed over, as are the devices of a
 * gateway of which this app knows nothing: `unclear` are their ids.
 */
export function checkedThings(
  told: ThingShadow,
  onOdd: OnOdd,
): { things: ThingShadow; unclear: string[] } {
  const unclear: string[] = [];

  const check = (id: string, record: Told): Told =>
    checkedDevice(record, (member) => onOdd(`${id} ${member}`));

  const typed = (id: string, record: Told): Told | undefined => {
    const device = check(id, record);
    if (device['type']) return device;
    // An empty entry is that of a device that is gone.
    if (Object.keys(record).length) {
      unclear.push(text(device['id']) || id);
      onOdd(id);
    }
    return undefined;
  };

  const listed = (id: string, entry: Told): Told | undefined => {
    if (!isRecord(entry['reported'])) return typed(id, entry);
    const reported = typed(id, entry['reported']);
    return reported && { reported };
  };

  const thing = (id: string, entry: ThingEntry): ThingEntry => {
    const gateway = entry.gateway && typed(id, entry.gateway);
    const devices = entry.devices && each(entry.devices, listed);
    if (entry.gateway && !GATEWAYS.some((type) => type === gateway?.['type'])) {
      unclear.push(...toldRecords(devices).map((device) => device.id));
    }
    return {
      ...entry,
      gateway,
      socket: entry.socket && typed(id, entry.socket),
      lock: entry.lock && check(id, entry.lock),
      devices,
      subgateway: entry.subgateway && each(entry.subgateway, check),
    };
  };

  return { things: each(told, thing), unclear };
}

function each<T>(
  entries: Record<string, T>,
  read: (id: string, entry: T) => T | undefined,
): Record<string, T> {
  const checked = Object.entries(entries).map(([id, entry]) => [id, read(id, entry)]);
  return Object.fromEntries(checked.filter(([, entry]) => entry));
}
