import { isEqual } from '../../utils/is-equal';
import { parseJson } from '../../utils/parse-json';
import { anything, dictionary, isRecord, number, optional, record } from '../../utils/shape';
import { isPanelGateway, isSingleDevice, isSmartSocket, isWifiDevice } from '../device/type-lists';
import type { DeviceRecord } from '../model/device';
import type {
  FirmwareJobStatus,
  FirmwareModuleVersion,
  FirmwareVersionReport,
} from '../model/firmware';

// What the cloud's version reports and jobs mean for one device.

export const FirmwareStatus = {
  unknown: 0,
  latest: 1,
  available: 2,
  waiting: 3,
  updating: 4,
  failed: 5,
} as const;
export type FirmwareStatus = (typeof FirmwareStatus)[keyof typeof FirmwareStatus];

/** The text of each status, by its number. */
export const FIRMWARE_WORDS: readonly string[] = [
  '',
  'manage.latest',
  'manage.update_able',
  'manage.wait_update',
  'manage.equip_updating',
  'manage.update_failed',
];

export interface FirmwareState {
  status: FirmwareStatus;
  /** In percent, where the device tells it while it is updating. */
  progress?: number;
}

export interface Versions {
  /** Of the main or Wi-Fi module. */
  deviceVersion?: string;
  /** Of the Zigbee module, or of the device's own controller. */
  cooVersion?: string;
  /** Of a video lock's camera. */
  streamVersion?: string;
}

/** Both name only the modules that the report tells of. */
export interface Offer {
  installed: Versions;
  newer: Versions;
}

type Device = Pick<DeviceRecord, 'id' | 'type'>;

const { latest, waiting, updating, failed } = FirmwareStatus;
/** A gateway's own Zigbee module, among its devices. */
const OWN_RADIO = '0000000000000000';

export const isRunning = (jobStatus: string): boolean =>
  jobStatus === 'QUEUED' || jobStatus === 'IN_PROGRESS';

export const hasAny = (versions: Versions): boolean => Object.keys(versions).length > 0;

export function kindOf({ type }: Device): 'wifi' | 'twoModules' | 'lock' | 'wired' | 'zigbee' {
  if (isSmartSocket(type) || isSingleDevice(type)) return 'wifi';
  if (isPanelGateway(type) || type === 'Gateway_COO') return 'twoModules';
  if (isWifiDevice(type)) return 'lock';
  return type === 'HalvoGateway_KQ4' ? 'wired' : 'zigbee';
}

/** The thing whose report and job are the device's. */
export function jobSerialOf(device: Device & { gatewayId?: string }, mainGateway: string): string {
  const isBound = ['zigbee', 'wired'].includes(kindOf(device));
  return isBound ? device.gatewayId || mainGateway : device.id;
}

/** What a job for this device alone is told to upgrade. */
export function targetOf(device: Device, { deviceVersion, cooVersion }: Versions): string {
  if (kindOf(device) === 'twoModules') return 'gateway';
  if (kindOf(device) !== 'lock') return device.id;
  if (deviceVersion) return cooVersion ? 'all' : 'Lock_WIFI';
  return cooVersion ? 'Lock_MCU' : '';
}

/** Nothing when the report doesn't tell of the device. */
export function readReport(device: Device, report: FirmwareVersionReport): Offer | undefined {
  const { gateway, devices, smartLock } = report;
  switch (kindOf(device)) {
    case 'lock': {
      if (!Object.keys(smartLock).length && device.type !== 'Lock_K481') return undefined;
      const [wifi, mcu, stream] = ['Lock_WIFI', 'Lock_MCU', 'Lock_STREAM'].map((name) => {
        const { version, latestVersion } = smartLock[name] ?? {};
        return latestVersion === version ? '' : latestVersion;
      });
      return { installed: {}, newer: versions(wifi, mcu, stream) };
    }
    case 'zigbee': {
      const { version, latestVersion, latestMcuVersion } = devices[device.id] ?? {};
      if (!version) return undefined;
      return { installed: versions(version), newer: versions(latestVersion, latestMcuVersion) };
    }
    default: {
      if (!gateway) return undefined;
      const modules = kindOf(device) === 'twoModules' ? Object.values(devices) : [];
      const radio = modules.find(({ type }) => type === 'Gateway_COO');
      return {
        installed: versions(gateway.version, radio?.version),
        newer: versions(gateway.latestVersion, radio?.latestVersion),
      };
    }
  }
}

/**
 * How the device stands in its thing's job: "available" when that is no job of this device, and nothing
 * when the reply changes nothing.
 * @param justStarted the status that the cloud gave at the start, while its replies may still be of an earlier job
 */
export function readJob(
  device: Device,
  newer: Versions,
  job: FirmwareJobStatus,
  justStarted?: string | null,
): FirmwareState | undefined {
  const kind = kindOf(device);
  const isBound = kind === 'zigbee' || kind === 'wired';
  const targets = ['all', device.id, ...(isBound ? [] : ['', 'gateway', 'Lock_MCU', 'Lock_WIFI'])];
  if (!targets.includes(job.device) || !(isBound || (job.serialNo && job.jobStatus))) {
    return { status: FirmwareStatus.available };
  }
  const jobStatus = (isBound && justStarted) || job.jobStatus;
  if (jobStatus !== 'IN_PROGRESS') return restingState(jobStatus);

  const tellsNoProgress =
    kind === 'wifi' || (kind === 'lock' && !(device.type === 'Lock_K481' && newer.cooVersion));
  if (tellsNoProgress) return { status: updating };
  const modules = modulesIn(job.progress);
  if (!modules) return undefined;
  const told = jobProgress(modules);
  if (kind === 'lock') return videoLockState(newer, told.devices[device.id]);
  if (isBound) return zigbeeState(newer, told.devices[device.id]);
  return gatewayState(newer, told.gateway, told.devices[OWN_RADIO]);
}

/** Of a job that isn't running; nothing for a word that the app doesn't know. */
function restingState(jobStatus: string): FirmwareState | undefined {
  if (jobStatus === 'SUCCEEDED') return { status: latest };
  if (jobStatus === 'FAILED') return { status: failed };
  if (jobStatus === 'CANCELED') return { status: FirmwareStatus.available };
  return jobStatus === 'QUEUED' || jobStatus === 'READY' ? { status: waiting } : undefined;
}

// The hub and its sub-gateways, on their own pages.

export function gatewayVersions({
  ver,
  version,
}: Pick<DeviceRecord, 'ver' | 'version'> = {}): Versions {
  return typeof version === 'string' ? versions(ver ?? version) : versions(ver, version?.DateCode);
}

/** Nothing is newer when both modules are offered what they have. */
export function readHubReport(report: FirmwareVersionReport): Offer | undefined {
  const offer = readReport({ id: report.serialNo, type: 'Gateway_COO' }, report);
  return offer && isEqual(offer.installed, offer.newer) ? { ...offer, newer: {} } : offer;
}

/** Its radio stands among the hub's devices, unless its own entry offers something. */
export function readSubGatewayReport(report: FirmwareVersionReport, id: string): Offer {
  const own: FirmwareModuleVersion | undefined = report.subgateway[id];
  const radio: FirmwareModuleVersion | undefined = own?.latestVersion ? own : report.devices[id];
  return {
    installed: versions(own?.version, radio?.version),
    newer: versions(own?.latestVersion, radio?.latestVersion),
  };
}

/** Here a progress of 0 says nothing, but "0" does. */
const toldModule = record({ progress: anything, status: number });
const toldModules = record({
  gateway: optional(toldModule),
  subgateway: dictionary(toldModule),
  devices: dictionary(toldModule),
});

/**
 * Nothing when the reply changes nothing, as that of another device's job does.
 * @param target "gateway", or the id of a sub-gateway
 */
export function readGatewayJob(job: FirmwareJobStatus, target: string): FirmwareState | undefined {
  if (!['', 'all', target].includes(job.device)) return undefined;
  if (job.jobStatus !== 'IN_PROGRESS') return restingState(job.jobStatus);
  const { gateway, subgateway, devices } = toldModules(modulesIn(job.progress));
  const [wifi, radio] =
    target === 'gateway' ? [gateway, devices[OWN_RADIO]] : [subgateway[target], devices[target]];
  const percents = [wifi?.status !== 3 && wifi?.progress, radio?.progress].filter(Boolean);
  const state = percents.length ? at(...percents.map(number)) : undefined;
  if (state?.progress === 100) return { status: latest };
  return wifi?.status === 2 || radio?.status === 2 ? { status: failed } : state;
}

const moduleProgress = record({ progress: number, mcuProgress: number, status: number });
const jobProgress = record({
  gateway: optional(moduleProgress),
  devices: dictionary(moduleProgress),
});
type ModuleProgress = ReturnType<typeof moduleProgress>;

/** JSON text within JSON text; only the video lock sends the inner one as it is. */
function modulesIn(text: string): object | false {
  const outer = parseJson(text);
  const inner = isRecord(outer) && outer['progress'];
  return isRecord(inner) ? inner : parseJson(inner);
}

/** Its modules take their turns, Wi-Fi, controller, camera, and only the controller tells how far it is. */
function videoLockState(newer: Versions, lock?: ModuleProgress): FirmwareState {
  if (!lock) return at(0);
  const others = [...(newer.deviceVersion ? [100] : []), ...(newer.streamVersion ? [0] : [])];
  return at(lock.mcuProgress, ...others);
}

function gatewayState(
  newer: Versions,
  wifi?: ModuleProgress,
  radio?: ModuleProgress,
): FirmwareState {
  if (!wifi && !radio) return { status: waiting };
  const [ofWifi, ofRadio] = [wifi?.progress ?? 0, radio?.progress ?? 0];
  if (!newer.deviceVersion) return at(ofRadio);
  return newer.cooVersion ? at(ofWifi, ofRadio) : at(ofWifi);
}

function zigbeeState({ deviceVersion, cooVersion }: Versions, own?: ModuleProgress): FirmwareState {
  if (!own) return { status: waiting };
  const { status, progress, mcuProgress } = own;
  if (status === 2) return { status: failed };
  // With 4 the controller is done; the radio may still be to come.
  if (status === 3 || (status === 4 && cooVersion && !deviceVersion)) return { status: latest };
  if (!deviceVersion) return at(mcuProgress);
  return cooVersion || mcuProgress === 100 ? at(progress, mcuProgress) : at(progress);
}

/** Updating: as far as the one module has come, or as several have on average. */
function at(...percents: number[]): FirmwareState {
  const mean = percents.reduce((sum, each) => sum + each) / percents.length;
  return { status: updating, progress: percents.length > 1 ? Math.round(mean) : Math.floor(mean) };
}

function versions(deviceVersion?: string, cooVersion?: string, streamVersion?: string): Versions {
  const all = Object.entries({ deviceVersion, cooVersion, streamVersion });
  return Object.fromEntries(all.filter(([, version]) => version));
}
