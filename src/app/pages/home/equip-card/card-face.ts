import { workModeOf } from '../../../service/device/thermostat';
import { getDeviceType } from '../../../service/device/type-lists';
import type { Equipment, ThermostatPayload } from '../../../service/model/device';
import { toTenth } from '../../../utils/to-tenth';
import { thermostatPart } from '../open-status';

type Card = Readonly<Equipment>;

/** The mark of what an air conditioner does. */
export function getModeIcon({ type, payload }: Card): string | undefined {
  if (type !== 'AirCondition' && type !== 'VeltaAirCondition') return undefined;
  const mode = payload?.support ? payload.AirCondition?.workMode : payload?.workMode;
  return workModeOf(mode)?.icon;
}

/** The temperature that is set, else the measured one. */
export function getTemperature({ type, payload }: Card): string {
  const part = payload?.support && type !== 'VeltaFreshAir' && payload[thermostatPart(type)];
  const { targetTemperature } = (part || payload || {}) as ThermostatPayload;
  const shown = Number(targetTemperature) || (part ? 0 : Number(payload?.temperature));
  return shown ? `${toTenth(shown)}℃` : '';
}

/** How much load is on a track socket. */
export function getCurrentGear({ gearCurrent }: Card): 'low' | 'medium' | 'high' | undefined {
  return gearCurrent === 'middle'
    ? 'medium'
    : gearCurrent && (gearCurrent === 'high' ? 'high' : 'low');
}

/** What goes through a circuit breaker. */
export function getModBusActivePower({ translate }: Card): string {
  const power = translate?.['Active_Power_A'];
  return power ? `${Number(power.value).toFixed(1)}W` : '';
}

/** What somebody should see to, as keys of the text tables. */
export function troubles({ payload }: Card): string[] {
  const isAlarm = payload?.SilentFlag === 0;
  const isLowBattery = !!Number(payload?.batteryLevel) && !isAlarm;
  return [
    payload?.firstAlarm === 2 && 'device.fall_alarm',
    isAlarm && 'device.alarm',
    isLowBattery && 'device.low_battery',
  ].filter((text) => text !== false);
}

/** Light and power are warm, air is cool, the rest is green. */
export function toneOf(card: Card): 'warm' | 'cool' | 'plain' {
  if (/AirCondition|FreshAir|^(a_c|fan)$/.test(card.type)) return 'cool';
  const isPower = ['switch', 'light', 'socket', 'sps'].includes(getDeviceType(card));
  return isPower || /^(group|MODBUS)$|TrackSocket|RCBO|Heating/.test(card.type) ? 'warm' : 'plain';
}
