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
  /** It is done, but the answer is lost on its way: 504 comes in its place. */
  lost?: boolean;
  /** It is done, but the answer takes so many milliseconds. */
  late?: number;
  /** Another phone has asked for the same just before, with these fields of its own. */
  faster?: Record<string, unknown>;
}

/** The time of cloud and broker, as one account's phones meet it. */
export interface Clock {
  /** By how many milliseconds it is ahead of this machine's. */
  ahead?: number;
  /** The cloud's answers don't tell it. */
  untold?: boolean;
}

const sleep = (ms: number) =>
  new Promise<void>((end) => {
    setTimeout(end, ms);
  });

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

  /** Runs the operation, with this account's next fault if there is one for it. */
  async strike(
    telephone: string,
    operation: string,
    run: (fields?: Record<string, unknown>) => unknown,
    cut: () => void,
  ): Promise<unknown> {
    const fault = this.pending
      .get(telephone)
      ?.find(({ times, operation: part }) => times > 0 && operation.includes(part));
    if (!fault) return run();
    fault.times--;
    if (fault.hang) await new Promise(() => undefined);
    if (fault.delay) await sleep(fault.delay);
    if (fault.cut) cut();
    if (fault.status || fault.cut)
      throw new HttpError(fault.status ?? 500, 'Server internal error');
    if (fault.code) throw new Refusal(fault.code);
    if (fault.faster) await run(fault.faster);
    const answer = await run();
    if (fault.late) await sleep(fault.late);
    if (fault.lost) throw new HttpError(504, 'Gateway Timeout');
    return answer;
  }
}
