import type { BlePeripheral } from '../../platform/bluetooth';
import { toHex } from '../../utils/bytes';

/** Whether it is one of the brand's devices, and takes connections as far as the phone can tell. */
export const isOurs = ({ name, advertising }: BlePeripheral, isIos: boolean): boolean =>
  !!name?.includes('CORVANT') && (!isIos || Number(advertising?.kCBAdvDataIsConnectable) === 1);

/** Bytes 8 to 13 of the manufacturer's data are the MAC address, backwards; Android's id already is it. */
export function macAddress(device?: BlePeripheral | null): string {
  if (!device) return '';
  const data = device.advertising?.kCBAdvDataManufacturerData;
  if (!data) return device.id;
  return data.length === 14 ? swapEndianWithColon(toHex(data.slice(8))) : '';
}

export const swapEndianWithColon = (hex: string): string =>
  (hex.match(/../g) ?? []).reverse().join(':').toUpperCase();
