import { isRecord } from '../../utils/shape';
import { getDeviceIcon } from '../device/icons';
import type { DevicePayload, DeviceRecord, DeviceVersion } from '../model/device';
import { heldType } from './devices';

type Told = Partial<DeviceRecord>;

/** Members of which devices report only what has changed: one channel, or one setting of a part. */
const BY_KEY = [
  'status',
  'lightLevel',
  'lightTemp',
  'MotorType',
  'RunMode',
  'AirCondition',
  'FloorHeating',
  'FreshAir',
] as const;

/** The record with what is reported of it laid over. */
export function mergeReport(held: DeviceRecord, report: Told): DeviceRecord {
  const merged: DeviceRecord = {
    ...held,
    ...report,
    id: held.id,
    type: keepsType(held) ? held.type : report.type || held.type,
    modelId: report.modelId || held.modelId,
    version: mergeVersion(held.version, report.version),
    payload: mergePayload(held.payload, report),
  };
  merged.type = heldType(merged);
  merged.icon = getDeviceIcon(merged);
  if (merged.type === 'MODBUS') merged.translate = { ...held.translate, ...report.translate };
  return merged;
}

/** The same for a Bluetooth device, of which a smart socket tells nothing else. */
export const mergeMeshReport = (
  held: DeviceRecord,
  { alive = held.alive, signalList = held.signalList, payload }: Told,
): DeviceRecord => ({
  ...held,
  alive,
  signalList,
  payload: {
    ...held.payload,
    ...overlaid(held.payload, payload, ['status', 'band']),
    ...(payload?.Mode && { Mode: overlaid(held.payload?.Mode, payload.Mode) }),
  },
});

/** The parts of a split thermostat, and the lights of a touch panel, are reported under another type. */
const keepsType = ({ id, gateway, payload }: DeviceRecord): boolean =>
  !!payload?.support || gateway === id;

function mergePayload(
  held: DevicePayload | undefined,
  { type, payload }: Told,
): DevicePayload | undefined {
  if (!payload) return held;
  const merged = { ...held, ...payload, ...overlaid(held, payload, BY_KEY) };
  if (type === 'CurtainMotor' && payload.Mode) {
    merged.Mode = { ...payload.Mode, ...overlaid(held?.Mode, payload.Mode, ['1']) };
  }
  return merged;
}

/** Those members that are reported, each laid over the held one key by key if it has keys. */
function overlaid<T extends object>(
  held: T | undefined,
  reported: T | undefined,
  members: readonly (keyof T)[] = Object.keys(reported ?? {}) as never[],
): Partial<T> {
  const result: Partial<T> = {};
  for (const member of members) {
    const value = reported?.[member];
    if (value === undefined) continue;
    const before = held?.[member];
    result[member] = isRecord(before) && isRecord(value) ? { ...before, ...value } : value;
  }
  return result;
}

/** Radio and controller report their firmware one by one. */
function mergeVersion(
  held: DeviceRecord['version'],
  reported: DeviceRecord['version'],
): DeviceRecord['version'] {
  if (!isRecord(reported) || !isRecord(held)) return reported ?? held;
  const { DateCode, mcuVer }: DeviceVersion = reported;
  if (!DateCode === !mcuVer) return reported;
  return DateCode ? { ...held, DateCode } : { ...held, mcuVer };
}
