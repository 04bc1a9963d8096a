/*
 * Runs the real start script on a free port and asks it for pages over HTTP, as a browser would.
 * One start serves all the tests, because it has to build the app first. The last test starts a
 * second one on the same port to see it refuse.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { createServer, type AddressInfo } from 'node:net';
import { setTimeout as pause } from 'node:timers/promises';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';

describe('npm start', () => {
  let start: ChildProcess;
  let port: number;
  let address: string;
  let words = '';
  beforeAll(async () => {
    port = await freePort();
    start = spawn(process.execPath, ['tools/start.mjs', '--port', String(port)]);
    start.stdout?.on('data', (data) => (words += data));
    // "Ctrl-C" stands in the last line of the welcome. The exit code is checked as well, so that a
    // start that fails ends the wait early.
    while (!words.includes('Ctrl-C') && start.exitCode === null) await pause(200);
    address = /http:\/\/localhost:\d+/.exec(words)![0];
    // It builds the app, beside the other builds of a whole run.
  }, 1_200_000);
  afterAll(() => {
    // Sends SIGTERM, on which the script stops its own children.
    start.kill();
  });

  it.each([
    ['the app', '/', '<app-root'],
    ['a page of the app', '/home/dashboard', '<app-root'],
    ['a manual', '/help/SingleProduct/CurtainMotor/cn.html', '<h1'],
    ['a notice', '/notices/app-4.0.4.html', '<h1'],
    ['the simulated television', '/television.html', 'The television'],
  ])('shows %s', async (_, path, text) => {
    // The Accept header matters: it is what keeps /home/dashboard with the development server
    // instead of the simulator.
    const response = await fetch(address + path, { headers: { Accept: 'text/html,*/*' } });
    expect(await response.text()).toContain(text);
  });

  it('hands orders on to the simulator', async () => {
    const response = await fetch(`${address}/simulator/homes/1001`);
    expect(await response.json()).toMatchObject({ name: 'Maple Street' });
  });

  it('says in a line that the port is taken, and what else to type', async () => {
    const second = spawn(process.execPath, ['tools/start.mjs', '--port', String(port)]);
    let complaint = '';
    second.stderr.on('data', (data) => (complaint += data));
    // "close" comes after the output has been read to its end, which "exit" doesn't promise.
    const code = await new Promise((resolve) => second.on('close', resolve));
    expect(code).toBe(1);
    // The dot matches no line break, so the complaint must be exactly two lines.
    expect(complaint.trim()).toMatch(/^Port \d+ is in use.*\nnpm start -- --port \d+$/);
  });
});

function freePort(): Promise<number> {
  return new Promise((resolve) => {
    const server = createServer().listen(0, 'localhost', () => {
      const { port } = server.address() as AddressInfo;
      server.close(() => resolve(port));
    });
  });
}
