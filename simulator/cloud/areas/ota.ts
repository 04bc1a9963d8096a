/*
 * Simulates firmware upgrades: it reports versions, runs upgrade jobs and checks the proof of
 * Bluetooth devices. modulesOf breaks a thing's record into modules that share one shape, whatever
 * form their version has. startJob keeps those whose version differs from newestFirmware and
 * stores a job under the serial number; ticks of the home's clock then move it along until it
 * installs the firmware. The status routes read that stored job, so progress depends on the clock
 * and not on how often the app asks. Bluetooth devices have no job: the app fetches the file, and
 * a challenge must be requested before its answer is checked.
 */
import { randomBytes } from 'node:crypto';
import { proofOf } from '../../../src/app/platform/simulated/firmware-maker.ts';
import { MESH_TYPES } from '../../home/device-kinds.ts';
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
  /** No device takes it: its signature is wrong. */
  damaged?: boolean;
  /** Its jobs stand still at so many percent, until it is offered without this. */
  stallsAt?: number;
}

/** Newest firmware of each home by type of device or module. Types that are missing are up to date. */
export const newestFirmware = kept((): Record<string, Firmware> => ({
  Gateway_COO: firmware('41108', 'Faster answers from sleeping sensors'),
  WaterDetector: firmware('10206', 'Longer battery life'),
  Lock_MCU: firmware('2.4.1', 'Quicker fingerprint reading'),
  BlemeshGateway: firmware('1.3.0', 'Steadier Bluetooth connections'),
  nonSwitch_2gang: firmware('1.3.0', 'No more flicker with small lamps'),
}));

/** One part of a thing that has a firmware of its own. */
interface Module {
  /**
   * Decides where the module stands in the version report and the progress, and can also be asked
   * for by name as a job's device.
   */
  group: 'gateway' | 'devices' | 'subgateway' | 'smartLock';
  id: string;
  type: string;
  version: string;
  /**
   * Writes the version back into the home in the form it was read from.
   */
  install(version: string): void;
}

interface Job {
  serialNo: string;
  jobId: string;
  /** What it upgrades: "gateway", "all", a device id, "Lock_MCU", "Lock_WIFI", or nothing: all. */
  device: string;
  /** In percent. */
  progress: number;
  /** The modules that had a newer firmware when it began. */
  upgrades: { module: Module; newest: Firmware }[];
  /**
   * Unset while the job runs. Once set it is final, since cancelling uses ??= and a tick returns
   * early.
   */
  end?: 'SUCCEEDED' | 'FAILED' | 'CANCELED';
}

/**
 * By serial number, so each thing has one job at a time. A finished job stays readable until the
 * next one replaces it.
 */
const jobs = kept(() => new Map<string, Job>());

/** The challenge that each device was last asked; it is good for one answer. */
const challenges = kept(() => new Map<string, string>());

/**
 * In targets, the module with this id goes by "gateway" in place of its own group.
 */
const HUB = '0000000000000000';
/** A job comes so many percent further in so many milliseconds of the home's clock. */
const STEP = 1;
/**
 * At 1 percent per 200 ms, a job without a stall takes 100 ticks, or 20 seconds. It counts as
 * queued below 10 percent, which is the first 2 seconds.
 */
const STEP_MS = 200;
const QUEUED_UNTIL = 10;

const BULK = 'ota-management/bulk-job-service';
const JOB = 'ota-management/job-service';

export const otaRoutes: Routes = {
  'GET ota-management/device-version-service': (call) => versionReport(call, call.text('serialNo')),

  [`GET ${BULK}`]: (call) =>
    Object.keys(call.household.home.things).map((serialNo) => versionReport(call, serialNo)),

  [`POST ${BULK}`]: (call) => {
    // The jobs start one after the other. A refusal ends the loop, while those started before it
    // go on.
    for (const { serialNo, jobId } of call.list<{ serialNo: string; jobId: string }>('jobs')) {
      startJob(call, { serialNo, jobId, device: 'all' });
    }
  },

  [`DELETE ${BULK}`]: (call) => {
    // Leaves the outcome of finished jobs as it is. A running one stops at its next tick.
    for (const job of jobs(call.household).values()) job.end ??= 'CANCELED';
  },

  [`POST ${JOB}`]: (call) => {
    const job = { serialNo: call.text('serialNo'), jobId: call.text('jobId') };
    // An empty device means everything, and is stored as "all" so that the status answer says so.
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
    if (job) job.end ??= 'CANCELED';
  },

  'GET ota-management/ble-device/bin': (call) => {
    const newest = newestFirmware(call.household)[call.text('deviceType')];
    if (!newest) return {};
    // For example "nonSwitch_2gang-1.3.0.bin", or "nonSwitch_2gang-1.3.0-damaged.bin" if that
    // firmware is marked as damaged.
    const file = `${call.text('deviceType')}-${newest.version}${newest.damaged ? '-damaged' : ''}.bin`;
    return { newVersion: newest.version, url: `${call.origin}/downloads/${file}` };
  },

  'POST ota-management/ble-device/bin': (call) =>
    call.household.home.change(call.text('mac'), { version: call.text('version') }),

  'GET ota-management/ble-device/random': (call) => {
    const random = randomBytes(8).toString('hex');
    // Asking again replaces the earlier challenge, so an answer to the old one no longer counts.
    challenges(call.cloud).set(call.text('mac'), random);
    return { random };
  },

  'POST ota-management/ble-device/chipher': (call) => {
    const [mac, random] = [call.text('mac'), call.text('random')];
    // Compared before the challenge is deleted. A device that was never asked has no entry, so its
    // answer is turned down.
    const wasAsked = challenges(call.cloud).get(mac) === random;
    // Deleted whether the answer is right or wrong; another try needs a new challenge.
    challenges(call.cloud).delete(mac);
    const { answer, key } = proofOf(mac, random);
    const result = wasAsked && call.text('chipher') === answer;
    // The key is handed out only together with a good result.
    return { result, bleKey: result ? key : '' };
  },
};

function firmware(version: string, notice: string): Firmware {
  return { version, forceUpgrade: false, noticeContent: { en: notice } };
}

/**
 * Starts an upgrade and returns at once; the rest happens in ticks of the home's clock. An unknown
 * thing is refused with 400, and one whose job is queued or in progress with 1111.
 */
function startJob(call: Call, asked: Pick<Job, 'serialNo' | 'jobId' | 'device'>): Job {
  const { household } = call;
  const { home } = household;
  if (!home.things[asked.serialNo]) throw new Refusal(400);
  const running = jobs(household).get(asked.serialNo);
  if (running && ['QUEUED', 'IN_PROGRESS'].includes(statusOf(running))) throw new Refusal(1111);
  const upgrades = targets(home, asked).flatMap((module) => {
    const newest = newestFirmware(household)[module.type];
    // Any difference counts as newer, as versions aren't put in order. Modules without an offered
    // firmware, or already on it, drop out. If none is left, the job still runs its full time and
    // succeeds.
    return newest && newest.version !== module.version ? { module, newest } : [];
  });
  const job: Job = { ...asked, progress: 0, upgrades };
  jobs(household).set(job.serialNo, job);
  // Looked up afresh at each tick, so a job that stands still goes on once the firmware is offered
  // without stallsAt. The entry for the type must therefore stay in the record while the job runs.
  const stalls = () =>
    upgrades.some(({ module }) => newestFirmware(household)[module.type].stallsAt === job.progress);
  const advance = () => {
    // A cancelled job schedules no further tick. This looks at its own job object, so a late tick
    // can't disturb a newer job of the same thing.
    if (job.end) return;
    if (!stalls()) job.progress += STEP;
    // Also reached while the job stalls: the ticks go on and only the progress stands still.
    if (job.progress < 100) return void home.clock.after(STEP_MS, advance);
    // Installs what was offered when the job began, even if another firmware has replaced it
    // since. One damaged module makes the job fail, yet the others get their new version.
    for (const { module, newest } of upgrades) if (!newest.damaged) module.install(newest.version);
    job.end = upgrades.some(({ newest }) => newest.damaged) ? 'FAILED' : 'SUCCEEDED';
  };
  home.clock.after(STEP_MS, advance);
  return job;
}

const statusOf = ({ progress, end }: Job): string =>
  end ?? (progress < QUEUED_UNTIL ? 'QUEUED' : 'IN_PROGRESS');

/** JSON text within JSON text, except for the video lock, which sends its progress as it is. */
function progressText(call: Call, job: Job): string {
  const { home } = call.household;
  const { progress } = job;
  // A module is 1 updating, 2 failed, 3 done.
  const stateOf = ({ damaged }: Firmware) => ({ progress, status: !job.end ? 1 : damaged ? 2 : 3 });
  // Keyed by module id, but a lock's modules share the serial number as their key and so make one
  // entry.
  const statesOf = (...groups: Module['group'][]) =>
    Object.fromEntries(
      job.upgrades
        .filter(({ module }) => groups.includes(module.group))
        .map(({ module: { group, id }, newest }) =>
          group === 'smartLock'
            ? [job.serialNo, { ...stateOf(newest), mcuProgress: progress }]
            : [id, stateOf(newest)],
        ),
    );
  // The gateway's id is the serial number, so its state can be picked out directly. If it isn't
  // being upgraded the value is undefined, and JSON leaves the member out.
  const states = {
    gateway: statesOf('gateway')[job.serialNo],
    devices: statesOf('devices', 'smartLock'),
    subgateway: statesOf('subgateway'),
  };
  const isVideoLock = home.things[job.serialNo]?.lock?.type === 'Lock_K481';
  const told = isVideoLock ? states : JSON.stringify(states);
  return JSON.stringify({ serialNo: job.serialNo, progress: told });
}

function versionReport(call: Call, serialNo: string): object {
  // Without a home id, the thing is looked for among the homes of the account.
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
    // There is a single gateway entry, while the other groups collect theirs by id. The spread
    // keeps the modules added earlier, such as Lock_MCU when Lock_WIFI follows.
    if (group === 'gateway') report['gateway'] = entry;
    else report[group] = { ...(report[group] as object), [id]: entry };
  }
  return report;
}

/** Only a phone can upgrade the devices of the mesh. A hub's own radio goes with the hub. */
function targets(home: SimHome, { serialNo, device }: Pick<Job, 'serialNo' | 'device'>): Module[] {
  const modules = modulesOf(home, serialNo).filter(({ type }) => !MESH_TYPES.includes(type));
  // Either word asks for everything that is left after the mesh devices are taken out.
  if (['all', ''].includes(device)) return modules;
  // A device matches by its id or by its group, so "Lock_MCU" picks one module of a lock and
  // "smartLock" both.
  return modules.filter(({ group, id }) => [id, id === HUB ? 'gateway' : group].includes(device));
}

function modulesOf(home: SimHome, serialNo: string): Module[] {
  // An unknown serial number gives an empty list rather than an error.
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
  // Changes the record by its own id, not the module's: "Lock_MCU" and "Lock_WIFI" name parts of
  // one record.
  const install = (version: string) => home.change(record.id!, { [member]: version });
  return { group, id, type, version: String(record[member] ?? ''), install };
}

function deviceModule(
  home: SimHome,
  group: Module['group'],
  id: string,
  held: DeviceRecord | { reported: DeviceRecord },
): Module {
  // Some records are wrapped in "reported", others stand bare.
  const { type = '', version } = ('reported' in held ? held.reported : held) as DeviceRecord;
  // A version is either plain text or an object with a DateCode, and install keeps that form: {
  // DateCode: '10205' } reads as "10205" and becomes { DateCode: '10206' }. A missing version
  // reads as empty and so differs from any firmware on offer.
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
