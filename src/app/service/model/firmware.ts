import { dictionary, flag, optional, record, type Shaped, text } from '../../utils/shape';

/** The firmware of one module: a gateway, a device under it, a part of a lock. */
export const firmwareModule = record({
  type: optional(text),
  version: text,
  /** Empty when there is no newer one. */
  latestVersion: text,
  /** Newer version of a device's second firmware. */
  latestMcuVersion: text,
  forceUpgrade: flag,
  /** What is new, by language. */
  noticeContent: dictionary(text),
});
export type FirmwareModuleVersion = Shaped<typeof firmwareModule>;

/** QUEUED, IN_PROGRESS, SUCCEEDED, FAILED, READY or CANCELED; empty when no job is known. */
const jobStatus = text;

/** The versions of a thing and of everything that it serves. */
export const firmwareReport = record({
  serialNo: text,
  jobId: text,
  jobStatus,
  gateway: optional(firmwareModule),
  devices: dictionary(firmwareModule),
  subgateway: dictionary(firmwareModule),
  /** By module: Lock_MCU, Lock_WIFI, Lock_STREAM. */
  smartLock: dictionary(firmwareModule),
});
export type FirmwareVersionReport = Shaped<typeof firmwareReport>;

export const firmwareJob = record({
  serialNo: text,
  jobStatus,
  device: text,
  /** JSON text. */
  progress: text,
});
export type FirmwareJobStatus = Shaped<typeof firmwareJob>;
