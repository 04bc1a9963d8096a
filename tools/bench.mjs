/*
 * Installs the packages and the browser, makes the testing build and the production build with
 * example settings, then runs the Playwright benchmarks with this script's own arguments.
 */
import { spawnSync } from 'node:child_process';
import { installBrowser, installPackages } from './install.mjs';

installPackages();
await installBrowser();
console.log('Building …');
for (const command of [
  'node tools/build.mjs --configuration testing --no-progress',
  'node tools/build.mjs --configuration production,example --no-progress',
  `npx --no-install playwright test --config playwright.bench.config.ts ${process.argv.slice(2).join(' ')}`,
]) {
  // A build's standard output is dropped, but its errors still show.
  const output = command.startsWith('node') ? 'ignore' : 'inherit';
  const { status } = spawnSync(command, [], {
    shell: true,
    stdio: ['ignore', output, 'inherit'],
  });
  if (status) process.exit(status);
}
