import { chromium, defineConfig } from '@playwright/test';
import { existsSync } from 'node:fs';
import { installedBrowser } from './tools/browser.mjs';

const browser = installedBrowser();
if (!browser && !existsSync(chromium.executablePath())) {
  throw new Error('There is no browser yet. This downloads one: npx playwright install chromium');
}
if (!existsSync('dist/testing/browser')) {
  throw new Error('There is no build yet. This makes it: npm run build -- --configuration testing');
}

/** The journeys: the testing build in a real browser, against the simulator that serves it. */
export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.journey.ts',
  outputDir: '.local/journeys',
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  // They wait about as much as they work.
  workers: '125%',
  retries: process.env['CI'] ? 2 : 0,
  reporter: process.env['CI'] ? 'dot' : 'list',
  // Against hanging only: each step has its own limit, and a busy machine is no fault.
  timeout: 120_000,
  expect: { timeout: 15_000 },
  use: {
    launchOptions: {
      executablePath: browser,
      args: [
        // A microphone that beeps, and that the browser doesn't ask about.
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
        // No page lives long enough to gain by optimized code.
        '--js-flags=--no-maglev,--no-opt',
      ],
    },
    screenshot: 'only-on-failure',
    trace: 'retain-on-failure',
  },
  webServer: [serve('testing', 'APP_ADDRESS'), serve('example', 'PUBLISHED_ADDRESS')],
});

/** A simulator of its own for the build; the journeys find its address in the environment. */
function serve(build: string, address: string) {
  return {
    command: `node --import tsx simulator/main.ts --port 0 --static dist/${build}/browser`,
    wait: { stdout: new RegExp(`ready (?<${address}>http\\S+)`) },
    stdout: 'ignore',
    stderr: 'pipe',
    env: { NODE_NO_WARNINGS: '1' },
  } as const;
}
