/** How pleasant the air is, in per cent, from CO2 in ppm and PM2.5 in µg/m³. A missing reading meets no limit. */
export function airScore(co2 = NaN, dust = NaN): number {
  if (co2 <= 800 && dust < 75) return 100;
  if (co2 >= 2000 && dust >= 150) return 15;
  if (co2 >= 2000 || dust >= 150) return 30;
  if (co2 >= 1000 && dust >= 75) return 45;
  if (co2 >= 1000 || dust >= 75) return 55;
  return 80;
}
