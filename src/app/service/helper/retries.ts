/** Short at first: a phone that wakes up has its network within seconds. */
const PAUSES_MS = [0, 500, 1_000, 1_500, 2_000, 4_000, 8_000, 15_000];

/** Tries something again at once, then after growing pauses, and in the end no more. */
export class Retries {
  private made = 0;
  private timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly attempt: () => void,
    private readonly pausesMs: readonly number[] = PAUSES_MS,
  ) {}

  /** An attempt has failed. */
  next(): void {
    if (this.timer !== undefined || this.made >= this.pausesMs.length) return;
    this.timer = setTimeout(() => {
      this.cancel();
      this.attempt();
    }, this.pausesMs[this.made++]);
  }

  /** Drops the attempt that waits; the pauses go on growing. */
  cancel(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }

  /** @param made 1 when the caller makes the first attempt itself */
  reset(made: 0 | 1 = 0): void {
    this.cancel();
    this.made = made;
  }
}
