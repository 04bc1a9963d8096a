import { cbc } from '@noble/ciphers/aes.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { fromHex, toHex } from '../../../utils/bytes';

/** One digit throughout, a rising run, or a falling one from 5 or above. */
export function isWeak(code: string): boolean {
  const digits = Array.from(code, Number);
  const runs = (step: number) =>
    digits.every((digit, place) => digit === (digits[0] + place * step + 10) % 10);
  return runs(0) || runs(1) || (digits[0] >= 5 && runs(-1));
}

/** Never weak, and never with a zero in front. */
export function randomCode(length: number): string {
  for (;;) {
    // The bytes from 250 on would favour the low digits.
    const bytes = crypto.getRandomValues(new Uint8Array(2 * length)).filter((byte) => byte < 250);
    const code = bytes
      .slice(0, length)
      .map((byte) => byte % 10)
      .join('');
    if (code.length === length && code[0] !== '0' && !isWeak(code)) return code;
  }
}

/** The base with a number after the highest one in use. */
export function defaultName(base: string, taken: readonly string[]): string {
  const numbers = taken.map(
    (name) => (name.startsWith(base) && Number(name.slice(base.length))) || 0,
  );
  return `${base}${Math.max(0, ...numbers) + 1}`;
}

/** As the lock decrypts it: one block of AES, under a key with a byte for each character of its serial number. */
export function encryptCode(code: string, serialNo: string, iv: string): string {
  const characters = serialNo.repeat(3);
  const key = Uint8Array.from(
    { length: 32 },
    (_, place) => Number.parseInt(characters.charAt(place), 16) || 0,
  );
  const cipher = cbc(key, Uint8Array.from(fromHex(iv)), { disablePadding: true });
  return toHex(cipher.encrypt(utf8ToBytes(code.repeat(3).slice(0, 16))));
}
