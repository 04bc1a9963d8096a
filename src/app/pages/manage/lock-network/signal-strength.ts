/**
 * Grades a signal reading as one of three words, listed from weakest to strongest.
 */
export const STRENGTHS = ['weak', 'middle', 'strong'] as const;

/** @param rssi in dBm */
export function strengthOf(rssi: unknown): (typeof STRENGTHS)[number] {
  if (typeof rssi !== 'number' || rssi <= -77) return 'weak';
  return rssi > -55 ? 'strong' : 'middle';
}
