import { hasChannels } from '../../../service/intelligent/device-states';
import type { TemplateDevice } from '../../../service/model/template';
import { type NameFault, nameFault } from '../wizard/name-faults';
import type { Room } from '../wizard/rooms';

export const channelKey = ({ id }: TemplateDevice, place: number): string => `${id}/${place}`;

/** What is wrong with the room's names, by `channelKey`. Other rooms may use the same names. */
export function channelFaults({ devices }: Room): Record<string, NameFault | undefined> {
  const keys = devices.flatMap((device) =>
    device.iconDevice.map((_, place) => channelKey(device, place)),
  );
  const names = devices.flatMap(({ iconDevice }) => iconDevice.map(({ name }) => name));
  return Object.fromEntries(keys.map((key, place) => [key, nameFault(names, place)]));
}

/** Its names are the installer's from now on. Switches, curtains and sockets keep a name apart from their channels'. */
export function withNames(device: TemplateDevice, iconDevice = device.iconDevice): TemplateDevice {
  const name = hasChannels({ type: device.type })
    ? device.name
    : (iconDevice[0]?.name ?? device.name);
  return { ...device, name, iconDevice, icon: JSON.stringify(iconDevice), edited: true };
}
