import { gatewayVersion } from '../device/capabilities';
import { type DeviceGroup, typesOfGroup } from '../device/device-types';

/** The most that a home can hold. The timers count among the automations. */
export const sceneMaxNumber = 50;
export const autoMaxNumber = 80;
export const linkageMaxNumber = 50;
export const lightGroupMaxNumber = 50;

const LINKAGE_VERSION = 1005005;

/** @param gateways the home's panels and wired gateways, all of which can */
export const supportLinkage = (gateways: readonly unknown[], mainVersion?: string): boolean =>
  gateways.length > 0 || gatewayVersion(mainVersion) >= LINKAGE_VERSION;

/** The types that can take the place of a device of this kind. */
export const getFilterDevicesByType = (kind: DeviceGroup | ''): string[] =>
  kind ? [...typesOfGroup(kind), ...(kind === 'sensor' ? typesOfGroup('lock') : [])] : [];
