/*
 * Builds the demo house in the home it is given, from the table of rooms and furniture. Rooms come
 * first, then the things, which have serials of their own, and only then the devices those things
 * serve, because a served device needs its server's serial and entry. The ids from both passes
 * meet in one map, so that a last pass can place the devices in table order. The habits look
 * devices up by name and so come at the end.
 */
import { APPLIANCES, brandNames } from '../../infrared/catalogue.ts';
import { newDevice } from '../device-kinds.ts';
import { takeHabits } from './habits.ts';
import { newThing, SERIAL_PREFIXES } from '../new-thing.ts';
import { MAPLE_STREET, type Furniture, type Server, type Words } from './maple-street.ts';
import type { DeviceRecord, Payload, RoomRecord, ThingEntry } from '../records.ts';
import type { SimHome } from '../sim-home.ts';

export type Language = 'en' | 'zh';
type Say = (words: Words) => string;

/** A house that people live in, with every kind of device in it. */
export function furnishDemoHome(home: SimHome, language: Language): void {
  const say: Say = (words) => words[language === 'zh' ? 1 : 0];
  const furniture = MAPLE_STREET.flatMap((furnished) => {
    const room = home.addRoom(`${furnished.floor}-${say(furnished.name)}`);
    return furnished.devices.map((item) => ({ item, room }));
  });

  const ids = new Map<Furniture, string>();
  const served = new Map<Server, string>();
  for (const { item } of furniture.filter(({ item }) => isThing(item))) {
    // A lock whose type isn't in the table of prefixes gets LK; isThing lets no other type through
    // without a prefix.
    const serial = home.nextSerial(SERIAL_PREFIXES[item.type] ?? 'LK');
    ids.set(item, serial);
    if (item.serves) served.set(item.serves, serial);
    const thing = newThing(serial, item.type);
    furnish((thing.gateway ?? thing.lock ?? thing.socket)!, item, say);
    home.addThing(serial, thing);
  }
  // Living room devices are served by a hub listed much later, in the utility room, so `served`
  // has to be complete before this loop starts.
  for (const { item } of furniture.filter(({ item }) => !isThing(item))) {
    const server = served.get(item.by ?? 'hub')!;
    const id = item.by === 'smartSocket' ? home.nextMac() : home.nextZigbeeId();
    ids.set(item, id);
    serve(home.things[server], server, furnish(newDevice(id, item.type), item, say));
  }
  for (const { item, room } of furniture) {
    const id = ids.get(item)!;
    home.placeDevice(room, id, say(item.name), iconOf(item, say) || remotes(item, id, room, say));
  }

  takeHabits(home, say);
}

function isThing({ type }: Furniture): boolean {
  return type in SERIAL_PREFIXES || type.startsWith('Lock');
}

function furnish<Device extends DeviceRecord>(device: Device, item: Furniture, say: Say): Device {
  // A `payload` in `record` replaces the default one whole; `state` is then laid over it, key by
  // key.
  Object.assign(device, item.modelId && { modelId: item.modelId }, item.record);
  // The round trip through JSON gives the device its own copy of the state, so later changes don't
  // reach the table, and turns nested names such as ['Film', '观影'] into one language.
  const state = JSON.stringify(item.state ?? {});
  const own = JSON.parse(state, (key, value) =>
    key === 'name' && Array.isArray(value) ? say(value as unknown as Words) : value,
  ) as Payload;
  device.payload = { ...device.payload, ...own };
  return device;
}

function serve(thing: ThingEntry, serial: string, device: DeviceRecord & { id: string }): void {
  if (device.type === 'SubGateway_COO') {
    thing.subgateway = { ...thing.subgateway, [device.id]: { ...device, masterconnect: 1 } };
  } else if (thing.gateway?.type === 'BlemeshGateway') {
    const signalList = [{ gatewayId: serial, signalIntensity: 1 }];
    thing.devices![device.id] = { reported: { ...device, gateway: serial, signalList } };
  } else {
    const byRadio = thing.gateway?.type !== 'HalvoGateway_KQ4';
    thing.devices![device.id] = { ...(byRadio && { lqiLevel: 2 }), ...device, gatewayId: serial };
  }
}

/** Of a single switch, socket or curtain, too, the app keeps the icon in a list. */
const ONE_CHANNEL = /(Switch|Socket|Curtain)_1gang$/;

function iconOf({ type, name, channels, icon = '' }: Furniture, say: Say): string {
  // 'Reading lamp', a Switch_1gang with an icon, becomes a list of one; 'Ceiling light', a
  // Light_1gang, keeps the bare 'chandelier'.
  const listed = channels ?? (icon && ONE_CHANNEL.test(type) ? [[name, icon] as const] : undefined);
  if (!listed) return icon;
  return JSON.stringify(listed.map(([words, picture]) => ({ name: say(words), icon: picture })));
}

/** An infrared hub keeps its remotes in its icon. */
function remotes(
  { remotes: list }: Furniture,
  irDeviceId: string,
  { roomId }: RoomRecord,
  say: Say,
): string {
  if (!list) return '';
  const irDevices = list.map(({ name, keys = [], ...remote }, index) => {
    const model = remote.type === 'customize' ? undefined : APPLIANCES[remote.type];
    // A taught remote has no catalogue entry, so its id comes from the hub's id and its place: the
    // sixth on a hub ending in a1b2 gets a1b26.
    const rid = model?.rid ?? `${irDeviceId.slice(-4)}${index + 1}`;
    const id = `${rid}-${roomId}`;
    return {
      rid,
      id,
      roomId,
      irDeviceId,
      ...remote,
      ...(model && {
        typeId: String(model.t),
        brandId: String(model.bid),
        brandName: say(brandNames(model.bid)),
      }),
      name: say(name),
      icon: remote.type,
      alive: 1,
      payload: {},
      command: keys.map((key, at) => ({ id: String(at + 1), name: say(key), replace_key: '' })),
    };
  });
  return JSON.stringify({ rooms: [{ irDevices }] });
}
