import { cumulatedEnergy } from './energy.ts';
import { isRecord, merge } from './merge.ts';
import type { Command, Report } from './messages.ts';
import type { DeviceRecord, Payload, ThingEntry, ThingShadow } from './records.ts';
import { Timers } from './timers.ts';

/** What goes wrong between the home and the app until it is taken back. */
export interface Faults {
  /** No thing answers or reports. */
  silent?: boolean;
  /** Milliseconds by which everything comes too late. */
  lateBy?: number;
  /** The next command with this topic is done, but neither answered nor reported. */
  lost?: string;
  /** Another phone's commands, by topic: each is done just before the next one with its topic. */
  faster?: Record<string, Payload>;
  /** Everything comes twice. */
  doubled?: boolean;
  /** A change of several channels, or of several values of a thermostat, comes in a report for each. */
  piecemeal?: boolean;
  /** A lock learns no key, and ends with this result: 0 nobody came, 1 or 2 it failed. */
  enrolmentEnds?: number;
  /** An infrared hub that learns sees no key. */
  nobodyPresses?: boolean;
  /** The main gateway refuses all that has to do with the security mode. */
  refusesSecurity?: boolean;
  /** A gateway can't be reset by command. */
  refusesReset?: boolean;
  /** The name of a template's scene or automation that the gateway doesn't take. */
  failingScene?: string;
}

const ANSWERS_AFTER = 20;
const REPORTS_AFTER = 60;
const REMEMBERED = 200;

/** Members of which a device reports only the channels that changed; it reports all others whole. */
const TOLD_BY_CHANNEL = [
  'status',
  'lightLevel',
  'lightTemp',
  'AirCondition',
  'FloorHeating',
  'FreshAir',
];

const PANEL = /^(TouchPanel|Switch)Gateway$/;

/** Types that name themselves in each report. */
const NAMES_ITSELF = ['CurtainMotor', 'MODBUS'];

interface Place {
  serial: string;
  record: DeviceRecord;
  /** The report that carries a change of this record. */
  report(part: Payload): Report;
}

/** The things of a home with their devices, and how they report. */
export class HomeThings {
  readonly things: ThingShadow = {};
  /** Serial numbers of gateways that are on the home's network, and wait to be bound. */
  readonly unbound = new Set<string>();
  /** The MAC of the Bluetooth device that the sockets have found last, by type. */
  readonly newInMesh: Partial<Record<string, string>> = {};
  faults: Faults = {};
  /** The last commands that reached the home, oldest first. */
  received: Command[] = [];
  readonly timers = new Timers();

  protected madeSoFar = 0;
  /** Each record that has changed in silence, as it was before. */
  private readonly lastHeard = new Map<DeviceRecord, DeviceRecord>();
  private isUnheard = false;
  private readonly listeners = new Set<(report: Report) => void>();

  constructor(private readonly number: number) {}

  /** The whole state, as it is in the house. */
  state(): ThingShadow {
    for (const { id } of this.devices()) this.readMeter(id);
    return structuredClone(this.things);
  }

  /** The same as the cloud's assembly-thing-service answers it: what silent things have done is in no report. */
  shadow(): ThingShadow {
    for (const { id } of this.devices()) this.readMeter(id);
    if (!this.faults.silent) this.lastHeard.clear();
    const known = (_: string, record: DeviceRecord) => this.lastHeard.get(record) ?? record;
    return JSON.parse(JSON.stringify(this.things, known)) as ThingShadow;
  }

  /** The serial number of the gateway that keeps the home's automations and linkages. */
  get mainGateway(): string | undefined {
    return this.leader ?? this.gateway(({ type = '' }) => PANEL.test(type));
  }

  /** The hub or the master panel. Without one, the next gateway that comes takes the lead. */
  get leader(): string | undefined {
    return (
      this.gateway(({ type }) => type === 'Gateway') ??
      this.gateway(({ isMaster }) => isMaster === 1)
    );
  }

  /** A device, gateway, lock or socket of the home. */
  device(id: string): DeviceRecord | undefined {
    return this.find(id)?.record;
  }

  /** Every device, with the things themselves. */
  devices(): (DeviceRecord & { id: string })[] {
    const ids = Object.entries(this.things).flatMap(([serial, { devices }]) => [
      serial,
      ...Object.keys(devices ?? {}),
    ]);
    return [...new Set(ids)].map((id) => ({ ...this.find(id)!.record, id }));
  }

  receive(command: Command): void {
    this.received = [...this.received, command].slice(-REMEMBERED);
  }

  listen(listener: (report: Report) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  /** A device, gateway, lock or socket loses its connection, or finds it again. */
  setOnline(id: string, online: boolean): void {
    this.change(id, { alive: online ? 1 : 0 });
    const thing = this.things[id];
    // Back again, a gateway tells what happened in the meantime.
    if (online && thing?.devices && !isSocket(thing)) {
      this.tell({ serial: id, reported: { devices: thing.devices } });
    }
  }

  /** Lays a change over a record and reports it: only what changed, as devices do. */
  change(id: string, change: Partial<DeviceRecord>): void {
    const place = this.find(id);
    if (!place) return;
    const { record } = place;
    const { payload, ...members } = change;
    if (this.faults.silent && !this.lastHeard.has(record)) {
      this.lastHeard.set(record, structuredClone(record));
    }
    merge(record, members);
    const part: Payload = { ...members };
    if (payload) {
      record.payload ??= {};
      merge(record.payload, payload);
      part.payload = this.told(record.payload, payload);
    }
    if (NAMES_ITSELF.includes(record.type ?? '')) part.type = record.type;
    const { gateway } = this.things[place.serial];
    if (gateway !== record && gateway?.alive === 0) return;
    for (const piece of this.pieces(part)) this.tell(place.report(piece));
  }

  /** Reports a record whole, with fresh readings. */
  reportState(id: string): void {
    this.readMeter(id);
    const state = structuredClone(this.device(id));
    delete state?.id;
    delete state?.type;
    if (state) this.change(id, state);
  }

  /** A report to everybody, as the faults in force let it pass. */
  tell(report: Report): void {
    const sent = structuredClone(report);
    this.send(REPORTS_AFTER, () => this.listeners.forEach((listener) => listener(sent)));
  }

  /** An answer on the road by which its command came. */
  reply(send: () => void): void {
    this.send(ANSWERS_AFTER, send);
  }

  /** Energy figures that a device measures are as old as its last look at the meter. */
  readMeter(id: string): void {
    const record = this.device(id);
    for (const holder of [record, record?.payload]) {
      if (holder && 'powerCumulation' in holder) holder.powerCumulation = cumulatedEnergy(id);
    }
  }

  addThing(serial: string, entry: ThingEntry): void {
    this.things[serial] = entry;
  }

  /** A device joins a gateway or, by its MAC, a smart socket. */
  addDevice(serial: string, device: DeviceRecord & { id: string }): void {
    const thing = this.things[serial];
    thing.devices ??= {};
    const { id } = device;
    if (isSocket(thing)) {
      const reported = { ...device, gateway: serial };
      thing.devices[id] = { reported };
      this.tell({ serial, changed: { mac: id, ...reported } });
    } else {
      thing.devices[id] = device;
      this.tell({ serial, reported: { devices: { [id]: device } } });
    }
  }

  /** Takes a device off its gateway, or a thing out of the home. */
  removeDevice(id: string): void {
    const place = this.find(id);
    if (!place) return;
    const { serial } = place;
    if (id === serial) {
      delete this.things[serial];
      return;
    }
    delete this.things[serial].devices?.[id];
    if (!isSocket(this.things[serial]))
      this.tell({ serial, reported: { devices: { [id]: null } } });
  }

  /** Ids are the same in every run, so that a link to a device stays good. */
  nextZigbeeId(): string {
    return `00124b00${hex(this.number)}${hex(++this.madeSoFar)}`;
  }

  nextMac(): string {
    return `a4c1${hex(this.number)}${hex(++this.madeSoFar)}`;
  }

  nextSerial(prefix: string): string {
    return `${prefix}${this.number}${String(++this.madeSoFar).padStart(4, '0')}`;
  }

  close(): void {
    this.timers.clear();
    this.listeners.clear();
  }

  private gateway(isMeant: (gateway: DeviceRecord) => boolean): string | undefined {
    const serials = Object.keys(this.things);
    return serials.find((id) => isMeant(this.things[id].gateway ?? {}));
  }

  private find(id: string): Place | undefined {
    const thing = this.things[id];
    if (thing) {
      const { gateway, lock, socket } = thing;
      const serial = id;
      if (lock)
        return { serial, record: lock, report: (part) => ({ serial, changed: { lock: part } }) };
      if (socket) {
        return {
          serial,
          record: socket,
          report: (part) => ({ serial, changed: { socket: part } }),
        };
      }
      if (gateway) {
        const report = isSocket(thing)
          ? (part: Payload) => ({ serial, changed: { gateway: part } })
          : (part: Payload) => ({ serial, reported: { gateway: { ...rank(gateway), ...part } } });
        return { serial, record: gateway, report };
      }
    }
    for (const [serial, { devices, subgateway }] of Object.entries(this.things)) {
      // A hub tells all its sub-gateways at once.
      if (subgateway?.[id]) {
        return {
          serial,
          record: subgateway[id],
          report: () => ({ serial, reported: { subgateway } }),
        };
      }
      const held = devices?.[id];
      if (!held) continue;
      if (isRecord(held.reported)) {
        const report = (part: Payload) => ({
          serial,
          changed: { mac: id, alive: (held.reported as DeviceRecord).alive, ...part },
        });
        return { serial, record: held.reported, report };
      }
      return {
        serial,
        record: held as DeviceRecord,
        report: (part) => ({ serial, reported: { devices: { [id]: part } } }),
      };
    }
    return undefined;
  }

  private told(payload: Payload, change: Payload): Payload {
    return Object.fromEntries(
      Object.entries(change).map(([member, value]) => [
        member,
        TOLD_BY_CHANNEL.includes(member) ? value : (payload[member] ?? null),
      ]),
    );
  }

  private pieces(part: Payload): Payload[] {
    if (!this.faults.piecemeal || !isRecord(part.payload)) return [part];
    const payloads = Object.entries(part.payload).flatMap(([member, value]) =>
      TOLD_BY_CHANNEL.includes(member) && isRecord(value)
        ? Object.entries(value).map(([key, own]) => ({ [member]: { [key]: own } }))
        : [{ [member]: value }],
    );
    return payloads.length ? payloads.map((payload) => ({ ...part, payload })) : [part];
  }

  /** Does the work, of which no phone hears; the cloud does. */
  unheard(work: () => void): void {
    this.isUnheard = true;
    work();
    this.isUnheard = false;
  }

  private send(after: number, send: () => void): void {
    const { silent, lateBy = 0, doubled } = this.faults;
    if (silent || this.isUnheard) return;
    this.timers.later(after + lateBy, send);
    if (doubled) this.timers.later(after + lateBy, send);
  }
}

/** Panels say with each report whether they lead, so that nobody takes a second one for the first. */
function rank({ isMaster }: DeviceRecord): Payload {
  return isMaster === undefined ? {} : { isMaster };
}

function isSocket({ gateway }: ThingEntry): boolean {
  return gateway?.type === 'BlemeshGateway';
}

function hex(number: number): string {
  return number.toString(16).padStart(4, '0');
}
