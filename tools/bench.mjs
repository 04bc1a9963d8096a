import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';

// Each file in bench/ prints what it measured, in the testing build, and fails past its limit.
const run = (/** @type {string} */ command) =>
  spawnSync(command, { stdio: 'inherit', shell: true }).status ?? 1;

const benches = readdirSync('bench').filter((file) => file.endsWith('.ts'));
process.exitCode =
  run('npx ng build --configuration testing --no-progress') ||
  Math.max(...benches.map((file) => run(`node --import tsx bench/${file}`)));
