/*
 * Pins down the byte layouts and text forms that an upgrade over Bluetooth relies on.
 */
import { PayloadCipher, formatMac, isSameVersion, upgradeRequest } from './ble-frames';

describe('the frames of an upgrade', () => {
  it('announces the version by its numbers, and the size with its high byte first', () => {
    // 300,000 is 0x000493E0, hence the size bytes 0, 4, 147, 224 after the version 1, 20, 3.
    expect(upgradeRequest('1.20.3', 300_000)).toEqual([0, 0, 1, 20, 3, 0, 4, 147, 224, 0, 0, 0]);
  });

  it.each([
    [[0, 3, 2, 1, 0], '1.2.3', true],
    [[0, 1, 2, 3, 0], '1.2.3', false],
    [[0, 3, 2, 1], '1.2.3', false],
    [[0, 3, 2, 1, 0], '1.2', false],
  ])('compares %j with %s', (record, expected, isSame) => {
    expect(isSameVersion(Uint8Array.from(record), expected)).toBe(isSame);
  });

  it('reads nothing out of what it can’t decipher', () => {
    // One byte is no whole AES block of 16, so the cipher throws and decrypt answers with an empty
    // array.
    expect(new PayloadCipher('00'.repeat(16), 'x'.repeat(16)).decrypt('01')).toHaveLength(0);
  });

  it('writes an address as a scan does', () => {
    expect([formatMac('aabbccddeeff'), formatMac()]).toEqual(['AA:BB:CC:DD:EE:FF', '']);
  });
});
