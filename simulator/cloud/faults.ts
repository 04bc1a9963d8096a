import { setTimeout as sleep } from 'node:timers/promises';
import { HttpError, Refusal } from './refusal.ts';

/** Something that goes wrong with an account's next requests. */
export interface Fault {
  /** Part of the verb and path that it strikes; empty for every request. */
  operation: string;
  /** How many requests it strikes. */
  times: number;
  /** Milliseconds before anything comes back. */
  delay?: number;
  /** HTTP status instead of an answer. */
  status?: number;
  /** Refusal instead of an answer. */
  code?: number;
  /** The connection breaks off. */
  cut?: boolean;
  /** Nothing ever comes back, and the connection stays open. */
  hang?: boolean;
}

/** The time of cloud and broker, as one account's phones meet it. */
export interface Clock {
  /** By how many milliseconds it is ahead of this machine's. */
  ahead?: number;
  /** The cloud's answers don't tell it. */
  untold?: boolean;
}

export class Faults {
  private readonly pending = new Map<string, Fault[]>();
  readonly clocks = new Map<string, Clock>();

  add(telephone: string, fault: Fault): void {
    this.pending.set(telephone, [...(this.pending.get(telephone) ?? []), fault]);
  }

  clear(telephone: string): void {
    this.pending.delete(telephone);
  }

  timeFor(telephone: string): number {
    return Date.now() + (this.clocks.get(telephone)?.ahead ?? 0);
  }

  /** Lets the next fault of this account happen, if there is one for the operation. */
  async strike(telephone: string, operation: string, cut: () => void): Promise<void> {
    const fault = this.pending
      .get(telephone)
      ?.find(({ times, operation: part }) => times > 0 && operation.includes(part));
    if (!fault) return;
    fault.times--;
    if (fault.hang) await new Promise(() => undefined);
    if (fault.delay) await sleep(fault.delay, undefined, { ref: false });
    if (fault.cut) cut();
    if (fault.status || fault.cut)
      throw new HttpError(fault.status ?? 500, 'Server internal error');
    if (fault.code) throw new Refusal(fault.code);
  }
}
