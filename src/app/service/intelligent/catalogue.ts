import { gatewayVersion } from '../device/capabilities';
import { type DeviceGroup, typesOfGroup } from '../device/device-types';
import type { EditingScene } from '../model/scene';
import { isDeviceTimer } from './editing-form';

/** The most that a home can hold. The timers count among the automations. */
export const sceneMaxNumber = 50;
export const autoMaxNumber = 80;
export const linkageMaxNumber = 50;
export const lightGroupMaxNumber = 50;
export const timerMaxNumber = 50;

/** The error that says why the home can't have another timer of a device, if it can't. */
export function timerLimit(automations: readonly EditingScene[]): string | undefined {
  if (automations.filter(isDeviceTimer).length >= timerMaxNumber) return 'timer_max_num';
  return automations.length >= autoMaxNumber ? 'automation_max_num' : undefined;
}

const LINKAGE_VERSION = 1005005;

/** @param gateways the home's panels and wired gateways, all of which can */
export const supportLinkage = (gateways: readonly unknown[], mainVersion?: string): boolean =>
  gateways.length > 0 || gatewayVersion(mainVersion) >= LINKAGE_VERSION;

/** The types that can take the place of a device of this kind. */
export const getFilterDevicesByType = (kind: DeviceGroup | ''): string[] =>
  kind ? [...typesOfGroup(kind), ...(kind === 'sensor' ? typesOfGroup('lock') : [])] : [];
