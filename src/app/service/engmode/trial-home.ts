/*
 * Keeps the gateway's devices, rooms, scenes, automations and linkages as lists, and turns its
 * reports into changes of them and messages about these. A report maps ids to entries, and an
 * empty entry removes what has that id. Answers to queries run through the same update methods as
 * reports, with the messages held back meanwhile. The views with infrared remotes are built anew
 * on each call and leave the lists alone.
 */
import { changedList, toldEntries } from '../../utils/changed-list';
import { isEqual } from '../../utils/is-equal';
import { makeLive } from '../../utils/live';
import { isRecord, list, record, text } from '../../utils/shape';
import { getDeviceIcon } from '../device/icons';
import { SecurityDeviceID } from '../device/type-lists';
import type { AppMessage } from '../helper/message.service';
import { type OnOdd, checkedDevice } from '../home/checked-device';
import { HUB_ID } from '../home/devices';
import { getIRDevices } from '../home/infrared';
import { mergeReport } from '../home/merge-report';
import type { DeviceRecord } from '../model/device';
import { DEFAULT_ROOM_IMAGE, type RoomRecord } from '../model/home';
import type { GatewayAutomation, GatewayScene, LinkageRecord } from '../model/scene';

/**
 * The rooms' device ids are walked without a further check later on, so a room must have this
 * shape before it is held.
 */
const checkedRoom = record({ name: text, devlists: list(text) });

/**
 * Each name with an "s" is a field of TrialHome, and taking in a list relies on that.
 */
export const GATEWAY_LISTS = ['device', 'room', 'scene', 'automation', 'linkage'] as const;
export type GatewayList = (typeof GATEWAY_LISTS)[number];

/** The home as its gateway tells it, without the cloud: what an installer tries out before it is handed over. */
export class TrialHome {
  devices: readonly DeviceRecord[] = [];
  rooms: readonly RoomRecord[] = [];
  scenes: readonly GatewayScene[] = [];
  automations: readonly GatewayAutomation[] = [];
  linkages: readonly LinkageRecord[] = [];
  private isQuiet = false;

  constructor(
    private readonly send: (message: AppMessage) => void,
    private readonly onOdd: OnOdd,
  ) {
    makeLive(this, ['devices', 'rooms', 'scenes', 'automations', 'linkages']);
  }

  /** Each infrared hub is followed by its remotes, which are there when it is. */
  devicesAndRemotes(): DeviceRecord[] {
    return this.devices.flatMap((device) => {
      if (device.type !== 'IRControl') return device;
      // Remotes are read out of the hub's own record and have no entry in the list. One that has
      // no type after the check is left out.
      const remotes = getIRDevices(device).map(
        (remote) => ({ ...checkedDevice(remote), alive: device.alive }) as DeviceRecord,
      );
      return [device, ...remotes.filter(({ type }) => type)];
    });
  }

  /** Each with the devices that are known, whichever was reported first, and its infrared remotes. */
  furnishedRooms(): RoomRecord[] {
    // Built on each call, so an id that a room lists before its device is reported is skipped now
    // and turns up later.
    const known = new Map(this.devices.map((device) => [device.id, device]));
    return this.rooms.map((room) => {
      const devices = room.devlists.flatMap((id) => known.get(id) ?? []);
      const remotes = devices.filter(({ type }) => type === 'IRControl').flatMap(getIRDevices);
      const ids = [...devices, ...remotes].map(({ id }) => id);
      return { ...room, devlists: [...new Set(ids)] };
    });
  }

  /** What the gateway has held all along is no news: a page that waits for its change must not take it for that. */
  takeList(kind: GatewayList, told: unknown): void {
    // The methods are picked here without their object, which is why they are run with `call(this,
    // ...)` below.
    const update = {
      device: this.updateDevices,
      room: this.updateRooms,
      scene: this.updateScenes,
      automation: this.updateAutomations,
      linkage: this.updateLinkages,
    }[kind];
    // Only a device is ever asked for alone: any other list is whole, and what it lacks is gone.
    const held = kind !== 'device' && isRecord(told) ? this[`${kind}s`] : [];
    // With 1 and 2 held and only 2 told, 1 is gone and goes through the update as `{ 1: null }`,
    // which removes it. When `told` is no record, `held` is empty and the cast is never put to
    // use.
    const gone = held.filter(({ id }) => !Object.hasOwn(told as object, id));
    this.isQuiet = true;
    try {
      update.call(this, Object.fromEntries(gone.map(({ id }) => [id, null])));
      update.call(this, told);
    } finally {
      // Must happen even when an update throws, or every later change would go untold. The updates
      // run without a pause, so no other report can slip in while it is quiet.
      this.isQuiet = false;
    }
  }

  /** Takes in no new device, but keeps those that it has true. */
  followDevices(told: unknown): void {
    if (!this.devices.length) return;
    // An empty entry for a held device passes too, and so removes it.
    const known = toldEntries(told).filter(([id]) => this.devices.some((held) => held.id === id));
    this.updateDevices(Object.fromEntries(known));
  }

  updateDevices(told: unknown): void {
    for (const [id, entry] of toldEntries<DeviceRecord>(told)) {
      if (!entry) {
        // Whatever names the removed device as its `irDeviceId` goes along with it.
        this.devices = this.devices.filter(
          (device) => device.id !== id && device.irDeviceId !== id,
        );
        this.tell({ source: 'engmode', action: 'delete_device' });
      } else if (id !== HUB_ID && id !== SecurityDeviceID) {
        // Filled entries under the two ids excluded above never get this far, so neither becomes a
        // device of the list.
        this.updateDevice(
          id,
          checkedDevice(entry, (member) => this.onOdd(`${id} ${member}`)),
        );
      }
    }
  }

  updateRooms(told: unknown): void {
    for (const [id, entry] of toldEntries<RoomRecord>(told)) {
      // Has to be read before the list changes, since the action told below depends on it.
      const isHeld = this.rooms.some((room) => room.id === id);
      // The order of the spread counts: a reported image replaces the default one, and the key of
      // the report wins over an id inside the entry.
      const room = { image: DEFAULT_ROOM_IMAGE, ...checkedRoom(entry), id };
      // A report lists all rooms, and may come by two roads.
      if (entry && this.rooms.some((other) => isEqual(other, room))) continue;
      if (!entry) this.rooms = this.rooms.filter((other) => other.id !== id);
      else if (isHeld) this.rooms = this.rooms.map((other) => (other.id === id ? room : other));
      else this.rooms = [...this.rooms, room];
      const action = entry ? (isHeld ? 'update_room' : 'add_room') : 'delete_room';
      this.tell({ source: 'engmode', action, id, ...(entry && !isHeld && { name: room.name }) });
    }
  }

  updateScenes(told: unknown): void {
    this.updateList('scenes', told);
  }

  updateAutomations(told: unknown): void {
    this.updateList('automations', told);
  }

  updateLinkages(told: unknown): void {
    if (!isRecord(told)) return;
    for (const [id, entry] of toldEntries<LinkageRecord>(told)) {
      this.linkages = changedList(this.linkages, id, entry)?.list ?? this.linkages;
    }
    // One message stands for the whole report, however many linkages it holds.
    this.tell({ source: 'engmode', action: 'update_scene' });
  }

  private tell(message: AppMessage): void {
    if (!this.isQuiet) this.send(message);
  }

  private updateDevice(id: string, told: Partial<DeviceRecord>): void {
    const held = this.devices.find((device) => device.id === id);
    // A report on an unknown device may hold just a few members; without a type it can't start a
    // new entry.
    if (!held && !told.type) return;
    const device = held ? mergeReport(held, told) : ({ ...told, id } as DeviceRecord);
    if (!held) device.icon = getDeviceIcon(device);
    // A known device keeps its place in the list, and a new one goes to the end.
    this.devices = held
      ? this.devices.map((other) => (other === held ? device : other))
      : [...this.devices, device];
    this.tell({ source: 'engmode', action: held ? 'update_device' : 'add_device', device });
  }

  private updateList(list: 'scenes' | 'automations', told: unknown): void {
    for (const [id, entry] of toldEntries<GatewayScene & GatewayAutomation>(told)) {
      const changed = changedList<GatewayScene>(this[list], id, entry);
      // Nothing comes back for an entry that makes no difference, so a repeated report sends no
      // message.
      if (!changed) continue;
      this[list] = changed.list;
      // Automations are told under the same "_scene" actions as scenes.
      this.tell({ source: 'app', action: `${changed.change}_scene`, id });
    }
  }
}
