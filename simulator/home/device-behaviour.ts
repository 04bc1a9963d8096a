import { pressKey } from './key-press.ts';
import { isRecord, merge } from './merge.ts';
import type { DeviceRecord, Payload } from './records.ts';
import { temperRoom } from './room-climate.ts';
import type { SimHome } from './sim-home.ts';

/** What a device of some type does with what is asked of it; others just take it over. */
type Behaviour = (home: SimHome, device: Device, asked: Payload) => void;
type Device = DeviceRecord & { id: string; payload: Payload };

const BEHAVIOURS: Record<string, Behaviour> = {
  Light_1gang: light,
  Dimmer_Switch_1gang: light,
  Dimmer_Switch_2gang: light,
  light,
  group: lightGroup,
  CurtainMotor: curtainMotor,
  curtainMotor_battery: curtainMotor,
  curtainMotor_electrify: curtainMotor,
  PLC_CurtainMotor: curtainMotor,
  CurtainMotorAuxSwitch_1gang: motorSwitch,
  CurtainMotorAuxSwitch_2gang: motorSwitch,
  Socket_1gang: meteredSocket,
  BlemeshGateway: smartSocket,
  AirCondition: thermostat,
  FloorHeating: thermostat,
  ThermostatMulti: thermostat,
  ThermostatDual: thermostat,
  MODBUS: breaker,
  IRControl: (home, { id }, asked) => home.infrared(id).send(asked),
  AudibleAndVisualAlarm: siren,
  WaterDetector: detector,
  SmokeDetector: detector,
  CombustibleGasDetector: detector,
};

export function operateDevice(home: SimHome, device: DeviceRecord, asked: Payload): void {
  device.payload ??= {};
  if (asked.press) return pressKey(home, device as Device, String(asked.press));
  const behave = BEHAVIOURS[device.type ?? ''] ?? takeOver;
  behave(home, device as Device, asked);
  passOn(home, device as Device, asked);
}

const passing = new Set<string>();

/** A key that is bound to motors drives them; one that is bound to a light does so in smart lighting mode. */
function passOn(home: SimHome, { id, payload }: Device, { status }: Payload): void {
  // Two that drive each other come to rest.
  if (passing.has(id)) return;
  passing.add(id);
  for (const [channel, value] of Object.entries(isRecord(status) ? status : {})) {
    const key = payload[channel];
    if (!isRecord(key) || !key.bindDstMode || !key.bindDstAddr) continue;
    const isSmart = isRecord(payload.workMode) && payload.workMode[channel] === 1;
    const driven = Array.isArray(key.bindDstAddr)
      ? key.bindDstAddr
      : isSmart
        ? [key.bindDstAddr]
        : [];
    for (const each of driven) home.operate(String(each), { status: { 1: value } });
  }
  passing.delete(id);
}

function takeOver(home: SimHome, { id }: Device, asked: Payload): void {
  home.change(id, { payload: asked });
}

/** Sleep and entertainment work before anybody has set them. */
const FACTORY_SCENES: Payload = { 0: { level: 10, temp: 10 }, 1: { level: 40, temp: 30 } };

/** Asked for a scene, a light tells what the scene made of it, never the scene's number. */
function light(home: SimHome, { id, payload }: Device, { lightScene, ...asked }: Payload): void {
  const stored = payload.lightScene as Record<string, Payload> | undefined;
  for (const [channel, index] of Object.entries(lightScene ?? {})) {
    const scene = stored?.[channel]?.[index] ?? FACTORY_SCENES[index];
    if (!isRecord(scene)) continue;
    merge(asked, {
      status: { [channel]: 1 },
      lightLevel: { [channel]: scene.level },
      lightTemp: { [channel]: scene.temp },
    });
  }
  home.change(id, { payload: asked });
}

/** The group is a device of its own; its lights follow it. */
function lightGroup(home: SimHome, device: Device, asked: Payload): void {
  light(home, device, structuredClone(asked));
  for (const [id, channels] of Object.entries(home.linkages[device.id]?.devlists ?? {})) {
    for (const channel of channels ?? []) {
      const own = Object.entries(asked).map(([member, value]) => [
        member,
        isRecord(value) ? { [channel]: value[1] } : value,
      ]);
      home.operate(id, Object.fromEntries(own));
    }
  }
}

const WAY_PER_STEP = 20;
const STEP = 1000;

/** A motor takes some seconds from end to end, and tells where it is on the way. */
function curtainMotor(home: SimHome, device: Device, asked: Payload): void {
  const { id, payload } = device;
  const level = () => Number((payload.Mode as Record<string, Payload>)[1].Level);
  const order = isRecord(asked.status) ? Number(asked.status[1]) : undefined;
  const target = order === 0 ? 100 : order === 1 ? 0 : order === 2 ? level() : Number(asked.Level);
  if (!Number.isFinite(target)) return takeOver(home, device, asked);

  home.change(id, { payload: { status: { 1: order ?? (target > level() ? 0 : 1) } } });
  // Until it is calibrated, it doesn't know where it is.
  if (level() < 0 || level() > 100) return;
  const step = () => {
    const way = Math.max(-WAY_PER_STEP, Math.min(WAY_PER_STEP, target - level()));
    home.change(id, { payload: { Mode: { 1: { Level: String(level() + way) } } } });
    if (level() !== target) home.timers.laterFor(id, STEP, step);
  };
  home.timers.laterFor(id, order === 2 ? 0 : STEP, step);
}

/** Its keys have no state: they pass the order on to the motors that are bound to them. */
function motorSwitch(home: SimHome, { payload }: Device, { status }: Payload): void {
  for (const [key, order] of Object.entries(status ?? {})) {
    const motors = (payload[key] as Payload | undefined)?.bindDstAddr;
    for (const id of [motors].flat()) home.operate(String(id), { status: { 1: order } });
  }
}

function meteredSocket(home: SimHome, { id, payload }: Device, asked: Payload): void {
  home.readMeter(id);
  const on = isRecord(asked.status) && Object.values(asked.status).some(Number);
  home.change(id, {
    payload: { ...asked, powerCurrent: on ? 86 : 0, powerCumulation: payload.powerCumulation },
  });
}

/** The smart socket keeps its readings beside its payload. */
function smartSocket(home: SimHome, device: Device, asked: Payload): void {
  home.readMeter(device.id);
  const on = Number(asked.status ?? device.payload.status);
  home.change(device.id, {
    payload: asked,
    powerCurrent: on ? 112 : 0,
    powerCumulation: device.powerCumulation,
  });
}

/** The child lock belongs to the panel, whichever of its parts was asked. */
function thermostat(home: SimHome, { id }: Device, asked: Payload): void {
  const change: Payload = {};
  for (const [part, values] of Object.entries(asked)) {
    if (!isRecord(values)) change[part] = values;
    else {
      const { childLock, ...own } = values;
      if (childLock !== undefined) change.childLock = childLock;
      if (Object.keys(own).length) change[part] = own;
    }
  }
  home.change(id, { payload: change });
  temperRoom(home, id);
}

const SWITCHING_REGISTER = 8;

/** A breaker that was tripped by hand stays open until it is closed by hand. */
function breaker(home: SimHome, device: Device, { reg, value, byHand }: Payload): void {
  if (reg !== SWITCHING_REGISTER) return;
  const translate = device.translate as Record<string, Payload>;
  const closed = value === 1 && (byHand || !translate.Status.Manual_Trip_Status);
  home.change(device.id, {
    translate: {
      Status: {
        Closed: closed ? 1 : 0,
        Tripped: closed ? 0 : 1,
        Manual_Trip_Status: !closed && (byHand || translate.Status.Manual_Trip_Status) ? 1 : 0,
      },
      Active_Power_A: { value: closed ? 342.5 : 0 },
      Current_A: { value: closed ? 1.5 : 0 },
    },
  });
}

function siren(home: SimHome, device: Device, asked: Payload): void {
  const { id, payload } = device;
  if (!asked.startwarning) return silenced(home, device, asked);
  home.change(id, { payload: { SilentFlag: 0 } });
  home.timers.laterFor(id, Number(payload.maxDuration) * 1000, () => {
    if (payload.SilentFlag === 0) silenced(home, device, { Silence: 1 });
  });
}

const STILL_WET_AFTER = 10 * 60_000;

/** It sounds from when it trips until it is silenced or the danger is over. One that stays wet begins again. */
function detector(home: SimHome, device: Device, asked: Payload): void {
  const { id, type, payload } = device;
  const sound = asked.firstAlarm === undefined ? {} : { SilentFlag: asked.firstAlarm ? 0 : 1 };
  silenced(home, device, { ...sound, ...asked });
  if (type !== 'WaterDetector' || !asked.Silence) return;
  home.timers.laterFor(`wet ${id}`, STILL_WET_AFTER, () => {
    if (payload.firstAlarm) home.change(id, { payload: { SilentFlag: 0 } });
  });
}

function silenced(home: SimHome, { id }: Device, { Silence, ...asked }: Payload): void {
  home.change(id, { payload: Silence ? { ...asked, SilentFlag: 1 } : asked });
}
