import { isSpsDevice, isWifiDevice, isZigbeeDevice } from '../device/type-lists';
import type { HomeService } from '../home.service';
import type { DeviceRecord } from '../model/device';
import type { CmdApiService } from './cmd-api.service';

/**
 * Has a device switch or move, through the gateway or over Bluetooth. False when the command didn't leave.
 * @param toldType the type that the gateway is told, where it isn't the record's
 */
export function controlDevice(
  api: CmdApiService,
  home: Pick<HomeService, 'multiBlegatewayControl'>,
  { id, type, category, gateway = '' }: Readonly<DeviceRecord>,
  payload: object,
  toldType = type,
): boolean {
  if (isZigbeeDevice(type) || isWifiDevice(type)) {
    return api.controlDevicePayload(id, toldType, payload);
  }
  if (!isSpsDevice(type)) return api.controlSPSPayload(id, type, payload);
  return api.controlSpsDevice(id, category, payload, home.multiBlegatewayControl(gateway));
}
