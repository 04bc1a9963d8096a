/** Temperatures that can be set, in °C. */
export interface TemperatureRange {
  min: number;
  max: number;
}

const range = (min: number, max: number): TemperatureRange => ({ min, max });

/** For heating and for cooling, by the make of the air conditioner that a thermostat drives. */
export const temperatureRange: Readonly<
  Record<string, Readonly<{ hot: TemperatureRange; cold: TemperatureRange }>>
> = {
  0: { hot: range(12, 35), cold: range(12, 35) },
  1: { hot: range(16, 32), cold: range(16, 32) },
  2: { hot: range(16, 32), cold: range(16, 32) },
  3: { hot: range(18, 29), cold: range(18, 29) },
  4: { hot: range(16, 30), cold: range(18, 30) },
  5: { hot: range(17, 28), cold: range(18, 30) },
  6: { hot: range(16, 30), cold: range(16, 30) },
  7: { hot: range(17, 30), cold: range(17, 30) },
  8: { hot: range(14, 30), cold: range(18, 32) },
  9: { hot: range(16, 30), cold: range(16, 30) },
  13: { hot: range(16, 30), cold: range(16, 30) },
  15: { hot: range(16, 30), cold: range(16, 30) },
  18: { hot: range(16, 30), cold: range(16, 30) },
};

const HEATING = 4;

/** The temperatures that an air conditioner of this make takes in this work mode. */
export function getTPRange(
  brandId: number | string | undefined,
  mode: number | string | undefined,
): TemperatureRange {
  const brand = String(brandId || 0);
  if (!Object.hasOwn(temperatureRange, brand)) return range(16, 30);
  const { hot, cold } = temperatureRange[brand];
  return Number(mode) === HEATING ? hot : cold;
}
