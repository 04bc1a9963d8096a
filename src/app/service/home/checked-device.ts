import { isRecord, number, text } from '../../utils/shape';
import type { DeviceRecord } from '../model/device';

/** Hears of each record or member that is passed over. */
export type OnOdd = (where: string) => void;

/** Gives the value as the app holds it; undefined when it is of no use. */
type Check = (value: unknown) => unknown;
type Checks = Readonly<Record<string, Check>>;

const asText: Check = (value) => (value === '' ? value : text(value) || undefined);
/** It is looked up in tables, where every object has a "constructor". */
const asWord: Check = (value) => (typeof value === 'string' && !(value in {}) ? value : undefined);
const asNumber: Check = (value) =>
  typeof value === 'object' || Number.isNaN(Number(value)) ? undefined : number(value);
const asRecord: Check = (value) => (isRecord(value) ? value : undefined);
const asRecords: Check = (value) => (Array.isArray(value) ? value.filter(isRecord) : undefined);
/** One value, or one for each channel or setting. */
const asState: Check = (value) => (value === null || Array.isArray(value) ? undefined : value);

const asDigit: Check = (value) =>
  typeof value === 'string' && value.trim() && Number.isFinite(Number(value))
    ? Number(value)
    : value;
/** Some devices tell it as a text, and "0" would count as on. */
const asStatus: Check = (value) =>
  isRecord(value)
    ? Object.fromEntries(Object.entries(value).map(([channel, state]) => [channel, asDigit(state)]))
    : asDigit(asState(value));
const asPart: Check = (value) =>
  isRecord(value) ? checked(value, { status: asStatus }) : undefined;

const all = (check: Check, members: string[]): Checks =>
  Object.fromEntries(members.map((member) => [member, check]));

const DEVICE: Checks = {
  ...all(asWord, ['type', 'realType']),
  ...all(asText, ['id', 'model', 'name', 'gateway', 'mac', 'ver', 'mcuVer', 'wifiVer']),
  ...all(asNumber, ['alive', 'isMaster', 'masterconnect']),
  ...all(asRecord, ['payload', 'translate']),
  ...all(asRecords, ['signalList', 'command']),
  modelId: (value) => asWord(asText(value)),
  version: (value) => asRecord(value) ?? asText(value),
};
const VERSION = all(asText, ['DateCode', 'mcuVer']);
const PAYLOAD: Checks = {
  status: asStatus,
  ...all(asState, ['workMode', 'lightLevel', 'lightTemp', 'lightScene']),
  ...all(asState, ['Mode', 'MotorType', 'RunMode']),
  ...all(asPart, ['AirCondition', 'FloorHeating', 'FreshAir']),
};

/**
 * What is told of a device, without the members that aren't what they should be: they count as not told.
 * Members that the app doesn't know travel with it.
 */
export function checkedDevice(told: object, onOdd?: OnOdd): Partial<DeviceRecord> {
  const device = checked(told, DEVICE, onOdd);
  const { payload, version } = device;
  if (isRecord(payload)) device['payload'] = checked(payload, PAYLOAD, onOdd);
  if (isRecord(version)) device['version'] = checked(version, VERSION, onOdd);
  return device;
}

function checked(told: object, checks: Checks, onOdd?: OnOdd): Record<string, unknown> {
  const result: Record<string, unknown> = {};
  for (const member in told) {
    const value: unknown = told[member as keyof object];
    const read = Object.hasOwn(checks, member) ? checks[member](value) : value;
    if (read !== undefined) result[member] = read;
    else if (value !== undefined) onOdd?.(member);
  }
  return result;
}
