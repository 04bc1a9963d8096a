/** Everything that is still to happen in a home; it ends with the home. */
export class Timers {
  private readonly pending = new Set<NodeJS.Timeout>();
  private readonly named = new Map<string, NodeJS.Timeout>();

  later(delay: number, act: () => void): NodeJS.Timeout {
    const timer = setTimeout(() => {
      this.pending.delete(timer);
      act();
    }, delay);
    this.pending.add(timer.unref());
    return timer;
  }

  /** One thing at a time for each name: the newer takes the older's place. */
  laterFor(name: string, delay: number, act: () => void): void {
    this.cancel(name);
    this.named.set(name, this.later(delay, act));
  }

  cancel(name: string): void {
    const timer = this.named.get(name);
    clearTimeout(timer);
    if (timer) this.pending.delete(timer);
    this.named.delete(name);
  }

  clear(): void {
    for (const timer of this.pending) clearTimeout(timer);
    this.pending.clear();
    this.named.clear();
  }
}
