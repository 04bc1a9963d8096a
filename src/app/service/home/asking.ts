import { Retries } from '../helper/retries';

/** After these, the next connection to the broker asks. */
const PAUSES_MS = [1000, 2000, 4000, 8000, 16_000, 30_000];

/** One question that is put to the cloud again and again: answers may overtake each other, or stay away. */
export class Asking {
  private asked = 0;
  private answered = 0;
  private isRetry = false;
  private readonly retries = new Retries(() => {
    this.isRetry = true;
    this.askAgain();
    this.isRetry = false;
  }, PAUSES_MS);

  /** The last question has found no answer. */
  hasFailed = false;

  constructor(private readonly askAgain: () => void) {}

  /** Gives the number of the question that leaves now. */
  begin(): number {
    if (!this.isRetry) this.retries.reset();
    this.hasFailed = false;
    return ++this.asked;
  }

  /** A later question has its answer already. */
  isOvertaken(question: number): boolean {
    return question < this.answered;
  }

  succeed(question: number): void {
    this.answered = question;
  }

  /** Asks again after a pause that grows, unless somebody has done so already. */
  fail(question: number): void {
    if (question !== this.asked) return;
    this.hasFailed = true;
    this.retries.next();
  }
}
