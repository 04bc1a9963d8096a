import type { DeviceTypeChoice } from './picker-lists';
import { getDeviceTypeByModelId, getDeviceTypeByPT, getDeviceTypeByPid } from './type-derivation';

/** What the label of a device says about it. */
export interface DeviceCode {
  mac: string;
  /** For joining a Zigbee network; empty for Bluetooth devices. */
  installCode: string;
  /** Empty when the label names a product that the app doesn't know. */
  type: DeviceTypeChoice | '';
}

const CHECK_WORD = 'CORVANT';
const SECURITY_CODE = 20;

/** The fields between the security code and the end, apart from the check word, by the code's length. */
const LAYOUTS: Readonly<Record<number, { mac: number; installCode: number; product: number }>> = {
  77: { mac: 16, installCode: 32, product: 2 },
  46: { mac: 12, installCode: 0, product: 7 },
};

/** Reads a scanned label; null when it is no device's. */
export function getDeviceInfoByCode(code: string): DeviceCode | null {
  if (code.length < SECURITY_CODE + CHECK_WORD.length) return null;
  const device = isKeyValueCode(code) ? readKeyValues(code) : readFixedLengths(code);
  return device && /^[A-Za-z0-9]*$/.test(device.mac) ? device : null;
}

/** Some labels were printed with "modelld", two small letters L, for "modelId". */
const modelKey = (code: string) => (code.includes('modelId') ? 'modelId' : 'modelld');

const isKeyValueCode = (code: string) =>
  ['mac', 'installCode', modelKey(code)].every((key) => code.includes(key));

/** "…mac=…installCode=…modelId=…CORVANT": each value runs on into the next key. */
function readKeyValues(code: string): DeviceCode {
  const pieces = code.split('=');
  if (pieces.length !== 4) return { mac: '', installCode: '', type: '' };
  const installCode = pieces[2].replace(modelKey(code), '');
  return {
    mac: pieces[1].replace('installCode', ''),
    installCode: installCode.length === 36 ? installCode.slice(0, 32) : installCode,
    type: getDeviceTypeByModelId(pieces[3].replace(CHECK_WORD, '')),
  };
}

function readFixedLengths(code: string): DeviceCode | null {
  const layout = LAYOUTS[code.length];
  if (!layout) return null;
  const rest = code.slice(SECURITY_CODE);
  let fields: string;
  if (rest.endsWith(CHECK_WORD)) fields = rest.slice(0, -CHECK_WORD.length);
  else if (rest.startsWith(CHECK_WORD)) fields = rest.slice(CHECK_WORD.length);
  else return null;

  const product = fields.slice(-layout.product);
  return {
    mac: fields.slice(0, layout.mac),
    installCode: fields.slice(layout.mac, layout.mac + layout.installCode),
    type: layout.installCode ? getDeviceTypeByPT(product) : getDeviceTypeByPid(product),
  };
}
