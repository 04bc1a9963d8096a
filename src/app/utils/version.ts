/** A version "a.b.c" as one number that can be compared; NaN when it is none. */
export function versionNumber(version: string): number {
  const parts = version.split('.').map((part) => Number.parseInt(part, 10));
  return parts.length === 3 ? parts[0] * 1_000_000 + parts[1] * 1_000 + parts[2] : Number.NaN;
}
