/** At most so many in so much time, each name for itself. */
export class RateLimit {
  private readonly taken = new Map<string, number[]>();

  constructor(
    private readonly times: number,
    private readonly periodMs: number,
  ) {}

  /** Whether there is one left; takes it if so. */
  take(name: string): boolean {
    const now = Date.now();
    const recent = (this.taken.get(name) ?? []).filter((time) => time > now - this.periodMs);
    const allowed = recent.length < this.times;
    this.taken.set(name, allowed ? [...recent, now] : recent);
    return allowed;
  }
}
