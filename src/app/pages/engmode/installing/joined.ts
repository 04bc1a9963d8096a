import { isBatteryDevice } from '../../../service/engmode/template-devices';
import type { TemplateDevice, TemplateRoom } from '../../../service/model/template';

/** "1F·Living room" */
export const placedIn = ({ floor, name }: Pick<TemplateRoom, 'floor' | 'name'>): string =>
  [floor, name].filter(Boolean).join('·');

type Known = readonly { id: string; name?: string; type: string }[];

/** The gateway has let it in, and knows what it is. */
export const hasJoined = ({ deviceId }: TemplateDevice, known: Known): boolean =>
  known.some(({ id, type }) => id === deviceId && type !== 'UNKNOW');

/** Marked for good once it has joined. One with a battery was never scanned, and is known by its name. */
export function withMark(device: TemplateDevice, known: Known): TemplateDevice {
  const namesake = isBatteryDevice(device) && known.find(({ name }) => name === device.name);
  if (hasJoined(device, known)) return { ...device, uploaded: true };
  return namesake ? { ...device, deviceId: namesake.id, uploaded: true } : device;
}
