/** Devices tell numbers as texts, too. */
export function numberOf(told: unknown): number | undefined {
  const value = typeof told === 'string' && told.trim() ? Number(told) : told;
  return Number.isFinite(value) ? (value as number) : undefined;
}
