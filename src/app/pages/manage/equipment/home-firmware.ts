import { isSpsDevice, isTuyaLock } from '../../../service/device/type-lists';
import type { DeviceRecord } from '../../../service/model/device';
import type { FirmwareJobStatus, FirmwareVersionReport } from '../../../service/model/firmware';
import {
  type FirmwareState,
  FirmwareStatus,
  hasAny,
  readJob,
  readReport,
} from '../../../service/upgrade-ota/job-rules';

/** A gateway, smart socket or lock with all that it serves, and its job if that matters. */
export interface Thing {
  report: FirmwareVersionReport;
  job?: FirmwareJobStatus;
}

export interface Upgrade extends FirmwareState {
  /** The thing whose job brings it; none where no job can do that now. */
  serialNo?: string;
}

type Device = Pick<DeviceRecord, 'id' | 'type' | 'alive'>;

const { unknown, latest, available, waiting, updating, failed } = FirmwareStatus;

export const isUnderWay = ({ status }: FirmwareState): boolean =>
  status === waiting || status === updating;

/** The thing and its devices, as far as there is something new for them. */
export function upgradesOf(
  { report, job }: Thing,
  deviceOf: (id: string) => Device | undefined,
): [id: string, Upgrade][] {
  const { serialNo, devices, subgateway } = report;
  const isNewFor = (module: (typeof devices)[string]) =>
    !!(module.latestVersion || module.latestMcuVersion);
  const ids = new Set([serialNo, ...Object.keys(devices).filter((id) => isNewFor(devices[id]))]);

  return [...ids].flatMap((id): [string, Upgrade][] => {
    const device = deviceOf(id);
    // Those locks get theirs from their own platform.
    if (!device || isTuyaLock(device.type)) return [];
    const newer = readReport(device, report)?.newer ?? {};
    // Sub-gateways have no row but their hub's.
    if (!hasAny(newer) && !(id === serialNo && Object.values(subgateway).some(isNewFor))) return [];
    if (isSpsDevice(device.type)) return [[id, { status: available }]];

    const state = job
      ? (readJob(device, newer, job) ?? { status: waiting })
      : { status: available };
    // A device is offline for a moment while it takes its firmware.
    const isOutOfReach = device.alive === 0 && state.status === available;
    return [[id, isOutOfReach ? { status: unknown } : { ...state, serialNo }]];
  });
}

/** @param batch the devices that were seen under way */
export function summaryOf(upgrades: ReadonlyMap<string, Upgrade>, batch: ReadonlySet<string>) {
  const all = [...upgrades.values()];
  const underWay = all.filter(isUnderWay);
  const isOver = (id: string) => [latest, failed].some((it) => it === upgrades.get(id)?.status);
  const done = [...batch].filter(isOver).length;
  const total = done + underWay.length;
  const percents = underWay.reduce((sum, { progress = 0 }) => sum + progress, done * 100);
  return {
    /** What a tap on "Update" would upgrade. */
    open: all.filter(
      ({ serialNo, status }) => serialNo && (status === available || status === failed),
    ),
    isRunning: underWay.length > 0,
    done,
    total,
    percent: total && percents / total,
  };
}
