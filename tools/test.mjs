import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { resolve } from 'node:path';
import { createInterface } from 'node:readline';
import { stripVTControlCharacters } from 'node:util';
import { installBrowser, installPackages, stop } from './install.mjs';
import { COUNT } from './report/outcome.mjs';

/**
 * @typedef {import('./report/outcome.mjs').Outcome} Outcome
 *
 * @typedef {object} Job
 * @property {string} name
 * @property {string} command
 * @property {boolean} [tests] It runs tests, and reports them one by one; other jobs count as one.
 * @property {string} [advice] What mends a failure that doesn't explain itself.
 * @property {() => string[]} [check] Looks at what the job made, and tells its faults.
 */

/** Build servers run on UTC, where a time that nobody has converted is right. This one is also half an hour off. */
const ZONE = 'Australia/Lord_Howe';
/** Of many faults, most have one cause. */
const MOST_SHOWN = 10;

/** @type {Job[]} */
const BUILDS = [
  { name: 'testing build', command: 'node tools/build.mjs --configuration testing --no-progress' },
  {
    name: 'production build',
    command: 'node tools/build.mjs --configuration production,example --no-progress',
    check: simulatedFiles,
  },
];

/** @type {Job[]} */
const CHECKS = [
  {
    name: 'unit tests',
    command: 'ng test --no-progress --reporters=./tools/report/vitest.mjs',
    tests: true,
  },
  {
    name: 'node tests',
    command: 'vitest run --reporter=./tools/report/vitest.mjs',
    tests: true,
  },
  { name: 'types', command: 'tsc -p tsconfig.node.json --noEmit' },
  { name: 'linter', command: 'eslint . --cache --cache-location .local/eslint' },
  {
    name: 'formatting',
    command: 'prettier --check . --log-level warn',
    advice: 'npm run format mends this.',
  },
];

/** @type {Job} */
const JOURNEYS = {
  name: 'journeys',
  command: 'playwright test --reporter=./tools/report/playwright.mjs',
  tests: true,
};

/** When a log last got a line of a count. */
let told = 0;

await beAlone();
installPackages();
await installBrowser();

console.log('Building the app, and testing what needs no browser …');
const builds = BUILDS.map(run);
const checks = CHECKS.map(run);
const built = await Promise.all(builds);
const outcomes = [...built, ...(await Promise.all(checks))];
// Alone, since a journey on a busy machine looks like a slow app.
if (built.every(({ faults }) => !faults.length)) outcomes.push(await run(JOURNEYS));
else console.log('The journeys need both builds, and were left out.');

const passed = outcomes.reduce((sum, outcome) => sum + outcome.passed, 0);
const failed = outcomes.reduce((sum, outcome) => sum + outcome.faults.length, 0);
console.log(`\n${passed} passed, ${failed} failed`);
process.exitCode = failed ? 1 : 0;

/** A second run in this folder would take the builds away under the journeys of the first. */
async function beAlone() {
  const windows = process.platform === 'win32';
  const door = windows ? `\\\\.\\pipe\\${resolve('.local/test')}` : '.local/test.sock';
  const isOpen = await new Promise((tell) => {
    const knock = connect(door, () => tell(true));
    knock.on('error', () => tell(false));
  });
  if (isOpen) stop('Another npm test is at work in this folder. Wait until it has ended.');
  mkdirSync('.local', { recursive: true });
  rmSync(door, { force: true });
  // A shared folder may take no sockets: there, nobody is warned.
  const server = createServer().on('error', () => undefined);
  server.listen(door).unref();
}

/** @param {Job} job @returns {Promise<Outcome>} */
async function run(job) {
  const start = Date.now();
  const { passed, faults, remarks = [] } = await outcomeOf(job);
  const words = faults.length ? `${faults.length} FAILED` : `${job.tests ? passed : ''} passed`;
  const seconds = ((Date.now() - start) / 1000).toFixed(1);
  console.log(`${job.name.padEnd(18)}${words.trim().padEnd(14)}${seconds.padStart(6)} s`);
  for (const words of [...remarks, ...faults.slice(0, MOST_SHOWN)]) {
    console.log(`\n${words.trim().replace(/^/gm, '  ')}\n`);
  }
  const others = faults.length - MOST_SHOWN;
  if (others > 0) console.log(`  … and ${others} more.\n`);
  if (faults.length && job.advice) console.log(`  ${job.advice}\n`);
  return { passed, faults };
}

/** @param {Job} job @returns {Promise<Outcome>} */
async function outcomeOf(job) {
  const report = `.local/outcomes/${job.name.replace(' ', '-')}.json`;
  rmSync(report, { force: true });
  const { code, output } = await execute(job.command, report);
  const end = output.trim().split('\n').slice(-60).join('\n');
  if (job.tests && existsSync(report)) {
    /** @type {Outcome} */
    const outcome = JSON.parse(readFileSync(report, 'utf8'));
    if (code && !outcome.faults.length) outcome.faults.push(end);
    return outcome;
  }
  const faults = code ? [end] : (job.check?.() ?? []);
  if (!code && job.tests) faults.push(`It found no tests.\n${end}`);
  return { passed: faults.length ? 0 : 1, faults };
}

/** @param {string} command @param {string} report @returns {Promise<{ code: number, output: string }>} */
function execute(command, report) {
  return new Promise((resolve) => {
    const child = spawn(command.startsWith('node ') ? command : `npx --no-install ${command}`, {
      shell: true,
      env: { ...process.env, TZ: ZONE, OUTCOME: report, NO_COLOR: '1', NODE_NO_WARNINGS: '1' },
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    let output = '';
    createInterface(child.stdout).on('line', (line) => {
      if (line.startsWith(COUNT)) tellCount(line);
      else output += `${line}\n`;
    });
    child.stderr.on('data', (data) => (output += data));
    child.on('close', (code) => {
      if (process.stdout.isTTY) process.stdout.write('\r\x1b[K');
      resolve({ code: code ?? 1, output: stripVTControlCharacters(output) });
    });
  });
}

/** In place on a terminal; a log gets a line each half a minute. @param {string} count */
function tellCount(count) {
  if (process.stdout.isTTY) process.stdout.write(`\r\x1b[K${count}`);
  else if (Date.now() - told > 30_000) {
    told = Date.now();
    console.log(count);
  }
}

/** What of the simulated phone is in the published app. */
function simulatedFiles() {
  const { outputs } = JSON.parse(readFileSync('dist/example/stats.json', 'utf8'));
  return Object.values(outputs)
    .flatMap(({ inputs }) => Object.keys(inputs))
    .filter((file) => file.startsWith('src/app/platform/simulated/'))
    .map((file) => `${file} is in the production build. Import it behind SIMULATED_PHONE only.`);
}
