const LONGEST_RUN_MS = 600_000;
const LONGEST_PAUSE_MS = 180_000;

/** Whether an event is near enough to the one before it, and to the first of their run, to share its line in a log. */
export const continuesRun = (ms: number, previousMs: number, firstMs: number): boolean =>
  ms - firstMs < LONGEST_RUN_MS && ms - previousMs < LONGEST_PAUSE_MS;
