import { getDeviceShowType } from '../../../service/device/show-type';
import { getDeviceTypeByModelId } from '../../../service/device/type-derivation';
import {
  isK251Lock,
  isK481Lock,
  isM133Lock,
  isPanelGateway,
  isSmartSocket,
  isThermostatMultiDevice,
  isTuyaLock,
  isZigbeeDevice,
} from '../../../service/device/type-lists';
import type { DeviceRecord } from '../../../service/model/device';

// What the detail page reads out of a device's record.

type Device = Readonly<DeviceRecord>;
type Find = (id: string) => Device | undefined;

/** The type whose name and picture stand for the device, in the page and in its questions. */
export const showType = (device: Device): string =>
  (isThermostatMultiDevice(device) && device.realType) || getDeviceShowType(device, 'name');

/** From 0 to 2; nothing for a device that doesn't tell how well it is heard. */
export function signalLevel(device: Device, find: Find): number | undefined {
  const { type, rssiLevel, lqiLevel, signalList } = device;
  if (isSmartSocket(type) || isPanelGateway(type)) return rssiLevel ?? undefined;
  if (type.startsWith('BlemeshSwitch') && Array.isArray(signalList)) {
    const heard = signalList.filter((entry) => find(entry?.gatewayId)?.alive === 1);
    return Math.max(0, ...heard.map(({ signalIntensity }) => signalIntensity));
  }
  return isZigbeeDevice(type) ? (lqiLevel ?? undefined) : undefined;
}

/** Locks of the Tuya platform report a product id, which stands for several models. */
export function lockModel(device: Device): string {
  const model = String(device.model ?? '');
  const type = getDeviceTypeByModelId(model);
  if (isTuyaLock(type)) return type.slice('Lock_'.length).replaceAll('_', '/');
  return model.includes('K241') ? 'K251' : model;
}

/** Words of "device.lock_panel."; each class of lock counts in its own way. */
export function lockWords(device: Device): { volume?: string; speaker: string } {
  const volume = (...words: string[]) => words[Number(device.volume)] ?? 'high';
  const speaker = (...words: string[]) => `lock_lan_${words[Number(device.language)] ?? 'zh'}`;
  if (isM133Lock(device)) {
    return { volume: volume('low', 'low', 'middle'), speaker: speaker('zh', 'en', 'ca') };
  }
  return isK251Lock(device) || isK481Lock(device)
    ? { volume: volume('mute', 'low', 'middle'), speaker: speaker('zh', 'en') }
    : { speaker: 'lock_lan_en' };
}
