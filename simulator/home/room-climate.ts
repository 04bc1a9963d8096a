import { isRecord } from './merge.ts';
import type { Payload } from './records.ts';
import type { SimHome } from './sim-home.ts';

const DEGREES = 0.5;
const STEP = 20_000;
const [HEATING, FAN_ONLY] = [4, 7];
const AUTO = 1;

/** While a unit runs, its room comes nearer to the target, half a degree at a time, and the thermostat tells. */
export function temperRoom(home: SimHome, id: string): void {
  home.timers.laterFor(`room ${id}`, STEP, () => {
    if (stepTowardsTarget(home, id)) temperRoom(home, id);
  });
}

/** False when nothing runs that has anything to do. */
export function stepTowardsTarget(home: SimHome, id: string): boolean {
  const { type, alive, payload = {} } = home.device(id) ?? {};
  const part = (name: string) => (type === name ? payload : payload[name]);
  const [air, floor] = [part('AirCondition'), part('FloorHeating')];
  const change: Payload = {};

  if (isRecord(floor)) {
    const roomTemperature = nearer(floor.roomTemperature, floor, HEATING);
    const own = floor === payload ? { roomTemperature } : { FloorHeating: { roomTemperature } };
    if (roomTemperature) Object.assign(change, own);
  }
  if (isRecord(air)) {
    const temperature = nearer(payload.temperature, air, Number(air.workMode));
    if (temperature) change.temperature = temperature;
  }
  if (!alive || !Object.keys(change).length) return false;
  home.change(id, { payload: change });
  return true;
}

/** A heating can't cool, and a cooling can't heat. */
function nearer(now: unknown, unit: Payload, mode: number): string | undefined {
  if (!Number(unit.status) || mode === FAN_ONLY) return undefined;
  const way = Number(unit.targetTemperature) - Number(now);
  if (!way || (mode !== AUTO && way > 0 !== (mode === HEATING))) return undefined;
  const next = (Number(now) + Math.max(-DEGREES, Math.min(DEGREES, way))).toFixed(2);
  return Number(next) === Number(now) ? undefined : next;
}
