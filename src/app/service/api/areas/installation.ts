import { list } from '../../../utils/shape';
import {
  type DeviceBinding,
  type GatewayBinding,
  batchInstallProgress,
  distributionSchedule,
  setupGatewayState,
  specialConfigItem,
} from '../../model/installation';
import type { Cloud } from './cloud';

const SETUP = 'app-management/template-setup-service';

/** The steps by which a house template gets into a new home. */
export const installation = (cloud: Cloud) => ({
  /** 1406: the gateway holds devices already. */
  installGateway: (binding: GatewayBinding) => cloud.post(`${SETUP}/gateway`, binding),

  getGatewaysProcess: (query: { setupId: string }) =>
    cloud.get(`${SETUP}/gateway`, query, list(setupGatewayState)),

  /** Of one gateway, by its serial number, or of all. */
  getBatchInstallProgress: (query: { setupId: string; progressGateway?: string }) =>
    cloud.get(`${SETUP}/device`, query, batchInstallProgress),

  bindUnConfirmDevice: (binding: DeviceBinding) => cloud.post(`${SETUP}/device`, binding),

  createTplScene: (setupId: string, scene: { id: string }, type: string) =>
    cloud.post(`${SETUP}/automation/scene/create`, {
      setupId,
      type,
      [type === 'scene' ? 'sceneId' : 'automationId']: scene.id,
      automationCreateParams: structuredClone(scene),
    }),

  checkTplSchedule: (setupId: string) =>
    cloud.get(`${SETUP}/automation/scene/schedule`, { setupId }, distributionSchedule),

  checkTplSpecialSchedule: (setupId: string) =>
    cloud.get(`${SETUP}/special`, { setupId }, list(specialConfigItem)),

  /** 590: the gateway can't be reached. */
  setupTplSpecialSchedule: (setupId: string, deviceId: string) =>
    cloud.post(`${SETUP}/special`, { setupId, deviceId }),

  /** A read by its verb, so it may be answered with a kept reply: ask `isFresh`. */
  finishInstalledTpl: (setupId: string) => cloud.get(`${SETUP}/home/finish`, { setupId }),
});
