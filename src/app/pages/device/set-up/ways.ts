import { isTuyaLock } from '../../../service/device/type-lists';

/** The devices that take the home's Wi-Fi over a Bluetooth connection, and how their texts' keys end. */
export const PROVISIONED: Partial<Record<string, string>> = {
  BlemeshGateway: '',
  TrackSocket: '_tracksocket',
  Lock_K481: '_lock_k481',
};

/** The other Wi-Fi devices open a hotspot. */
export const isSetUpOverBluetooth = (type: string): boolean =>
  type in PROVISIONED || isTuyaLock(type);

/** On Android, these are set up best while the app may draw over others. */
export const needsOverlay = (type: string): boolean =>
  ['Lock', 'Lock_K241', 'SwitchGateway'].includes(type);
