import { formatDate } from '@angular/common';
import type { DeviceType } from '../device/device-types';

const HEADLINES: Partial<Record<DeviceType, string>> = {
  PIRSensor: 'action_title',
  HumanPresenceSensor: 'action_title',
  InfraredCurtainDetector: 'action_title',
  DoorSensor: 'door_alarm_1',
  SosSensor: 'sos_alarm_1',
  WaterDetector: 'water_alarm_1',
  SmokeDetector: 'smoke_alarm_1',
  CombustibleGasDetector: 'gas_alarm_1',
  AudibleAndVisualAlarm: 'audible_alarm_1',
};

/** What has happened, by the type of the device that tells it: a key of the texts. */
export function alarmHeadline(type?: string): string | undefined {
  const text = HEADLINES[type as DeviceType];
  return text && `pir_sensor.${text}`;
}

/** "1F·Kitchen"; empty for a device in no room. */
export const placeText = ({ floorName, roomName }: { floorName: string; roomName: string }) =>
  [floorName, roomName].filter(Boolean).join('·');

/** When something was last known; empty when nobody can say. */
export const timeText = (at?: number): string => (at ? formatDate(at, 'yyyy/M/d HH:mm', 'en') : '');
