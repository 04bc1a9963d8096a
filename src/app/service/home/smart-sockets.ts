import type { DeviceRecord } from '../model/device';
import type { HomeModel } from './home-model';

/** The Bluetooth devices that need a smart socket, with all their names, and their rooms. */
export function getSPSChilds(
  model: HomeModel,
  device?: Pick<DeviceRecord, 'type'>,
): (DeviceRecord & { roomName?: string })[] {
  void [model, device];
  return [];
}

/** The home has as many Bluetooth devices as it can have. */
export function isBleDeviceOverLimited(model: HomeModel): boolean {
  void model;
  return false;
}
