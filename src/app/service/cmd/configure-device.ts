import { getGatewayType } from '../device/type-lists';
import type { HomeService } from '../home.service';
import type { DeviceRecord } from '../model/device';
import type { CmdApiService } from './cmd-api.service';

/** Sends settings through the gateway or over Bluetooth, as the device takes them. False when they didn't leave. */
export function configureDevice(
  api: CmdApiService,
  home: Pick<HomeService, 'multiBlegatewayControl'>,
  { id, type, realType, category, gateway = '' }: Readonly<DeviceRecord>,
  payload: object,
): boolean {
  if (getGatewayType(type) !== 'ble') return api.configDevicePayload(id, realType ?? type, payload);
  const sockets = type === 'BlemeshGateway' ? id : home.multiBlegatewayControl(gateway);
  return api.configSpsDevice(id, category, payload, sockets);
}
