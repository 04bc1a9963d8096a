import type {
  DeviceRecord,
  LockKeyRecord,
  RoomRecord,
  SceneRecord,
  SecurityRecord,
  ThingEntry,
  ThingShadow,
} from './records.ts';

/** One home: its things with their devices, and what the cloud keeps of it. */
export class SimHome {
  readonly homeId: string;
  readonly things: ThingShadow = {};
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
  private devicesMade = 0;

  constructor(
    private readonly number: number,
    public name: string,
    public owner: string,
  ) {
    this.homeId = String(number);
  }

  /** The whole state, as the cloud's assembly-thing-service answers it. */
  shadow(): ThingShadow {
    return structuredClone(this.things);
  }

  /** A device, gateway, lock or socket of the home. */
  device(id: string): DeviceRecord | undefined {
    for (const [serial, thing] of Object.entries(this.things)) {
      const found = thing.devices?.[id] as { reported?: DeviceRecord } & DeviceRecord;
      if (found) return found.reported ?? found;
      if (serial === id) return thing.gateway ?? thing.lock ?? thing.socket;
    }
    return undefined;
  }

  /** The device that the user calls so. */
  deviceNamed(name: string): DeviceRecord | undefined {
    for (const room of this.rooms) {
      const id = Object.keys(room.deviceNames).find((key) => room.deviceNames[key] === name);
      if (id) return this.device(id);
    }
    return undefined;
  }

  addThing(serial: string, entry: ThingEntry): void {
    this.things[serial] = entry;
  }

  /** Ids are the same in every run, so that a link to a device stays good. */
  nextZigbeeId(): string {
    return `00124b00${this.number.toString(16).padStart(4, '0')}${(++this.devicesMade).toString(16).padStart(4, '0')}`;
  }

  serial(prefix: string): string {
    return `${prefix}${this.number}${String(++this.devicesMade).padStart(4, '0')}`;
  }

  addRoom(roomName: string): RoomRecord {
    const last = Math.max(0, ...this.rooms.map((room) => Number(room.roomId)));
    const room = { roomId: String(last + 1), roomName, deviceIds: [], deviceNames: {}, icons: {} };
    this.rooms.push(room);
    return room;
  }

  placeDevice(room: RoomRecord, id: string, name: string, icon: string): void {
    room.deviceIds.push(id);
    room.deviceNames[id] = name;
    room.icons[id] = icon;
  }
}
