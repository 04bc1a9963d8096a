import { untracked } from '@angular/core';
import { Changes, ChangesByKey } from '../../utils/live';
import { shared } from '../../utils/shared';
import { channelIcons } from '../../utils/device-icon-util';
import { productLineType } from '../device/show-type';
import { isPanelGateway, isZigbeeDevice } from '../device/type-lists';
import { type DeviceRecord, serialOf } from '../model/device';
import type { RoomRecord } from '../model/home';
import { checkedDevice } from './checked-device';
import type { HomeModel } from './home-model';
import { getIRDevices } from './infrared';

/**
 * The home as screens show it: devices with their names and icons, gateways first, and the remotes of
 * each infrared hub after it. Holds for one make-up of the home; a device's new state is put in its place.
 * Who has asked for one device hears of that device alone; who has asked for the list hears of all.
 */
export class HomeView {
  private readonly list: DeviceRecord[] = [];
  /** Where the entries with an id stand. A touch panel's own lights share its id and come later. */
  private readonly places = new Map<string, number[]>();
  private readonly devicePlaces = new Map<string, number>();
  private readonly anyState = new Changes();
  private readonly states = new ChangesByKey();
  private readonly gatewayIds: readonly string[];
  private readonly lesserPanels: ReadonlySet<string>;
  private readonly ownGateways: ReadonlySet<string>;
  private readonly placesByType = new Map<string, number[]>();
  private readonly master?: DeviceRecord;
  private filledRooms?: readonly RoomRecord[];
  private roomsByDevice?: ReadonlyMap<string, RoomRecord>;

  constructor(private readonly model: HomeModel) {
    const { gateways } = model;
    const main = serialOf(model.mainGateway);
    const panels = gateways.filter(({ type }) => isPanelGateway(type));
    this.master =
      panels.find(({ id }) => id === main) ?? panels.findLast(({ isMaster }) => isMaster);
    this.gatewayIds = gateways.map(({ id }) => id);
    this.lesserPanels = new Set(gateways.filter(isLesserPanel).map(({ id }) => id));
    this.ownGateways = new Set(
      this.gatewayIds.filter((id) => id !== main && !this.lesserPanels.has(id)),
    );
    const hub = this.hub();
    if (hub) this.append(this.describe(hub));
    for (const gateway of model.gateways.toReversed()) this.append(this.describe(gateway));
    for (const device of model.devices) {
      if (!this.devicePlaces.has(device.id)) this.devicePlaces.set(device.id, this.list.length);
      this.append(...this.entries(device));
    }
  }

  get devices(): readonly Readonly<DeviceRecord>[] {
    this.anyState.track();
    return this.list;
  }

  /** For what depends on the make-up alone: ids, types, names and icons. Nobody hears of new states here. */
  get roster(): readonly Readonly<DeviceRecord>[] {
    return this.list;
  }

  /** The entry that stands at this place of the list. */
  at(place: number): Readonly<DeviceRecord> {
    this.states.track(this.list[place].id);
    return this.list[place];
  }

  ofType(type: string): Readonly<DeviceRecord>[] {
    return (this.placesByType.get(type) ?? []).map((place) => this.at(place));
  }

  /** All entries with this id: the parts of a thermostat, or a touch panel and its lights. */
  parts(id: string): Readonly<DeviceRecord>[] {
    return (this.places.get(id) ?? []).map((place) => this.at(place));
  }

  has(id: string): boolean {
    return this.places.has(id);
  }

  /** The first entry with this id. */
  device(id: string): Readonly<DeviceRecord> | undefined {
    const place = this.places.get(id)?.[0];
    return place === undefined ? undefined : this.at(place);
  }

  /** In their own order, with names and icons; a hub isn't among them. */
  get gateways(): Readonly<DeviceRecord>[] {
    const gateways = this.gatewayIds.map((id) => this.device(id)!);
    return gateways.filter(({ type }) => type !== 'Gateway_COO');
  }

  /**
   * The gateway to which a device's commands go, when that isn't the main one: another hub, a wired gateway,
   * or the master of some touch panels. What depends on the main gateway has none.
   */
  ownGateway({ id, type, gateway = id }: Served): Readonly<DeviceRecord> | undefined {
    if (!isZigbeeDevice(type) && !isPanelGateway(type)) return undefined;
    const served = this.servedBy(gateway)!;
    return this.ownGateways.has(served) ? this.device(served) : undefined;
  }

  get masterGateway(): Readonly<DeviceRecord> | undefined {
    return this.master && this.device(this.master.id);
  }

  /** With the devices that the home really has; the remotes of an infrared hub are where the hub is. */
  get rooms(): readonly Readonly<RoomRecord>[] {
    return (this.filledRooms ??= this.model.rooms.map((room) =>
      shared({ ...room, devlists: room.devlists.flatMap((id) => this.present(id)) }),
    ));
  }

  roomOf(deviceId: string): Readonly<RoomRecord> | undefined {
    this.roomsByDevice ??= new Map(
      // The first room wins, so it is set last.
      this.rooms.toReversed().flatMap((room) => room.devlists.map((id) => [id, room] as const)),
    );
    return this.roomsByDevice.get(deviceId);
  }

  /** Shows the new state of a device or gateway. */
  refresh(id: string): void {
    const gateway = this.model.gateways.find((other) => other.id === id);
    if (gateway) this.put(this.places.get(id)![0], this.describe(gateway));
    let place = this.devicePlaces.get(id);
    if (place === undefined) return;
    for (const entry of this.model.device(id).flatMap((device) => this.entries(device))) {
      this.put(place++, entry);
    }
  }

  refreshHub(): void {
    const hub = this.hub();
    if (hub) this.put(0, this.describe(hub));
  }

  private put(place: number, entry: DeviceRecord): void {
    this.list[place] = entry;
    this.states.tell(entry.id);
    this.anyState.tell();
  }

  /**
   * The Zigbee hub. After a touch panel was reached on the local network, the main record calls itself
   * a hub, too; the panel is listed already.
   */
  private hub(): DeviceRecord | undefined {
    const { mainGateway, gateways } = this.model;
    const id = serialOf(mainGateway);
    if (!id || mainGateway?.type !== 'Gateway_COO') return undefined;
    return gateways.some((gateway) => gateway.id === id) ? undefined : { ...mainGateway, id };
  }

  private append(...entries: DeviceRecord[]): void {
    for (const entry of entries) {
      addTo(this.places, entry.id, this.list.length);
      addTo(this.placesByType, entry.type, this.list.length);
      this.list.push(entry);
    }
  }

  private entries(device: DeviceRecord): DeviceRecord[] {
    const entry = this.describe(device);
    if (entry.type !== 'IRControl') return [entry];
    const { alive, gateway } = entry;
    const remotes = getIRDevices(entry).map((remote) => checkedDevice(remote) as DeviceRecord);
    return [
      entry,
      ...remotes.filter(({ type }) => type).map((remote) => shared({ ...remote, alive, gateway })),
    ];
  }

  private describe(device: DeviceRecord): DeviceRecord {
    const { names, icons } = this.model.descriptions;
    const type = productLineType(device);
    const own = isPanelGateway(type);
    // A panel's list names the panel itself before its lights.
    const [panel] = (own && channelIcons(icons[device.id])) || [];
    return shared({
      ...device,
      type,
      gateway: this.servedBy(device.gateway),
      name: panel?.name ?? (names[device.id] || this.model.defaultName(type)),
      icon: icons[device.id] || type,
    });
  }

  /** Devices of the other touch panels are reached through the master. */
  private servedBy(id: string | undefined): string | undefined {
    return id && this.master && this.lesserPanels.has(id) ? this.master.id : id;
  }

  private present(id: string): string[] {
    const device = untracked(() => this.device(id));
    if (device?.type === 'IRControl')
      return [id, ...getIRDevices(device).map((remote) => remote.id)].filter((each) =>
        this.has(each),
      );
    return device || Object.hasOwn(this.model.subGateways ?? {}, id) ? [id] : [];
  }
}

type Served = Pick<DeviceRecord, 'id' | 'type' | 'gateway'>;

const isLesserPanel = ({ type, isMaster }: Readonly<DeviceRecord>): boolean =>
  isPanelGateway(type) && isMaster === 0;

function addTo(places: Map<string, number[]>, key: string, place: number): void {
  const held = places.get(key);
  if (held) held.push(place);
  else places.set(key, [place]);
}
