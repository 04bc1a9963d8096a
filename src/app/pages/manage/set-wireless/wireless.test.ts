/*
 * Checks the fault and the resulting key together, for the same form.
 */
import { faultOf, keyOf } from './wireless';

// Each row overrides a valid network. "1234567密" loses its Chinese character, and the seven left
// are one too few.
it.each([
  [{ ssid: '' }, 'gateway.please_enter_ssid', '12345678'],
  [{ ssid: ' ' }, undefined, '12345678'],
  [{ key: '' }, 'gateway.please_enter_password', ''],
  [{ key: '1234567密' }, 'gateway.key_minimum_length', '1234567'],
  [{ key: 'left', hasPassword: false }, undefined, ''],
])('a Wi-Fi form with %j has the fault %s, and the key %j', (entries, fault, key) => {
  const network = {
    ssid: 'Home',
    key: '12345678',
    encryption: 'wep',
    hasPassword: true,
    ...entries,
  };
  expect([faultOf(network), keyOf(network)]).toEqual([fault, key]);
});
