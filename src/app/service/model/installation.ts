import { list, number, optional, record, type Shape, type Shaped, text } from '../../utils/shape';
import type { DeviceRecord } from './device';

// What the cloud tells of a template on its way into a new home.

/** An installation that was left before its end. */
export const templateSetup = record({
  setupId: text,
  templateName: text,
  homeName: text,
  /** JSON text of the template's content. */
  templateContent: text,
  /** The step reached: "home", "gateway", "device", "scene" or "automation". */
  process: text,
  progressGateway: optional(text),
});
export type TemplateSetup = Shaped<typeof templateSetup>;

/** Binds a gateway of the template: a touch panel by its code, a switch gateway by its numbers. */
export type GatewayBinding = { setupId: string; gatewayId: string; isMaster: number } & (
  { qrCode: string } | { serialNo: string; randomNo: string }
);

export const setupGatewayState = record({
  /** Its id in the template. */
  gatewayId: text,
  /** 1 once a real gateway is bound. */
  status: number,
  isMaster: number,
  serialNo: text,
  homeId: text,
  modelId: optional(text),
});
export type SetupGatewayState = Shaped<typeof setupGatewayState>;

/** In its lists `deviceId` is the id in the template, `serialNo` and `id` that in the home. */
export const batchInstallProgress = record({
  /** Joined, but matched to no device of the template. */
  confirm: list(
    record({
      id: text,
      type: text,
      modelId: optional(text),
      payload: optional(record({})),
    }) as Shape<DeviceRecord>,
  ),
  finish: list(
    record({
      deviceId: text,
      serialNo: text,
      type: text,
      modelId: optional(text),
      name: text,
      icon: text,
      gatewayId: optional(text),
    }),
  ),
  /** Not joined yet. */
  uninstall: list(record({ deviceId: text })),
  gateways: list(record({ id: text, alive: number })),
});
export type BatchInstallProgress = Shaped<typeof batchInstallProgress>;

/** Gives a joined device its place in the template. */
export interface DeviceBinding {
  setupId: string;
  /** The serial number of the gateway that it has joined. */
  progressGateway: string;
  deviceId: string;
  serialNo: string;
}

const scheduled = list(
  record({
    id: text,
    /** 1 created, 2 failed, 3 being created; else not started. */
    status: number,
    failReason: optional(text),
    /** Its id in the home. */
    sceneId: optional(text),
  }),
);
export const distributionSchedule = record({ sceneList: scheduled, automationList: scheduled });
export type DistributionSchedule = Shaped<typeof distributionSchedule>;

/** The settings of a gateway, or the keys of a scene panel, which the cloud sends to it. */
export const specialConfigItem = record({
  deviceId: text,
  type: text,
  name: text,
  /** 1 done, 2 failed; else pending. */
  status: number,
});
export type SpecialConfigItem = Shaped<typeof specialConfigItem>;
