/** Two lower-case digits for each byte; -1 is ff. */
export const toHex = (bytes: ArrayLike<number>): string =>
  Array.from(bytes, (byte) => (byte & 0xff).toString(16).padStart(2, '0')).join('');

export function fromHex(hex: string): number[] {
  const digits = hex.length % 2 ? `0${hex}` : hex;
  return Array.from(digits.match(/../g) ?? [], (pair) => Number.parseInt(pair, 16));
}
