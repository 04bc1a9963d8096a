/*
 * Checks the rules for one device's firmware as plain calls with tables of input and expected
 * output; nothing is injected or mocked. Partial reports and jobs first go through firmwareReport
 * and firmwareJob, so a row names just the parts that matter to it. The device under test has the
 * id "d", and the entries keyed "d" are its own. Offers are compared by their newer versions, and
 * job states as bare lists of numbers, status first and then the percentage.
 */
import type { DeviceType } from '../device/device-types';
import { firmwareJob, firmwareReport } from '../model/firmware';
import { type Versions, jobSerialOf, readJob, readReport, targetOf } from './job-rules';

const device = (type: string) => ({ id: 'd', type: type as DeviceType });
/**
 * The numbers recur in the tables: a main module is offered "2" and a second one "3", so a mix-up
 * of the two fields shows.
 */
const [MAIN, SECOND, VIDEO] = [{ deviceVersion: '2' }, { cooVersion: '3' }, { streamVersion: '4' }];
const BOTH = { ...MAIN, ...SECOND };

describe('what a version report offers', () => {
  const module = (version: string, latestVersion = '') => ({ version, latestVersion });
  // Undefined and {} are different answers: undefined means that the report doesn't tell of the
  // device, {} that it does but offers nothing newer. For the Lock_K241 row, Wi-Fi has 1 and is
  // offered 1, which drops out, while the controller goes from 1 to 3, so cooVersion "3" alone is
  // left.
  it.each<[string, object, Versions | undefined]>([
    ['Switch_1gang', { devices: { d: { ...module('1', '2'), latestMcuVersion: '3' } } }, BOTH],
    ['Switch_1gang', { devices: { d: module('', '2') } }, undefined],
    ['Switch_1gang', { gateway: module('1', '2') }, undefined],
    ['TrackSocket', { gateway: module('1') }, {}],
    ['HalvoGateway_KQ4', { gateway: module('1', '2') }, MAIN],
    [
      'SwitchGateway',
      { gateway: module('1'), devices: { r: { ...module('1', '3'), type: 'Gateway_COO' } } },
      SECOND,
    ],
    [
      'Lock_K241',
      { smartLock: { Lock_WIFI: module('1', '1'), Lock_MCU: module('1', '3') } },
      SECOND,
    ],
    ['Lock_K241', {}, undefined],
    ['Lock_K481', {}, {}],
  ])('%s: %j', (type, report, newer) => {
    expect(readReport(device(type), firmwareReport(report))?.newer).toEqual(newer);
  });

  // With only a camera version to install no module can be named, hence the empty text at the end.
  it('names the modules of a lock that need it', () => {
    const targets = [BOTH, MAIN, SECOND, VIDEO].map((it) => targetOf(device('Lock_K481'), it));
    expect(targets).toEqual(['all', 'Lock_WIFI', 'Lock_MCU', '']);
  });
});

it.each([
  ['behind the second hub waits for no job of the first', 'Switch_1gang', 'hub-2', 'hub-2'],
  ['that names no hub has the main one’s', 'Switch_1gang', undefined, 'hub-1'],
  ['on the Wi-Fi has its own', 'BlemeshGateway', 'hub-2', 'd'],
])('a device %s', (_, type, gatewayId, serial) => {
  expect(jobSerialOf({ ...device(type), gatewayId }, 'hub-1')).toBe(serial);
});

describe('how a device stands in a job', () => {
  const told = (progress: unknown) => ({ progress: JSON.stringify({ progress }) });
  // Encodes the entry twice, JSON text within JSON text, as modulesIn unpacks it. The video lock's
  // row calls told with a plain object instead, to take the other branch.
  const own = (entry: object) => told(JSON.stringify({ devices: { d: entry } }));
  const read = (type: string, newer: Versions, job: object, justStarted?: string) => {
    // A row's job overrides these defaults. Without a serialNo or jobStatus, a device that isn't
    // bound to a hub would read as available.
    const running = { serialNo: 's', device: 'all', jobStatus: 'IN_PROGRESS', ...job };
    const state = readJob(device(type), newer, firmwareJob(running), justStarted);
    // Relies on status being written before progress in the state. One number means that no
    // percentage was told, and undefined passes through as it is.
    return state && Object.values(state);
  };

  // Two modules count by their mean: 40 and 100 give 70, and a missing progress counts as 0, so 0
  // and 100 give 50. The video lock adds 100 for Wi-Fi and 0 for the camera to the controller's
  // 30, and 130 / 3 rounds to 43. One module alone is cut down, 40.9 to 40.
  it.each<[string, string, Versions, object, number[] | undefined]>([
    ['one module', 'Switch_1gang', MAIN, own({ progress: 40.9 }), [4, 40]],
    [
      'a controller that is done',
      'Switch_1gang',
      MAIN,
      own({ progress: 40, mcuProgress: 100 }),
      [4, 70],
    ],
    ['a controller alone', 'Switch_1gang', SECOND, own({ progress: 9, mcuProgress: 30 }), [4, 30]],
    ['its end', 'Switch_1gang', SECOND, own({ status: 4 }), [1]],
    [
      'its end before the radio’s',
      'Switch_1gang',
      BOTH,
      own({ status: 4, mcuProgress: 100 }),
      [4, 50],
    ],
    ['a failure in a job that goes on', 'Switch_1gang', MAIN, own({ status: 2 }), [5]],
    ['not its turn yet', 'Switch_1gang', MAIN, told('{}'), [3]],
    ['a progress that makes no sense', 'Switch_1gang', MAIN, told('{'), undefined],
    ['another device’s job', 'Switch_1gang', MAIN, { device: 'e', jobStatus: 'SUCCEEDED' }, [2]],
    [
      'the job of a gateway’s device',
      'SwitchGateway',
      MAIN,
      { device: 'e', jobStatus: 'SUCCEEDED' },
      [2],
    ],
    ['a job that was called off', 'Switch_1gang', MAIN, { jobStatus: 'CANCELED' }, [2]],
    ['half a gateway', 'TouchPanelGateway', BOTH, told('{"gateway":{"progress":50}}'), [4, 25]],
    [
      'the video lock',
      'Lock_K481',
      { ...BOTH, ...VIDEO },
      told({ devices: { d: { mcuProgress: 30 } } }),
      [4, 43],
    ],
    ['no percentage', 'BlemeshGateway', MAIN, {}, [4]],
    ['no job', 'BlemeshGateway', MAIN, { serialNo: '' }, [2]],
  ])('%s', (_, type, newer, job, expected) => {
    expect(read(type, newer, job)).toEqual(expected);
  });

  it('doesn’t take the end of the last job for that of a new one', () => {
    // For a device behind a hub the status given at the start wins over the one in the reply, so
    // QUEUED yields waiting (3) and not failed (5).
    expect(read('Switch_1gang', MAIN, { jobStatus: 'FAILED' }, 'QUEUED')).toEqual([3]);
  });
});
