import { cbc } from '@noble/ciphers/aes.js';
import { fromHex } from '../../utils/bytes';

// What travels between the phone and a device of the mesh during an upgrade.

export const SERVICE_UUID = 'FEB3';
export const WRITE_CHARACTERISTICS_UUID = 'FED5';
export const WRITE_NO_RESP_CHARACTERISTICS_UUID = 'FED7';
export const INDICATE_CHARACTERISTICS_UUID = 'FED6';
export const NOTIFICATION_UUID = 'FED8';
export const MESSAGE_LENTH = 240;
/** Bytes of the image in one frame. iOS takes only multiples of 16. */
export const PAYLOAD_MAX_LENGTH = { ios: 176, other: 230 } as const;

/** Numbers the frames of all runs: 0 once, then 1 to 15 in a circle. */
export class Frames {
  private msgId = 0;

  /** The app sends no message in several frames, so their index and count stay 0. */
  getFormateData(command: number, payload: ArrayLike<number>): Uint8Array {
    const frame = Uint8Array.of(this.msgId, command, 0, payload.length, ...Array.from(payload));
    this.msgId = (this.msgId % 15) + 1;
    return frame;
  }
}

/** Ciphers the payloads of one pass, with the key that the cloud has given out for it. */
export class PayloadCipher {
  constructor(
    private readonly bleKey: string,
    private readonly iv: string,
  ) {}

  encrypt(plain: readonly number[]): Uint8Array {
    return this.aes().encrypt(Uint8Array.from(plain));
  }

  /** Empty for what was not written with this key. */
  decrypt(hex: string): Uint8Array {
    try {
      return this.aes().decrypt(Uint8Array.from(fromHex(hex)));
    } catch {
      return new Uint8Array();
    }
  }

  private aes() {
    return cbc(Uint8Array.from(fromHex(this.bleKey)), new TextEncoder().encode(this.iv));
  }
}

/** Announces a whole image: its version, its size, and a checksum that devices don't use. */
export function upgradeRequest(version: string, size: number): number[] {
  const [main = 0, minor = 0, amendment = 0] = version.split('.').map(Number);
  const sizeBytes = [24, 16, 8, 0].map((shift) => (size >>> shift) & 0xff);
  return [0, 0, main, minor, amendment, ...sizeBytes, 0, 0, 0];
}

/** A device tells its version backwards, from the second byte on. */
export function isSameVersion(record: Uint8Array, expected: string): boolean {
  const parts = expected.split('.').map((part) => Number.parseInt(part, 10));
  return record.length >= 5 && parts.length === 3 && parts.every((n, at) => n === record[3 - at]);
}

/** "aabbccddeeff" as a scan names it: "AA:BB:CC:DD:EE:FF". */
export const formatMac = (mac = ''): string => (mac.match(/..?/g) ?? []).join(':').toUpperCase();
