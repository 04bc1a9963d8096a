/** After these, the next connection to the broker asks. */
const PAUSES_MS = [1000, 2000, 4000, 8000, 16_000, 30_000];

/** One question that is put to the cloud again and again: answers may overtake each other, or stay away. */
export class Asking {
  private asked = 0;
  private answered = 0;
  private failures = 0;
  private timer?: ReturnType<typeof setTimeout>;

  /** Gives the number of the question that leaves now. */
  begin(): number {
    clearTimeout(this.timer);
    return ++this.asked;
  }

  /** A later question has its answer already. */
  isOvertaken(question: number): boolean {
    return question < this.answered;
  }

  /** The last answer was none. */
  get hasFailed(): boolean {
    return this.failures > 0;
  }

  succeed(question: number): void {
    this.answered = question;
    this.failures = 0;
  }

  /** Asks again after a pause that grows, unless somebody has done so already. */
  fail(question: number, askAgain: () => void): void {
    if (question !== this.asked) return;
    const pause = PAUSES_MS.at(this.failures++);
    if (pause) this.timer = setTimeout(askAgain, pause);
  }
}
