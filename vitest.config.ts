import { defineConfig } from 'vitest/config';

/**
 * What runs in plain Node.js, as `*.test.ts`: the app's rules that need no Angular, the simulator, and the
 * checks of the whole app. `ng test` runs the rest, as `*.spec.ts`.
 */
export default defineConfig({
  define: { SIMULATED_PHONE: 'true' },
  test: {
    include: ['{src,simulator,tools}/**/*.test.ts'],
    globals: true,
    restoreMocks: true,
    // Against hanging only: a busy machine is no fault.
    testTimeout: 120_000,
    hookTimeout: 120_000,
  },
});
