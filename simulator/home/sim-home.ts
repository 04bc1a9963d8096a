import { InfraredHub } from '../infrared/hub.ts';
import { Automations } from './automations.ts';
import { BuildingSite } from './building-site.ts';
import { Clock } from './clock.ts';
import { operateDevice } from './device-behaviour.ts';
import { DoorLock } from './door-lock.ts';
import type { GatewaySetUp } from './gateway-set-up.ts';
import { Guard } from './guard.ts';
import { HomeThings } from './home-things.ts';
import { isRecord } from './merge.ts';
import type {
  BoundChannel,
  DeviceRecord,
  LinkageRecord,
  LockKeyRecord,
  Payload,
  RoomRecord,
  SceneRecord,
  SecurityRecord,
  SensorRecord,
} from './records.ts';
import { runActions, sceneTexts } from './scenes.ts';

/** One home: its things with their devices, and what the cloud keeps of it. */
export class SimHome extends HomeThings {
  readonly homeId: string;
  rooms: RoomRecord[] = [];
  /** Manual scenes and automations, as the cloud lists them. */
  scenes: SceneRecord[] = [];
  security: SecurityRecord = {
    enable: 0,
    rangeId: 999,
    reason: '',
    action: [],
    range: [],
    timer: [],
  };
  /** Keys of each lock, by its serial number. */
  lockKeys: Record<string, LockKeyRecord[]> = {};
  /** The scenes that the keys of scene switches and dimmers run: switch, key, scene. */
  readonly sceneKeys: Record<string, Record<string, { autoId: string }>> = {};
  /** What the keys of free-location switches work: switch, key, channels. */
  readonly channelKeys: Record<string, Record<string, BoundChannel[]>> = {};
  /** How its people arranged the app: this home's part of the user settings. */
  settings: Payload = {};
  /** How the gateways are on the local network; "STA" wants the client certificate. */
  wifiMode: 'STA' | 'AP' = 'STA';
  /** Gateways whose button was pressed here, by serial number. */
  readonly setUps = new Map<string, GatewaySetUp>();
  /** The gateways that reach the internet by cable. */
  readonly onCable = new Set<string>();
  /** Devices in pairing mode, by id with their type: what joins next. */
  readonly nearby = new Map<string, string>();
  /** How the joining of those ends that don't get in: 2 is "not on the whitelist". */
  readonly joinResults = new Map<string, number | 'never'>();
  /** What an installer has put up by a template. */
  readonly site: BuildingSite = new BuildingSite(this);
  /** The installer's batch that runs, or the last one. */
  installing: { until: number; joined: Record<string, 1> } = { until: 0, joined: {} };

  /** The last messages that automations have sent to the family. */
  notices: string[] = [];
  /** What each sensor has noticed since the home was made, newest first. */
  readonly sensorRecords: Record<string, SensorRecord[]> = {};
  readonly clock = new Clock(this.timers, (moment) => this.automations.onMinute(moment));
  readonly guard: Guard = new Guard(this);

  private readonly automations: Automations = new Automations(this);
  private readonly doors: Record<string, DoorLock> = {};
  private readonly hubs: Record<string, InfraredHub> = {};
  /** Name and icon of devices that stand in no room just now. */
  private readonly unplaced = new Map<string, [name: string, icon: string]>();

  constructor(
    number: number,
    public name: string,
  ) {
    super(number);
    this.homeId = String(number);
  }

  override close(): void {
    for (const { camera } of Object.values(this.doors)) camera?.close();
    super.close();
  }

  /** The door of a lock. */
  door(serial: string): DoorLock | undefined {
    return this.things[serial]?.lock && (this.doors[serial] ??= new DoorLock(this, serial));
  }

  /** What an infrared hub does, and what it works. */
  infrared(id: string): InfraredHub {
    return (this.hubs[id] ??= new InfraredHub(this, id));
  }

  /** The device that the user calls so. */
  deviceNamed(name: string): DeviceRecord | undefined {
    for (const room of this.rooms) {
      const id = Object.keys(room.deviceNames).find((key) => room.deviceNames[key] === name);
      if (id) return this.device(id);
    }
    return undefined;
  }

  /** Does with a device what a command or a hand at the wall asks of it. */
  operate(id: string, asked: Payload): void {
    const device = this.device(id);
    if (!device || device.alive === 0) return;
    operateDevice(this, device, asked);
    if (isRecord(asked.status)) this.followLinkages(id, asked.status);
  }

  override change(id: string, change: Partial<DeviceRecord>): void {
    this.noteAlarms(id, change.payload);
    this.automations.watch(id, change.payload, () => super.change(id, change));
    this.guard.watch(id, change.payload);
  }

  override removeDevice(id: string): void {
    for (const each of [id, ...Object.keys(this.things[id]?.devices ?? {})]) {
      this.takeFromRooms(each);
      this.unplaced.delete(each);
    }
    super.removeDevice(id);
  }

  /** A new gateway takes over all that hung on the old one, and its place in its room. */
  replaceThing(old: string, serial: string): void {
    const { gateway, devices: { [old]: own, ...others } = {}, ...lists } = this.things[old];
    const devices = { ...others, ...(own && { [serial]: { ...own, id: serial } }) };
    const successor = { ...lists, devices, gateway: { ...gateway, id: serial, alive: 1 } };
    // Also its place among the others: the first hub leads the home.
    delete this.things[serial];
    for (const [id, thing] of Object.entries(this.things)) {
      delete this.things[id];
      if (id === old) this.things[serial] = successor;
      else this.things[id] = thing;
    }
    for (const { id, gatewayId } of this.devices()) {
      if (gatewayId === old) this.device(id)!.gatewayId = serial;
    }
    const room = this.rooms.find(({ deviceIds }) => deviceIds.includes(old));
    if (room) this.placeDevice(room, serial, room.deviceNames[old], room.icons[old]);
    this.takeFromRooms(old);
  }

  addRoom(roomName: string): RoomRecord {
    const last = Math.max(0, ...this.rooms.map((room) => Number(room.roomId)));
    const room = { roomId: String(last + 1), roomName, deviceIds: [], deviceNames: {}, icons: {} };
    this.rooms.push(room);
    return room;
  }

  /** A device stands in one room; its name and icon go with it. */
  placeDevice(room: RoomRecord, id: string, name: string, icon: string): void {
    this.takeFromRooms(id);
    room.deviceIds.push(id);
    room.deviceNames[id] = name;
    room.icons[id] = icon;
  }

  /** Makes these the devices of a room; each keeps its name and icon. */
  fillRoom(room: RoomRecord, ids: string[]): void {
    for (const id of [...room.deviceIds, ...ids]) this.takeFromRooms(id);
    for (const id of ids) this.placeDevice(room, id, ...(this.unplaced.get(id) ?? ['', '']));
  }

  renameDevice(id: string, name?: string, icon?: string): void {
    const room = this.rooms.find(({ deviceIds }) => deviceIds.includes(id));
    if (room && name !== undefined) room.deviceNames[id] = name;
    if (room && icon !== undefined) room.icons[id] = icon;
  }

  /** A manual scene or automation, by the cloud's id or by its number on the gateway. */
  scene(id: string): SceneRecord | undefined {
    return this.scenes.find((scene) => scene.id === id || String(scene.reportId) === id);
  }

  /** Lists may come as they are or as JSON texts; they are kept as texts. */
  addScene(given: Partial<Record<keyof SceneRecord, unknown>>): SceneRecord {
    const scene = {
      id: `scene-${this.homeId}-${++this.madeSoFar}`,
      sceneType: 'scene',
      enable: 1,
      icon: '',
      ...sceneTexts(given),
    } as SceneRecord;
    if (scene.sceneType === 'scene') {
      scene.reportId = 1 + Math.max(0, ...this.scenes.map(({ reportId = 0 }) => reportId));
    }
    this.scenes.push(scene);
    return scene;
  }

  editScene(id: string, given: Partial<Record<keyof SceneRecord, unknown>>): boolean {
    const scene = this.scene(id);
    if (scene) Object.assign(scene, sceneTexts(given));
    return !!scene;
  }

  deleteScene(id: string): boolean {
    const scene = this.scene(id);
    this.scenes = this.scenes.filter((other) => other !== scene);
    return !!scene;
  }

  /** Does what a manual scene says; false when there is none. */
  runScene(id: string): boolean {
    const scene = this.scene(id);
    if (scene) runActions(this, JSON.parse(scene.action));
    return !!scene;
  }

  /** Switch linkages and light groups, by id. */
  get linkages(): Record<string, LinkageRecord> {
    return (this.mainGateway && this.things[this.mainGateway].linkage) || {};
  }

  /** 1 arms a range (999 is the whole house), 0 disarms. */
  arm(enable: number, rangeId: number | string = this.security.rangeId): void {
    this.guard.arm(enable, rangeId);
  }

  /** An armed sensor has seen something. */
  raiseAlarm(sensorId: string): void {
    this.guard.raise(sensorId);
  }

  clearAlarm(): void {
    this.guard.clear();
  }

  addLockKey(serial: string, source: string): void {
    const keys = (this.lockKeys[serial] ??= []);
    const addr = 1 + Math.max(0, ...keys.map((key) => key.addr));
    keys.push({ id: `${serial}-${source}-${addr}`, lockUserName: 'others', source, addr });
  }

  removeLockKey(serial: string, id: string): void {
    this.lockKeys[serial] = (this.lockKeys[serial] ?? []).filter((key) => key.id !== id);
  }

  /** The cloud hears of an entry, those near by of the list. */
  tellEntry(serial: string, kind: string, entry: Payload, list = entry): void {
    this.tell({ serial, reported: { [kind]: entry } });
    this.tell({ serial, topic: `${kind}/report`, list: { ...list, ...entry } });
  }

  private noteAlarms(id: string, payload: Payload = {}): void {
    for (const alarm of ['firstAlarm', 'secondAlarm']) {
      const value = payload[alarm];
      if (value === undefined || value === this.device(id)?.payload?.[alarm]) continue;
      const record = { time: Date.now(), [alarm]: Number(value) };
      this.sensorRecords[id] = [record, ...(this.sensorRecords[id] ?? [])].slice(0, 100);
    }
  }

  /** Linked channels switch together. */
  private followLinkages(id: string, status: Payload): void {
    for (const { enable, type, devlists } of Object.values(this.linkages)) {
      const value = devlists[id]
        ?.map((channel) => status[channel])
        .find((each) => each !== undefined);
      if (!enable || type || value === undefined) continue;
      for (const [other, channels] of Object.entries(devlists)) {
        const follow = Object.fromEntries((channels ?? []).map((channel) => [channel, value]));
        this.change(other, { payload: { status: follow } });
      }
    }
  }

  private takeFromRooms(id: string): void {
    const room = this.rooms.find(({ deviceIds }) => deviceIds.includes(id));
    if (!room) return;
    this.unplaced.set(id, [room.deviceNames[id], room.icons[id]]);
    room.deviceIds = room.deviceIds.filter((other) => other !== id);
    delete room.deviceNames[id];
    delete room.icons[id];
  }
}
