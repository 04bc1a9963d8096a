/** Does one piece of work after the other, whether or not the one before has failed. */
export class Queue {
  private last: Promise<unknown> = Promise.resolve();

  run<T>(work: () => Promise<T>): Promise<T> {
    const done = this.last.then(work, work);
    this.last = done;
    return done;
  }
}

/** A queue for each key. */
export class Queues {
  private readonly queues = new Map<string, Queue>();

  run<T>(key: string, work: () => Promise<T>): Promise<T> {
    const queue = this.queues.get(key) ?? new Queue();
    this.queues.set(key, queue);
    return queue.run(work);
  }

  clear(): void {
    this.queues.clear();
  }
}
