import type { DeviceRecord } from '../model/device';
import { hasTrait } from './device-types';
import { FIVE_PIN_SOCKET, SCENE_CONTROLLER } from './type-derivation';
import { getDeviceType } from './type-lists';

/** The icons that the picker offers, in its order. */
export const DeviceIcons = [
  'chandelier',
  'reading-lamp',
  'european-chandelier',
  'ceiling-lamp',
  'desk-lamp',
  'wall-lamp',
  'mirror-light',
  'spotlight',
  'spotlights',
  'bedside-lamp',
  'series-lamp',
  'strip-lights',
  'ventilatorr',
  'AirCondition-device',
  'ac-flr',
  'ac-flr-rnd',
  'ac-prtb',
  'tv',
  'FreshAir-device',
  'FloorHeating',
  'air-purifier',
  'fan',
  'smart-tv-box',
  'IRControl',
  'SceneController',
  'Switch_1gang',
  'Switch_2gang',
  'Switch_3gang',
  'SceneSwitch_2gang',
  'Socket_1gang',
  'Socket_USB',
  'Socket_2gang',
  'PIRSensor',
  'DoorSensor',
  'curtain',
  'TrackSocket',
  'VeltaSwitch_1gang',
  'VeltaSwitch_2gang',
  'VeltaSwitch_3gang',
  'VeltaCurtain_1gang',
  'VeltaCurtain_2gang',
  'VeltaSceneSwitch_2gang',
  'AirQualitySensor',
  'SosSensor',
  'AudibleAndVisualAlarm',
  'WaterDetector',
  'SmokeDetector',
  'CombustibleGasDetector',
  'HumanPresenceSensor',
] as const;

export const canDeviceChangeIcon = (type: string) => !hasTrait(type, 'fixedIcon');

const hasIcon = (icon: string | undefined) => !!icon && icon !== 'UNKNOW';

type Pictured = Pick<DeviceRecord, 'type' | 'modelId' | 'icon'>;

/** The device's own icon, or the one that its type starts with. */
export function getDeviceIcon({ type, modelId, icon }: Pictured): string {
  if (icon && hasIcon(icon)) return icon;
  if (type === 'AirCondition' || type === 'FreshAir') return `${type}-device`;
  if (type === 'SceneSwitch_6gang' && modelId === SCENE_CONTROLLER) return 'SceneController';
  return type;
}

/** Gives the record an icon if it has none, and returns the same record. */
export function setDeviceIcon<T extends Pictured>(device: T): T {
  device.icon = getDeviceIcon(device);
  return device;
}

/** The icon of a channel (from 1) whose device holds no list of them. */
export function getDeviceDefaultIcon(device: Pictured, channel: number | string): string {
  switch (getDeviceType(device)) {
    case 'socket':
      if (device.type.endsWith('_1gang')) {
        return device.modelId === FIVE_PIN_SOCKET ? 'Socket_2gang' : device.type;
      }
      return Number(channel) === 1 ? 'Socket_2gang' : 'Socket_USB';
    case 'curtain':
      return 'curtain';
    case 'light':
      return device.icon ?? '';
    default:
      return device.type;
  }
}
