/*
 * Runs commands built by the app's own code through the simulated home and reads the resulting
 * reports with the app's own parser, so the message formats of both sides have to agree. Each case
 * names a device, builds a command for it and states the effect expected in the report.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { readMessage, writeMessage } from '../../src/app/service/cmd/cloud-message';
import * as devices from '../../src/app/service/cmd/commands/devices';
import * as locks from '../../src/app/service/cmd/commands/locks';
import * as sockets from '../../src/app/service/cmd/commands/sockets';
import { deviceReports } from '../../src/app/service/cmd/device-reports';
import type { CmdBody, CmdRecord } from '../../src/app/service/model/cmd-body';
import { commandIn, reportMessage } from '../broker/cloud-messages.ts';
import { execute } from './commands.ts';
import type { Payload } from './records.ts';
import type { SimHome } from './sim-home.ts';
import { World } from './world.ts';

describe('a command of the app', () => {
  let home: SimHome;
  beforeEach(() => {
    // Has to come before the world is made, so that timers set from then on are fake and
    // `runAllTimers` can fire them.
    vi.useFakeTimers();
    home = new World().createHome('demo', { name: 'Maple Street' });
  });
  afterEach(() => vi.useRealTimers());

  /** The socket that serves the device, and another one. */
  const socketsFor = (id: string) =>
    `${Object.keys(home.things).find((serial) => home.things[serial].devices?.[id])},S2`;

  // Commands are built by functions because this table is evaluated before `beforeEach` has made a
  // home, when no device id is known yet.
  it.each<[string, (id: string) => CmdBody | CmdRecord | undefined, Payload]>([
    [
      'Kitchen switch',
      (id) => devices.controlDevicePayload(id, 'VeltaSwitch_2gang', { status: { 2: 1 } }),
      { payload: { status: { 2: 1 } } },
    ],
    ['Kitchen switch', (id) => devices.renameDevice(id, 'Stove'), { name: 'Stove' }],
    [
      'Front door',
      (id) => locks.deviceConfig(id, { content: 0, volume: 2, seq: 0 }),
      { volume: 2 },
    ],
    [
      'Motion sensor',
      (id) => devices.configDevicePayload(id, 'PIRSensor', { sensitivity: 2 }),
      { payload: { sensitivity: 2 } },
    ],
    [
      'Night light socket',
      (id) => sockets.controlSPSPayload(id, 'BlemeshGateway', { status: 0 }),
      { payload: { status: 0 } },
    ],
    [
      'Desk lamp',
      (id) => sockets.controlSpsDevice(id, 'switch', { status: { 1: 1 } }, socketsFor(id)),
      { payload: { status: { 1: 1 } } },
    ],
    ['Track socket', (id) => sockets.configWifiDevice(id, { waveEnable: 1 }), { waveEnable: 1 }],
  ])('reaches the %s, and its effect comes back', (name, build, effect) => {
    const { id = '' } = home.deviceNamed(name)!;
    const reports: unknown[] = [];
    home.listen((report) => {
      const message = readMessage(JSON.stringify(reportMessage(home, report)))!;
      reports.push(deviceReports(message.event)[id]);
    });
    // Every case is sent in the name of the main gateway, whichever thing the device belongs to.
    const sender = {
      homeId: home.homeId,
      serialNo: home.mainGateway!,
      clientToken: 'APP-phone',
    };
    // The command makes the whole trip through text, and its direct answer is ignored. Only the
    // reports count, and there must be exactly one: a second would fail the test even if it left
    // this device out. Fields beyond the expected effect are allowed.
    execute(home, commandIn(writeMessage(build(id)!, sender)!.text)!, () => undefined);
    vi.runAllTimers();
    expect(reports).toEqual([expect.objectContaining(effect)]);
  });
});
