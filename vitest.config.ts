import { defineConfig } from 'vitest/config';

/** What runs in Node.js: the simulator's tests and the checks of the whole app. `ng test` runs the rest. */
export default defineConfig({
  test: {
    include: ['simulator/**/*.test.ts', 'tools/**/*.test.ts'],
    globals: true,
    restoreMocks: true,
    testTimeout: 30_000,
  },
});
