import { dictionary, list, record, text } from '../../../utils/shape';
import { alarmContact } from '../../model/alarm';
import { cloudScene } from '../../model/scene';
import { securityConfig } from '../../model/security';
import type { Cloud } from './cloud';

/** A manual scene has no triggers: the cloud refuses their fields. */
const conditions = (sceneType: string, validTime: unknown, logic: unknown, trigger: unknown) =>
  sceneType === 'scene' ? {} : { validTime, logic, trigger };

const scenesOf = (homeId: string) =>
  [
    'automation-management/automation-management-service',
    { homeId, sceneNeedUuid: true },
    list(cloudScene),
  ] as const;

/** Scenes, automations, the scene keys bound to them, and the security mode. */
export const automation = (cloud: Cloud) => ({
  getSceneList: (homeId: string) => cloud.get(...scenesOf(homeId)),

  /** As the phone has kept them. */
  getKeptScenes: (homeId: string) => cloud.getKept(...scenesOf(homeId)),

  /** `sceneType` is "scene" or "auto"; only an automation has the last three. */
  createScene: (
    enable: number,
    icon: string,
    homeId: string,
    sceneName: string,
    action: unknown,
    sceneType: string,
    validTime?: unknown,
    logic?: string,
    trigger?: unknown,
  ) =>
    cloud.post('automation-management/automation-management-service', {
      enable,
      icon,
      homeId,
      sceneName,
      action,
      ...conditions(sceneType, validTime, logic, trigger),
      sceneType,
    }),

  editScene: (
    enable: number,
    icon: string,
    homeId: string,
    id: string,
    sceneName: string,
    action: unknown,
    sceneType: string,
    validTime?: unknown,
    logic?: string,
    trigger?: unknown,
  ) =>
    cloud.put('automation-management/automation-management-service', {
      enable,
      icon,
      homeId,
      id,
      sceneName,
      action,
      sceneType,
      ...conditions(sceneType, validTime, logic, trigger),
    }),

  /** Saves a manual scene whose action list gained or lost the arming or disarming action. */
  editSecurityScene: (
    enable: number,
    icon: string,
    homeId: string,
    id: string,
    sceneName: string,
    action: unknown,
    sceneType: string,
    editRange: string,
  ) =>
    cloud.put('automation-management/automation-management-service', {
      enable,
      icon,
      homeId,
      id,
      sceneName,
      action,
      sceneType,
      editRange,
    }),

  deleteScene: (homeId: string, id: string) =>
    cloud.delete('automation-management/automation-management-service', { homeId, id }),

  /** 1314: the automation could not be switched on. */
  enableAuto: (enable: number, homeId: string, id: string) =>
    cloud.put('automation-management/automation-management-service/cfg', { enable, homeId, id }),

  executeScene: (autoId: string, homeId: string) =>
    cloud.post('automation-management/scene-execute-service', { homeId, autoId }),

  /** The scenes bound to the keys of a scene switch, by key number. */
  getSceneSwitchList: (homeId: string, macId: string) =>
    cloud.get(
      'automation-management/scene-button-service',
      { homeId, macId },
      dictionary(record({ autoId: text })),
    ),

  bindSceneSwitch: (homeId: string, autoId: string, macId: string, element: number) =>
    cloud.post('automation-management/scene-button-service', { homeId, autoId, macId, element }),

  unbindSceneSwitch: (homeId: string, macId: string, element: number) =>
    cloud.delete('automation-management/scene-button-service', { homeId, macId, element }),

  getSecurityAlarmAction: (homeId: string) =>
    cloud.get('automation-management/security-service', { homeId }, securityConfig),

  /** Type 1 sounds the sirens of `serialNoList`; type 2 calls the contacts, and has no list. */
  addSecurityAlarmAction: (
    homeId: string,
    type: number,
    enable: boolean,
    serialNoList?: string[],
  ) =>
    cloud.post('automation-management/security-service/action', {
      homeId,
      type,
      enable,
      serialNoList,
    }),

  /** They are added and removed as SOS contacts with an empty device id. */
  getSecurityEmergencyContact: (homeId: string) =>
    cloud.get('automation-management/security-service/phone', { homeId }, list(alarmContact)),

  addSecurityRange: (homeId: string, name: string, deviceList: string[]) =>
    cloud.post('automation-management/security-service/range', { homeId, name, deviceList }),

  editSecurityRange: (homeId: string, name: string, deviceList: string[], rangeId: number) =>
    cloud.put('automation-management/security-service/range', {
      homeId,
      name,
      deviceList,
      rangeId,
    }),

  deleteSecurityRange: (homeId: string, rangeId: number) =>
    cloud.delete('automation-management/security-service/range', { homeId, rangeId }),

  /** 1 arms the range, 0 disarms it. */
  enableSecurity: (homeId: string, enable: number, rangeId: number) =>
    cloud.post('automation-management/security-service/enable', { homeId, enable, rangeId }),

  /** Ends the alarm. */
  clearSecurity: (homeId: string) =>
    cloud.post('automation-management/security-service/clear', { homeId }),

  /** Clock times "HH:mm" in UTC, empty for the one not set. */
  addTimerSecurity: (
    homeId: string,
    oneTime: number,
    repeat: number[],
    enableTime: string,
    disableTime: string,
    rangeId: number,
    enable: number,
  ) =>
    cloud.post('automation-management/security-service/timer', {
      homeId,
      oneTime,
      repeat,
      enableTime,
      disableTime,
      rangeId,
      enable,
    }),

  editTimerSecurity: (
    homeId: string,
    timerId: string,
    oneTime: number,
    repeat: number[],
    enableTime: string,
    disableTime: string,
    rangeId: number,
    enable: number,
  ) =>
    cloud.put('automation-management/security-service/timer', {
      homeId,
      timerId,
      oneTime,
      repeat,
      enableTime,
      disableTime,
      rangeId,
      enable,
    }),

  enableTimerSecurity: (homeId: string, timerId: string, enable: number) =>
    cloud.put('automation-management/security-service/timer/cfg', { homeId, timerId, enable }),

  deleteTimerSecurity: (homeId: string, timerId: string) =>
    cloud.delete('automation-management/security-service/timer', { homeId, timerId }),
});
