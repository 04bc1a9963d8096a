import { getDeviceIcon } from '../device/icons';
import type { DeviceTypeSummary, TemplateDevice } from '../model/template';

export const isCombinedThermostat = (type: string | undefined): boolean =>
  type === 'ThermostatMulti' || type === 'ThermostatDual';

/** Each with an icon; a combined thermostat stands once for each of its functions, under one id. */
export const withThermostatParts = (devices: readonly TemplateDevice[]): TemplateDevice[] =>
  devices.flatMap((device) =>
    isCombinedThermostat(device.type)
      ? device.iconDevice.map((part) => ({ ...device, ...part }))
      : { ...device, icon: getDeviceIcon(device) },
  );

/** The kinds among the devices, in the order of their first one. */
export function uniqueElements(devices: readonly TemplateDevice[]): DeviceTypeSummary[] {
  const kinds = new Map<string, DeviceTypeSummary>();
  for (const { realType, iconType, typeName } of devices) {
    const kind = kinds.get(realType) ?? { number: 0, realType, iconType, typeName };
    kinds.set(realType, { ...kind, number: kind.number + 1 });
  }
  return [...kinds.values()];
}

/** Of equal entries the first stays. */
export const uniqueElementsBy = <T>(list: readonly T[], isSame: (a: T, b: T) => boolean): T[] =>
  list.filter((entry, place) => list.findIndex((other) => isSame(other, entry)) === place);

export const isBatteryDevice = (device?: Pick<TemplateDevice, 'type' | 'typeName'>): boolean =>
  device?.type === 'SceneController' || /电池|Battery/.test(device?.typeName ?? '');

/** Switches and motors of curtains, and whatever else is named after them. */
export const isCurtainKind = ({ type }: TemplateDevice): boolean => type.includes('Curtain');

/** A battery device has no code to scan. */
export const scanCodeCompleted = (devices: readonly TemplateDevice[]): boolean =>
  devices.every((device) => device.deviceId || isBatteryDevice(device));

/** The gateway that leads an installation, once it is bound. */
export const masterOf = (gateways: readonly TemplateDevice[]): TemplateDevice | undefined =>
  gateways.find(({ isMaster, serialNo }) => isMaster === 1 && serialNo);
