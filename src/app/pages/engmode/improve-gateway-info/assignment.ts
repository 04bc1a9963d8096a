import { isGateway } from '../../../service/device/type-lists';
import type { TemplateDevice } from '../../../service/model/template';
import { storedItems } from '../../../service/touch-panel/screen';
import {
  DEVICES_PER_GATEWAY,
  type Room,
  changeDevices,
  devicesOf,
  gatewaysOf,
} from '../wizard/rooms';

/** A gateway is offered its own devices, and those that have none. */
export const isOffered = ({ type, gatewayId }: TemplateDevice, gateway: string): boolean =>
  !isGateway(type) && (!gatewayId || gatewayId === gateway);

export const assigned = (
  rooms: readonly Room[],
  gateway: string,
  chosen: ReadonlySet<string>,
): Room[] =>
  changeDevices(rooms, (device) => {
    if (chosen.has(device.id)) return { ...device, gatewayId: gateway };
    return device.gatewayId === gateway ? { ...device, gatewayId: '' } : device;
  });

/** Any gateway may become the main one, and then takes all devices that have none. */
export function isOverloaded(rooms: readonly Room[]): boolean {
  const free = devicesOf(rooms).filter(({ type, gatewayId }) => !isGateway(type) && !gatewayId);
  const fullest = Math.max(0, ...gatewaysOf(rooms).map(({ devices = [] }) => devices.length));
  return fullest + free.length > DEVICES_PER_GATEWAY;
}

/**
 * Without the readings of devices that have left the template.
 * @param chosen what has just been chosen for one of the panels
 */
export function withReadings(
  rooms: readonly Room[],
  chosen?: { id: string; mainParams: string },
): Room[] {
  const ids = new Set(devicesOf(rooms).map(({ id }) => id));
  return changeDevices(rooms, (device) => {
    if (!isGateway(device.type)) return device;
    const { mainParams, ...payload } = device.payload ?? {};
    const readings = storedItems(device.id === chosen?.id ? chosen.mainParams : mainParams);
    const kept = readings.filter(({ id }) => ids.has(String(id)));
    return {
      ...device,
      payload: kept.length ? { ...payload, mainParams: JSON.stringify(kept) } : payload,
    };
  });
}
