import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';

// What the simulated devices of the mesh and the simulated cloud both know, and the app doesn't.

const SIGNATURE_LENGTH = 16;

const signed = (...parts: Uint8Array[]) => md5(concatBytes(utf8ToBytes('maker'), ...parts));

/** What a genuine device answers to a challenge, and the key that both sides then use; in hexadecimal digits. */
export function proofOf(mac: string, challenge: string): { answer: string; key: string } {
  const derive = (what: string) => bytesToHex(signed(utf8ToBytes(what + mac + challenge)));
  return { answer: derive('answer'), key: derive('key') };
}

/** The three numbers of the version, bytes of every value, and the maker's signature. */
export function makeImage(version: string, size: number, isForged = false): Uint8Array {
  const code = Uint8Array.from({ length: size - SIGNATURE_LENGTH }, (_, at) => at * 7 + (at >> 8));
  code.set(version.split('.').map(Number));
  return concatBytes(code, isForged ? md5(code) : signed(code));
}

/** Nothing for an image that isn't whole, or not the maker's. */
export function versionOfImage(image: Uint8Array): string | undefined {
  const code = image.subarray(0, -SIGNATURE_LENGTH);
  const isSigned = bytesToHex(signed(code)) === bytesToHex(image.subarray(-SIGNATURE_LENGTH));
  return isSigned ? code.subarray(0, 3).join('.') : undefined;
}
