import { getDeviceShowType } from '../../../service/device/show-type';
import { getDeviceTypeByModelId } from '../../../service/device/type-derivation';
import {
  isK251Lock,
  isK481Lock,
  isM133Lock,
  isPanelGateway,
  isSmartSocket,
  isThermostatMultiDevice,
  isTuyaLock,
  isZigbeeDevice,
} from '../../../service/device/type-lists';
import type { DeviceRecord } from '../../../service/model/device';
import { parseJson } from '../../../utils/parse-json';
import { isRecord } from '../../../utils/shape';

// What the detail page reads out of a device's record.

type Device = Readonly<DeviceRecord>;
type Find = (id: string) => Device | undefined;

/** The type whose name and picture stand for the device, in the page and in its questions. */
export const showType = (device: Device): string =>
  (isThermostatMultiDevice(device) && device.realType) || getDeviceShowType(device, 'name');

/** From 0 to 2; nothing for a device that doesn't tell how well it is heard. */
export function signalLevel(device: Device, find: Find): number | undefined {
  const { type, rssiLevel, lqiLevel, signalList } = device;
  if (isSmartSocket(type) || isPanelGateway(type)) return rssiLevel ?? undefined;
  if (type.startsWith('BlemeshSwitch') && Array.isArray(signalList)) {
    const heard = signalList.filter((entry) => find(entry?.gatewayId)?.alive === 1);
    return Math.max(0, ...heard.map(({ signalIntensity }) => signalIntensity));
  }
  return isZigbeeDevice(type) ? (lqiLevel ?? undefined) : undefined;
}

/** Locks of the Tuya platform report a product id, which stands for several models. */
export function lockModel(device: Device): string {
  const model = String(device.model ?? '');
  const type = getDeviceTypeByModelId(model);
  if (isTuyaLock(type)) return type.slice('Lock_'.length).replaceAll('_', '/');
  return model.includes('K241') ? 'K251' : model;
}

/** Words of "device.lock_panel."; each class of lock counts in its own way. */
export function lockWords(device: Device): { volume?: string; speaker: string } {
  const volume = (...words: string[]) => words[Number(device.volume)] ?? 'high';
  const speaker = (...words: string[]) => `lock_lan_${words[Number(device.language)] ?? 'zh'}`;
  if (isM133Lock(device)) {
    return { volume: volume('low', 'low', 'middle'), speaker: speaker('zh', 'en', 'ca') };
  }
  return isK251Lock(device) || isK481Lock(device)
    ? { volume: volume('mute', 'low', 'middle'), speaker: speaker('zh', 'en') }
    : { speaker: 'lock_lan_en' };
}

/** One of the readings on a touch panel's own screen. */
export interface ScreenReading {
  /** A key of the text tables, or the text itself. */
  key: string;
  value: string;
  unit: string;
}

const READINGS = new Map([
  ['CO2MeasuredValue', { key: 'air_quality_sensor_panel.co2', unit: 'ppm' }],
  ['PM25MeasuredValue', { key: 'PM2.5', unit: 'ug/m³' }],
  ['Temperature', { key: 'air_quality_sensor_panel.temperature', unit: '°C' }],
  ['Humidity', { key: 'air_quality_sensor_panel.humidity', unit: '%' }],
  ['powerCurrent', { key: 'device_panel.current_power', unit: 'w' }],
]);

/** A sensor that is gone is left out; one that lacks the reading keeps an empty place. */
export function parseHomePageParam({ payload }: Device, find: Find): ScreenReading[] {
  const listed = parseJson(payload?.mainParams);
  return (Array.isArray(listed) ? listed.filter(isRecord) : []).flatMap(({ id, payloadKey }) => {
    const sensor = find(String(id));
    if (!sensor) return [];
    const field = String(payloadKey);
    // A smart socket keeps its power beside its payload.
    const state: Record<string, unknown> = { powerCurrent: sensor.powerCurrent, ...sensor.payload };
    const empty = { key: '', value: '', unit: '' };
    if (state[field] === undefined) return empty;
    return { ...empty, ...READINGS.get(field), value: String(state[field] || '-') };
  });
}
