import { isTouchPanelParamSensorDevice } from '../device/type-lists';
import type { DeviceRecord } from '../model/device';
import { type MainParam, storedItems } from './screen';

type Device = Readonly<DeviceRecord>;

/** One of the readings on a touch panel's own screen. */
export interface ScreenReading {
  /** A key of the text tables, or the text itself. */
  key: string;
  value: string;
  unit: string;
}

const AIR = new Map([
  ['CO2MeasuredValue', { key: 'air_quality_sensor_panel.co2', unit: 'ppm' }],
  ['Temperature', { key: 'air_quality_sensor_panel.temperature', unit: '°C' }],
  ['PM25MeasuredValue', { key: 'PM2.5', unit: 'ug/m³' }],
  ['Humidity', { key: 'air_quality_sensor_panel.humidity', unit: '%' }],
]);
const POWER = new Map([['powerCurrent', { key: 'air_quality_sensor_panel.power', unit: 'w' }]]);

/** The fields of its payload that a device offers to a panel. */
export function payloadKeysOf({ type }: Device): string[] {
  if (!isTouchPanelParamSensorDevice(type)) return [];
  return [...(type === 'AirQualitySensor' ? AIR : POWER).keys()];
}

/** A smart socket keeps its power beside its payload. */
const valueOf = ({ powerCurrent, payload }: Device, payloadKey: string): unknown =>
  Reflect.get({ powerCurrent, ...payload }, payloadKey);

export const readingOf = (device: Device, payloadKey: string): ScreenReading => ({
  key: '',
  unit: '',
  ...(AIR.get(payloadKey) ?? POWER.get(payloadKey)),
  value: String(valueOf(device, payloadKey) || '-'),
});

/** A panel knows the five-pin socket by the type that it reports; a template keeps its own word. */
export function mainParamOf(device: Device, payloadKey: string, isTemplate = false): MainParam {
  const { id, type, modelId, gateway: gatewayId } = device;
  const told = type === 'VeltaSocket_2gang' && !isTemplate ? 'VeltaSocket_1gang' : type;
  return { id, type: told, modelId, gatewayId, payloadKey };
}

/**
 * The readings of a panel. A sensor that is gone is left out; one that lacks the reading keeps an empty place.
 * @param isTemplate its sensors have measured nothing yet, and show "-"
 */
export function parseHomePageParam(
  { payload }: Pick<Device, 'payload'>,
  find: (id: string) => Device | undefined,
  isTemplate = false,
): ScreenReading[] {
  return storedItems(payload?.mainParams).flatMap(({ id, payloadKey }) => {
    const sensor = find(String(id));
    if (!sensor) return [];
    const isLacking = !isTemplate && valueOf(sensor, String(payloadKey)) === undefined;
    return isLacking ? { key: '', value: '', unit: '' } : readingOf(sensor, String(payloadKey));
  });
}
