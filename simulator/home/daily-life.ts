/*
 * Keeps a home busy by itself: after a random pause it picks one device that is online and has an
 * entry in `EVENTS`, lets it report something plausible, and waits again. Readings wander in small
 * steps between fixed limits, and climate devices first move towards their target.
 */
import type { DeviceRecord, Payload } from './records.ts';
import { stepTowardsTarget } from './room-climate.ts';
import type { SimHome } from './sim-home.ts';

const BETWEEN_EVENTS = 15_000;
const SOMEBODY_STAYS = 20_000;

/** What sensors and meters tell of a normal day. */
const EVENTS: Record<string, (home: SimHome, device: DeviceRecord & { id: string }) => void> = {
  PIRSensor: somebodyPasses,
  HumanPresenceSensor: somebodyPasses,
  InfraredCurtainDetector: somebodyPasses,
  AirQualitySensor: (home, { id, payload }) =>
    home.change(id, {
      payload: {
        CO2MeasuredValue: drift(payload, 'CO2MeasuredValue', 40, 450, 1400),
        PM25MeasuredValue: drift(payload, 'PM25MeasuredValue', 3, 2, 90),
        Temperature: drift(payload, 'Temperature', 0.2, 18, 28),
        Humidity: drift(payload, 'Humidity', 1, 30, 65),
      },
    }),
  Socket_1gang: (home, { id }) => home.reportState(id),
  BlemeshGateway: (home, { id }) => home.reportState(id),
  ThermostatMulti: warmer,
  ThermostatDual: warmer,
  AirCondition: warmer,
  // Without a target to step towards it stays as it is: its temperature doesn't drift as in
  // `warmer`.
  FloorHeating: (home, { id }) => stepTowardsTarget(home, id),
};

/** Time passes, and now and then a sensor or meter has something to tell. */
export function liveIn(home: SimHome): void {
  home.clock.start();
  awaitEvent(home);
}

function awaitEvent(home: SimHome): void {
  // Between 7.5 and 22.5 seconds. The list is made anew each time, so a device that went offline
  // meanwhile is left out.
  home.timers.later(BETWEEN_EVENTS * (0.5 + Math.random()), () => {
    const devices = home.devices().filter(({ type, alive }) => alive && type && EVENTS[type]);
    const device = devices[Math.floor(Math.random() * devices.length)];
    // With no device to choose from there is nothing to tell, but the waiting goes on.
    if (device) EVENTS[device.type!](home, device);
    awaitEvent(home);
  });
}

function somebodyPasses(home: SimHome, { id }: { id: string }): void {
  // Its people don't walk through a home that they have armed.
  if (home.security.enable) return;
  home.change(id, { payload: { firstAlarm: 1 } });
  // This comes even if the home was armed meanwhile, so the sensor doesn't stay at 1.
  home.timers.laterFor(`passes ${id}`, SOMEBODY_STAYS, () =>
    home.change(id, { payload: { firstAlarm: 0 } }),
  );
}

function warmer(home: SimHome, { id, payload }: DeviceRecord & { id: string }): void {
  if (stepTowardsTarget(home, id)) return;
  const temperature = drift(payload, 'temperature', 0.5, 19, 27).toFixed(2);
  home.change(id, { payload: { temperature } });
}

function drift(
  payload: Payload = {},
  member: string,
  by: number,
  min: number,
  max: number,
): number {
  // The reading must be stored already, as there is no starting value. At a limit it stays put:
  // 1390 + 40 becomes 1400.
  const value = Number(payload[member]) + by * (Math.random() < 0.5 ? -1 : 1);
  return Number(Math.min(max, Math.max(min, value)).toFixed(1));
}
