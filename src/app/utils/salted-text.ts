import { cbc } from '@noble/ciphers/aes.js';
import { md5 } from '@noble/hashes/legacy.js';
import { concatBytes, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';

// The form of `openssl enc -aes-256-cbc -md md5 -base64 -A`: "Salted__", the salt, the ciphertext.
const MAGIC = utf8ToBytes('Salted__');
const HEADER = MAGIC.length + 8;
const BLOCK = 16;

export function encryptText(text: string, passphrase: string): string {
  const salt = randomBytes(8);
  const [key, start] = derive(passphrase, salt);
  return toBase64(concatBytes(MAGIC, salt, cbc(key, start).encrypt(utf8ToBytes(text))));
}

/** For long texts: the browser encrypts them in a thread of its own, so that no frame waits. */
export async function encryptAside(text: string, passphrase: string): Promise<string> {
  // It is there for safe pages only: not for one that a developer's computer serves to a phone.
  const subtle = crypto.subtle as SubtleCrypto | undefined;
  if (!subtle) return encryptText(text, passphrase);
  const salt = randomBytes(8);
  const [secret, iv] = derive(passphrase, salt);
  const name = 'AES-CBC';
  const key = await subtle.importKey('raw', secret, name, false, ['encrypt']);
  const bytes = await subtle.encrypt({ name, iv }, key, utf8ToBytes(text));
  return toBase64(concatBytes(MAGIC, salt, new Uint8Array(bytes)));
}

/** The text, or undefined when it isn't in this form or was written with another passphrase. */
export function decryptText(stored: string, passphrase: string): string | undefined {
  const bytes = saltedBytes(stored);
  if (!bytes) return undefined;
  try {
    const [key, start] = derive(passphrase, bytes.subarray(MAGIC.length, HEADER));
    const plain = cbc(key, start).decrypt(bytes.subarray(HEADER));
    return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(plain);
  } catch {
    return undefined;
  }
}

export const isEncryptedText = (stored: string): boolean => saltedBytes(stored) !== undefined;

function saltedBytes(stored: string): Uint8Array | undefined {
  let binary: string;
  try {
    binary = atob(stored);
  } catch {
    return undefined;
  }
  // A plain loop: the model of a large home has some 100 000 bytes, and this is 30 times faster.
  const bytes = new Uint8Array(binary.length);
  for (let at = 0; at < bytes.length; at++) bytes[at] = binary.charCodeAt(at);
  const whole = bytes.length > HEADER && bytes.length % BLOCK === 0;
  return whole && MAGIC.every((byte, index) => bytes[index] === byte) ? bytes : undefined;
}

/** The cipher's key, and the block that it starts from. */
function derive(passphrase: string, salt: Uint8Array) {
  const secret = concatBytes(utf8ToBytes(passphrase), salt);
  const first = md5(secret);
  const second = md5(concatBytes(first, secret));
  const third = md5(concatBytes(second, secret));
  return [concatBytes(first, second), third] as const;
}

function toBase64(bytes: Uint8Array): string {
  let binary = '';
  // In slices, since a call takes only so many arguments; spreading them would take seven times as long.
  for (let at = 0; at < bytes.length; at += 8192) {
    binary += Reflect.apply(String.fromCharCode, null, bytes.subarray(at, at + 8192));
  }
  return btoa(binary);
}
