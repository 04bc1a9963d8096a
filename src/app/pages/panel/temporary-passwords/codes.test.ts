/*
 * Checks the digits and names of lock passwords against fixed tables, the random draw by a sample
 * of 500, and the encryption by undoing it with Node's own AES, so that both sides must agree on
 * key and block.
 */
import { createDecipheriv } from 'node:crypto';
import { describe, expect, it } from 'vitest';
import { defaultName, encryptCode, isWeak, randomCode } from './codes';

describe('a temporary password', () => {
  // Runs may wrap between 9 and 0, as in 890123. A falling run is weak only from a first digit of
  // 5 up, so 432109 is not.
  it.each([
    ['000000', true],
    ['890123', true],
    ['543210', true],
    ['1234567890', true],
    ['5432109876', true],
    ['432109', false],
    ['0987654321', false],
    ['123457', false],
    ['111112', false],
  ])('%s is weak: %s', (code, weak) => expect(isWeak(code)).toBe(weak));

  it.each([6, 10])('is drawn with %i digits, of which the first is no zero', (length) => {
    const codes = Array.from({ length: 500 }, () => randomCode(length));
    expect(codes.filter((code) => !RegExp(`^[1-9]\\d{${length - 1}}$`).test(code))).toEqual([]);
    expect(new Set(codes).size).toBeGreaterThan(490);
  });

  it.each([
    [[], 'Code1'],
    [['Code1', 'Code3'], 'Code4'],
    [['Code 7'], 'Code8'],
    [['My Code2', 'Code0', 'Code-4', 'Code2Code'], 'Code1'],
  ])('is named after %j as %s', (taken, name) => expect(defaultName('Code', taken)).toBe(name));

  it('can be decrypted by its lock', () => {
    const iv = '0f0e0d0c0b0a09080706050403020100';
    // L, K and the hyphen are no hex digits and count as 0. Three rounds of these 11 values make
    // 33, cut to the 32 bytes of the key.
    const serial = [0, 0, 1, 2, 10, 11, 15, 0, 7, 8, 9];
    const key = Uint8Array.from([...serial, ...serial, ...serial].slice(0, 32));
    const lock = createDecipheriv('aes-256-cbc', key, Buffer.from(iv, 'hex')).setAutoPadding(false);
    const sent = encryptCode('482916', 'LK12aBf-789', iv);
    expect(sent).toMatch(/^[\da-f]{32}$/);
    expect(lock.update(sent, 'hex', 'utf8')).toBe('4829164829164829');
  });
});
