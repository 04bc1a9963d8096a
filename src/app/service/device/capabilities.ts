import { versionNumber } from '../../utils/version';
import type { DeviceRecord } from '../model/device';
import { getDeviceType } from './type-lists';

export const SUPPROT_SCENE_BIND_GATEWAY_VERSION = 1005006;
export const SUPPROT_SCENE_BIND_AUX_VERSION = 10203;
export const SUPPROT_GATEWAY_REPLACE_GATEWAY_VERSION = 1007000;
export const SUPPROT_GATEWAY_REPLACE_COO_VERSION = 41104;

/** The most keys of auxiliary switches for one channel or scene, or of motor switches for one motor. */
export const SUPPROT_DEVICE_BIND_AUX_NUM = 5;
/** The most curtain motors for one key. */
export const SUPPROT_CUTAINSWITCH_BIND_MOTOR_NUM = 3;
/** The most light groups for one switch channel. */
export const SUPPROT_LIGHTGROUP_BIND_NUM = 1;

/** Of a gateway: "1.5.6-rc2" as 1005006; NaN, which is never enough, for anything but three numbers. */
export const gatewayVersion = (version: string | undefined): number =>
  versionNumber((version ?? '').split('-')[0]);

/** Whether the keys of an auxiliary switch can run scenes. */
export function supportSceneBind(device: DeviceRecord, version: string | undefined): boolean {
  const firmware = typeof device.version === 'object' ? device.version?.DateCode : undefined;
  return (
    getDeviceType(device) === 'auxiliary' &&
    gatewayVersion(version) >= SUPPROT_SCENE_BIND_GATEWAY_VERSION &&
    parseInt(firmware ?? '', 10) >= SUPPROT_SCENE_BIND_AUX_VERSION
  );
}

/** Whether a gateway can hand its home over to a new one. The coordinator is its Zigbee module. */
export function supportGateWayReplace(
  version: string | undefined,
  coordinatorVersion: string | number | undefined,
): boolean {
  return (
    gatewayVersion(version) >= SUPPROT_GATEWAY_REPLACE_GATEWAY_VERSION &&
    parseInt(String(coordinatorVersion), 10) >= SUPPROT_GATEWAY_REPLACE_COO_VERSION
  );
}

/** A way in which a curtain motor follows its wall switch: text keys, and a mark for the chosen one. */
export interface SwitchModeChoice {
  title: string;
  content: string;
  selected?: boolean;
}

// The motor knows the modes by their place, from 1. Screens mark entries, so each call makes new ones.
const choices = (...modes: string[]): SwitchModeChoice[] =>
  modes.map((mode) => ({
    title: `device.swith_mode_${mode}_title`,
    content: `device.swith_mode_${mode}_content`,
  }));

/** For low-voltage wall switches. */
export const getCurtainMotorLowSelections = () =>
  choices('rebound', 'not_rebound', '3_swith', 'single');

/** For high-voltage wall switches. */
export const getCurtainMotorHighSelections = () => choices('rebound', 'not_rebound', 'hotel');

/** Of detectors, and of a track socket's sense for a waving hand. */
export const SENSITIVITY_LEVELS = [
  { value: 1, label: 'device_setting.low' },
  { value: 2, label: 'device_setting.high' },
] as const;
