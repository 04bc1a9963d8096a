import { spawnSync } from 'node:child_process';
import { installBrowser, installPackages } from './install.mjs';

installPackages();
await installBrowser();
console.log('Building …');
for (const command of [
  'ng build --configuration testing --no-progress',
  'ng build --configuration production,example --no-progress',
  `playwright test --config playwright.bench.config.ts ${process.argv.slice(2).join(' ')}`,
]) {
  const output = command.startsWith('ng') ? 'ignore' : 'inherit';
  const { status } = spawnSync(`npx --no-install ${command}`, [], {
    shell: true,
    stdio: ['ignore', output, 'inherit'],
  });
  if (status) process.exit(status);
}
