/*
 * Feeds getDeviceInfoByCode labels built from the constants below, first ones it can read, then
 * ones it answers with null. The lengths of the constants matter: 20 + 16 + 32 + 2 + 7 characters
 * make the 77 of a Zigbee label, and 20 + 12 + 7 + 7 the 46 of a Bluetooth one. Labels with keys
 * are split at "=" instead, so their total length is free.
 */
import { getDeviceInfoByCode } from './qr-code';

const SECURITY = 'SecurityCode20Chars0';
const MAC = '00124B00A1B2C3D4';
const INSTALL = '83FED3407A939723A5C639B26916D505';
const BLE_MAC = 'a4c138f0e1d2';

/**
 * Nothing separates a value from the next key, so the reader has to cut the key's name off again.
 */
const keyValues = (mac: string, installCode: string, modelId: string, key = 'modelId') =>
  `${SECURITY}mac=${mac}installCode=${installCode}${key}=${modelId}`;

describe('reading the label of a device', () => {
  // With the check word in both places the end is tested first, so the leading CORVANT and the 9
  // characters of MAC.slice(7) fill the 16 of the MAC. An extra "=" gives five pieces and a record
  // of empty texts, not null, since the MAC pattern accepts an empty text.
  it.each([
    [
      'Zigbee, check word last',
      `${SECURITY}${MAC}${INSTALL}02CORVANT`,
      { mac: MAC, installCode: INSTALL, type: 'Switch_2gang' },
    ],
    [
      'Zigbee, check word first',
      `${SECURITY}CORVANT${MAC}${INSTALL}02`,
      { mac: MAC, installCode: INSTALL, type: 'Switch_2gang' },
    ],
    [
      'the check word in both places: the last one counts',
      `${SECURITY}CORVANT${MAC.slice(7)}${INSTALL}02CORVANT`,
      { mac: `CORVANT${MAC.slice(7)}`, installCode: INSTALL, type: 'Switch_2gang' },
    ],
    [
      'an unknown product',
      `${SECURITY}${MAC}${INSTALL}99CORVANT`,
      { mac: MAC, installCode: INSTALL, type: '' },
    ],
    [
      'Bluetooth, check word last',
      `${SECURITY}${BLE_MAC}7644889CORVANT`,
      { mac: BLE_MAC, installCode: '', type: 'nonSwitch_3gang' },
    ],
    [
      'Bluetooth, check word first',
      `${SECURITY}CORVANT${BLE_MAC}7644889`,
      { mac: BLE_MAC, installCode: '', type: 'nonSwitch_3gang' },
    ],
    [
      'keys and values',
      keyValues(MAC, INSTALL, '_TZ321A_ilwia3d9CORVANT'),
      { mac: MAC, installCode: INSTALL, type: 'VeltaSwitch_1gang' },
    ],
    [
      'the misprinted key, without a check word',
      keyValues(MAC, INSTALL, '_TZ321A_ilwia3d9', 'modelld'),
      { mac: MAC, installCode: INSTALL, type: 'VeltaSwitch_1gang' },
    ],
    [
      'an install code with its checksum',
      keyValues(MAC, `${INSTALL}C3B5`, 'unknownCORVANT'),
      { mac: MAC, installCode: INSTALL, type: '' },
    ],
    [
      'an install code of another length',
      keyValues(MAC, `${INSTALL}C`, 'unknownCORVANT'),
      { mac: MAC, installCode: `${INSTALL}C`, type: '' },
    ],
    [
      'one "=" too many',
      keyValues(MAC, INSTALL, '_TZ321A_ilwia3d9=CORVANT'),
      { mac: '', installCode: '', type: '' },
    ],
  ])('takes %s', (_, code, expected) => {
    expect(getDeviceInfoByCode(code)).toEqual(expected);
  });

  // The MAC with a colon still has 16 characters, so that label reaches 77 and fails on the MAC
  // pattern alone.
  it.each([
    ['too short', 'x'.repeat(26)],
    ['of another length', `${SECURITY}${MAC}${INSTALL}CORVANT`],
    ['without a check word', `${SECURITY}${MAC}${INSTALL}02corvant`],
    ['with a MAC that holds signs', `${SECURITY}00:24B00A1B2C3D4${INSTALL}02CORVANT`],
    ['with such a MAC among keys', keyValues('00-12', INSTALL, 'anyCORVANT')],
  ])('refuses a code %s', (_, code) => {
    expect(getDeviceInfoByCode(code)).toBeNull();
  });
});
