import { defineConfig } from '@playwright/test';
import { installedBrowser } from './tools/browser.mjs';

/** The journeys: the testing build in a real browser, against the simulator that serves it. */
export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.journey.ts',
  outputDir: '.local/journeys',
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  workers: process.env['CI'] ? '75%' : '50%',
  reporter: process.env['CI'] ? 'dot' : 'list',
  timeout: 30_000,
  expect: { timeout: 10_000 },
  use: {
    launchOptions: { executablePath: installedBrowser() },
    screenshot: 'only-on-failure',
  },
  webServer: {
    command: 'node --import tsx simulator/main.ts --port 0 --static dist/testing/browser',
    wait: { stdout: /ready (?<APP_ADDRESS>http\S+)/ },
    stdout: 'ignore',
    stderr: 'pipe',
  },
});
