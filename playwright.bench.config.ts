import { defineConfig } from '@playwright/test';
import journeys from './playwright.config.ts';

/** Measurements: the same world as the journeys', one at a time. */
export default defineConfig(journeys, {
  testDir: 'bench',
  testMatch: '**/*.bench.ts',
  outputDir: '.local/bench',
  workers: 1,
  timeout: 300_000,
  reporter: './tools/report/figures.mjs',
  // A trace copies the whole page after each step, which would be measured, too.
  use: { trace: 'off' },
});
