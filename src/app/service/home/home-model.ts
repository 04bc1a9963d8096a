import { signal, untracked } from '@angular/core';
import { Changes, makeLive } from '../../utils/live';
import { shared } from '../../utils/shared';
import { nameKeyOf } from '../device/device-types';
import { type DeviceRecord, type MainGateway, serialOf } from '../model/device';
import type { RoomRecord } from '../model/home';
import type { TextService } from '../text.service';
import { HomeView } from './home-view';
import { Told } from './told';

/**
 * What the app holds of the home that it shows, as cloud and gateways report it. Screens read `view`.
 *
 * Records are replaced, never changed: whoever holds one keeps what it saw, and a list can tell by
 * identity which devices have changed. What is given to the model belongs to it from then on.
 *
 * All that is read here is live: a `computed` or a template follows it, and hears only of what it has read.
 */
export class HomeModel {
  /** By id, in the order of addition. Only the parts of a split thermostat share an id. */
  private readonly held = new Map<string, readonly DeviceRecord[]>();
  private gatewayRecords: readonly DeviceRecord[] = [];
  private readonly main = signal<MainGateway | undefined>(undefined);
  private subs?: Readonly<Record<string, DeviceRecord>>;
  private roomRecords: readonly RoomRecord[] = [];
  private described: Described = { names: {}, icons: {} };
  private derived?: HomeView;
  /** Devices, rooms or names have come, gone or changed. */
  private readonly makeUp = new Changes();
  /** Any device or gateway has a new state. */
  private readonly states = new Changes();
  private homeId?: string | null;

  /** `HomeKnowledge` answers from these. Infrared remotes only come with the rooms. */
  readonly toldThings = new Told();
  readonly toldRooms = new Told();

  /** The whole state of the home has been taken in, of whatever age; reports may have made it newer. */
  hasThings = false;

  /** What the cloud lists without saying what it is. It can't be shown, and is there all the same. */
  unclear: ReadonlySet<string> = new Set();

  /** In which `derived` names the devices. */
  private language?: string;

  constructor(
    readonly text: Pick<TextService, 'get' | 'list' | 'table'> & { readonly language?: string },
  ) {
    makeLive(this, ['hasThings', 'unclear']);
  }

  /** Before, no device is in a room, and that says nothing. */
  knowsRooms(): boolean {
    return this.rooms.length > 0 || this.toldRooms.at(this.homeId ?? '') > 0;
  }

  /** What a device is called that the user hasn't named. */
  defaultName(type: string): string | undefined {
    return this.text.table('default_type_name')[nameKeyOf(type)];
  }

  /** What screens show. It is built when somebody asks, once for each change of the home's make-up or the language. */
  get view(): HomeView {
    this.makeUp.track();
    const { language } = this.text;
    if (language !== this.language) this.derived = undefined;
    this.language = language;
    return (this.derived ??= untracked(() => new HomeView(this)));
  }

  /** Without the hub, the gateways and the sub-gateways; a touch panel's own lights are devices. */
  get devices(): DeviceRecord[] {
    this.trackAll();
    return [...this.held.values()].flat();
  }

  device(id: string): readonly DeviceRecord[] {
    this.trackAll();
    return this.held.get(id) ?? [];
  }

  /** Adds a device, or all parts of one, after the others. */
  addDevice(id: string, ...parts: DeviceRecord[]): void {
    if (!parts.length) return;
    this.held.set(id, parts.map(shared));
    this.outdate();
  }

  /** Replaces the device, or each of its parts, where it stands. Returns the new records. */
  changeDevice(
    id: string,
    change: (device: DeviceRecord, part: number) => DeviceRecord,
  ): readonly DeviceRecord[] {
    const before = this.device(id);
    const after = before.map((device, part) => shared(change(device, part)));
    if (!after.length) return after;
    this.held.set(id, after);
    const isSameKind = after.every(
      ({ type, modelId }, part) => type === before[part].type && modelId === before[part].modelId,
    );
    if (!isSameKind) this.outdate();
    else this.refresh(id);
    return after;
  }

  removeDevice(id: string): void {
    if (this.held.delete(id)) this.outdate();
  }

  /** Touch panels, switch gateways and wired gateways. */
  get gateways(): readonly DeviceRecord[] {
    this.trackAll();
    return this.gatewayRecords;
  }

  addGateway(gateway: DeviceRecord): void {
    this.gatewayRecords = [...this.gatewayRecords, shared(gateway)];
    this.outdate();
  }

  /** Replaces the gateway where it stands; undefined when the home has no such gateway. */
  changeGateway(
    id: string,
    change: (gateway: DeviceRecord) => DeviceRecord,
  ): DeviceRecord | undefined {
    const before = this.gatewayRecords.find((gateway) => gateway.id === id);
    if (!before) return undefined;
    const after = shared(change(before));
    this.gatewayRecords = this.gatewayRecords.map((other) => (other === before ? after : other));
    // Devices of the other panels are shown as served by the master.
    if (after.isMaster !== before.isMaster || after.type !== before.type) this.outdate();
    else this.refresh(id);
    return after;
  }

  /** The gateway through which the home's commands go. */
  get mainGateway(): MainGateway | undefined {
    return this.main();
  }

  set mainGateway(gateway: MainGateway | undefined) {
    const before = untracked(this.main);
    this.main.set(gateway && shared(gateway));
    const isSame = before?.type === gateway?.type && serialOf(before) === serialOf(gateway);
    if (isSame) this.derived?.refreshHub();
    else this.outdate();
  }

  /** Of the Zigbee hub; undefined when the home has no such hub. */
  get subGateways(): Readonly<Record<string, DeviceRecord>> | undefined {
    this.makeUp.track();
    return this.subs;
  }

  set subGateways(gateways: Readonly<Record<string, DeviceRecord>> | undefined) {
    this.subs = gateways && shared(gateways);
    this.outdate();
  }

  get rooms(): readonly RoomRecord[] {
    this.makeUp.track();
    return this.roomRecords;
  }

  set rooms(rooms: readonly RoomRecord[]) {
    this.roomRecords = rooms.map(shared);
    this.outdate();
  }

  /** What the user calls the devices and how they look, as the cloud keeps it with the rooms. */
  get descriptions(): Described {
    this.makeUp.track();
    return this.described;
  }

  set descriptions(descriptions: Described) {
    this.described = shared(descriptions);
    this.outdate();
  }

  /** From now on the model is that of this home: nothing of another one stays. */
  enter(homeId: string | null): void {
    if (this.homeId !== undefined && this.homeId !== homeId) this.clear();
    this.homeId = homeId;
  }

  clear(): void {
    this.clearDevices();
    this.clearGateways();
    this.mainGateway = undefined;
    this.rooms = [];
    this.toldRooms.forget();
    this.descriptions = { names: {}, icons: {} };
  }

  clearDevices(): void {
    this.hasThings = false;
    this.toldThings.forget();
    this.unclear = new Set();
    this.held.clear();
    this.subGateways = undefined;
  }

  clearGateways(): void {
    this.gatewayRecords = [];
    this.outdate();
  }

  private trackAll(): void {
    this.makeUp.track();
    this.states.track();
  }

  private outdate(): void {
    this.derived = undefined;
    this.makeUp.tell();
  }

  private refresh(id: string): void {
    this.derived?.refresh(id);
    this.states.tell();
  }
}

/** By device id. */
export interface Described {
  readonly names: Readonly<Record<string, string>>;
  readonly icons: Readonly<Record<string, string>>;
}
