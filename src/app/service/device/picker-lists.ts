import { type AnyType, type DeviceType, hasTrait, roadTo, typesOfSeries } from './device-types';
import { getDeviceModelIdByType } from './type-derivation';

// What the pickers offer of each series while a device is added, in the order in which they show it.

export const VeltaProDeviceType = typesOfSeries('veltaPro');

/** The same series as house templates offer it: what a gateway lets in by its model. */
export const VeltaProDeviceNoBleType: readonly DeviceType[] = [
  'SwitchGateway',
  ...VeltaProDeviceType.filter(
    (type) => roadTo(type) === 'gateway' && getDeviceModelIdByType(type),
  ),
];

export const VeltaProSensorType = typesOfSeries('sensors');
export const WiredHADeviceType = typesOfSeries('wired');

/** What the user picks while adding a device: two types come in a mains and a battery form. */
export type DeviceTypeChoice =
  | DeviceType
  | 'PIRSensorElectrify'
  | 'PIRSensorBattery'
  | 'IRControlElectrify'
  | 'IRControlBattery';

/** The classic series. */
export const DeviceSelectType = typesOfSeries('classic').flatMap((type) =>
  hasTrait(type, 'twoForms') ? [`${type}Battery`, `${type}Electrify`] : [type],
) as readonly DeviceTypeChoice[];

/** Products of no series; the picker puts `Lock` before them. */
export const SingleProductType = typesOfSeries('single');
export const SmartLockType = typesOfSeries('locks');

export const isWiredHADevices = (type: AnyType) => WiredHADeviceType.some((one) => one === type);
export const isVeltaDevice = (type: AnyType) => VeltaProDeviceType.some((one) => one === type);
