/*
 * Builds the web app with this computer's address in it, syncs it into the phone projects, and
 * then runs the simulator that the app talks to. Build and sync block in that order, since the
 * sync copies what the build made. The simulator runs on beside this script, and its exit code
 * becomes the script's own.
 */
import { execFileSync, spawn } from 'node:child_process';
import { networkInterfaces } from 'node:os';
import { parseArgs } from 'node:util';
import { installPackages, stop } from './install.mjs';

if (Number.parseInt(process.versions.node) < 22) {
  stop(`The phone tools want Node.js 22 or newer, and this is ${process.versions.node}.`);
}

// Puts the app into the phone projects with the simulator on this computer as its cloud, and keeps that running.
const { values } = parseArgs({
  options: { host: { type: 'string' }, port: { type: 'string', default: '8100' } },
});
const host = values.host ?? ownAddress();
if (!host)
  stop('This computer has no address on a network. Name one: npm run phone -- --host ADDRESS');

installPackages();
// The inner quotes make the address a string literal in the built code. A failing build throws
// here, before anything is synced.
run('tools/build.mjs', [
  ...['--configuration', 'phone', '--define', 'SIMULATED_PHONE=false'],
  ...['--define', `SIMULATOR='${host}:${values.port}'`],
]);
run('node_modules/@capacitor/cli/bin/capacitor', ['sync']);

const simulator = spawn(
  process.execPath,
  ['--import', 'tsx', 'simulator/main.ts', '--port', values.port],
  { stdio: ['ignore', 'ignore', 'inherit'] },
);
simulator.on('exit', (code) => (process.exitCode = code ?? 0));
console.log(`
  The simulator waits for the phone at ${host}:${values.port}. Both must be on the same Wi-Fi.

  Android    npx cap open android, then Run
  iPhone     npx cap open ios, then Run
  Login      demo, password corvant1

  Ctrl-C ends it.
`);

/** @param {string} script @param {string[]} args */
function run(script, args) {
  execFileSync(process.execPath, [script, ...args], { stdio: 'inherit' });
}

/**
 * Takes the first IPv4 address that isn't loopback; undefined without a network, which the caller
 * answers by asking for --host.
 */
function ownAddress() {
  const addresses = Object.values(networkInterfaces()).flatMap((each) => each ?? []);
  return addresses.find(({ family, internal }) => family === 'IPv4' && !internal)?.address;
}
