import { Injectable } from '@angular/core';

/** A frame that is so old when its turn comes has no time for it. */
const BUSY_MS = 8;

/** Spreads work over frames: in each, whoever is first in the row does one step, until he leaves. */
@Injectable({ providedIn: 'root' })
export class FrameTurns {
  private steps = new Set<() => void>();
  private isRunning = false;

  /** @param isUrgent before all others, also for one who is in the row already */
  join(step: () => void, isUrgent = false): void {
    this.steps = new Set(isUrgent ? [step, ...this.steps] : [...this.steps, step]);
    if (!this.isRunning) this.awaitFrame();
  }

  leave(step: () => void): void {
    this.steps.delete(step);
  }

  private awaitFrame(mayPass = true): void {
    this.isRunning = this.steps.size > 0;
    if (!this.isRunning) return;
    requestAnimationFrame((start) => {
      // Never twice in a row, or a busy phone would get nothing done.
      if (mayPass && performance.now() - start > BUSY_MS) return this.awaitFrame(false);
      const [first] = this.steps;
      first?.();
      this.awaitFrame();
    });
  }
}
