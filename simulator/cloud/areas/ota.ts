import { createHash, randomBytes } from 'node:crypto';
import type { DeviceRecord, ThingEntry } from '../../home/records.ts';
import type { SimHome } from '../../home/sim-home.ts';
import type { Call, Routes } from '../call.ts';
import { kept } from '../kept.ts';
import { Refusal } from '../refusal.ts';

/** A firmware that the cloud hands out. */
export interface Firmware {
  version: string;
  forceUpgrade: boolean;
  /** By language; lines end with "\n". */
  noticeContent: Record<string, string>;
}

/** Newest firmware of each home by type of device or module. Types that are missing are up to date. */
export const newestFirmware = kept((): Record<string, Firmware> => ({
  Gateway_COO: firmware('41108', 'Faster answers from sleeping sensors'),
  WaterDetector: firmware('10206', 'Longer battery life'),
  Lock_MCU: firmware('2.4.1', 'Quicker fingerprint reading'),
  BlemeshGateway: firmware('1.3.0', 'Steadier Bluetooth connections'),
}));

/** One part of a thing that has a firmware of its own. */
interface Module {
  group: 'gateway' | 'devices' | 'subgateway' | 'smartLock';
  id: string;
  type: string;
  version: string;
  install(version: string): void;
}

interface Job {
  serialNo: string;
  jobId: string;
  /** What it upgrades: "gateway", "all", a device id, "Lock_MCU", "Lock_WIFI", or nothing: all. */
  device: string;
  started: number;
  cancelled: boolean;
}

const jobs = kept(() => new Map<string, Job>());

const QUEUED_FOR = 2_000;
const RUNS_FOR = 20_000;

const BULK = 'ota-management/bulk-job-service';
const JOB = 'ota-management/job-service';

export const otaRoutes: Routes = {
  'GET ota-management/device-version-service': (call) => versionReport(call, call.text('serialNo')),

  [`GET ${BULK}`]: (call) =>
    Object.keys(call.household.home.things).map((serialNo) => versionReport(call, serialNo)),

  [`POST ${BULK}`]: (call) => {
    for (const { serialNo, jobId } of call.list<{ serialNo: string; jobId: string }>('jobs')) {
      startJob(call, { serialNo, jobId, device: 'all' });
    }
  },

  [`DELETE ${BULK}`]: (call) => {
    for (const job of jobs(call.household).values()) job.cancelled = true;
  },

  [`POST ${JOB}`]: (call) => {
    const job = { serialNo: call.text('serialNo'), jobId: call.text('jobId') };
    return {
      jobStatus: statusOf(startJob(call, { ...job, device: call.text('device') || 'all' })),
    };
  },

  [`GET ${JOB}`]: (call) => {
    const job = jobs(call.household).get(call.text('serialNo'));
    if (!job) return {};
    const { serialNo, device } = job;
    return { serialNo, device, jobStatus: statusOf(job), progress: progressText(call, job) };
  },

  [`DELETE ${JOB}`]: (call) => {
    const job = jobs(call.household).get(call.text('serialNo'));
    if (job) job.cancelled = true;
  },

  'GET ota-management/ble-device/bin': (call) => {
    const newest = newestFirmware(call.household)[call.text('deviceType')];
    if (!newest) return {};
    const file = `${call.text('deviceType')}-${newest.version}.bin`;
    return { newVersion: newest.version, url: `${call.origin}/downloads/${file}` };
  },

  'POST ota-management/ble-device/bin': (call) =>
    call.household.home.change(call.text('mac'), { version: call.text('version') }),

  'GET ota-management/ble-device/random': () => ({ random: randomBytes(16).toString('hex') }),

  // Only the maker can tell whether a device's answer is right; here every whole one is.
  'POST ota-management/ble-device/chipher': (call) => ({
    result: /^([0-9a-f]{32})+$/.test(call.text('chipher')),
    bleKey: createHash('md5').update(call.text('mac')).digest('hex'),
  }),
};

function firmware(version: string, notice: string): Firmware {
  return { version, forceUpgrade: false, noticeContent: { en: notice } };
}

function startJob(call: Call, asked: Pick<Job, 'serialNo' | 'jobId' | 'device'>): Job {
  const { household } = call;
  const { home } = household;
  if (!home.things[asked.serialNo]) throw new Refusal(400);
  const running = jobs(household).get(asked.serialNo);
  if (running && ['QUEUED', 'IN_PROGRESS'].includes(statusOf(running))) throw new Refusal(1111);
  const job = { ...asked, started: Date.now(), cancelled: false };
  jobs(household).set(job.serialNo, job);
  home.timers.later(RUNS_FOR, () => {
    if (job.cancelled) return;
    for (const module of targets(home, job)) {
      const newest = newestFirmware(household)[module.type];
      if (newest) module.install(newest.version);
    }
  });
  return job;
}

function statusOf({ started, cancelled }: Job): string {
  const age = Date.now() - started;
  if (cancelled) return 'CANCELED';
  if (age < QUEUED_FOR) return 'QUEUED';
  return age < RUNS_FOR ? 'IN_PROGRESS' : 'SUCCEEDED';
}

/** JSON text within JSON text, except for the video lock, which sends its progress as it is. */
function progressText(call: Call, job: Job): string {
  const { home } = call.household;
  const percent = Math.min(100, Math.round(((Date.now() - job.started) / RUNS_FOR) * 100));
  const status = percent < 100 ? 1 : 3;
  const state = { progress: percent, mcuProgress: percent, status };
  const modules = targets(home, job);
  const statesOf = (...groups: Module['group'][]) =>
    Object.fromEntries(
      modules
        .filter(({ group }) => groups.includes(group))
        .map(({ group, id }) => [group === 'smartLock' ? job.serialNo : id, state]),
    );
  const states = {
    gateway: statesOf('gateway')[job.serialNo],
    devices: statesOf('devices', 'smartLock'),
    subgateway: statesOf('subgateway'),
  };
  const isVideoLock = home.things[job.serialNo]?.lock?.type === 'Lock_K481';
  const progress = isVideoLock ? states : JSON.stringify(states);
  return JSON.stringify({ serialNo: job.serialNo, progress });
}

function versionReport(call: Call, serialNo: string): object {
  const household = call.has('homeId')
    ? call.household
    : call.cloud.households.withThing(call.account, serialNo);
  const job = jobs(household).get(serialNo);
  const report: Record<string, unknown> = {
    serialNo,
    jobId: job?.jobId || `upgrade-${serialNo}`,
    jobStatus: job ? statusOf(job) : '',
  };
  for (const { group, id, type, version } of modulesOf(household.home, serialNo)) {
    const newest = newestFirmware(household)[type];
    const isNewer = newest && newest.version !== version;
    const entry = {
      type,
      version,
      latestVersion: isNewer ? newest.version : '',
      forceUpgrade: !!isNewer && newest.forceUpgrade,
      noticeContent: newest?.noticeContent ?? {},
    };
    if (group === 'gateway') report['gateway'] = entry;
    else report[group] = { ...(report[group] as object), [id]: entry };
  }
  return report;
}

function targets(home: SimHome, { serialNo, device }: Job): Module[] {
  const modules = modulesOf(home, serialNo);
  if (['all', ''].includes(device)) return modules;
  return modules.filter(({ group, id }) => id === device || group === device);
}

function modulesOf(home: SimHome, serialNo: string): Module[] {
  const { gateway, devices, subgateway, lock, socket }: ThingEntry = home.things[serialNo] ?? {};
  const own = gateway ?? socket;
  return [
    ...(own ? [gatewayModule(home, serialNo, own)] : []),
    ...(lock ? [moduleIn(home, lock, 'smartLock', 'Lock_MCU', 'Lock_MCU', 'mcuVer')] : []),
    ...(lock ? [moduleIn(home, lock, 'smartLock', 'Lock_WIFI', 'Lock_WIFI', 'wifiVer')] : []),
    ...Object.entries(devices ?? {}).map(([id, held]) => deviceModule(home, 'devices', id, held)),
    ...Object.entries(subgateway ?? {}).map(([id, held]) =>
      deviceModule(home, 'subgateway', id, held),
    ),
  ];
}

/** A wired gateway tells its firmware as Zigbee devices do. */
function gatewayModule(home: SimHome, serialNo: string, own: DeviceRecord): Module {
  return 'ver' in own
    ? moduleIn(home, own, 'gateway', serialNo, own.type ?? '', 'ver')
    : deviceModule(home, 'gateway', serialNo, own);
}

/** A module whose version stands in a member of its thing's record. */
function moduleIn(
  home: SimHome,
  record: DeviceRecord,
  group: Module['group'],
  id: string,
  type: string,
  member: string,
): Module {
  const install = (version: string) => home.change(record.id!, { [member]: version });
  return { group, id, type, version: String(record[member] ?? ''), install };
}

function deviceModule(
  home: SimHome,
  group: Module['group'],
  id: string,
  held: DeviceRecord | { reported: DeviceRecord },
): Module {
  const { type = '', version } = ('reported' in held ? held.reported : held) as DeviceRecord;
  return typeof version === 'string'
    ? { group, id, type, version, install: (next) => home.change(id, { version: next }) }
    : {
        group,
        id,
        type,
        version: version?.DateCode ?? '',
        install: (DateCode) => home.change(id, { version: { DateCode } }),
      };
}
