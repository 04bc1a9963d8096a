/*
 * Feeds job replies and version reports to the readers of job-rules and checks how a gateway is
 * said to stand. Wi-Fi and radio progress are merged into one state, and the same figures must
 * give the same state for a hub and a sub-gateway.
 */
import { firmwareJob, firmwareReport } from '../model/firmware';
import { FirmwareStatus, readGatewayJob, readHubReport, readSubGatewayReport } from './job-rules';

const { latest, waiting, updating, failed } = FirmwareStatus;
type Module = [progress: unknown, status?: number] | [];

/**
 * An empty tuple gives undefined, which JSON.stringify drops, so that module is missing from the
 * job.
 */
const module = ([progress, status = 1]: Module) =>
  progress === undefined ? undefined : { progress, status };
const running = (modules: object) =>
  firmwareJob({
    jobStatus: 'IN_PROGRESS',
    progress: JSON.stringify({ progress: JSON.stringify(modules) }),
  });

// Two running modules are averaged and rounded: 50 and 25 give 37.5, so 38. One at 100 with status
// 3 no longer counts beside a module at 40. The number 0 is passed over, but the text "0" counts:
// 33 stays 33 with the first and becomes 17 with the second. Status 2 in either module means
// failed.
it.each<[Module, Module, object | undefined]>([
  [[50], [25], { status: updating, progress: 38 }],
  [[100, 3], [40], { status: updating, progress: 40 }],
  [[33], [0], { status: updating, progress: 33 }],
  [[33], ['0'], { status: updating, progress: 17 }],
  [[], ['45.9'], { status: updating, progress: 45 }],
  [[100, 3], [100], { status: latest }],
  [[60, 2], [20], { status: failed }],
  [[], [0, 2], { status: failed }],
  [[0], [''], undefined],
])('a gateway with Wi-Fi at %j and radio at %j stands at %j', (wifi, radio, state) => {
  const ofHub = { gateway: module(wifi), devices: { '0000000000000000': module(radio) } };
  const ofSub = { subgateway: { sub: module(wifi) }, devices: { sub: module(radio) } };
  expect(readGatewayJob(running(ofHub), 'gateway')).toEqual(state);
  expect(readGatewayJob(running(ofSub), 'sub')).toEqual(state);
  expect(readGatewayJob(running(ofSub), 'gateway')).toBeUndefined();
});

// A job for another device gives the hub no state, and neither does progress that can't be parsed.
it.each([
  [{ jobStatus: 'READY' }, { status: waiting }],
  [{ jobStatus: 'SUCCEEDED', device: 'all' }, { status: latest }],
  [{ jobStatus: 'SUCCEEDED', device: 'another' }, undefined],
  [{ jobStatus: 'IN_PROGRESS', progress: '{' }, undefined],
])('the job %j leaves the hub at %j', (job, state) => {
  expect(readGatewayJob(firmwareJob(job), 'gateway')).toEqual(state);
});

// An offer that is empty or equal to the installed version is not newer.
it.each([
  ['', '', {}],
  ['1', '10', {}],
  ['', '10', { cooVersion: '10' }],
  ['2', '', { deviceVersion: '2' }],
])('a hub with 1 and 10 that is offered "%s" and "%s" can take %j', (wifi, radio, newer) => {
  const report = firmwareReport({
    gateway: { version: '1', latestVersion: wifi },
    devices: { own: { type: 'Gateway_COO', version: '10', latestVersion: radio } },
  });
  expect(readHubReport(report)?.newer).toEqual(newer);
});

it("finds a sub-gateway's radio among the hub's devices", () => {
  const report = firmwareReport({
    subgateway: { sub: { version: '1' } },
    devices: { sub: { version: '10', latestVersion: '11' } },
  });
  expect(readSubGatewayReport(report, 'sub')).toEqual({
    installed: { deviceVersion: '1', cooVersion: '10' },
    newer: { cooVersion: '11' },
  });
});
